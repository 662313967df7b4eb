// The Lua on the pages of docs/ is true: each block is quoted from an example, or runs by itself in a scene, with the
// files of its page's example and numbers.lua.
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

std::vector<fs::path> pages() {
  std::vector<fs::path> pages;
  for (const auto& file : fs::recursive_directory_iterator(REPOSITORY "/docs"))
    if (file.path().extension() == ".md") pages.push_back(file.path());
  std::ranges::sort(pages);
  return pages;
}

struct Block {
  fs::path page;
  int number;
  std::string code;
};

std::vector<Block> blocksOfTheirOwn() {
  std::string examples;
  for (const auto& file : fs::recursive_directory_iterator(REPOSITORY "/examples"))
    if (file.path().extension() == ".lua") examples += withoutIndents(textOf(file.path()));

  std::vector<Block> blocks;
  for (const fs::path& page : pages()) {
    int number = 0;
    for (const std::string& code : luaBlocksOf(page)) {
      ++number;
      if (examples.find(withoutIndents(code)) == examples.npos) blocks.push_back({page, number, code});
    }
  }
  return blocks;
}

class DocsTest : public GameTest, public testing::WithParamInterface<Block> {};

TEST_P(DocsTest, ABlockThatIsNoQuoteRuns) {
  useFilesOf("docs/reference");  // numbers.lua
  useFilesOf("examples/" + GetParam().page.stem().string());
  run(GetParam().code);
  frames(30, 0.1);
  EXPECT_EQ("", scripts.takeLog()) << GetParam().code;
}

INSTANTIATE_TEST_SUITE_P(Pages, DocsTest, testing::ValuesIn(blocksOfTheirOwn()), [](const auto& info) {
  const fs::path& page = info.param.page;
  const std::string folder = page.parent_path().stem();
  return asTestName(folder + "_" + page.stem().string()) + "_" + std::to_string(info.param.number);
});

TEST(DocsLinks, EachLeadsToAFile) {
  std::vector<fs::path> all = pages();
  all.push_back(REPOSITORY "/README.md");
  const std::regex link(R"((?:\]\(|src=")([\w./-]+)[)#"])");
  for (const fs::path& page : all) {
    const std::string text = std::regex_replace(textOf(page), std::regex("`[^`\n]*`"), "");  // code is no link
    for (std::sregex_iterator each(text.begin(), text.end(), link), end; each != end; ++each)
      EXPECT_TRUE(fs::exists(page.parent_path() / each->str(1))) << page << " leads to " << each->str(1);
  }
}

}  // namespace
