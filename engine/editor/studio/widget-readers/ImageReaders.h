// The readers of the widgets that show pictures. WidgetReader.h tells what they share.
#pragma once
#include "engine/editor/studio/widget-readers/WidgetReader.h"
#include "engine/ui/images/Button.h"
#include "engine/ui/images/CheckBox.h"
#include "engine/ui/images/ImageView.h"
#include "engine/ui/images/LoadingBar.h"
#include "engine/ui/images/Slider.h"

namespace studio {

// A button can be filled from JSON text, from binary JSON and from flat buffers, and each source
// has its own path to the same widget. The row table serves the text, setPropsFromBinary the
// binary form, and the last two methods write flat buffers from design XML and read them back.
class ButtonReader : public WidgetReaderOf<ButtonReader, engine::ui::Button, csb::ButtonOptions> {
 public:
  // This is a span that owns nothing, so the rows it views need static storage.
  static const Properties properties;
  // An override replaces the inherited pass over the binary members, so what it neither does nor
  // calls is left undone.
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  // The offset returned has a meaning only within `builder`.
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

// Unlike the other four readers here, this one leaves binary JSON to the inherited
// setPropsFromBinary, and it alone overrides getResourceType.
class CheckBoxReader : public WidgetReaderOf<CheckBoxReader, engine::ui::CheckBox, csb::CheckBoxOptions> {
 public:
  static const Properties properties;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
  int getResourceType(const std::string& designType) const override;
};

class SliderReader : public WidgetReaderOf<SliderReader, engine::ui::Slider, csb::SliderOptions> {
 public:
  static const Properties properties;
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

class LoadingBarReader : public WidgetReaderOf<LoadingBarReader, engine::ui::LoadingBar, csb::LoadingBarOptions> {
 public:
  static const Properties properties;
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

class ImageViewReader : public WidgetReaderOf<ImageViewReader, engine::ui::ImageView, csb::ImageViewOptions> {
 public:
  static const Properties properties;
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;
};

}  // namespace studio
