// Actions as scripts use them.
#include "tests/support/ScriptTest.h"

class ScriptActions : public ScriptTest {
 protected:
  ScriptActions() { run("node = cc.Node:create(); scene:addChild(node); calls = {}"); }
};

TEST_F(ScriptActions, ASequenceMovesFadesAndCalls) {
  EXPECT_EQ("cc.Sequence 2", run(R"(
    local move = cc.EaseIn:create(cc.MoveBy:create(1, {x = 100, y = 0}), 1)
    local sequence = cc.Sequence:create(move, nil, cc.Spawn:create({cc.FadeTo:create(1, 100), cc.RotateTo:create(1, 90)}),
        cc.CallFunc:create(function(target, extra) calls = {target == node, extra.name} end, {name = "end"}))
    node:runAction(sequence)
    return tolua.type(sequence), sequence:getDuration())"));
  frame();
  frame(1);
  frame(1);
  frame();
  EXPECT_EQ("100 100 90 true end 0", run("return node:getPositionX(), node:getOpacity(), node:getRotation(), calls[1], "
                                         "calls[2], node:getNumberOfRunningActions()"));
}

TEST_F(ScriptActions, ACallGetsItsTableOnceAndClonesShareTheFunction) {
  run(R"(
    local function note(target, extra) calls[#calls + 1] = type(extra) end
    local call = cc.CallFunc:create(note, {})
    local copy = call:clone()
    call = nil
    node:runAction(cc.Sequence:create(copy, copy:clone()))
    node:runAction(cc.CallFunc:create(note, 5))
    node:runAction(cc.CallFunc:create("no function"))
    collectgarbage())");
  frame();
  frame();
  EXPECT_EQ("table nil nil", run("return unpack(calls)"));
}

TEST_F(ScriptActions, TheHandlerRegistryHoldsTheFunctionOfACall) {
  EXPECT_EQ("second nil", run(R"(
    local manager = ScriptHandlerMgr:getInstance()
    local call = cc.CallFunc:create(function() calls[#calls + 1] = "first" end)
    manager:registerScriptHandler(call, function() calls[#calls + 1] = "second" end, 2)
    local copy = call:clone()
    manager:unregisterScriptHandler(call, 2)
    call:execute()
    copy:execute()
    return calls[1], call:clone())"));
}

TEST_F(ScriptActions, ASeedOfMinusOneShufflesAnewEachTime) {
  EXPECT_EQ("true false", run(R"(
    local grid = cc.NodeGrid:create()
    local function order(seed)
      local shuffle = cc.ShuffleTiles:create(1, {width = 9, height = 9}, seed)
      grid:runAction(shuffle)
      local way = ""
      for i = 0, 8 do way = way .. shuffle:getDelta({width = i, height = 0}).width end
      return way
    end
    return order(7) == order(7), order(-1) == order(-1))"));
}

TEST_F(ScriptActions, CurvesTakeTheirPointsFromTables) {
  EXPECT_EQ("cc.BezierBy 0 cc.CatmullRomBy 3 7", run(R"(
    local function count(...) return select("#", ...) end
    local a, b, c = {x = 0, y = 9}, {x = 9, y = 9}, {x = 7, y = 0}
    local bezier = cc.BezierBy:create(1, {a, b, c, a})
    local spline = cc.CatmullRomBy:create(1, {a, b, c})
    bezier:startWithTarget(node)
    bezier:update(1)
    return tolua.type(bezier), count(cc.BezierBy:create(1, {a, b})), tolua.type(spline), #spline:getPoints(),
        node:getPositionX())"));
  EXPECT_EQ("test:1: cc.CatmullRomBy:create has wrong number of arguments: 2, was expecting 2\n",
            error("return cc.CatmullRomBy:create(1, {})"));
  EXPECT_EQ("true false", run(R"(
    local spline = cc.CardinalSplineTo:new()
    return spline:initWithDuration(1, {{x = 0, y = 0}, {x = 1, y = 1}}, 0), spline:initWithDuration(1, {}, 0))"));
}

TEST_F(ScriptActions, ReversesWorkAsActionsWhateverTheirClass) {
  EXPECT_EQ("1 cc.EaseIn cc.MoveBy nil", run(R"(
    local grid = cc.Waves3D:create(1, {width = 4, height = 4}, 2, 10)
    local back = cc.EaseIn:create(grid:reverse(), 2)
    return back:getDuration(), tolua.type(back:clone()), tolua.type(cc.MoveBy:create(1, {x = 1, y = 1}):clone()),
        cc.ScaleTo:create(1, 2):reverse())"));
}

TEST_F(ScriptActions, WrongArgumentsAreNamed) {
  const std::pair<const char*, const char*> cases[] = {
      {"cc.MoveBy:create(1)", "cc.MoveBy:create has wrong number of arguments: 1, was expecting 2\n "},
      {"cc.MoveBy:create(1, 5)", "invalid arguments in function 'lua_engine_MoveBy_create'"},
      {"cc.RotateTo:create(1)", "cc.RotateTo:create has wrong number of arguments: 1, was expecting 2"},
      {"cc.ScaleTo:create(1)", "cc.ScaleTo:create has wrong number of arguments: 1, was expecting 4"},
      {"cc.EaseIn:create(cc.DelayTime:create(1))",
       "cc.EaseIn:create has wrong number of arguments: 1, was expecting 2\n "},
      {"cc.EaseSineIn:create(nil)", "invalid arguments in function 'lua_engine_EaseSineIn_create'"},
      {"cc.RepeatForever:create(nil)", "invalid arguments in function 'lua_engine_RepeatForever_create'"},
      {"cc.Sequence:create()", "cc.Sequence:create has wrong number of arguments: 0, was expecting 1\n"},
      {"cc.TurnOffTiles:create(1, {width = 1, height = 1}, 'x')",
       "cc.TurnOffTiles:create has wrong number of arguments: 3, was expecting 2"},
      {"cc.CallFunc:create(print, 1, 2)", "cc.CallFunc:create has wrong number of arguments: 3, was expecting 1\n"},
  };
  for (auto& [code, message] : cases)
    EXPECT_EQ("test:1: " + std::string(message), error("return " + std::string(code))) << code;
}

TEST_F(ScriptActions, GridEffectsRunOnAGridNode) {
  EXPECT_EQ("cc.Grid3D 0.10000000149012 10", run(R"(
    grid = cc.NodeGrid:create()
    scene:addChild(grid)
    local twirl = cc.Twirl:create(1, {width = 8, height = 8}, {x = 10, y = 10}, 1, 0.1)
    grid:runAction(twirl)
    return tolua.type(twirl:getGrid()), twirl:getAmplitude(), twirl:getPosition().x)"));
  frame();
  frame(0.5);
  EXPECT_EQ("cc.Grid3D true", run("return tolua.type(grid:getGrid()), grid:getGrid():isActive()"));
}
