/*
 * Plays effects and music through SimpleAudioEngine, and through the CDAudioManager and
 * CDSoundEngine beneath it, and judges by the rendered output as well as by the answers. Effects
 * are steered by the number playEffect returns, while there is one background music at a time.
 * Rendering alone is enough for most checks; the listener of the music's end and the loading of
 * buffers also get frames.
 */
#include "engine/audio/simple/SimpleAudioEngine.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/audio/simple/CDAudioInterruptTargetGroup.h"
#include "engine/audio/simple/CDAudioManager.h"
#include "engine/audio/simple/CDPropertyModifier.h"
#include "kit/files.h"
#include "tests/audio/AudioTest.h"

using namespace simpleaudio;
using support::listen;

namespace {

class SimpleAudio : public AudioTest {
 protected:
  // The engine ends before the base class closes the output and removes the sound files.
  void TearDown() override {
    SimpleAudioEngine::end();
    AudioTest::TearDown();
  }
  // Asks for the instance at each call, since tests end the engine and a kept reference could
  // outlive it.
  SimpleAudioEngine& audio() { return *SimpleAudioEngine::getInstance(); }
};

TEST_F(SimpleAudio, AnEffectIsHeardWithItsPitchPanAndGain) {
  // After the loop flag come pitch, pan and gain. Pitch 2 doubles the tone to 880 hertz, and pan
  // -1 puts it on the left.
  audio().playEffect(tone.c_str(), false, 2, -1, 0.5f);
  auto heard = listen(output.render(0.3));
  EXPECT_NEAR(heard.hertz, 880, 20);
  EXPECT_GT(heard.left, 0.1);
  EXPECT_LT(heard.right, heard.left / 4);
  const double half = heard.left;
  audio().stopAllEffects();
  audio().playEffect(tone.c_str(), false, 1, -1, 1);
  // The pan is unchanged and the gain goes from 0.5 to 1, so the left side must be twice as loud,
  // within a tenth of that.
  EXPECT_NEAR(listen(output.render(0.3)).left, half * 2, half * 0.2);
}

TEST_F(SimpleAudio, EffectsPlayTogetherAndAreSteeredOneByOne) {
  const unsigned first = audio().playEffect(tone.c_str(), true), second = audio().playEffect(tone.c_str(), true);
  EXPECT_NE(first, second);
  const double both = listen(output.render(0.3)).left;
  audio().pauseEffect(first);
  // This stretch is thrown away so that sound from before the pause does not count in the
  // measurement. The same is done after the later changes.
  output.render(0.1);
  const double one = listen(output.render(0.3)).left;
  EXPECT_LT(one, both * 0.8);
  audio().stopEffect(second);
  output.render(0.1);
  EXPECT_LT(listen(output.render(0.2)).left, 0.01);
  audio().resumeEffect(first);
  audio().resumeEffect(second);  // stopped: stays silent
  output.render(0.1);
  EXPECT_NEAR(listen(output.render(0.3)).left, one, one * 0.2);
}

TEST_F(SimpleAudio, TheThirtyThirdEffectTakesTheOldestSourceAlsoWhenItIsPaused) {
  const std::string high = support::writeTone(folder + "high.wav", 1, 2000);
  const unsigned first = audio().playEffect(tone.c_str(), true);
  std::set<unsigned> sources{first};
  // With the first, 32 effects loop at once, each on a source of its own.
  for (int i = 1; i < 32; ++i) sources.insert(audio().playEffect(tone.c_str(), true));
  EXPECT_EQ(sources.size(), 32u);
  audio().pauseAllEffects();
  output.render(0.1);
  // The new effect answers with the number of the first, whose source it took. Its 2000 hertz are
  // heard alone because the others are paused.
  EXPECT_EQ(audio().playEffect(high.c_str()), first);
  EXPECT_NEAR(listen(output.render(0.3)).hertz, 2000, 50);
}

TEST_F(SimpleAudio, WhatCannotPlaySaysSoAndMayPlayLater) {
  const std::string late = folder + "late.wav";
  // A file that is missing gives kCDSoundMuted and no music. Once it is written the same path
  // plays, so the failure is not remembered.
  EXPECT_EQ(audio().playEffect(late.c_str()), kCDSoundMuted);
  audio().playBackgroundMusic(late.c_str());
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
  support::writeTone(late, 1);
  EXPECT_NE(audio().playEffect(late.c_str()), kCDSoundMuted);
  audio().playBackgroundMusic(late.c_str());
  EXPECT_TRUE(audio().isBackgroundMusicPlaying());
  // Disabling refuses new effects and also silences the music that is playing.
  audio().setEnabled(false);
  EXPECT_EQ(audio().playEffect(late.c_str()), kCDSoundMuted);
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
}

TEST_F(SimpleAudio, MusicFollowsStopPauseAndResume) {
  audio().playBackgroundMusic(tone.c_str(), true);
  EXPECT_GT(listen(output.render(0.3)).left, 0.1);
  audio().pauseBackgroundMusic();
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
  audio().resumeBackgroundMusic();
  EXPECT_TRUE(audio().isBackgroundMusicPlaying());
  audio().stopBackgroundMusic(true);
  // Resume continues only what was paused; after a stop it must not bring the music back.
  audio().resumeBackgroundMusic();
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
  audio().playBackgroundMusic(tone.c_str(), false);
  output.render(1.2);
  audio().pauseBackgroundMusic();
  audio().resumeBackgroundMusic();  // it has ended: there is nothing to go on with
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
  // Volumes are held between 0 and 1: 1.5 becomes 1, and -1 becomes 0.
  audio().setBackgroundMusicVolume(1.5f);
  EXPECT_EQ(audio().getBackgroundMusicVolume(), 1);
  audio().setEffectsVolume(-1);
  EXPECT_EQ(audio().getEffectsVolume(), 0);
}

TEST_F(SimpleAudio, MusicThatIsOnlyPreloadedWaitsForPlay) {
  audio().preloadBackgroundMusic(tone.c_str());
  // Pause and resume must not start music that was loaded but never played. After a real play the
  // same pair does continue it.
  audio().pauseBackgroundMusic();
  audio().resumeBackgroundMusic();
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
  audio().playBackgroundMusic(tone.c_str());
  EXPECT_GT(listen(output.render(0.3)).left, 0.1);
  audio().pauseBackgroundMusic();
  audio().resumeBackgroundMusic();
  EXPECT_TRUE(audio().isBackgroundMusicPlaying());
}

TEST_F(SimpleAudio, TheListenerOfTheMusicsEndPlaysTheNextOrEndsTheEngine) {
  const std::string high = support::writeTone(folder + "high.wav", 0.3, 2000);
  int ends = 0;
  // The listener works on the engine that is calling it: the first end starts another piece, the
  // second ends the engine itself.
  CDAudioManager::sharedManager()->setBackgroundMusicCompletionListener([&] {
    if (++ends == 1)
      audio().playBackgroundMusic(high.c_str());
    else
      SimpleAudioEngine::end();
  });
  audio().playBackgroundMusic(tone.c_str());
  auto hear = [this](double seconds) {
    for (; seconds > 0; seconds -= 0.05) {
      output.render(0.05);
      frame();
    }
  };
  // The 1 second tone is over and about 0.2 of the 0.3 seconds of the next have passed, so the
  // short render below still catches its 2000 hertz.
  hear(1.2);
  EXPECT_EQ(ends, 1);
  EXPECT_NEAR(listen(output.render(0.1)).hertz, 2000, 50);
  hear(0.5);
  EXPECT_EQ(ends, 2);
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
}

TEST_F(SimpleAudio, OwnMusicStaysSilentBesideThatOfAnotherApplication) {
  kit::AudioSession::shared().setOtherAudioPlaying(true);
  audio().playBackgroundMusic(tone.c_str());
  EXPECT_FALSE(audio().willPlayBackgroundMusic());
  EXPECT_FALSE(audio().isBackgroundMusicPlaying());
  // The session is shared by the whole process, so the setting is taken back for the tests that
  // follow.
  kit::AudioSession::shared().setOtherAudioPlaying(false);
}

TEST_F(SimpleAudio, MutingIsSilentAndRemembersTheVolumesSetMeanwhile) {
  audio().setEffectsVolume(0.5f);
  audio().setMute(true);
  audio().playEffect(tone.c_str(), true);
  output.render(0.1);
  EXPECT_LT(listen(output.render(0.2)).left, 0.01);
  // Muting leaves the reported volume alone, and a volume set while muted holds once the sound is
  // back.
  EXPECT_EQ(audio().getEffectsVolume(), 0.5f);
  audio().setEffectsVolume(0.25f);
  audio().setMute(false);
  EXPECT_EQ(audio().getEffectsVolume(), 0.25f);
}

TEST_F(SimpleAudio, AnInterruptionAnswersEffectsWithNoSource) {
  std::vector<std::string> notices;
  auto listening = CDNotices().listen([&](const std::string& notice) { notices.push_back(notice); });
  // The effect is loaded beforehand, so the refusal below comes from the interruption and not from
  // the file.
  audio().preloadEffect(tone.c_str());
  kit::AudioSession::shared().interrupt(true);
  EXPECT_EQ(audio().playEffect(tone.c_str()), kCDNoSource);
  EXPECT_EQ(notices.back(), "kCDN_BadAlContext");
  kit::AudioSession::shared().interrupt(false);
  EXPECT_NE(audio().playEffect(tone.c_str()), kCDNoSource);
}

TEST_F(SimpleAudio, AKeptSourceIsTunedAndTakenByNoOtherSound) {
  engine::RefPtr<CDSoundSource> source = audio().soundSourceForFile(tone);
  ASSERT_TRUE(source);
  EXPECT_FLOAT_EQ(source->durationInSeconds(), 1);
  source->setLooping(true);
  source->play();
  // Forty effects are more than the 32 sources, so they must take sources from one another, but
  // not the kept one. stopAllEffects does reach it.
  for (int i = 0; i < 40; ++i) audio().playEffect(tone.c_str());
  audio().stopAllEffects();
  EXPECT_FALSE(source->isPlaying());
  source->play();
  CDSoundSourceFader fader(source, CDFloatInterpolator::Linear, 1, 0);
  // A quarter of the way from 1 to 0 is a gain of 0.75.
  fader.modify(0.25f);
  EXPECT_FLOAT_EQ(source->gain(), 0.75f);
  // With this set, reaching 1 stops the source as well as fading it out.
  fader.stopTargetWhenComplete = true;
  fader.modify(1);
  EXPECT_FALSE(source->isPlaying());
  // The RefPtr keeps the source object alive beyond its engine, so it can still be asked to play
  // and must answer false.
  SimpleAudioEngine::end();
  EXPECT_FALSE(source->play());  // its engine is gone
}

TEST_F(SimpleAudio, BuffersLoadBesideTheGame) {
  auto* engine = CDAudioManager::sharedManager()->soundEngine();
  // Each pair is a buffer number and its file. The missing file counts as done too, so progress
  // still reaches 1, but buffer 3 stays invalid.
  engine->loadBuffersAsynchronously({{70, tone}, {3, folder + "missing.wav"}});
  for (int i = 0; i < 500 && engine->asynchLoadProgress() < 1; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    frame();
  }
  EXPECT_EQ(engine->asynchLoadProgress(), 1);
  EXPECT_FLOAT_EQ(engine->bufferDurationInSeconds(70), 1);
  EXPECT_FALSE(engine->validateBufferId(3));
}

TEST(FloatInterpolator, FollowsItsCurves) {
  using I = CDFloatInterpolator;
  // Halfway, the falling exponential gives 10 * 2^-5 = 0.3125 and the rising one 0.3025, so the
  // two directions are not the same curve. At 1 the end value is reached.
  const struct {
    I::Type type;
    float start, end, at, value;
  } cases[] = {{I::Linear, 0, 10, 0.25f, 2.5f},
               {I::SCurve, 0, 10, 0.5f, 5},
               {I::Exponential, 0, 10, 0.5f, 0.3025f},
               {I::Exponential, 10, 0, 0.5f, 0.3125f},
               {I::Linear, 0, 10, 1, 10}};
  for (auto& each : cases) EXPECT_NEAR((I{each.type, each.start, each.end}.interpolate(each.at)), each.value, 1e-5);
}

TEST_F(SimpleAudio, TheSoundEngineFindsFilesOfTheGameAndTestsItsSources) {
  CDSoundEngine* sounds = CDAudioManager::sharedManager()->soundEngine();
  EXPECT_TRUE(sounds->getGainWorks());
  // The bundle is pointed at the test's folder so that the bare name tone.wav is found there. It
  // is put back afterwards, because it outlasts the test while the folder does not.
  kit::openBundle(folder, "tests");
  EXPECT_TRUE(sounds->loadBuffer(0, "tone.wav"));
  kit::openBundle(TEST_DATA, "tests");
}

}  // namespace
