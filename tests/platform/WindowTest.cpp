// What the person and the desktop do to a real window. The tests draw off screen, so one of them runs the others in a
// process with a display of its own.
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/Touch.h"
#include "engine/platform/GLViewImpl.h"
#include "kit/app.h"
#include "kit/sound.h"
#include "tests/support/EngineTest.h"

using namespace engine;

// Starts this same program again with a display. The filter takes in the suite WindowTest but not
// this one, named Window, so the second process doesn't start a third. Sharding is unset because
// the child would otherwise run just a share of the tests, and the video driver because it would
// keep drawing off screen.
TEST(Window, DoesWhatThePersonAndTheDesktopWant) {
  // Resolved here, since /proc/self means a different program once the shell has started.
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  const std::string command =
      "env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX -u SDL_VIDEODRIVER TESTS_OPEN_WINDOWS=1 "
      "ASAN_OPTIONS=detect_leaks=0 '" REPOSITORY "/tests/support/on-display' '" +
      self + "' --gtest_brief=1 --gtest_filter='WindowTest.*'";
  EXPECT_EQ(std::system(command.c_str()), 0);
}

// Keeps what the window tells in a form that can be polled: the touches as text in whole design
// units, and the life notices as two flags. A minimised window is both inactive and in the
// background, so the flags are separate.
class WindowTest : public EngineTest {
 protected:
  WindowTest() {
    auto* listener = EventListenerTouchOneByOne::create();
    const auto note = [this](const char* phase) {
      // Returning true from the began phase claims the touch, without which its end or cancelling
      // wouldn't be heard. The other two phases ignore the value.
      return [this, phase](Touch* touch, Event*) {
        const Vec2 at = touch->getLocation();
        heard += phase + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)) + " ";
        return true;
      };
    };
    listener->onTouchBegan = note("began ");
    listener->onTouchEnded = note("ended ");
    listener->onTouchCancelled = note("cancelled ");
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    listening = kit::lifeNotices().listen([this](kit::Life life) {
      if (life == kit::Life::WillResignActive) active = false;
      if (life == kit::Life::DidBecomeActive) active = true;
      if (life == kit::Life::DidEnterBackground) background = true;
      if (life == kit::Life::WillEnterForeground) background = false;
    });
  }
  // An ordinary run skips these tests; the variable is set by the test above for its child
  // process. The window gets the focus first, so each test starts with an active one.
  void SetUp() override {
    if (!getenv("TESTS_OPEN_WINDOWS")) GTEST_SKIP() << "the test above runs it";
    ASSERT_TRUE(kit::hasDisplay());
    hand("windowactivate --sync");
  }

  // What xdotool does to the window, which is %1 in its commands.
  static void hand(const std::string& commands) {
    // A failure here leaves just this function: the test is marked as failed but goes on. The
    // commands pass through a shell, which fills in variables such as $NO_WINDOW.
    ASSERT_EQ(std::system(("xdotool search --sync --name '^tests$' " + commands).c_str()), 0);
  }

  // The desktop takes its time: a minute is for one that never does it.
  template <class Condition>
  testing::AssertionResult comes(const Condition& condition) {
    // Polls instead of waiting for an event, and runs a frame between the looks so that the game
    // can take in what the desktop did. The condition is looked at before the clock, so a late
    // success still counts.
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return testing::AssertionFailure() << "heard only: " << heard;
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      frame();
    }
    return testing::AssertionSuccess();
  }

  std::string heard;
  bool active = true, background = false;
  kit::Signal<kit::Life>::Listening listening;
};

TEST_F(WindowTest, IsResizedAndHearsAClickWhereTheGameIsSeen) {
  hand("windowsize 960 400");
  ASSERT_TRUE(comes([&] { return view->getFrameSize() == Size(960, 400); }));
  // The design of 480 by 320 fits at the smaller scale, 400 / 320 = 1.25, so it is 600 wide with
  // (960 - 600) / 2 = 180 on each side. The click is at (280 - 180) / 1.25 = 80 across and (400 -
  // 300) / 1.25 = 80 up.
  EXPECT_EQ(view->getViewPortRect(), Rect(180, 0, 600, 400));
  hand("mousemove --window %1 280 300 click 1");
  EXPECT_TRUE(comes([&] { return heard == "began 80,80 ended 80,80 "; }));
}

TEST_F(WindowTest, LosesItsFingersWithTheFocusAndHearsTheClickThatBringsItBack) {
  hand("mousemove --window %1 100 220 mousedown 1");
  ASSERT_TRUE(comes([&] { return heard == "began 100,100 "; }));
  hand("windowfocus $NO_WINDOW");
  ASSERT_TRUE(comes([&] { return !active; }));
  EXPECT_EQ(std::exchange(heard, {}), "began 100,100 cancelled 100,100 ");
  // The finger was already cancelled, so letting go of the button must not add an "ended". The
  // click then does two things: it gives the focus back and is itself heard.
  hand("mouseup 1 mousemove --window %1 200 220 click 1");
  EXPECT_TRUE(comes([&] { return heard == "began 200,100 ended 200,100 "; }));
  EXPECT_TRUE(active);
}

TEST_F(WindowTest, RestsWhileItIsMinimised) {
  hand("windowminimize");
  ASSERT_TRUE(comes([&] { return background; }));
  const unsigned frames = director->getTotalFrames();
  // A frame may be asked for while the window rests, but it isn't counted.
  frame();
  EXPECT_EQ(director->getTotalFrames(), frames);
  hand("windowactivate");
  EXPECT_TRUE(comes([&] { return !background && active && director->getTotalFrames() > frames; }));
}

TEST_F(WindowTest, FillsTheScreenAndHasItsSizeAgain) {
  for (const Size& size : {Size(1280, 1024), Size(600, 400)}) {
    view = size.width == 600 ? GLViewImpl::createWithRect("window", {{}, size}) : GLViewImpl::createWithFullScreen("");
    director->setOpenGLView(view);
    // Asks the desktop as well as the view, since the view might believe in a size the window
    // doesn't have. The second round also shows that a full screen can be left again.
    const std::string geometry =
        "xdotool search --name '^tests$' getwindowgeometry | grep -q 'Geometry: " + std::to_string(int(size.width)) +
        "x" + std::to_string(int(size.height)) + "'";
    EXPECT_TRUE(comes([&] { return view->getFrameSize() == size && std::system(geometry.c_str()) == 0; }));
  }
}

TEST_F(WindowTest, TellsOnceWhyNoSoundCanBeHeard) {
  setenv("SDL_AUDIODRIVER", "misspelt", 1);
  testing::internal::CaptureStderr();
  for (int time = 0; time < 2; ++time) EXPECT_TRUE(kit::AudioOutput::shared().open());
  const std::string said = testing::internal::GetCapturedStderr();
  // The first line break is also the last character, so both openings together wrote exactly one
  // line. Opening succeeds in spite of the missing driver.
  EXPECT_TRUE(said.starts_with("no sound can be heard: ") && said.find('\n') == said.size() - 1) << said;
  unsetenv("SDL_AUDIODRIVER");
}
