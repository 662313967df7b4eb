// The mouse, from the device to the listeners of a game.
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerMouse.h"
#include "engine/events/EventMouse.h"
#include "engine/foundation/text/StringUtils.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class MouseTest : public EngineTest {
 protected:
  // Starts each test with the pointer at a known place, 10,20 in the window, and forgets the move
  // that brought it there. Later deltas are measured from it.
  MouseTest() {
    // Makes one listener for each phase; they differ just in the word they write first.
    const auto note = [this](const char* name) {
      return [this, name](Event* event) {
        const auto* mouse = static_cast<EventMouse*>(event);
        const Vec2 place = mouse->getLocation(), delta = mouse->getDelta(), start = mouse->getStartLocation();
        heard += StringUtils::format("%s %d at %.0f,%.0f by %.0f,%.0f from %.0f,%.0f; ", name, mouse->getMouseButton(),
                                     place.x, place.y, delta.x, delta.y, start.x, start.y);
      };
    };
    auto* listener = EventListenerMouse::create();
    listener->onMouseDown = note("down");
    listener->onMouseUp = note("up");
    listener->onMouseMove = note("move");
    listener->onMouseScroll = [this](Event* event) {
      const auto* mouse = static_cast<EventMouse*>(event);
      heard += StringUtils::format("scroll %g,%g at %.0f,%.0f; ", mouse->getScrollX(), mouse->getScrollY(),
                                   mouse->getLocation().x, mouse->getLocation().y);
    };
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    kit::drive::moveMouse({10, 20});
    take();
  }
  std::string take() { return std::exchange(heard, {}); }

 private:
  std::string heard;
};

// Window y counts down and design y up, so 20 becomes 300 and a move down has a negative delta.
// With a button held, "from" stays at the place of the press, 30,300; with none, the button is -1
// and "from" is the place before the move.
TEST_F(MouseTest, AMoveTellsWhereFromAndWhichButtonIsDown) {
  kit::drive::moveMouse({30, 20});
  EXPECT_EQ(take(), "move -1 at 30,300 by 20,0 from 10,300; ");
  kit::drive::pressMouse(1, {30, 20});
  kit::drive::moveMouse({30, 40});
  kit::drive::moveMouse({30, 50});
  kit::drive::releaseMouse(1, {30, 50});
  kit::drive::moveMouse({30, 60});
  EXPECT_EQ(take(),
            "down 1 at 30,300 by 0,0 from 30,300; move 1 at 30,280 by 0,-20 from 30,300; "
            "move 1 at 30,270 by 0,-10 from 30,300; up 1 at 30,270 by 0,0 from 30,300; "
            "move -1 at 30,260 by 0,-10 from 30,270; ");
}

TEST_F(MouseTest, PlacesAreThoseOfTheDesignInAnyWindow) {
  kit::drive::setScreen({1000, 640});  // twice as large, with bars of 20 at both sides
  frame();
  // Sets the starting place in the new window. Its own message is dropped, since its delta began
  // in the old one.
  kit::drive::moveMouse({20, 320});
  take();
  // The scale is 2 behind a bar of 20: x is (40 - 20) / 2 = 10 and y is (640 - 300) / 2 = 170.
  kit::drive::moveMouse({40, 300});
  kit::drive::turnWheel({0, 1}, {40, 300});
  EXPECT_EQ(take(), "move -1 at 10,170 by 10,10 from 0,160; scroll 0,1 at 10,170; ");
}

TEST_F(MouseTest, AButtonThatWentDownGoesUpOnceWhenTheWindowLosesTheFocus) {
  kit::drive::pressMouse(0, {10, 20});
  kit::drive::pressMouse(2, {10, 20});
  take();
  // Both buttons go up where the pointer last was, so no listener is left with a button held. The
  // device's own releases come afterwards and find nothing more to tell.
  kit::drive::resignActive();
  EXPECT_EQ(take(), "up 0 at 10,300 by 0,0 from 10,300; up 2 at 10,300 by 0,0 from 10,300; ");
  for (const int button : {0, 2}) kit::drive::releaseMouse(button, {10, 20});
  EXPECT_EQ(take(), "");
}
