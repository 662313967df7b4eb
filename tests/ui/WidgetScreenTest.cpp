// Widgets of all kinds on one screen, as a game has them: examples/widgets.
#include "tests/support/GameTest.h"

namespace {

using WidgetScreenTest = GameTest;

TEST_F(WidgetScreenTest, ItObeysTapsDragsAndTyping) {
  useFilesOf("examples/widgets");
  run("require 'main'");
  frames(2);
  run(R"(function find(kind, node)  -- the last of its kind among the nearest
           local children = (node or cc.Director:getInstance():getRunningScene()):getChildren()
           for i = #children, 1, -1 do
             if tolua.type(children[i]) == kind then return children[i] end
           end
           for _, child in ipairs(children) do
             if find(kind, child) then return find(kind, child) end
           end
         end)");
  auto status = [this] { return run("return find('ccui.Text'):getString()"); };
  auto drag = [this](float x, float y, float toX, float toY) {
    touchBegan(x, y);
    touchMoved(toX, toY);
    touchEnded(toX, toY);
    frames(2, 0.15);
  };

  tap(170, 478);
  EXPECT_EQ("Lift-off!", status());
  tap(280, 372);  // in its well, beside the text
  type("Io");
  frame();
  EXPECT_EQ("The good ship Io", status());
  tap(69, 146);
  EXPECT_EQ("Shields off", status());
  drag(219, 281, 20, 281);
  EXPECT_EQ("100", run("return find('ccui.LoadingBar'):getPercent()"));
  drag(480, 300, 480, 424);
  tap(480, 487);
  EXPECT_EQ("Mission 3 it is", status());
  drag(850, 400, 750, 400);
  EXPECT_EQ("1", run("return find('ccui.PageView'):getCurPageIndex()"));
  tap(480, 118);
  frame();
  EXPECT_EQ("The flight waits", status());
  tap(788, 70);
  type("On my way");
  type("\n");
  EXPECT_EQ("Sent: On my way", status());
}

}  // namespace
