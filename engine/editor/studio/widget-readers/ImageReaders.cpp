/*
 * Fills buttons, check boxes, sliders, loading bars and image views from JSON text, binary JSON
 * and FlatBuffers tables, and writes those tables from design elements. Each reader has rows of
 * keys, defaults and setters, whose texture rows also give the order of the pictures in its table.
 * For binary JSON a pass over the keys sets what one key can tell, and what needs several keys or
 * a flag follows it. For tables the pictures and own properties come first, then the common ones,
 * and the stretched size of a button or an image view last.
 */
#include "engine/editor/studio/widget-readers/ImageReaders.h"

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/numbers.h"

namespace studio {

using namespace engine;
using namespace engine::ui;

namespace {

const ObjectFactory::TInfo types[] = {
    {"ButtonReader", ButtonReader::createInstance},       {"CheckBoxReader", CheckBoxReader::createInstance},
    {"SliderReader", SliderReader::createInstance},       {"LoadingBarReader", LoadingBarReader::createInstance},
    {"ImageViewReader", ImageViewReader::createInstance},
};

// Both go together: a widget whose display state is off looks disabled and also takes no touches.
void setDisplayState(Widget* widget, bool usable) {
  widget->setBright(usable);
  widget->setEnabled(usable);
}

template <class Kind>
void setCapInsets(Kind* widget, const JsonOptions& options) {
  widget->setCapInsets(options.capInsets());
}

void setWholeStretchedSize(Widget* widget, const JsonOptions& options) {
  // Without a size in the options the widget keeps the one that it has, for instance from its
  // picture.
  if (const auto size = options.wholeSize("scale9")) widget->setContentSize(*size);
}

// Changes one side and keeps the other, so the two keys of a size may come in either order: 100 by
// 50 becomes 200 by 50 with a width of 200, and then 200 by 80 with a height of 80.
void setWidth(Widget* widget, float width) { widget->setContentSize({width, widget->getContentSize().height}); }
void setHeight(Widget* widget, float height) { widget->setContentSize({widget->getContentSize().width, height}); }

}  // namespace

// ---- ButtonReader ----

namespace {

// Missing insets are 0 also in JSON, which cuts the picture into thirds.
void setButtonCapInsets(Button* button, const JsonOptions& options) {
  button->setCapInsets({options.point("capInsets"), options.size("capInsets")});
}

void setTitleText(Button* button, const JsonCursor& value) {
  // A value that is no text gives null and leaves the title alone, whereas an empty text clears
  // it.
  if (const char* text = value.asText(nullptr)) button->setTitleText(text);
}

void setTitleColor(Button* button, const JsonOptions& options) { button->setTitleColor(options.color("textColor")); }

// The defaults stand for JSON, old JSON and, where given, binary JSON. The font size has two rows
// because the text formats read it as an int, with 14 as the default in JSON, while binary JSON
// has a row of its own. The texture rows must stay in the order normal, pressed, disabled, since
// the table is written from them by position.
constexpr Property buttonRows[] = {
    property<&Button::setScale9Enabled>("scale9Enable", false, false),
    texture<&Button::loadTextureNormal, &csb::ButtonOptions::normalData>("normalData", "normal", "NormalFileData"),
    texture<&Button::loadTexturePressed, &csb::ButtonOptions::pressedData>("pressedData", "pressed", "PressedFileData"),
    texture<&Button::loadTextureDisabled, &csb::ButtonOptions::disabledData>("disabledData", "disabled",
                                                                             "DisabledFileData"),
    step<setButtonCapInsets>(always, always).onlyWith("scale9Enable"),
    step<setWholeStretchedSize>(always, always).onlyWith("scale9Enable"),
    property<setTitleText>("text", ifPresent, ifPresent),
    step<setTitleColor>(always, always),
    property<&Button::setTitleFontSize, int>("fontSize", 14, ifPresent, never),
    binaryProperty<&Button::setTitleFontSize>("fontSize"),
    property<setFont<&Button::setTitleFontName>>("fontName", "", ifPresent),
};

}  // namespace

const Properties ButtonReader::properties = buttonRows;

void ButtonReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  auto* button = static_cast<Button*>(widget);
  const JsonOptions options(cursor, JsonOptions::BINARY);
  // What all widgets have is read twice. A widget that stretches refuses "ignoreSize", so it must hear of that before
  // "scale9Enable", whichever of them the file names first.
  WidgetReader::setPropsFromBinary(button, cursor);
  WidgetReaderOf::setPropsFromBinary(button, cursor);
  // The flag is known once the passes are over. Before that, the insets and the size could meet a
  // button that doesn't stretch yet, since the file may name them ahead of "scale9Enable".
  if (button->isScale9Enabled()) {
    setButtonCapInsets(button, options);
    button->setContentSize(options.size("scale9"));
  }
  setTitleColor(button, options);
}

csb::OptionsOffset ButtonReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  // The pictures come back in the order of the texture rows in buttonRows, so moving a row there
  // would swap pictures here.
  const auto pictures = createTextures(element, builder, properties);
  const auto font = FlatBuffersSerializer::getInstance()->createResourceData(element.child("FontResource"), builder,
                                                                             ResourceUse::UNLISTED);
  const csb::Color color = designColor(element.child("TextColor"), 255);
  const Stretching stretching(element);
  // A button without "DisplayState" counts as usable, and one without "FontSize" gets 14. The
  // insets and the size are written even if the button doesn't stretch; the reader then ignores
  // them.
  return csb::CreateButtonOptionsDirect(builder, common, pictures[0], pictures[1], pictures[2], font,
                                        element.text("ButtonText"), element.text("FontName"),
                                        element.integer("FontSize", 14), &color, &stretching.capInsets,
                                        &stretching.size, stretching.enabled, element.flag("DisplayState", true))
      .o;
}

void ButtonReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* button = static_cast<Button*>(node);
  const csb::ButtonOptions& table = tableOf(options);
  // Set ahead of the pictures, as in the rows for JSON, so they are loaded into a button that
  // already knows whether it stretches.
  button->setScale9Enabled(table.scale9Enabled());
  loadTextures(button, &table, properties);
  button->setTitleText(csb::text(table.text()));
  button->setTitleColor(csb::toColor(table.textColor()));
  button->setTitleFontSize(float(table.fontSize()));
  button->setTitleFontName(fontOf(table));
  setDisplayState(button, table.displayState());
  setCommonProps(button, table.widgetOptions());
  // A button that doesn't stretch is finished with the common properties. For the others the
  // stretched size follows them, or the common ones could replace it.
  if (!table.scale9Enabled()) return;
  allowOwnSize(button);
  button->setCapInsets(csb::toRect(table.capInsets()));
  button->setContentSize(csb::toSize(table.scale9Size()));
}

// ---- CheckBoxReader ----

namespace {

using BoxOptions = csb::CheckBoxOptions;

// The order of the five pictures is box, selected box, cross, disabled box, disabled cross, and
// createOptionsWithFlatBuffers counts on it. The last row is for old JSON alone: in the newer JSON
// formats "selectedState" is not applied.
constexpr Property checkBoxRows[] = {
    texture<&CheckBox::loadTextureBackGround, &BoxOptions::backGroundBoxData>("backGroundBoxData", "backGroundBox",
                                                                              "NormalBackFileData"),
    texture<&CheckBox::loadTextureBackGroundSelected, &BoxOptions::backGroundBoxSelectedData>(
        "backGroundBoxSelectedData", "backGroundBoxSelected", "PressedBackFileData"),
    texture<&CheckBox::loadTextureFrontCross, &BoxOptions::frontCrossData>("frontCrossData", "frontCross",
                                                                           "NodeNormalFileData"),
    texture<&CheckBox::loadTextureBackGroundDisabled, &BoxOptions::backGroundBoxDisabledData>(
        "backGroundBoxDisabledData", "backGroundBoxDisabled", "DisableBackFileData"),
    texture<&CheckBox::loadTextureFrontCrossDisabled, &BoxOptions::frontCrossDisabledData>(
        "frontCrossDisabledData", "frontCrossDisabled", "NodeDisableFileData"),
    property<&CheckBox::setSelected>("selectedState", never, false, never),
};

}  // namespace

const Properties CheckBoxReader::properties = checkBoxRows;

csb::OptionsOffset CheckBoxReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  // The use given here has to be the same as in getResourceType, so that a picture is stored with
  // the type that the reader reports for it.
  const auto pictures = createTextures(element, builder, properties, ResourceUse::UNPACKED_PICTURE);
  return csb::CreateCheckBoxOptions(builder, common, pictures[0], pictures[1], pictures[2], pictures[3], pictures[4],
                                    element.flag("CheckedState"), element.flag("DisplayState", true))
      .o;
}

void CheckBoxReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* box = static_cast<CheckBox*>(node);
  const csb::CheckBoxOptions& table = tableOf(options);
  loadTextures(box, &table, properties);
  // A table does carry the selected state, unlike the newer JSON, and it is applied once all five
  // pictures are there.
  box->setSelected(table.selectedState());
  setDisplayState(box, table.displayState());
  setCommonProps(box, table.widgetOptions());
}

int CheckBoxReader::getResourceType(const std::string& designType) const {
  return FlatBuffersSerializer::getInstance()->getResourceType(designType, ResourceUse::UNPACKED_PICTURE);
}

// ---- SliderReader ----

namespace {

void setOldLength(Slider* slider, const JsonOptions& options) {
  // The length counts just for a slider whose file names a bar. Without one the width stays as it
  // is, even if there is a "length".
  if (options["barFileName"].exists()) setWidth(slider, options["length"].asFloat());
}

using SlideOptions = csb::SliderOptions;

// One setter can have several rows, because the formats differ in key or in order. Stretching is
// "scale9Enable" in JSON but "barTextureScale9Enable" in old files, and the percentage comes
// before the pictures in JSON but just ahead of the progress bar's picture in old files. The width
// follows the bar's picture in both, and only for a slider that stretches.
constexpr Property sliderRows[] = {
    property<&Slider::setScale9Enabled>("scale9Enable", false, never),
    property<&Slider::setScale9Enabled>("barTextureScale9Enable", never, false, never),
    property<&Slider::setPercent>("percent", 0, never, never),
    texture<&Slider::loadBarTexture, &SlideOptions::barFileNameData>("barFileNameData", "barFileName",
                                                                     "BackGroundData"),
    property<setWidth>("length", 290, never, never).onlyWith("scale9Enable"),
    step<setOldLength>(never, always).onlyWith("barTextureScale9Enable"),
    texture<&Slider::loadSlidBallTextureNormal, &SlideOptions::ballNormalData>("ballNormalData", "ballNormal",
                                                                               "BallNormalData"),
    texture<&Slider::loadSlidBallTexturePressed, &SlideOptions::ballPressedData>("ballPressedData", "ballPressed",
                                                                                 "BallPressedData"),
    texture<&Slider::loadSlidBallTextureDisabled, &SlideOptions::ballDisabledData>("ballDisabledData", "ballDisabled",
                                                                                   "BallDisabledData"),
    property<&Slider::setPercent>("percent", never, 0, never),
    texture<&Slider::loadProgressBarTexture, &SlideOptions::progressBarData>("progressBarData", "progressBarFileName",
                                                                             "ProgressBarData"),
};

}  // namespace

const Properties SliderReader::properties = sliderRows;

void SliderReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  auto* slider = static_cast<Slider*>(widget);
  const JsonOptions options(cursor, JsonOptions::BINARY);
  beginSetBasicProperties(slider, options, properties);
  // The length waits for the end of the pass, because it counts only with the flag and may stand
  // before it in the file.
  if (slider->isScale9Enabled()) setWidth(slider, options["length"].asFloat());
  // The present value is the fallback, so a file without "percent" changes nothing. A percentage
  // is set after the pictures and the width here.
  slider->setPercent(options["percent"].asInt(slider->getPercent()));
  endSetBasicProperties(slider, options);
}

csb::OptionsOffset SliderReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  const auto pictures = createTextures(element, builder, properties);
  // The progress bar is the last picture, after the three of the ball, as in sliderRows. The table
  // has no fields for stretching, so nothing of it is written.
  return csb::CreateSliderOptions(builder, common, pictures[0], pictures[1], pictures[2], pictures[3], pictures[4],
                                  element.integer("PercentInfo"), element.flag("DisplayState", true))
      .o;
}

void SliderReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* slider = static_cast<Slider*>(node);
  const csb::SliderOptions& table = tableOf(options);
  // The percentage goes ahead of the pictures, in the same order as in the rows for JSON.
  slider->setPercent(table.percent());
  loadTextures(slider, &table, properties);
  setDisplayState(slider, table.displayState());
  setCommonProps(slider, table.widgetOptions());
}

// ---- LoadingBarReader ----

namespace {

void setContentSize(Widget* widget, const JsonOptions& options) { widget->setContentSize(options.contentSize()); }

// The picture comes first, then the flag, and then the insets and the size that depend on it. A
// missing percentage is a full bar in JSON, 100, but an empty one in old files. Binary JSON has
// "never" there since setPropsFromBinary sets it after the pass.
constexpr Property loadingBarRows[] = {
    texture<&LoadingBar::loadTexture, &csb::LoadingBarOptions::textureData>("textureData", "texture", "ImageFileData"),
    property<&LoadingBar::setScale9Enabled>("scale9Enable", false, never),
    step<setCapInsets<LoadingBar>>(always, never).onlyWith("scale9Enable"),
    step<setContentSize>(always, never),
    property<&LoadingBar::setDirection>("direction", 0, 0),
    property<&LoadingBar::setPercent, int>("percent", 100, 0, never),
};

}  // namespace

const Properties LoadingBarReader::properties = loadingBarRows;

void LoadingBarReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  auto* bar = static_cast<LoadingBar*>(widget);
  const JsonOptions options(cursor, JsonOptions::BINARY);
  WidgetReader::setPropsFromBinary(bar, cursor);  // and once more below, as for a button
  beginSetBasicProperties(bar, options, properties);
  // As with a button, the insets wait until the pass has settled whether the bar stretches.
  if (bar->isScale9Enabled()) setCapInsets(bar, options);
  // The bar holds a float but the file an integer, so the present value is turned into an int to
  // serve as the fallback. A missing key therefore sets the same percentage again as a whole
  // number.
  bar->setPercent(float(options["percent"].asInt(toInt(bar->getPercent()))));
  endSetBasicProperties(bar, options);
}

csb::OptionsOffset LoadingBarReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  const auto pictures = createTextures(element, builder, properties);
  // A missing type counts as left to right, and any other text as right to left. The string_view
  // makes this a comparison of the letters and not of two addresses.
  const bool fromLeft = element.text("ProgressType", "Left_To_Right") == std::string_view("Left_To_Right");
  const auto direction = fromLeft ? LoadingBar::Direction::LEFT : LoadingBar::Direction::RIGHT;
  // A design without "ProgressInfo" is written with 80, which differs from the 100 that JSON takes
  // for a missing percentage.
  return csb::CreateLoadingBarOptions(builder, common, pictures[0], element.integer("ProgressInfo", 80), int(direction))
      .o;
}

void LoadingBarReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* bar = static_cast<LoadingBar*>(node);
  const csb::LoadingBarOptions& table = tableOf(options);
  loadTextures(bar, &table, properties);
  bar->setDirection(LoadingBar::Direction(table.direction()));
  bar->setPercent(float(table.percent()));
  setCommonProps(bar, table.widgetOptions());
}

// ---- ImageViewReader ----

namespace {

void setStretchedSize(Widget* widget, const JsonOptions& options) {
  // JSON fills in 80 for a missing side, whereas old files go through setWholeStretchedSize and
  // may leave the size alone.
  widget->setContentSize(options.size("scale9", {80, 80}));
}

// The flag has two rows because of its place: old files set it before the picture is loaded, the
// newer formats after it. Binary JSON takes the stretched width and height one key at a time,
// which setWidth and setHeight allow in either order.
constexpr Property imageViewRows[] = {
    property<&ImageView::setScale9Enabled>("scale9Enable", never, false, never),
    texture<&ImageView::loadTexture, &csb::ImageViewOptions::fileNameData>("fileNameData", "fileName", "FileData"),
    property<&ImageView::setScale9Enabled>("scale9Enable", false, never),
    step<setStretchedSize>(always, never).onlyWith("scale9Enable"),
    step<setWholeStretchedSize>(never, always).onlyWith("scale9Enable"),
    binaryProperty<setWidth>("scale9Width"),
    binaryProperty<setHeight>("scale9Height"),
    step<setCapInsets<ImageView>>(always, always).onlyWith("scale9Enable"),
};

}  // namespace

const Properties ImageViewReader::properties = imageViewRows;

void ImageViewReader::setPropsFromBinary(Widget* widget, const JsonCursor& cursor) {
  auto* image = static_cast<ImageView*>(widget);
  const JsonOptions options(cursor, JsonOptions::BINARY);
  WidgetReader::setPropsFromBinary(image, cursor);  // and once more below, as for a button
  beginSetBasicProperties(image, options, properties);
  // The pass has already set the stretched size through its two rows, so just the insets are left,
  // which need several keys.
  if (image->isScale9Enabled()) setCapInsets(image, options);
  endSetBasicProperties(image, options);
}

csb::OptionsOffset ImageViewReader::createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) {
  const auto common = createCommonOptions(element, builder);
  const auto pictures = createTextures(element, builder, properties);
  const Stretching stretching(element);
  // The stretching is written whether or not it is enabled; setPropsWithFlatBuffers looks at the
  // flag before it uses the size and insets.
  return csb::CreateImageViewOptions(builder, common, pictures[0], &stretching.capInsets, &stretching.size,
                                     stretching.enabled)
      .o;
}

void ImageViewReader::setPropsWithFlatBuffers(Node* node, const csb::AnyOptions* options) {
  auto* image = static_cast<ImageView*>(node);
  const csb::ImageViewOptions& table = tableOf(options);
  loadTextures(image, &table, properties);
  // Follows the picture, as in JSON, whereas a button sets its flag first.
  image->setScale9Enabled(table.scale9Enabled());
  setCommonProps(image, table.widgetOptions());
  if (!table.scale9Enabled()) return;
  // Has to precede the size, so that the image takes the stretched one instead of that of its
  // picture. All of this comes after the common properties, so they can't replace the size.
  allowOwnSize(image);
  image->setContentSize(csb::toSize(table.scale9Size()));
  image->setCapInsets(csb::toRect(table.capInsets()));
}

}  // namespace studio
