/*
 * Runs short scripts against layers, clipping nodes, drawing nodes and render textures, and
 * compares their results or the exact text of their errors. The later tests draw: nodes are
 * visited between a render texture's begin and its end, the texture goes into the scene, and
 * pixels are read after a frame.
 */
#include "tests/support/ScriptTest.h"

using namespace engine;

namespace {

class LayersTest : public ScriptTest {};

}  // namespace

TEST_F(LayersTest, FunctionsTakeTheFormsThatScriptsKnow) {
  const std::pair<const char*, const char*> cases[] = {
      {"cc.LayerColor:create({r=1, g=2, b=3, a=4}, 30, 40):getOpacity()", "4"},
      {"cc.LayerGradient:create({r=1, g=2, b=3, a=4}, {r=5, g=6, b=7, a=8}):getEndColor().b", "7"},
      {"rawget(cc.LayerMultiplex, 'create')", "nil"},
      {"cc.ClippingNode:create(nil):hasContent()", "false"},
      {"cc.ClippingRectangleNode:create({x=1, y=2, width=3, height=4}):getClippingRegion().height", "4"},
      {"cc.RenderTexture:new():newImage()", "nil"},
      {"cc.RenderTexture:create(9, 9):saveToFile('a.png', 1, true, print)", "true"},
      {"cc.RenderTexture:create(9, 9):saveToFile('a.png', false, print)", "true"},
      {"cc.AtlasNode:create('missing.png', 8, 8, 1)", "nil"},
      {"cc.MotionStreak:create(1, 1, 1, {}, 'missing.png')", "nil"},
  };
  for (auto& [code, result] : cases) EXPECT_EQ(run("return " + std::string(code)), result) << code;
  // An opacity is kept in eight bits, so 300 wraps round to 300 - 256 = 44 and raises no error.
  EXPECT_EQ(run("local layer = cc.LayerGradient:create() layer:setStartOpacity(300) return layer:getStartOpacity()"),
            "44");
}

// Scripts may compare these.
TEST_F(LayersTest, AWrongCountNamesTheExpectedOne) {
  const std::pair<const char*, const char*> cases[] = {
      {"cc.LayerColor:create({}, 30)", "cc.LayerColor:create has wrong number of arguments: 2, was expecting 1"},
      {"cc.LayerGradient:create({})", "cc.LayerGradient:create has wrong number of arguments: 1, was expecting 3"},
      {"cc.ClippingNode:create('x')", "cc.ClippingNode:create has wrong number of arguments: 1, was expecting 0"},
      {"cc.DrawNode:create():drawRect({}, {}, {}, {})",
       "cc.DrawNode:drawRect has wrong number of arguments: 4, was expecting 3 \n"},
      {"cc.RenderTexture:create(10, 10):beginWithClear(1, 1, 1)",
       "cc.RenderTexture:beginWithClear has wrong number of arguments: 3, was expecting 6 \n"},
      {"cc.RenderTexture:create(10, 10):saveToFile()",
       "cc.RenderTexture:saveToFile has wrong number of arguments: 0, was expecting 1 \n"},
      {"cc.ParallaxNode:create():addChild(cc.Node:create(), 1)",
       "cc.ParallaxNode:addChild has wrong number of arguments: 2, was expecting 4 \n"},
  };
  // The comparison is exact, down to the space and line break that end some messages and not
  // others. "test:1: " is the chunk name and line in front of the message.
  for (auto& [code, message] : cases) EXPECT_EQ(error(code), "test:1: " + std::string(message)) << code;
}

TEST_F(LayersTest, APictureTakenFromATextureEndsWhenTheScriptReleasesIt) {
  run("image = cc.RenderTexture:create(10, 10):newImage()");
  frame();
  // The image lives through a frame without a retain, so its reference belongs to the script, and
  // one release ends it.
  EXPECT_EQ("false true", run("local before = tolua.isnull(image) image:release() return before, tolua.isnull(image)"));
}

TEST_F(LayersTest, AScriptDrawsAPictureOfItsNodes) {
  run(R"(
    local texture = cc.RenderTexture:create(200, 100, 2, 0x88F0)
    local clip = cc.ClippingNode:create(cc.LayerColor:create({r=0, g=0, b=0, a=255}, 50, 100))
    local shapes = cc.DrawNode:create()
    shapes:drawSolidRect({x=0, y=0}, {x=200, y=50}, {r=1, g=0, b=0, a=1})
    clip:addChild(shapes)
    texture:beginWithClear(0, 0, 1, 1, 0, 0)
    clip:visit()
    texture:endToLua()
    texture:setPosition(100, 50)
    scene:addChild(texture)
  )");
  frame();
  // The texture's lower left corner lies at (0, 0). The red rectangle reaches up to y = 50 and the
  // stencil layer to x = 50: (40, 40) is in both, (60, 40) is beside the stencil and (40, 60) is
  // above the rectangle.
  EXPECT_COLOR(Color4B::RED, pixel(40, 40));
  EXPECT_COLOR(Color4B::BLUE, pixel(60, 40));
  EXPECT_COLOR(Color4B::BLUE, pixel(40, 60));
}

TEST_F(LayersTest, APhotoThatEndsInTheNextFrameShowsTheSceneAlsoAfterAnotherWasForgotten) {
  // This one begins and gets no end. The retain keeps it alive, so the rounds below run while it
  // still exists.
  run("\nforgotten = cc.RenderTexture:create(50, 50) forgotten:retain() forgotten:begin()");
  frames(3);
  for (int round = 0; round < 2; ++round) {
    run("level = cc.LayerColor:create({r = 255, g = 0, b = 0, a = 255}) scene:addChild(level)"
        " photo = cc.RenderTexture:create(480, 320) photo:retain() photo:begin()");
    frame();
    // The level leaves the scene right after the end, so the red below can come only from the
    // photo. The scene must hold the photo before the release, or the script would give up the
    // last reference to it.
    run("photo:endToLua() level:removeFromParent() photo:setPosition(240, 160) scene:addChild(photo) photo:release()");
    frame();
    EXPECT_COLOR(Color4B::RED, pixel(100, 100));
    run("photo:removeFromParent()");
  }
  run("forgotten:release()");
}
