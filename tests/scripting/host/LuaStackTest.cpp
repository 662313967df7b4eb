/*
 * Drives a LuaStack from C++ and checks the whole way of a script: how chunks are found,
 * deciphered and loaded, how their errors are logged, and how values and calls cross between the
 * two languages. The fixture offers helpers that load a chunk or keep a Lua function under a
 * number, and the tests read the outcome from globals, results or the log. Many end with the
 * height of the Lua stack, because a call must leave it as it was apart from its own arguments.
 */
#include "engine/foundation/text/xxtea.h"
#include "engine/scripting/host/LuaStack.h"

#include <gtest/gtest.h>

#include "engine/legacy/ValueBox.h"
#include "engine/legacy/__Array.h"
#include "engine/legacy/__String.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/host/LuaBridge.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/errors.h"
#include "tests/support/Scripts.h"

namespace {

using engine::FileUtils;

class LuaStackTest : public testing::Test {
 protected:
  // The modules and archives named below lie in this folder. The destructor ends the FileUtils
  // instance, so the added path does not reach the next test.
  LuaStackTest() { FileUtils::getInstance()->addSearchPath(TEST_DATA "/scripting/modules"); }
  ~LuaStackTest() override { FileUtils::destroyInstance(); }

  // Builds the form that the stack recognises: the sign in front as plain text, then the cipher
  // text. Key and sign must be the ones given to setCipherKeyAndSign.
  std::string encipher(const std::string& text) const {
    const auto cipher = engine::xxtea_encrypt({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}, "key");
    return "sign" + std::string(cipher.begin(), cipher.end());
  }
  std::string load(const std::string& chunk) {  // and run it
    lua_State* L = scripts.state();
    const int failed =
        stack->loadChunk(L, {reinterpret_cast<const std::uint8_t*>(chunk.data()), chunk.size()}, "chunk.lua");
    // A failed load leaves its message where the result would be, so load answers with either one.
    // The call is not protected: a chunk given to load may fail to compile but must not raise an
    // error when it runs.
    if (!failed) lua_call(L, 0, 1);
    const char* text = lua_tostring(L, -1);
    // The text is copied before the pop, since Lua may free a string that is no longer on its
    // stack. A chunk without a result reads as "nil".
    const std::string answer = text ? text : "nil";
    lua_pop(L, 1);
    return answer;
  }
  // The global is just the way to get the function into C++. The next call overwrites it, and the
  // earlier function lives on through its number.
  int handler(const std::string& function) {
    scripts.run("kept = " + function);
    lua_getglobal(scripts.state(), "kept");
    const int id = engine::script::keepFunction(scripts.state(), -1);
    lua_pop(scripts.state(), 1);
    return id;
  }

  Scripts scripts;
  engine::LuaStack* stack = scripts.engine->getStack();
};

TEST_F(LuaStackTest, RunningCodeAnswersItsFirstResultAsAWholeNumber) {
  // Fractions are cut toward zero, a string of digits counts as its number, true as 1 and a table
  // as 0. 1e300 is held at the largest int instead of overflowing. Just the first result matters,
  // and code that does not compile answers 0.
  const struct {
    const char* code;
    int answer;
  } cases[] = {
      {"return 2.9", 2}, {"return -2.9", -2},          {"return '7'", 7},  {"return true, 5", 1}, {"return {}", 0},
      {"", 0},           {"return 1e300", 2147483647}, {"syntax error", 0}};
  for (const auto& [code, answer] : cases) EXPECT_EQ(answer, stack->executeString(code)) << code;
  EXPECT_EQ(0, lua_gettop(scripts.state()));
}

TEST_F(LuaStackTest, ALoggedErrorHasWholePathsThoughTheyBeginAlike) {
  // The folder alone has 59 characters, so with a file name it is longer than what Lua shows of a
  // chunk's name in its messages. The log has to restore the cut part for both files, while the
  // script's handler gets the shortened text.
  const std::string folder = "src/app/scenes/battle/enemies/behaviours/flying/and/diving/";
  scripts.run("folder = '" + folder + "' function __G__TRACKBACK__(text) seen = text end");
  scripts.run("dive = loadstring('\\nerror(\"too low\")', '@' .. folder .. 'bat.lua')");
  stack->executeString("loadstring('dive()', '@' .. folder .. 'swarm.lua')()");
  const std::string log = scripts.takeLog();
  EXPECT_TRUE(log.starts_with(folder + "bat.lua:2: too low\nstack traceback:")) << log;
  EXPECT_NE(log.npos, log.find(folder + "swarm.lua:1: in main chunk")) << log;
  EXPECT_EQ("nil", scripts.run("return (seen:find('src/app'))")) << "scripts get the message as it was";
}

TEST_F(LuaStackTest, ErrorsAreLoggedWithTheirPlaceAndHandedToTheGame) {
  scripts.run("function __G__TRACKBACK__(text) seen = text end");
  // Drops what was logged so far, so the next takeLog holds nothing but the error.
  scripts.takeLog();
  EXPECT_FALSE(stack->run("local a = 1\nerror 'broken'"));
  const std::string log = scripts.takeLog();
  EXPECT_NE(log.npos, log.find(":2: broken")) << log;
  EXPECT_NE(log.npos, log.find("stack traceback")) << log;
  EXPECT_NE(log.npos, scripts.run("return seen").find(":2: broken"));
  // An error value that is no string has no message, so the log names its kind.
  EXPECT_FALSE(stack->run("error({code = 3})"));
  EXPECT_NE(std::string::npos, scripts.takeLog().find("a table\nstack traceback")) << "an error may be any value";
  // An error inside the game's own handler is logged under the handler's name and goes no further.
  scripts.run("function __G__TRACKBACK__() missing() end");
  EXPECT_FALSE(stack->run("error 'broken'"));
  EXPECT_NE(std::string::npos, scripts.takeLog().find("__G__TRACKBACK__: test:1: attempt to call global 'missing'"));
  EXPECT_FALSE(stack->run("x ="));
  EXPECT_NE("", scripts.takeLog()) << "a text that is no Lua";
}

TEST_F(LuaStackTest, AnErrorThatComesAgainAndAgainIsALineNowAndThen) {
  scripts.run("heard = 0 function __G__TRACKBACK__() heard = heard + 1 end");
  scripts.run("function step() scene.x = 1 end function leap() step() end");
  // Of nine equal errors the first is logged with its traceback, and the 2nd, 4th and 8th as one
  // line with the count; the others stay silent. The game's handler still hears all nine.
  for (int i = 0; i < 9; ++i) stack->executeGlobalFunction("step");
  const std::string text = "test:1: attempt to index global 'scene' (a nil value)", log = scripts.takeLog();
  EXPECT_TRUE(log.starts_with(text + "\nstack traceback:")) << log;
  EXPECT_TRUE(
      log.ends_with("\n" + text + " (2 times by now)\n" + text + " (4 times by now)\n" + text + " (8 times by now)"))
      << log;
  EXPECT_EQ("9", scripts.run("return heard"));
  // The message is the same, but step is now called by leap, so the error counts as a new one and
  // gets a traceback again.
  stack->executeGlobalFunction("leap");
  EXPECT_NE(log.npos, scripts.takeLog().find("in function 'step'")) << "other calls led to it";
}

TEST_F(LuaStackTest, AScriptThatUsesUpTheMemoryIsToldAndLeavesNothingBehind) {
  // Stands between Lua and its allocator and counts down the bytes that may still be taken. The
  // original function and its pointer are kept here, to do the real work and to be put back at the
  // end.
  struct Heap {
    std::size_t room = 10'000'000;
    void* own = nullptr;
    lua_Alloc allocate = nullptr;
  } heap;
  heap.allocate = lua_getallocf(scripts.state(), &heap.own);
  // A lua_Alloc is a plain function pointer, so the lambda captures nothing and finds its Heap
  // through the first parameter.
  const lua_Alloc limited = [](void* self, void* block, std::size_t before, std::size_t size) -> void* {
    auto& [room, own, allocate] = *static_cast<Heap*>(self);
    // Adding on the right avoids size - before, which would wrap around for a block that shrinks.
    // Null tells Lua that there is no memory.
    if (size > before + room) return nullptr;
    // The unsigned difference may wrap, and the subtraction wraps back: from 100 bytes to 40 the
    // room grows by 60.
    room -= size - before;  // also when it gives some back
    return allocate(own, block, before, size);
  };
  lua_setallocf(scripts.state(), limited, &heap);
  const unsigned before = engine::script::errorCount();
  scripts.run("function __G__TRACKBACK__(message) heard = message end");
  EXPECT_FALSE(stack->run("local all = {} while true do all[#all + 1] = {} end"));
  // The whole log is this message, without a traceback.
  EXPECT_EQ("not enough memory", scripts.takeLog());
  EXPECT_EQ(before + 1, engine::script::errorCount());
  // More than 8 of the 10 million bytes are free again, so the tables of the failed script are
  // gone.
  EXPECT_GT(heap.room, 8'000'000u);
  EXPECT_EQ("not enough memory", scripts.run("return heard"));
  // The heap is a local of this test, while the fixture's scripts live longer and would go on
  // allocating through it. The checks above are EXPECT and not ASSERT, so a failed one still gets
  // here.
  lua_setallocf(scripts.state(), heap.allocate, heap.own);
}

TEST_F(LuaStackTest, GamesMayForbidUndefinedGlobals) {
  // Looking up any undefined global now raises an error. The engine itself looks for globals that
  // a game need not have, such as __G__TRACKBACK__ or __onParseConfig, and must take their absence
  // quietly.
  scripts.run("setmetatable(_G, {__index = function(_, name) error('undefined ' .. name) end})");
  scripts.takeLog();
  // The traceback has to come even when the script has removed debug. Level 0 keeps the place out
  // of the message, so the log begins with "broken".
  EXPECT_FALSE(stack->run("debug = nil error('broken', 0)"));
  EXPECT_TRUE(scripts.takeLog().starts_with("broken\nstack traceback:"));
  EXPECT_EQ(0, stack->executeGlobalFunction("onNothing"));
  EXPECT_FALSE(scripts.engine->parseConfig(0, ""));
}

TEST_F(LuaStackTest, PrintIsSilentAndReleasePrintLogsOneLine) {
  scripts.run("print('quiet')");
  EXPECT_EQ("", scripts.takeLog());
  // The values are joined by tabs, a table or function by the name of its type, without an address
  // that would differ from run to run.
  scripts.run("release_print('a', 1, nil, true, {}, print)");
  EXPECT_EQ("[LUA-print] a\t1\tnil\ttrue\ttable\tfunction", scripts.takeLog());
}

TEST_F(LuaStackTest, ModulesAreFoundInTheFoldersOfThePath) {
  // Dots stand for folders, and a name may also bring its own ending.
  EXPECT_EQ("a b", scripts.run("return require('deep.module'), require('other.lua')"));
  EXPECT_NE(std::string::npos, scripts.error("require('inner')").find("module 'inner' not found"));
  stack->addSearchPath("deep");
  EXPECT_EQ("inner", scripts.run("return require('inner')"));
  EXPECT_EQ("./?.lua;deep/?.lua", scripts.run("return package.path"));
  // 'other' is not the name 'other.lua' that was loaded above, so require searches anew, and a
  // preloaded function comes before the file.
  EXPECT_EQ("preloaded",
            scripts.run("package.preload.other = function() return 'preloaded' end return require 'other'"));
  // A script may destroy the path; that has to end in a script error.
  scripts.run("package.path = nil");
  EXPECT_NE("", scripts.error("require('another')"));
}

TEST_F(LuaStackTest, AnEmptyFileIsAModule) {
  stack->loadChunksFromZip("archive.zip");
  // A chunk that returns nothing makes require answer true, as for a full module without a result.
  EXPECT_EQ("true true", scripts.run("return require('empty'), require('nothing')"));
}

TEST_F(LuaStackTest, AModuleThatIsNoLuaIsAnErrorWithItsFile) {
  // The file is there but does not compile. The error must say so with the file's name and not go
  // on as if the module were missing.
  const std::string error = scripts.error("require('broken')");
  EXPECT_NE(error.npos, error.find("error loading module 'broken' from file 'broken.lua'")) << error;
  EXPECT_EQ(error.npos, error.find("not found")) << error;
}

TEST_F(LuaStackTest, ReloadingRunsAModuleAgain) {
  // The second require takes the stored result, so count is 1 until reloadModule runs the function
  // again.
  scripts.run("count = 0 package.preload['a.b'] = function() count = count + 1 end require 'a.b' require 'a.b'");
  stack->reloadModule("a.b");
  EXPECT_EQ("2", scripts.run("return count"));
  EXPECT_EQ(1, stack->reloadModule(""));
}

TEST_F(LuaStackTest, EncipheredChunksLoadBesidePlainOnes) {
  stack->setCipherKeyAndSign("key", "sign");
  EXPECT_EQ("5", load(encipher("return 5")));
  EXPECT_EQ("6", load("return 6"));
  EXPECT_EQ("nil", load(encipher(""))) << "an empty chunk";
  // The sign alone makes a chunk count as enciphered, so what follows must decipher or the load
  // fails with the chunk's name. Without the sign the text is taken as plain Lua, even while a key
  // is set.
  const std::string damaged = load("sign and no cipher text");
  EXPECT_NE(damaged.npos, damaged.find("chunk.lua cannot be deciphered")) << damaged;
  stack->clearCipherKeyAndSign();
  // With the key cleared, the enciphered bytes are handed to Lua as they are and do not give 5.
  EXPECT_NE("5", load(encipher("return 5")));
  // An empty sign would match any chunk, so the key is not kept either.
  stack->setCipherKeyAndSign("key", "");
  EXPECT_EQ("", stack->getCipherKey()) << "a key without a sign";
}

TEST_F(LuaStackTest, AByteOrderMarkIsNoCode) {
  const std::string mark = "\xEF\xBB\xBF";
  stack->setCipherKeyAndSign("key", "sign");
  EXPECT_EQ("5", load(mark + "return 5"));
  EXPECT_EQ("6", load(encipher(mark + "return 6")));
  EXPECT_EQ("chunk.lua:2: '=' expected near 'is'", load(mark + "\nthis is no Lua"));
}

TEST_F(LuaStackTest, AFunctionKnowsTheFileThatItStandsIn) {
  // The '@' in front makes Lua treat the name as a file, which is why messages begin with
  // chunk.lua:2. Enciphered chunks must carry the same name as plain ones.
  const std::string source = "return debug.getinfo(1, 'S').source";
  stack->setCipherKeyAndSign("key", "sign");
  EXPECT_EQ("@chunk.lua", load(source));
  EXPECT_EQ("@chunk.lua", load(encipher(source)));
  EXPECT_EQ("chunk.lua:2: '=' expected near 'is'", load("\nthis is no Lua"));
}

TEST_F(LuaStackTest, AnArchivePreloadsItsChunksAndLogsWhatItLeavesOut) {
  // One chunk that does not compile is left out and logged, and the archive as a whole still
  // counts as loaded. A file that is no archive, or a missing one, gives false.
  EXPECT_TRUE(stack->loadChunksFromZip("archive.zip"));
  const std::string log = scripts.takeLog();
  EXPECT_NE(log.npos, log.find("archive.zip: left out:")) << log;
  EXPECT_EQ("main util", scripts.run("return require('main'), require('lib/util')"));
  EXPECT_EQ("nil", scripts.run("return package.preload.broken"));
  EXPECT_FALSE(stack->loadChunksFromZip("other.lua"));
  EXPECT_FALSE(stack->loadChunksFromZip("missing.zip"));

  // The lambda becomes a plain C function for Lua and cannot capture the fixture's stack, so it
  // reaches it through the engine's instance. A wrong argument answers false, none at all gives no
  // result.
  lua_register(scripts.state(), "unzip",
               [](lua_State* L) { return engine::LuaEngine::getInstance()->getStack()->luaLoadChunksFromZip(L); });
  EXPECT_EQ("true false 0", scripts.run("return unzip('archive.zip'), unzip({}), select('#', unzip())"));
}

TEST_F(LuaStackTest, PushedValuesArriveWithTheirKinds) {
  using engine::LuaValue;
  const auto node = engine::RefPtr<engine::Node>::adopt(new engine::Node);
  const int keep = handler("function(...) got = {...} return select('#', ...) end");
  {
    // A null C string becomes an empty Lua string, so its length below is 0 and the list has no
    // hole.
    const LuaValue list = LuaValue::fromArray({LuaValue::fromInt(3), {true}, LuaValue::fromString(nullptr)});
    const LuaValue all = LuaValue::fromDict({{"list", list}, {"node", LuaValue::fromObject(node, "cc.Sprite")}});
    // The LuaValue holds a reference of its own. Once the block ends the count is back at 1, so
    // the handle in Lua does not keep the node alive.
    EXPECT_EQ(2u, node->getReferenceCount());
    stack->pushValue(all);
  }
  EXPECT_EQ(1u, node->getReferenceCount());
  // The length is given because the text contains a zero byte, at which a C string would end.
  stack->pushStringWithLength("a\0b", 3);
  stack->pushNil();
  // 2^40 does not fit into 32 bits and has to arrive whole.
  stack->pushLong(1LL << 40);
  stack->pushValue(LuaValue::fromFloat(0.5f));
  EXPECT_EQ(5, stack->callHandler(keep, 5));
  EXPECT_EQ("3 true 0", scripts.run("local list = got[1].list return list[1], list[2], #list[3]"));
  EXPECT_EQ("3 nil 1099511627776 0.5", scripts.run("return #got[2], got[3], got[4], got[5]"));
  EXPECT_EQ("cc.Node", scripts.run("return tolua.type(got[1].node)")) << "a wrong name makes it no sprite";
  // The node still lives here, yet its handle in Lua is null from now on.
  stack->removeObjectByRefid(node);
  EXPECT_EQ("true", scripts.run("return tolua.isnull(got[1].node)"));
}

TEST_F(LuaStackTest, ACallTakesItsArgumentsAndNothingElseWhateverComesOfIt) {
  const int good = handler("function(x) return x + 1 end"), copy = stack->copyHandler(good);
  stack->releaseHandler(good);
  EXPECT_EQ(-1, stack->copyHandler(good));
  // The copy computes 7 + 1 = 8, the released number calls nothing, and the third function raises
  // an error. callHandlerWithResultReader answers 1 for the released number too, and 0 for the
  // error.
  const struct { int handler, answer, withReader; } cases[] = {{copy, 8, 1}, {good, 0, 1}, {handler("error"), 0, 0}};
  // This string lies under every call as a guard: a height of 1 at the end of each round shows
  // that the argument was taken and nothing below it.
  stack->pushString("below");
  for (const auto& row : cases) {
    stack->pushInteger(7);
    EXPECT_EQ(row.answer, stack->callHandler(row.handler, 1));
    stack->pushInteger(7);
    // Two results are asked for and the reader pops just one, so the stack has to clear away the
    // rest itself.
    EXPECT_EQ(row.withReader,
              stack->callHandlerWithResultReader(row.handler, 1, 2, [](lua_State* L, int) { lua_pop(L, 1); }));
    // callFunction expects something to call beneath the argument. A released handler pushes
    // nothing, so nil takes its place, and calling nil fails with the answer 0.
    if (!stack->pushHandlerFunction(row.handler)) stack->pushNil();
    stack->pushInteger(7);
    EXPECT_EQ(row.answer, stack->callFunction(1));
    EXPECT_EQ(1, lua_gettop(scripts.state()));
  }
  stack->clearStack();
  EXPECT_EQ(0, lua_gettop(scripts.state()));
}

TEST_F(LuaStackTest, ClearingTheStackSparesARunningCoroutine) {
  // The main stack holds the coroutine that is running. Were it emptied here, the collection that
  // follows could free the coroutine in the middle of its work.
  lua_register(scripts.state(), "clear", [](lua_State*) {
    engine::LuaEngine::getInstance()->getStack()->clearStack();
    return 0;
  });
  EXPECT_EQ("true 5",
            scripts.run("return coroutine.resume(coroutine.create(function() clear() collectgarbage() return 5 end))"));
}

TEST_F(LuaStackTest, CollectedResultsAreBoxedByTheirOwnKindTheLastOneFirst) {
  engine::__Array results;
  // Five values are returned and six are asked for. The table and the missing sixth are left out,
  // which makes four, the last one first.
  EXPECT_EQ(1, stack->callHandlerCollectResults(handler("function() return true, 2, {}, '3', cc.Node:create() end"), 0,
                                                6, results));
  ASSERT_EQ(4, results.count());
  EXPECT_TRUE(dynamic_cast<engine::Node*>(results.objectAtIndex(0)));
  // The string '3' must stay a string although it reads as a number. The casts to references throw
  // when a box has another kind.
  EXPECT_STREQ("3", dynamic_cast<engine::__String&>(*results.objectAtIndex(1)).getCString());
  EXPECT_EQ(2, dynamic_cast<engine::__Double&>(*results.objectAtIndex(2)).getValue());
  EXPECT_TRUE(dynamic_cast<engine::__Bool&>(*results.objectAtIndex(3)).getValue());
}

TEST_F(LuaStackTest, ARetainedFunctionKeepsItsNumberAndCountsUp) {
  lua_State* L = scripts.state();
  lua_getglobal(L, "pairs");
  lua_getglobal(L, "next");
  int count = 0;
  // pairs lies at -2 and next at -1. Retaining pairs twice gives one number with the count 2,
  // while next gets the following number and starts at 1. The functions stay on the stack, hence
  // the height of 2.
  const int first = engine::LuaBridge::retainFunctionId(L, -2);
  EXPECT_EQ(first, engine::LuaBridge::retainFunctionId(L, -2, &count));
  EXPECT_EQ(2, count);
  EXPECT_EQ(first + 1, engine::LuaBridge::retainFunctionId(L, -1, &count));
  EXPECT_EQ(1, count);
  EXPECT_EQ(2, lua_gettop(L));
}

}  // namespace
