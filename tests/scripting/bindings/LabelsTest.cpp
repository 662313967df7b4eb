/*
 * Runs Lua chunks against the label classes and compares what comes back. The table test joins
 * several getters of one label into a single string, checks it against the expected text, and then
 * draws one frame with the labels that were added to the scene. The second test draws into a
 * render texture: the script changes its nodes between visits within the same frame, and pixels
 * are read afterwards.
 */
#include "tests/support/ScriptTest.h"

class LabelsTest : public ScriptTest {};

TEST_F(LabelsTest, ScriptsUseAllLabels) {
  struct {
    // The values stand without separators, so "201nil" reads as font size 20, alignment 1 and no
    // font atlas, and "1000nil" as width 100, vertical alignment 0 and no letter at index 0.
    const char *code, *result;
  } cases[] = {
      {"local l = cc.Label:createWithTTF('ab', 'fonts/DejaVuSans.ttf', 20) scene:addChild(l)"
       "l:enableShadow() l:enableOutline({r = 0, g = 0, b = 0, a = 255}, 2)"
       "return l:getTTFConfig().outlineSize .. l:getHorizontalAlignment() .. tolua.type(l:getLetter(1))",
       "20cc.Sprite"},
      {"local l = cc.Label:createWithTTF({fontFilePath = 'fonts/DejaVuSans.ttf', fontSize = 20}, 'ab')"
       "return l:getTTFConfig().fontSize .. l:getHorizontalAlignment() .. tostring(l:getFontAtlas())",
       "201nil"},
      {"return tostring(cc.Label:createWithTTF('ab', 'missing.ttf', 20))", "nil"},
      {"local l = cc.Label:createWithSystemFont('ab', 'Arial', 20, {width = 100, height = 50}) scene:addChild(l)"
       "return l:getContentSize().width .. l:getVerticalAlignment() .. tostring(l:getLetter(0))",
       "1000nil"},
      {"local l = cc.Label:createWithBMFont('label/small.fnt', 'AV')"
       "l:setAlignment(2) return l:getTextAlignment() .. l:getStringNumLines() .. l:getBMFontFilePath()",
       "21label/small.fnt"},
      {"return cc.Label:createWithCharMap('label/digits.png', 16, 24, 48):getLineHeight()", "24"},
      {"return cc.LabelAtlas:_create('12', 'label/digits.plist'):getContentSize().width", "32"},
      {"local l = cc.LabelTTF:create('a', 'Arial', 12) scene:addChild(l) l:enableStroke({r = 255, g = 0, b = 0}, 2)"
       "l:setTextDefinition(l:getTextDefinition())"
       "return l:getTextDefinition().strokeSize .. l:getHorizontalAlignment() .. l:getFontName()",
       "21Arial"},
      {"local l = cc.LabelBMFont:create('AV', 'label/small.fnt') scene:addChild(l)"
       "return l:getString() .. tolua.type(l:getChildByTag(1)) .. tostring(l:getLetter(100))",
       "AVcc.Spritenil"},
      {"return select(2, pcall(function() cc.LabelTTF:create():setString() end)):match('cc.LabelTTF:setString.*%d')",
       "cc.LabelTTF:setString has wrong number of arguments: 0, was expecting 1"},
  };
  for (auto& [code, result] : cases) EXPECT_EQ(result, run(code)) << code;
  frame();
}

TEST_F(LabelsTest, EachVisitOfAFrameShowsTheTextAndThePictureOfItsMoment) {
  run("label = cc.Label:createWithSystemFont('', 'DejaVu Sans', 60) scene:addChild(label)"
      " sprite = cc.Sprite:create('3d/red_green.png') sprite:setScale(40) scene:addChild(sprite)"
      " cc.Director:getInstance():getTextureCache():removeAllTextures()");
  frame();  // only the sprite holds its picture now
  // The canvas is 480 by 320 with its middle at (240, 160), so its points coincide with those of
  // the scene. pairs gives no fixed order, which does not matter here because each colour is tied
  // to its own x.
  run(R"(
    local canvas = cc.RenderTexture:create(480, 320)
    canvas:setPosition(240, 160)
    scene:addChild(canvas, 1)
    canvas:beginWithClear(0, 0, 1, 1)
    label:setString('\226\150\136')  -- a full block
    for x, color in pairs {[100] = {r = 255, g = 0, b = 0}, [200] = {r = 0, g = 255, b = 0}} do
      label:setTextColor(color)
      label:setPosition(x, 200)
      label:visit()
    end
    sprite:setPosition(100, 50)
    sprite:visit()
    sprite:setTexture('label/digits.png')
    canvas:endToLua())");
  frame();
  EXPECT_COLOR(engine::Color4B::RED, pixel(100, 200));
  EXPECT_COLOR(engine::Color4B::GREEN, pixel(200, 200));
  // setTexture has replaced the picture by now, but the visit came before that, so this point, 30
  // left of the sprite's centre, must still show the earlier one.
  EXPECT_COLOR(engine::Color4B::RED, pixel(70, 50));
}
