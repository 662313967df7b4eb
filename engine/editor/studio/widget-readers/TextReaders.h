// The readers of the widgets that show a text. WidgetReader.h tells what they share.
#pragma once
#include "engine/editor/studio/widget-readers/WidgetReader.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"

namespace studio {

class TextReader : public WidgetReaderOf<TextReader, engine::ui::Text, csb::TextOptions> {
 public:
  static const Properties properties;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

class TextAtlasReader : public WidgetReaderOf<TextAtlasReader, engine::ui::TextAtlas, csb::TextAtlasOptions> {
 public:
  static const Properties properties;
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

class TextBMFontReader : public WidgetReaderOf<TextBMFontReader, engine::ui::TextBMFont, csb::TextBMFontOptions> {
 public:
  static const Properties properties;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

class TextFieldReader : public WidgetReaderOf<TextFieldReader, engine::ui::TextField, csb::TextFieldOptions> {
 public:
  static const Properties properties;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

}  // namespace studio
