#include "engine/ui/text/RichText.h"

#include "engine/label/Label.h"
#include "tests/ui/PaintedTest.h"

using namespace engine;
using namespace engine::ui;

namespace {

class RichTextTest : public PaintedTest {
 protected:
  static RichElement* picture(const std::string& file) {
    return RichElementImage::create(0, Color3B::WHITE, 255, file);
  }
  static RichText* wrapping(float width) {
    auto* rich = RichText::create();
    rich->ignoreContentAdaptWithSize(false);
    rich->setContentSize({width, 100});
    return rich;
  }
  // With a bar between the lines.
  static std::string wrap(const std::string& text, float width, const char* font = "fonts/DejaVuSans.ttf") {
    RichText* rich = wrapping(width);
    rich->pushBackElement(RichElementText::create(0, Color3B::WHITE, 255, text, font, 20));
    rich->formatText();
    std::string lines;
    for (Node* label : rich->getProtectedChildByTag(-1)->getChildren())
      lines += (label->getPositionX() || lines.empty() ? "" : "|") + static_cast<Label*>(label)->getString();
    return lines;
  }
};

}  // namespace

TEST_F(RichTextTest, OnOneLineItIsAsLargeAsItsElementsWhateverItsAnchor) {
  run(R"(local white = {r = 255, g = 255, b = 255}
         rich = ccui.RichText:create()
         rich:setAnchorPoint({x = 0, y = 0})
         rich:setPosition(100, 100)
         red = ccui.RichElementImage:create(1, white, 255, '/red')
         rich:pushBackElement(red)
         rich:pushBackElement(ccui.RichElementImage:create(2, white, 255, 'missing.png'))
         rich:insertElement(ccui.RichElementCustomNode:create(3, {b = 255}, 255, cc.Sprite:create('/white')), 0)
         rich:insertElement(red, 9)
         rich:removeElement(-1)
         rich:removeElement(3)
         scene:addChild(rich))");
  frame();
  EXPECT_EQ("70 20", run("return rich:getContentSize().width, rich:getContentSize().height"));
  EXPECT_COLOR(Color4B::BLUE, pixel(102, 102));
  EXPECT_COLOR(Color4B::RED, pixel(168, 118));
  run("rich:removeElement(red)");
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(130, 105));
}

TEST_F(RichTextTest, WrappedLinesRunDownFromTheTop) {
  RichText* rich = wrapping(100);
  rich->setVerticalSpace(5);
  for (const char* file : {"/red", "/white", "/green", "/nine"}) rich->pushBackElement(picture(file));
  show(rich);
  const Vec2 expected[] = {{0, 75}, {50, 75}, {0, 40}, {50, 40}};
  for (int i = 0; i < 4; i++)
    EXPECT_EQ(expected[i], rich->getProtectedChildByTag(-1)->getChildren().at(i)->getPosition());
  EXPECT_COLOR(Color4B::GREEN, pixel(102, 142));
}

TEST_F(RichTextTest, TextIsCutBetweenCharactersAndEveryLineTakesOne) {
  const float ten = Label::createWithTTF("0123456789", "fonts/DejaVuSans.ttf", 20)->getContentSize().width;
  EXPECT_EQ("0123456789", wrap("0123456789", ten));
  EXPECT_EQ("012345|6789", wrap("0123456789", ten * 2 / 3));
  EXPECT_EQ("中文|中", wrap("中文中", 45, "fonts/DroidSansFallback.ttf"));
  for (float width : {3.0f, 0.0f, -5.0f}) EXPECT_EQ("a|b|c", wrap("abc", width));
}

TEST_F(RichTextTest, ATextTooLongForOneTextureLosesNothing) {
  const std::string text(2000, 'm');
  std::string lines = wrap(text, 3000, "Sans");
  EXPECT_GT(std::erase(lines, '|'), 5u);
  EXPECT_EQ(text, lines);
}

TEST_F(RichTextTest, ACustomNodeThatEntersDuringTheVisitMayTakeTheScreenApart) {
  const std::pair<const char*, const char*> cases[] = {
      {"rich:removeFromParent()", "true"},
      {"panel:removeFromParent()", "true"},
      {"panel:setClippingEnabled(false)", "false"},
  };
  for (const auto& [handler, ends] : cases) {
    run(R"(panel, rich = ccui.Layout:create(), ccui.RichText:create()
           panel:setClippingEnabled(true)
           panel:addChild(rich)
           scene:addChild(panel))");
    frame();
    run(std::string(
            "local node = cc.Node:create()  node:registerScriptHandler(function(event) if event == 'enter' then ") +
        handler + " end end)  rich:pushBackElement(ccui.RichElementCustomNode:create(0, {}, 255, node))");
    frames(2);
    EXPECT_EQ(ends, run("return tolua.isnull(rich)")) << handler;
  }
}
