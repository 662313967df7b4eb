#include "engine/scene/core/Component.h"

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"
#include "tests/support/SilentScripts.h"

using namespace engine;

namespace {

class Counter : public Component {
 public:
  static Counter* create(const std::string& name) {
    auto* component = new Counter;
    component->setName(name);
    component->autorelease();
    return component;
  }
  void onEnter() override { ++entered; }
  void onExit() override { ++exited; }
  void update(float) override {
    ++updates;
    if (removesItself) owner->removeComponent(this);
  }
  int entered = 0, exited = 0, updates = 0;
  bool removesItself = false;
};

struct OtherScripts : support::SilentScripts {
  explicit OtherScripts(std::string& heard) : heard(heard) {}
  ScriptType getScriptType() const override { return JAVASCRIPT; }
  int sendEvent(const ScriptEvent& event) override {
    const auto& data = *static_cast<ScriptObjectEventData*>(event.data);
    if (event.type == COMPONENT_EVENT)
      heard += static_cast<Component*>(data.nativeObject)->getName() + std::to_string(*static_cast<int*>(data.value));
    return 0;
  }
  void setCalledFromScript(bool called) override { calls = called; }
  bool isCalledFromScript() const override { return calls; }
  std::string& heard;
  bool calls = false;
};

}  // namespace

class ComponentTest : public EngineTest {};

TEST_F(ComponentTest, IsUpdatedWithItsNodeUntilItIsTakenAway) {
  Node* node = Node::create();
  scene->addChild(node);
  RefPtr<Counter> a = Counter::create("a"), b = Counter::create("b"), sameName = Counter::create("a");
  EXPECT_TRUE(node->addComponent(a));
  EXPECT_TRUE(node->addComponent(b));
  EXPECT_FALSE(node->addComponent(sameName));
  EXPECT_EQ(a, node->getComponent("a"));
  frame();
  EXPECT_EQ(0, a->updates);

  node->scheduleUpdate();
  b->removesItself = true;
  frames(2);
  EXPECT_EQ(2, a->updates);
  EXPECT_EQ(1, b->updates);
  EXPECT_EQ(nullptr, b->getOwner());

  node->removeAllComponents();
  EXPECT_EQ(1, a->exited);
  EXPECT_EQ(nullptr, node->getComponent("a"));

  a->setOwner(node);  // by hand: nobody takes it away before the node ends
  node->removeFromParent();
  frame();
  EXPECT_EQ(nullptr, a->getOwner());
}

TEST_F(ComponentTest, ScriptsOfAnotherKindHearOfIt) {
  std::string heard;
  auto* scripts = new OtherScripts(heard);
  ScriptEngineManager::getInstance()->setScriptEngine(scripts);
  const RefPtr<Component> component = Component::create();
  component->setName("a");
  scene->addComponent(component);
  scene->scheduleUpdate();
  frame();
  scripts->calls = true;  // it takes the component away itself
  scene->removeComponent("a");
  EXPECT_FALSE(scripts->calls);
  scene->addComponent(component);
  scene->removeComponent(component);
  EXPECT_EQ("a0a2a0a1", heard);
  ScriptEngineManager::getInstance()->setScriptEngine(nullptr);
}
