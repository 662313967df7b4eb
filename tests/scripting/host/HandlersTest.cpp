// Handlers that change whatever they can reach, themselves included, while the engine calls them: handlers.lua has the
// changes, this test the events.
//   RANDOM_SEED=100 ROUNDS=200 ./test Handlers      the seeds 100 to 299
#include <random>

#include "tests/support/ScriptTest.h"

namespace {

int setting(const char* name, int usual) {
  const char* value = getenv(name);
  return value ? std::atoi(value) : usual;
}
const int firstSeed = setting("RANDOM_SEED", 1);

class Handlers : public ScriptTest, public testing::WithParamInterface<int> {};

}  // namespace

TEST_P(Handlers, MayChangeEverythingWhileTheyAreCalled) {
  run("dofile '" TEST_DATA "/scripting/handlers.lua' turn(" + std::to_string(GetParam()) + ")");
  std::mt19937 random{unsigned(GetParam())};
  for (int i = 0; i < 100; ++i) {
    run("turn()");
    const float x = float(random() % 480), y = float(random() % 320);
    const int finger = int(random() % 3);
    switch (random() % 6) {
      case 0:
        touchBegan(x, y, finger);
        break;
      case 1:
        touchMoved(x, y, finger);
        break;
      case 2:
        touchEnded(x, y, finger);
        break;
      case 3:
        touchCancelled(x, y, finger);
        break;
      case 4:
        press(kit::Key::Escape);
        break;
      default:
        tap(x, y);
    }
    if (i % 2) frame();
  }
  EXPECT_LT(50, std::stoi(run("return calls")));
  const std::string log = scripts.takeLog();
  EXPECT_EQ(log.npos, log.find("attempt to")) << log;
  EXPECT_EQ(log.npos, log.find("assertion failed")) << log;
}

INSTANTIATE_TEST_SUITE_P(Seeds, Handlers, testing::Range(firstSeed, firstSeed + setting("ROUNDS", 4)));
