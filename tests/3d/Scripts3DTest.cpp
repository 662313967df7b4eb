#include "tests/3d/ModelTest.h"

using namespace engine;

namespace {

class Scripts3DTest : public ModelTest {
 protected:
  Scripts3DTest() {
    run(R"(function v(x, y, z) return {x = x, y = y, z = z} end
           function text(p) return p.x .. ',' .. p.y .. ',' .. p.z end
           arm = cc.Sprite3D:create('arm.c3t')
           scene:addChild(arm))");
  }
};

TEST_F(Scripts3DTest, AModelFadesCarriesASpriteAndIsPickedUnderACameraThatCirclesIt) {
  run(R"(local function loop(name)
           arm:runAction(cc.RepeatForever:create(cc.Animate3D:create(cc.Animation3D:create('arm.c3t', name))))
         end
         loop('down')
         loop('up')
         local held = cc.BillBoard:create(1)
         held:setTextureRect({x = 0, y = 0, width = 30, height = 30})
         held:setPosition(-100, 0)
         arm:getAttachNode('hand'):addChild(held)
         arm:setCullFaceEnabled(false)
         arm:setCameraMask(2)
         camera = cc.Camera:createPerspective(60, 1.5, 1, 1000)
         camera:setCameraFlag(2)
         scene:addChild(camera)
         function picks(x, y)
           local size = {width = 480, height = 320}
           local near, far = camera:unproject(size, v(x, 320 - y, 0), v()), camera:unproject(size, v(x, 320 - y, 1), v())
           return cc.Ray:new(near, v(far.x - near.x, far.y - near.y, far.z - near.z)):intersects(cc.OBB:new(arm:getAABB()))
         end)");
  frames(10);
  for (const float side : {1, -1}) {
    run("camera:setPosition3D(v(0, 0, " + std::to_string(277 * side) + ")) camera:lookAt(v(0, 0, 0), v(0, 1, 0))");
    frame();
    EXPECT_COLOR(Color4B::RED, pixel(240 + 50 * side, 160));
    EXPECT_COLOR(Color4B::GREEN, pixel(240 + 120 * side, 260));
    EXPECT_COLOR(Color4B::WHITE, pixel(240, 260));
    EXPECT_EQ(side > 0 ? "true false" : "false true", run("return picks(290, 160), picks(190, 160)"));
  }
}

TEST_F(Scripts3DTest, CallsAnswerAsScriptsExpect) {
  const std::pair<const char*, const char*> cases[] = {
      {"arm:getMeshByIndex(1), arm:getMeshByIndex(-1), arm:getAttachNode('foot'), cc.Sprite3D:create('a')",
       "nil nil nil nil"},
      {"arm:getSkeleton():getBoneCount(), arm:getMesh():getIndexCount(), arm:getMesh():getIndexFormat()", "2 12 5123"},
      {"cc.Sprite3D:create('arm.c3t', 'none.png'):getMesh():getTexture()", "nil"},
      {"select('#', arm:setBlendFunc(1, 1), arm:setBlendFunc(0, {})), arm:getMesh():getBlendFunc().src", "1 1"},
      {"cc.Animate3D:createWithFrames(cc.Animation3D:create('arm.c3t'), 0, 15):getDuration()", "0.5"},
      {"cc.BillBoard:create(1):getMode(), cc.BillBoard:create('red_green.png'):getMode()", "1 0"},
      {"cc.AABB:new():isEmpty(), text(cc.AABB:new(v(0, 0, 0), v(2, 4, 6)):getCenter())", "true 1,2,3"},
      {"text(cc.Ray:new()._direction), text(cc.OBB:new(arm:getAABB())._extents)", "0,0,1 70,20,0"},
      {"select('#', cc.OBB:new(nil)), select('#', cc.OBB:new():intersects(nil))", "0 0"},
      {"select('#', cc.Ray:new():intersects(cc.AABB:new())), select('#', cc.AABB:new():containPoint(1))", "0 0"},
      {"text(cc.OBB:new(arm:getAABB()):getCorners({0})[8])", "0,20,0"},
      {"text(cc.OBB:new():getCorners({1, 2, 3, 4, 5, 6, 7, 8, v(1, 2, 3)})[9])", "1,2,3"},
  };
  for (const auto& [code, answer] : cases) EXPECT_EQ(answer, run(std::string("return ") + code)) << code;
  EXPECT_EQ("1,2,3", run("local box = cc.AABB:new() box._min = v(1, 2, 3) box._min = 7 return text(box._min)"));
}

TEST_F(Scripts3DTest, MistakesAreScriptErrors) {
  const std::pair<const char*, const char*> cases[] = {
      {"arm:setBlendFunc({src = 1, dst = 1})",
       "cc.Sprite3D:setBlendFunc has wrong number of arguments: 1, was expecting 2 \n"},
      {"cc.AABB:new(1, 2)", "cc.AABB:AABB has wrong number of arguments: 2, was expecting 0 \n"},
      {"cc.OBB:new(cc.Ray:new())", "cc.OBB:OBB has wrong number of arguments: 1, was expecting 2 \n"},
      {"cc.OBB:new():getCorners({})", "Table's len equal 0"},
      {"cc.Animate3D:create(nil)", "cc.Animate3D:create has wrong number of arguments: 1, was expecting 1"},
      {"cc.Animate3D:createWithFrames(nil, 0, 1)",
       "invalid arguments in function 'lua_engine_3d_Animate3D_createWithFrames'"},
  };
  for (const auto& [code, message] : cases) EXPECT_NE(std::string::npos, error(code).find(message)) << error(code);
}

TEST_F(Scripts3DTest, TheBoxOfASpriteIsItsOwnAndEndsWithIt) {
  EXPECT_EQ("145,20,0",
            run("box = arm:getAABB() arm:setPositionX(5) arm:getAABB() collectgarbage() return text(box._max)"));
  run("arm:removeFromParent()");
  frame();
  EXPECT_NE(std::string::npos, error("box:isEmpty()").find("invalid 'self'"));
  EXPECT_EQ("0", run("return select('#', cc.OBB:new(box))"));
}

}  // namespace
