// For tests of sounds: the output is heard by the test alone, and there is a second of a tone.
#pragma once
#include <unistd.h>

#include <filesystem>
#include <string>

#include "kit/sound.h"
#include "tests/support/EngineTest.h"
#include "tests/support/SoundFile.h"

class AudioTest : public EngineTest {
 protected:
  void SetUp() override {
    EngineTest::SetUp();
    std::filesystem::create_directories(folder);
    output.useLoopback(44100);
    tone = support::writeTone(folder + "tone.wav", 1);
  }
  void TearDown() override {
    output.close();
    std::filesystem::remove_all(folder);
    EngineTest::TearDown();
  }

  std::string folder = testing::TempDir() + "audio." + std::to_string(getpid()) + "/", tone;
  kit::AudioOutput& output = kit::AudioOutput::shared();
};
