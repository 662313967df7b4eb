/*
 * Runs Lua against the bindings of AudioEngine and SimpleAudioEngine and compares what the scripts
 * return, as text. Values pass from one run to the next as Lua globals, while C++ moves the
 * loopback output and the frames between them.
 */
#include <filesystem>
#include <thread>

#include "kit/sound.h"
#include "tests/support/ScriptTest.h"
#include "tests/support/SoundFile.h"

namespace {

class AudioScript : public ScriptTest {
 protected:
  // The path goes to Lua as the global tone, which the scripts of the tests use.
  AudioScript() {
    std::filesystem::create_directories(folder);
    kit::AudioOutput::shared().useLoopback(44100);
    run("tone = '" + support::writeTone(folder + "tone.wav", 0.2) + "'");
  }
  ~AudioScript() override { std::filesystem::remove_all(folder); }
  std::string folder = testing::TempDir() + "audioscript." + std::to_string(getpid()) + "/";
};

TEST_F(AudioScript, AFinishCallbackHearsIdAndPathOnce) {
  // A right call adds 1 and a wrong one 9, so a total of 1 means exactly one call with the right
  // id and path.
  run("calls = 0; id = ccexp.AudioEngine:play2d(tone)"
      "ccexp.AudioEngine:setFinishCallback(id, function(i, path) calls = calls + (i == id and path == tone and 1 or 9) "
      "end)");
  for (int i = 0; i < 500 && run("return ccexp.AudioEngine:getState(id)") == "0"; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    frame(0.001);
  }
  for (int i = 0; i < 10; ++i) {
    kit::AudioOutput::shared().render(0.05);
    frame(0.06);
  }
  EXPECT_EQ(run("return calls"), "1");
}

TEST_F(AudioScript, AProfileReachesTheEngineAndEndsWithIt) {
  // The maximum is a whole number: 1.7 becomes 1, and the second play gets -1.
  EXPECT_EQ(run("p = ccexp.AudioProfile:new(); p.name = 'shots'; p.maxInstances = 1.7; p.minDelay = 0.25;"
                "a = ccexp.AudioEngine:play2d(tone, false, 1, p); b = ccexp.AudioEngine:play2d(tone, false, 1, p)"
                "return b .. ' ' .. p.maxInstances .. ' ' .. p.minDelay"),
            "-1 1 0.25");
  EXPECT_EQ(run("q = ccexp.AudioEngine:getProfile('shots'); return q.name"), "shots");
  run("ccexp.AudioEngine:endToLua()");
  // The profile behind q ended with the engine, so reading its name must raise a Lua error.
  EXPECT_EQ(run("return tostring(pcall(function() return q.name end))"), "false");
}

TEST_F(AudioScript, EffectsAndMusicPlayByName) {
  // The volume of 2 is held to 1.
  EXPECT_EQ(
      run("audio = cc.SimpleAudioEngine:getInstance(); audio:playBackgroundMusic(tone, true);"
          "audio:setEffectsVolume(2); return tostring(audio:isBackgroundMusicPlaying()) .. audio:getEffectsVolume()"),
      "true1");
  EXPECT_EQ(run("return audio:playEffect('missing.wav') == 0xFEEDBAB"), "true");
}

}  // namespace
