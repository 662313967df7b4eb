/*
 * Checks the loader that turns exported files, design files and JSON into node trees. The tests of
 * loading write small files, load them by name, and look at the nodes and at the log. Two readers
 * defined here let files ask for a game's own classes, one of which hands out callbacks. One
 * sprite is described in several encodings and held to the same expectations in each. A refused
 * load gives null, and nodes it had already made go when the next frame releases them.
 */
#include "engine/editor/studio/nodes/CSLoader.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/editor/LoadBudget.h"
#include "engine/editor/studio/attachChild.h"
#include "engine/editor/studio/nodes/NodeReaders.h"
#include "engine/editor/studio/nodes/WidgetCallBackHandlerProtocol.h"
#include "engine/editor/studio/scenes/ComAudio.h"
#include "engine/editor/studio/timeline/ActionTimeline.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/foundation/base/AutoreleasePool.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/ScriptTest.h"
#include "tests/support/binaryJson.h"
#include "tests/support/damage.h"

using namespace engine;
using namespace studio;
using namespace std::string_literals;

namespace {

// ---- A game's own classes ----

struct Screen : Node, WidgetCallBackHandlerProtocol {
  // The callback keeps a plain pointer to the screen, so it must not be called after the screen is
  // gone. For "unknown" there is none, which the loader has to report as not bound.
  ui::Widget::ClickCallback onLocateClickCallback(const std::string& name) override {
    if (name == "unknown") return nullptr;
    return [this, name](Ref*) { clicked += name + " "; };
  }
  std::string clicked;
};

struct ScreenReader : ReaderOf<ScreenReader, csb::WidgetOptions, NodeReader> {
  Node* createNodeWithFlatBuffers(const csb::AnyOptions*) override { return last = make<Screen>(); }
  // Weak, so that a test can see when the node is destroyed without keeping it alive itself.
  WeakPtr<Node> last;
};

struct PadReader : ReaderOf<PadReader, csb::WidgetOptions, NodeReader> {
  csb::OptionsOffset createOptionsWithFlatBuffers(const DesignElement& element, csb::Builder& builder) override {
    return createCommonOptions(element, builder, WITH_CALLBACKS).o;
  }
  Node* createNodeWithFlatBuffers(const csb::AnyOptions* options) override {
    ui::Widget* pad = ui::Widget::create();
    // Without this the widget would take its size from its content, of which it has none, and the
    // size from the file would leave nothing to tap.
    pad->ignoreContentAdaptWithSize(false);
    pad->setTouchEnabled(true);
    pad->setCallbackType(csb::text(tableOf(options).callBackType()));
    pad->setCallbackName(csb::text(tableOf(options).callBackName()));
    setPropsWithFlatBuffers(pad, options);
    return pad;
  }
};

// A file asks for these without the ending: the ctype PadObjectData leads to PadReader, and the
// custom class Screen to ScreenReader.
const ObjectFactory::TInfo ownReaders[] = {{"ScreenReader", ScreenReader::createInstance},
                                           {"PadReader", PadReader::createInstance}};

class CSLoaderTest : public ScriptTest {
 protected:
  CSLoaderTest() {
    files.write("fire.plist", R"(<?xml version="1.0"?><plist version="1.0"><dict>
      <key>maxParticles</key><integer>30</integer><key>particleLifespan</key><real>1</real>
      <key>textureFileName</key><string>red.png</string></dict></plist>)");
  }

  // The same sprite in every encoding.
  static void expectHero(Node* node) {
    auto* hero = dynamic_cast<Sprite*>(node);
    ASSERT_TRUE(hero);
    // The picture is 20 by 10, but the content size below is 21 by 11: the size from the file must
    // not change which part of the texture is shown.
    EXPECT_EQ(Size(20, 10), hero->getTextureRect().size);
    EXPECT_EQ(Vec2(100, 50), hero->getPosition());
    EXPECT_EQ(Vec2(2, 3), Vec2(hero->getScaleX(), hero->getScaleY()));
    EXPECT_EQ(Vec2(4, 5), Vec2(hero->getRotationSkewX(), hero->getRotationSkewY()));
    EXPECT_EQ(Vec2(0.25f, 1), hero->getAnchorPoint());
    EXPECT_EQ(Size(21, 11), hero->getContentSize());
    EXPECT_EQ(Color3B(200, 2, 3), hero->getColor());
    // Some of the encodings say 300, of which one byte keeps 300 - 256 = 44.
    EXPECT_EQ(44, hero->getOpacity());
    EXPECT_EQ(6, hero->getLocalZOrder());
    EXPECT_EQ(8, hero->getTag());
    // The action tag is not the node's tag: a timeline finds its nodes by it, so it is kept apart
    // in the user object.
    EXPECT_EQ(7, static_cast<timeline::ActionTimelineData*>(hero->getUserObject())->getActionTag());
    EXPECT_TRUE(hero->isFlippedX() && !hero->isFlippedY());
    EXPECT_FALSE(hero->isVisible());
  }

  static void expectSound(Node* node) {
    auto* audio = dynamic_cast<ComAudio*>(node->getComponent("bell"));
    ASSERT_TRUE(audio);
    EXPECT_STREQ("bell.wav", audio->getFile());
    EXPECT_TRUE(audio->isLoop());
  }

  static std::string nested(const std::string& file, const std::string& attributes = "") {
    return "<N ctype='ProjectNodeObjectData' " + attributes + "><FileData Path='" + file + "'/></N>";
  }

  EditorFiles files;
  const std::string map = TEST_DATA "/maps/orthogonal.tmx";
  // Moves the node with the action tag 3 from x = 0 to x = 100 within ten frames.
  const std::string walk = R"(<Animation Duration="10" Speed="1">
    <T ActionTag="3" FrameType="PositionFrame"><F/><F FrameIndex="10" X="100"/></T></Animation>)";
};

}  // namespace

TEST_F(CSLoaderTest, ReadsFlatBuffersByTheNumbersOfTheirFields) {
  using Floats = FlatTable::Floats;
  // The fields are given by number and not through the schema's names, so a field that changes its
  // number there makes this test fail, as it would break files that were exported before.
  const auto common = flatTable({{0, "hero"s},
                                 {1, 7},
                                 {2, Floats{4, 5}},
                                 {3, 6},
                                 {4, std::uint8_t(0)},
                                 {5, std::uint8_t(44)},
                                 {6, 8},
                                 {7, Floats{100, 50}},
                                 {8, Floats{2, 3}},
                                 {9, Floats{0.25f, 1}},
                                 {10, Color4B(200, 2, 3, 255)},
                                 {11, Floats{21, 11}},
                                 {12, std::uint8_t(1)}});
  const FlatTable root =
      flatNode("Node", {},
               {flatNode("Sprite", {{1, flatTable({{0, "green"s}, {2, 1}})}}),
                flatNode("SimpleAudio", {{1, "bell"s}, {3, std::uint8_t(1)}, {5, flatTable({{0, "bell.wav"s}})}}),
                flatNode("ProjectNode", {{1, "bare.csb"s}}),
                flatNode("Sprite", {{0, common}, {1, flatTable({{0, "red.png"s}})}})});
  files.write("bare.csb", flatNodeFile({{{3, "SingleNode"s}}}));
  // Field 0 of the file lists the sprite sheets, here the one that holds green, and field 2 is the
  // root node.
  files.write("a.csb", FlatTable{{{0, FlatTable::Texts{"ui/sheet.plist"}}, {2, flatTable(root.fields)}}}.asFile());

  const auto& children = CSLoader::createNode("a.csb")->getChildren();
  ASSERT_EQ(4, children.size());
  EXPECT_EQ(Size(4, 6), static_cast<Sprite*>(children[0])->getTextureRect().size);
  // This sprite has no common options, so it gets the format's defaults: its anchor point is (0,
  // 0) and not the middle, where a sprite's own default lies.
  EXPECT_EQ(Vec2(), children[0]->getAnchorPoint());
  EXPECT_EQ(1, children[0]->getScaleX());
  EXPECT_EQ(Color3B::WHITE, children[0]->getColor());
  expectSound(children[1]);
  expectHero(children[3]);
  EXPECT_EQ("hero", children[3]->getName());
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(CSLoaderTest, ShowsADesignFileAsItsExport) {
  // The last sprite tests how repeated and odd values are read. The second Position changes only
  // X, which gives (100, 50). FlipY does not count, because only "True" with a capital is true.
  // After the empty Children neither the second list nor the Size of 99 has an effect, but the
  // FileData still does.
  const std::string design = designFile(R"(
    <N ctype="SpriteObjectData"><Position X="200" Y="100"/><Scale ScaleX="5" ScaleY="5"/><CColor A="128"/>
      <FileData Type="PlistSubImage" Path="green" Plist="ui/sheet.plist"/><Size X="4" Y="6"/></N>
    <N ctype="SimpleAudioObjectData" Name="bell" Loop="True"><FileData Path="bell.wav"/></N>
    <N ctype="ParticleObjectData"><FileData Type="PlistSubImage" Path="fire.plist"/></N>
    <N ctype="GameMapObjectData" VisibleForFrame="False"><FileData Path=")" +
                                        map + R"("/></N>
    <N ctype="SpriteObjectData" ActionTag="7" Tag="8" ZOrder="6" Alpha="300" RotationSkewX="4" RotationSkewY="5"
       FlipX="True" FlipY="true" VisibleForFrame="False">
      <Position X="1" Y="50"/><Position X="100"/><Scale ScaleX="2" ScaleY="3"/><AnchorPoint ScaleX="0.25" ScaleY="1"/>
      <CColor R="200" G="2" B="3"/><Size X="21" Y="11"/>
      <Children/><Children><N/></Children><Size X="99"/><FileData Type="Normal" Path="red.png"/></N>)");
  files.writeCsb("a.csb", design);
  files.write("a.csd", design);
  for (const char* load : {"cc.CSLoader:createNode('a.csb')",
                           "cc.CSLoader:getInstance():createNodeWithFlatBuffersForSimulator('a.csd')"}) {
    // The tree of the round before has to go first, or the lookup of "root" would find that one
    // again.
    run("scene:removeAllChildren() scene:addChild("s + load + ", 0, 'root')");
    const auto& children = scene->getChildByName("root")->getChildren();
    ASSERT_EQ(5, children.size());
    expectSound(children[1]);
    EXPECT_TRUE(dynamic_cast<ParticleSystemQuad*>(children[2]));
    EXPECT_TRUE(dynamic_cast<TMXTiledMap*>(children[3]));
    expectHero(children[4]);
    EXPECT_EQ(0, children[4]->getChildrenCount());
    frame();
    // Scaled by 5 from (200, 100), the picture of 4 by 6 covers x from 200 to 220 and y from 100
    // to 130, and the A of 128 shows it at about half. With its anchor point in the middle it
    // would also cover x = 195, which has to stay black.
    EXPECT_NEAR(128, pixel(210, 115).g, 2);
    EXPECT_EQ(0, pixel(195, 115).g);
  }
}

TEST_F(CSLoaderTest, ReadsJsonWithItsFolderBeforeThePictures) {
  // The pictures and the sheet are looked up from ui/, so "../red.png" is the one in the folder
  // above, while the path of the sound stays as it is written.
  files.write("ui/a.ExportJson", R"({"textures": ["sheet.plist"], "texturesPng": [], "nodeTree": {"classname": "Node",
    "options": {"visible": true, "components": [{"componentType": "Other"},
      {"componentType": "ComAudio", "componentName": "bell", "comAudioFilePath": "bell.wav", "comAudioloop": true}]},
    "children": [
      {"classname": "Sprite", "options": {"fileName": "green", "rotation": 30, "skewY": 9, "visible": true}},
      {"classname": "Particle", "options": {"plistFile": "fire.plist", "particleNum": 12}},
      {"classname": "TMXTiledMap", "options": {"tmxFile": ")" +
                                     map + R"("}},
      {"classname": "Sprite", "options": {"fileName": "../red.png", "x": 100, "y": 50, "scaleX": 2, "scaleY": 3,
        "rotationSkewX": 4, "rotationSkewY": 5, "anchorPointX": 0.25, "anchorPointY": 1, "width": 21, "height": 11,
        "opacity": 300, "colorR": 200, "colorG": 2, "colorB": 3, "ZOrder": 6, "tag": 8, "actionTag": 7, "flipX": true}},
      {"classname": "Ghost", "children": [{"classname": "Node"}]}]}})");
  scene->addChild(CSLoader::createNode("ui/a.ExportJson"), 0, "root");
  frame();
  Node* root = scene->getChildByName("root");
  const auto& children = root->getChildren();
  ASSERT_EQ(4, children.size());
  expectSound(root);
  EXPECT_EQ(Size(4, 6), children[0]->getContentSize());
  EXPECT_EQ(Vec2(30, 9), Vec2(children[0]->getRotation(), children[0]->getSkewY()));
  // The file's particleNum replaces the 30 particles of the plist.
  EXPECT_EQ(12, static_cast<ParticleSystemQuad*>(children[1])->getTotalParticles());
  EXPECT_TRUE(dynamic_cast<TMXTiledMap*>(children[2]));
  expectHero(children[3]);
  // The frame above has released what the load created, so only the parent may still hold the
  // sprite. A reference too many would be a leak.
  EXPECT_EQ(1u, children[3]->getReferenceCount());
  EXPECT_EQ("ui/a.ExportJson: a node of the class \"Ghost\" is left out: there is no such class", scripts.takeLog());

  // The folder of the last file stays recorded, so content that comes without a file still finds
  // blue.png in ui/. With recording off, the path is empty after a load.
  EXPECT_EQ("ui/ 8 true", run(R"(
    local loader = cc.CSLoader:getInstance()
    local path = loader:getJsonPath()
    local blue = loader:loadNodeWithContent('{"nodeTree": {"classname": "Sprite", "options": {"fileName": "blue.png"}}}')
    loader:setRecordJsonPath(false)
    loader:createNodeFromJson('ui/a.ExportJson')
    return path, blue:getContentSize().width, loader:getJsonPath() == '')"));
}

TEST_F(CSLoaderTest, ANestedJsonFileLeavesTheOuterOneItsFolder) {
  files.write("inner.json", R"({"nodeTree": {"classname": "Sprite", "options": {"fileName": "red.png"}}})");
  // The names of nested files are not looked up from ui/, but those of pictures are. The sprite
  // after the nested files finds blue.png only if the folder is set back to ui/ once inner.json,
  // which has no folder, is done.
  files.write("ui/a.json", R"({"nodeTree": {"classname": "Node", "children": [
    {"classname": "SubGraph", "options": {"fileName": "inner.json", "x": 5}},
    {"classname": "SubGraph", "options": {"fileName": "ui/a.json"}},
    {"classname": "Sprite", "options": {"fileName": "blue.png"}}]}})");
  const auto& children = CSLoader::createNode("ui/a.json")->getChildren();
  ASSERT_EQ(2, children.size());
  EXPECT_EQ(Vec2(20, 5), Vec2(children[0]->getContentSize().width, children[0]->getPositionX()));
  EXPECT_EQ(8, children[1]->getContentSize().width);
  EXPECT_TRUE(scripts.takeLog().starts_with("ui/a.json: the file holds itself"));
}

TEST_F(CSLoaderTest, ANestedFilePlaysByItselfAndIsLeftOutOfItself) {
  for (const std::string suffix : {".csb", ".csd"}) {
    const auto write = [&](const std::string& name, const std::string& design) {
      suffix == ".csb" ? void(files.writeCsb(name + suffix, design)) : files.write(name + suffix, design);
    };
    // The walker holds the file that holds it, so the circle closes one level down and not in the
    // file itself. Only the foot may remain in it.
    write("walker", designFile("<N ActionTag='3' Name='foot'/>" + nested("a" + suffix), walk));
    write("still", designFile(""));
    write("a", designFile(nested("walker" + suffix, "Name='walker'") + nested("missing" + suffix) +
                          nested("still" + suffix, "Name='still'")));
    CSLoader* loader = CSLoader::getInstance();
    Node* root =
        suffix == ".csb" ? loader->createNode("a.csb") : loader->createNodeWithFlatBuffersForSimulator("a.csd");
    scene->addChild(root);
    // At 60 frames a second this is frame 5.5. The timeline counts whole frames, so the foot is at
    // 5 of 10, which is x = 50, and the half keeps the result clear of rounding at the edge.
    frame(5.5 / 60);
    ASSERT_EQ(2, root->getChildrenCount());
    EXPECT_EQ(1, root->getChildByName("walker")->getChildrenCount());
    EXPECT_EQ(50, root->getChildByName("walker")->getChildByName("foot")->getPositionX());
    // A nested file without an animation must not get an action that has nothing to play.
    EXPECT_EQ(0, root->getChildByName("still")->getNumberOfRunningActions());
    const std::string log = scripts.takeLog();
    EXPECT_TRUE(log.starts_with("a" + suffix + ": the file holds itself")) << log;
    EXPECT_NE(std::string::npos, log.find("missing" + suffix + ": ")) << log;
  }
}

TEST_F(CSLoaderTest, TheRootGivesCallbacksToWidgetsAlsoInAndAfterANestedFile) {
  int x = 0;
  // Each pad is 20 wide and begins 20 further right than the one before, from x = 20 on. The taps
  // at 30, 50, 70 and 90 therefore each hit the middle of one pad.
  const auto pad = [&](const std::string& type, const std::string& name) {
    return "<N ctype='PadObjectData' CallBackType='" + type + "' CallBackName='" + name + "'><Position X='" +
           std::to_string(x += 20) + "'/><Size X='20' Y='20'/></N>";
  };
  files.writeCsb("inner.csb", designFile(pad("Click", "inside")));
  std::string children = nested("inner.csb") + pad("Click", "after");
  // Neither of these may be heard: the type is compared with its case, so "click" binds nothing,
  // and the screen has no callback for "unknown".
  children += pad("click", "lower") + pad("Click", "unknown");
  files.writeCsb("a.csb", designFile(children, "", "CustomClassName='Screen'"));
  // The second round loads the file again while the first screen is still in the scene. If the
  // loader bound to the earlier root, the new screen would miss its clicks.
  for (int round = 0; round < 2; ++round) {
    auto* screen = dynamic_cast<Screen*>(CSLoader::createNode("a.csb"));
    ASSERT_TRUE(screen);
    scene->addChild(screen);
    frame();
    for (int at = 30; at < 100; at += 20) tap(at, 10);
    EXPECT_EQ("inside after ", screen->clicked);
    EXPECT_FALSE(CSLoader::getInstance()->bindCallback("unknown", "Click", ui::Widget::create(), screen));
  }
}

TEST_F(CSLoaderTest, AClassWithoutAReaderIsAPlainNodeAndKeepsItsChildren) {
  // An unknown custom class falls back to the class of the ctype, so the first stays a sprite. An
  // unknown ctype becomes a plain node. The particles have a reader but no file to make them from,
  // so they are left out together with their child.
  files.writeCsb("a.csb", designFile(R"(<N ctype="SpriteObjectData" CustomClassName="Ghost"/>
    <N ctype="GhostObjectData" Name="ghost"><Children><N/></Children></N>
    <N ctype="ParticleObjectData"><Children><N/></Children></N>)"));
  const auto& children = CSLoader::createNode("a.csb")->getChildren();
  ASSERT_EQ(2, children.size());
  EXPECT_TRUE(dynamic_cast<Sprite*>(children[0]));
  EXPECT_EQ("ghost", children[1]->getName());
  EXPECT_EQ(1, children[1]->getChildrenCount());
  EXPECT_NE(std::string::npos, scripts.takeLog().find("a.csb: a node of the class \"Particle\" is left out"));

  // Nothing is known about the options of such a class, so they must not be read as common ones: 1
  // << 30 taken for the place of a table would lead far outside this small file.
  files.write("b.csb", flatNodeFile(flatNode("Ghost", {{0, 1 << 30}}, {flatNode("Node", {})})));
  EXPECT_EQ(1, CSLoader::createNode("b.csb")->getChildrenCount());
}

TEST_F(CSLoaderTest, ARefusedFileIsNullAndOneLogLine) {
  // The root counts as a level: tower(200) is the deepest that loads, and tower(201) is refused.
  // The JSON below is 201 deep as well, one node and 200 around it.
  const auto tower = [](int levels) {
    FlatTable node = flatNode("Node", {});
    for (int i = 1; i < levels; ++i) {
      std::vector<FlatTable> below;
      below.push_back(std::move(node));
      node = flatNode("Node", {}, std::move(below));
    }
    return flatNodeFile(node);
  };
  std::string deepJson = R"({"classname": "Node"})";
  for (int i = 0; i < 200; ++i) deepJson = R"({"classname": "Node", "children": [)" + deepJson + "]}";
  EditorFiles::Bytes cut = files.writeCsb("whole.csb", designFile("<N/>"));
  cut.resize(cut.size() / 2);
  files.write("cut.csb", cut);
  files.write("binary.csb", binaryJson(R"({"widgetTree": {}})"));
  files.write("deep.csb", tower(201));
  files.write("treeless.csb", FlatTable{{{3, flatTable({})}}}.asFile());
  // The custom class gives options written for a plain node to the reader of sprites, which
  // expects another layout. This refuses the whole file and not just the node.
  files.writeCsb("mistaken.csb", designFile("<N Name='a node' ActionTag='99999' CustomClassName='Sprite'/>"));
  files.write("cut.json", R"({"nodeTree": {)");
  files.write("screen.json", R"({"widgetTree": {}})");
  files.write("deep.json", R"({"nodeTree": )" + deepJson + "}");
  for (const std::string name : {"missing.csb", "cut.csb", "binary.csb", "deep.csb", "treeless.csb", "mistaken.csb",
                                 "missing.json", "cut.json", "screen.json", "deep.json", "whole.CSB"}) {
    EXPECT_EQ(nullptr, CSLoader::createNode(name)) << name;
    const std::string log = scripts.takeLog();
    EXPECT_TRUE(log.starts_with(name + ": ") && log.find('\n') == std::string::npos) << name << " says " << log;
  }
  EXPECT_EQ(nullptr, CSLoader::getInstance()->createNodeWithFlatBuffersForSimulator("cut.json"));
  files.write("tall.csb", tower(200));
  EXPECT_TRUE(CSLoader::createNode("tall.csb"));
}

TEST_F(CSLoaderTest, FilesThatNestForEverOrStandForTooMuchAreOneLogLine) {
  // The file is named in two ways, "./" and "././", and has to be known as the same one by both.
  // The log keeps the spelling used where it is left out.
  files.writeCsb("self.csb", designFile("<N Name='first'/>" + nested("././self.csb")));
  EXPECT_EQ(1, CSLoader::createNode("./self.csb")->getChildrenCount());
  EXPECT_EQ("././self.csb: the file holds itself, and is left out there", scripts.takeLog());

  // Each file nests the next one twice, so nine small files stand for 1 + 2 + 4 + ... + 256 = 511
  // nodes, though none of them holds itself.
  for (int i = 0; i < 8; ++i) {
    const std::string next = std::to_string(i + 1);
    files.writeCsb(std::to_string(i) + ".csb", designFile(nested(next + ".csb") + nested(next + ".csb")));
    const std::string graph = R"({"classname": "SubGraph", "options": {"fileName": ")" + next + R"(.json"}})";
    files.write(std::to_string(i) + ".json",
                R"({"nodeTree": {"classname": "Node", "children": [)" + graph + ", " + graph + "]}}");
  }
  files.writeCsb("8.csb", designFile(""));
  files.write("8.json", R"({"nodeTree": {"classname": "Node"}})");
  files.writeCsb("name.csb", designFile("<N Name='" + std::string(200'000, 'x') + "'/>"));
  for (const char* name : {"0.csb", "0.json", "name.csb"}) {
    EXPECT_TRUE(CSLoader::createNode(name)) << name;
    const LoadBudget most("screen");
    // Takes 99,900 of the 100,000 nodes and leaves 100, so files that loaded alone just before are
    // now too much. The long name fails too, because text counts against the same budget. The log
    // names the outer load, "screen", as the budget is its own.
    LoadBudget::takeNode(LoadBudget::mostNodes - 100);
    EXPECT_EQ(nullptr, CSLoader::createNode(name)) << name;
    EXPECT_EQ("screen: with all that it nests it would make more than 100000 nodes, or as much of text",
              scripts.takeLog());
  }
}

TEST_F(CSLoaderTest, WhatALoadDropsEndsThoughItPlays) {
  files.writeCsb("walker.csb", designFile("", walk, "CustomClassName='Screen'"));
  files.writeCsb("a.csb", designFile(nested("walker.csb") + "<N ActionTag='99999' CustomClassName='Sprite'/>"));
  EXPECT_EQ(nullptr, CSLoader::createNode("a.csb"));
  // The nested file was complete and playing when its neighbour made the load fail. The screen
  // still lives until the frame ends, and then it has to go: an action left running would keep it.
  EXPECT_TRUE(ScreenReader::getInstance()->last);
  frame();
  EXPECT_FALSE(ScreenReader::getInstance()->last);
}

TEST_F(CSLoaderTest, DamagedFlatBuffersDoNoHarm) {
  const auto sound =
      files.writeCsb("a.csb", designFile(R"(<N ctype="SpriteObjectData" ActionTag="3"><FileData Path="red.png"/>
    <Children><N ctype="SimpleAudioObjectData"/><N ctype="Ghost"/></Children></N>)" +
                                             nested("a.csb"),
                                         walk));
  damage(sound, [&](const EditorFiles::Bytes& bytes) {
    // Releases the nodes of each damaged file before the next one, so they do not pile up over all
    // the rounds.
    AutoreleasePool pool("one load");
    files.write("a.csb", bytes);
    if (Node* root = CSLoader::createNode("a.csb")) {
      timeline::ActionTimeline* action = CSLoader::createTimeline("a.csb");
      root->runAction(action);
      action->gotoFrameAndPlay(0);
      // Steps the action by hand, since no frame runs here. The cleanup then stops it, so that it
      // does not hold the root beyond this round.
      action->step(0.1f);
      root->cleanup();
    }
    CSLoader::destroyInstance();
    scripts.takeLog();
  });
}

TEST_F(CSLoaderTest, ChildrenBecomePagesOrItemsOrAreShiftedByTheAnchorPoint) {
  ui::PageView* pages = ui::PageView::create();
  ui::ListView* list = ui::ListView::create();
  for (Node* parent : std::initializer_list<Node*>{pages, list})
    for (Node* child : std::initializer_list<Node*>{Node::create(), ui::Widget::create(), ui::Layout::create()}) {
      child->runAction(timeline::ActionTimeline::create());
      attachChild(parent, child, ChildOrigin::ANCHOR_POINT);
      // A page view takes only the layout, and a list takes both widgets. A child that is refused
      // must have its action stopped, or the action would go on and keep it alive.
      EXPECT_EQ(child->getParent() ? 1 : 0, child->getNumberOfRunningActions());
    }
  EXPECT_EQ(1, pages->getPages().size());
  EXPECT_EQ(2, list->getItems().size());

  // Half of 100 by 40 is (50, 20), so a child at (10, 10) moves to (60, 30) if its position counts
  // from the anchor point. A layout's children count from its lower left corner in any case, so
  // they are not shifted.
  const auto place = [](ui::Widget* parent, ChildOrigin origin) {
    parent->ignoreContentAdaptWithSize(false);
    parent->setContentSize({100, 40});
    parent->setAnchorPoint({0.5f, 0.5f});
    ui::Widget* child = ui::Widget::create();
    child->setPosition({10, 10});
    attachChild(parent, child, origin);
    return child->getPosition();
  };
  EXPECT_EQ(Vec2(60, 30), place(ui::Widget::create(), ChildOrigin::ANCHOR_POINT));
  EXPECT_EQ(Vec2(10, 10), place(ui::Widget::create(), ChildOrigin::LOWER_LEFT_CORNER));
  EXPECT_EQ(Vec2(10, 10), place(ui::Layout::create(), ChildOrigin::ANCHOR_POINT));
}
