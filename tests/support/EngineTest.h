// The engine without a screen, for one test: a director with a GL view of 480 x 320 points and pixels, a running scene
// and a clock that only the test moves. Every test gets a new engine and leaves none behind.
//   TEST_F(EngineTest, …) { scene->addChild(sprite); frame(); EXPECT_COLOR(Color4B::RED, pixel(240, 160)); }
#pragma once
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Vec2.h"
#include "kit/keys.h"

namespace engine {
class Application;
class Director;
class GLView;
class Scene;
}  // namespace engine

class EngineTest : public testing::Test {
 protected:
  EngineTest();
  ~EngineTest() override;

  // ---- Time ----
  void frame(double seconds = 1.0 / 60);  // exactly one frame of this length
  void frames(int count, double seconds = 1.0 / 60);

  // ---- Picture of the last frame: design points, y up ----
  engine::Color4B pixel(float x, float y) const;
  void capture(const std::string& name) const;  // "name.png" into the folder pictures beside the test program

  // ---- Hands: design points, y up; each finger has a number ----
  void touchBegan(float x, float y, int finger = 0);
  void touchMoved(float x, float y, int finger = 0);
  void touchEnded(float x, float y, int finger = 0);
  void touchCancelled(float x, float y, int finger = 0);
  void tap(float x, float y) {
    touchBegan(x, y);
    touchEnded(x, y);
  }
  void press(kit::Key key);            // down and up
  void type(const std::string& text);  // on the keyboard, for who has it
  void backspace();

  engine::Director* director = nullptr;
  engine::GLView* view = nullptr;
  engine::Scene* scene = nullptr;  // running

 private:
  void touch(int phase, float x, float y, int finger);
  std::unique_ptr<engine::Application> application;
};

// Two machines may differ by a level or two.
testing::AssertionResult isColor(const engine::Color4B& expected, const engine::Color4B& actual, int tolerance = 2);
#define EXPECT_COLOR(expected, actual) EXPECT_TRUE(isColor(expected, actual))
