#include "kit/files.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "kit/defaults.h"
#include "kit/plist.h"

namespace fs = std::filesystem;

namespace {

std::string read(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}
std::span<const std::uint8_t> bytes(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}
std::string withRoot(const std::string& content) { return "<plist version=\"1.0\">" + content + "</plist>"; }

}  // namespace

TEST(Files, AnAtomicWriteReplacesAllOrNothing) {
  const std::string folder = kit::documentsFolder() + "/atomic", path = folder + "/save";
  EXPECT_FALSE(kit::writeFileAtomically(path, bytes("lost"))) << "its folder is missing";
  fs::create_directories(folder);
  EXPECT_TRUE(kit::writeFileAtomically(path, bytes("first, and longer")));
  EXPECT_TRUE(kit::writeFileAtomically(path, bytes("second")));
  EXPECT_EQ(read(path), "second");
  EXPECT_FALSE(kit::writeFileAtomically(folder, bytes("x"))) << "a folder is no file";
  fs::create_symlink(path, folder + "/link");
  EXPECT_TRUE(kit::writeFileAtomically(folder + "/link", bytes("third")));
  EXPECT_EQ(read(path), "third") << "written through the link";
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 2) << "no temporary file is left";
}

TEST(Plist, ReadsKindsAsWrittenAndLeavesOutDatesAndData) {
  auto root =
      kit::readPlist(bytes("\xEF\xBB\xBF" + withRoot("<dict><key>on</key><true/><key>n</key><integer>-7</integer>"
                                                     "<key>r</key><real>0.1</real><key>when</key>"
                                                     "<date>2020-01-01T00:00:00Z</date><key>t &amp; u</key>"
                                                     "<array><string>&#228;</string><data>AAAA</data>"
                                                     "<string/></array></dict>")));
  ASSERT_TRUE(root && root->dictionary());
  const kit::Plist::Dictionary expected = {
      {"on", {true}},
      {"n", {std::int64_t(-7)}},
      {"r", {0.1}},
      {"t & u", {kit::Plist::Array{{std::string("ä")}, {std::string()}}}},
  };
  EXPECT_EQ(*root->dictionary(), expected);

  const std::string path = kit::documentsFolder() + "/copy.plist";
  ASSERT_TRUE(kit::writePlistFile(*root, path));
  EXPECT_EQ(kit::readPlistFile(path), root);
}

TEST(Plist, DamagedDocumentsAreNothing) {
  const std::string whole = withRoot("<dict><key>a</key><array><integer>1</integer></array></dict>");
  for (std::size_t length = 0; length < whole.size(); ++length) kit::readPlist(bytes(whole.substr(0, length)));
  for (const char* text : {"", "\xEF\xBB\xBF", "no list", "bplist00", "<plist><dict><key>a</dict></plist>"})
    EXPECT_FALSE(kit::readPlist(bytes(text))) << text;
  EXPECT_FALSE(kit::readPlistFile("/nowhere.plist"));
}

TEST(Defaults, SurviveARestartAndConvertBetweenKinds) {
  auto& defaults = kit::Defaults::standard();
  defaults.set("text", {std::string("42")});
  defaults.set("number", {std::int64_t(3)});
  defaults.set("real", {0.1});
  defaults.set("gone", {true});
  defaults.remove("gone");
  ASSERT_TRUE(defaults.synchronize());
  kit::openBundle(TEST_DATA, "tests");
  EXPECT_EQ(defaults.get("text")->toInteger(), 42);
  EXPECT_EQ(defaults.get("number")->toText(), "3");
  EXPECT_EQ(defaults.get("real")->toDouble(), 0.1);
  EXPECT_EQ(defaults.get("real")->toText(), "0.1");
  EXPECT_FALSE(defaults.get("gone"));
}
