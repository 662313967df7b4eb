#include <map>

#include "engine/content2d/transitions/MovingTransitions.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "tests/ui/ScreenTest.h"

using namespace engine;
using namespace engine::ui;

namespace {

class WidgetFocusTest : public ScreenTest {
 protected:
  // A letter is a widget, a capital one that takes no focus, a point a plain node; (…) is a row, […] a stack, {…} a
  // list and <…> a plain layout. After the opening bracket a star makes it loop, and an equals sign keeps the focus to
  // itself. After a widget or a closing bracket, - hides it and ~ disables it.
  void build(const std::string& screen) {
    scene->removeAllChildren();
    widgets.clear();
    std::vector<Node*> open = {scene};
    Widget* last = nullptr;
    for (char sign : screen) {
      if (std::string("([{<").find(sign) != std::string::npos) {
        const Rect rect(0, 0, 60, 60);
        Layout* layout = sign == '{' ? add<ListView>(open.back(), rect) : add<Layout>(open.back(), rect);
        if (sign != '<') layout->setLayoutType(sign == '(' ? Layout::Type::HORIZONTAL : Layout::Type::VERTICAL);
        open.push_back(layout);
      } else if (std::string(")]}>").find(sign) != std::string::npos) {
        last = static_cast<Widget*>(open.back());
        open.pop_back();
      } else if (sign == '*') {
        static_cast<Layout*>(open.back())->setLoopFocus(true);
      } else if (sign == '=') {
        static_cast<Layout*>(open.back())->setPassFocusToChild(false);
        open.back()->setName("=");
      } else if (sign == '-') {
        last->setVisible(false);
      } else if (sign == '~') {
        last->setEnabled(false);
      } else if (sign == '.') {
        open.back()->addChild(Node::create());
      } else {
        last = widgets[sign] = add(open.back(), {0, 0, 20, 20});
        widgets[sign]->setName({sign});
        widgets[sign]->setFocusEnabled(std::islower(sign));
      }
    }
    frame();
  }

  // Who has the focus after each of the keys < > ^ v.
  std::string walk(char start, const std::string& keys) {
    widgets[start]->requestFocus();
    Widget::enableDpadNavigation(true);
    std::string way;
    for (char key : keys) {
      press(kit::Key(int(kit::Key::Left) + std::string("<>^v").find(key)));
      way += Widget::getCurrentFocusedWidget()->getName();
    }
    return way;
  }

  std::map<char, Widget*> widgets;
};

TEST_F(WidgetFocusTest, ArrowsMoveItThroughRowsAndStacksAndEverySearchEnds) {
  const struct {
    const char* screen;
    char start;
    const char *keys, *way;
  } cases[] = {
      {"(abc)", 'b', ">><<<^v", "ccbaaaa"},
      {"(*abc)", 'c', "><", "ac"},
      {"(aBc)", 'a', "><", "ca"},
      {"[(abc)(def)]", 'b', "^v>^v", "befcf"},
      {"[*(ab)(cd)]", 'd', "v", "a"},  // gone round: the farthest
      {"[a{bc}d]", 'a', "vvvv^^^^", "bcddcbaa"},
      {"{ab}", 'a', "^vv<", "abbb"},
      {"[a()]", 'a', "vv", "aa"},
      {"[(a)(B)()]", 'a', "vv", "aa"},
      {"[*([])a([B])]", 'a', "v^", "aa"},
      {"(*A.B.c.)", 'c', "><", "cc"},
      {"(a.B.)", 'a', ">", "a"},
      {"<[ab]>", 'a', "vv^^", "bbaa"},
      {"{<a><b><c>}", 'a', "vvv^^^", "bccbaa"},
      {"[a<.>.B{}c-d~[e]-<f->g]", 'a', "v^", "ga"},
      {"[a(b-c~d)e]", 'a', "vv^^", "deda"},
      {"[a<=b>c]", 'a', "vv^^", "=c=a"},
      {"[a<bc>d]", 'a', "v>v", "bbd"},  // no way among widgets that are placed freely
      {"{*<a><b><c>}", 'c', "v^", "ac"},
      {"[*T(ab)]", 'b', "v^<", "bba"},
      {"([ab]<[cd]>)", 'b', ">^<", "dca"},
  };
  for (const auto& [screen, start, keys, way] : cases) {
    build(screen);
    EXPECT_EQ(way, walk(start, keys)) << screen;
  }
}

TEST_F(WidgetFocusTest, ALongListWithNothingToFocusIsPassedOverAtOnce) {
  std::string rows, plain(3000, 'B');
  for (int i = 0; i < 3000; ++i) rows += i % 2 ? "[]" : "[B]";
  build("[a{" + rows + "}c]");
  EXPECT_EQ("c", walk('a', "v"));
  build("[a" + plain + "c]");
  EXPECT_EQ("cac", walk('a', "v^v"));
}

TEST_F(WidgetFocusTest, WhatIsHiddenOrTakenAwayUnderTheFocusLetsItGoOn) {
  build("[a[bc]d]");
  walk('b', "");
  widgets['b']->getParent()->setVisible(false);
  EXPECT_EQ("d", walk('b', "v"));
  EXPECT_EQ("a", walk('b', "^"));
  widgets['b']->getParent()->setVisible(true);

  const RefPtr<Widget> kept = widgets['c'];
  kept->requestFocus();
  kept->removeFromParent();
  EXPECT_EQ("c", walk('c', "v"));
  EXPECT_EQ("d", walk('b', "v"));
}

TEST_F(WidgetFocusTest, ItEntersAListWhereTheListIsInSight) {
  build("[a{bcdefghi}j]");
  auto* list = static_cast<ListView*>(widgets['a']->getParent()->getChildren().at(1));
  EXPECT_EQ("d", walk('j', "^"));
  list->jumpToBottom();
  EXPECT_EQ("g", walk('a', "v"));
}

TEST_F(WidgetFocusTest, OnlyThePageThatIsShownHasIt) {
  build("[a]");
  auto* pages = add<PageView>(widgets['a']->getParent(), {0, 0, 60, 60});
  for (char name : {'p', 'q'}) {
    widgets[name] = add(nullptr, {0, 0, 20, 20});
    widgets[name]->setName({name});
    pages->addWidgetToPage(widgets[name], 99, true);
  }
  frame();
  EXPECT_EQ("pa", walk('a', "v^"));
  widgets['p']->requestFocus();
  pages->scrollToPage(1);
  frames(30);
  EXPECT_EQ("qa", walk('p', "v^"));
  EXPECT_EQ("q", walk('a', "v"));
}

TEST_F(WidgetFocusTest, AWidgetsOwnChoiceComesFirst) {
  build("(abc)");
  widgets['a']->nextFocusCallback = [&](Widget::FocusDirection direction) {
    return direction == Widget::FocusDirection::UP ? widgets['c'] : nullptr;
  };
  EXPECT_EQ("bac", walk('a', "><^"));
  EXPECT_FALSE(widgets['a']->isFocused());
}

TEST_F(WidgetFocusTest, ScriptsHearOfEachMoveAlsoThroughACloneOfTheirListener) {
  build("(ab)");
  run(R"(heard = ''
         local listener = cc.EventListenerFocus:create()
         listener:registerScriptHandler(function(loses, gets)
           heard = heard .. (loses and loses:getName() or '-') .. (gets and gets:getName() or '-') .. ' '
         end)
         scene:getEventDispatcher():addEventListenerWithFixedPriority(listener:clone(), 1)
         local widget = ccui.Widget:create()
         widget:setName('x')
         event = cc.EventFocus:new(widget, nil)
         event:retain())");
  frame();
  widgets['a']->requestFocus();
  walk('a', ">>");
  EXPECT_EQ("-a ab x- ", run("scene:getEventDispatcher():dispatchEvent(event) event:release() return heard"));
}

TEST_F(WidgetFocusTest, ASceneThatATransitionOpensTakesItAndOneThatIsCoveredKeepsIt) {
  build("(ab)");
  run(R"(heard = ''
         local listener = cc.EventListenerFocus:create()
         listener:registerScriptHandler(function(loses, gets) heard = heard .. gets:getName() end)
         scene:getEventDispatcher():addEventListenerWithFixedPriority(listener, 1))");
  walk('a', "");
  RefPtr<Scene> next = Scene::create();
  Widget* widget = add(next, {0, 0, 20, 20});
  widget->setName("c");
  next->setOnEnterCallback([&] { widget->requestFocus(); });
  director->pushScene(TransitionFade::create(0.1f, next));
  frame();
  EXPECT_EQ("ac", run("return heard"));
  frames(10);

  director->popScene();
  frame();
  widgets['a']->requestFocus();
  director->pushScene(Scene::create());
  frame();
  press(kit::Key::Right);
  EXPECT_TRUE(widgets['a']->isFocused());
  director->popScene();
  frame();
  press(kit::Key::Right);
  EXPECT_TRUE(widgets['b']->isFocused());
}

TEST_F(WidgetFocusTest, AScreenMayRemoveItselfWhenTheFocusMovesAndNavigationEndsWithIt) {
  build("[(a)(b)]");
  walk('a', "");
  widgets['b']->focusChangedCallback = [&](Widget* losing, Widget* gaining) {
    Widget::onFocusChangedDefault(losing, gaining);
    scene->removeAllChildren();
  };
  press(kit::Key::Down);
  EXPECT_EQ(nullptr, Widget::getCurrentFocusedWidget());

  build("(ab)");
  widgets['a']->requestFocus();
  press(kit::Key::Right);
  EXPECT_TRUE(widgets['a']->isFocused());
}

}  // namespace
