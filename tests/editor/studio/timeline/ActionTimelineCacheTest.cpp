/*
 * Writes one animation as JSON, as FlatBuffers and as design XML, and checks that the actions made
 * from them change a sprite alike. Further tests cover the pictures of texture frames and what the
 * cache keeps. A timeline finds its sprite by number: the 7 in ActionTimelineData must equal the
 * action tag. The cache is a shared instance that keeps what it has read under the file's name, so
 * a rewritten file needs removeAction before it is read anew.
 */
#include "engine/editor/studio/timeline/ActionTimelineCache.h"

#include "engine/director/Director.h"
#include "engine/editor/studio/nodes/CSLoader.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/editor/studio/timeline/KeyFrames.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/ScriptTest.h"

using namespace engine;
using namespace studio::timeline;
using namespace std::string_literals;

namespace {

class ActionTimelineCacheTest : public ScriptTest {
 protected:
  // What the same animation does in every encoding, half way between its key frames.
  Sprite* expectAnimation(ActionTimeline* action) {
    Sprite* sprite = Sprite::create();
    sprite->setUserObject(ActionTimelineData::create(7));
    std::string event;
    // Callback, user object and run have to come before the jump, because the jump itself applies
    // the values and tells the event.
    action->setFrameEventCallFunc([&](Frame* frame) { event = static_cast<EventFrame*>(frame)->getEvent(); });
    sprite->runAction(action);
    action->gotoFrameAndPause(5);
    EXPECT_EQ(40, action->getDuration());
    EXPECT_EQ(0.5f, action->getTimeSpeed());
    // Frame 5 is half way from (0, 0) at 0 to (100, 20) at 10.
    EXPECT_EQ(Vec2(50, 10), sprite->getPosition());
    EXPECT_EQ(Vec2(2, 3), Vec2(sprite->getScaleX(), sprite->getScaleY())) << "it does not tween";
    EXPECT_EQ(Vec2(4, 5), Vec2(sprite->getRotationSkewX(), sprite->getRotationSkewY()));
    EXPECT_EQ(Vec2(0.25f, 1), sprite->getAnchorPoint());
    // The JSON and the XML say 300, of which the low eight bits remain: 300 - 256 = 44. The
    // FlatBuffers file gives 44 directly.
    EXPECT_EQ(44, sprite->getOpacity());
    EXPECT_EQ(Color3B(1, 2, 3), sprite->getColor());
    EXPECT_EQ(9, sprite->getLocalZOrder());
    EXPECT_FALSE(sprite->isVisible());
    EXPECT_EQ(Size(8, 8), sprite->getContentSize());
    EXPECT_EQ("ring", event);
    EXPECT_EQ("", scripts.takeLog());
    return sprite;
  }

  EditorFiles files;
  ActionTimelineCache* cache = ActionTimelineCache::getInstance();
};

// Each frame becomes a table whose one entry, at the number given by field, holds the frame's own
// table. In that, 0 is the frame index, 1 the tween flag and 2 the value. The field stands for the
// kind of frame, and nothing here checks that it fits the type.
FlatTable flatTimeline(const std::string& type, int field, std::vector<std::map<int, FlatTable::Field>> frames) {
  std::vector<FlatTable> entries;
  for (const auto& frame : frames) entries.push_back({{{field, flatTable(frame)}}});
  return {{{0, type}, {1, 7}, {2, flatList(entries)}}};
}

}  // namespace

TEST_F(ActionTimelineCacheTest, ReadsEveryKindOfFrameFromJson) {
  files.write("ui/a.json",
              R"({"nodeTree": {"classname": "Node"}, "action": {"duration": 40, "speed": 0.5, "timelines": [
    {"frameType": "PositionFrame", "actionTag": 7, "frames": [{"tween": true}, {"frameIndex": 10, "x": 100, "y": 20}]},
    {"frameType": "ScaleFrame", "actionTag": 7, "frames": [{"x": 2, "y": 3}, {"frameIndex": 10}]},
    {"frameType": "RotationSkewFrame", "actionTag": 7, "frames": [{"x": 4, "y": 5}]},
    {"frameType": "AnchorPointFrame", "actionTag": 7, "frames": [{"x": 0.25, "y": 1}]},
    {"frameType": "ColorFrame", "actionTag": 7, "frames": [{"alpha": 300, "red": 1, "green": 2, "blue": 3}]},
    {"frameType": "ZOrderFrame", "actionTag": 7, "frames": [{"value": 9}]},
    {"frameType": "VisibleFrame", "actionTag": 7, "frames": [{}]},
    {"frameType": "TextureFrame", "actionTag": 7, "frames": [{"value": "blue.png"}]},
    {"frameType": "EventFrame", "frames": [{"value": "ring"}]},
    {"frameType": "SkewFrame", "actionTag": 7, "frames": [{"x": 6, "y": 7}]},
    {"frameType": "RotationFrame", "actionTag": 8, "frames": [{"rotation": 30}]},
    {"frameType": "InnerActionFrame", "actionTag": 9, "frames": [{"innerActionType": 2, "startFrame": 4}]},
    {"frameType": "Other"}, {}]}})");
  // createNode comes before the JSON path changes, and the timeline must still be found under the
  // same name afterwards.
  CSLoader::createNode("ui/a.json");
  CSLoader::getInstance()->setJsonPath("elsewhere/");
  EXPECT_EQ(7, expectAnimation(CSLoader::createTimeline("ui/a.json"))->getSkewY());
  // Fourteen entries give twelve timelines, as Other and the empty object are left out. The sprite
  // has tag 7, so the timelines for 8 and 9 do not touch it and are read through the script.
  EXPECT_EQ("12 30 2 4", run(R"(
    local all = cc.CSLoader:createTimeline('ui/a.json'):getTimelines()
    local inner = all[12]:getFrames()[1]
    return #all, all[11]:getFrames()[1]:getRotation(), inner:getInnerActionType(), inner:getStartFrameIndex())"));
}

TEST_F(ActionTimelineCacheTest, ReadsEveryKindOfFrameFromFlatBuffers) {
  using Floats = FlatTable::Floats;
  // Several entries must have no effect. The event at 2 has no text and would leave event empty.
  // The position at 4 has no value: counted as (0, 0), it would put x near 17 at frame 5 instead
  // of 50. The RotationFrame and the second ScaleFrame use the field of another kind, so their
  // values may not reach the sprite.
  const std::vector timelines = {
      flatTimeline("VisibleFrame", 0, {{}}),
      flatTimeline("ZOrderFrame", 1, {{{2, 9}}}),
      flatTimeline("RotationSkewFrame", 2, {{{2, Floats{4, 5}}}}),
      flatTimeline("EventFrame", 3, {{{2, "ring"s}}, {{0, 2}}}),
      flatTimeline("AnchorPointFrame", 4, {{{2, Floats{0.25f, 1}}}}),
      flatTimeline("PositionFrame", 5, {{{2, Floats{0, 0}}}, {{0, 4}}, {{0, 10}, {2, Floats{100, 20}}}}),
      flatTimeline("ScaleFrame", 6, {{{1, std::uint8_t(0)}, {2, Floats{2, 3}}}, {{0, 10}, {2, Floats{0, 0}}}}),
      flatTimeline("ColorFrame", 7, {{{2, Color4B(1, 2, 3, 44)}}}),
      flatTimeline("TextureFrame", 8, {{{2, flatTable({{0, "ui/blue.png"s}})}}}),
      flatTimeline("RotationFrame", 2, {{{2, Floats{1, 1}}}}),
      flatTimeline("ScaleFrame", 5, {{{2, Floats{9, 9}}}}),
      FlatTable{},
  };
  files.write("a.csb", FlatTable{{{3, flatTable({{0, 40}, {1, 0.5f}, {2, flatList(timelines)}})}}}.asFile());
  expectAnimation(cache->createAction("a.csb"));
  // The timelines with an unfitting field still count; only the empty table is dropped, which
  // makes 11 of 12.
  EXPECT_EQ(11, cache->createAction("a.csb")->getTimelines().size());
}

TEST_F(ActionTimelineCacheTest, ReadsEveryKindOfFrameFromDesignXml) {
  // In lower case, true does not switch a flag on here: the scale does not tween, and the sprite
  // is hidden. A position frame without the Tween attribute does tween. The MarkedSubImage is
  // loaded by its path, whatever its Plist says.
  files.write("a.csd", designFile("", R"(<Animation Duration="40" Speed="0.5">
    <T ActionTag="7" FrameType="PositionFrame"><F/><F FrameIndex="10" X="100" Y="20"/></T>
    <T ActionTag="7" FrameType="ScaleFrame"><F X="2" Y="3" Tween="true"/><F FrameIndex="10"/></T>
    <T ActionTag="7" FrameType="RotationSkewFrame"><F X="4" Y="5"/></T>
    <T ActionTag="7" FrameType="AnchorPointFrame"><F X="0.25" Y="1"/></T>
    <T ActionTag="7" FrameType="ColorFrame"><F Alpha="300"><Color R="1" G="2" B="3"/></F></T>
    <T ActionTag="7" FrameType="ZOrderFrame"><F FrameIndex="0x10" Value="9"/></T>
    <T ActionTag="7" FrameType="VisibleFrame"><F Value="true"/></T>
    <T ActionTag="7" FrameType="TextureFrame"><F><File Type="MarkedSubImage" Path="ui/blue.png" Plist="no.plist"/></F></T>
    <T ActionTag="7" FrameType="SkewFrame"><F X="1"/></T>
    <T FrameType="EventFrame"><F Value="ring"/></T></Animation>)"));
  // The SkewFrame has an X of 1 but no effect in this encoding, unlike in JSON, where its Y
  // arrives as 7.
  EXPECT_EQ(0, expectAnimation(cache->createActionWithFlatBuffersForSimulator("a.csd"))->getSkewX());
}

TEST_F(ActionTimelineCacheTest, ATextureFrameShowsASpriteFrameOfTheFilesSheet) {
  files.writeCsb("a.csb", designFile(R"(<N ctype="SpriteObjectData" ActionTag="7"/>)", R"(<Animation Duration="9">
    <T ActionTag="7" FrameType="TextureFrame"><F><File Type="PlistSubImage" Path="green" Plist="ui/sheet.plist"/></F></T>
    </Animation>)"));
  // 6 is the height of the frame green in the sheet, and the speed is 0 because the Animation
  // element gives none.
  EXPECT_EQ("6 0", run(R"(
    local root, action = cc.CSLoader:createNode('a.csb'), cc.CSLoader:createTimeline('a.csb')
    root:runAction(action)
    action:gotoFrameAndPlay(0)
    return root:getChildren()[1]:getContentSize().height, action:getTimeSpeed())"));
}

TEST_F(ActionTimelineCacheTest, AMissingPictureIsToldOnceWithItsPathAndShowsNothing) {
  files.write("a.json", R"({"action": {"duration": 9, "timelines": [
    {"frameType": "TextureFrame", "actionTag": 7, "frames": [{"value": "ui/lost.png"}]}]}})");
  const FlatTable lost = flatTimeline("TextureFrame", 8, {{{2, flatTable({{0, "ui/lost.png"s}})}}});
  files.write("a.csb", FlatTable{{{3, flatTable({{0, 9}, {1, 1.0f}, {2, flatList({lost})}})}}}.asFile());
  const std::pair<const char*, const char*> cases[] = {{"a.json", "TextureCache: cannot load ui/lost.png"},
                                                       {"a.csb", "a key frame's picture is missing: ui/lost.png"}};
  for (const auto& [name, line] : cases) {
    // The sprite starts with a picture, so that the empty size at the end shows that the missing
    // one took its place.
    Sprite* sprite = Sprite::create("ui/blue.png");
    sprite->setUserObject(ActionTimelineData::create(7));
    ActionTimeline* action = cache->createAction(name);
    sprite->runAction(action);
    // Each pass shows the texture frame again, yet the log may hold only one line.
    for (int pass = 0; pass < 3; ++pass) action->gotoFrameAndPlay(0);
    EXPECT_EQ(line, scripts.takeLog());
    EXPECT_EQ(Size(), sprite->getContentSize());
  }
}

TEST_F(ActionTimelineCacheTest, APictureThatTheGameMadeItselfIsShownInEveryRound) {
  files.write("a.json", R"({"action": {"duration": 9, "timelines": [
    {"frameType": "TextureFrame", "actionTag": 7, "frames": [{"value": "avatar"}, {"frameIndex": 5, "value": "ui/blue.png"}]}]}})");
  auto image = RefPtr<Image>::adopt(new Image);
  ASSERT_TRUE(image->initWithImageFile("ui/blue.png"));
  // avatar is a key in the texture cache and not a file written here, so the frame has to look
  // there before it loads.
  Texture2D* avatar = Director::getInstance()->getTextureCache()->addImage(image, "avatar");
  Sprite* sprite = Sprite::create();
  sprite->setUserObject(ActionTimelineData::create(7));
  ActionTimeline* action = cache->createAction("a.json");
  sprite->runAction(action);
  for (int round = 0; round < 3; ++round) {
    action->gotoFrameAndPlay(0);
    EXPECT_EQ(avatar, sprite->getTexture()) << round;
    // With another picture shown in between, the next round has to set avatar again and cannot
    // just find it in place.
    action->gotoFrameAndPlay(5);
  }
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(ActionTimelineCacheTest, KeepsWhatItHasReadButNoFailure) {
  const auto writeBoth = [&](const std::string& duration) {
    files.write("a.json", R"({"action": {"duration": )" + duration + "}}");
    files.writeCsb("a.csb", designFile("", "<Animation Duration='" + duration + "'/>"));
  };
  for (const std::string name : {"a.json", "a.csb"}) {
    files.write(name, "{ broken by half");
    // A file that cannot be read still gives an action, with the duration 0. That result must not
    // be kept, or the repaired file would not give 5 below.
    EXPECT_EQ(0, cache->createAction(name)->getDuration());
    EXPECT_TRUE(scripts.takeLog().starts_with(name + ": "));
    writeBoth("5");
    // Each call hands out a separate action, although both come from the same cached file.
    EXPECT_NE(cache->createAction(name), cache->createAction(name));
    writeBoth("6");
    // The file says 6 by now, but the cached 5 holds until removeAction.
    EXPECT_EQ(5, cache->createAction(name)->getDuration());
    cache->removeAction(name);
    EXPECT_EQ(6, cache->createAction(name)->getDuration());
  }
  // The name is cached already, so the content passed with it is ignored.
  EXPECT_EQ(6, cache->loadAnimationActionWithContent("a.json", "{}")->getDuration());
  // Unlike a broken file, this name gives null and not an empty action.
  EXPECT_EQ(nullptr, cache->createAction("a.JSON"));
  EXPECT_EQ("0", run("return select('#', cc.CSLoader:createTimeline({}))"));
  // Destroying the loader destroys the cache with it. The fixture's cache pointer is dead from
  // here on, so this step has to come last.
  EXPECT_EQ("true true", run(R"(
    local loader, cache = cc.CSLoader:getInstance(), ccs.ActionTimelineCache:getInstance()
    cc.CSLoader:destroyInstance()
    return tolua.isnull(loader), tolua.isnull(cache))"));
}
