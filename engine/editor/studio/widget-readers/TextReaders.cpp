/*
 * Fills the four text widgets from JSON text, old JSON, binary JSON and flat buffers, and writes
 * flat buffers from design XML. For the JSON forms the work is in the row tables, with small
 * setters where a value needs several keys or a lookup of a file. For flat buffers,
 * createOptionsWithFlatBuffers stores the design's values by position and setPropsWithFlatBuffers
 * reads them back by name. There the widget's own values go in before the common ones, and a size
 * of its own comes last.
 */
#include "engine/editor/studio/widget-readers/TextReaders.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/editor/studio/Load.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/numbers.h"
#include "engine/label/Label.h"
#include "engine/platform/files/FileUtils.h"

namespace studio {

using namespace engine;
using namespace engine::ui;

namespace {

// The names are plain strings, so they do not follow when a class is renamed.
const ObjectFactory::TInfo types[] = {
    {"TextReader", TextReader::createInstance},
    {"TextAtlasReader", TextAtlasReader::createInstance},
    {"TextBMFontReader", TextBMFontReader::createInstance},
    {"TextFieldReader", TextFieldReader::createInstance},
};

std::string besideUiFile(const std::string& name) { return inFolder(Load::state().uiFolder, name); }

flatbuffers::Offset<csb::ResourceData> createFontFile(const DesignElement& element, csb::Builder& builder) {
  return FlatBuffersSerializer::getInstance()->createResourceData(element, builder, ResourceUse::ALWAYS_A_FILE);
}

}  // namespace

// ---- TextReader ----

namespace {

// A font file beside the UI file wins over a font of that name. With the folder "ui/", the name
// "a.ttf" gives "ui/a.ttf" if that exists, and otherwise goes through checkFontName as it is.
void setFontFileOrName(Text* text, const std::string& name) {
  const std::string file = besideUiFile(name);
  text->setFontName(!file.empty() && FileUtils::getInstance()->isFileExist(file) ? file : checkFontName(name));
}

void setWholeArea(Text* text, const JsonOptions& options) {
  if (const auto area = options.wholeSize("area")) text->setTextAreaSize(*area);
}

// Binary JSON brings width and height as separate members in the order of the file, so each setter
// keeps the other half. From 0 x 0, a width of 200 and a height of 50 end as 200 x 50 in either
// order.
void setAreaWidth(Text* text, float width) { text->setTextAreaSize({width, text->getTextAreaSize().height}); }
void setAreaHeight(Text* text, float height) { text->setTextAreaSize({text->getTextAreaSize().width, height}); }

// "fontName" has two rows: the first serves JSON and binary JSON and may find a file, the second
// serves old JSON and takes a name only. The area is split likewise: the step sets it in JSON text
// when both keys are there, the two binary rows set one side each.
constexpr Property textRows[] = {
    property<&Text::setTouchScaleChangeEnabled>("touchScaleEnable", false, false),
    property<&Text::setString>("text", "Text Label", ""),
    property<&Text::setFontSize>("fontSize", 20, ifPresent),
    property<setFontFileOrName>("fontName", "", never),
    property<setFont<&Text::setFontName>>("fontName", never, ifPresent, never),
    step<setWholeArea>(always, always),
    binaryProperty<setAreaWidth>("areaWidth"),
    binaryProperty<setAreaHeight>("areaHeight"),
    property<&Text::setTextHorizontalAlignment>("hAlignment", ifPresent, ifPresent),
    property<&Text::setTextVerticalAlignment>("vAlignment", ifPresent, ifPresent),
};

// Any other name, an empty one included, counts as the start and gives 0. "HT_Center" gives 1 and
// "HT_Right" 2, numbers that setPropsWithFlatBuffers casts to the alignment enums.
int alignmentOf(std::string_view name, const char* middle, const char* end) {
  return name == middle ? 1 : name == end ? 2 : 0;
}

}  // namespace

// The rows are constexpr at namespace scope, so the span stays valid as long as the program runs.
const Properties TextReader::properties = textRows;

csb::OptionsOffset TextReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  // The common options and the font are finished before the text's own table is begun, because
  // FlatBuffers cannot build one table inside another.
  const auto common = createCommonOptions(element, builder);
  const auto font = createFontFile(element.child("FontResource"), builder);
  return csb::CreateTextOptionsDirect(builder, common, font, element.text("FontName"), element.integer("FontSize", 20),
                                      element.text("LabelText", "Text Label"), element.integer("AreaWidth"),
                                      element.integer("AreaHeight"),
                                      alignmentOf(element.text("HorizontalAlignmentType"), "HT_Center", "HT_Right"),
                                      alignmentOf(element.text("VerticalAlignmentType"), "VT_Center", "VT_Bottom"),
                                      element.flag("TouchScaleChangeAble"), element.flag("IsCustomSize"))
      .o;
}

void TextReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* text = static_cast<Text*>(node);
  const csb::TextOptions& table = tableOf(options);
  text->setTouchScaleChangeEnabled(table.touchScaleEnable());
  text->setString(csb::text(table.text()));
  text->setFontSize(table.fontSize());
  text->setFontName(fontOf(table));
  // Two zeros mean that no area was given, and the widget keeps its own. One side is enough to set
  // both: 200 and 0 give 200 x 0.
  if (table.areaWidth() != 0 || table.areaHeight() != 0)
    text->setTextAreaSize({float(table.areaWidth()), float(table.areaHeight())});
  text->setTextHorizontalAlignment(TextHAlignment(table.hAlignment()));
  text->setTextVerticalAlignment(TextVAlignment(table.vAlignment()));
  setCommonProps(text, table.widgetOptions());
  text->setUnifySizeEnabled(false);
  // The flag is turned round: a custom size means that the widget must not fit itself to its text.
  // This has to precede setContentSize, since a widget that ignores given sizes would keep that of
  // its text.
  text->ignoreContentAdaptWithSize(!table.isCustomSize());
  if (table.isCustomSize()) text->setContentSize(csb::toSize(csb::orEmpty(table.widgetOptions()).size()));
}

// ---- TextAtlasReader ----

namespace {

// Serves JSON through a row and binary JSON through a direct call from setPropsFromBinary, so
// defaults that differ are chosen by `options.format`.
void setCharacterMap(TextAtlas* atlas, const JsonOptions& options) {
  const Picture map = options.picture(options["charMapFileData"]);
  // A map that is not a file of its own leaves the whole atlas as it was, its text included.
  if (map.type != Widget::TextureResType::LOCAL) return;
  const char* text = options["stringValue"].asText(options.format == JsonOptions::JSON ? "12345678" : "");
  atlas->setProperty(text, map.name, options["itemWidth"].asInt(24), options["itemHeight"].asInt(32),
                     options["startCharMap"].asText());
}

// Old files measure the cells in pixels.
void setOldCharacterMap(TextAtlas* atlas, const JsonOptions& options) {
  const std::string file = besideUiFile(options["charMapFile"].asText());
  const auto exists = [&](const char* key) { return options[key].exists(); };
  // One call to setProperty takes all the values, so a single missing key leaves the atlas
  // untouched. Only presence is tested, not the kind of value.
  if (file.empty() ||
      !std::ranges::all_of(std::array{"stringValue", "itemWidth", "itemHeight", "startCharMap"}, exists))
    return;
  const float scale = Director::getInstance()->getContentScaleFactor();
  // At a scale factor of 2, a cell 48 pixels wide becomes 24 points.
  const auto points = [&](const char* key) { return toInt(float(options[key].asInt()) / scale); };
  atlas->setProperty(options["stringValue"].asText(), file, points("itemWidth"), points("itemHeight"),
                     options["startCharMap"].asText());
}

// Steps are never applied to binary JSON, so neither row has an effect there.
constexpr Property textAtlasRows[] = {
    step<setCharacterMap>(always, never),
    step<setOldCharacterMap>(never, always),
};

}  // namespace

const Properties TextAtlasReader::properties = textAtlasRows;

// The map needs several keys at once, which a pass over single members cannot offer. It is
// therefore set by hand between the two halves of the basic properties, once the members have been
// gone through.
void TextAtlasReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  const JsonOptions options(cursor, JsonOptions::BINARY);
  beginSetBasicProperties(widget, options, properties);
  // The options say BINARY, so picture() reads the map by the position of its children and a
  // missing text becomes empty.
  setCharacterMap(static_cast<TextAtlas*>(widget), options);
  endSetBasicProperties(widget, options);
}

csb::OptionsOffset TextAtlasReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  const auto map = createFontFile(element.child("LabelAtlasFileImage_CNB"), builder);
  return csb::CreateTextAtlasOptionsDirect(builder, common, map, element.text("LabelText", "0123456789"),
                                           element.text("StartChar"), element.integer("CharWidth"),
                                           element.integer("CharHeight"))
      .o;
}

void TextAtlasReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* atlas = static_cast<TextAtlas*>(node);
  const csb::TextAtlasOptions& table = tableOf(options);
  // The path is used as stored, without the folder that the JSON forms add, and the cell sizes are
  // not divided by the scale factor. Any type but a local file skips the text as well.
  if (const csb::ResourceData& map = csb::orEmpty(table.charMapFileData()); map.resourceType() == csb::LOCAL_FILE)
    atlas->setProperty(csb::text(table.stringValue()), csb::text(map.path()), table.itemWidth(), table.itemHeight(),
                       csb::text(table.startCharMap()));
  setCommonProps(atlas, table.widgetOptions());
}

// ---- TextBMFontReader ----

namespace {

// A font file cannot come from a sprite frame, so a picture of another type is passed over and the
// font stays.
void setFontFile(TextBMFont* text, const std::string& file, Widget::TextureResType type) {
  if (type == Widget::TextureResType::LOCAL) text->setFntFile(file);
}

void setOldFontFile(TextBMFont* text, const std::string& name) { text->setFntFile(besideUiFile(name)); }

// Old JSON skips the texture row, as it has no old key, and reads "fileName" in the next one. That
// way "useMergedTexture" has no say in the font, whereas picture() would let it turn the file into
// a sprite frame.
constexpr Property textBMFontRows[] = {
    texture<setFontFile, &csb::TextBMFontOptions::fileNameData>("fileNameData", nullptr, "LabelBMFontFile_CNB"),
    property<setOldFontFile>("fileName", never, "", never),
    property<&TextBMFont::setString>("text", "Text Label", ""),
};

}  // namespace

const Properties TextBMFontReader::properties = textBMFontRows;

csb::OptionsOffset TextBMFontReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  const auto files = createTextures(element, builder, properties, ResourceUse::ALWAYS_A_FILE);
  // `files[0]` relies on the table having a texture row, and on the font's being the first.
  return csb::CreateTextBMFontOptionsDirect(builder, common, files[0], element.text("LabelText", "Fnt Text Label")).o;
}

void TextBMFontReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* text = static_cast<TextBMFont*>(node);
  const csb::TextBMFontOptions& table = tableOf(options);
  // The table is passed as a void pointer and cast back by the rows, so it must be the very type
  // that their field belongs to.
  loadTextures(text, &table, properties);
  text->setString(csb::text(table.text()));
  setCommonProps(text, table.widgetOptions());
}

// ---- TextFieldReader ----

namespace {

void setWholeTouchSize(TextField* field, const JsonOptions& options) {
  if (const auto size = options.wholeSize("touchSize")) field->setTouchSize(*size);
}

// As with the text area, each setter keeps the other side, because the two members come one at a
// time.
void setTouchWidth(TextField* field, float width) { field->setTouchSize({width, field->getTouchSize().height}); }
void setTouchHeight(TextField* field, float height) { field->setTouchSize({field->getTouchSize().width, height}); }

// The placeholder's default is used only where the key is present but holds null or another kind
// of value; without the key the widget keeps its own. The rows with onlyWith need their flag to be
// true in JSON text, while binary JSON applies them whatever the flag says.
constexpr Property textFieldRows[] = {
    property<&TextField::setPlaceHolder>("placeHolder", {Default::IF_PRESENT, "input words here"}, ifPresent),
    property<&TextField::setString>("text", "Text Tield", ""),
    property<&TextField::setFontSize>("fontSize", 20, ifPresent),
    property<setFont<&TextField::setFontName>>("fontName", "", ifPresent),
    step<setWholeTouchSize>(always, always),
    binaryProperty<setTouchWidth>("touchSizeWidth"),
    binaryProperty<setTouchHeight>("touchSizeHeight"),
    property<&TextField::setMaxLengthEnabled>("maxLengthEnable", false, false),
    property<&TextField::setMaxLength>("maxLength", 10, 0).onlyWith("maxLengthEnable"),
    property<&TextField::setPasswordEnabled>("passwordEnable", false, false),
    property<&TextField::setPasswordStyleText>("passwordStyleText", "*", "").onlyWith("passwordEnable"),
};

}  // namespace

const Properties TextFieldReader::properties = textFieldRows;

csb::OptionsOffset TextFieldReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  const auto font = createFontFile(element.child("FontResource"), builder);
  // The arguments go by position, so the two reserved zeros must stay to keep "IsCustomSize" in
  // its place.
  return csb::CreateTextFieldOptionsDirect(
             builder, common, font, element.text("FontName"), element.integer("FontSize", 20),
             element.text("LabelText"), element.text("PlaceHolderText", "Text Field"), element.flag("PasswordEnable"),
             element.text("PasswordStyleText", "*"), element.flag("MaxLengthEnable"),
             element.integer("MaxLengthText", 10), /*reserved10=*/0, /*reserved11=*/0, element.flag("IsCustomSize"))
      .o;
}

void TextFieldReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* field = static_cast<TextField*>(node);
  const csb::TextFieldOptions& table = tableOf(options);
  field->setPlaceHolder(csb::text(table.placeHolder()));
  field->setString(csb::text(table.text()));
  field->setFontSize(table.fontSize());
  field->setFontName(fontOf(table));
  field->setMaxLengthEnabled(table.maxLengthEnabled());
  // Length and password style are set only with their flags on, as onlyWith does for JSON text.
  if (table.maxLengthEnabled()) field->setMaxLength(table.maxLength());
  field->setPasswordEnabled(table.passwordEnabled());
  if (table.passwordEnabled()) field->setPasswordStyleText(csb::text(table.passwordStyleText()));
  setCommonProps(field, table.widgetOptions());
  allowOwnSize(field);
  // The cast is unchecked and holds only while the field draws itself with a Label. The setting
  // lets a line break anywhere, so long input without spaces still wraps.
  static_cast<Label*>(field->getVirtualRenderer())->setLineBreakWithoutSpace(true);
  // Set last, so that the size from the file stands whatever the calls above did to it.
  field->setContentSize(csb::toSize(csb::orEmpty(table.widgetOptions()).size()));
}

}  // namespace studio
