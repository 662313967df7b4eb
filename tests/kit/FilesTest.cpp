#include "kit/files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <set>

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

// A binary list of so many arrays, each of which names the next one so many times.
std::string binaryChain(int arrays, int times) {
  std::string file = "bplist00", offsets;
  const auto wide = [](std::size_t number) { return std::string{char(number >> 8), char(number)}; };
  for (int i = 1; i <= arrays; ++i) {
    offsets += wide(file.size());
    file += char(0xA0 + (i < arrays ? times : 0));
    for (int item = 0; i < arrays && item < times; ++item) file += wide(i);
  }
  const std::string zeros(6, 0);
  return file + offsets + zeros + "\2\2" + zeros + wide(arrays) + zeros + wide(0) + zeros + wide(file.size());
}

std::string repeated(const std::string& text, int times) {
  std::string all;
  while (times--) all += text;
  return all;
}

class SettingsFile : public testing::Test {
 protected:
  SettingsFile() { fs::create_directories(folder); }
  ~SettingsFile() override {
    kit::openBundle(TEST_DATA, "tests");
    fs::remove_all(folder);
  }
  static std::string startAndSave() {  // answers what was said
    testing::internal::CaptureStderr();
    kit::openBundle(TEST_DATA, "settings");
    kit::Defaults::standard().set("new", {true});
    kit::Defaults::standard().synchronize();
    return testing::internal::GetCapturedStderr();
  }
  const std::string folder = getenv("XDG_DATA_HOME") + std::string("/settings"), path = folder + "/Settings.plist";
};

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

TEST(Files, WritesThatAreKilledDoNotPileUp) {
  const std::string folder = kit::documentsFolder() + "/killed", path = folder + "/save";
  fs::create_directories(folder);
  const auto dieWhileWriting = [&] {
    const rlimit none = {0, 0}, few = {3, 3};
    setrlimit(RLIMIT_CORE, &none);
    setrlimit(RLIMIT_FSIZE, &few);
    std::signal(SIGXFSZ, SIG_DFL);
    kit::writeFileAtomically(path, bytes("never whole"));
  };
  for (int i = 0; i < 3; ++i) EXPECT_EXIT(dieWhileWriting(), testing::KilledBySignal(SIGXFSZ), "");
  EXPECT_TRUE(kit::writeFileAtomically(path, bytes("ok")));
  EXPECT_EQ(read(path), "ok");
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1);
}

TEST(Files, APipeOrADeviceIsNotReplacedByAFile) {
  const std::string pipe = kit::documentsFolder() + "/pipe", link = kit::documentsFolder() + "/output";
  ASSERT_EQ(0, mkfifo(pipe.c_str(), 0600));
  fs::create_symlink(pipe, link);
  for (const std::string& path : {pipe, link}) EXPECT_FALSE(kit::writeFileAtomically(path, bytes("picture"))) << path;
  EXPECT_TRUE(fs::is_fifo(pipe));
  EXPECT_TRUE(fs::is_symlink(link));
  fs::remove(pipe);
  fs::remove(link);
}

TEST(Files, AReplacementWhoseDraftWasReplacedFails) {
  const std::string path = kit::documentsFolder() + "/drafted", draft = path + ".unfinished0";
  kit::writeFileAtomically(path, bytes("old"));
  auto replacement = kit::FileReplacement::begin(path);
  replacement->write(bytes("new"));
  kit::writeFileAtomically(draft, bytes("other"));
  EXPECT_FALSE(replacement->finish());
  replacement = nullptr;
  EXPECT_EQ(read(path), "old");
  EXPECT_EQ(read(draft), "other");
  fs::remove(path);
  fs::remove(draft);
}

TEST(Files, EachNameHasAFolderOfItsOwnAmongTheUsersData) {
  std::set<fs::path> folders;
  for (const char* name : {"game", "a/b", "a%2Fb", ".a%2Fb", "a/c", ".hidden", ".", "..", "../out", "/"}) {
    kit::openBundle(TEST_DATA, name);
    const fs::path folder = fs::canonical(kit::documentsFolder()).parent_path();
    EXPECT_TRUE(folders.insert(folder).second) << name;
    EXPECT_EQ(fs::canonical(getenv("XDG_DATA_HOME")), folder.parent_path()) << name;
  }
  kit::openBundle(TEST_DATA, "tests");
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

TEST(Plist, WhatIsTooDeepOrUnfoldsTooFarIsNothing) {
  const auto nested = [](const char* opening, int levels) {
    return withRoot(repeated(opening, levels) + repeated("</array>", levels));
  };
  const struct {
    const char* name;
    std::string file;
    bool read;
  } cases[] = {
      {"deep", nested("<array>", 400), true},
      {"long", withRoot("<array>" + repeated("<dict/><!-- <dict> --><array></array>", 600) + "</array>"), true},
      {"tags in a text", withRoot("<string><![CDATA[" + repeated("<array>", 600) + "]]></string>"), true},
      {"binary, with shared parts", binaryChain(8, 2), true},
      {"too deep", nested("<array>", 400'000), false},
      {"ends in comments", nested("<array><!-- > </array> -->", 600), false},
      {"ends in attributes", nested("<array a=\"/> </array>\">", 600), false},
      {"a 0 that ends a name before a quote",
       withRoot(std::string("<array\0\">", 9) + repeated("<array>", 600) + repeated("</array>", 601)), false},
      {"binary, too deep", binaryChain(600, 1), false},
      {"binary, doubling", binaryChain(21, 2), false},
  };
  for (const auto& row : cases) EXPECT_EQ(row.read, kit::readPlist(bytes(row.file)).has_value()) << row.name;
}

TEST_F(SettingsFile, ADamagedOneIsToldAndKeptBesideTheNewOne) {
  const std::string whole = withRoot("<dict><key>best</key><integer>120</integer></dict>");
  const std::string cases[] = {whole.substr(0, whole.find("</dict>")), "noise", "", withRoot("<array/>")};
  for (const std::string& damaged : cases) {
    std::ofstream(path) << damaged;
    const std::string said = startAndSave();
    EXPECT_EQ(1, std::ranges::count(said, '\n')) << said;
    EXPECT_TRUE(kit::readPlistFile(path));
  }
  std::set<std::string> kept;
  for (const auto& entry : fs::directory_iterator(folder))
    if (entry.is_regular_file()) kept.insert(read(entry.path()));
  for (const std::string& damaged : cases) EXPECT_TRUE(kept.contains(damaged)) << damaged;
  EXPECT_EQ("", startAndSave());
}

TEST_F(SettingsFile, OneThatCannotBeOpenedIsToldAndNotReplaced) {
  fs::create_symlink(path, path);  // the owner of the machine may open every real file
  std::string said = startAndSave();
  EXPECT_EQ(1, std::ranges::count(said, '\n')) << said;
  EXPECT_TRUE(fs::is_symlink(path));
  EXPECT_FALSE(kit::Defaults::standard().synchronize());

  fs::remove(path);
  fs::create_directory(path);
  said = startAndSave();
  EXPECT_NE(said.npos, said.find("Settings.plist: Is a directory")) << said;
}

TEST_F(SettingsFile, CopiesOfAGameSaveOnlyWhatEachHasChanged) {
  using Dictionary = kit::Plist::Dictionary;
  const auto number = [](int value) { return kit::Plist{std::int64_t(value)}; };
  auto& defaults = kit::Defaults::standard();
  kit::openBundle(TEST_DATA, "settings");
  for (const char* key : {"volume", "best", "hint", "level"}) defaults.set(key, number(1));
  defaults.synchronize();

  const Dictionary others = {{"volume", number(2)}, {"best", number(1)}, {"level", number(1)}};  // "hint" is deleted
  ASSERT_TRUE(kit::writePlistFile({others}, path));
  defaults.set("level", number(3));
  defaults.remove("best");
  EXPECT_TRUE(defaults.synchronize());
  const Dictionary both = {{"volume", number(2)}, {"level", number(3)}};
  EXPECT_EQ(both, *kit::readPlistFile(path)->dictionary());
  EXPECT_EQ(number(2), defaults.get("volume"));

  for (const char* lost : {"damaged", "deleted"}) {  // while the game runs: all that it knows is saved
    std::ofstream(path) << lost;
    if (lost == std::string("deleted")) fs::remove(path);
    defaults.remove("new");
    defaults.set("new", number(4));
    testing::internal::CaptureStderr();
    EXPECT_TRUE(defaults.synchronize());
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(3u, kit::readPlistFile(path)->dictionary()->size()) << lost;
  }
}

TEST_F(SettingsFile, CopiesThatSaveAtOnceLoseNothing) {
  constexpr int copies = 4, keys = 25;
  for (int copy = 0; copy < copies; ++copy) {
    if (fork() != 0) continue;
    kit::openBundle(TEST_DATA, "settings");
    for (int key = 0; key < keys; ++key) {
      kit::Defaults::standard().set(std::to_string(copy * keys + key), {true});
      kit::Defaults::standard().synchronize();
    }
    _exit(0);
  }
  while (wait(nullptr) > 0) continue;
  EXPECT_EQ(std::size_t(copies * keys), kit::readPlistFile(path)->dictionary()->size());
}

TEST_F(SettingsFile, WhatADiskHasNoRoomForIsSavedLater) {
  kit::openBundle(TEST_DATA, "settings");
  auto& defaults = kit::Defaults::standard();
  defaults.set("best", {true});
  ASSERT_TRUE(defaults.synchronize());
  const std::string before = read(path);
  defaults.set("level", {true});
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit few = {3, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &few);
  testing::internal::CaptureStderr();
  const bool saved = defaults.synchronize();
  setrlimit(RLIMIT_FSIZE, &usual);
  std::signal(SIGXFSZ, handler);
  testing::internal::GetCapturedStderr();
  EXPECT_FALSE(saved);
  EXPECT_EQ(before, read(path));
  EXPECT_TRUE(defaults.synchronize());
  EXPECT_EQ(2u, kit::readPlistFile(path)->dictionary()->size());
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
