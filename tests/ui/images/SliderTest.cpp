#include "engine/ui/images/Slider.h"

#include "tests/ui/PaintedTest.h"

using namespace engine;

namespace {

// From x = 100 to 300, at y = 110.
class SliderTest : public PaintedTest {
 protected:
  SliderTest() {
    run(R"(slider = ccui.Slider:create()
           slider:loadBarTexture('/blue')
           slider:loadProgressBarTexture('/halves')
           slider:loadSlidBallTextures('/white', '/red', '')
           slider:ignoreContentAdaptWithSize(false)
           slider:setContentSize({width = 200, height = 40})
           slider:setPosition(200, 110)
           values = {}
           slider:addEventListener(function(sender) values[#values + 1] = sender:getPercent() end)
           scene:addChild(slider))");
    frame();
  }
};

}  // namespace

TEST_F(SliderTest, OnlyTheBallIsDraggedAndEveryMoveIsTold) {
  tap(200, 110);
  touchBegan(105, 110);
  for (float x : {151.0f, 151.5f, 299.0f, 400.0f, 90.0f}) touchMoved(x, 250);
  touchEnded(90, 250);
  EXPECT_EQ("2 25 25 99 100 0", run("return unpack(values)"));
}

TEST_F(SliderTest, InAListItMovesNeitherTheListNorWhileThatFlies) {
  run(R"(list = ccui.ScrollView:create()
         list:setContentSize(400, 200)
         list:setInnerContainerSize({width = 400, height = 1000})
         list:setDirection(3)
         scene:addChild(list)
         slider:retain()
         slider:removeFromParent()
         slider:setPosition(200, 910)
         list:addChild(slider)
         slider:release())");
  frame();
  for (std::string swallows : {"true", "false"}) {
    run("values = {} slider:setPercent(0) slider:setSwallowTouches(" + swallows + ")");
    touchBegan(105, 110);
    for (float x : {150.0f, 200.0f}) touchMoved(x, 180);
    frame(0.1);
    touchEnded(200, 180);
    frames(3);
    EXPECT_EQ("-800 2 25 50", run("return list:getInnerContainer():getPositionY(), unpack(values)")) << swallows;
  }
  run("values = {} list:scrollToBottom(1, false)");
  frame();
  tap(200, 120);
  EXPECT_EQ("", run("return unpack(values)"));
}

TEST_F(SliderTest, WhenItSharesItsTouchWithAListItGoesOnWhileThatScrollsALittle) {
  run(R"(list = ccui.ListView:create()
         list:setContentSize(400, 200)
         for _ = 1, 3 do
           local row = ccui.Layout:create()
           row:setContentSize(400, 180)
           row:setTouchEnabled(true)
           list:pushBackCustomItem(row)
         end
         scene:addChild(list)
         slider:retain()
         slider:removeFromParent()
         slider:setPosition(200, 90)
         slider:setSwallowTouches(false)
         slider:addTouchEventListener(function(_, event) values[#values + 1] = event == 2 and 'ended' or nil end)
         list:getItem(0):addChild(slider)
         slider:release())");
  frame();
  touchBegan(105, 110);
  for (float way : {51.0f, 101.0f, 151.0f}) touchMoved(100 + way, 110 + way / 5);
  touchEnded(250, 140);
  EXPECT_EQ("2 25 50 75 ended", run("return unpack(values)"));
}

TEST_F(SliderTest, TheProgressIsCutOffOrStretchedUpToTheBall) {
  run("slider:setPercent(40)");
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(180, 110));
  EXPECT_COLOR(Color4B::RED, pixel(178, 125));
  EXPECT_COLOR(Color4B::BLUE, pixel(182, 125));

  run("slider:setScale9Enabled(true) slider:setCapInsets({x = 2, y = 2, width = 196, height = 16})");
  run("slider:setCapInsetsBarRenderer({x = 2, y = 2, width = 46, height = 16})");
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(135, 125));
  EXPECT_COLOR(Color4B::GREEN, pixel(178, 125));
  EXPECT_COLOR(Color4B::BLUE, pixel(298, 125));
  EXPECT_COLOR(Color4B::BLACK, pixel(302, 125));
}

TEST_F(SliderTest, ABarWithoutLengthStaysAtZero) {
  run("slider:setContentSize({width = 0, height = 40})");
  frame();
  tap(205, 110);
  EXPECT_EQ("0", run("return unpack(values)"));
}
