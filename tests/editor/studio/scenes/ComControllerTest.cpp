/*
 * Checks which input a controller component in a running scene hears. A test adds named players,
 * switches their inputs on and compares one string to which they all append name and call, so that
 * both the order and the number of calls count. hearInput empties that string and then sends a
 * tap, a key and a tilt, in this order.
 */
#include "engine/editor/studio/scenes/ComController.h"

#include "engine/foundation/base/make.h"
#include "engine/scene/core/Scene.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;
using namespace studio;

namespace {

struct Player : ComController {
  void note(const char* what) { *heard += name + " " + what + ", "; }
  void update(float) override { note("update"); }
  bool onTouchBegan(Touch*, Event*) override {
    note("touch");
    return true;
  }
  void onTouchesBegan(const std::vector<Touch*>&, Event*) override { note("touches"); }
  void onAcceleration(Acceleration*, Event*) override { note("tilt"); }
  void onKeyPressed(EventKeyboard::KeyCode, Event*) override {
    // note reads name and heard after the removal, so the entry appears only if the component
    // outlives its own handler.
    if (leavesOnKey) owner->removeComponent(this);
    note("key");
  }
  std::string* heard = nullptr;
  bool leavesOnKey = false;
};

class ComControllerTest : public EngineTest {
 protected:
  Player* add(const char* name) {
    Player* player = make<Player>();
    player->setName(name);
    player->heard = &heard;
    scene->addComponent(player);
    return player;
  }
  std::string hearInput() {
    heard.clear();
    tap(5, 5);
    press(kit::Key::Up);
    kit::drive::tilt({0, 1, 0, 0});
    return heard;
  }

  std::string heard;
};

}  // namespace

TEST_F(ComControllerTest, IsUpdatedAndHearsTheInputThatItTurnsOn) {
  Player* player = add("a");
  frame();
  EXPECT_EQ("a update, ", heard);
  for (const bool enabled : {false, true, false, true}) {
    player->setTouchEnabled(enabled);
    player->setKeypadEnabled(enabled);
    player->setAccelerometerEnabled(enabled);
    EXPECT_EQ(enabled ? "a touches, a key, a tilt, " : "", hearInput());
  }
}

TEST_F(ComControllerTest, ANewModeOrPriorityHoldsAtOnce) {
  Player* first = add("a");
  Player* second = add("b");
  for (Player* player : {first, second}) {
    player->setTouchEnabled(true);
    player->setTouchMode(InputDelegate::TouchMode::ONE_BY_ONE);
  }
  // onTouchBegan returns true and so claims the touch, which b then does not hear. Priority 10
  // puts a behind b.
  EXPECT_EQ("a touch, ", hearInput());
  first->setTouchPriority(10);
  EXPECT_EQ("b touch, ", hearInput());
}

TEST_F(ComControllerTest, MayEndInItsOwnHandlerAndTakesTheAccelerometerWithIt) {
  add("a")->setAccelerometerEnabled(true);
  Player* leaving = add("b");
  leaving->leavesOnKey = true;
  leaving->setKeypadEnabled(true);
  leaving->setTouchEnabled(true);
  frame();
  // a stays in the scene but notes no tilt: b leaves on the key, before the tilt, and turns the
  // accelerometer off for both.
  EXPECT_EQ("b touches, b key, ", hearInput());
  EXPECT_EQ("", hearInput());
}
