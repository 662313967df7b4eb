#include "engine/content2d/menu/Menu.h"

#include <functional>

#include "engine/content2d/menu/MenuItemFont.h"
#include "engine/content2d/menu/MenuItemSprite.h"
#include "engine/director/Director.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class MenuTest : public EngineTest {
 protected:
  // 40 x 20 points around (x, y) of the window. It notes what happens to it.
  struct Item : MenuItem {
    void selected() override {
      MenuItem::selected();
      *diary += name + "+ ";
    }
    void unselected() override {
      MenuItem::unselected();
      *diary += name + "- ";
    }
    std::string* diary = nullptr;
  };
  Item* add(Menu* menu, const char* name, float x, float y) {
    RefPtr<Item> item = RefPtr<Item>::adopt(new Item);
    item->diary = &diary;
    item->initWithCallback([this, name](Ref*) { diary += std::string(name) + "! "; });
    item->setName(name);
    item->setContentSize({40, 20});
    item->setPosition(x - 240, y - 160);
    menu->addChild(item);
    return item;
  }
  std::string told() { return std::exchange(diary, ""); }

  std::string diary;
};

Node* sized(float width, float height) {
  Node* node = Node::create();
  node->setContentSize({width, height});
  return node;
}
MenuItem* itemOf(float width, float height) { return MenuItemSprite::create(sized(width, height), nullptr); }

std::string placesOf(Menu* menu) {
  std::string text;
  for (Node* item : menu->getChildren()) {
    char place[60];
    snprintf(place, sizeof place, "%g,%g ", item->getPositionX(), item->getPositionY());
    text += place;
  }
  return text;
}

}  // namespace

// ---- Touches ----

TEST_F(MenuTest, TheItemUnderTheFingerAtTheEndIsActivated) {
  RefPtr<Menu> menu = Menu::create();
  scene->addChild(menu);
  add(menu, "a", 100, 100);
  add(menu, "b", 200, 100);
  frame();
  struct {
    const char* name;
    std::function<void()> finger;
    const char* diary;
  } cases[] = {
      {"a tap in a corner", [&] { tap(119, 109); }, "a+ a- a! "},
      {"nothing there", [&] { tap(150, 100); }, ""},
      {"from a to b",
       [&] {
         touchBegan(100, 100);
         touchMoved(200, 100);
         touchEnded(200, 100);
       },
       "a+ a- b+ b- b! "},
      {"off and away",
       [&] {
         touchBegan(100, 100);
         touchMoved(150, 50);
         touchEnded(150, 50);
       },
       "a+ a- "},
      {"off and back",
       [&] {
         touchBegan(100, 100);
         touchMoved(150, 50);
         touchMoved(100, 100);
         touchEnded(100, 100);
       },
       "a+ a- a+ a- a! "},
      {"cancelled",
       [&] {
         touchBegan(100, 100);
         touchCancelled(100, 100);
       },
       "a+ a- "},
      {"a second finger does nothing",
       [&] {
         touchBegan(100, 100);
         touchBegan(200, 100, 1);
         touchEnded(200, 100, 1);
         touchEnded(100, 100);
       },
       "a+ a- a! "},
      {"the menu leaves",
       [&] {
         touchBegan(100, 100);
         scene->removeChild(menu, false);
       },
       "a+ a- "},
      {"and comes back",
       [&] {
         touchEnded(100, 100);
         scene->addChild(menu);
         frame();
         tap(100, 100);
       },
       "a+ a- a! "},
  };
  for (auto& [name, finger, expected] : cases) {
    finger();
    EXPECT_EQ(expected, told()) << name;
  }
}

TEST_F(MenuTest, WhatIsHiddenOrDisabledLetsTouchesThrough) {
  Node* group = Node::create();
  Menu* menu = Menu::create();
  scene->addChild(group);
  group->addChild(menu);
  add(menu, "below", 100, 100);
  Item* top = add(menu, "top", 100, 100);
  frame();
  struct {
    const char* name;
    std::function<void(bool)> set;
    const char* diary;
  } cases[] = {
      {"nothing", [](bool) {}, "top+ top- top! "},
      {"a hidden item", [&](bool on) { top->setVisible(on); }, "below+ below- below! "},
      {"a disabled item", [&](bool on) { top->setEnabled(on); }, "below+ below- below! "},
      {"a disabled menu", [&](bool on) { menu->setEnabled(on); }, ""},
      {"a hidden group", [&](bool on) { group->setVisible(on); }, ""},
      {"a group that has shrunk to nothing", [&](bool on) { group->setScale(on); }, ""},
  };
  for (auto& [name, set, expected] : cases) {
    set(false);
    tap(100, 100);
    set(true);
    EXPECT_EQ(expected, told()) << name;
  }
}

TEST_F(MenuTest, AFingerActivatesNothingThatWentAwayUnderIt) {
  Node* group = Node::create();
  Menu* menu = Menu::create();
  scene->addChild(group);
  group->addChild(menu);
  Item* item = add(menu, "a", 100, 100);
  frame();
  const std::function<void(bool)> changes[] = {
      [&](bool on) { item->setVisible(on); },
      [&](bool on) { item->setEnabled(on); },
      [&](bool on) { menu->setEnabled(on); },
      [&](bool on) { group->setVisible(on); },
  };
  for (const auto& set : changes) {
    touchBegan(100, 100);
    set(false);
    touchEnded(100, 100);
    set(true);
    EXPECT_EQ("a+ a- ", told());
  }
}

TEST_F(MenuTest, ATouchThatItDoesNotHearToItsEndDoesNotCostTheNextOne) {
  Menu* menu = Menu::create();
  scene->addChild(menu);
  add(menu, "a", 100, 100);
  frame();
  EventDispatcher* dispatcher = director->getEventDispatcher();
  bool keepsTheEnd = false;
  auto* other = EventListenerTouchOneByOne::create();
  other->onTouchBegan = [](Touch*, Event*) { return true; };
  other->onTouchEnded = [&](Touch*, Event* event) {
    if (keepsTheEnd) event->stopPropagation();
  };
  dispatcher->addEventListenerWithFixedPriority(other, -1);
  const std::function<void(bool)> losses[] = {
      [&](bool on) { on ? menu->resume() : menu->pause(); },
      [&](bool on) { dispatcher->setEnabled(on); },
      [&](bool on) {
        on ? dispatcher->resumeEventListenersForTarget(menu) : dispatcher->pauseEventListenersForTarget(menu);
      },
      [&](bool on) { keepsTheEnd = !on; },
  };
  for (const auto& set : losses) {
    touchBegan(100, 100);
    set(false);
    touchEnded(100, 100);
    set(true);
    touchBegan(100, 100);
    touchEnded(100, 100);
    EXPECT_EQ("a+ a- a+ a- a! ", told());
  }

  touchBegan(100, 100, 0);
  menu->pause();
  menu->resume();
  touchBegan(100, 100, 1);
  touchEnded(100, 100, 0);
  EXPECT_EQ("a+ a- a+ ", told()) << "the finger that was let go activates nothing";
  touchEnded(100, 100, 1);
  EXPECT_EQ("a- a! ", told());
}

TEST_F(MenuTest, CallbacksMayTakeEverythingApart) {
  std::function<void(Menu*, Item*)> cases[] = {
      [](Menu*, Item* item) { item->removeFromParent(); },
      [](Menu* menu, Item*) { menu->removeAllChildren(); },
      [](Menu* menu, Item*) { menu->removeFromParent(); },
      [](Menu*, Item* item) { item->setCallback(nullptr); },
      [this](Menu*, Item*) { director->replaceScene(Scene::create()); },
  };
  for (auto& act : cases)
    for (bool early : {false, true}) {  // while the finger is still down, or in the callback
      RefPtr<Menu> menu = Menu::create();
      director->getRunningScene()->addChild(menu);
      Item* item = add(menu, "a", 100, 100);
      frame();
      if (!early)
        item->setCallback([&, menu = menu.get(), item](Ref*) {
          diary += "! ";
          act(menu, item);
        });
      touchBegan(100, 100);
      if (early) {
        act(menu, item);
        frame();
      }
      touchMoved(101, 100);
      touchEnded(101, 100);
      frame();
      EXPECT_EQ(early ? "a+ " : "a+ a- ! ", told().substr(0, early ? 3 : 8));
      director->getRunningScene()->removeChild(menu);
    }
}

// ---- Layout: positions count from the middle of the window ----

TEST_F(MenuTest, ItemsStandInOneColumnOrRow) {
  Menu* menu = Menu::create(itemOf(10, 40), itemOf(30, 60), itemOf(10, 40));
  menu->alignItemsVertically();
  EXPECT_EQ("0,55 0,0 0,-55 ", placesOf(menu));
  menu->getChildren()[1]->setScale(2);
  menu->alignItemsHorizontallyWithPadding(10);
  EXPECT_EQ("-45,0 0,0 45,0 ", placesOf(menu));
}

TEST_F(MenuTest, ItemsStandInRowsOrColumnsOfGivenLengths) {
  auto aligned = [](int items, std::vector<int> counts, bool rows) {
    Menu* menu = Menu::create();
    for (int i = 0; i < items; ++i) menu->addChild(itemOf(40, 20.5f));
    ValueVector values;
    for (int count : counts) values.emplace_back(count);
    rows ? menu->alignItemsInColumnsWithArray(values) : menu->alignItemsInRowsWithArray(values);
    return placesOf(menu);
  };
  EXPECT_EQ("-80,-0.25 80,-0.25 ", aligned(2, {2}, true));
  const char *threeRows = "-80,24.75 80,24.75 0,-0.25 -80,-25.25 80,-25.25 ",
             *oneAndRest = "0,11.75 -120,-13.25 0,-13.25 120,-13.25 ";
  EXPECT_EQ(threeRows, aligned(5, {2, 1, 2}, true));
  EXPECT_EQ(oneAndRest, aligned(4, {1, 3}, true));
  EXPECT_EQ(oneAndRest, aligned(4, {1}, true)) << "too few counts";
  EXPECT_EQ(oneAndRest, aligned(4, {1, 0, 5}, true)) << "a count that is none";
  EXPECT_EQ("-120,11.75 0,11.75 120,11.75 -120,-13.25 ", aligned(4, {3, 3}, true)) << "the last row is not full";
  EXPECT_EQ("-25,-115 -25,-145.5 20,-140 ", aligned(3, {2, 1}, false));
  EXPECT_EQ("-25,-115 -25,-145.5 20,-140 ", aligned(3, {2}, false));
  EXPECT_EQ("", aligned(0, {2}, true));
}
