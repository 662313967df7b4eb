#include "engine/ui/scroll/PageView.h"

#include "engine/ui/scroll/ScrollView.h"
#include "tests/ui/ScreenTest.h"

using namespace engine;
using namespace engine::ui;

namespace {

// Three pages in a view of 300 x 200 at the origin.
class PageViewTest : public ScreenTest {
 protected:
  PageViewTest() {
    for (int i = 0; i < 3; ++i) book->addPage(Layout::create());
    book->addEventListener(notes("p"));
    frame();
  }

  void expectOn(int index) {
    frames(3, 0.1);
    EXPECT_EQ(index, book->getCurPageIndex());
    for (int i = 0; i < book->getPages().size(); ++i) EXPECT_TRUE(isAt({300.0f * (i - index), 0}, book->getPage(i)));
  }

  PageView* book = add<PageView>(scene, {0, 0, 300, 200});
};

TEST_F(PageViewTest, HalfAPageTurnsItLessSpringsBackAndTheEndsDoNotGive) {
  drag({200, 50}, {100, 0});
  EXPECT_TRUE(isAt({0, 0}, book->getPage(0)));
  drag({200, 50}, {-140, 0});
  expectOn(0);
  EXPECT_EQ("p0", takeEvents());

  drag({200, 50}, {-160, 0});
  frame(0.1);
  EXPECT_TRUE(isAt({70, 0}, book->getPage(1)));
  expectOn(1);
  book->setCustomScrollThreshold(50);
  drag({200, 50}, {-60, 0});
  expectOn(2);
  drag({200, 50}, {-60, 0});
  expectOn(2);
  drag({200, 50}, {60, 0});
  expectOn(1);
  EXPECT_EQ("p0 p0 p0 p0", takeEvents());
}

TEST_F(PageViewTest, OnlyAHorizontalMoveTakesAButtonsTouch) {
  book->addWidgetToPage(listen(add(nullptr, {0, 0, 300, 200})), 0, false);
  drag({200, 50}, {0, 20});
  EXPECT_EQ("t0 t1 t2 click", takeEvents());
  drag({200, 50}, {-170, 0});
  expectOn(1);
  EXPECT_EQ("t0 t1 t3 p0", takeEvents());
}

TEST_F(PageViewTest, ASwipeClicksNoButtonThatSharesItsTouchOnACard) {
  Node* card = Node::create();
  book->getPage(0)->addChild(card);
  listen(add(card, {0, 0, 300, 200}))->setSwallowTouches(false);
  drag({200, 50}, {-4, 20});
  EXPECT_EQ("t0 t1 t2 click", takeEvents());
  drag({200, 50}, {-170, 0});
  expectOn(1);
  EXPECT_EQ("t0 t1 t3 p0", takeEvents());
}

TEST_F(PageViewTest, AButtonOnAPageThatTurnsTakesNoClick) {
  auto* list = add<ScrollView>(nullptr, {0, 0, 300, 200});
  list->addChild(listen(add(nullptr, {0, 0, 300, 200})));
  book->addWidgetToPage(list, 1, false);
  book->scrollToPage(1);
  frame(0.1);
  tap(200, 50);
  expectOn(1);
  EXPECT_EQ("t0 t3 p0", takeEvents());
  tap(200, 50);
  tap(200, 50);
  EXPECT_EQ("t0 t2 click t0 t2 click", takeEvents());
}

TEST_F(PageViewTest, ADragOfAListOnAPageLeavesThePageWhereItIs) {
  auto* list = add<ScrollView>(nullptr, {0, 0, 300, 200});
  list->setInnerContainerSize({300, 900});
  book->addWidgetToPage(list, 0, false);
  frame();
  touchBegan(200, 50);
  for (const Vec2& place : {Vec2(199, 70), Vec2(198, 90), Vec2(197, 110)}) touchMoved(place.x, place.y);
  EXPECT_TRUE(isAt({0, -640}, list->getInnerContainer()));
  expectOn(0);
  touchEnded(197, 110);
}

TEST_F(PageViewTest, PagesMayComeAndGoDuringATurnOrADrag) {
  book->scrollToPage(2);
  frame(0.05);
  book->addWidgetToPage(Widget::create(), 9, true);
  expectOn(2);
  EXPECT_EQ("p0", takeEvents());
  EXPECT_EQ(4, static_cast<PageView*>(book->clone())->getPages().size());

  touchBegan(200, 50);
  book->getPage(3)->removeFromParent();
  book->removePageAtIndex(2);
  touchMoved(190, 50);
  touchEnded(190, 50);
  expectOn(1);

  touchBegan(200, 50);
  book->removeAllChildren();
  touchMoved(190, 50);
  touchEnded(190, 50);
  EXPECT_TRUE(book->getPages().empty());
}

TEST_F(PageViewTest, AScriptMayChooseThePageBeforeTheFirstFrame) {
  run(R"(book = ccui.PageView:create()
         book:setContentSize(300, 200)
         for i = 1, 3 do book:insertPage(ccui.Layout:create(), 0) end
         book:insertPage(book:getPage(0), 1)
         book:addEventListener(function(sender, event) heard = sender:getCurPageIndex() .. ':' .. event end)
         book:scrollToPage(2)
         scene:addChild(book))");
  frames(2);
  EXPECT_EQ("2:0 3 0", run("return heard, #book:getPages(), book:getPage(2):getPositionX()"));
}

}  // namespace
