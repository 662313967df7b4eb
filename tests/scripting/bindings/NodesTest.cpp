// Nodes and sprites as scripts use them.
#include "tests/support/ScriptTest.h"

class ScriptNodes : public ScriptTest {
 protected:
  ScriptNodes() {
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

TEST_F(ScriptNodes, MistakesChangeNothing) {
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

TEST_F(ScriptNodes, NilInPlaceOfAnObjectIsToldWithItsPlace) {
  run("scene:addChild(nil)");
  EXPECT_EQ("lua: ERROR: File test: Line: 1, Function: addChild\nInvalid Native Object", scripts.takeLog());
}

TEST_F(ScriptNodes, ASpriteWithoutAProgramIsNotDrawn) {
  run(R"(
    local sprite = cc.Sprite:create()
    sprite:setTextureRect({x = 0, y = 0, width = 50, height = 50})
    sprite:setPosition(100, 100)
    scene:addChild(sprite)
    sprite:setGLProgramState(nil))");
  frame();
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
