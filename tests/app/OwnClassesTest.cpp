// What games in C++ do with the engine's classes.
#include <gtest/gtest.h>

#include <utility>

#include "engine/foundation/base/make.h"
#include "engine/label/TextFieldTTF.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerMultiplex.h"
#include "engine/ui/images/Button.h"
#include "engine/ui/images/CheckBox.h"
#include "engine/ui/images/ImageView.h"
#include "engine/ui/layout/Box.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/text/Text.h"
#include "tests/support/EngineTest.h"

using namespace engine;
using namespace engine::ui;

using OwnClassesTest = EngineTest;

// ---- Initialisation ----

namespace {

template <class Base>
class Own : public Base {
 public:
  explicit Own(bool (*begin)(Base&)) : begin(begin) {}
  bool init() override { return !std::exchange(begun, true) && begin(*this); }

 private:
  bool (*begin)(Base&);
  bool begun = false;
};

template <class Base>
bool isReady(bool (*begin)(Base&)) {
  return RefPtr<Own<Base>>::adopt(new Own<Base>(begin))->init();
}

}  // namespace

TEST_F(OwnClassesTest, AnInitMayBeginWithAnotherOneOfItsBase) {
  constexpr auto file = Widget::TextureResType::LOCAL;
  const std::pair<const char*, bool> cases[] = {
      {"Scene", isReady<Scene>([](auto& own) { return own.initWithPhysics(); })},
      {"LayerMultiplex", isReady<LayerMultiplex>([](auto& own) { return own.initWithArray({Layer::create()}); })},
      {"TextFieldTTF", isReady<TextFieldTTF>([](auto& own) { return own.initWithPlaceHolder("Name?", "Sans", 20); })},
      {"Button", isReady<Button>([](auto& own) { return own.initWithImages("", "", "", file); })},
      {"CheckBox", isReady<CheckBox>([](auto& own) { return own.initWithImages("", "", "", "", "", file); })},
      {"ImageView", isReady<ImageView>([](auto& own) { return own.initWithImage("", file); })},
      {"Text", isReady<Text>([](auto& own) { return own.init("Hello", "Sans", 20); })},
      {"HBox", isReady<HBox>([](auto& own) { return own.initWithSize(Size(100, 50)); })},
  };
  for (const auto& [base, ready] : cases) EXPECT_TRUE(ready) << base;
}

// ---- Cloning ----

namespace {

template <class Base>
class Panel : public Base {
 public:
  bool init() override { return initWithContent(Layout::create()); }
  bool initWithContent(Layout* made) {
    if (!Base::init()) return false;
    content = made;
    this->addChild(content);
    return true;
  }
  Layout* content = nullptr;

 protected:
  Widget* createCloneInstance() override { return make<Panel>(); }
};

}  // namespace

TEST_F(OwnClassesTest, ACloneHasWhatItsInitMakesOnceAndWhatTheGameHasAdded) {
  auto test = [](auto* model, Widget* added, int order) {
    model->content->addChild(Button::create());
    model->addChild(added, -1);
    model->content->setLocalZOrder(order);
    model->sortAllChildren();
    auto* copy = dynamic_cast<decltype(model)>(model->clone());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->getChildrenCount(), 2);
    EXPECT_EQ(copy->content->getChildrenCount(), 1);
  };
  test(make<Panel<Layout>>(), Layout::create(), 0);
  test(make<Panel<ListView>>(), Layout::create(), 0);
  using Plain = Panel<Layout>;
  test(make<Plain>(), Button::create(), 1);  // brought to the front
  test(make<Plain>(), Layout::create(), 1);
  test(make<Plain, &Plain::initWithContent>(Layout::create()), Layout::create(), 1);
}
