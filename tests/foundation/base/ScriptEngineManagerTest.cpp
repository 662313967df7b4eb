#include "engine/foundation/base/ScriptEngineManager.h"

#include <gtest/gtest.h>

#include <vector>

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/SchedulerScriptHandlerEntry.h"
#include "tests/support/SilentScripts.h"

using namespace engine;

namespace {

struct Seen {
  std::vector<Ref*> objects;
  std::vector<int> handlers, actions;
  int ended = 0;
};

struct Thing : Ref {
  Thing() = default;
};

struct Recorder : support::SilentScripts {
  explicit Recorder(Seen& seen) : seen(seen) {}
  ~Recorder() override {
    ++seen.ended;
    if (holds) holds->release();
  }
  ScriptType getScriptType() const override { return type; }
  void removeScriptObject(Ref* object) override { seen.objects.push_back(object); }
  void removeScriptHandler(int handler) override { seen.handlers.push_back(handler); }
  int sendEvent(const ScriptEvent& event) override {
    EXPECT_EQ(event.type, NODE_EVENT);
    seen.actions.push_back(*static_cast<int*>(static_cast<ScriptObjectEventData*>(event.data)->value));
    return 1;
  }
  void setCalledFromScript(bool called) override { calledFromScript = called; }
  bool isCalledFromScript() const override { return calledFromScript; }

  Seen& seen;
  ScriptType type = LUA;
  bool calledFromScript = false;
  Ref* holds = nullptr;
};

struct ScriptEngineManagerTest : testing::Test {
  void SetUp() override { ScriptEngineManager::getInstance()->setScriptEngine(scripts); }
  void TearDown() override { ScriptEngineManager::destroyInstance(); }
  Seen seen;
  Recorder* scripts = new Recorder(seen);
};

}  // namespace

TEST_F(ScriptEngineManagerTest, HearsOfEndedObjectsThatScriptsKnow) {
  auto *known = new Thing, *unknown = new Thing;
  known->luaId = 1;
  known->release();
  unknown->release();
  EXPECT_EQ(seen.objects, std::vector<Ref*>{known});
  scripts->type = ScriptEngineProtocol::JAVASCRIPT;
  (new Thing)->release();
  EXPECT_EQ(seen.objects.size(), 2u);
}

TEST_F(ScriptEngineManagerTest, NobodyIsCalledOnceTheEngineEnds) {
  auto *held = new Thing, *late = new Thing;
  held->luaId = late->luaId = 1;
  scripts->holds = held;
  auto* entry = new ScriptHandlerEntry(5);
  ScriptEngineManager::getInstance()->setScriptEngine(scripts);
  EXPECT_EQ(seen.ended, 0);
  ScriptEngineManager::destroyInstance();
  EXPECT_EQ(seen.ended, 1);
  late->release();
  entry->release();
  EXPECT_EQ(ScriptEngineManager::sendNodeEvent(nullptr, NODE_ENTER), 0);
  EXPECT_TRUE(seen.objects.empty() && seen.handlers.empty());
}

TEST_F(ScriptEngineManagerTest, NodeEventsThatAScriptCausedAreNotSentBack) {
  Thing node;
  scripts->calledFromScript = true;
  EXPECT_FALSE(ScriptEngineManager::sendNodeEventIfNotFromScript(&node, NODE_ENTER));
  EXPECT_FALSE(ScriptEngineManager::sendNodeEventUnlessCalledFromScript(&node, NODE_EXIT));
  EXPECT_FALSE(scripts->calledFromScript);
  EXPECT_TRUE(ScriptEngineManager::sendNodeEventUnlessCalledFromScript(&node, NODE_CLEANUP));
  EXPECT_EQ(seen.actions, std::vector<int>{NODE_CLEANUP});
}

TEST_F(ScriptEngineManagerTest, SchedulerEntriesReleaseTheirHandler) {
  auto* first = SchedulerScriptHandlerEntry::create(7, 0.5f, true);
  auto* second = SchedulerScriptHandlerEntry::create(0, 0, false);
  EXPECT_TRUE(first->paused);
  EXPECT_NE(first->getTimer(), nullptr);
  EXPECT_EQ(second->getEntryId(), first->getEntryId() + 1);
  PoolManager::getInstance()->getCurrentPool()->clear();
  EXPECT_EQ(seen.handlers, std::vector<int>{7});
}
