// The two nodes, from C++ and from scripts.
#include "engine/editor/spine/SkeletonAnimation.h"

#include "engine/debug/nodeSearch.h"
#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/ScriptTest.h"

using namespace engine;
using namespace spine;

namespace {

// Tests share one skeleton, a.json with a.atlas, and the script global `hero`. Calling write
// changes the files but not a figure that is already shown, so show has to follow it.
class SkeletonNodes : public ScriptTest {
 protected:
  using Text = const std::string&;

  SkeletonNodes() {
    files.writePicture("white.png", 8, 8, Color4B::WHITE);
    // White and red lie on separate pages, so going from one to the other means another texture.
    files.write("a.atlas", "white.png\nwhite\nxy: 2,2\nsize: 4,4\n\nred.png\nred\nxy: 2,2\nsize: 4,4\n");
    write({"'attachment':'white'"});
  }

  // Slots on one bone. Each can show a square of 20 x 20, "white" or "red", and the last one also `more`.
  void write(std::vector<std::string> slots, Text more = "") {
    // Builds the slot list and the default skin side by side. `more` is pasted behind the last
    // slot's attachments and so has to begin with a comma.
    std::string list, skin;
    for (std::size_t i = 0; i < slots.size(); ++i) {
      const std::string name = "'s" + std::to_string(i) + "'", comma = i ? "," : "";
      list += comma + "{'name':" + name + ",'bone':'b'," + slots[i] + "}";
      skin += comma + name + ":{'white':{'width':20,'height':20},'red':{'width':20,'height':20}" +
              (i + 1 == slots.size() ? more : "") + "}";
    }
    // Bone b sits at -30, -40, which cancels the position 130, 140 that show gives down to 100,
    // 100. The animation 'go' moves it by 100 in 1 second, so every 0.1 seconds are 10 units. Its
    // 'step' overrides the int 3 with 4 and keeps the float 0.5.
    std::string text = "{'bones':[{'name':'root'},{'name':'b','parent':'root','x':-30,'y':-40,'length':50}],'slots':[" +
                       list + "],'skins':{'default':{" + skin +
                       "},'other':{}},'events':{'step':{'int':3,'float':0.5},'say':{'string':'hi'}},'animations':{"
                       "'go':{'bones':{'b':{'translate':[{'time':0},{'time':1,'x':100}]}},"
                       "'events':[{'time':0.25,'name':'step','int':4},{'time':0.5,'name':'say'}]},"
                       "'rest':{'bones':{'b':{'translate':[{'time':0},{'time':1}]}}}}}";
    // The text is written with single quotes for legibility and JSON needs double ones, so slots
    // and `more` must not contain an apostrophe of their own.
    std::ranges::replace(text, '\'', '"');
    files.write("a.json", text);
  }
  SkeletonAnimation* show() {  // as `hero`, its squares around 100, 100
    run("scene:removeAllChildren() hero = sp.SkeletonAnimation:create('a.json', 'a.atlas') "
        "hero:setPosition(130, 140) scene:addChild(hero, 0, 1)");
    return static_cast<SkeletonAnimation*>(scene->getChildByTag(1));
  }
  std::string box() { return run("local box = hero:getBoundingBox() return box.x, box.y, box.width, box.height"); }
  // Registers a function for each of the types 0 to 3. The event data stands last in the list: for
  // reports without an event it is nil, which just ends the list one item earlier.
  void listen() {
    run("heard = {} for type = 0, 3 do hero:registerSpineEventHandler(function(report) local data = report.eventData "
        "heard[#heard + 1] = table.concat({report.type, report.trackIndex, report.animation, report.loopCount, "
        "data and table.concat({data.name, data.intValue, data.floatValue, data.stringValue}, ',')}, ' ') "
        "end, type) end");
  }
  // Forgets what was heard before, so the result covers this one frame alone.
  std::string heardIn(double seconds) {
    run("heard = {}");
    frame(seconds);
    return run("return table.concat(heard, '; ')");
  }

  EditorFiles files;
};

TEST_F(SkeletonNodes, SlotsAreOneDrawCallUntilThePageOrTheBlendingChanges) {
  const std::string white = "'attachment':'white'", blue = white + ",'color':'0000ffff'";
  // Empty slots and bounding boxes do not split a batch. A new page does, and so does a change of
  // blending, as in the fourth case: normal, additive, normal make 3 calls. Colours of slot and
  // attachment multiply: ffff00 by 00ffff leaves green. 'multiply' is drawn like normal blending,
  // so half-opaque red over blue gives 128, 0, 127 in a single call.
  const struct {
    std::vector<std::string> slots;
    int calls;
    Color4B color;
  } cases[] = {
      {{white, "'attachment':null", blue, "'attachment':'box'"}, 1, Color4B::BLUE},
      {{white, "'attachment':'red'"}, 2, Color4B::RED},
      {{white, "'attachment':'yellow','color':'00ffffff'"}, 1, Color4B::GREEN},
      {{blue, white + ",'color':'00ff00ff','additive':true", white + ",'color':'ffffff00'"}, 3, {0, 255, 255, 255}},
      {{"'attachment':'red'", blue + ",'blend':'additive'"}, 2, {255, 0, 255, 255}},
      {{blue, white + ",'color':'ff000080','blend':'multiply'"}, 1, {128, 0, 127, 255}},
  };
  for (const auto& [slots, calls, color] : cases) {
    write(slots,
          ",'box':{'type':'boundingbox','vertices':[0,0,90,0,0,90]},"
          "'yellow':{'path':'white','color':'ffff00ff','width':20,'height':20}");
    show();
    frame();
    EXPECT_EQ(calls, director->getRenderer()->getBatchCount()) << slots[1];
    EXPECT_COLOR(color, pixel(100, 100)) << slots[1];
    // The squares end at 110. The bounding box reaches further to the right but must not be drawn.
    EXPECT_COLOR(Color4B::BLACK, pixel(112, 100));
  }
}

TEST_F(SkeletonNodes, ColourOpacityAndBlendingOfTheNodeApply) {
  show();
  // Opacity is multiplied into the colour: 255 * 128 / 255 = 128 and 128 * 128 / 255 = 64. Once
  // setOpacityModifyRGB is off, the full colour arrives.
  run("hero:setColor({r = 255, g = 128, b = 0}) hero:setOpacity(128)");
  frame();
  EXPECT_COLOR(Color4B(128, 64, 0, 255), pixel(100, 100));
  run("hero:setOpacityModifyRGB(false)");
  frame();
  EXPECT_COLOR(Color4B(255, 128, 0, 255), pixel(100, 100));
  EXPECT_EQ("770", run("hero:setBlendFunc(770, 771) return hero:getBlendFunc().src"));
  frame();
  EXPECT_NEAR(128, pixel(100, 100).r, 2);
}

TEST_F(SkeletonNodes, AMeshLargerThanTheUsualBatchIsDrawnWhole) {
  std::string uvs, vertices;
  // Fills the mesh with 2997 vertices that no triangle uses. The one triangle takes the last
  // three, so it appears only if the whole array is passed on. With the 4 vertices of the white
  // square that makes 3000 + 4 = 3004.
  for (int i = 0; i < 2997; ++i) {
    uvs += "0,0,";
    vertices += "0,0,";
  }
  write({"'attachment':'white'", "'attachment':'big','color':'00ff00ff'"},
        ",'big':{'type':'mesh','path':'white','triangles':[2997,2998,2999],'uvs':[" + uvs +
            "0,0,1,0,0,1],'vertices':[" + vertices + "0,0,90,0,0,90]}");
  show();
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(95, 95));
  EXPECT_COLOR(Color4B::GREEN, pixel(130, 130));
  EXPECT_EQ(3004, director->getRenderer()->getVertexCount());
}

TEST_F(SkeletonNodes, OutlinesShowSlotsAndBones) {
  show();
  // Black squares let the outlines stand out, and the half units put the lines on pixel centres.
  // The slot's left edge is then at 90.5, the bone runs right from 100.5 to 150.5, and the root's
  // point is at 130.5, 140.5.
  run("hero:setColor({r = 0, g = 0, b = 0}) hero:setPosition(130.5, 140.5) hero:setDebugSlotsEnabled(true) "
      "hero:setDebugBonesEnabled(true)");
  frame();
  EXPECT_COLOR(Color4B::BLUE, pixel(90, 105));
  EXPECT_COLOR(Color4B::RED, pixel(140, 100));
  EXPECT_COLOR(Color4B::GREEN, pixel(100, 100));
  EXPECT_COLOR(Color4B::BLUE, pixel(130, 140));
}

TEST_F(SkeletonNodes, TheBoxFollowsPoseAndScaleAtOnce) {
  show();
  EXPECT_EQ("90 90 20 20", box());
  run("hero:setAnimation(0, 'go', true) hero:setTimeScale(2)");
  // At double speed 0.25 seconds play 0.5 of 'go', which moves the box by 50, from 90 to 140.
  frame(0.25);
  EXPECT_EQ("140 90 20 20", box());
  // No frame passes before the box is read. The centre is at 130 + 60 = 190 and 140 - 80 = 60, and
  // half of 40 comes off each. The rotation of the node does not count.
  run("hero:setToSetupPose() hero:setScale(-2, 2) hero:setRotation(45)");
  EXPECT_EQ("170 40 40 40", box());
  run("hero = sp.SkeletonRenderer:createWithFile('a.json', 'a.atlas', 0.5)");
  EXPECT_EQ("-20 -25 10 10", box());
  EXPECT_EQ("true false", run("return hero:setSkin('other'), hero:setSkin('')"));
  write({"'attachment':null"});
  show();
  EXPECT_EQ("130 140 0 0", box());
}

TEST_F(SkeletonNodes, TheyTakeTouchesWhereTheyAreSeen) {
  SkeletonAnimation* hero = show();
  EXPECT_TRUE(Rect(90, 90, 20, 20).equals(utils::getCascadeBoundingBox(hero)));
  // Here rotation counts: a quarter turn clockwise about 130, 140 takes the offset -30, -40 to
  // -40, 30, so the centre moves to 90, 170.
  hero->setRotation(90);
  EXPECT_TRUE(Rect(80, 160, 20, 20).equals(utils::getCascadeBoundingBox(hero)));
}

TEST_F(SkeletonNodes, FilesThatFailGiveNilAfterOneLineAndHoldNoTexture) {
  // The cache keeps the page alive, so the count taken now can be compared at the end. lost.atlas
  // names this page before the missing one, and a failed load that held on to it would raise the
  // count.
  Texture2D* page = director->getTextureCache()->addImage("white.png");
  const auto owners = page->getReferenceCount();
  files.write("cut.json", "{\"bones\":[");
  files.write("lost.atlas", "white.png\n\nlost.png\n");
  files.write("bare.atlas", "white.png\n");
  std::string above;  // each mistake is told once for a line of the script
  for (const auto& [arguments, named] : {std::pair{"'none.json', 'a.atlas'", "none.json"},
                                         {"'cut.json', 'a.atlas'", "cut.json"},
                                         {"'a.json', 'none.atlas'", "none.atlas"},
                                         {"'a.json', 'lost.atlas'", "lost.png"},
                                         {"'a.json', 'bare.atlas'", "no region"}})
    for (std::string creator : {"sp.SkeletonAnimation:create", "sp.SkeletonRenderer:createWithFile"}) {
      // Each run gets one more line break in front, so that the mistake falls on a new line of the
      // script and is told again.
      EXPECT_EQ("nil", run((above += '\n') + "return " + creator + "(" + arguments + ")"));
      const std::string line = scripts.takeLog();
      EXPECT_TRUE(line.find(named) != line.npos && line.find('\n') == line.npos) << line;
    }
  show()->removeFromParent();
  frame();
  EXPECT_EQ(owners, page->getReferenceCount());
}

TEST_F(SkeletonNodes, AFigureThatIsAddedAgainGoesOn) {
  show();
  // retain keeps the figure alive while it has no parent, and release gives that hold back once
  // the scene owns it again.
  run("hero:setAnimation(0, 'go', true) hero:retain() hero:removeFromParent() scene:addChild(hero) hero:release()");
  frames(2, 0.25);
  EXPECT_EQ("140 90 20 20", box());
}

TEST_F(SkeletonNodes, AScriptHearsOfStartEventsCompletionAndEnd) {
  show();
  listen();
  run("hero:setMix('go', 'rest', 0.5) hero:setMix('go', 'none', 1) hero:setAnimation(2, 'go', true) "
      "hero:addAnimation(2, 'rest', false, 1.25) hero:setAnimation(2, 'fly', true)");
  EXPECT_EQ("test:1: Spine: Animation not found: fly", scripts.takeLog());
  EXPECT_EQ("start 2 go 0; event 2 go 0 step,4,0.5,", heardIn(0.25));
  // The second reaches from 0.25 to 1.25, so the loop passes 'say' at 0.5, its end at 1 and 'step'
  // again at 1.25. Both events are reported before the completion.
  EXPECT_EQ("event 2 go 0 say,0,0,hi; event 2 go 0 step,4,0.5,; complete 2 go 1", heardIn(1));
  EXPECT_EQ("end 2 go 0; start 2 rest 0", heardIn(0.25));
  EXPECT_EQ("115 90 20 20", box());  // half way from 50 to 0

  // Type 3 stands for events: 'go' passes 'step' and 'say' in the next second and neither is
  // heard. Nothing is reported for type 5, so `error` is not called.
  run("hero:unregisterSpineEventHandler(3) hero:unregisterSpineEventHandler(5) "
      "hero:registerSpineEventHandler(error, 5) hero:clearTrack(2) hero:addAnimation(0, 'go', false)");
  EXPECT_EQ("end 2 rest 0; complete 0 go 1", heardIn(1));
}

TEST_F(SkeletonNodes, AHandlerMayRemoveItsFigureWhichThenLetsGoOfIt) {
  show();
  // Both events of 'go' fall into the second frame, and the handler is called for the second one
  // even though the first call has cleared the tracks and removed the figure. `leave` is local and
  // `kept` holds it weakly, so kept[1] turns nil only when the figure has let go of its handler.
  run("calls = 0 kept = setmetatable({}, {__mode = 'v'}) hero:setAnimation(0, 'go', true) "
      "local function leave() calls = calls + 1 hero:clearTracks() hero:removeFromParent() end "
      "kept[1] = leave hero:registerSpineEventHandler(leave, 3)");
  frame(0.125);
  frame(0.75);
  EXPECT_EQ("2 true nil", run("collectgarbage() return calls, tolua.isnull(hero), kept[1]"));
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(SkeletonNodes, AListenerMayReplaceItselfAndAnEntryMayHaveItsOwn) {
  SkeletonAnimation* hero = show();
  std::string heard;
  // The listener drops itself and then still reads its captured string, so it has to stay alive
  // until it returns. The nested update must not report the event again, and 'say' finds no
  // listener. What remains is 'step!' and the 1 from the entry's own listener.
  hero->setEventListener([&, ending = std::string(40, '!')](int, spEvent* event) {
    hero->setEventListener(nullptr);
    hero->update(0);
    heard += event->name + ending[39];
  });
  Listeners own;
  own.completeListener = [&](int, int count) { heard += std::to_string(count); };
  hero->setAnimation(0, "go", true)->attached = own;
  frame(1);
  EXPECT_EQ("step!1", heard);
  EXPECT_FALSE(hero->addAnimation(0, "fly", true));
}

TEST_F(SkeletonNodes, WrongArgumentsAreToldOrIgnored) {
  show();
  for (const auto& [call, message] : {
           std::pair{
               "sp.SkeletonAnimation:create('a.json')",
               "'createWithFile' function of SkeletonAnimation has wrong number of arguments: 1, was expecting 2"},
           {"hero:setAnimation(0, 'go')", "setAnimation has wrong number of arguments: 2, was expecting 3"},
           {"hero:addAnimation()", "addAnimation has wrong number of arguments: 0, was expecting 3"},
           {"hero:registerSpineEventHandler(1, 1)", "error in function 'registerSpineEventHandler'."},
           {"hero:unregisterSpineEventHandler(1, 1)", "error in function 'unregisterSpineEventHandler'."},
       }) {
    const std::string told = error(call);
    EXPECT_NE(told.npos, told.find(message)) << told;
  }
  // A wrong type for the track raises no error and returns nothing.
  EXPECT_EQ("", run("return hero:setAnimation({}, 'go', true)"));
  run("hero = sp.SkeletonAnimation:create('a.json', 'a.atlas', nil)");
  // A nil scale counts as 1. The figure has no position yet, so its box starts at -30 - 10 and -40
  // - 10.
  EXPECT_EQ("-40 -50 20 20", box());
}

}  // namespace
