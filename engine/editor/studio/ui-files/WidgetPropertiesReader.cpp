/*
 * Turns the parsed document of one UI file into a tree of widgets. createWidget checks that there
 * is a tree, loads the sprite sheets that the file names, stores the design size and then starts
 * widgetFromJsonDictionary on the root record, which calls itself for the children. The subclass
 * for a format version makes and fills one widget in widgetFromOptions and places a child in
 * attach. A null root means that the whole file gave nothing, while a child that can't be made is
 * left out with all that is below it.
 */
#include "engine/editor/studio/ui-files/WidgetPropertiesReader.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/attachChild.h"
#include "engine/editor/studio/ui-files/GUIReader.h"
#include "engine/editor/studio/widget-readers/ContainerReaders.h"
#include "engine/editor/studio/widget-readers/ImageReaders.h"
#include "engine/editor/studio/widget-readers/TextReaders.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace studio {

using namespace engine;
using namespace engine::ui;

namespace {

void loadSheets(const JsonCursor& document) {
  // Text JSON names its sheets relative to the folder of the UI; the names in binary JSON get no
  // folder put before them.
  const std::string folder = document.isBinary() ? "" : Load::state().uiFolder;
  for (JsonCursor sheet : document["textures"])
    if (const std::string name = inFolder(folder, sheet.asText()); !name.empty())
      SpriteFrameCache::getInstance()->addSpriteFramesWithFile(name);
}

// In binary JSON only what stands before the tree counts.
Size designSizeOf(const JsonCursor& document) {
  Size size;
  for (JsonCursor member : document) {
    // With designWidth 960, then the tree, then designHeight 640, a binary file yields a width but
    // no height, so createWidget stores the size of the window instead. Text JSON takes both
    // wherever they stand.
    if (member.name() == "widgetTree" && document.isBinary()) break;
    if (member.name() == "designWidth") size.width = member.asFloat();
    if (member.name() == "designHeight") size.height = member.asFloat();
  }
  return size;
}

}  // namespace

Widget* WidgetPropertiesReader::createWidget(const JsonCursor& document, const std::string& fileName) {
  // Asked before anything is loaded, so a refused file adds no sprite frames and stores no design
  // size.
  if (!document["widgetTree"].isObject()) {
    Load::refuse("the file holds no widgets");
    return nullptr;
  }
  loadSheets(document);
  const Size designSize = designSizeOf(document);
  const bool namesSize = designSize.width > 0 && designSize.height > 0;
  GUIReader::getInstance()->storeFileDesignSize(fileName,
                                                namesSize ? designSize : Director::getInstance()->getWinSize());
  Widget* root = widgetFromJsonDictionary(document["widgetTree"]);
  if (!root) return nullptr;
  // An empty root takes the size that the file itself names, not the window's size that may have
  // been stored above. If the file names none, the root stays empty.
  if (root->getContentSize() == Size()) root->setContentSize(designSize);
  return root;
}

Widget* WidgetPropertiesReader::widgetFromJsonDictionary(const JsonCursor& record) {
  // Held until the return, so the levels of nested records overlap along one branch of the tree.
  const Load::Level level;
  if (!level.ok()) return nullptr;
  const std::string className = record["classname"].asText();
  Widget* widget = widgetFromOptions(className, record["options"]);
  if (!widget) {
    Load::report("a widget of the class \"" + className + "\" is left out: it could not be made");
    return nullptr;
  }
  // The widget has its options by now, and a child comes back with its own children already
  // attached. A child that is null is skipped, and its siblings are still read.
  if (const JsonCursor children = record["children"]; children.isArray())
    for (JsonCursor childRecord : children)
      if (Widget* child = widgetFromJsonDictionary(childRecord)) attach(widget, child);
  return widget;
}

// Gives null also when the factory makes an object that is no widget.
Widget* WidgetPropertiesReader::createGUI(const std::string& className) {
  return dynamic_cast<Widget*>(ObjectFactory::getInstance()->createObject(getGUIClassName(className)));
}

// ---- WidgetPropertiesReader0250 ----

Widget* WidgetPropertiesReader0250::widgetFromOptions(const std::string& oldName, const JsonCursor& options) {
  static constexpr std::string_view known[] = {"Button",     "TextButton",  "CheckBox",   "Label",    "TextArea",
                                               "LabelAtlas", "LabelBMFont", "LoadingBar", "Slider",   "TextField",
                                               "ImageView",  "Panel",       "ScrollView", "DragPanel"};
  // The list decides before the factory is asked, so a class outside it is left out even where a
  // reader for it exists.
  if (std::ranges::find(known, oldName) == std::end(known)) return nullptr;
  const std::string className = oldName == "DragPanel" ? "ScrollView" : oldName;
  // The reader is found first: without one no widget is made, so none is returned unfilled.
  auto* reader = dynamic_cast<WidgetReader*>(findReader(className));
  Widget* widget = reader ? createGUI(className) : nullptr;
  if (widget) reader->setPropsFromOldJsonDictionary(widget, options);
  return widget;
}

void WidgetPropertiesReader0250::attach(Widget* parent, Widget* child) {
  attachChild(parent, child, ChildOrigin::LOWER_LEFT_CORNER);
}

// ---- WidgetPropertiesReader0300 ----

namespace {

template <class Kind, class Reader>
WidgetReader* readerIfKind(Widget* widget) {
  return dynamic_cast<Kind*>(widget) ? Reader::getInstance() : nullptr;
}

WidgetReader* readerOfKind(Widget* widget) {
  // The first match wins, and the cast also fits derived classes, so a derived class must stand
  // before its base. A ListView is also a ScrollView and a Layout: with ScrollView first, it would
  // lose what ListViewReader sets.
  static constexpr WidgetReader* (*derivedFirst[])(Widget*) = {
      readerIfKind<Button, ButtonReader>,         readerIfKind<CheckBox, CheckBoxReader>,
      readerIfKind<ImageView, ImageViewReader>,   readerIfKind<TextAtlas, TextAtlasReader>,
      readerIfKind<TextBMFont, TextBMFontReader>, readerIfKind<Text, TextReader>,
      readerIfKind<LoadingBar, LoadingBarReader>, readerIfKind<Slider, SliderReader>,
      readerIfKind<TextField, TextFieldReader>,   readerIfKind<ListView, ListViewReader>,
      readerIfKind<PageView, PageViewReader>,     readerIfKind<ScrollView, ScrollViewReader>,
      readerIfKind<Layout, LayoutReader>,
  };
  for (const auto ask : derivedFirst)
    if (WidgetReader* reader = ask(widget)) return reader;
  // A widget of none of these kinds still gets what all widgets have in common.
  return WidgetReader::getInstance();
}

void setCustomProps(const std::string& className, Widget* widget, const JsonCursor& options) {
  const GUIReader::ParseCallback callback = GUIReader::getInstance()->getParseCallback(className);
  if (!callback) return;
  kit::json::Document document;
  if (const std::string_view text = options["customProperty"].asText(); !text.empty())
    if (const auto error = kit::json::parse(text, document))
      Load::report("the custom property of \"" + widget->getName() + "\" is left out: " + *error);
  // Called also when the text is missing or can't be parsed, so a callback has to cope with a
  // document that was never filled.
  callback(className, widget, document);
}

}  // namespace

Widget* WidgetPropertiesReader0300::widgetFromOptions(const std::string& className, const JsonCursor& options) {
  Widget* widget = createGUI(className);
  if (!widget) return nullptr;
  // A class with a reader of its own is read by that alone. Otherwise the reader of the nearest
  // known kind sets the usual properties, and the callback registered for the class name gets the
  // custom ones afterwards.
  auto* ownReader = dynamic_cast<WidgetReaderProtocol*>(findReader(className));
  WidgetReaderProtocol* reader = ownReader ? ownReader : readerOfKind(widget);
  if (options.isBinary())
    reader->setPropsFromBinary(widget, options);
  else
    reader->setPropsFromJsonDictionary(widget, options);
  if (!ownReader) setCustomProps(className, widget, options);
  return widget;
}

void WidgetPropertiesReader0300::attach(Widget* parent, Widget* child) {
  attachChild(parent, child, ChildOrigin::ANCHOR_POINT);
}

}  // namespace studio
