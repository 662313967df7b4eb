#include "engine/label/fonts/BMFontConfiguration.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/foundation/base/RefPtr.h"
#include "tests/support/damage.h"

using namespace engine;

namespace {

class BMFontConfigurationTest : public testing::Test {
 protected:
  ~BMFontConfigurationTest() override { std::filesystem::remove(path); }

  BMFontConfiguration* parse(const std::string& bytes) {
    std::ofstream(path, std::ios::binary) << bytes;
    return BMFontConfiguration::create(path);
  }

  std::string path = std::filesystem::temp_directory_path() / ("font" + std::to_string(getpid()) + ".fnt");
};

std::string bytes(std::initializer_list<int> values) {
  std::string result;
  for (int value : values) result += char(value);
  return result;
}

const std::string binary = "BMF\3" + bytes({2, 2, 0, 0, 0, 44, 1}) + bytes({9, 1, 0, 0, 0, 7}) +
                           bytes({3, 6, 0, 0, 0}) + std::string("a.png\0", 6) + bytes({4, 20, 0, 0, 0}) +
                           bytes({65, 0, 0, 0, 10, 0, 20, 0, 30, 0, 40, 0, 0xFF, 0xFF, 2, 0, 31, 0, 0, 15}) +
                           bytes({5, 10, 0, 0, 0}) + bytes({65, 0, 0, 0, 86, 0, 0, 0, 0xFE, 0xFF});

}  // namespace

TEST_F(BMFontConfigurationTest, TextAndBinaryFormTellTheSame) {
  const std::string text =
      "info face=\"x\" padding=1,2,3,4\r\n"
      "common lineHeight=300 base=20\r\n"
      "page id=0 file=\"a.png\"\r\n"
      "chars count=2\r\n"
      "char id=65   x=10 y=20 width=30 height=40 xoffset=-1 yoffset=2 xadvance=31 page=0\r\n"
      "char id=66 x=10\r\n"
      "char id=65601 x=0 y=0 width=1 height=1 xoffset=0 yoffset=0 xadvance=1\r\n"
      "kernings count=1\r\n"
      "kerning first=65 second=86 amount=-2";
  for (const std::string& form : {text, binary}) {
    BMFontConfiguration* font = parse(form);
    ASSERT_TRUE(font);
    EXPECT_EQ(300, font->getCommonHeight());
    EXPECT_EQ(std::filesystem::path(path).parent_path() / "a.png", font->getAtlasName());
    ASSERT_EQ(1u, font->getLetters().size());
    const BMFontDef& letter = font->getLetters()[0];
    EXPECT_EQ(u'A', letter.letter);
    EXPECT_EQ(Rect(10, 20, 30, 40), letter.rect);
    EXPECT_EQ(-1, letter.xOffset);
    EXPECT_EQ(2, letter.yOffset);
    EXPECT_EQ(31, letter.xAdvance);
    EXPECT_EQ(-2, font->getKerning('A', 'V'));
    EXPECT_EQ(0, font->getKerning('V', 'A'));
  }
}

TEST_F(BMFontConfigurationTest, OneLineTellsThatOnlyOnePictureIsUsed) {
  const std::string page = "page id=0 file=\"a.png\"\n";
  const std::string twoPages = "BMF\3" + bytes({3, 12, 0, 0, 0}) + std::string("a.png\0b.png\0", 12);
  const std::pair<std::string, bool> cases[] = {{page, false}, {page + page, true}, {binary, false}, {twoPages, true}};
  for (const auto& [form, told] : cases) {
    testing::internal::CaptureStdout();
    parse(form);
    EXPECT_EQ(told, testing::internal::GetCapturedStdout().find("several pictures") != std::string::npos) << form;
  }
}

TEST_F(BMFontConfigurationTest, DamagedFilesEndEarly) {
  EXPECT_FALSE(parse(""));
  damage({binary.begin(), binary.end()}, [this](const std::vector<std::uint8_t>& damaged) {
    parse({damaged.begin(), damaged.end()});
  });
}
