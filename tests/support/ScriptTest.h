// The whole engine (EngineTest.h) with scripts, whose global `scene` is the running scene.
//   TEST_F(ScriptTest, …) { run("scene:addChild(cc.Sprite:create('ball.png'))"); frame(); … }
#pragma once
#include "tests/support/EngineTest.h"
#include "tests/support/Scripts.h"

class ScriptTest : public EngineTest {
 protected:
  ScriptTest();
  std::string run(const std::string& code) { return scripts.run(code); }      // what it returns
  std::string error(const std::string& code) { return scripts.error(code); }  // the message that it ends with

  Scripts scripts;
};
