/*
 * Checks how whole widget files in JSON and binary form become widget trees, and what happens to
 * files or parts that cannot be used. Text goes through a helper that loads it in one encoding and
 * then the other, after which the loaded widget is questioned through Lua. The reader is one
 * shared object that remembers design sizes and the current folder between loads, so several tests
 * depend on the order of their loads. The last tests register Lua functions that make widgets, and
 * call back into the reader while it is at work.
 */
#include "engine/editor/studio/ui-files/GUIReader.h"

#include "engine/foundation/base/AutoreleasePool.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Widget.h"
#include "tests/editor/studio/WidgetFilesTest.h"
#include "tests/support/damage.h"

using namespace engine;
using studio::GUIReader;

namespace {

class GUIReaderTest : public WidgetFilesTest {
 protected:
  // The trace begins after the first check, so a failure marked "binary" comes from the second
  // load and an unmarked one from JSON.
  template <class Check>
  void inBothEncodings(const std::string& text, Check check) {
    loadJson(text);
    check();
    SCOPED_TRACE("binary");
    loadBinary(text);
    check();
  }
  bool logged(const std::string& words) { return scripts.takeLog().find(words) != std::string::npos; }
};

// The numbers weigh 1000, 100, 10 and 1 and may exceed one digit. A fifth number is dropped, empty
// ones count as 0, and a value too large for int stops at its maximum. The short "1.2.3" gives 0.
TEST_F(GUIReaderTest, AVersionIsItsFourNumbersAsDigits) {
  const std::pair<const char*, int> cases[] = {{"1.0.0.0", 1000},          {"0.2.4.0", 240},    {"1.2.3", 0},
                                               {"1.2.345", 4684},          {"1.2.3.4.5", 1234}, {"1......", 1000},
                                               {"99999999999", 2147483647}};
  for (const auto& [text, number] : cases) EXPECT_EQ(number, GUIReader::getInstance()->getVersionInteger(text)) << text;
}

TEST_F(GUIReaderTest, ARootWithoutASizeGetsThatOfTheDesign) {
  const auto stored = [](const char* name) { return GUIReader::getInstance()->getFileDesignSize(name); };
  const std::string design = R"("designWidth": 200, "designHeight": 100, )";
  inBothEncodings(uiFile(record("Panel", ""), design), [&] { EXPECT_EQ("200,100", ask("ContentSize")); });
  // One given side is enough to keep the design size away: the missing height stays 0 instead of
  // becoming 100.
  inBothEncodings(uiFile(record("Panel", R"("width": 5)"), design), [&] { EXPECT_EQ("5,0", ask("ContentSize")); });
  EXPECT_EQ(Size(200, 100), stored("ui/a.json"));
  EXPECT_EQ("ui/", run("return reader:getFilePath()"));

  // The design width stands after the widget tree here. The binary reader takes entries as they
  // come, so the root is sized before the width is known; JSON finds keys in whatever order they
  // stand.
  const std::string late = uiFile(record("Panel", "") + R"(, "designWidth": 200)", R"("designHeight": 100, )");
  loadBinary(late);
  EXPECT_EQ("0,100", ask("ContentSize"));
  EXPECT_EQ(Size(480, 320), stored("ui/a.csb"));
  loadJson(late);
  EXPECT_EQ("200,100", ask("ContentSize"));
}

TEST_F(GUIReaderTest, SheetsStandBesideAJsonFileAndAreNamedInFullInABinaryOne) {
  const std::string image = record("ImageView", picture("fileNameData", "green", 1));
  loadJson(uiFile(image, R"("textures": ["sheet.plist"], )"));
  EXPECT_EQ("4,6", ask("ContentSize"));
  // The frames of the JSON pass would otherwise still be cached, and the binary file would find
  // "green" without loading its own sheet.
  SpriteFrameCache::getInstance()->removeSpriteFrames();
  loadBinary(uiFile(image, R"("textures": ["ui/sheet.plist"], )"));
  EXPECT_EQ("4,6", ask("ContentSize"));
}

TEST_F(GUIReaderTest, ChildrenJoinTheirParentAsItsKindAsks) {
  const std::string child = record("ImageView", R"("name": "dot", "x": 10, "y": 10)");
  const std::string size =
      R"("ignoreSize": false, "width": 100, "height": 40, "anchorPointX": 0.5, "anchorPointY": 0.5)";
  const auto place = [this] { return run("return w:getChildByName('dot'):getPosition()"); };
  // Positions in these files count from the parent's anchor point: 10 + 0.5 * 100 = 60 and 10 +
  // 0.5 * 40 = 30. A panel adds nothing.
  inBothEncodings(uiFile(record("Button", size, child)), [&] { EXPECT_EQ("60 30", place()); });
  inBothEncodings(uiFile(record("Panel", size, child)), [&] { EXPECT_EQ("10 10", place()); });
  // The bare 7 among the children is no widget record and has to be skipped, not counted as an
  // item.
  inBothEncodings(uiFile(record("ListView", "", child + ", 7, " + child)),
                  [&] { EXPECT_EQ("2", run("return #w:getItems()")); });
  // A page view takes panels as pages, so the image is dropped with a log line while the panel
  // after it still arrives.
  inBothEncodings(uiFile(record("PageView", "", child + ", " + record("Panel", ""))), [&] {
    EXPECT_EQ("1 1", run("return #w:getPages(), w:getChildrenCount()"));
    EXPECT_TRUE(logged("\"dot\" is left out"));
  });
  // In a file of this older version the position of a button's child is taken as it stands.
  loadJson(uiFile(record("Button", size, child), "", "0.2.4.9"));
  EXPECT_EQ("10 10", place());
}

// A quarter of the width plus the anchor's offset: 0.25 * 100 + 50 = 75. The missing y percentage
// counts as 0, which leaves 0.5 * 40 = 20.
TEST_F(GUIReaderTest, APositionInPercentCountsFromTheAnchorPointToo) {
  const std::string child = record("ImageView", R"("positionType": 1, "positionPercentX": 0.25)");
  loadJson(uiFile(record("Widget", R"("ignoreSize": false, "width": 100, "height": 40)", child)));
  EXPECT_EQ("75 20", run("scene:addChild(w) return w:getChildren()[1]:getPosition()"));
}

TEST_F(GUIReaderTest, TheActionsOfAFileMoveTheWidgetsThatWereMadeOfIt) {
  const std::string animation = R"("animation": {"actionlist": [{"name": "go", "unittime": 0.1, "actionnodelist": [
      {"ActionTag": 7, "actionframelist": [{"frameid": 0, "positionx": 0, "positiony": 0},
                                           {"frameid": 2, "positionx": 30, "positiony": 40}]}]}]}, )";
  const std::string tree = record("Panel", "", record("ImageView", R"("actiontag": 7)"));
  // The action is asked for under the bare file name, "a.json" or "a.csb", though the file lies in
  // "ui/". Two units of 0.1 s are over well before the five frames are.
  const auto play = [this](const std::string& file) {
    run("scene:addChild(w) ccs.ActionManagerEx:getInstance():playActionByName('" + file + "', 'go')");
    frames(5, 0.1);
    return run("return w:getChildren()[1]:getPosition()");
  };
  loadJson(uiFile(tree, animation));
  EXPECT_EQ("30 40", play("a.json"));
  loadJson(uiFile(tree, animation, "0.2.0.0"));
  EXPECT_EQ("30 40", play("a.json"));
  loadBinary(uiFile(tree, animation));
  EXPECT_EQ("30 40", play("a.csb"));
}

TEST_F(GUIReaderTest, AWidgetOfAnUnknownClassIsLeftOutWithItsChildren) {
  const std::string inner = record("Button", "");
  // One child of three remains: "Dial" takes its inner button with it, and "ButtonReader" is no
  // widget class.
  const std::string children = record("Dial", "", inner) + ", " + record("ButtonReader", "") + ", " + inner;
  inBothEncodings(uiFile(record("Panel", "", children)), [&] {
    EXPECT_EQ("1", ask("ChildrenCount"));
    EXPECT_TRUE(logged("\"Dial\" is left out"));
  });
  // An old "DragPanel" becomes a scroll view, and its button is kept.
  loadJson(uiFile(record("DragPanel", "", record("Text", "") + ", " + inner), "", ""));  // "Text" came later
  EXPECT_EQ("ScrollView 1", ask("Description ChildrenCount"));
}

TEST_F(GUIReaderTest, AFileThatIsBrokenOrOfAnotherKindGivesNilAndALogLine) {
  const std::string panel = record("Panel", "");
  std::string deep = panel;
  // Wrapping the panel 200 times gives 201 levels, which the reader must refuse like a broken
  // file.
  for (int level = 0; level < 200; ++level) deep = record("Panel", "", deep);
  files.write("cut.json", uiFile(panel).substr(0, 40));
  files.write("empty.json", std::string("{}"));
  files.write("unknown.json", uiFile(record("Dial", "")));
  files.write("deep.json", uiFile(deep));
  files.write("old.csb", binaryJson(uiFile(panel, "", "0.2.4.9")));
  files.write("sound.csb", binaryJson(uiFile(panel)));
  files.writeCsb("nodes.csb", designFile(""));
  for (const std::string name : {"missing.json", "cut.json", "empty.json", "unknown.json", "deep.json", "sound.csb"}) {
    EXPECT_EQ("nil", run("return reader:widgetFromJsonFile('" + name + "')")) << name;
    EXPECT_TRUE(logged(name + ": ")) << name;
  }
  // A valid file in the wrong format counts as broken as well: JSON text, a node file, and a
  // binary file marked with an old version.
  for (const std::string name : {"missing.csb", "old.csb", "nodes.csb", "deep.json"}) {
    EXPECT_EQ("nil", run("return reader:widgetFromBinaryFile('" + name + "')")) << name;
    EXPECT_TRUE(logged(name + ": ")) << name;
  }
}

TEST_F(GUIReaderTest, DamagedBinaryFilesDoNoHarm) {
  const std::string children = record("Button", picture("normalData", "blue.png") + R"(, "scale9Enable": true)") +
                               ", " + record("Slider", R"("percent": 5, "layoutParameter": {"type": 2, "align": 3})");
  int copies = 0;
  damage(binaryJson(uiFile(record("ListView", R"("direction": 1, "gravity": 2, "colorType": 1)", children))),
         [&](const auto& bytes) {
           // One damaged copy in eight is tried. Nothing is expected of the results; the test
           // passes if the calls come back.
           if (++copies % 8) return;  // widgets take long to make
           // A pool for each copy frees its widgets at the end of the round, so they do not pile
           // up over the whole test.
           const AutoreleasePool pool("one file");
           files.write("ui/a.csb", bytes);
           GUIReader::getInstance()->widgetFromBinaryFile("ui/a.csb");
         });
}

// ---- Classes that scripts make ----

TEST_F(GUIReaderTest, AScriptsClassIsReadAsItsKindAndThenGetsItsCustomProperty) {
  // The second registration of "Dial" must replace the first, whose last argument is Lua's error
  // function and would raise if it were called.
  run(R"(ccs.CustomGUIReader:create('Dial', function() return ccui.Button:create() end, error)
         ccs.CustomGUIReader:create('Dial', function() return ccui.Slider:create() end, function(class, widget, json)
           heard = class .. ' ' .. widget:getPercent() .. ' ' .. json
         end))");
  // The property is a string that holds JSON itself. The handler gets it parsed and written anew
  // without spaces, or null when it is missing or cannot be parsed.
  const std::pair<std::string, std::string> cases[] = {
      {R"(, "customProperty": "{ \"steps\": [1, 2] }")", R"({"steps":[1,2]})"},
      {"", "null"},
      {R"(, "customProperty": "{")", "null"}};
  for (const auto& [property, json] : cases)
    inBothEncodings(uiFile(record("Dial", R"("percent": 30)" + property)), [&, &json = json] {
      EXPECT_EQ("ccui.Slider Dial 30 " + json, run("local was = heard heard = nil return tolua.type(w), was"));
    });
  EXPECT_TRUE(logged("custom property"));
  // Arguments of the wrong type are reported with the message for a wrong count, hence 3 against
  // 3.
  EXPECT_TRUE(error("ccs.CustomGUIReader:create(5, print, print)")
                  .ends_with("ccs.CustomGUIReader:create has wrong number of arguments: 3, was expecting 3"));
}

TEST_F(GUIReaderTest, ACreateFunctionThatGoesWrongLosesOnlyItsWidget) {
  const std::string file =
      uiFile(record("Panel", "", record("Odd", "") + ", " + record("ImageView", picture("fileNameData", "blue.png"))));
  files.write("other.json", uiFile(record("Panel", "")));
  // The bodies raise an error, return something that is no widget, load the very file being read,
  // load another one, or register the class again while it is in use. The image that follows must
  // still be made.
  for (const std::string body :
       {"error('no')", "return 5", "return cc.Node:create()", "return reader:widgetFromJsonFile('ui/a.json')",
        "reader:widgetFromJsonFile('other.json')", "ccs.CustomGUIReader:create('Odd', 1, 2)"}) {
    run("ccs.CustomGUIReader:create('Odd', function() " + body + " end, nil)");
    loadJson(file);
    // The width 8 shows that "blue.png" was still looked up in "ui/", even after a nested load of
    // a file from another folder.
    EXPECT_EQ("1 8", run("return w:getChildrenCount(), w:getChildren()[1]:getContentSize().width")) << body;
  }
  // Destroying the reader in the middle of its own load must not lose the tree: the new widget and
  // the image both arrive.
  run("ccs.CustomGUIReader:create('Odd', function() ccs.GUIReader:destroyInstance() return ccui.Widget:create() end, "
      "nil)");
  loadJson(file);
  EXPECT_EQ("2", ask("ChildrenCount"));
}

}  // namespace
