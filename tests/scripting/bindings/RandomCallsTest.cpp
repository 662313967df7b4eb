// Whatever a script passes to a function of the engine, the worst that comes of it is a script error: no crash, no
// hang, no sanitizer report. random_calls.lua finds the functions by itself, those of later classes too.
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unordered_map>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

#include "engine/platform/GLView.h"
#include "engine/scripting/runtime/convert.h"
#include "tests/support/ScriptTest.h"

namespace {

// RANDOM_CALLS=1000 RANDOM_SEED=7 ./test RandomCalls: so many calls of each function, and with the seeds from 7 on.
std::string setting(const char* name, const char* usual) {
  const char* value = getenv(name);
  return value ? value : usual;
}

std::string lastCall;
double lastStart;

double now() {  // of the processor's time for this thread: the machine may be busy, and drawing has threads of its own
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

int trace(lua_State* L) {  // before each call
  const double seconds = now() - lastStart;
  if (seconds > 3) ADD_FAILURE() << lastCall << " takes " << seconds << " s";
  lastStart = now();
  lastCall = lua_tostring(L, 1);
  return 0;
}

std::unordered_multimap<engine::Ref*, engine::RefPtr<engine::Ref>> held;

int hold(lua_State* L) {  // the first object stays alive, the second no longer
  lua_settop(L, 2);
  engine::Ref* object = nullptr;
  if (engine::script::Conv<engine::Ref*>::read(L, 1, object) && object) held.emplace(object, object);
  if (engine::script::Conv<engine::Ref*>::read(L, 2, object))
    if (const auto found = held.find(object); found != held.end()) held.erase(found);
  return 0;
}

// Objects that scripts make hold each other for ever, such as a node that is its own user object, are no fault here.
struct WithoutLeakCheck {
#ifdef __SANITIZE_ADDRESS__
  __lsan::ScopedDisabler off;
#endif
};

class RandomCalls : WithoutLeakCheck, public ScriptTest, public testing::WithParamInterface<int> {
 protected:
  RandomCalls() {
    // What is written under a random name shall not lie about.
    std::filesystem::create_directories(folder);
    std::filesystem::current_path(folder);
  }
  ~RandomCalls() override {
    std::filesystem::current_path(before);
    std::filesystem::remove_all(folder);
  }

  engine::RefPtr<engine::GLView> firstView = view;  // scripts may set another one, and touches go to this one
  std::filesystem::path before = std::filesystem::current_path();
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("calls" + std::to_string(getpid()));
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Seeds, RandomCalls, testing::Range(0, 3));

TEST_P(RandomCalls, EndInAScriptErrorOrInNothing) {
  lua_State* L = scripts.state();
  lua_register(L, "trace", trace);
  lua_register(L, "hold", hold);
  lua_State* plain = luaL_newstate();  // its functions are Lua's own
  luaL_openlibs(plain);
  std::string names = "standard = {_G = true, trace = true, hold = true";
  for (lua_pushnil(plain); lua_next(plain, LUA_GLOBALSINDEX); lua_pop(plain, 1))
    names += std::string(", ") + lua_tostring(plain, -2) + " = true";
  lua_close(plain);
  run(names + "} math.randomseed(" + std::to_string(std::stoi(setting("RANDOM_SEED", "1")) + GetParam()) + ")");

  run("picture = cc.FileUtils:getInstance():getWritablePath() .. 'picture.png' cc.utils:captureScreen(nil, picture)");
  run("model = '" TEST_DATA "/3d/arm.c3t'");
  run("figure = '" REPOSITORY "/examples/skeletons/art/flamingo'");
  frame();

  std::ifstream file(TEST_DATA "/scripting/random_calls.lua");
  std::stringstream code;
  code << file.rdbuf();
  run(code.str());
  lastStart = now();
  const std::string step = "return step(" + setting("RANDOM_CALLS", "20") + ")";
  while (run(step) == "true") {
    touchBegan(240, 160);
    frame(0.3);
    touchMoved(250, 160);
    frame(0.3);
    touchEnded(250, 160);
    frame();
    scripts.takeLog();
    lastStart = now();
  }
  held.clear();
  printf("%s\n", run("return summary()").c_str());
}
