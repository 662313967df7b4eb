// measure GAME: plays a game as fast as it goes, and prints what a frame costs: microseconds by the clock, those that
// the game's own thread worked, allocations of C++ objects, draw calls, vertices sent to GL. Times are the median of
// several runs. A game whose work spans many frames counts it in its global `rounds`: then a round stands for a frame.
//
// measure GAME --start SECONDS: prints the milliseconds to the first frame, counted from that time of the wall clock.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <new>
#include <string_view>
#include <vector>

#include "app/LaunchConfig.h"
#include "app/Player.h"
#include "engine/director/Director.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/runtime/object.h"

namespace {

thread_local long allocations = 0;

constexpr int runs = 9;
constexpr double runSeconds = 0.1, warmUpSeconds = 0.2;

struct Moment {
  double clock = seconds(CLOCK_MONOTONIC), thread = seconds(CLOCK_THREAD_CPUTIME_ID);
  long allocated = allocations;

  static double seconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
  }
};

template <class T>
T median(std::vector<T> values) {
  std::ranges::sort(values);
  return values[values.size() / 2];
}

// What the bound calls are held against: the same checks of object, count and arguments, each written out.
namespace byHand {

using namespace engine;

Node* self(lua_State* L, int arguments) {
  const script::Box* box = script::toBox(L, 1);
  if (!box || !box->object || !box->type->is(script::typeOf<Node>)) luaL_error(L, "invalid 'self'");
  if (lua_gettop(L) - 1 != arguments) luaL_error(L, "wrong number of arguments");
  return script::fromTop<Node>(box->object);
}
float number(lua_State* L, int index) {
  const double value = lua_tonumber(L, index);
  if (value == 0 && !lua_isnumber(L, index)) luaL_error(L, "invalid arguments");
  return float(value);
}

int getTag(lua_State* L) {
  lua_pushnumber(L, self(L, 0)->getTag());
  return 1;
}
int setPosition(lua_State* L) {
  self(L, 2)->setPosition(number(L, 2), number(L, 3));
  return 0;
}
int getPosition(lua_State* L) {
  const Vec2& position = self(L, 0)->getPosition();
  lua_pushnumber(L, position.x);
  lua_pushnumber(L, position.y);
  return 2;
}

void replaceBoundCalls() {
  constexpr luaL_Reg wrappers[] = {{"getTag", getTag}, {"setPosition", setPosition}, {"getPosition", getPosition}, {}};
  lua_State* L = script::state();
  lua_getglobal(L, "cc");
  lua_getfield(L, -1, "Node");
  luaL_register(L, nullptr, wrappers);
  lua_pop(L, 2);
}

}  // namespace byHand

class Measurement {
 public:
  void frameDone() {
    if (!roundIsOver()) return;
    ++frames;
    if (Moment().clock - start.clock < (warm ? runSeconds : warmUpSeconds)) return;
    glFinish();  // the driver takes up to 64 frames on trust: those of this run count in this run
    const Moment now;
    if (warm) {
      clock.push_back((now.clock - start.clock) * 1e6 / frames);
      thread.push_back((now.thread - start.thread) * 1e6 / frames);
      allocated.push_back((now.allocated - start.allocated) / frames);
    }
    if (clock.size() == runs) finish();
    if (const char* scene = std::getenv("SCENE"); !warm && scene && scene == std::string_view("byhand"))
      byHand::replaceBoundCalls();
    warm = true;
    frames = 0;
    start = Moment();
  }

 private:
  bool roundIsOver() {
    lua_State* L = engine::script::state();
    lua_getglobal(L, "rounds");
    const bool over = lua_isnil(L, -1) || lua_tointeger(L, -1) > rounds;
    rounds = lua_tointeger(L, -1);
    lua_pop(L, 1);
    return over;
  }

  void finish() {
    const engine::Renderer* renderer = engine::Director::getInstance()->getRenderer();
    std::printf("%.0f %.0f %ld %td %td\n", median(clock), median(thread), median(allocated), renderer->getBatchCount(),
                renderer->getSentVertexCount());
    std::fflush(stdout);
    std::_Exit(0);
  }

  Moment start;
  bool warm = false;
  int frames = 0;
  lua_Integer rounds = 0;
  std::vector<double> clock, thread;
  std::vector<long> allocated;
};

}  // namespace

void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

int main(int count, char** arguments) {
  const bool starts = count == 4;
  auto config = LaunchConfig::read(starts ? 2 : count, arguments);
  if (!config) return 2;
  config->frames = 1'000'000'000;
  Measurement measurement;
  if (starts) {
    config->frameDone = [before = std::atof(arguments[3])] {
      std::printf("%.0f\n", (Moment::seconds(CLOCK_REALTIME) - before) * 1e3);
      std::fflush(stdout);
      std::_Exit(0);
    };
  } else {
    config->step = 1.0 / 60;
    config->frameDone = [&] { measurement.frameDone(); };
  }
  return play(*config);
}
