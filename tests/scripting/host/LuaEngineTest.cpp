/*
 * Sends engine events to a LuaEngine and checks which Lua functions are called, with what
 * arguments and what answer. Nearly everything goes through the global function hear: the fixture
 * registers it for a node or keeps it under a number, an event is sent from C++, and heard() then
 * reads back the calls as one text. The rest covers failed assertions, the script's parser for
 * configurations, and how long handlers live beside their object.
 */
#include "engine/scripting/host/LuaEngine.h"

#include <gtest/gtest.h>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"
#include "tests/support/Scripts.h"

namespace {

using namespace engine;

constexpr script::Row assertion[] = {
    script::own<[] { return LuaEngine::getInstance()->handleAssert("why"); }>("assertion", "", 0),
};

class LuaEngineTest : public testing::Test {
 protected:
  LuaEngineTest() {
    // The answer is the number of calls noted so far, so the result of an event also tells which
    // call it came from.
    scripts.run("heard = {} function hear(...) heard[#heard + 1] = {...} return #heard end");
    script::Conv<Node*>::push(scripts.state(), node);
    lua_setglobal(scripts.state(), "node");
  }
  // The arguments of each call, and the calls with "; " between.
  std::string heard() {
    // Reading also starts a new list: each check sees just the calls since the last one, and the
    // numbers that hear answers begin at 1 again.
    return scripts.run(
        "local calls = {} for i, call in ipairs(heard) do for j, value in ipairs(call) do"
        " if type(value) == 'table' then call[j] = '{' .. table.concat(value, ',') .. '}' end"
        " call[j] = value == node and 'node' or tostring(call[j]) end"
        " calls[i] = table.concat(call, ' ') end heard = {} return table.concat(calls, '; ')");
  }
  // Takes whatever the global hear is at this moment. A test that wants another function must
  // define it before it calls listen. The Handler keeps the function itself, so the stack can be
  // evened out at once.
  script::Handler hear() {
    lua_State* L = scripts.state();
    lua_getglobal(L, "hear");
    script::Handler handler(L, -1);
    lua_pop(L, 1);
    return handler;
  }
  void listen(HandlerType kind) { ScriptHandlerMgr::getInstance()->registerScriptHandler(node, hear(), kind); }
  // What value points to depends on the kind of event; a control event reads an int with its mask.
  int send(ScriptEventType type, void* value) {
    ScriptObjectEventData data{node, value};
    return scripts.engine->sendEvent({type, &data});
  }

  // Members are destroyed in reverse order, so the node is let go while the scripts still stand.
  Scripts scripts;
  RefPtr<Node> node = RefPtr<Node>::adopt(new Node);
};

TEST_F(LuaEngineTest, NodeEventsReachTheirHandlerByName) {
  listen(HandlerType::NODE);
  // Seven actions are sent, and the ones at both ends, -1 and 5, have no name and call nothing.
  for (int action = -1; action <= 5; ++action) ScriptEngineManager::sendNodeEvent(node, action);
  EXPECT_EQ("enter; exit; enterTransitionFinish; exitTransitionStart; cleanup", heard());
}

TEST_F(LuaEngineTest, AControlTellsEachHandlerWhoseEventIsInTheMask) {
  // The mask 1 + 64 + 128 = 193 has the bits 0, 6 and 7. The handler of bit 3 is not asked and bit
  // 7 has no handler, which leaves two calls, each with the whole mask.
  for (int bit : {0, 3, 6}) listen(HandlerType(int(HandlerType::CONTROL_EVENT_BASE) + bit));
  int mask = 1 | 1 << 6 | 1 << 7;
  EXPECT_EQ(2, send(CONTROL_EVENT, &mask)) << "the answer of the last one";
  EXPECT_EQ("node 193; node 193", heard());
}

TEST_F(LuaEngineTest, EventsWithAHandlerOfTheirOwnNeedNoObject) {
  // These events carry the number of their handler, so nothing is registered for an object.
  const int handler = hear().newId();
  ScriptScheduleEventData schedule{handler, 0.5f};
  EXPECT_EQ(1, scripts.engine->sendEvent({SCHEDULE_EVENT, &schedule}));
  ScriptCommonEventData common{handler, "done"};
  scripts.engine->sendEvent({COMMON_EVENT, &common});
  common.eventSource = node;
  // The node was pushed with its right class before, and the wrong name given here must not change
  // the type that scripts see, as the last check of tolua.type shows.
  common.eventSourceClassName = "cc.Sprite";  // which it is not
  scripts.engine->sendEvent({COMMON_EVENT, &common});
  scripts.engine->executeScheduleHandler(handler, 0.25f);
  // The number 0 stands for no handler, so "other" is silent like the names that are not in the
  // registry.
  const ObserverRegistry observers{{{"other", 0}, {"saved", handler}}};
  for (const char* name : {"", "other", "unknown", "saved"}) scripts.engine->executeObserverEvent(observers, name);
  EXPECT_EQ("0.5; done; done node; 0.25; saved", heard());
  EXPECT_EQ("cc.Node", scripts.run("return tolua.type(node)"));

  // The copy has a number of its own and outlives the original. The removed number answers 0 and
  // can no longer be copied. The copy answers 1 because heard() has emptied the list.
  const int copy = scripts.engine->copyScriptHandler(handler);
  scripts.engine->removeScriptHandler(handler);
  EXPECT_EQ(0, scripts.engine->sendEvent({SCHEDULE_EVENT, &schedule}));
  EXPECT_EQ(-1, scripts.engine->copyScriptHandler(handler));
  schedule.handler = copy;
  EXPECT_EQ(1, scripts.engine->sendEvent({SCHEDULE_EVENT, &schedule}));
}

TEST_F(LuaEngineTest, KeysWithoutANameCallNothing) {
  listen(HandlerType::KEYPAD);
  // 7 and 18 have names for scripts; 5 has none, so three events make two calls.
  for (int key : {7, 18, 5}) {
    ScriptKeypadEventData data{key, node};
    scripts.engine->sendEvent({KEYPAD_EVENT, &data});
  }
  EXPECT_EQ("backClicked; menuClicked", heard());
}

TEST_F(LuaEngineTest, AFailedAssertionInAScriptsCallIsAScriptError) {
  script::bindPlain(scripts.state(), "", assertion);
  // Run from the test, the script was not called by the engine, so handleAssert just answers
  // false. Inside a node's handler the same call raises an error, which pcall catches.
  EXPECT_EQ("false", scripts.run("return assertion()")) << "the engine called no script";
  scripts.run("function hear() _, text = pcall(assertion) end");
  listen(HandlerType::NODE);
  ScriptEngineManager::sendNodeEvent(node, NODE_ENTER);
  EXPECT_EQ("ASSERT FAILED ON LUA EXECUTE: why", scripts.run("return text"));
}

TEST_F(LuaEngineTest, AConfigurationGoesToTheScriptThatAsksForIt) {
  // Without __onParseConfig the answer is false; with it, the script's own answer counts. The
  // stack must be empty after either.
  EXPECT_FALSE(scripts.engine->parseConfig(2, "{}"));
  scripts.run("function __onParseConfig(kind, text) return kind == 2 and text == '{}' end");
  EXPECT_TRUE(scripts.engine->parseConfig(2, "{}"));
  EXPECT_FALSE(scripts.engine->parseConfig(3, "{}"));
  EXPECT_EQ(0, lua_gettop(scripts.state()));
}

// ---- Handlers by object ----

TEST_F(LuaEngineTest, ScriptsRegisterHandlersByKind) {
  scripts.run("manager = ScriptHandlerMgr:getInstance() manager:registerScriptHandler(node, hear, 0)");
  // The same node and kind 0 again: this handler replaces the first, so a single call is heard.
  scripts.run("manager:registerScriptHandler(node, function(name) hear('second', name) end, 0)");
  ScriptEngineManager::sendNodeEvent(node, NODE_ENTER);
  EXPECT_EQ("second enter", heard()) << "one handler for each kind";
  scripts.run("manager:unregisterScriptHandler(node, 0)");
  ScriptEngineManager::sendNodeEvent(node, NODE_ENTER);
  EXPECT_EQ("", heard());
  EXPECT_EQ(
      "test:1: error in function 'registerScriptHandler'.\n     argument #3 is 'number'; '[not function]' "
      "expected.\n",
      scripts.error("manager:registerScriptHandler(node, 5, 0)"));
}

TEST_F(LuaEngineTest, CustomKindsAreNeverSharedAndCopiesOutliveTheirOriginal) {
  auto manager = ScriptHandlerMgr::getInstance();
  auto copy = RefPtr<Node>::adopt(new Node);
  // Custom kinds differ even between two objects. After copyHandlers the copy therefore answers to
  // first, the kind made for node, and goes on doing so when node's handlers are removed.
  const HandlerType first = manager->newCustomHandlerType(node, hear());
  EXPECT_NE(first, manager->newCustomHandlerType(copy, hear()));
  manager->copyHandlers(node, copy);
  manager->removeObjectAllHandlers(node);
  manager->call(copy, first, std::string("copy"));
  EXPECT_EQ("copy", heard());
}

TEST_F(LuaEngineTest, HandlersLeaveWithTheirObjectAlsoWhenNoScriptEverSawIt) {
  // The weak key lets the entry vanish as soon as nothing else holds the function, which makes
  // alive a probe for its life. It replaces hear before the registration reads that global.
  scripts.run("alive = setmetatable({}, {__mode = 'k'}) hear = function() return alive end alive[hear] = true");
  auto unseen = RefPtr<Node>::adopt(new Node);
  ScriptHandlerMgr::getInstance()->registerScriptHandler(unseen, hear(), HandlerType::NODE);
  // From here on just the registration keeps the function. The object was never pushed to Lua, so
  // its end in C++ alone has to let the handler go.
  scripts.run("hear = nil collectgarbage() collectgarbage()");
  EXPECT_EQ("true", scripts.run("return next(alive) ~= nil"));
  unseen = nullptr;
  scripts.run("collectgarbage() collectgarbage()");
  EXPECT_EQ("false", scripts.run("return next(alive) ~= nil"));
}

}  // namespace
