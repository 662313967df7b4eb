// The readers of all widgets, through the files that reach them.
#include "engine/editor/studio/widget-readers/WidgetReader.h"

#include "engine/editor/studio/formats/CsbFile.h"
#include "engine/editor/studio/nodes/CSLoader.h"
#include "engine/editor/studio/nodes/WidgetCallBackHandlerProtocol.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "tests/editor/studio/WidgetFilesTest.h"

using namespace engine;
using namespace std::string_literals;

namespace {

using WidgetReaderTest = WidgetFilesTest;
using Floats = FlatTable::Floats;
// The byte type chooses how the value is stored in a flat table. A plain 1 would be written as an
// int, as the action tag is.
constexpr std::uint8_t yes = 1, no = 0;

TEST_F(WidgetReaderTest, EachKindOfJsonHasItsOwnKeysAndDefaults) {
  // The picture is named twice because old files use a plain path under "fileName" and later ones
  // a record under "fileNameData". It measures 8 by 8, the size an image keeps unless "ignoreSize"
  // is false; only then do the given 30 by 40 count.
  const std::string blue = picture("fileNameData", "blue.png") + R"(, "fileName": "blue.png")";
  // This picture measures 48 by 48, the size of a button that does not stretch, even if stretch
  // sizes are given. When it stretches, JSON wants both "scale9Width" and "scale9Height" and
  // otherwise takes the plain 70 by 50, while binary takes the lone width and gives 100,0.
  const std::string button = picture("normalData", "button.png") + R"(, "normal": "button.png")";
  // Insets count only together with "scale9Enable", as the button without it shows 0,0,0,0. When
  // they are missing, JSON gives images, bars and panel backgrounds 0,0,1,1, but a button 0,0,0,0;
  // in the other two forms all of these get 0,0,0,0.
  const std::string insets = R"(, "capInsetsX": 1, "capInsetsY": 2, "capInsetsWidth": 3, "capInsetsHeight": 4)";
  // Without a text, JSON falls back to "12345678", eight cells of 24 by 32 and so 192,32. With
  // "12" and an item width of 30.9 the fraction is cut first, which gives 2 * 30 = 60. A map that
  // is said to lie in a sheet leaves the text empty.
  const std::string digits = picture("charMapFileData", "digits.png") + R"(, "charMapFile": "digits.png")";
  // The loop compares pointers, not characters, so a row has to use this constant itself; a
  // literal "=" would be taken as the expected text.
  const char* const same = "=";  // as in JSON
  // This too is recognised by its address. A literal "" may share that address, so a row whose old
  // result is an empty text should say same instead.
  const char* const none = "";   // old files have no such class
  // The first rows hold what widgets have in common. A missing name is "default" in JSON and empty
  // in binary, yet for a name given as "" the two change places. Red 300 is cut to a byte, 300 -
  // 256 = 44, while a missing green stays 255. A bare "Widget" ignores colour, opacity and anchor
  // point but does take its position.
  const struct {
    // Options are keys without braces, pasted into the record, so they must not end in a comma.
    // Where one of a pair is missing the result may depend on the reader: an "areaWidth" of 50
    // alone gives 0,0 in JSON, which wants both sides, but 50,0 in binary. A percentage without
    // its partner gets 0.
    std::string className, options, getters;
    // Texts differ most. JSON starts a label with "Text Label" in size 20, the others with no
    // text, size 10 and "Thonburi". A font that exists as a file gets its folder, "ui/round.ttf",
    // but old files keep the bare name. JSON heeds "maxLength" only with "maxLengthEnable", where
    // 10 stands in for a missing number; the others take the number as it is, or 0.
    const char *json, *binary, *old;
  } cases[] = {
      // ---- What all have ----
      {"ImageView", "", "Name Tag Visible ScaleX AnchorPoint Color Opacity", "default 0 true 1 0.5,0.5 255,255,255 255",
       " -1 true 1 0.5,0.5 255,255,255 255", same},
      {"ImageView", R"("name": "")", "Name", "", "default", same},
      {"ImageView", R"("name": "n", "tag": 3, "actiontag": 4, "touchAble": true, "x": 5, "y": 6, "ZOrder": 7)",
       "Name Tag ActionTag TouchEnabled PositionX PositionY LocalZOrder", "n 3 4 true 5 6 7", same, same},
      {"ImageView", R"("flipX": true, "scaleX": 2, "scaleY": 3, "rotation": 30, "visible": false)",
       "FlippedX FlippedY ScaleX ScaleY Rotation Visible", "true false 2 3 30 false", same, same},
      {"ImageView", R"("colorR": 300, "colorB": 2, "opacity": 9, "anchorPointX": 1, "flipY": true)",
       "Color Opacity AnchorPoint FlippedY", "44,255,2 9 1,0.5 true", same, same},
      {"Widget", R"("colorR": 1, "opacity": 9, "anchorPointX": 1, "x": 5)", "Color Opacity AnchorPoint PositionX",
       "255,255,255 255 0.5,0.5 5", same, none},
      {"ImageView", blue + R"(, "width": 30, "height": 40)", "ContentSize CustomSize", "8,8 8,8", same, same},
      {"ImageView", blue + R"(, "ignoreSize": false, "width": 30, "height": 40)", "ContentSize", "30,40", same, same},
      {"Panel", R"("adaptScreen": true, "width": 30, "height": 40)", "ContentSize", "480,320", same, "30,40"},
      {"Panel", R"("sizeType": 1, "positionType": 1, "sizePercentX": 0.5, "positionPercentY": 0.25)",
       "SizeType PositionType SizePercent PositionPercent", "1 1 0.5,0 0,0.25", same, "0 0 0,0 0,0"},
      {"Panel", "", "ContentSize SizePercent PositionPercent", "0,0 0,0 0,0", same, same},  // nothing of those before
      {"Widget",
       R"("layoutParameter": {"type": 1, "gravity": 3, "marginLeft": 1, "marginTop": 2, "marginRight": 3, "marginDown": 4})",
       "LayoutParameter.Gravity LayoutParameter.Margin", "3 1,2,3,4", same, none},
      {"Widget", R"("layoutParameter": {"type": 2, "align": 12, "relativeName": "me", "relativeToName": "you"})",
       "LayoutParameter.Align LayoutParameter.RelativeName LayoutParameter.RelativeToWidgetName", "12 me you", same,
       none},
      {"Widget", R"("layoutParameter": {"type": 3})", "LayoutParameter", "nil", same, none},

      // ---- Pictures ----
      {"TextButton", R"("text": "Go", "textColorG": 5, "fontSize": 12.5, "fontName": "Sans")",
       "TitleText TitleColor TitleFontSize TitleFontName", "Go 255,5,255 12 Sans", same, same},
      {"Button", "", "TitleFontSize", "14", "10", "10"},
      {"Button", button + insets + R"(, "scale9Enable": true, "scale9Width": 100, "scale9Height": 60)",
       "ContentSize CapInsetsNormalRenderer", "100,60 1,2,3,4", same, same},
      {"Button", button + R"(, "scale9Enable": true, "scale9Width": 100, "width": 70, "height": 50)", "ContentSize",
       "70,50", "100,0", same},
      {"Button", button + insets + R"(, "scale9Width": 100, "scale9Height": 60)", "ContentSize CapInsetsNormalRenderer",
       "48,48 0,0,0,0", same, same},
      {"Button", button + R"(, "scale9Enable": true)", "CapInsetsNormalRenderer", "0,0,0,0", same, same},
      {"CheckBox", R"("selectedState": true)", "Selected", "false", same, "true"},
      {"Slider", R"("percent": 30, "scale9Enable": true, "ignoreSize": false, "width": 70, "height": 9)",
       "Percent ContentSize", "30 290,9", "30 70,9", "30 70,9"},
      {"Slider", R"("barTextureScale9Enable": true, "barFileName": "bar.png", "length": 80, "height": 9)",
       "Scale9Enabled ContentSize", "false 0,0", same, "true 80,9"},
      {"LoadingBar", "", "Percent Direction", "100 0", same, "0 0"},
      {"LoadingBar",
       picture("textureData", "bar.png") +
           R"(, "percent": 40.9, "direction": 1, "scale9Enable": true, "width": 70, "height": 9)",
       "Percent Direction CapInsets ContentSize", "40 1 0,0,1,1 70,9", "40 1 0,0,0,0 70,9", "40 1 0,0,0,0 0,0"},
      {"ImageView", blue + R"(, "scale9Enable": true, "width": 30, "height": 40)", "ContentSize CapInsets",
       "80,80 0,0,1,1", "30,40 0,0,0,0", "30,40 0,0,0,0"},
      {"ImageView",
       blue + insets + R"(, "scale9Enable": true, "scale9Width": 50, "scale9Height": 60, "width": 30, "height": 40)",
       "ContentSize CapInsets", "50,60 1,2,3,4", "30,40 1,2,3,4", same},
      {"ImageView", picture("fileNameData", "green", 1) + R"(, "fileName": "green", "useMergedTexture": true)",
       "ContentSize", "4,6", same, same},
      {"ImageView", picture("fileNameData", "blue.png", 2), "ContentSize", "0,0", same, same},

      // ---- Texts ----
      {"Label", "", "String FontSize FontName", "Text Label 20 ", " 10 Thonburi", " 10 Thonburi"},
      {"TextArea",
       R"("text": "Hi", "fontSize": 9, "fontName": "round.ttf", "hAlignment": 1, "vAlignment": 2, "touchScaleEnable": true)",
       "String FontSize FontName TextHorizontalAlignment TextVerticalAlignment TouchScaleChangeEnabled",
       "Hi 9 ui/round.ttf 1 2 true", same, "Hi 9 round.ttf 1 2 true"},
      {"Label", R"("fontName": "Sans", "areaWidth": 50)", "FontName TextAreaSize", "Sans 0,0", "Sans 50,0", same},
      {"Label", R"("areaWidth": 50, "areaHeight": 60)", "TextAreaSize", "50,60", same, same},
      {"LabelAtlas", digits + R"(, "startCharMap": "0")", "String ContentSize", "12345678 192,32", " 0,0", " 0,0"},
      {"LabelAtlas", digits + R"(, "stringValue": "12", "itemWidth": 30.9, "itemHeight": 44, "startCharMap": "0")",
       "String ContentSize", "12 60,44", same, same},
      {"LabelAtlas", picture("charMapFileData", "green", 1) + R"(, "stringValue": "12")", "String", "", same, same},
      {"LabelBMFont", picture("fileNameData", "digits.fnt") + R"(, "fileName": "digits.fnt", "text": "12")",
       "String ContentSize", "12 56,44", same, same},
      {"LabelBMFont", picture("fileNameData", "digits.fnt", 1), "String ContentSize", "Text Label 0,0", " 0,0", " 0,0"},
      {"TextField", R"("maxLengthEnable": true, "touchSizeWidth": 5)", "String MaxLength TouchSize",
       "Text Tield 10 0,0", " 0 5,0", " 0 0,0"},
      {"TextField",
       R"("placeHolder": "Name", "text": "Anna", "fontSize": 9, "fontName": "Sans", "maxLength": 2, "passwordEnable": true, "touchSizeWidth": 5, "touchSizeHeight": 6)",
       "PlaceHolder String FontSize FontName MaxLength PasswordEnabled TouchSize", "Name Anna 9 Sans 0 true 5,6",
       "Name Anna 9 Sans 2 true 5,6", same},

      // ---- Containers ----
      {"Panel", "",
       "BackGroundColorType BackGroundColor BackGroundStartColor BackGroundEndColor BackGroundColorOpacity "
       "BackGroundColorVector",
       "1 150,200,255 255,255,255 150,200,255 100 0,-0.5", "0 0,0,0 0,0,0 0,0,0 255 0,0", "0 0,0,0 0,0,0 0,0,0 0 0,0"},
      {"Panel",
       R"("colorType": 2, "bgColorR": 1, "bgColorG": 2, "bgColorB": 3, "bgStartColorR": 4, "bgStartColorG": 5, "bgStartColorB": 6, "bgEndColorR": 7, "bgEndColorG": 8, "bgEndColorB": 9, "bgColorOpacity": 10, "vectorX": 1, "vectorY": 2)",
       "BackGroundColorType BackGroundColor BackGroundStartColor BackGroundEndColor BackGroundColorOpacity "
       "BackGroundColorVector",
       "2 1,2,3 4,5,6 7,8,9 10 1,2", same, same},
      {"Panel",
       R"("clipAble": true, "layoutType": 2, "colorR": 10, "opacity": 20, "backGroundScale9Enable": true)" + insets,
       "ClippingEnabled LayoutType BackGroundImageColor BackGroundImageOpacity BackGroundImageCapInsets",
       "true 2 10,255,255 20 1,2,3,4", same, "true 0 255,255,255 255 1,2,3,4"},
      {"Panel", R"("backGroundScale9Enable": true)", "BackGroundImageCapInsets", "0,0,1,1", "0,0,0,0", "0,0,0,0"},
      {"ScrollView", R"("width": 30, "height": 40)", "BackGroundColor InnerContainerSize Direction ClippingEnabled",
       "255,150,100 200,200 1 false", "0,0,0 30,40 1 true", "0,0,0 30,40 0 true"},
      {"ScrollView", R"("innerWidth": 70, "innerHeight": 80, "direction": 2.7, "bounceEnable": true)",
       "InnerContainerSize Direction BounceEnabled", "70,80 2 true", same, same},
      {"ListView", "", "BackGroundColor Direction", "150,150,255 2", "0,0,0 1", none},
      {"ListView", R"("direction": 1, "itemMargin": 2.5, "bounceEnable": true)", "Direction ItemsMargin BounceEnabled",
       "1 2.5 true", same, none},
      {"PageView", "", "BackGroundColor BackGroundEndColor", "150,150,100 255,150,100", "0,0,0 0,0,0", none},
  };
  // The files below list no sheets, so the frame "green" has to be in the cache before a row asks
  // for its size of 4,6.
  SpriteFrameCache::getInstance()->addSpriteFramesWithFile("ui/sheet.plist");
  // Containers have defaults of their own. A JSON panel is filled with 150,200,255 at opacity 100,
  // while a binary one has no fill and opacity 255, and an old one opacity 0. A JSON scroll view
  // has an inner size of 200,200, but elsewhere it takes the view's own 30,40. Fractions are cut:
  // direction 2.7 becomes 2 and a bar's percent 40.9 becomes 40.
  for (const auto& [className, options, getters, json, binary, old] : cases) {
    SCOPED_TRACE(className + " " + options);
    const std::string widget = record(className, options);
    loadJson(uiFile(widget));
    EXPECT_EQ(json, ask(getters)) << "JSON";
    loadBinary(uiFile(widget));
    EXPECT_EQ(binary == same ? json : binary, ask(getters)) << "binary";
    // The rest of the round loads the old version, so this has to come after the binary check and
    // before that load.
    if (old == none) continue;
    loadJson(uiFile(widget, "", "0.2.4.0"));
    EXPECT_EQ(old == same ? json : old, ask(getters)) << "old";
  }
}

// A plain widget would take its picture's size anyway, so the reader's part would go unseen. The
// classes registered here start with a size of their own, and only the file's "ignoreSize" can
// turn that off. Once stretching ends, the size has to be that of the picture.
TEST_F(WidgetReaderTest, AWidgetThatNoLongerStretchesTakesTheSizeOfItsPictureWhereverItsFileAsksForThat) {
  const struct {
    std::string className, picture, size;
  } cases[] = {{"Button", picture("normalData", "button.png"), "48,48"},
               {"LoadingBar", picture("textureData", "blue.png"), "8,8"},
               {"ImageView", picture("fileNameData", "blue.png"), "8,8"}};
  for (const auto& [className, picture, size] : cases) {
    SCOPED_TRACE(className);
    // The reader knows nothing of "SizedButton" and its like; it reads the options according to
    // the kind of widget that the function returns.
    run("ccs.CustomGUIReader:create('Sized" + className + "', function() local made = ccui." + className +
        ":create() made:ignoreContentAdaptWithSize(false) return made end, nil)");
    const std::string file =
        uiFile(record("Sized" + className, picture + R"(, "scale9Enable": true, "ignoreSize": true)"));
    for (const bool binary : {false, true}) {
      binary ? loadBinary(file) : loadJson(file);
      // Stretching is on in the file and no size is given, so before this call the picture's size
      // is not yet in question.
      run("w:setScale9Enabled(false)");
      EXPECT_EQ(size, ask("ContentSize")) << (binary ? "binary" : "JSON");
    }
  }
}

// The same widget as design XML and as a table that is written by the numbers of its fields.
TEST_F(WidgetReaderTest, DesignXmlAndFlatBuffersGiveEachFieldToItsSetter) {
  // Adding ""s turns the path into a std::string, the type under which texts are stored in a
  // table. A file is a table of its own, with the path in field 0.
  const auto file = [](const char* path) { return flatTable({{0, path + ""s}}); };
  // Settings shared by widgets form a nested table, where the size has number 11. Rows put it in
  // field 0 of the widget's own table.
  const auto sized = flatTable({{11, Floats{70, 50}}});
  // A size alone does not settle the matter: a button without stretching keeps its picture's
  // 48,48, and a text ignores 70,50 until IsCustomSize is set. With those switches on, both
  // measure 70,50.
  const std::string size = R"(<Size X="70" Y="50"/>)";
  // In XML the insets are four attributes, in a table four floats in one field with a separate
  // byte for the switch. That field has a different number in different widgets, 9 for a button
  // and 2 for an image.
  const std::string insets =
      R"( Scale9Enable="True" Scale9OriginX="1" Scale9OriginY="2" Scale9Width="3" Scale9Height="4")";
  // The two forms do not spell out the same things. XML leaves out what equals the editor's
  // default, such as a button's font size of 14, and the table then has to carry the number.
  // Conversely, a field equal to the table's own default is left out there.
  const struct {
    // XML attributes are case-sensitive in their values: DisplayState="true" in lower case counts
    // as false, which is why the second check box is expected not to be bright. Missing parts of a
    // colour are 255 for the widget and its text but 0 for the colours of a background.
    std::string className, attributes, elements;
    // The keys are the field numbers by which tables are read, so they cannot be reordered without
    // losing existing files. A missing field takes its default: a slider's percent is then 50, a
    // bar's 80, and a check box counts as selected, so an unselected one must write field 6 as no.
    std::map<int, FlatTable::Field> fields;
    // Both forms must give this one text. Some values come from rules: the inner size 90 by 10
    // grows to 90,50 because it may not be less than the view's own 70 by 50. A font file wins
    // over a font name, "Anna" is cut to "An" by a limit of 2, an alpha of 300 becomes 300 - 256 =
    // 44, and a margin of 12.9 becomes 12.
    std::string getters, expected;
  } cases[] = {
      {"Widget",
       R"(Name="n" ActionTag="1" Tag="2" ZOrder="3" Alpha="4" TouchEnable="True" FlipX="True" VisibleForFrame="False" RotationSkewX="5" CallBackType="Click" CallBackName="go")",
       R"(<Position X="6" Y="7"/><Scale ScaleX="8" ScaleY="9"/><AnchorPoint ScaleX="1"/><CColor R="10"/>)",
       {{0, "n"s},
        {1, 1},
        {2, Floats{5, 0}},
        {3, 3},
        {4, no},
        {5, std::uint8_t(4)},
        {6, 2},
        {7, Floats{6, 7}},
        {8, Floats{8, 9}},
        {9, Floats{1, 0}},
        {10, Color4B(10, 255, 255, 255)},
        {12, yes},
        {15, yes},
        {18, "Click"s},
        {19, "go"s}},
       "Name ActionTag Tag LocalZOrder Opacity TouchEnabled FlippedX FlippedY Visible RotationSkewX PositionX "
       "PositionY ScaleX ScaleY AnchorPoint Color CallbackType CallbackName CascadeOpacityEnabled",
       "n 1 2 3 4 true true false false 5 6 7 8 9 1,0 10,255,255 Click go true"},
      {"Button",
       R"(ButtonText="Go" FontSize="9" FontName="Sans" DisplayState="False")" + insets,
       size + R"(<NormalFileData Path="ui/button.png"/><TextColor G="5"/><FontResource Path="ui/round.ttf"/>)",
       {{1, file("ui/button.png")},
        {4, file("ui/round.ttf")},
        {5, "Go"s},
        {6, "Sans"s},
        {7, 9},
        {8, Color4B(255, 5, 255, 255)},
        {9, Floats{1, 2, 3, 4}},
        {10, Floats{70, 50}},
        {11, yes},
        {12, no}},
       "TitleText TitleFontSize TitleFontName TitleColor Bright Enabled CapInsetsNormalRenderer ContentSize",
       "Go 9 ui/round.ttf 255,5,255 false false 1,2,3,4 70,50"},
      {"Button",
       R"(FontName="Sans")",
       size + R"(<NormalFileData Path="ui/button.png"/>)",
       {{0, sized}, {1, file("ui/button.png")}, {6, "Sans"s}, {7, 14}},
       "TitleFontSize TitleFontName Enabled ContentSize",
       "14 Sans true 48,48"},
      {"CheckBox", "", "", {{6, no}}, "Selected Bright", "false true"},
      {"CheckBox", R"(CheckedState="True" DisplayState="true")", "", {{7, no}}, "Selected Bright", "true false"},
      {"Slider", R"(DisplayState="False")", "", {{6, 0}, {7, no}}, "Percent Enabled", "0 false"},
      {"Slider", R"(PercentInfo="50")", "", {}, "Percent", "50"},
      {"LoadingBar", "", "", {}, "Percent Direction", "80 0"},
      {"LoadingBar", R"(ProgressInfo="7" ProgressType="")", "", {{2, 7}, {3, 1}}, "Percent Direction", "7 1"},
      {"ImageView",
       insets,
       size + R"(<FileData Path="ui/blue.png"/>)",
       {{1, file("ui/blue.png")}, {2, Floats{1, 2, 3, 4}}, {3, Floats{70, 50}}, {4, yes}},
       "CapInsets ContentSize",
       "1,2,3,4 70,50"},
      {"Text",
       "",
       size,
       {{0, sized}, {3, 20}, {4, "Text Label"s}},
       "String FontSize IgnoreContentAdaptWithSize",
       "Text Label 20 true"},
      {"Text",
       R"(LabelText="Hi" FontSize="9" FontName="Sans" AreaWidth="30" AreaHeight="40" HorizontalAlignmentType="HT_Right" VerticalAlignmentType="VT_Center" TouchScaleChangeAble="True" IsCustomSize="True")",
       size,
       {{0, sized}, {2, "Sans"s}, {3, 9}, {4, "Hi"s}, {5, 30}, {6, 40}, {7, 2}, {8, 1}, {9, yes}, {10, yes}},
       "String FontSize FontName TextAreaSize TextHorizontalAlignment TextVerticalAlignment TouchScaleChangeEnabled "
       "ContentSize",
       "Hi 9 Sans 30,40 2 1 true 70,50"},
      {"Text",
       R"(FontName="Sans")",
       R"(<FontResource Path="ui/round.ttf"/>)",
       {{1, file("ui/round.ttf")}, {2, "Sans"s}, {3, 20}},
       "FontName",
       "ui/round.ttf"},
      {"TextAtlas",
       R"(CharWidth="30" CharHeight="44" StartChar="0")",
       R"(<LabelAtlasFileImage_CNB Type="PlistSubImage" Path="ui/digits.png"/>)",
       {{1, file("ui/digits.png")}, {2, "0123456789"s}, {3, "0"s}, {4, 30}, {5, 44}},
       "String ContentSize",
       "0123456789 300,44"},
      {"TextBMFont",
       R"(LabelText="12")",
       R"(<LabelBMFontFile_CNB Path="ui/digits.fnt"/>)",
       {{1, file("ui/digits.fnt")}, {2, "12"s}},
       "String ContentSize",
       "12 56,44"},
      {"TextField",
       R"(LabelText="Anna" FontName="Sans" MaxLengthEnable="True" MaxLengthText="2" PasswordEnable="True")",
       size,
       {{0, sized}, {2, "Sans"s}, {3, 20}, {4, "Anna"s}, {5, "Text Field"s}, {6, yes}, {7, "*"s}, {8, yes}, {9, 2}},
       "String PlaceHolder FontSize FontName MaxLength PasswordEnabled ContentSize",
       "An Text Field 20 Sans 2 true 70,50"},
      {"Panel",
       "",
       size,
       {{0, sized}},
       "ClippingEnabled BackGroundColorType BackGroundColor BackGroundColorVector ContentSize",
       "false 0 0,0,0 0,-0.5 70,50"},
      {"PageView",
       R"(ClipAble="True" ComboBoxIndex="2" BackColorAlpha="300")" + insets,
       size + R"(<SingleColor R="1"/><FirstColor G="2"/><EndColor B="3"/><ColorVector ScaleX="1" ScaleY="2"/>)",
       {{2, yes},
        {3, Color4B(1, 0, 0, 255)},
        {4, Color4B(0, 2, 0, 255)},
        {5, Color4B(0, 0, 3, 255)},
        {6, 2},
        {7, std::uint8_t(44)},
        {8, Floats{1, 2}},
        {9, Floats{1, 2, 3, 4}},
        {10, Floats{70, 50}},
        {11, yes}},
       "Description ClippingEnabled BackGroundColorType BackGroundColor BackGroundStartColor BackGroundEndColor "
       "BackGroundColorOpacity BackGroundColorVector BackGroundImageCapInsets ContentSize",
       "PageView true 2 1,0,0 0,2,0 0,0,3 44 1,2 1,2,3,4 70,50"},
      {"ScrollView",
       R"(ScrollDirectionType="Both")",
       size,
       {{0, sized}},
       "InnerContainerSize Direction BounceEnabled",
       "200,300 0 false"},
      {"ScrollView",
       R"(ScrollDirectionType="Vertical_Horizontal" IsBounceEnabled="True")",
       size + R"(<InnerNodeSize Width="90" Height="10"/>)",
       {{0, sized}, {12, Floats{90, 10}}, {13, 3}, {14, yes}},
       "InnerContainerSize Direction BounceEnabled",
       "90,50 3 true"},
      {"ListView",
       R"(ItemMargin="12.9" IsBounceEnabled="True")",
       "",
       {{13, 1}, {14, yes}, {15, 12}},
       "Direction ItemsMargin BounceEnabled",
       "2 12 true"},
      {"ListView", R"(DirectionType="Horizontal")", "", {{16, "Horizontal"s}}, "Direction", "1"},
  };
  for (const auto& [className, attributes, elements, fields, getters, expected] : cases) {
    SCOPED_TRACE(className + " " + attributes);
    // The XML type is the class name with "ObjectData" after it, while the table below uses the
    // class name alone.
    loadDesign("<N ctype=\"" + className + "ObjectData\" " + attributes + ">" + elements + "</N>");
    EXPECT_EQ(expected, ask(getters)) << "design";
    loadFlat(flatNode(className, fields));
    EXPECT_EQ(expected, ask(getters)) << "by numbers";
  }
}

// A list heeds only the alignment across its direction. An empty direction acts as horizontal, so
// "Align_Right" changes nothing there and the item stays at the top, 100 - 10 = 90. A vertical
// list ignores "Align_Bottom" in the same way. Centring gives (100 - 10) / 2 = 45.
TEST_F(WidgetReaderTest, AListLinesUpItsItemsAsItsTextsSay) {
  const struct {
    std::string direction, horizontal, vertical, position;
  } cases[] = {
      {"", "Align_Right", "", "0 90"},          {"", "", "Align_Bottom", "0 0"},
      {"", "", "Align_VerticalCenter", "0 45"}, {"Vertical", "", "Align_Bottom", "0 90"},
      {"Vertical", "Align_Right", "", "90 90"}, {"Vertical", "Align_HorizontalCenter", "", "45 90"},
  };
  // A list of 100 and an item of 10 leave 90 free both ways, so start, middle and end are 0, 45
  // and 90.
  const auto square = [](float side) { return flatTable({{11, Floats{side, side}}}); };
  for (const auto& [direction, horizontal, vertical, position] : cases) {
    loadFlat(flatNode("ListView", {{0, square(100)}, {16, direction}, {17, horizontal}, {18, vertical}},
                      {flatNode("Panel", {{0, square(10)}})}));
    run("scene:addChild(w)");
    frame();
    EXPECT_EQ(position, run("return w:getItem(0):getPosition()")) << direction << horizontal << vertical;
  }
}

// Setters that look alike are easily swapped, so the picture itself is looked at. One blue picture
// is given to one slot of a widget in five file forms, the widget is brought into the state that
// shows this slot, and the pixel at its centre must be blue.
TEST_F(WidgetReaderTest, EachPictureShowsInItsOwnStateFromEveryEncoding) {
  // A red normal picture stands behind the pressed and disabled ones. If the reader put the blue
  // picture in the wrong slot, red would show instead.
  const std::string normal = "w:loadTextureNormal('red.png') ";
  const std::string selected = "w:setSelected(true) ";
  const std::string pressed = "w:setHighlighted(true)";
  const std::string disabled = "w:setBright(false)";
  // This replaces the 8 by 8 picture that other tests use with one of plain blue, so the pixel at
  // the centre has a known colour.
  files.writePicture("ui/blue.png", 20, 10, Color4B::BLUE);
  const struct {
    // Three names for one slot: the key of the JSON record, the key of the plain path in old
    // files, and the XML element. They do not follow from one another, as "barFileNameData" and
    // "BackGroundData" show.
    std::string className, key, oldKey, element;
    int field;
    // Lua code that runs before the frame is drawn. A check box needs two settings for some slots:
    // the cross appears only when it is selected, and the pictures for the disabled state only
    // when it is not bright as well. A progress bar has to be full to cover the centre.
    std::string state;
  } cases[] = {
      {"Button", "normalData", "normal", "NormalFileData", 1, ""},
      {"Button", "pressedData", "pressed", "PressedFileData", 2, normal + pressed},
      {"Button", "disabledData", "disabled", "DisabledFileData", 3, normal + disabled},
      {"CheckBox", "backGroundBoxData", "backGroundBox", "NormalBackFileData", 1, "w:setSelected(false)"},
      {"CheckBox", "backGroundBoxSelectedData", "backGroundBoxSelected", "PressedBackFileData", 2,
       "w:setSelected(false) " + pressed},
      {"CheckBox", "frontCrossData", "frontCross", "NodeNormalFileData", 3, selected + pressed},
      {"CheckBox", "backGroundBoxDisabledData", "backGroundBoxDisabled", "DisableBackFileData", 4,
       "w:setSelected(false) " + disabled},
      {"CheckBox", "frontCrossDisabledData", "frontCrossDisabled", "NodeDisableFileData", 5, selected + disabled},
      {"Slider", "barFileNameData", "barFileName", "BackGroundData", 1, ""},
      {"Slider", "ballNormalData", "ballNormal", "BallNormalData", 2, ""},
      {"Slider", "ballPressedData", "ballPressed", "BallPressedData", 3, pressed},
      {"Slider", "ballDisabledData", "ballDisabled", "BallDisabledData", 4, disabled},
      {"Slider", "progressBarData", "progressBarFileName", "ProgressBarData", 5,
       "w:loadBarTexture('red.png') w:setPercent(100)"},
      {"LoadingBar", "textureData", "texture", "ImageFileData", 1, "w:setPercent(100)"},
      {"ImageView", "fileNameData", "fileName", "FileData", 1, ""},
      {"Panel", "backGroundImageData", "backGroundImage", "FileData", 1, ""},
  };
  for (const auto& [className, key, oldKey, element, field, state] : cases) {
    SCOPED_TRACE(className + " " + key);
    // Naming state again in the capture makes an ordinary reference, since a structured binding
    // cannot be captured directly in C++17.
    const auto shown = [this, &state = state] {
      // The extra reference keeps the new widget alive while it is taken from its parent and the
      // scene is cleared. Without the clearing, the blue widget of the load before could still be
      // seen behind this one. The reference is given back once the scene holds the widget.
      run("w:retain() w:removeFromParent() scene:removeAllChildren() scene:addChild(w) w:release()"
          "w:setAnchorPoint(0.5, 0.5) w:setPosition(100, 100) " +
          state);
      frame();
      return pixel(100, 100);
    };
    loadJson(uiFile(record(className, picture(key, "blue.png"))));
    EXPECT_COLOR(Color4B::BLUE, shown());
    loadBinary(uiFile(record(className, picture(key, "blue.png"))));
    EXPECT_COLOR(Color4B::BLUE, shown());
    // An empty version makes the file an old one, which is what leads the reader to the plain
    // path.
    loadJson(uiFile(record(className, '"' + oldKey + R"(": "blue.png")"), "", ""));
    EXPECT_COLOR(Color4B::BLUE, shown());
    // XML and tables give the path in full, with its folder, whereas the JSON and binary forms
    // above name the picture relative to the file.
    loadDesign("<N ctype=\"" + className + "ObjectData\"><" + element + R"( Type="Normal" Path="ui/blue.png"/></N>)");
    EXPECT_COLOR(Color4B::BLUE, shown());
    loadFlat(flatNode(className, {{field, flatTable({{0, "ui/blue.png"s}})}}));
    EXPECT_COLOR(Color4B::BLUE, shown());
  }
}

// The result "ade" comes from six sheets. The button's a and the list's e are listed, and so is d,
// whose type is empty. The check box loads a marked picture as a file, so c is missing, and b and
// f belong to fonts, which do not bring a sheet.
TEST_F(WidgetReaderTest, TheSheetsOfPackedPicturesAreListedButACheckBoxKeepsMarkedOnesAsFiles) {
  files.writeCsb("a.csb", designFile(R"(
    <N ctype="ButtonObjectData"><NormalFileData Type="MarkedSubImage" Plist="a"/><FontResource Type="x" Plist="b"/></N>
    <N ctype="CheckBoxObjectData"><NormalBackFileData Type="MarkedSubImage" Plist="c"/><NodeNormalFileData Type="" Plist="d"/></N>
    <N ctype="ListViewObjectData"><FileData Type="PlistSubImage" Plist="e"/></N>
    <N ctype="TextBMFontObjectData"><LabelBMFontFile_CNB Type="PlistSubImage" Plist="f"/></N>)"));
  const studio::CsbFile file("a.csb");
  std::string sheets;
  // The names are joined in the order of the list, so the comparison also fails if a sheet is
  // listed twice or out of the order of the tree.
  for (const auto* sheet : *file.root().textures()) sheets += sheet->str();
  EXPECT_EQ("ade", sheets);
}

// The image is 8 by 8 with its anchor point in the middle. Version "2.0" counts the child's (1, 2)
// from that point, 1 + 4 = 5 and 2 + 4 = 6, while "3.x" leaves it at 1 2. The skew of 7 is the
// same in both.
TEST_F(WidgetReaderTest, JsonNodeFilesHoldWidgetsWhoseChildrenCountFromTheCornerInTheLastVersion) {
  const std::string child = record("Label", R"("classname": "Label", "x": 1, "y": 2)");
  const std::string image =
      record("ImageView", R"("classname": "ImageView", "skewX": 7, )" + picture("fileNameData", "blue.png"), child);
  for (const auto& [version, expected] : {std::pair("2.0", "7 5 6"), std::pair("3.x", "7 1 2")}) {
    files.write("ui/nodes.json", R"({"Version": ")"s + version + R"(", "nodeTree": )" + image + "}");
    EXPECT_EQ(expected,
              run("w = cc.CSLoader:createNode('ui/nodes.json') return w:getSkewX(), w:getChildren()[1]:getPosition()"));
  }
}

// A callback is only a name in the file, and the handler turns it into a function. "Touch" reports
// the raw phases, so one tap gives 0 for its start and 2 for its end. "Event" reports what
// happened to the box, here the single code 0 for being selected.
TEST_F(WidgetReaderTest, AHandlerHearsTheTouchesAndEventsThatAWidgetNames) {
  struct Handler : Node, studio::WidgetCallBackHandlerProtocol {
    ui::Widget::TouchCallback onLocateTouchCallback(const std::string& name) override {
      // The function keeps a plain pointer to the handler, so the handler has to live as long as
      // the box can be touched. It does here, because the box is among its descendants.
      return [this, name](Ref*, auto type) { heard += name + std::to_string(int(type)); };
    }
    ui::Widget::EditorEventCallback onLocateEventCallback(const std::string& name) override {
      return [this, name](Ref*, int code) { heard += name + std::to_string(code); };
    }
    std::string heard;
  };
  for (const auto& [type, expected] : {std::pair("Touch", "go0go2"), std::pair("Event", "go0")}) {
    files.writeCsb(
        "a.csb",
        designFile(R"(<N ctype="CheckBoxObjectData" Name="box" TouchEnable="True" CallBackName="go" CallBackType=")"s +
                   type + R"("><NormalBackFileData Path="red.png"/></N>)"));
    Node* root = CSLoader::createNode("a.csb");
    auto* box = static_cast<ui::Widget*>(root->getChildByName("box"));
    auto* handler = make<Handler>();
    // The loader is asked by hand with the name and type that the box has kept from the file,
    // since nothing else connects this handler with a tree made by createNode.
    CSLoader::getInstance()->bindCallback(box->getCallbackName(), box->getCallbackType(), box, handler);
    handler->addChild(root);
    scene->addChild(handler);
    tap(5, 5);
    EXPECT_EQ(expected, handler->heard);
    // The next round needs a box that has not been selected, with nothing of this round left under
    // the tap.
    scene->removeAllChildren();
  }
}

// At two pixels a point, a cell of 31 by 44 pixels is 15.5 by 22 points. The width is cut to 15
// before it is multiplied, so two digits give 30 and not 31.
TEST_F(WidgetReaderTest, OldFilesMeasureTheCellsOfAnAtlasInPixels) {
  director->setContentScaleFactor(2);
  loadJson(uiFile(record("LabelAtlas", R"("stringValue": "12", "charMapFile": "digits.png", "itemWidth": 31,
                                          "itemHeight": 44, "startCharMap": "0")"),
                  "", ""));
  EXPECT_EQ("30,22", ask("ContentSize"));
}

// Joining the file's folder with a missing font name gives the folder itself, and that path
// exists. The reader must not take it for a font file, so the name has to stay empty and the type
// 0.
TEST_F(WidgetReaderTest, ATextWithoutAFontDoesNotTakeItsFolderForOne) {
  loadJson(uiFile(record("Text", "")));
  // The file was written by the load before; it is read again by its full path, so that its folder
  // is found without any search path.
  run("w = reader:widgetFromJsonFile('" + files.folder + "ui/a.json')");
  EXPECT_EQ(" 0", ask("FontName Type"));
}

}  // namespace
