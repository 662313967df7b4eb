// Scripts with a running scene that has physics, as the globals `scene` and `world`; only the test steps it.
//   run("ball = box(0, 100) ground() steps(60)");
#pragma once
#include "tests/support/ScriptTest.h"

class PhysicsTest : public ScriptTest {
 protected:
  PhysicsTest() {
    run(R"(
      scene = cc.Scene:createWithPhysics()
      world = scene:getPhysicsWorld()
      world:setAutoStep(false)
      cc.Director:getInstance():replaceScene(scene)
      BEGIN, PRESOLVE, POSTSOLVE, SEPARATE = 53, 54, 55, 56
      NAN, DULL = 0 / 0, {density = 0.01, restitution = 0, friction = 1}
      function v(x, y) return {x = x, y = y} end
      function size(width, height) return {width = width, height = height} end
      function round(x) return math.floor(x + 0.5) + 0 end
      function xy(point) return round(point.x) .. ',' .. round(point.y) end
      function steps(count) for _ = 1, count do world:step(1 / 60) end end
      function put(body, x, y, parent)
        local node = cc.Node:create()
        node:setPhysicsBody(body)
        node:setPosition(x, y);
        (parent or scene):addChild(node)
        return body
      end
      function box(x, y, parent) return put(cc.PhysicsBody:createBox(size(10, 10), DULL), x, y, parent) end  -- mass 1
      function ground()  -- its top is at 0
        local body = put(cc.PhysicsBody:createBox(size(1000, 100), DULL), 0, -50)
        body:setDynamic(false)
        return body
      end
      function reported(body) body:setContactTestBitmask(0xFFFFFFFF) return body end
      function listen(handlers, listener)
        listener = listener or cc.EventListenerPhysicsContact:create()
        for kind, handler in pairs(handlers) do listener:registerScriptHandler(handler, kind) end
        scene:getEventDispatcher():addEventListenerWithFixedPriority(listener, 1)
        return listener
      end
    )");
    frame();
  }
  ~PhysicsTest() override { EXPECT_EQ("", scripts.takeLog()); }

  // Each case begins with an empty world.
  struct Case {
    const char *code, *expected;
  };
  void check(std::initializer_list<Case> cases) {
    for (const auto& [code, expected] : cases) {
      run("scene:getEventDispatcher():removeCustomEventListeners('PhysicsContactEvent') scene:removeAllChildren()");
      EXPECT_EQ(expected, run(code)) << code;
    }
  }
};
