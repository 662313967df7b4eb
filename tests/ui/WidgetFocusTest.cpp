#include <map>

#include "engine/ui/scroll/ListView.h"
#include "tests/ui/ScreenTest.h"

using namespace engine;
using namespace engine::ui;

namespace {

class WidgetFocusTest : public ScreenTest {
 protected:
  // A letter is a widget, a capital one that takes no focus, a point a plain node; (…) is a row, […] a stack and {…} a
  // list. A star after the opening bracket makes it loop.
  void build(const std::string& screen) {
    scene->removeAllChildren();
    widgets.clear();
    std::vector<Node*> open = {scene};
    for (char sign : screen) {
      if (sign == '(' || sign == '[' || sign == '{') {
        const Rect rect(0, 0, 60, 60);
        Layout* layout = sign == '{' ? add<ListView>(open.back(), rect) : add<Layout>(open.back(), rect);
        layout->setLayoutType(sign == '(' ? Layout::Type::HORIZONTAL : Layout::Type::VERTICAL);
        open.push_back(layout);
      } else if (sign == ')' || sign == ']' || sign == '}') {
        open.pop_back();
      } else if (sign == '*') {
        static_cast<Layout*>(open.back())->setLoopFocus(true);
      } else if (sign == '.') {
        open.back()->addChild(Node::create());
      } else {
        widgets[sign] = add(open.back(), {0, 0, 20, 20});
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
