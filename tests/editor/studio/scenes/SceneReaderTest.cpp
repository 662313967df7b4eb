/*
 * Turns small scene descriptions into files, has the scene reader build nodes from them, and
 * checks the nodes, the pixels and the log. The texts come from SceneFiles, and many tests run
 * them as JSON and as binary, which must agree unless an expectation names a difference. The
 * reader is one shared instance whose lookup by tag refers to the scene it read last. Messages
 * gather in the script log; takeLog hands them over and empties it, so each check sees just what
 * came since the one before.
 */
#include "engine/editor/studio/scenes/SceneReader.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/content2d/tilemap/TMXTiledMap.h"
#include "engine/editor/studio/armature/Armature.h"
#include "engine/editor/studio/armature/ArmatureAnimation.h"
#include "engine/editor/studio/scenes/ComRender.h"
#include "engine/editor/studio/scenes/SerData.h"
#include "engine/foundation/base/AutoreleasePool.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/ui/layout/Layout.h"
#include "tests/editor/studio/scenes/SceneFiles.h"
#include "tests/support/ScriptTest.h"
#include "tests/support/damage.h"

using namespace engine;
using namespace studio;

namespace {

class SceneReaderTest : public ScriptTest, protected SceneFiles {
 protected:
  SceneReaderTest() {
    files.write("hero.json", R"({"hp": 3})");
    files.write("fire.plist", R"(<?xml version="1.0"?><plist version="1.0"><dict>
      <key>maxParticles</key><integer>30</integer><key>sourcePositionx</key><real>70</real>
      <key>textureFileName</key><string>red.png</string></dict></plist>)");
  }

  // What the one object of a scene with this component shows.
  Node* shownBy(Text component, Text suffix) {
    // The root and its object must exist, as front needs an element. An object that shows nothing
    // has no child, and the answer is null.
    const Node* root = read(sceneFile(object(R"("x": 5)", component)), suffix);
    const auto& shown = root->getChildren().front()->getChildren();
    return shown.empty() ? nullptr : shown.front();
  }

  const std::string hero = object(
      R"("name": "hero", "objecttag": 5, "x": 100, "y": 50, "scalex": 2, "scaley": 3, "rotation": 90, "zorder": 4)",
      component("CCSprite", "ui/blue.png") + "," + component("CCSprite", "red.png") + "," +
          component("CCComAttribute", "hero.json") + "," + component("CCComController"),
      object(R"("objecttag": 7, "visible": 0)"));
};

}  // namespace

TEST_F(SceneReaderTest, BuildsObjectsWithTheirComponentsFromEitherEncoding) {
  for (Text suffix : suffixes) {
    for (const Attach attachType : {Attach::EMPTY_NODE, Attach::RENDER_NODE}) {
      const std::string ofRoot = component("CCScene") + "," + component("CCSprite", "red.png") + "," +
                                 component("CCComAttribute", "hero.json");
      Node* root = read(sceneFile(hero + "," + object(R"("objecttag": 7)"), "", ofRoot), suffix, attachType);
      ASSERT_TRUE(root);
      EXPECT_EQ(root, reader()->getNodeByTag(100));
      // The canvas size reaches the root from JSON only; a root from a binary file keeps the zero
      // size.
      EXPECT_EQ(suffix == ".json" ? Size(960, 640) : Size(), root->getContentSize());
      EXPECT_TRUE(root->getComponent("myCCComAttribute"));
      ASSERT_EQ(2, root->getChildrenCount());  // the root shows nothing

      Node* node = root->getChildByName("hero");
      EXPECT_EQ(4, node->getLocalZOrder());
      // RENDER_NODE makes the object itself the sprite, so there is no render component to find.
      // EMPTY_NODE keeps a plain node with the component attached.
      EXPECT_EQ(attachType == Attach::RENDER_NODE, bool(dynamic_cast<Sprite*>(node)));
      EXPECT_EQ(attachType == Attach::EMPTY_NODE, bool(node->getComponent("myCCSprite")));
      // The controller goes by its class, not by the name myCCComController that the file gives
      // it.
      EXPECT_TRUE(node->getComponent("CCComController"));
      EXPECT_EQ(node, reader()->getNodeByTag(7)->getParent());
      EXPECT_FALSE(reader()->getNodeByTag(7)->isVisible());

      // The later picture, 20 x 10, is scaled to 40 x 30 and stands on end.
      scene->addChild(root);
      frame();
      // Turned by 90 degrees about (100, 50), the picture covers x from 85 to 115 and y from 30 to
      // 70, so the first point lies inside and the others outside. Without the turn x would reach
      // 120, and (117, 50) would be red.
      EXPECT_COLOR(Color4B::RED, pixel(113, 68));
      EXPECT_COLOR(Color4B::BLACK, pixel(117, 50));
      EXPECT_COLOR(Color4B::BLACK, pixel(100, 72));
      root->removeFromParent();
      // The test keeps no reference to the root, so once it has left the scene its tag must find
      // nothing.
      EXPECT_EQ(nullptr, reader()->getNodeByTag(100));
    }
  }
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(SceneReaderTest, ARenderComponentShowsEveryKindOfFile) {
  const std::string figure = R"({"armature_data": [{"name": "figure", "bone_data": [{"name": "arm"}]}],
    "animation_data": [{"name": "figure", "mov_data": [{"name": "idle", "dr": 5}, {"name": "wave", "dr": 5}]}]})";
  const std::string screen = R"({"version": "1.6.0.0", "widgetTree": {"classname": "Panel", "options": {"tag": 9}}})";
  write("figure.ExportJson", figure);
  files.writePicture("green", 1, 1, Color4B::WHITE);  // a file with the name of the sheet's frame
  for (Text suffix : suffixes) {
    // 4 x 6 is the size of the frame in the sheet; the plain file of that name would give 1 x 1.
    EXPECT_EQ(Size(4, 6), shownBy(component("CCSprite", "green", "ui/sheet.plist"), suffix)->getContentSize());
    const std::string map = TEST_DATA "/maps/orthogonal.tmx";
    EXPECT_TRUE(dynamic_cast<TMXTiledMap*>(shownBy(component("CCTMXTiledMap", map), suffix)));

    auto* fire = dynamic_cast<ParticleSystemQuad*>(shownBy(component("CCParticleSystemQuad", "fire.plist"), suffix));
    ASSERT_TRUE(fire);
    // The file has a source position of 70, which must not move the node itself.
    EXPECT_EQ(Vec2(), fire->getPosition());

    auto* armature = dynamic_cast<Armature*>(shownBy(component("CCArmature", "figure.ExportJson", "", "wave"), suffix));
    ASSERT_TRUE(armature);
    // idle comes first in the file, so wave shows that the movement named in the record was used.
    EXPECT_EQ("wave", armature->getAnimation()->getCurrentMovementID());

    write("screen" + suffix, screen);
    auto* panel = dynamic_cast<ui::Layout*>(shownBy(component("GUIComponent", "screen" + suffix), suffix));
    ASSERT_TRUE(panel);
    EXPECT_EQ(9, panel->getTag());
  }
}

TEST_F(SceneReaderTest, AComponentThatCannotBeMadeIsLeftOutAndLogged) {
  files.writePicture("red.jpg", 1, 1, Color4B::RED);
  files.write("broken.json", "{");
  // Some of these files are missing or of the wrong kind, while hero.json parses well but holds no
  // armature. level.json is a scene, not a screen; in the .csb round it is the file that the .json
  // round left behind.
  const std::string cases[] = {
      component("CCSprite", "red.jpg"),
      component("CCSprite", "missing.png"),
      component("CCSprite", "purple", "ui/sheet.plist"),
      component("CCTMXTiledMap", "green", "ui/sheet.plist"),
      component("CCArmature", "broken.json"),
      component("CCArmature", "hero.json"),
      component("GUIComponent", "red.png"),
      component("GUIComponent", "level.json"),
      component("CCComAttribute", "broken.json"),
      component("Unknown"),
  };
  for (Text suffix : suffixes) {
    for (Text each : cases) {
      EXPECT_EQ(nullptr, shownBy(each, suffix)) << each;
      // An attribute component shows no child even when it works, so for that class the message is
      // what counts.
      EXPECT_NE(std::string::npos, scripts.takeLog().find("level" + suffix + ": a component of the class")) << each;
    }
  }
}

TEST_F(SceneReaderTest, TheCallbackHearsOfEveryComponentRecord) {
  std::string heard;
  reader()->setTarget([&](Ref* component, void* data) {
    heard += component ? "made " : "none ";
    // The JSON answer below has no class name in it, so data is null for that encoding.
    if (data) heard += static_cast<SerData*>(data)->className() + std::string(" ");
  });
  const std::string components =
      component("CCSprite", "red.png") + "," + component("CCSprite") + "," + component("Odd");
  read(sceneFile(object(R"("x": 0)", components + ", null," + components)), ".json");
  EXPECT_EQ("made made none ", std::exchange(heard, ""));
  // The null at the start raises no call. The three calls belong to the records behind it, of
  // which only the one with a picture is made.
  read(sceneFile(object(R"("x": 0)", "null," + components)), ".csb");
  EXPECT_EQ("made CCSprite none CCSprite none Odd ", heard);
}

TEST_F(SceneReaderTest, RefusesWhatIsNoSceneAndLeavesOutWhatIsNoObject) {
  std::string deep;
  // Each round wraps the text so far as the only child, which nests the objects 200 deep, more
  // than the reader accepts.
  for (int i = 0; i < 200; ++i) deep = object(R"("x": 0)", "", deep);
  for (Text suffix : suffixes) {
    for (Text refused : {sceneFile(deep), std::string("[1]"), std::string("{}")}) {
      EXPECT_EQ(nullptr, read(refused, suffix));
      EXPECT_TRUE(scripts.takeLog().starts_with("level" + suffix + ": "));
    }
    // The object of the class Other takes its child with it, so of the two heroes only the one
    // beside it is counted.
    EXPECT_EQ(1, read(sceneFile(object(R"("x": 0)", "", hero, "Other") + "," + hero), suffix)->getChildrenCount());
    EXPECT_EQ("level" + suffix + R"(: an object of the class "Other" is left out: it is no "CCNode")",
              scripts.takeLog());
  }
  // The single member x is enough for an empty root, while {} is refused above.
  EXPECT_EQ(0, read(R"({"x": 4})", ".csb")->getChildrenCount());
  EXPECT_TRUE(read(sceneFile(""), ".JSON"));
  EXPECT_EQ(nullptr, read(sceneFile(""), ".txt"));
  EXPECT_TRUE(scripts.takeLog().starts_with("read file [level.txt] error!"));
  // The .JSON scene had a root with this tag, but after the refused .txt file it is no longer
  // found.
  EXPECT_EQ(nullptr, reader()->getNodeByTag(100));
}

TEST_F(SceneReaderTest, SurvivesDamagedBinaryFiles) {
  const std::string trigger = R"({"id": 1, "events": [{"id": 2}],
    "actions": [{"classname": "Jump", "dataitems": [{"key": "height", "value": 2.5}]}]})";
  int built = 0;
  damage(binaryJson(sceneFile(hero, trigger)), [&](const auto& bytes) {
    // The pool frees the nodes of each file before the next one is built, instead of keeping them
    // all until the end.
    const AutoreleasePool pool("one file");
    files.write("damaged.csb", bytes);
    built += reader()->createNodeWithSceneFile("damaged.csb", Attach::RENDER_NODE) != nullptr;
  });
  // If every damaged file were refused outright, the building of nodes would not be tested at all.
  EXPECT_GT(built, 0);
}

TEST_F(SceneReaderTest, ScriptsReadAScenesObjectsAndTakeItsComponentsAway) {
  write("level.json", sceneFile(hero));
  // The first read is given 2 and makes the object itself a sprite, though the reader then reports
  // 0 as its attach type. The second has no such argument and attaches a component; removing it
  // takes the picture along, from two children to one.
  EXPECT_EQ("cc.Sprite 0 3 ccs.ComRender 2 1 1.0.0.0 true", run(R"(
    local reader = ccs.SceneReader:getInstance()
    reader:createNodeWithSceneFile('level.json', 2)
    local itself, attachType = tolua.type(reader:getNodeByTag(5)), reader:getAttachComponentType()
    reader:createNodeWithSceneFile('level.json')
    local hero = reader:getNodeByTag(5)
    local render, before = tolua.type(hero:getComponent('myCCSprite')), hero:getChildrenCount()
    hero:removeComponent('myCCSprite')
    ccs.SceneReader:destroyInstance()
    return itself, attachType, hero:getComponent('myCCComAttribute'):getInt('hp'), render, before,
      hero:getChildrenCount(), ccs.SceneReader:sceneReaderVersion(), tolua.isnull(reader))"));
}

TEST_F(SceneReaderTest, AttributesThatAreSetHideThoseOfTheFile) {
  files.write("a.json", R"({"hp": 3, "speed": 1.5, "boss": true, "title": "Ogre", "none": null})");
  run("values = ccs.ComAttribute:create()");
  // The steps build on each other, since values is a script global that lives on between the runs.
  // A key in the file can beat the default even if its value does not fit: null as a number gives
  // 0, and 3 as a bool gives false, but 3 as text gives the default. Set values are converted, 2.5
  // to 2, and outlast the failed parse, which drops those of the file.
  const std::pair<const char*, const char*> steps[] = {
      {"return values:getInt('hp', 5), values:getFloat('hp'), values:getBool('boss'), values:getString('title')",
       "5 0 false "},
      {"return values:parse('a.json')", "true"},
      {"return values:getInt('hp', 5), values:getFloat('speed'), values:getBool('boss'), values:getString('title')",
       "3 1.5 true Ogre"},
      {"return values:getInt('none', 5), values:getBool('hp', true), values:getString('hp', '?')", "0 false ?"},
      {"values:setString('hp', '7') values:setFloat('speed', 2.5) return values:getInt('hp'), values:getInt('speed')",
       "7 2"},
      {"return values:parse('missing.json'), values:getInt('hp'), values:getString('title', '?')", "false 7 ?"},
  };
  for (const auto& [code, answer] : steps) EXPECT_EQ(answer, run(code));
}
