// A script engine for one test. Use it alone where no scene is needed; ScriptTest.h has the whole engine around it.
//   Scripts scripts;
//   EXPECT_EQ("3 true", scripts.run("return 1 + 2, true"));
#pragma once
#include <string>

#include "engine/scripting/host/LuaEngine.h"

class Scripts {
 public:
  Scripts();
  ~Scripts();

  std::string run(const std::string& code);    // what it returns, as texts with blanks between; expects no error
  std::string error(const std::string& code);  // the message of the error that it expects
  // All that was logged since the last call, without the last line feed.
  std::string takeLog();

  engine::LuaEngine* engine;
  lua_State* state() const { return engine->getStack()->getState(); }

 private:
  bool call(const std::string& code, std::string& answer);
  std::string logged;
};
