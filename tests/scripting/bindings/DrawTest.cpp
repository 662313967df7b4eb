// Shapes from tables of points, and blending.
#include "tests/support/ScriptTest.h"

namespace {

using engine::Color4B;

class ScriptDrawTest : public ScriptTest {
 protected:
  ScriptDrawTest() {
    run("shapes = cc.DrawNode:create() scene:addChild(shapes) red = {r = 1, g = 0, b = 0, a = 1}"
        " corners = {{x = 10, y = 10}, {x = 90, y = 10}, {x = 90, y = 90}, {x = 10, y = 90}}");
  }
};

TEST_F(ScriptDrawTest, AShapeNeedsAsManyPointsAsItCounts) {
  run("shapes:drawSolidPoly(corners, 5, red) shapes:drawSolidPoly({corners[1], 5, corners[3]}, 3, red)");
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(50, 50));
  run("corners[5] = 'not counted' shapes:drawSolidPoly(corners, 4, red)");
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(50, 50));
  EXPECT_EQ("test:1: cc.DrawNode:drawSolidPoly has wrong number of arguments: 3, was expecting 3 \n",
            error("shapes:drawSolidPoly(corners, 0, red)"));
}

TEST_F(ScriptDrawTest, ASpriteAddsItsLight) {
  run("shapes:drawPolygon(corners, 4, red, 0, red)"
      " light = cc.Sprite:create() light:setTextureRect({width = 40, height = 40}) light:setPosition(50, 50)"
      " light:setColor({r = 0, g = 255, b = 0}) light:setBlendFunc(1, 1) scene:addChild(light)");
  frame();
  EXPECT_COLOR(Color4B::YELLOW, pixel(50, 50));
  EXPECT_EQ("test:1: 'setBlendFunc' has wrong number of arguments: 1, was expecting 2\n",
            error("light:setBlendFunc(1)"));
}

}  // namespace
