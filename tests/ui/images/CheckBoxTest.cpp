#include "engine/ui/images/CheckBox.h"

#include "tests/ui/PaintedTest.h"

using namespace engine;
using ui::CheckBox;

namespace {

using CheckBoxTest = PaintedTest;

}  // namespace

TEST_F(CheckBoxTest, OnlyAFinishedTapTogglesItAndTellsTheScriptLast) {
  run(R"(box = ccui.CheckBox:create('/red', '', '/white', '', '')
         box:setPosition(125, 110)
         events = ''
         box:addTouchEventListener(function(_, event) if event == 2 then events = events .. 'up ' end end)
         box:addEventListener(function(sender, event) events = events .. event .. tostring(sender:isSelected()) .. ' ' end)
         scene:addChild(box))");
  tap(110, 110);
  tap(110, 110);
  touchBegan(110, 110);
  touchMoved(300, 110);
  touchEnded(300, 110);
  run("box:setSelected(true)");
  EXPECT_EQ("up 0true up 1false ", run("return events"));
}

TEST_F(CheckBoxTest, EachLookShowsItsBackgroundAndItsCross) {
  paint("/yellow", 10, 10, [](int, int) { return Color4B::YELLOW; });
  auto* box = show(CheckBox::create("/red", "/green", "/white", "/blue", "/yellow"));
  const struct {
    bool bright, pressed, selected;
    Color4B edge, middle;
  } cases[] = {
      {true, false, false, Color4B::RED, Color4B::RED},    {true, false, true, Color4B::RED, Color4B::WHITE},
      {true, true, true, Color4B::GREEN, Color4B::WHITE},  {false, false, true, Color4B::BLUE, Color4B::YELLOW},
      {false, false, false, Color4B::BLUE, Color4B::BLUE}, {false, false, true, Color4B::BLUE, Color4B::YELLOW},
      {true, false, true, Color4B::RED, Color4B::WHITE},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    box->setBright(each.bright);
    box->setHighlighted(each.pressed);
    box->setSelected(each.selected);
    frame();
    EXPECT_COLOR(each.edge, pixel(102, 102));
    EXPECT_COLOR(each.middle, pixel(125, 110));
  }
}
