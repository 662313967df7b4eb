/*
 * Fills layouts, scroll views, list views and page views from JSON text, binary JSON and
 * FlatBuffers tables, and writes such tables from the elements of a design file. The rows give the
 * keys, defaults and setters for JSON, and the texture rows also serve the tables. LayoutReader
 * runs the common sequence; for tables the other readers join in through setContainerProps when
 * reading and through the callback of createContainerOptions when writing. The order in the
 * sequences counts: flags come before what depends on them, and the size of a layout comes last.
 */
#include "engine/editor/studio/widget-readers/ContainerReaders.h"

#include "engine/foundation/base/ObjectFactory.h"

namespace studio {

using namespace engine;
using namespace engine::ui;

namespace {

const ObjectFactory::TInfo types[] = {
    {"LayoutReader", LayoutReader::createInstance},
    {"ScrollViewReader", ScrollViewReader::createInstance},
    {"ListViewReader", ListViewReader::createInstance},
    {"PageViewReader", PageViewReader::createInstance},
};

}  // namespace

// ---- LayoutReader ----

namespace {

struct Background {
  // The solid colour and the two ends of the gradient are kept side by side, whichever of them the
  // colour type shows.
  Color3B solid, start, end;
  Vec2 vector;
  int opacity;
};

// In JSON they are what the editor shows for a new widget of the class.
Background backgroundDefaults(const Layout* layout, JsonOptions::Format format) {
  // Old files start from plain zero values, so a background without "bgColorOpacity" gets the
  // opacity 0.
  if (format == JsonOptions::OLD_JSON) return {};
  // A missing opacity in binary JSON keeps the one that the layout has.
  if (format == JsonOptions::BINARY) return {{}, {}, {}, {}, layout->getBackGroundColorOpacity()};
  const auto with = [](Color3B solid, Color3B end) { return Background{solid, Color3B::WHITE, end, {0, -0.5f}, 100}; };
  // Derived classes are asked first. A list view is also a scroll view, so asked in the other
  // order it would get 255, 150, 100 instead of 150, 150, 255.
  if (dynamic_cast<const PageView*>(layout)) return with({150, 150, 100}, {255, 150, 100});
  if (dynamic_cast<const ListView*>(layout)) return with({150, 150, 255}, {150, 150, 255});
  if (dynamic_cast<const ScrollView*>(layout)) return with({255, 150, 100}, {255, 150, 100});
  return with({150, 200, 255}, {150, 200, 255});
}

void setBackground(Layout* layout, const Background& background) {
  layout->setBackGroundColorVector(background.vector);
  layout->setBackGroundColor(background.start, background.end);
  layout->setBackGroundColor(background.solid);
  // The cast keeps the low eight bits, so the opacity has to be within 0 to 255: 256 would become
  // 0.
  layout->setBackGroundColorOpacity(std::uint8_t(background.opacity));
}

void setBackgroundColors(Layout* layout, const JsonOptions& options) {
  const Background usual = backgroundDefaults(layout, options.format);
  // Each field falls back by itself. A scroll view in JSON that names just "bgColorOpacity" as 50
  // gets that opacity with the usual colours and direction.
  setBackground(layout, {options.color("bgColor", usual.solid), options.color("bgStartColor", usual.start),
                         options.color("bgEndColor", usual.end), options.point("vector", usual.vector),
                         options["bgColorOpacity"].asInt(usual.opacity)});
}

// An old file can't stop a scroll view from clipping.
void setOldClipping(Layout* layout, bool clips) {
  if (!dynamic_cast<ScrollView*>(layout)) layout->setClippingEnabled(clips);
}

void setCapInsets(Layout* layout, const JsonOptions& options) {
  layout->setBackGroundImageCapInsets(options.capInsets());
}

void tintBackgroundImage(Layout* layout, const JsonOptions& options) {
  // The picture takes the keys of the widget's own colour and opacity. Where binary JSON has no
  // "opacity", the layout's present one is used, so the common properties have to be read before
  // this.
  const int opacity = options.format == JsonOptions::BINARY ? layout->getOpacity() : 255;
  layout->setBackGroundImageColor(options.color("color"));
  layout->setBackGroundImageOpacity(std::uint8_t(options["opacity"].asInt(opacity)));
}

// The defaults stand in the order JSON, old JSON and, where there is a third, binary JSON; "never"
// leaves the row out for that format. So "clipAble" needs two rows, since old files go through
// setOldClipping. What binary JSON skips here is done by setPropsFromBinary after its pass over
// the keys.
constexpr Property layoutRows[] = {
    property<&Layout::setClippingEnabled>("clipAble", false, never),
    property<setOldClipping>("clipAble", never, false, never),
    property<&Layout::setBackGroundImageScale9Enabled>("backGroundScale9Enable", false, false),
    property<&Layout::setBackGroundColorType>("colorType", 1, 0),
    step<setBackgroundColors>(always, always),
    texture<&Layout::setBackGroundImage, &csb::LayoutOptions::backGroundImageData>("backGroundImageData",
                                                                                   "backGroundImage", "FileData"),
    step<setCapInsets>(always, always).onlyWith("backGroundScale9Enable"),
    property<&Layout::setLayoutType>("layoutType", 0, never, never),
    step<tintBackgroundImage>(always, never),
};

}  // namespace

const Properties LayoutReader::properties = layoutRows;

void LayoutReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  auto* layout = static_cast<Layout*>(widget);
  const JsonOptions options(cursor, JsonOptions::BINARY);
  // The common properties come first because the steps below build on them, such as the opacity
  // for the background picture.
  WidgetReader::setPropsFromBinary(layout, cursor);
  beginSetBasicProperties(layout, options, properties);
  // Colours, insets and the like are put together from several keys, which a pass key by key can't
  // do, so they wait until the pass is over. The insets also need the scale9 flag that it has set.
  setBackgroundColors(layout, options);
  tintBackgroundImage(layout, options);
  if (layout->isBackGroundImageScale9Enabled()) setCapInsets(layout, options);
  layout->setLayoutType(Layout::Type(options["layoutType"].asInt()));
  endSetBasicProperties(layout, options, options["adaptScreen"].asBool());
}

// Collects the fields that all these tables begin with and hands them to the callback, which
// appends its own. Their order here has to match the generated create functions of layouts, scroll
// views and list views alike, so a new layout field must go into the same place in each of those
// tables.
template <class Create>
csb::OptionsOffset LayoutReader::createContainerOptions(const DesignElement& element, csb::Builder& builder,
                                                        Create create) {
  // A FlatBuffers builder can't nest objects, so the common options and the pictures are finished
  // before the table itself is begun.
  const auto common = createCommonOptions(element, builder);
  const auto pictures = createTextures(element, builder, properties);
  const csb::Color solid = designColor(element.child("SingleColor"), 0);
  const csb::Color start = designColor(element.child("FirstColor"), 0);
  const csb::Color end = designColor(element.child("EndColor"), 0);
  const DesignElement direction = element.child("ColorVector");
  // The missing direction is 0, -0.5, the same that setPropsWithFlatBuffers takes for a table
  // without a vector.
  const csb::ColorVector vector(direction.number("ScaleX"), direction.number("ScaleY", -0.5f));
  const Stretching stretching(element);
  // The structs are passed by address and copied into the table during the call, so locals are
  // enough. The ".o" drops the type of the offset, because the result is one for tables of
  // different kinds.
  return create(common, pictures[0], element.flag("ClipAble"), &solid, &start, &end, element.integer("ComboBoxIndex"),
                std::uint8_t(element.integer("BackColorAlpha", 255)), &vector, &stretching.capInsets, &stretching.size,
                stretching.enabled)
      .o;
}

csb::OptionsOffset LayoutReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  return createContainerOptions(element, builder,
                                [&](auto... layout) { return csb::CreateLayoutOptions(builder, layout...); });
}

void LayoutReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* layout = static_cast<Layout*>(node);
  // For a derived reader this is really its own longer table, read as a LayoutOptions. That works
  // as long as the shared fields keep their places.
  const csb::LayoutOptions& table = tableOf(options);
  const auto color = [](const csb::Color* stored) { return csb::toColor(stored, Color3B::BLACK); };
  const csb::ColorVector* vector = table.colorVector();
  layout->setClippingEnabled(table.clipEnabled());
  layout->setBackGroundImageScale9Enabled(table.backGroundScale9Enabled());
  layout->setBackGroundColorType(Layout::BackGroundColorType(table.colorType()));
  setBackground(layout, {color(table.bgColor()), color(table.bgStartColor()), color(table.bgEndColor()),
                         vector ? Vec2(vector->vectorX(), vector->vectorY()) : Vec2(0, -0.5f), table.bgColorOpacity()});
  loadTextures(layout, &table, properties);
  // The derived reader sets its part here, while the layout doesn't yet have its final size.
  setContainerProps(layout, options);
  setCommonProps(layout, table.widgetOptions());
  // The size comes after the common properties so that it has the last word. A stretched
  // background brings its own size; otherwise the common size counts, but not for a layout that
  // takes its size from its content.
  if (table.backGroundScale9Enabled()) {
    layout->setBackGroundImageCapInsets(csb::toRect(table.capInsets()));
    layout->setContentSize(csb::toSize(table.scale9Size()));
  } else if (!layout->isIgnoreContentAdaptWithSize()) {
    layout->setContentSize(csb::toSize(csb::orEmpty(table.widgetOptions()).size()));
  }
}

// ---- ScrollViewReader ----

namespace {

// Used for writing and for reading, so that a missing inner size means the same on both sides.
// JSON has its own default of 200 by 200.
constexpr Size designInnerSize(200, 300);

void setInnerSize(ScrollView* view, const JsonOptions& options) {
  view->setInnerContainerSize(options.size("inner", options.format == JsonOptions::JSON ? Size(200, 200) : Size()));
}

constexpr Property scrollViewRows[] = {
    step<setInnerSize>(always, always),
    property<&ScrollView::setDirection>("direction", 1, 0),
    property<&ScrollView::setBounceEnabled>("bounceEnable", false, false),
};

csb::FlatSize innerSizeOf(const DesignElement& element) {
  const DesignElement inner = element.child("InnerNodeSize");
  // Each side falls back alone: a width of 500 without a height gives 500 by 300.
  return {inner.number("Width", designInnerSize.width), inner.number("Height", designInnerSize.height)};
}

ScrollView::Direction directionOf(std::string_view name) {
  if (name == "Vertical") return ScrollView::Direction::VERTICAL;
  if (name == "Horizontal") return ScrollView::Direction::HORIZONTAL;
  // An unknown name gives no direction at all, so such a view is written as one that doesn't
  // scroll.
  return name == "Vertical_Horizontal" ? ScrollView::Direction::BOTH : ScrollView::Direction::NONE;
}

}  // namespace

const Properties ScrollViewReader::properties = scrollViewRows;

void ScrollViewReader::setPropsFromBinary(Widget* widget, const JsonCursor& options) {
  WidgetReaderOf::setPropsFromBinary(widget, options);
  // Needs width and height together, so it follows the pass over the keys. Where they are missing,
  // the size is empty and not the 200 by 200 of text JSON.
  setInnerSize(static_cast<ScrollView*>(widget), {options, JsonOptions::BINARY});
}

csb::OptionsOffset ScrollViewReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const csb::FlatSize innerSize = innerSizeOf(element);
  const int direction = int(directionOf(element.text("ScrollDirectionType")));
  return createContainerOptions(element, builder, [&](auto... layout) {
    // The layout's fields go first and the view's own after them, in the order of the table. The
    // callback runs before createContainerOptions returns, so the reference to innerSize holds.
    return csb::CreateScrollViewOptions(builder, layout..., &innerSize, direction, element.flag("IsBounceEnabled"));
  });
}

void ScrollViewReader::setContainerProps(Layout* layout, const csb::AnyOptions* options) {
  auto* view = static_cast<ScrollView*>(layout);
  const csb::ScrollViewOptions& table = tableOf(options);
  view->setInnerContainerSize(csb::toSize(table.innerSize(), designInnerSize));
  view->setDirection(ScrollView::Direction(table.direction()));
  view->setBounceEnabled(table.bounceEnabled());
}

// ---- ListViewReader ----

namespace {

// Old files set none of these, so a list from one keeps the values that it was made with.
constexpr Property listViewRows[] = {
    property<&ListView::setDirection>("direction", 2, never),
    property<&ListView::setGravity>("gravity", 3, never),
    property<&ListView::setItemsMargin>("itemMargin", 0, never),
};

// An empty direction stands for a horizontal list, which lines its items up vertically, and the
// other way round. An empty alignment is the usual one: top or left.
constexpr struct Lining {
  std::string_view direction, alignment;
  ListView::Gravity gravity;
} linings[] = {
    {"", "", ListView::Gravity::TOP},
    {"", "Align_Bottom", ListView::Gravity::BOTTOM},
    {"", "Align_VerticalCenter", ListView::Gravity::CENTER_VERTICAL},
    {"Vertical", "", ListView::Gravity::LEFT},
    {"Vertical", "Align_Right", ListView::Gravity::RIGHT},
    {"Vertical", "Align_HorizontalCenter", ListView::Gravity::CENTER_HORIZONTAL},
};

}  // namespace

const Properties ListViewReader::properties = listViewRows;

csb::OptionsOffset ListViewReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const csb::FlatSize innerSize = innerSizeOf(element);
  return createContainerOptions(element, builder, [&](auto... layout) {
    // The direction and both alignments are stored as the texts of the design file and are turned
    // into values by setContainerProps. The Direct form writes the strings before it begins the
    // table.
    return csb::CreateListViewOptionsDirect(
        builder, layout..., &innerSize, /*direction=*/0, element.flag("IsBounceEnabled"), element.integer("ItemMargin"),
        element.text("DirectionType"), element.text("HorizontalType"), element.text("VerticalType"));
  });
}

// A list's direction is a text: the number that scroll views have is not read.
void ListViewReader::setContainerProps(Layout* layout, const csb::AnyOptions* options) {
  auto* list = static_cast<ListView*>(layout);
  const csb::ListViewOptions& table = tableOf(options);
  list->setInnerContainerSize(csb::toSize(table.innerSize(), designInnerSize));
  list->setBounceEnabled(table.bounceEnabled());
  const std::string direction = csb::text(table.directionType());
  // Takes the alignment across the direction of the list. "Vertical" with the horizontal type
  // "Align_Right" matches the fifth lining and gives RIGHT; the vertical type is then ignored.
  const std::string alignment = csb::text(direction.empty() ? table.verticalType() : table.horizontalType());
  if (direction.empty()) list->setDirection(ScrollView::Direction::HORIZONTAL);
  if (direction == "Vertical") list->setDirection(ScrollView::Direction::VERTICAL);
  // A pair that matches no lining, such as "Vertical" with "Align_Left", leaves the gravity as it
  // is. A direction that is neither empty nor "Vertical" leaves both direction and gravity.
  for (const Lining& lining : linings)
    if (lining.direction == direction && lining.alignment == alignment) list->setGravity(lining.gravity);
  list->setItemsMargin(float(table.itemMargin()));
}

}  // namespace studio
