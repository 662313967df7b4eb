// Nodes as scripts use them, where that is not simply the C++ class.
#include "tests/support/ScriptTest.h"

namespace {

class SceneCoreBindingsTest : public ScriptTest {
 protected:
  // The node joins the scene before each test, so it already counts as entered when a script
  // registers a handler or an update on it. Both names are globals, shared by later run calls of
  // the same test.
  SceneCoreBindingsTest() { run("node = cc.Node:create() scene:addChild(node)"); }
};

TEST_F(SceneCoreBindingsTest, ANodeTakesNumbersOrTablesAndAnswersNumbers) {
  run("node:setPosition(3, 4) node:setContentSize(5, 6) node:setAnchorPoint(0.5, 1)");
  EXPECT_EQ("3 4", run("return node:getPosition()"));
  EXPECT_EQ("5 6 0.5 1", run("local size, anchor = node:getContentSize(), node:getAnchorPoint()"
                             " return size.width, size.height, anchor.x, anchor.y"));
  // Fields left out of a point or size count as 0, so {x = 1} replaces 3 4 by 1 0.
  run("node:setPosition({x = 1}) node:setContentSize({width = 2}) node:setAnchorPoint({y = 0.5})");
  EXPECT_EQ("1 0", run("return node:getPosition()"));
  // The position is not scaled by the additional transform: tx is 1 + 7 = 8, where the other order
  // would give 2 * 1 + 7 = 9.
  run("node:setAnchorPoint(0, 0) node:setAdditionalTransform({a = 2, b = 0, c = 0, d = 2, tx = 7, ty = 0})");
  EXPECT_EQ("2 8", run("local t = node:getNodeToParentAffineTransform() return t.a, t.tx"));
  // Unlike a point, a transform needs its fields. The failed conversion is reported with the text
  // for a wrong count, hence 1 against 1.
  EXPECT_EQ("test:1: cc.Node:setAdditionalTransform has wrong number of arguments: 1, was expecting 1 \n",
            error("node:setAdditionalTransform({a = 1})"));
}

TEST_F(SceneCoreBindingsTest, ANodeTellsItsHandlerOfItsLife) {
  // The handler comes after the node has entered, so it hears just the leaving. The second child
  // has no handler and adds nothing.
  run("heard = '' node:registerScriptHandler(function(name) heard = heard .. name .. ' ' end)"
      " node:removeFromParent() scene:addChild(cc.Node:create())");
  EXPECT_EQ("exitTransitionStart exit cleanup ", run("return heard"));
  // Here the handler is there before the entering and gone before the removal, so no exit is
  // heard.
  run("heard = '' child = cc.Node:create() child:registerScriptHandler(function(name) heard = heard .. name .. ' ' end)"
      " scene:addChild(child) child:unregisterScriptHandler() child:removeFromParent()");
  EXPECT_EQ("enter enterTransitionFinish ", run("return heard"));
}

TEST_F(SceneCoreBindingsTest, ScriptsFindChildrenByPattern) {
  // A true answer from the callback ends the search: ball2 stops it before ball3, and wall never
  // matches.
  run("for _, name in ipairs {'ball1', 'wall', 'ball2', 'ball3'} do"
      "  local child = cc.Node:create() child:setName(name) node:addChild(child) end"
      " found = '' node:enumerateChildren('ball[0-9]', function(child)"
      "  found = found .. child:getName() .. ' ' return child:getName() == 'ball2' end)");
  EXPECT_EQ("ball1 ball2 ", run("return found"));
}

TEST_F(SceneCoreBindingsTest, UpdatesAndTimersCallScripts) {
  run("time, ticks = 0, 0"
      " node:scheduleUpdateWithPriorityLua(function(seconds) time = time + seconds end, 0)"
      " scheduler = cc.Director:getInstance():getScheduler()"
      " entry = scheduler:scheduleScriptFunc(function() ticks = ticks + 1 end, 0.5, false)");
  // Five frames of 0.25 make 1.25 seconds for the update, and the timer of 0.5 has fired twice.
  frames(5, 0.25);
  EXPECT_EQ("1.25 2", run("return time, ticks"));
  // The pause must swallow a whole second, which would otherwise be two ticks. The two frames
  // after it bring the third tick, while time stays at 1.25 because the node's update is gone.
  run("node:unscheduleUpdate() scheduler:setScriptEntryPause(true)");
  frames(4, 0.25);
  run("scheduler:setScriptEntryPause(false)");
  frames(2, 0.25);
  EXPECT_EQ("1.25 3", run("return time, ticks"));
  run("scheduler:unscheduleScriptEntry(entry)");
  frames(4, 0.25);
  EXPECT_EQ("3", run("return ticks"));
}

}  // namespace
