// Nodes and sprites as scripts use them.
#include "tests/support/ScriptTest.h"

class ScriptNodes : public ScriptTest {
 protected:
  ScriptNodes() {
    // heard gathers the events of all witnesses as "name:event", in the order in which they come.
    // told returns them joined and starts a new list, so a test can call it once to drop the
    // events of its preparation.
    run(R"(
      heard = {}
      function witness(name, react)
        local node = cc.Node:create()
        node:setName(name)
        ScriptHandlerMgr:getInstance():registerScriptHandler(node, function(event)
          heard[#heard + 1] = name .. ":" .. event
          if react then react(node, event) end
        end, 0)
        return node
      end
      function told() local all = table.concat(heard, " "); heard = {}; return all end)");
  }
};

TEST_F(ScriptNodes, HandlersHearOfTheLifeOfTheirNode) {
  EXPECT_EQ("child:enter parent:enter child:enterTransitionFinish parent:enterTransitionFinish", run(R"(
    parent, child = witness("parent"), witness("child")
    parent:addChild(child)
    scene:addChild(parent)
    return told())"));
  EXPECT_EQ("child:exitTransitionStart parent:exitTransitionStart child:exit parent:exit parent:cleanup child:cleanup",
            run("parent:removeFromParent(); return told()"));
}

TEST_F(ScriptNodes, HandlersMayChangeTheTree) {
  // parent has first and second. While first enters, its handler adds late, which makes 3.
  // Removing first lets its exit handler empty the parent in the middle of that removal, which
  // leaves 0 children and first without a parent.
  EXPECT_EQ("3 0 nil", run(R"(
    parent = witness("parent")
    local first = witness("first", function(node, event)
      if event == "enter" then parent:addChild(witness("late")) end
      if event == "exit" then parent:removeAllChildren() end
    end)
    parent:addChild(first)
    parent:addChild(witness("second"))
    scene:addChild(parent)
    local count = parent:getChildrenCount()
    first:removeFromParent()
    return count, parent:getChildrenCount(), first:getParent())"));
}

TEST_F(ScriptNodes, ANodeHearsOfItsCleanupOnceThoughItRemovesItselfThen) {
  // Both handlers remove the node again during its cleanup, and still each cleanup may be heard
  // only once. gsub strikes out the child's exit events; its second result, the number of matches,
  // is dropped because another value follows the call.
  EXPECT_EQ("node:exitTransitionStart node:exit node:cleanup child:cleanup nil", run(R"(
    local node = witness("node", function(node, event) if event == "cleanup" then node:removeFromParent() end end)
    node:addChild(witness("child", function(child, event) if event == "cleanup" then node:removeFromParent() end end))
    scene:addChild(node)
    told()
    node:removeFromParent()
    return told():gsub("child:exit%a* ", ""), node:getParent())"));
}

TEST_F(ScriptNodes, MistakesChangeNothing) {
  // Besides the nil arguments there are two loops: a node as its own child, and a parent as the
  // child of its child. The counts 1 and 0 show that only the first addChild to node took effect.
  EXPECT_EQ("1 0", run(R"(
    local node, other = cc.Node:create(), cc.Node:create()
    node:addChild(other)
    node:addChild(nil)
    node:addChild(node)
    other:addChild(node)
    node:removeChild(nil)
    node:removeChild(cc.Node:create())
    node:reorderChild(nil, 1)
    node:runAction(nil)
    node:stopAction(nil)
    node:setScheduler(nil)
    node:setActionManager(nil)
    node:setEventDispatcher(nil)
    node:setGLProgramState(nil)
    node:setGLProgram(nil)
    node:addComponent(nil)
    node:convertTouchToNodeSpace(nil)
    node:setUserObject(nil)
    node:setParent(nil)
    scene:addChild(node)
    return node:getChildrenCount(), other:getChildrenCount())"));
  frame();
}

TEST_F(ScriptNodes, ALoggedMistakeShowsWhatTheFunctionGot) {
  const std::pair<const char*, const char*> cases[] = {
      {"cc.Sprite:create():setPosition(nil, 2)", "in function 'setPosition' (cc.Sprite, nil, number)\n"},
      {"cc.Node:create().setPosition(1, 2)",
       "in function 'setPosition' (number, number), called with a dot, not a colon\n"},
      {"cc.Node:create():registerScriptHandler({}, 1)",
       "in function 'registerScriptHandler' (cc.Node, table, number)\n"},
      {"kmGLPushMatrix(1)", "in function 'kmGLPushMatrix' (number)\n"},
      {"error('mine')", "in function 'error'\n"},
  };
  for (const auto& [code, told] : cases) {
    // Earlier messages are taken out first, so that whatever is found below belongs to this call.
    scripts.takeLog();
    scripts.engine->executeString(code);
    const std::string log = scripts.takeLog();
    // In the call with a dot, the number 1 stands where the object belongs, hence the list
    // (number, number) with its hint.
    EXPECT_NE(log.npos, log.find(told)) << log;
  }
}

// Its class has more bases than Lua's stack would bear at three values each.
TEST_F(ScriptNodes, ReplacedFunctionsAreLookedForInEveryBase) {
  // getcfunction returns no value at all here, not even nil, so select counts 0.
  EXPECT_EQ("0", run("return select('#', tolua.getcfunction(cc.FadeOutDownTiles, 'retain'))"));
}

TEST_F(ScriptNodes, NilInPlaceOfAnObjectIsToldWithItsPlace) {
  run("scene:addChild(nil)");
  EXPECT_EQ(
      "lua: ERROR: File test: Line: 1, Function: addChild\nInvalid Native Object\nstack traceback:\n"
      "\t[C]: in function 'addChild' (cc.Scene, nil)\n\ttest:1: in main chunk",
      scripts.takeLog());
}

TEST_F(ScriptNodes, ASpriteWithoutAProgramIsNotDrawn) {
  run(R"(
    local sprite = cc.Sprite:create()
    sprite:setTextureRect({x = 0, y = 0, width = 50, height = 50})
    sprite:setPosition(100, 100)
    scene:addChild(sprite)
    sprite:setGLProgramState(nil))");
  frame();
  // The sprite's 50 by 50 rectangle is centred on this point and would cover it if it were drawn.
  EXPECT_COLOR(engine::Color4B::BLACK, pixel(100, 100));
}

TEST_F(ScriptNodes, APositionTakesATableOrTwoNumbers) {
  EXPECT_EQ("3 4 5 6", run(R"(
    local node = cc.Node:create()
    node:setPosition({x = 3, y = 4})
    local x, y = node:getPositionX(), node:getPositionY()
    node:setPosition(5, 6)
    return x, y, node:getPositionX(), node:getPositionY())"));
}

// As the class libraries of games do it: an object's fields fall back to a class of the game's own.
TEST_F(ScriptNodes, GamesBuildClassesOnEngineObjects) {
  // extend gives the engine object a peer table whose missing fields are looked up in the class,
  // so a Boss finds its methods in Boss, then Enemy, then cc.Node. engineSetVisible keeps the
  // engine's function, because the replacement would otherwise call itself without end.
  run(R"(
    function extend(object, class)
      tolua.setpeer(object, setmetatable({}, {__index = class}))
      return object
    end
    Enemy = setmetatable({}, {__index = cc.Node})
    function Enemy.create(name) return extend(witness(name), Enemy) end
    function Enemy:setName(name) cc.Node.setName(self, "enemy " .. name) end
    Boss = setmetatable({}, {__index = Enemy})
    function Boss:setName(name) Enemy.setName(self, "boss " .. name) end

    engineSetVisible = cc.Node.setVisible
    function cc.Node:setVisible(visible) self.asked = visible engineSetVisible(self, visible) return self end)");
  // Boss puts "boss " before "b" and hands the name on to Enemy, which puts "enemy " before that.
  // The replaced setVisible returns self, so asked can be read straight from the call's result.
  EXPECT_EQ("enemy a enemy boss b false false", run(R"(
    local a, b = Enemy.create("a"), extend(cc.Sprite:create(), Boss)
    a:setName("a") b:setName("b")
    return a:getName(), b:getName(), b:setVisible(false).asked, b:isVisible())"));
  // Asking for the C function must pass over the Lua replacement in cc.Node, which cc.Sprite
  // inherits, and find the engine's own.
  EXPECT_EQ("true", run("return tolua.getcfunction(cc.Sprite, 'setVisible') == engineSetVisible"));
}

TEST_F(ScriptNodes, CoroutinesWaitForActions) {
  // While the routine waits, the script refers to it only through the callback's closure, which
  // the running action holds. The full collection in the callback checks that neither is lost
  // before the resume.
  run(R"(
    function wait(node, action)
      local routine = coroutine.running()
      node:runAction(cc.Sequence:create(action, cc.CallFunc:create(function()
        collectgarbage()
        assert(coroutine.resume(routine))
      end)))
      coroutine.yield()
    end
    node = witness("node")
    scene:addChild(node)
    told()
    coroutine.wrap(function()
      wait(node, cc.MoveBy:create(0.1, {x = 10}))
      heard[#heard + 1] = "moved"
      wait(node, cc.FadeOut:create(0.1))
      node:removeFromParent()
      heard[#heard + 1] = "gone"
    end)())");
  // Eight steps of 0.05 make 0.4 s, enough for two actions of 0.1 s that run one after the other.
  frames(8, 0.05);
  EXPECT_EQ("moved node:exitTransitionStart node:exit node:cleanup gone", run("return told()"));
}
