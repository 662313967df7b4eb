// Random calls with numbers that mostly pass the gate, between steps and inside handlers, in two worlds with bodies
// that touch. RandomCalls seldom gets so far. PHYSICS_ROUNDS=100000 PHYSICS_SEED=7 ./test PhysicsFuzz plays on.
#include <fstream>
#include <sstream>

#include "tests/physics/PhysicsTest.h"

using PhysicsFuzzTest = PhysicsTest;

TEST_F(PhysicsFuzzTest, NothingEndsTheProcessOrMakesABodyNotANumber) {
  const char *rounds = getenv("PHYSICS_ROUNDS"), *seed = getenv("PHYSICS_SEED");
  std::stringstream code;
  code << "math.randomseed(" << (seed ? seed : "1") << ") " << std::ifstream(TEST_DATA "/physics/fuzz.lua").rdbuf();
  run(code.str());
  for (int i = 0; i < (rounds ? atoi(rounds) : 300) && !HasFailure(); ++i) {
    run("round()");
    frame();
    const std::string said = scripts.takeLog();
    EXPECT_EQ(std::string::npos, said.find("LUA ERROR")) << said;
  }
  EXPECT_EQ("true", run("return handled > 1000"));
}
