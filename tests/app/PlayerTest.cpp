#include "app/Player.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/foundation/base/RefPtr.h"
#include "engine/renderer/image/Image.h"
#include "kit/files.h"

namespace {

class PlayerTest : public testing::Test {
 protected:
  ~PlayerTest() override { kit::openBundle(TEST_DATA, "tests"); }  // playing opens the game's

  static std::optional<LaunchConfig> read(std::vector<std::string> arguments) {
    std::vector<char*> pointers = {nullptr};
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    return LaunchConfig::read(int(pointers.size()), pointers.data());
  }
  const std::string games = TEST_DATA "/app/";

  static int playOneFrame(const std::string& game, std::string& output) {
    testing::internal::CaptureStdout();
    const int code = play(*read({game, "--frames", "1"}));
    output = testing::internal::GetCapturedStdout();
    return code;
  }
};

TEST_F(PlayerTest, AGameIsPlayedAndItsLastFrameSaved) {
  const std::string picture = std::filesystem::temp_directory_path() / "PlayerTest.png";
  EXPECT_EQ(
      0, play(*read({games + "game", "--size", "200x100", "--frames", "51", "--step", "0.02", "--capture", picture})));
  auto image = engine::RefPtr<engine::Image>::adopt(new engine::Image);
  ASSERT_TRUE(image->initWithImageFile(picture));
  ASSERT_EQ(200, image->getWidth());
  const auto red = [&](int x) { return image->getData()[(50 * 200 + x) * image->getDataLen() / (200 * 100)]; };
  EXPECT_EQ(0, red(10));
  EXPECT_EQ(255, red(110));
  std::filesystem::remove(picture);
}

TEST_F(PlayerTest, AGameThatCannotStartSaysWhy) {
  std::string logged;
  EXPECT_EQ(1, playOneFrame(games + "broken", logged));
  EXPECT_NE(logged.npos, logged.find(":1: no game today")) << logged;
  EXPECT_EQ(1, playOneFrame(games + "empty", logged));
  EXPECT_EQ(games + "empty has no main.lua: a game begins there\n", logged);
}

TEST_F(PlayerTest, TheCommandLineGoesBeforeTheGamesConfiguration) {
  auto config = read({games + "empty"});
  EXPECT_EQ("An empty game", config->name);
  EXPECT_EQ(engine::Size(300, 200), config->size);
  EXPECT_EQ("key sign", config->cipherKey + " " + config->cipherSign);
  EXPECT_EQ(engine::Size(64, 48.5f), read({games + "empty", "--size", "64x48.5"})->size);
  EXPECT_EQ("game", read({games + "game/"})->name);
}

TEST_F(PlayerTest, ArgumentsThatMakeNoSenseAreRefused) {
  const std::vector<std::vector<std::string>> cases = {
      {games + "missing"}, {games + "game", "another"}, {"--size", "10"},      {"--size", "0x5"},
      {"--frames", "x"},   {"--frames", "1.5"},         {"--frames"},          {"--step", "-1"},
      {"--capture"},       {"--unknown", "5"},          {"--size", "10x10px"}, {games + "game/main.lua"},
  };
  for (const auto& arguments : cases) EXPECT_FALSE(read(arguments)) << arguments.front() << ' ' << arguments.back();
}

}  // namespace
