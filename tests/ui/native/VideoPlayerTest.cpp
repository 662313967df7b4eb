/*
 * Plays a short film under a controlled clock and checks which picture is visible and which events
 * were reported. The tests let a given time pass and compare a string made of the colour letter
 * and the event numbers: 0 for playing, 1 for paused, 2 for stopped and 3 for the end. As the
 * colour changes with each second of film, the letter also tells the position. The last test lets
 * the clock run freely and polls instead.
 */
#include "engine/ui/native/VideoPlayer.h"

#include <chrono>
#include <thread>

#include "engine/platform/GLView.h"
#include "kit/drive.h"
#include "tests/ui/ScreenTest.h"

using namespace engine;
using experimental::ui::VideoPlayer;

namespace {

// A second each of red, green and blue, twice as wide as high, with a white band at the top.
constexpr const char* MOVIE = "ui/colors.webm";

class VideoPlayerTest : public ScreenTest {
 protected:
  VideoPlayerTest() {
    player->addEventListener(notes(""));
    player->setFileName(MOVIE);
  }

  // By its first letter; "." for black.
  std::string color(float x = 200, float y = 150) const {
    const std::pair<const char*, Color4B> known[] = {
        {"r", Color4B::RED}, {"g", Color4B::GREEN}, {"b", Color4B::BLUE}, {"w", Color4B::WHITE}, {".", Color4B::BLACK}};
    for (const auto& [letter, value] : known)
      if (isColor(value, pixel(x, y), 40)) return letter;
    return "?";
  }
  // The colour and the events after so long.
  std::string after(double seconds) {
    frame(seconds);
    return color() + takeEvents();
  }

  // Has to be declared before the player, because members are initialised in this order and the
  // player is added to it.
  ui::Layout* screen = add<ui::Layout>(scene, {0, 0, 480, 320});
  VideoPlayer* player = add<VideoPlayer>(screen, {100, 100, 200, 200});
};

TEST_F(VideoPlayerTest, ItShowsThePictureOfTheClockAndStartsAnewAfterItsEnd) {
  // The first picture is shown without playing, and time alone does not move it.
  EXPECT_EQ("r", after(5));
  player->play();
  // Playing begins with the next frame, not within the call.
  EXPECT_FALSE(player->isPlaying());
  EXPECT_EQ("r0", after(0.95));
  EXPECT_TRUE(player->isPlaying());
  // The position is 0.95 + 0.1 = 1.05, just into green. The next step reaches 2.95, still blue,
  // and 0.3 more passes the end at 3, where the last picture stays.
  EXPECT_EQ("g", after(0.1));
  EXPECT_EQ("b", after(1.9));
  EXPECT_EQ("b3", after(0.3));
  EXPECT_FALSE(player->isPlaying());
  EXPECT_EQ("b", after(1));
  player->play();
  EXPECT_EQ("r0", after(0.5));
}

TEST_F(VideoPlayerTest, EachChangeIsOneEvent) {
  // Before the first play there is nothing to pause, resume or stop, so no event comes.
  player->pause();
  player->resume();
  player->stop();
  EXPECT_EQ("r", after(0.5));
  player->play();
  player->play();
  EXPECT_EQ("r0", after(0.5));
  player->pause();
  player->pause();
  EXPECT_EQ("r1", after(5));
  tap(200, 150);
  // A tap toggles between playing and paused. The five paused seconds do not count, so the
  // position is 0.5 + 0.6 = 1.1.
  EXPECT_EQ("g0", after(0.6));
  tap(200, 150);
  EXPECT_EQ("g1", after(5));
  player->resume();
  EXPECT_EQ("g0", after(0.1));

  kit::drive::enterBackground();
  EXPECT_EQ("g1", after(5));
  kit::drive::enterForeground();
  EXPECT_EQ("g0", after(0.1));
  // Stopping also returns to the first picture.
  player->stop();
  EXPECT_EQ("r2", after(5));
}

TEST_F(VideoPlayerTest, ItSeeksWithinItsLength) {
  player->seekTo(2.5f);
  EXPECT_EQ("b", after(5));
  // NaN counts as the beginning, and a time beyond the end counts as the end, which finishes the
  // film if it is playing.
  player->seekTo(NAN);
  EXPECT_EQ("r", after(5));
  player->seekTo(1.8f);
  player->play();
  EXPECT_EQ("g0", after(0.1));
  EXPECT_EQ("b", after(0.2));
  player->seekTo(1e30f);
  EXPECT_EQ("b3", after(0.1));
  // A seek after the end is respected: the next play starts at 1 instead of at the beginning.
  player->seekTo(1);
  player->play();
  EXPECT_EQ("g0", after(0.1));
}

TEST_F(VideoPlayerTest, ItLiesWhereItsWidgetIs) {
  const auto column = [this] {
    // Reads upwards through the middle of the widget, with points just outside and just inside its
    // edges at 100 and 300.
    frame();
    return color(200, 97) + color(200, 103) + color(200, 200) + color(200, 240) + color(200, 297) + color(200, 303);
  };
  EXPECT_EQ(".rrrw.", column());
  for (const kit::Size& size : {kit::Size{1000, 480}, {480, 500}, {480, 320}}) {
    kit::drive::setScreen(size);
    EXPECT_EQ(".rrrw.", column()) << size.width;
    EXPECT_EQ(".rr.", color(97) + color(103) + color(297) + color(303)) << size.width;
  }
  player->setKeepAspectRatioEnabled(true);
  // At twice the width, the picture is 200 by 100 and centred, so it covers only 150 to 250 in
  // height.
  EXPECT_EQ("..rw..", column());

  screen->setBackGroundColorType(ui::Layout::BackGroundColorType::SOLID);
  screen->setBackGroundColor(Color3B::BLUE);
  player->setFullScreenEnabled(true);
  // Full screen gives 480 by 240, from 40 to 280. The bars above and below are black over the blue
  // layout, whereas the bars within the widget let the blue through.
  EXPECT_EQ("rrrw..", column());
  player->setFileName(MOVIE);
  // A new film ends full screen but keeps the aspect ratio.
  EXPECT_FALSE(player->isFullScreenEnabled());
  EXPECT_EQ("bbrwbb", column());
}

TEST_F(VideoPlayerTest, ItShowsAndTakesTouchesOnlyWhileItsWidgetWould) {
  listen(add(scene, {0, 0, 480, 320}));
  player->play();
  EXPECT_EQ("r0", after(0.1));
  screen->setVisible(false);
  tap(200, 150);
  // While its parent is hidden the player goes on playing but leaves the tap to the widget that
  // listens, and so is not paused by it.
  EXPECT_EQ(".t0 t2 click", after(0.1));
  screen->setVisible(true);
  player->setVisible(false);
  player->setFileName(MOVIE);
  EXPECT_FALSE(player->isPlaying());
  player->play();
  EXPECT_EQ(".0", after(0.1));
  player->setVisible(true);

  director->pushScene(Scene::create());
  frame();
  // Pushing a scene pauses the film, and returning to its scene resumes it.
  EXPECT_EQ(".1", after(5));
  director->popScene();
  frame();
  EXPECT_EQ("r0", after(0.1));
}

TEST_F(VideoPlayerTest, WhatWasPausedStaysSoWhenItsSceneComesBack) {
  // Runs `meanwhile` while the player's scene is covered, to tell what the game asked for from
  // what the scene change does. The last request decides: a resume made there takes effect on
  // return, and a pause made there keeps the film still.
  const auto leaveAndReturn = [this](const std::function<void()>& meanwhile) {
    director->pushScene(Scene::create());
    frames(2);
    meanwhile();
    director->popScene();
    frames(2);
  };
  player->play();
  EXPECT_EQ("r0", after(0.1));
  tap(200, 150);
  EXPECT_EQ("r1", after(0.1));
  leaveAndReturn([] {});
  EXPECT_EQ("r", after(5));
  leaveAndReturn([&] { player->resume(); });
  EXPECT_EQ("r0", after(0.1));
  leaveAndReturn([&] { player->pause(); });
  EXPECT_EQ("r1", after(5));
  player->resume();
  leaveAndReturn([] {});
  EXPECT_TRUE(player->isPlaying());
}

TEST_F(VideoPlayerTest, WhatCannotBePlayedIsOneLogLineAndEndsAtOnce) {
  const std::pair<const char*, const char*> cases[] = {{"setFileName", "missing.webm"},
                                                       {"setFileName", "ui/make.py"},
                                                       {"setURL", "no address"},
                                                       {"setURL", "nonsense://movie"},
                                                       {"setURL", "file:///missing.webm"}};
  player->setName("player");
  screen->setName("screen");
  run("player = scene:getChildByName('screen'):getChildByName('player')");
  for (const auto& [setter, address] : cases) {
    run(std::string("player:") + setter + "('" + address + "') player:play()");
    EXPECT_EQ(address, run("return player:getFileName()"));
    EXPECT_EQ(".3", after(0.1)) << address;
    // A second attempt ends again with 3 and without a 0, but must not log again, so the log still
    // holds one line.
    run("player:seekTo(1) player:stop() player:play()");
    EXPECT_EQ(".3", after(0.1)) << address;
    const std::string logged = scripts.takeLog();
    EXPECT_TRUE(logged.find(address) != logged.npos && logged.find('\n') == logged.npos) << logged;
  }
}

// The listener is set on the model and removes the copy, so cloning has to carry it over. The
// steps bring about 0, then 1 and 2, and finally 3, because seeking to 3 reaches the end of the
// film.
TEST_F(VideoPlayerTest, AnyOfItsEventsMayRemoveItOrItsClone) {
  for (int last = 0; last < 4; last++) {
    run("last = " + std::to_string(last) + R"(
        local model = ccexp.VideoPlayer:create()
        model:setURL('file://)" TEST_DATA R"(/ui/colors.webm')
        model:addEventListener(function(sender, event) if event == last then sender:removeFromParent() end end)
        copy = model:clone()
        scene:addChild(copy, 0, 'copy'))");
    const WeakPtr<Node> watched = scene->getChildByName("copy");
    for (const char* step : {"copy:play()", "copy:pause() copy:stop()", "copy:play() copy:seekTo(3)"}) {
      // Only the end event may wait until the last step, so for that case the copy must survive
      // the earlier ones.
      ASSERT_TRUE(watched || last < 3);
      if (watched) run(step);
      frames(2);
    }
    EXPECT_FALSE(watched) << last;
  }
}

TEST_F(VideoPlayerTest, WithAFreeClockItPlaysByItself) {
  kit::drive::releaseClock();
  director->startAnimation();
  std::string heard;
  // Polls until the colour and the events heard so far match, for at most 60 seconds. `heard`
  // grows across the calls, so each expectation includes the earlier events, and one event too
  // many makes the wait fail.
  const auto reaches = [&](const std::string& wanted) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (std::chrono::steady_clock::now() < limit) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      frame();
      heard += takeEvents();
      std::erase(heard, ' ');
      if (color() + heard == wanted) return true;
    }
    return false;
  };
  player->setFileName(MOVIE);
  player->seekTo(1.5f);
  ASSERT_TRUE(reaches("g")) << heard;
  player->seekTo(2.6f);
  ASSERT_TRUE(reaches("b")) << heard;
  player->play();
  ASSERT_TRUE(reaches("b03")) << heard;
  player->play();
  player->stop();
  // Stopping right after play, with no frame in between, adds only a 2 and no further 0.
  ASSERT_TRUE(reaches("r032")) << heard;
}

}  // namespace
