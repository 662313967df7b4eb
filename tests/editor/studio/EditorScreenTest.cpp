// Whole screens from the editor's files: one with every kind of widget in three encodings, and examples/editor.
#include "engine/editor/studio/nodes/CSLoader.h"
#include "engine/foundation/base/AutoreleasePool.h"
#include "tests/editor/studio/WidgetFilesTest.h"
#include "tests/support/GameTest.h"
#include "tests/support/damage.h"

using namespace engine;

namespace {

// Writes each widget as a record of a UI file and as an element of a design file.
class EditorScreenTest : public WidgetFilesTest {
 protected:
  struct Both {
    std::string json, xml;
    Both operator+(const Both& next) const { return {json + ", " + next.json, xml + next.xml}; }
  };

  static Both file(const std::string& key, const std::string& element, const std::string& name) {
    return {picture(key, name), "<" + element + R"( Type="Normal" Path="ui/)" + name + "\"/>"};
  }

  static Both widget(const std::string& className, const Rect& place, const Both& values,
                     const Both& parts = {R"("a": 0)", ""}, const Both& children = {}) {
    const std::string x = std::to_string(place.origin.x), y = std::to_string(place.origin.y);
    const std::string width = std::to_string(place.size.width), height = std::to_string(place.size.height);
    return {record(className,
                   parts.json + ", " + values.json + R"(, "anchorPointX": 0, "anchorPointY": 0, "x": )" + x +
                       ", \"y\": " + y + ", \"width\": " + width + ", \"height\": " + height,
                   children.json),
            "<N ctype=\"" + className + "ObjectData\" " + values.xml + "><Position X=\"" + x + "\" Y=\"" + y +
                "\"/><Size X=\"" + width + "\" Y=\"" + height + "\"/>" + parts.xml + "<Children>" + children.xml +
                "</Children></N>"};
  }

  static Both box(const std::string& className, const Rect& place, int red, const Both& children,
                  const Both& more = {R"("a": 0)", ""}) {
    const std::string level = std::to_string(red);
    return widget(
        className, place,
        Both{R"("colorType": 1, "bgColorOpacity": 255, "clipAble": true)", R"(ComboBoxIndex="1" ClipAble="True" )"} +
            more,
        {R"("bgColorG": 50, "bgColorB": 90, "bgColorR": )" + level,
         R"(<SingleColor G="50" B="90" R=")" + level + "\"/>"},
        children);
  }

  static Both screen() {
    const Both font{R"("fontName": "ui/round.ttf")", R"(<FontResource Path="ui/round.ttf"/>)"};
    const auto coin = [](float x, float y) {
      return widget("ImageView", {x, y, 44, 44}, {R"("tag": 1)", ""}, file("fileNameData", "FileData", "coin.png"));
    };
    return box(
        "Panel", {0, 0, 480, 320}, 50,
        widget(
            "Button", {20, 250, 150, 50},
            {R"("scale9Enable": true, "scale9Width": 150, "scale9Height": 50, "capInsetsX": 16, "capInsetsY": 16, "capInsetsWidth": 16, "capInsetsHeight": 16, "text": "Button", "fontSize": 22)",
             R"(Scale9Enable="True" Scale9OriginX="16" Scale9OriginY="16" Scale9Width="16" Scale9Height="16" ButtonText="Button" FontSize="22")"},
            file("normalData", "NormalFileData", "button.png") + font) +
            widget("CheckBox", {190, 260, 30, 30}, {R"("tag": 1)", ""},
                   file("backGroundBoxData", "NormalBackFileData", "box.png")) +
            widget("Text", {240, 262, 0, 0}, {R"("text": "Text", "fontSize": 22)", R"(LabelText="Text" FontSize="22")"},
                   font) +
            widget("TextField", {320, 260, 140, 30},
                   {R"("ignoreSize": false, "text": "", "placeHolder": "TextField", "fontSize": 22)",
                    R"(PlaceHolderText="TextField" FontSize="22")"},
                   font) +
            widget("Slider", {20, 210, 250, 10}, {R"("percent": 30)", R"(PercentInfo="30")"},
                   file("barFileNameData", "BackGroundData", "track.png") +
                       file("ballNormalData", "BallNormalData", "knob.png") +
                       file("progressBarData", "ProgressBarData", "bar.png")) +
            widget("LoadingBar", {20, 170, 250, 10}, {R"("percent": 70)", R"(ProgressInfo="70")"},
                   file("textureData", "ImageFileData", "bar.png")) +
            widget("TextAtlas", {290, 175, 0, 0},
                   {R"("stringValue": "42", "itemWidth": 30, "itemHeight": 44, "startCharMap": "0")",
                    R"(LabelText="42" CharWidth="30" CharHeight="44" StartChar="0")"},
                   file("charMapFileData", "LabelAtlasFileImage_CNB", "digits.png")) +
            widget("TextBMFont", {380, 175, 0, 0}, {R"("text": "+75")", R"(LabelText="+75")"},
                   file("fileNameData", "LabelBMFontFile_CNB", "digits.fnt")) +
            box("ScrollView", {20, 20, 130, 120}, 100, coin(10, 240) + coin(105, 190),
                {R"("innerWidth": 200, "innerHeight": 300)", ""}) +
            box("ListView", {175, 20, 130, 120}, 140, coin(0, 0) + coin(0, 0) + coin(0, 0),
                {R"("direction": 1, "gravity": 1, "itemMargin": 4)",
                 R"(DirectionType="Vertical" HorizontalType="Align_Right" ItemMargin="4")"}) +
            box("PageView", {330, 20, 130, 120}, 0,
                box("Panel", {0, 0, 130, 120}, 180, coin(43, 38)) + box("Panel", {0, 0, 130, 120}, 0, {})));
  }

  std::vector<Color4B> show(const std::string& name) {
    run("w:retain() w:removeFromParent() scene:removeAllChildren() scene:addChild(w) w:release()");
    frames(2);
    capture("editor-" + name + ".png");
    std::vector<Color4B> pixels;
    for (float y = 1; y < 320; y += 4)
      for (float x = 1; x < 480; x += 4) pixels.push_back(pixel(x, y));
    return pixels;
  }
};

TEST_F(EditorScreenTest, EveryKindOfWidgetLooksTheSameFromThreeEncodings) {
  loadJson(uiFile(screen().json));
  const auto fromJson = show("json");
  EXPECT_COLOR(Color4B(95, 224, 192, 255), pixel(180, 175));  // the loading bar, and beyond its end
  EXPECT_COLOR(Color4B(50, 50, 90, 255), pixel(210, 175));
  EXPECT_COLOR(Color4B(201, 122, 26, 255), pixel(283, 70));  // the second coin of the list
  loadBinary(uiFile(screen().json));
  EXPECT_TRUE(fromJson == show("binary"));
  loadDesign(screen().xml);
  EXPECT_TRUE(fromJson == show("flat"));
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(EditorScreenTest, DamagedFlatBuffersOfItDoNoHarm) {
  int copies = 0;
  damage(files.writeCsb("a.csb", designFile(screen().xml)), [&](const auto& bytes) {
    if (++copies % 8) return;  // widgets take long to make
    files.write("a.csb", bytes);
    const AutoreleasePool pool("one file");
    CSLoader::createNode("a.csb");
  });
}

using EditorExampleTest = GameTest;

TEST_F(EditorExampleTest, ItsClipsFollowEachOtherAndEachEventComesOnce) {
  useFilesOf("examples/editor");
  run("require 'main'");
  frames(2);
  run(R"(function find(name) return ccui.Helper:seekWidgetByName(cc.Director:getInstance():getRunningScene():getChildByName('screen'), name) end
         function story()
           local lines = {}
           for i, item in ipairs(find('log'):getItems()) do lines[i] = item:getString() end
           return find('coins'):getString(), table.concat(lines, ', ')
         end)");
  frames(30, 0.1);
  EXPECT_EQ("150 clip: open, event: unlocked, clip: close, event: shut, clip: wait", run("return story()"));
  tap(310, 84);
  frames(17, 0.1);
  EXPECT_EQ("180 event: shut, clip: wait, clip: open, event: unlocked, clip: close", run("return story()"));
}

}  // namespace
