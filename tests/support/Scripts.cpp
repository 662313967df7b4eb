#include "tests/support/Scripts.h"

#include <gtest/gtest.h>

#include <utility>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"

Scripts::Scripts() : engine(engine::LuaEngine::create()) {
  engine::ScriptEngineManager::getInstance()->setScriptEngine(engine);
  engine::setLogReceiver([this](const char* line) { logged += line; });
}
Scripts::~Scripts() {
  engine::setLogReceiver(nullptr);
  engine::ScriptEngineManager::destroyInstance();
}

std::string Scripts::run(const std::string& code) {
  std::string answer;
  EXPECT_TRUE(call(code, answer)) << answer << "\nin: " << code;
  return answer;
}
std::string Scripts::error(const std::string& code) {
  std::string answer;
  EXPECT_FALSE(call(code, answer)) << "no error in: " << code;
  return answer;
}

bool Scripts::call(const std::string& code, std::string& answer) {
  lua_State* L = state();
  const int top = lua_gettop(L);
  const bool good = !luaL_loadbuffer(L, code.data(), code.size(), "=test") && !lua_pcall(L, 0, LUA_MULTRET, 0);
  for (int i = top + 1; i <= lua_gettop(L); ++i) {
    if (i > top + 1) answer += ' ';
    lua_getglobal(L, "tostring");
    lua_pushvalue(L, i);
    lua_call(L, 1, 1);
    answer += lua_tostring(L, -1);
    lua_pop(L, 1);
  }
  lua_settop(L, top);
  return good;
}

std::string Scripts::takeLog() {
  std::string lines = std::exchange(logged, {});
  if (!lines.empty()) lines.pop_back();
  return lines;
}
