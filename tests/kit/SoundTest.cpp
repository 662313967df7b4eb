#include "kit/sound.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "kit/drive.h"
#include "kit/pcm.h"
#include "kit/stream.h"
#include "tests/renderer/image/samples.h"
#include "tests/support/SoundFile.h"

using kit::AudioOutput;
using support::listen;

namespace {

class Sound : public testing::Test {
 protected:
  void SetUp() override {
    std::filesystem::create_directories(folder);
    output.useLoopback(44100);
  }
  void TearDown() override {
    output.close();
    std::filesystem::remove_all(folder);
  }
  std::string folder = testing::TempDir() + "sound." + std::to_string(getpid()) + "/";
  AudioOutput& output = AudioOutput::shared();
};

TEST_F(Sound, SamplesOfFloatsAreScaledAndClipped) {
  samples::Writer file;
  file.text("RIFF").u32(36 + 20).text("WAVEfmt ").u32(16).u16(3, 1).u32(8000, 32000).u16(4, 32).text("data").u32(20);
  for (float sample : {0.5f, -0.25f, 3.f, -1e30f, NAN}) file.u32(std::bit_cast<std::uint32_t>(sample));
  std::ofstream(folder + "floats.wav") << std::string(file.bytes.begin(), file.bytes.end());
  std::vector<std::int16_t> heard(5);
  ASSERT_EQ(5, kit::PcmReader::open(folder + "floats.wav")->read(heard.data(), 5));
  EXPECT_EQ((std::vector<std::int16_t>{16384, -8192, 32767, -32768, 0}), heard);
}

TEST_F(Sound, AnMp3OfVariableRateAndUnknownLengthIsReadToItsEnd) {
  const auto silence = [](int kilobits, unsigned index) {  // one frame
    const unsigned header = 0xFFFB00C4 | index << 12;
    std::string frame(std::size_t(144000 * kilobits / 44100), '\0');
    for (std::size_t i = 0; i < 4; ++i) frame[i] = char(header >> (24 - 8 * i));
    return frame;
  };
  std::ofstream file(folder + "a.mp3");
  for (int i = 0; i < 210; ++i) file << (i < 10 ? silence(320, 14) : silence(32, 1));
  file.close();
  auto reader = kit::PcmReader::open(folder + "a.mp3");
  ASSERT_TRUE(reader);
  EXPECT_EQ(0, reader->frames());
  reader->measure();
  EXPECT_EQ(210 * 1152, reader->frames());
  reader = kit::PcmReader::open(folder + "a.mp3");
  for (std::int64_t first : {0, 200'000}) {
    ASSERT_TRUE(reader->seek(first));
    std::vector<std::int16_t> samples(4096);
    std::int64_t total = first;
    while (const auto count = reader->read(samples.data(), 4096)) total += count;
    EXPECT_EQ(210 * 1152, total);
    EXPECT_EQ(210 * 1152, reader->frames());
  }
}

TEST_F(Sound, MusicLoopsWithoutAGapAlsoFromItsLastMomentOn) {
  const struct { double length, loopsFrom; } cases[] = {{0.33, 0}, {0.5, 0.42}, {0.05, 0.02}};
  for (const auto& [length, loopsFrom] : cases) {
    auto player = kit::MusicPlayer::open(support::writeTone(folder + "a.wav", length, 440));
    ASSERT_TRUE(player);
    player->setLoops(loopsFrom ? 0 : -1);
    player->play();
    output.render(loopsFrom ? loopsFrom : 0.2);
    player->setLoops(-1);
    for (int i = 0; i < 60; ++i) {  // a gap would show as a quieter slice
      EXPECT_GT(listen(output.render(0.03)).left, 0.19) << length << ' ' << i;
      EXPECT_LE(player->time(), length);
    }
    EXPECT_NEAR(listen(output.render(1)).hertz, 440, 20) << length;
    EXPECT_TRUE(player->playing());
  }
}

TEST_F(Sound, MusicEndsAfterItsLoopsAndStaysAtItsDuration) {
  auto player = kit::MusicPlayer::open(support::writeTone(folder + "a.wav", 0.5));
  player->setLoops(1);
  player->play();
  output.render(0.9);
  EXPECT_TRUE(player->playing());
  EXPECT_NEAR(player->time(), 0.4, 0.1);
  output.render(0.4);
  EXPECT_FALSE(player->playing());
  EXPECT_NEAR(player->time(), 0.5, 0.001);
  player->play();  // once more from the beginning
  output.render(0.2);
  EXPECT_NEAR(player->time(), 0.2, 0.1);
}

TEST_F(Sound, SeekingAndPausingMoveTheTime) {
  auto player = kit::MusicPlayer::open(support::writeTone(folder + "a.wav", 3));
  player->play();
  player->setTime(2);
  output.render(0.25);
  const double now = player->time();
  EXPECT_NEAR(now, 2.25, 0.06);
  player->play();  // it does
  EXPECT_EQ(player->time(), now);
  player->pause();
  output.render(0.1);  // newer releases of OpenAL fade out
  EXPECT_LT(listen(output.render(0.5)).left, 0.001);
  EXPECT_NEAR(player->time(), now, 0.06);
  player->play();
  EXPECT_GT(listen(output.render(0.5)).left, 0.1);
}

TEST_F(Sound, AnInterruptionSilencesAndEverythingGoesOnAfterIt) {
  auto player = kit::MusicPlayer::open(support::writeTone(folder + "a.wav", 3));
  player->play();
  output.render(0.1);
  kit::AudioSession::shared().interrupt(true);
  EXPECT_EQ(listen(output.render(1)).left, 0);
  EXPECT_FALSE(kit::AudioSession::shared().setActive(true));
  kit::AudioSession::shared().interrupt(false);
  EXPECT_GT(listen(output.render(0.2)).left, 0.1);
  EXPECT_LT(player->time(), 0.5);
}

TEST_F(Sound, WhatIsSteeredDuringAnInterruptionHoldsAfterIt) {
  const std::string tone = support::writeTone(folder + "a.wav", 3);
  auto stopped = kit::MusicPlayer::open(tone);
  stopped->play();
  output.render(0.1);
  kit::AudioSession::shared().interrupt(true);
  stopped->stop();
  auto started = kit::MusicPlayer::open(tone);
  started->play();
  started->setTime(1);
  EXPECT_EQ(listen(output.render(0.2)).left, 0);
  kit::AudioSession::shared().interrupt(false);
  EXPECT_GT(listen(output.render(0.2)).left, 0.1);
  EXPECT_NEAR(started->time(), 1.2, 0.06);
  started->stop();
  output.render(0.1);
  EXPECT_LT(listen(output.render(0.2)).left, 0.01);
}

TEST_F(Sound, InTheBackgroundSoundWaits) {
  auto player = kit::MusicPlayer::open(support::writeTone(folder + "a.wav", 3));
  player->play();
  output.render(0.1);
  kit::drive::enterBackground();
  EXPECT_EQ(listen(output.render(1)).left, 0);
  kit::drive::enterForeground();
  EXPECT_GT(listen(output.render(0.2)).left, 0.1);
  EXPECT_LT(player->time(), 0.5);
}

TEST_F(Sound, TheSoundCardGetsWhatIsMixed) {
  const std::string heard = folder + "heard";  // a card that writes down what it gets
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  output.close();
  auto player = kit::MusicPlayer::open(support::writeTone(folder + "a.wav", 0.3));
  player->play();
  while (!player->finished()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  player = nullptr;
  output.close();
  for (const char* name : {"SDL_AUDIODRIVER", "SDL_DISKAUDIOFILE"}) unsetenv(name);
  std::vector<std::int16_t> samples(std::filesystem::file_size(heard) / 2);
  std::ifstream(heard).read(reinterpret_cast<char*>(samples.data()), std::streamsize(2 * samples.size()));
  const auto first = std::ranges::find_if(samples, [](std::int16_t sample) { return sample > 1000; });
  ASSERT_GE(samples.end() - first, 24000);
  EXPECT_NEAR(440, listen({first, first + 24000}).hertz, 10);
}

std::unique_ptr<kit::MusicPlayer> playsToTheEnd;  // ends after all that came later, the device among them

TEST_F(Sound, AProgramMayExitInTheMiddleOfASound) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const std::string tone = support::writeTone(folder + "a.wav", 3);
  const auto exits = [&] {
    output.close();
    playsToTheEnd = kit::MusicPlayer::open(tone);
    playsToTheEnd->play();
    std::filesystem::remove_all(folder);  // nobody else will
    std::exit(0);
  };
  EXPECT_EXIT(exits(), testing::ExitedWithCode(0), "");
}

TEST_F(Sound, ADeviceOnWhichNobodyPlaysYetIsSilent) {
  ASSERT_TRUE(output.open());
  EXPECT_EQ(std::vector<std::int16_t>(8820), output.render(0.1));
}

TEST_F(Sound, FilesWithoutSoundOpenNothing) {
  std::ofstream(folder + "text.wav") << "no sound at all";
  EXPECT_FALSE(kit::MusicPlayer::open(folder + "text.wav"));
  EXPECT_FALSE(kit::MusicPlayer::open(folder + "missing.wav"));
  EXPECT_FALSE(kit::MusicPlayer::open(folder));
}

}  // namespace
