// The Lua on the pages of docs/ is true: each block is quoted from an example, or runs by itself in a scene, with the
// files of its page's example.
#include <algorithm>
#include <filesystem>
#include <regex>

#include "tests/support/GameTest.h"
#include "tests/support/pages.h"

namespace fs = std::filesystem;

namespace {

std::string withoutIndents(const std::string& code) {
  std::string lines = "\n";
  for (const char letter : code)
    if (letter != ' ' || lines.back() != '\n') lines += letter;
  return lines;
}

struct Block {
  std::string page;  // "sprites"
  int number;
  std::string code;
};

std::vector<Block> blocksOfTheirOwn() {
  std::string examples;
  for (const auto& file : fs::recursive_directory_iterator(REPOSITORY "/examples"))
    if (file.path().extension() == ".lua") examples += withoutIndents(textOf(file.path()));

  std::vector<Block> blocks;
  for (const auto& file : fs::directory_iterator(REPOSITORY "/docs")) {
    if (file.path().extension() != ".md") continue;
    int number = 0;
    for (const std::string& code : luaBlocksOf(file.path())) {
      ++number;
      if (examples.find(withoutIndents(code)) == examples.npos) blocks.push_back({file.path().stem(), number, code});
    }
  }
  std::ranges::stable_sort(blocks, {}, &Block::page);
  return blocks;
}

class DocsTest : public GameTest, public testing::WithParamInterface<Block> {};

TEST_P(DocsTest, ABlockThatIsNoQuoteRuns) {
  useFilesOf("examples/" + GetParam().page);
  run(GetParam().code);
  frames(30, 0.1);
  EXPECT_EQ("", scripts.takeLog()) << GetParam().code;
}

INSTANTIATE_TEST_SUITE_P(Pages, DocsTest, testing::ValuesIn(blocksOfTheirOwn()), [](const auto& info) {
  return asTestName(info.param.page) + "_" + std::to_string(info.param.number);
});

TEST(DocsLinks, EachLeadsToAFile) {
  std::vector<fs::path> pages = {REPOSITORY "/README.md"};
  for (const auto& file : fs::directory_iterator(REPOSITORY "/docs"))
    if (file.path().extension() == ".md") pages.push_back(file.path());
  const std::regex link(R"((?:\]\(|src=")([\w./-]+)[)#"])");
  for (const fs::path& page : pages) {
    const std::string text = textOf(page);
    for (std::sregex_iterator each(text.begin(), text.end(), link), end; each != end; ++each)
      EXPECT_TRUE(fs::exists(page.parent_path() / each->str(1))) << page << " leads to " << each->str(1);
  }
}

}  // namespace
