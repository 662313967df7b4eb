/*
 * Plays sounds through AudioEngine into a loopback output and checks the states, times, callbacks
 * and loudness that follow. Two clocks are moved by hand: output.render lets sound time pass, and
 * frame lets the director run, which is when finish callbacks arrive. Rendering without frames
 * therefore shows the moment in which a sound has ended but the game has not yet heard of it.
 * Decoding takes real time besides, so tests that need a playing sound first wait in settled.
 */
#include "engine/audio/engine/AudioEngine.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/director/Director.h"
#include "tests/audio/AudioTest.h"

using engine::experimental::AudioEngine;
using engine::experimental::AudioProfile;
using support::listen;

namespace {

class Audio : public AudioTest {
 protected:
  // The engine ends first, while the output and the folder that AudioTest::TearDown takes away
  // still exist.
  void TearDown() override {
    AudioEngine::end();
    AudioTest::TearDown();
  }
  // Sound runs at most one step of 0.05 ahead of the frames, so a callback comes close to the
  // moment its sound ends. Rounding in the countdown may add a step.
  void hear(double seconds) {  // sound and frames in step
    for (; seconds > 0; seconds -= 0.05) {
      output.render(0.05);
      frame(0.05f);
    }
  }
  // Waits at least 2 ms of real time per try, up to 1000 tries, but moves game time by at most
  // about one second and renders nothing, so the sound is still at its start on return. The result
  // is also false when decoding failed or the tries ran out.
  bool settled(int id) {  // decoded, one way or the other
    for (int i = 0; i < 1000 && AudioEngine::getState(id) == AudioEngine::INITIALIZING; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      frame(0.001);
    }
    return AudioEngine::getState(id) == AudioEngine::PLAYING;
  }
};

TEST_F(Audio, ASoundPlaysToItsEndAndItsCallbackStartsTheNext) {
  int next = -1, ended = -1;
  const int id = AudioEngine::play2d(tone, false, 0.5f);
  // The first sound already holds the only place when the limit comes. The play2d in the callback
  // succeeds only if that place is given up before the callback is called.
  AudioEngine::setMaxAudioInstance(1);
  AudioEngine::setFinishCallback(id, [&](int finished, const std::string& path) {
    ended = finished;
    EXPECT_EQ(path, tone);
    EXPECT_EQ(AudioEngine::getVolume(finished), 0.5f);  // still readable
    next = AudioEngine::play2d(tone);                   // though only one may play
  });
  ASSERT_TRUE(settled(id));
  EXPECT_FLOAT_EQ(AudioEngine::getDuration(id), 1);
  EXPECT_GT(listen(output.render(0.5)).left, 0.1);
  EXPECT_NEAR(AudioEngine::getCurrentTime(id), 0.5, 0.1);
  // With the 0.5 rendered above this makes 1.2 seconds, past the end of the 1 second tone. The
  // next sound is then about 0.2 seconds in and still playing.
  hear(0.7);
  EXPECT_EQ(ended, id);
  EXPECT_GT(next, id);
  // An id that has ended answers ERROR, so here it means finished, not failed.
  EXPECT_EQ(AudioEngine::getState(id), AudioEngine::ERROR);
  EXPECT_EQ(AudioEngine::getState(next), AudioEngine::PLAYING);
}

TEST_F(Audio, ALongFileIsStreamedLoopsAndSeeks) {
  const std::string longTone = support::writeTone(folder + "long.wav", 7, 440, 2);
  const int id = AudioEngine::play2d(longTone, true);
  ASSERT_TRUE(settled(id));
  // The file lasts 7 seconds, and a seek to the very end is refused.
  EXPECT_FALSE(AudioEngine::setCurrentTime(id, 7));
  EXPECT_TRUE(AudioEngine::setCurrentTime(id, 6.8f));
  // From 6.8, half a second leads to 7.3, which the loop turns into 0.3.
  hear(0.5);
  EXPECT_EQ(AudioEngine::getState(id), AudioEngine::PLAYING);
  EXPECT_NEAR(AudioEngine::getCurrentTime(id), 0.3, 0.11);
  AudioEngine::setLoop(id, false);
  AudioEngine::setCurrentTime(id, 6.9f);
  // Without the loop, 6.9 plus 1 second passes the end, and the id is gone.
  hear(1);
  EXPECT_EQ(AudioEngine::getState(id), AudioEngine::ERROR);
}

TEST_F(Audio, AFileWithoutSoundEndsItsIdWithTheCallbackAndIsReadAgainNextTime) {
  const std::string path = folder + "broken.wav";
  std::ofstream(path) << "nothing to hear";
  // Two ids wait for the same file. Both must fail, yet only the first has a callback, so one call
  // is expected.
  const int first = AudioEngine::play2d(path), second = AudioEngine::play2d(path);
  int calls = 0;
  AudioEngine::setFinishCallback(first, [&](int, const std::string&) { ++calls; });
  EXPECT_FALSE(settled(first));
  EXPECT_FALSE(settled(second));
  EXPECT_EQ(calls, 1);
  // The same path now holds a real tone. It plays only if the failure was not remembered.
  support::writeTone(path, 1);
  EXPECT_TRUE(settled(AudioEngine::play2d(path)));
}

TEST_F(Audio, ASoundWhoseFileHasGoneSinceTheLastTimeEndsWithItsCallback) {
  const std::string path = support::writeTone(folder + "long.wav", 13);
  ASSERT_TRUE(settled(AudioEngine::play2d(path)));
  std::filesystem::remove(path);
  // The path exists again but holds no sound. A play that relies on what the first one learned
  // must still end and call back instead of staying in PLAYING.
  std::ofstream(path) << "something else";
  bool ended = false;
  const int id = AudioEngine::play2d(path);
  AudioEngine::setFinishCallback(id, [&](int, const std::string&) { ended = true; });
  hear(0.2);
  EXPECT_TRUE(ended);
  EXPECT_EQ(AudioEngine::getState(id), AudioEngine::ERROR);
}

TEST_F(Audio, ProfilesLimitNumberAndPace) {
  // At most 2 at a time and no delay: the third play is refused, and stopping one makes room at
  // once, without a frame in between.
  AudioProfile profile{"shots", 2, 0};
  const int first = AudioEngine::play2d(tone, false, 1, &profile);
  EXPECT_EQ(AudioEngine::getProfile(first), AudioEngine::getProfile("shots"));
  AudioEngine::play2d(tone, false, 1, &profile);
  EXPECT_EQ(AudioEngine::play2d(tone, false, 1, &profile), AudioEngine::INVALID_AUDIO_ID);
  AudioEngine::stop(first);
  EXPECT_NE(AudioEngine::play2d(tone, false, 1, &profile), AudioEngine::INVALID_AUDIO_ID);

  // A maximum of 0 sets no limit, so only the delay of 0.5 counts. The try at 0.2 is refused and
  // the one at 0.6 accepted, though just 0.4 has passed since the refusal: a refused play does not
  // restart the delay.
  AudioProfile slow{"slow", 0, 0.5};
  EXPECT_NE(AudioEngine::play2d(tone, false, 1, &slow), AudioEngine::INVALID_AUDIO_ID);
  frame(0.2f);
  EXPECT_EQ(AudioEngine::play2d(tone, false, 1, &slow), AudioEngine::INVALID_AUDIO_ID);
  frame(0.4f);
  EXPECT_NE(AudioEngine::play2d(tone, false, 1, &slow), AudioEngine::INVALID_AUDIO_ID);
}

TEST_F(Audio, AfterTheEndOldIdsSteerNothing) {
  const int id = AudioEngine::play2d(tone, true);
  ASSERT_TRUE(settled(id));
  AudioEngine::end();
  const int fresh = AudioEngine::play2d(tone, true);
  // Ids go on counting across end(), so an old id can never name a new sound, and the stop below
  // must do nothing.
  EXPECT_GT(fresh, id);
  ASSERT_TRUE(settled(fresh));
  AudioEngine::stop(id);
  EXPECT_EQ(AudioEngine::getState(fresh), AudioEngine::PLAYING);
}

TEST_F(Audio, AFinishCallbackMayEndTheEngineAndBeginAnew) {
  const int ids[] = {AudioEngine::play2d(tone), AudioEngine::play2d(tone), AudioEngine::play2d(tone, true)};
  for (int id : ids) ASSERT_TRUE(settled(id));
  int calls = 0, next = -1;
  // The first two tones end in the same step while the third loops. Whichever callback comes first
  // ends the engine, and the other must then stay silent.
  for (int id : ids)
    AudioEngine::setFinishCallback(id, [&](int, const std::string&) {
      ++calls;
      AudioEngine::end();
      next = AudioEngine::play2d(tone, true);
    });
  hear(1.2);
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(settled(next));
  for (int id : ids) EXPECT_EQ(AudioEngine::getState(id), AudioEngine::ERROR);
}

TEST_F(Audio, NewSoundsAreHeardWhileTheDirectorIsPausedHoweverMany) {
  director->pause();
  const std::string click = support::writeTone(folder + "click.wav", 0.1);
  // Each click of 0.1 gets 0.15 of output, so it is over before the next begins. If ended sounds
  // kept their places until the director resumes, a row of 40 could use them up.
  for (int i = 0; i < 40; ++i) {
    const int id = AudioEngine::play2d(click);
    EXPECT_TRUE(settled(id)) << i;
    EXPECT_GT(listen(output.render(0.05)).left, 0.1) << i;
    output.render(0.1);
  }
}

TEST_F(Audio, InAPauseOfTheGameCallbacksWaitButKeepNoPlace) {
  AudioEngine::setMaxAudioInstance(3);
  const std::string click = support::writeTone(folder + "click.wav", 0.1);
  std::string ended;
  const auto play = [&](char name) {
    const int id = AudioEngine::play2d(click);
    EXPECT_TRUE(settled(id)) << name;
    AudioEngine::setFinishCallback(id, [&ended, name](int, const std::string&) { ended += name; });
    return id;
  };
  director->pause();
  const int first = play('a'), second = play('b'), third = play('c');
  // The three clicks end here, but their callbacks wait for the director. Their places are free
  // all the same, or d, e and f could not play under the limit of 3.
  output.render(0.2);
  for (char name : {'d', 'e', 'f'}) play(name);
  // Stopping an ended sound drops its waiting callback, and setting a new one replaces the old. So
  // a is missing from the result and b appears as B.
  AudioEngine::stop(first);
  AudioEngine::setFinishCallback(second, [&](int, const std::string&) { ended += 'B'; });
  EXPECT_EQ("", ended);
  director->resume();
  hear(0.3);
  EXPECT_EQ("Bcdef", ended);
  EXPECT_EQ(AudioEngine::ERROR, AudioEngine::getState(third));
}

TEST_F(Audio, AFinishCallbackMayDoAnythingToTheOthers) {
  const std::string click = support::writeTone(folder + "click.wav", 0.1);
  std::ofstream(folder + "broken.wav") << "nothing to hear";
  const std::function<void()> cases[] = {
      [] { AudioEngine::stopAll(); },
      [&] { AudioEngine::uncache(click); },
      [] { AudioEngine::uncacheAll(); },
      [] { AudioEngine::end(); },
  };
  for (const auto& work : cases) {
    int calls = 0, next = 0;
    // Nothing is rendered while the three start, so they end in the same step of hear. The first
    // callback removes the other two by whichever means the case tries, hence one call.
    for (int i = 0; i < 3; ++i) {
      const int id = AudioEngine::play2d(click);
      ASSERT_TRUE(settled(id));
      AudioEngine::setFinishCallback(id, [&](int, const std::string&) {
        ++calls;
        work();
        AudioEngine::play2d(folder + "broken.wav");
        next = AudioEngine::play2d(click, true);
      });
    }
    hear(0.3);
    EXPECT_EQ(1, calls);
    EXPECT_TRUE(settled(next));
    // The last sound loops and would otherwise play on into the next case.
    AudioEngine::stopAll();
  }
}

TEST_F(Audio, WhatHasEndedStaysEndedWhenAllIsPausedAndResumed) {
  const std::string longTone = support::writeTone(folder + "long.wav", 13);
  for (const std::string& path : {tone, longTone})
    for (double wait : {0.1, 0.15, 0.3}) {
      const int id = AudioEngine::play2d(path);
      ASSERT_TRUE(settled(id));
      // With 0.1 left, the waits of 0.1, 0.15 and 0.3 stop at the end or beyond it.
      AudioEngine::setCurrentTime(id, AudioEngine::getDuration(id) - 0.1f);
      int ends = 0;
      AudioEngine::setFinishCallback(id, [&](int, const std::string&) { ++ends; });
      // No frame runs before pauseAll, so the engine pauses and resumes a sound whose end it has
      // not yet handled. Resuming must neither start it again nor lose or repeat its callback.
      output.render(wait);
      AudioEngine::pauseAll();
      AudioEngine::resumeAll();
      output.render(0.1);
      EXPECT_LT(listen(output.render(0.3)).left, 0.01) << path << wait;
      frames(3, 0.06);
      EXPECT_EQ(ends, 1) << path << wait;
    }
}

TEST_F(Audio, PausedSoundsKeepTheirTime) {
  const int id = AudioEngine::play2d(tone);
  ASSERT_TRUE(settled(id));
  output.render(0.3);
  AudioEngine::pauseAll();
  // Two seconds would outlast the tone if it were not paused.
  output.render(2);
  hear(0.1);
  EXPECT_EQ(AudioEngine::getState(id), AudioEngine::PAUSED);
  EXPECT_NEAR(AudioEngine::getCurrentTime(id), 0.3, 0.06);
  AudioEngine::resumeAll();
  EXPECT_GT(listen(output.render(0.3)).left, 0.1);
}

}  // namespace
