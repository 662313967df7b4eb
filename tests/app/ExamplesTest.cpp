// scripts/play-examples looks at what the examples show. Here a hand goes over each of them.
#include <algorithm>
#include <filesystem>

#include "tests/support/GameTest.h"
#include "tests/support/pages.h"

namespace {

std::vector<std::string> examples() {
  std::vector<std::string> names;
  for (const auto& folder : std::filesystem::directory_iterator(REPOSITORY "/examples"))
    if (std::filesystem::exists(folder.path() / "main.lua")) names.push_back(folder.path().filename());
  std::ranges::sort(names);
  return names;
}

class ExamplesTest : public GameTest, public testing::WithParamInterface<std::string> {};

TEST_P(ExamplesTest, TapsAndDragsEverywhereBringNoError) {
  useFilesOf("examples/" + GetParam());
  run("require 'main'");
  frames(4, 0.2);
  for (int i = 0; i < 40; ++i) {
    const float x = i % 2 ? 480 : i * 173 % 960, y = i * 97 % 640;
    touchBegan(x, y);
    if (i % 5 == 0) touchMoved(x + 60, y + 40);
    touchEnded(x, y);
    frame(0.2);
  }
  EXPECT_EQ("", scripts.takeLog());
}

INSTANTIATE_TEST_SUITE_P(Each, ExamplesTest, testing::ValuesIn(examples()),
                         [](const auto& info) { return asTestName(info.param); });

}  // namespace
