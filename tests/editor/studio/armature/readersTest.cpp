/*
 * Feeds the same kind of figure to the XML, JSON and binary JSON readers and compares what comes
 * out. Some tests call a reader directly through read and look at the records in the LoadContext;
 * others write a file and go through the manager, which picks the reader by the file's ending, and
 * then look at pixels, nodes or the log. The direct tests expect a movement named go, which the
 * XML frame supplies and the JSON tests name themselves.
 */
#include "engine/editor/studio/armature/readers.h"

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/math/angles.h"
#include "tests/editor/studio/armature/Figures.h"
#include "tests/support/binaryJson.h"
#include "tests/support/damage.h"

using namespace engine;
using namespace studio;

class ArmatureReaders : public Figures {
 protected:
  using Reader = void (*)(const Data&, LoadContext&);

  static std::string binary(Text json) {
    const auto bytes = binaryJson(json);
    return {bytes.begin(), bytes.end()};
  }
  // The context is filled in by hand, as no file is opened. The base path shows up in results:
  // fx/fire.plist comes out as art/fx/fire.plist.
  static LoadContext read(Reader reader, Text content) {
    Data data;
    data.copy(reinterpret_cast<const unsigned char*>(content.data()), std::ssize(content));
    LoadContext context;
    context.filename = "art/file";
    context.baseFilePath = "art/";
    reader(data, context);
    return context;
  }
  // Text comes first and binary second; a test that expects different results relies on this
  // order.
  static std::vector<LoadContext> readBoth(Text json) {
    return {read(addDataFromJson, json), read(addDataFromBinary, binary(json))};
  }
  // The file must hold an animation with a movement go. An empty list throws at once and fails the
  // test, but a missing movement is not caught.
  static MovementBoneData* trackOf(const LoadContext& file, Text boneName) {
    return file.animations.at(0)->getMovement("go")->getMovementBoneData(boneName);
  }
  // The hand stands before its parent, so a reader has to cope with a child whose parent comes
  // later. The two kinds of pivot differ, which shows which one a version uses, and flat has no
  // size to divide by.
  static std::string xml(Text tracks, Text version = "1.5") {
    return R"(<skeleton version=")" + version + R"("><armatures><armature name="hero">
        <b name="hand" parent="arm" z="2"><d name="green"/><d name="pet" isArmature="1"/></b>
        <b name="arm"><d name="red"/></b></armature></armatures>
      <animations><animation name="hero"><mov name="go" dr="6" to="3" drTW="12" lp="0" twE="2">)" +
           tracks + R"(</mov></animation></animations>
      <TextureAtlas><SubTexture name="red" pX="10" pY="15" tool_pX="30" tool_pY="45" width="40" height="60">
        <con><con_vt x="1" y="2"/></con></SubTexture><SubTexture name="flat" pX="3"/></TextureAtlas></skeleton>)";
  }

  // An arm that is turned up by a quarter, and a hand 40 along it.
  const std::string armInJson =
      document("hero", bone("hand", "green", R"(,"parent":"arm","x":40)") + "," + bone("arm", "red", R"(,"x":10)"),
               movement("go", 6,
                        track("arm", R"({"fi":0,"kX":-1.5708,"kY":1.5708,"evt":"up"},{"fi":5,"twE":-1})") + "," +
                            track("hand")));
  // XML places both bones in the space of the figure with y down, while the JSON hand counts from
  // its arm. An arm at 10, turned up by a quarter, with a hand 40 along it puts the hand at 10,
  // 40, which is y -40 here.
  const std::string armInXml = xml(R"(<b name="arm"><f x="10" kX="-90" kY="-90" dr="6"/></b>
                                      <b name="hand"><f x="10" y="-40" kX="-90" kY="-90" dr="6"/></b>)");
};

TEST_F(ArmatureReaders, AFigureLooksTheSameFromEachFormat) {
  // The XML hand can also show a figure named pet, so an empty one is registered under that name.
  manager()->addArmatureData("pet", ArmatureData::create());
  write("hero.ExportJson", armInJson);
  write("hero.csb", binary(armInJson));
  write("hero.xml", armInXml);
  for (std::string file : {"hero.ExportJson", "hero.csb", "hero.xml"}) {
    SCOPED_TRACE(file);
    manager()->addArmatureFileInfo("squares.png", "squares.plist", file);
    // Only the XML has a record for red, with a pivot away from the middle. Without it the picture
    // is placed alike for the three formats.
    manager()->removeTextureData("red");
    Armature* hero = show("hero");
    frame();
    capture("armature-" + file + ".png");
    EXPECT_COLOR(Color4B::RED, pixel(110, 100));
    EXPECT_COLOR(Color4B::GREEN, pixel(110, 140));
    // The hand would be here, at 100 + 10 + 40, if the arm were not turned.
    EXPECT_COLOR(Color4B::BLACK, pixel(150, 100));
    // The figure goes before its data, and both go before the next round, so that no format is
    // judged by the picture of the one before.
    hero->removeFromParent();
    manager()->removeArmatureFileInfo(file);
  }
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(ArmatureReaders, AColourThatIsBrightenedTooFarIsFullAlsoBeforeItPlays) {
  write("hero.xml", xml(R"(<b name="arm"><f><colorTransform r="200" rM="100" gM="-100" g="0"/></f></b>)"));
  manager()->addArmatureFileInfo("squares.png", "squares.plist", "hero.xml");
  // No frame has run yet, so these colours come from creating the figure. A multiplier of 100 adds
  // 255: red is 200 + 255, cut to 255, green is 0 - 255, cut to 0, and blue and alpha fall back to
  // 100.
  Node* arm = show("hero")->getBone("arm")->getDisplayRenderNode();
  EXPECT_EQ(Color3B(255, 0, 100), arm->getColor());
  EXPECT_EQ(100, arm->getOpacity());
}

TEST_F(ArmatureReaders, TextAndBinaryJsonGiveTheSameRecords) {
  const std::string displays = display("a.png", 0, R"(,"skin_data":[{"x":5,"cY":3}])") + "," + display("pet", 1) + "," +
                               display("", 2, R"(,"plist":"fx/fire.plist")") + "," + display("odd", 7);
  const std::string keys = R"({"fi":4,"y":1,"dI":2,"tweenFrame":false,"evt":"hit","bd_src":770,"bd_dst":1,"twE":-1,
                               "twEP":[0.5,0.25],"color":{"a":1,"r":2,"g":3,"b":4}})";
  // The scale has to stand in front of the figures, as the binary reader would otherwise meet it
  // too late. So it opens the object here, and substr drops the brace that document brings along.
  const std::string json = R"({"content_scale":2,)" + document("hero", boneShowing("arm", displays, R"(,"x":10,"z":3)"),
                                                               movement("go", 9, track("arm", keys, R"(,"dl":0.5)"),
                                                                        R"(,"lp":false,"sc":0.5,"to":2,"drTW":18)"),
                                                               R"(,"texture_data":[{"name":"a","pX":0.25,"pY":1,
                   "contour_data":[{"vertex":[{"x":1,"y":2},{"x":3,"y":4}]}]}])")
                                                          .substr(1);
  for (const LoadContext& file : readBoth(json)) {
    const BoneData* arm = file.armatures.at(0)->getBoneData("arm");
    EXPECT_EQ(20, arm->x);
    EXPECT_EQ(3, arm->zOrder);
    const Pose& skin = dynamic_cast<SpriteDisplayData&>(*arm->getDisplayData(0)).skinData;
    // The scale of 2 turns x 5 into 10 but leaves scaleY at 3, and the missing scaleX becomes 1.
    EXPECT_EQ(std::tuple(10, 1, 3), std::tuple(skin.x, skin.scaleX, skin.scaleY));
    EXPECT_EQ(DisplayType::ARMATURE, arm->getDisplayData(1)->displayType);
    EXPECT_EQ("pet", arm->getDisplayData(1)->displayName);
    EXPECT_EQ("art/fx/fire.plist", arm->getDisplayData(2)->displayName);
    // A display of an unknown type keeps its place in the list with an empty name, so the indexes
    // of the others hold. Past the end there is null.
    EXPECT_EQ("", arm->getDisplayData(3)->displayName);
    EXPECT_FALSE(arm->getDisplayData(4));

    const MovementData* go = file.animations.at(0)->getMovement("go");
    EXPECT_EQ(std::tuple(9, 2, 18, 0.5f, false),
              std::tuple(go->duration, go->durationTo, go->durationTween, go->scale, go->loop));
    EXPECT_EQ(0.5f, trackOf(file, "arm")->delay);
    const FrameData* key = trackOf(file, "arm")->getFrameData(0);
    EXPECT_EQ(std::tuple(4, 2, 2, false, "hit"),
              std::tuple(key->frameID, key->y, key->displayIndex, key->isTween, key->strEvent));
    EXPECT_EQ(BlendFunc::ADDITIVE, key->blendFunc);
    EXPECT_EQ(std::vector({0.5f, 0.25f}), key->easingParams);
    EXPECT_COLOR(Color4B(2, 3, 4, 1), key->getColor());

    EXPECT_EQ(0.25f, file.textures.at(0)->pivotX);
    // The vertices come out in reverse order, and the content scale does not touch them.
    EXPECT_EQ((std::vector<Vec2>{{3, 4}, {1, 2}}), file.textures.at(0)->getContourData(0)->vertexList);
    EXPECT_EQ(std::vector<std::string>{"art/squares"}, file.sheets);
  }
}

TEST_F(ArmatureReaders, TheVersionDecidesOnNumbersAnglesAndColours) {
  const struct {
    const char* version;
    std::vector<int> numbers;
    float firstSkew;
    int red;
  } cases[] = {{"0.2", {0, 4, 6}, 3 - 2 * pi, 255},
               {"0.3", {1, 7}, 3 - 2 * pi, 255},
               {"1.0", {1, 7}, 3, 255},
               {"1.1", {1, 7}, 3, 9}};
  const std::string keys = R"({"fi":1,"dr":4,"kX":3,"color":{"a":9,"r":9,"g":9,"b":9}},{"fi":7,"dr":2,"kX":-3})";
  for (const auto& each : cases)
    for (const LoadContext& file :
         readBoth(document("hero", "", movement("go", 6, track("arm", keys)), "", each.version))) {
      SCOPED_TRACE(each.version);
      std::vector<int> numbers;
      for (const FrameData* key : trackOf(file, "arm")->frameList) numbers.push_back(key->frameID);
      EXPECT_EQ(each.numbers, numbers);
      EXPECT_NEAR(each.firstSkew, trackOf(file, "arm")->getFrameData(0)->skewX, 1e-5);
      EXPECT_EQ(each.red, trackOf(file, "arm")->getFrameData(0)->r);
    }
}

TEST_F(ArmatureReaders, OnlyBinaryJsonCountsOrderAndPositions) {
  // The scale comes last, the second figure has nothing but a name, and the display puts its type
  // before its name. Text looks members up by name and gets everything. Binary keeps one figure,
  // leaves x at 10 and lists no display.
  const auto files = readBoth(R"({"armature_data":[{"a":0,"version":1,"name":"hero","bone_data":[{"name":"arm","x":10,
      "display_data":[{"displayType":0,"name":"red"}]}]},{"name":"short"}],"content_scale":2})");
  const auto summary = [](const LoadContext& file) {
    const BoneData* arm = file.armatures.at(0)->getBoneData("arm");
    return std::tuple(file.armatures.size(), arm->x, arm->displayDataList.size());
  };
  EXPECT_EQ(std::tuple(2, 20, 1), summary(files[0]));
  EXPECT_EQ(std::tuple(1, 10, 0), summary(files[1]));
}

TEST_F(ArmatureReaders, XmlIsConvertedToTheEnginesUnits) {
  // Each odd value tests one rule: 0x10 and inf count as 0, a scale of NaN as 1, and 2px as 2. The
  // second arm, the tail that is no bone of the figure and the track without a name must leave no
  // trace.
  const LoadContext file = read(addDataFromXml, xml(R"(
      <b name="arm" dl="0.25" sc="2">
        <f x="3" y="10" kX="170" dr="2" bd="8" twE="NaN" evt="hit" mov="bark" tweenFrame="false">
          <colorTransform a="100" r="50" rM="10" bM="-10"/></f>
        <f x="0x10" y="inf" cX="NaN" cY="2px" kX="-170" dr="3" twE="2"/></b>
      <b name="arm"><f/></b><b name="tail"><f/></b><b><f/></b>)"));
  EXPECT_EQ((std::vector<std::string>{"hand", "arm"}), file.armatures.at(0)->boneNames);
  EXPECT_EQ(DisplayType::ARMATURE, file.armatures.at(0)->getBoneData("hand")->getDisplayData(1)->displayType);
  const MovementData* go = file.animations.at(0)->getMovement("go");
  EXPECT_EQ(std::tuple(6, 3, 12, false, 3, 1), std::tuple(go->duration, go->durationTo, go->durationTween, go->loop,
                                                          go->tweenEasing, go->movBoneDataDic.size()));

  const MovementBoneData* arm = trackOf(file, "arm");
  // The delay is 0.25 - 1, the duration is the sum 2 + 3, and the third key is the closing one.
  EXPECT_EQ(std::tuple(-0.75f, 2, 5, 3), std::tuple(arm->delay, arm->scale, arm->duration, arm->frameList.size()));
  const FrameData* first = arm->getFrameData(0);
  EXPECT_EQ(std::tuple(3, -10, 0, false, "hit", "bark"),
            std::tuple(first->x, first->y, first->tweenEasing, first->isTween, first->strEvent, first->strMovement));
  // 170 moves to -190, so that the way to the next key at -170 is 20 degrees and not 340.
  EXPECT_NEAR(-190, first->skewX * degreesPerRadian, 1e-3);
  EXPECT_EQ(BlendFunc::ADDITIVE, first->blendFunc);
  // One unit of a multiplier is worth 2.55: red is 50 + 25.5 and blue 100 - 25.5, both cut to
  // whole numbers.
  EXPECT_EQ(std::tuple(100, 75, 100, 74), std::tuple(first->a, first->r, first->g, first->b));
  // The closing key stands at the end of the track, at 5, and repeats the values of the last key.
  const FrameData* closing = arm->getFrameData(2);
  EXPECT_EQ(std::tuple(5, 0, 0, 1, 2, 3), std::tuple(closing->frameID, closing->x, closing->y, closing->scaleX,
                                                     closing->scaleY, closing->tweenEasing));

  // 10 / 40 gives 0.25, and 15 / 60 is turned over to 0.75 because y points down in the file. With
  // no size the pivot is the middle.
  EXPECT_EQ(Vec2(0.25f, 0.75f), Vec2(file.textures.at(0)->pivotX, file.textures.at(0)->pivotY));
  EXPECT_EQ(Vec2(1, -2), file.textures.at(0)->getContourData(0)->vertexList.at(0));
  EXPECT_EQ(Vec2(0.5f, 0.5f), Vec2(file.textures.at(1)->pivotX, file.textures.at(1)->pivotY));
}

TEST_F(ArmatureReaders, AKeyFrameOfXmlCountsFromItsParentsKeyOfThatTime) {
  // Version 2.0 reads the tool values, so x 99 must not show. The keys of the hand start at 0, 1,
  // 3 and 12, those of the arm at 0 and 3.
  const LoadContext file = read(addDataFromXml, xml(R"(
      <b name="hand"><f x="99" tool_x="15" dr="1"/><f tool_x="15" dr="2"/><f tool_x="25" dr="9"/><f tool_x="25"/></b>
      <b name="arm"><f tool_x="10" dr="3"/><f tool_x="25" tool_y="7" kX="-90" kY="-90" dr="3"/></b>)",
                                                    "2.0"));
  // The first two keys count from the arm at 10, which gives 15 - 10. At 3 the arm is at 25, 7 and
  // turned up, so the hand, 7 above it, is 7 along it. The key at 12 is past the arm's end and
  // still uses its last key.
  const float expected[] = {5, 5, 7, 7};
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(expected[i], trackOf(file, "hand")->getFrameData(i)->x, 1e-4) << i;
  EXPECT_NEAR(-pi / 2, trackOf(file, "hand")->getFrameData(2)->skewY, 1e-4);
  EXPECT_EQ(0.75f, file.textures.at(0)->pivotX);
}

TEST_F(ArmatureReaders, AMissingOrBrokenFileIsOneLogLine) {
  write("cut.xml", armInXml.substr(0, 200));
  write("comment.xml", "<!-- nothing -->");
  write("cut.json", armInJson.substr(0, 200));
  write("list.json", "[1]");
  write("cut.csb", binary(armInJson).substr(0, 200));
  write("hero.CSB", binary(armInJson));
  // The first three do not exist. hero.CSB has good content but its ending is in capitals, and
  // hero has no ending at all.
  for (std::string file : {"none.xml", "none.json", "none.csb", "cut.xml", "comment.xml", "cut.json", "list.json",
                           "cut.csb", "hero.CSB", "hero"}) {
    manager()->addArmatureFileInfo(file);
    // Taking the log in each round ties a line to its own file.
    const std::string said = scripts.takeLog();
    EXPECT_TRUE(said.starts_with(file + ": ") && said.find('\n') == said.npos) << said;
  }
  EXPECT_TRUE(manager()->getArmatureDatas().empty());
}

TEST_F(ArmatureReaders, WhatScrambledFilesGiveCanBePlayed) {
  // The readers are called directly, so the sheet is loaded here for the pictures to be found.
  manager()->addSpriteFrameFromFile("squares.plist", "squares.png");
  const std::pair<Reader, std::string> files[] = {
      {addDataFromXml, armInXml}, {addDataFromJson, armInJson}, {addDataFromBinary, binary(armInJson)}};
  for (const auto& [reader, content] : files) {
    int played = 0;
    damage({content.begin(), content.end()}, [&](const std::vector<std::uint8_t>& bytes) {
      const LoadContext file = read(reader, {bytes.begin(), bytes.end()});
      // Bytes that give no figure or no animation are fine and are skipped; what does come out
      // must survive being played.
      if (file.armatures.empty() || file.animations.empty()) return;
      manager()->addArmatureData("hero", file.armatures.front());
      manager()->addAnimationData("hero", file.animations.front());
      Armature* hero = Armature::create("hero");
      hero->getAnimation()->playWithIndex(0);
      for (int step = 0; step < 4; ++step) hero->update(0.07f);
      // The figure was never added to a scene, so the pool is what lets go of it. Clearing it in
      // each round keeps figures from piling up, and hero must not be used afterwards.
      PoolManager::getInstance()->getCurrentPool()->clear();
      ++played;
    });
    // Guards against a test that passes because nearly every input was refused.
    EXPECT_GT(played, 50);
  }
}
