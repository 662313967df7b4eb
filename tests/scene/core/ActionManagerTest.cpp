#include "engine/scene/core/ActionManager.h"

#include "engine/scene/core/ActionInstant.h"
#include "engine/scene/core/ActionInterval.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::string diary;

// Writes down its times and may do something at each.
class Tick : public ActionInterval {
 public:
  static Tick* create(const std::string& name, float duration, std::function<void()> work = nullptr) {
    auto* action = new Tick;
    action->initWithDuration(duration);
    action->autorelease();
    action->name = name;
    action->work = std::move(work);
    return action;
  }
  void update(float time) override {
    char text[32];
    std::snprintf(text, sizeof text, "%g ", time);
    diary += name + text;
    if (work) work();
  }
  void stop() override {
    diary += name + "stop ";
    ActionInterval::stop();
  }

 private:
  std::string name;
  std::function<void()> work;
};

class ActionManagerTest : public EngineTest {
 protected:
  ActionManagerTest() : node(Node::create()), manager(node->getActionManager()) {
    diary.clear();
    scene->addChild(node);
  }
  std::string stepped(float seconds = 0.5f) {
    diary.clear();
    manager->update(seconds);
    return diary;
  }
  Node* node;
  ActionManager* manager;
};

}  // namespace

TEST_F(ActionManagerTest, ATimedActionGetsItsTimeFrom0To1) {
  struct {
    float duration;
    const char* expected;
  } cases[] = {{2, "0 0.25 0.75 1 stop "}, {0, "0 1 stop "}, {-1, "0 stop "}};
  for (auto& [duration, expected] : cases) {
    diary.clear();
    node->runAction(Tick::create("", duration));
    for (float delta : {0.5f, 0.5f, 1.0f, 0.5f, 1.0f}) manager->update(delta);
    EXPECT_EQ(expected, diary) << duration;
    EXPECT_EQ(0, node->getNumberOfRunningActions());
  }
}

TEST_F(ActionManagerTest, StepsNodesAndActionsInTheirOrder) {
  Node* other = Node::create();
  scene->addChild(other);
  other->runAction(Tick::create("a", 9));
  node->runAction(Tick::create("b", 9));
  other->runAction(Tick::create("c", 9));
  EXPECT_EQ("a0 c0 b0 ", stepped());
}

TEST_F(ActionManagerTest, ActionsMayRemoveAndAddActionsWhileTheyStep) {
  Node* other = Node::create();
  scene->addChild(other);
  struct {
    const char* name;
    std::function<void()> work;
    const char* expected;
    int left;
  } cases[] = {
      {"removes itself", [&] { node->stopActionByTag(2); }, "a0 b0 c0 o0 ", 2},
      {"removes the one before", [&] { node->stopActionByTag(1); }, "a0 b0 c0 o0 ", 2},
      {"removes the one behind", [&] { node->stopActionByTag(3); }, "a0 b0 o0 ", 2},
      {"removes all of its node", [&] { node->stopAllActions(); }, "a0 b0 o0 ", 0},
      {"removes its node", [&] { node->removeFromParent(); }, "a0 b0 o0 ", 0},
      {"removes those of another node", [&] { other->stopAllActions(); }, "a0 b0 c0 ", 3},
      {"removes everything", [&] { manager->removeAllActions(); }, "a0 b0 ", 0},
      {"adds one", [&] { node->runAction(Tick::create("n", 9)); }, "a0 b0 c0 n0 o0 ", 4},
      {"adds one to a new node",
       [&] {
         Node* fresh = Node::create();
         scene->addChild(fresh);
         fresh->runAction(Tick::create("n", 9));
       },
       "a0 b0 c0 o0 n0 ", 3},
      {"replaces all, to begin with the next frame",
       [&] {
         node->stopAllActions();
         node->runAction(Tick::create("n", 9));
       },
       "a0 b0 o0 ", 1},
  };
  RefPtr<Node> kept(node);
  for (auto& [name, work, expected, left] : cases) {
    manager->removeAllActions();
    if (!node->getParent()) scene->addChild(node);
    node->runAction(Tick::create("a", 9))->setTag(1);
    node->runAction(Tick::create("b", 9, work))->setTag(2);
    node->runAction(Tick::create("c", 9))->setTag(3);
    other->runAction(Tick::create("o", 9));
    EXPECT_EQ(expected, stepped()) << name;
    EXPECT_EQ(left, node->getNumberOfRunningActions()) << name;
  }
}

TEST_F(ActionManagerTest, AnActionRunOnASecondNodeLeavesTheFirst) {
  Node* other = Node::create();
  scene->addChild(other);
  Action* action = node->runAction(Tick::create("a", 0.5f));
  other->runAction(action);
  EXPECT_EQ(0, node->getNumberOfRunningActions());
  EXPECT_EQ(other, action->getTarget());
  EXPECT_EQ("a0 ", stepped());
  EXPECT_EQ("a1 astop ", stepped());
  EXPECT_EQ("", stepped());
}

TEST_F(ActionManagerTest, RestsWhileItsNodeIsNotInARunningScene) {
  RefPtr<Node> outside = Node::create();
  outside->runAction(Tick::create("a", 9));
  manager->addAction(Tick::create("b", 9), outside, false);  // the node rests already
  EXPECT_EQ("", stepped());
  scene->addChild(outside);
  EXPECT_EQ("a0 b0 ", stepped());
  scene->removeChild(outside, false);
  EXPECT_EQ("", stepped());
  scene->addChild(outside);
  EXPECT_NE("", stepped());
  scene->removeChild(outside, true);
  EXPECT_EQ(0, outside->getNumberOfRunningActions());
}

TEST_F(ActionManagerTest, PausesAllAndResumesThoseThatItPaused) {
  Node* other = Node::create();
  scene->addChild(other);
  node->runAction(Tick::create("a", 9));
  other->runAction(Tick::create("b", 9));
  manager->pauseTarget(other);
  Vector<Node*> paused = manager->pauseAllRunningActions();
  EXPECT_EQ("", stepped());
  manager->resumeTargets(paused);
  EXPECT_EQ("a0 ", stepped());
}

TEST_F(ActionManagerTest, FindsAndRemovesByTag) {
  for (int tag : {1, 2, 1, 2, 1}) node->runAction(Tick::create(std::to_string(tag) + ":", 9))->setTag(tag);
  node->stopActionByTag(1);
  EXPECT_EQ("2:0 1:0 2:0 1:0 ", stepped());
  node->stopAllActionsByTag(1);
  EXPECT_EQ(nullptr, node->getActionByTag(1));
  EXPECT_EQ(2, node->getActionByTag(2)->getTag());
  EXPECT_EQ(2, node->getNumberOfRunningActions());
}

TEST_F(ActionManagerTest, AnActionKeptByAScriptForgetsANodeThatHasEnded) {
  auto* gone = new Node;
  RefPtr<Action> action = gone->runAction(Tick::create("a", 9));
  gone->stopAllActions();
  gone->release();
  EXPECT_EQ(nullptr, action->getTarget());
  EXPECT_EQ(nullptr, action->getOriginalTarget());
  manager->removeAction(action);
  EXPECT_EQ(nullptr, node->runAction(nullptr));
}
