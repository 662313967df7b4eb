// The readers of the widgets that hold others. All four run the passes of LayoutReader, since their options tables
// begin alike, and add what is their own.
#pragma once
#include "engine/editor/studio/widget-readers/WidgetReader.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"

namespace studio {

class LayoutReader : public WidgetReaderOf<LayoutReader, engine::ui::Layout, csb::LayoutOptions> {
 public:
  static const Properties properties;
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;
  void setPropsWithFlatBuffers(engine::Node* node, const csb::AnyOptions* options) override;

 protected:
  // What a table has beyond the fields of a layout: after the background, before the common options and the size.
  virtual void setContainerProps(engine::ui::Layout*, const csb::AnyOptions*) {}

  template <class Create>  // takes the fields of a layout, in their order
  csb::OptionsOffset createContainerOptions(const DesignElement& element, csb::Builder& builder, Create create);
};

class ScrollViewReader
    : public WidgetReaderOf<ScrollViewReader, engine::ui::ScrollView, csb::ScrollViewOptions, LayoutReader> {
 public:
  static const Properties properties;
  void setPropsFromBinary(engine::ui::Widget* widget, const JsonCursor& options) override;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;

 protected:
  void setContainerProps(engine::ui::Layout* layout, const csb::AnyOptions* options) override;
};

class ListViewReader
    : public WidgetReaderOf<ListViewReader, engine::ui::ListView, csb::ListViewOptions, ScrollViewReader> {
 public:
  static const Properties properties;
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override;

 protected:
  void setContainerProps(engine::ui::Layout* layout, const csb::AnyOptions* options) override;
};

class PageViewReader : public WidgetReaderOf<PageViewReader, engine::ui::PageView, csb::PageViewOptions, LayoutReader> {
 public:
  static constexpr Properties properties = {};
};

}  // namespace studio
