#include "engine/foundation/text/xxtea.h"
#include "engine/scripting/host/LuaStack.h"

#include <gtest/gtest.h>

#include "engine/platform/files/FileUtils.h"
#include "tests/support/Scripts.h"

namespace {

using engine::FileUtils;

class LuaStackTest : public testing::Test {
 protected:
  LuaStackTest() { FileUtils::getInstance()->addSearchPath(TEST_DATA "/scripting/modules"); }
  ~LuaStackTest() override { FileUtils::destroyInstance(); }

  std::string encipher(const std::string& text) const {
    const auto cipher = engine::xxtea_encrypt({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}, "key");
    return "sign" + std::string(cipher.begin(), cipher.end());
  }
  std::string load(const std::string& chunk) {  // and run it
    lua_State* L = scripts.state();
    const int failed =
        stack->loadChunk(L, {reinterpret_cast<const std::uint8_t*>(chunk.data()), chunk.size()}, "chunk.lua");
    if (!failed) lua_call(L, 0, 1);
    const char* text = lua_tostring(L, -1);
    const std::string answer = text ? text : "nil";
    lua_pop(L, 1);
    return answer;
  }

  Scripts scripts;
  engine::LuaStack* stack = scripts.engine->getStack();
};

TEST_F(LuaStackTest, RunningCodeAnswersItsFirstResultAsAWholeNumber) {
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
  const std::string folder = "src/app/scenes/battle/enemies/behaviours/flying/and/diving/";
  scripts.run("folder = '" + folder + "' function __G__TRACKBACK__(text) seen = text end");
  scripts.run("dive = loadstring('\\nerror(\"too low\")', folder .. 'bat.lua')");
  stack->executeString("loadstring('dive()', folder .. 'swarm.lua')()");
  const std::string log = scripts.takeLog();
  EXPECT_TRUE(log.starts_with("[string \"" + folder + "bat.lua\"]:2: too low\nstack traceback:")) << log;
  EXPECT_NE(log.npos, log.find(folder + "swarm.lua\"]:1: in main chunk")) << log;
  EXPECT_EQ("nil", scripts.run("return (seen:find('bat.lua'))")) << "scripts get the message as it was";
}

TEST_F(LuaStackTest, ErrorsAreLoggedWithTheirPlaceAndHandedToTheGame) {
  scripts.run("function __G__TRACKBACK__(text) seen = text end");
  scripts.takeLog();
  EXPECT_FALSE(stack->run("local a = 1\nerror 'broken'"));
  const std::string log = scripts.takeLog();
  EXPECT_NE(log.npos, log.find(":2: broken")) << log;
  EXPECT_NE(log.npos, log.find("stack traceback")) << log;
  EXPECT_NE(log.npos, scripts.run("return seen").find(":2: broken"));
  EXPECT_FALSE(stack->run("error({code = 3})"));
  EXPECT_NE(std::string::npos, scripts.takeLog().find("a table\nstack traceback")) << "an error may be any value";
  scripts.run("function __G__TRACKBACK__() missing() end");
  EXPECT_FALSE(stack->run("error 'broken'"));
  EXPECT_NE(std::string::npos, scripts.takeLog().find("__G__TRACKBACK__: test:1: attempt to call global 'missing'"));
  EXPECT_FALSE(stack->run("x ="));
  EXPECT_NE("", scripts.takeLog()) << "a text that is no Lua";
}

TEST_F(LuaStackTest, GamesMayForbidUndefinedGlobals) {
  scripts.run("setmetatable(_G, {__index = function(_, name) error('undefined ' .. name) end})");
  scripts.takeLog();
  EXPECT_FALSE(stack->run("debug = nil error('broken', 0)"));
  EXPECT_EQ("broken", scripts.takeLog());
  EXPECT_EQ(0, stack->executeGlobalFunction("onNothing"));
  EXPECT_FALSE(scripts.engine->parseConfig(0, ""));
}

TEST_F(LuaStackTest, PrintIsSilentAndReleasePrintLogsOneLine) {
  scripts.run("print('quiet')");
  EXPECT_EQ("", scripts.takeLog());
  scripts.run("release_print('a', 1, nil, true, {}, print)");
  EXPECT_EQ("[LUA-print] a\t1\tnil\ttrue\ttable\tfunction", scripts.takeLog());
}

TEST_F(LuaStackTest, ModulesAreFoundInTheFoldersOfThePath) {
  EXPECT_EQ("a b", scripts.run("return require('deep.module'), require('other.lua')"));
  EXPECT_NE(std::string::npos, scripts.error("require('inner')").find("module 'inner' not found"));
  stack->addSearchPath("deep");
  EXPECT_EQ("inner", scripts.run("return require('inner')"));
  EXPECT_EQ("./?.lua;deep/?.lua", scripts.run("return package.path"));
  EXPECT_EQ("preloaded",
            scripts.run("package.preload.other = function() return 'preloaded' end return require 'other'"));
  scripts.run("package.path = nil");
  EXPECT_NE("", scripts.error("require('another')"));
}

TEST_F(LuaStackTest, AModuleThatIsNoLuaIsAnErrorWithItsFile) {
  const std::string error = scripts.error("require('broken')");
  EXPECT_NE(error.npos, error.find("error loading module 'broken' from file 'broken.lua'")) << error;
  EXPECT_EQ(error.npos, error.find("not found")) << error;
}

TEST_F(LuaStackTest, ReloadingRunsAModuleAgain) {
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
  const std::string damaged = load("sign and no cipher text");
  EXPECT_NE(damaged.npos, damaged.find("chunk.lua cannot be deciphered")) << damaged;
  stack->clearCipherKeyAndSign();
  EXPECT_NE("5", load(encipher("return 5")));
  stack->setCipherKeyAndSign("key", "");
  EXPECT_EQ("", stack->getCipherKey()) << "a key without a sign";
}

TEST_F(LuaStackTest, AnArchivePreloadsItsChunksAndLogsWhatItLeavesOut) {
  EXPECT_TRUE(stack->loadChunksFromZip("archive.zip"));
  const std::string log = scripts.takeLog();
  EXPECT_NE(log.npos, log.find("archive.zip: left out:")) << log;
  EXPECT_EQ("main util", scripts.run("return require('main'), require('lib/util')"));
  EXPECT_EQ("nil", scripts.run("return package.preload.broken"));
  EXPECT_FALSE(stack->loadChunksFromZip("other.lua"));
  EXPECT_FALSE(stack->loadChunksFromZip("missing.zip"));
}

}  // namespace
