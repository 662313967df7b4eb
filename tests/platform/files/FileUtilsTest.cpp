/*
 * Checks how FileUtils finds and remembers names, reads files, property lists and archive entries,
 * and makes, renames and removes folders. The fixture destroys the shared instance around each
 * test, so search paths, remembered names and a changed writable path don't reach the next one.
 * Tests read fixed files from the bundle and write their own below the writable path, apart from a
 * few put into the current folder to show that they are left alone. Read errors come from a read()
 * defined here, which passes calls on to the system unless the test has lined up answers.
 */
#include "engine/platform/files/FileUtils.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <span>
#include <tuple>
#include <vector>

#include "kit/files.h"
#include "tests/support/damage.h"

using namespace engine;
namespace fs = std::filesystem;

// The system's reading, but for a disk whose next answers a test gives: at most so many bytes, the end of the file or,
// below 0, an error.
static thread_local std::span<const int> diskAnswers;
// Takes the place of the system's function in this program, so callers need no change. Each call
// uses up one answer: 3 lets at most 3 bytes through, 0 is the end of the file, and -EIO returns
// -1 with errno set to EIO. Once the answers are used up the real function is back, and other
// threads never see them.
ssize_t read(int file, void* bytes, std::size_t count) {
  // Looks for the next definition after this one; a plain call to read would end up here again.
  static const auto real = reinterpret_cast<decltype(&read)>(dlsym(RTLD_NEXT, "read"));
  if (diskAnswers.empty()) return real(file, bytes, count);
  const int answer = diskAnswers.front();
  diskAnswers = diskAnswers.subspan(1);
  if (answer > 0) return real(file, bytes, std::min(count, std::size_t(answer)));
  errno = -answer;
  return answer ? -1 : 0;
}

namespace {

// The bundle is tests/data; its folder `files` holds ui/x.txt, ui/hd/x.txt and other/y.txt.
struct FileUtilsTest : testing::Test {
  void SetUp() override {
    FileUtils::destroyInstance();  // other tests may have left names in it
    files = FileUtils::getInstance();
  }
  void TearDown() override { FileUtils::destroyInstance(); }
  // The absolute path that a lookup in the bundle is expected to give.
  std::string path(const std::string& name) { return TEST_DATA "/files/" + name; }
  FileUtils* files;
};

}  // namespace

TEST_F(FileUtilsTest, SearchPathsComeBeforeResolutions) {
  files->setSearchPaths({"files/other", "files"});
  files->setSearchResolutionsOrder({"hd"});
  // The setters add the missing slash and put the bundle itself, an empty path, at the end. The
  // resolutions likewise end with the plain folder.
  EXPECT_EQ(files->getSearchPaths(), (std::vector<std::string>{"files/other/", "files/", ""}));
  EXPECT_EQ(files->getSearchResolutionsOrder(), (std::vector<std::string>{"hd/", ""}));
  // The resolution goes between the folder of the name and the file: files/ + ui/ + hd/ + x.txt.
  // files/other/ comes first but has no such file under either resolution.
  EXPECT_EQ(files->fullPathForFilename("ui/x.txt"), path("ui/hd/x.txt"));
  EXPECT_EQ(files->getStringFromFile("y.txt"), "other");
  EXPECT_EQ(files->getStringFromFile("files/ui/x.txt"), "sharp");

  files->setSearchRootPath("files");
  files->setSearchPaths({"other"});
  // The root is put before relative paths and is also the last path itself. Setting it to null
  // takes it away again, as files/other/ below shows.
  EXPECT_EQ(files->getSearchPaths(), (std::vector<std::string>{"files/other/", "files/"}));
  files->setSearchRootPath(nullptr);

  files->setSearchPaths({path("ui")});  // an absolute one
  EXPECT_EQ(files->fullPathForFilename("x.txt"), path("ui/hd/x.txt"));
  // The flag puts the path in front instead of at the end.
  files->addSearchPath("files/other", true);
  EXPECT_EQ(files->getSearchPaths().front(), "files/other/");
}

// Adding a path, even in front, doesn't forget names already found: x.txt keeps its old place
// until the cache is purged. Setting the paths purges it as well.
TEST_F(FileUtilsTest, FoundNamesAreRememberedUntilThePathsAreSet) {
  files->setSearchPaths({"files/ui"});
  EXPECT_EQ(files->fullPathForFilename("x.txt"), path("ui/x.txt"));
  files->addSearchPath("files/ui/hd", true);
  EXPECT_EQ(files->fullPathForFilename("x.txt"), path("ui/x.txt"));
  files->purgeCachedEntries();
  EXPECT_EQ(files->fullPathForFilename("x.txt"), path("ui/hd/x.txt"));
  files->setSearchPaths({"files/ui"});
  EXPECT_EQ(files->fullPathForFilename("x.txt"), path("ui/x.txt"));
}

TEST_F(FileUtilsTest, ANameIsNotFoundAnyMoreWhenItsFileIsGone) {
  const std::string root = files->getWritablePath() + "downloads/";
  files->addSearchPath(root);
  // Three ways to lose the same file. Each round makes it anew and looks it up first, so that the
  // name is remembered at the moment the file goes; a stale entry would still claim that it
  // exists.
  const std::function<bool()> ways[] = {[&] { return files->removeFile(root + "level/map.txt"); },
                                        [&] { return files->renameFile(root + "level/", "map.txt", "old.txt"); },
                                        [&] { return files->removeDirectory(root + "level/"); }};
  for (const auto& lose : ways) {
    files->createDirectory(root + "level");
    std::ofstream(root + "level/map.txt") << "x";
    EXPECT_TRUE(files->isFileExist("level/map.txt"));
    EXPECT_TRUE(lose());
    EXPECT_FALSE(files->isFileExist("level/map.txt")) << "way " << &lose - ways;
  }
}

TEST_F(FileUtilsTest, UnknownNamesComeBackAndAreNeverOpened) {
  // The process could open this file by its bare name. No search path leads to it, so the lookup
  // must fail and nothing may be read.
  std::ofstream("in-the-current-folder.txt") << "not the game's";
  for (std::string name : {"", "no.txt", "/no/such.txt", "in-the-current-folder.txt"}) {
    // A failed lookup hands the name back unchanged, so the result alone doesn't tell whether a
    // file was found.
    EXPECT_EQ(files->fullPathForFilename(name), name);
    EXPECT_FALSE(files->isFileExist(name)) << name;
    EXPECT_TRUE(files->getDataFromFile(name).isNull()) << name;
    EXPECT_EQ(files->getStringFromFile(name), "");
  }
  fs::remove("in-the-current-folder.txt");
  // Failures aren't remembered, so a file that turns up later can still be found.
  EXPECT_TRUE(files->getFullPathCache().empty());
  // The two failures differ: a relative name that isn't found has size 0, an absolute path without
  // a file has -1.
  EXPECT_EQ(files->getFileSize("no.txt"), 0);
  EXPECT_EQ(files->getFileSize("/no/such.txt"), -1);
  EXPECT_EQ(files->getFileSize("files/ui/x.txt"), 5);
  // The same file has 4 characters as a string but 11 bytes as data, so binary content has to be
  // read as data.
  EXPECT_EQ(files->getStringFromFile("files/zero.txt"), "text");
  EXPECT_EQ(files->getDataFromFile("files/zero.txt").getSize(), 11);
  EXPECT_TRUE(files->isFileExist("files/ui"));  // a folder exists, but has no bytes
  EXPECT_TRUE(files->getDataFromFile("files/ui").isNull());
}

TEST_F(FileUtilsTest, LookupDictionaryReplacesNames) {
  files->loadFilenameLookupDictionaryFromFile("files/values.plist");  // holds no names
  EXPECT_TRUE(files->getFilenameLookupDictionary().empty());
  files->loadFilenameLookupDictionaryFromFile("files/names.plist");
  EXPECT_EQ(files->getStringFromFile("files/asked.txt"), "other");
  // The dictionary is applied first, then the folder of the other file is put in front. The result
  // is just joined, not looked up, and a file without a folder adds nothing.
  EXPECT_EQ(files->fullPathFromRelativeFile("files/asked.txt", "dir/file.plist"), "dir/files/other/y.txt");
  EXPECT_EQ(files->fullPathFromRelativeFile("b.png", "file.plist"), "b.png");
}

TEST_F(FileUtilsTest, PropertyListsBecomeValuesAndBack) {
  ValueMap map = files->getValueMapFromFile("files/values.plist");
  EXPECT_EQ(map.size(), 6u);  // no date, no data
  EXPECT_EQ(map["text"].asString(), "äöü");
  EXPECT_EQ(map["whole"].asInt(), -7);
  EXPECT_EQ(map["large"].asInt(), 3);
  EXPECT_EQ(map["real"].getType(), Value::Type::DOUBLE);
  EXPECT_EQ(map["flag"].getType(), Value::Type::BOOLEAN);
  EXPECT_EQ(map["list"].asValueVector().size(), 2u);
  EXPECT_EQ(map["list"].asValueVector()[1].asValueMap().at("b").asInt(), 2);

  // These three have no form in a property list and are left out in writing: nine entries go in,
  // six come back.
  map["none"] = Value();
  map["byte"] = Value(static_cast<unsigned char>(1));
  map["keys"] = Value(ValueMapIntKey{{1, Value(1)}});
  std::string file = files->getWritablePath() + "written.plist";
  EXPECT_TRUE(files->writeToFile(map, file));
  ValueMap again = files->getValueMapFromFile(file);
  EXPECT_EQ(again.size(), 6u);
  EXPECT_EQ(again["whole"].asInt(), -7);
  EXPECT_EQ(again["real"].asDouble(), 0.5);
  EXPECT_TRUE(again["flag"].asBool());
  EXPECT_EQ(again["list"].getDescription(), map["list"].getDescription());

  // Writing needs an absolute path whose folder exists; it doesn't make one.
  EXPECT_FALSE(files->writeToFile(map, "relative.plist"));
  EXPECT_FALSE(files->writeToFile(map, "/no/such/folder/x.plist"));
  // A list whose top is a dictionary gives no vector, and data that can't be read gives an empty
  // map.
  EXPECT_TRUE(files->getValueVectorFromFile("files/values.plist").empty());
  EXPECT_TRUE(files->getValueMapFromData("<plist", 6).empty());
  EXPECT_TRUE(files->getValueMapFromData(nullptr, 5).empty());
}

TEST_F(FileUtilsTest, ADamagedPropertyListIsToldAndAMissingOneIsNot) {
  const std::string file = files->getWritablePath() + "saved.plist";
  // Counts the lines logged by one reading, which has to come back empty. A logged line must name
  // the file.
  const auto linesOf = [&] {
    testing::internal::CaptureStdout();
    EXPECT_TRUE(files->getValueMapFromFile(file).empty());
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(log.empty() || log.find(file) != log.npos) << log;
    return std::ranges::count(log, '\n');
  };
  EXPECT_EQ(0, linesOf());
  // An empty map is a healthy file, so it reads as empty without a word. Cut in half, or cut down
  // to no bytes, the file is damaged and gets one line.
  ASSERT_TRUE(files->writeToFile({}, file));
  EXPECT_EQ(0, linesOf());
  ASSERT_TRUE(files->writeToFile({{"coins", Value(12)}}, file));
  fs::resize_file(file, std::filesystem::file_size(file) / 2);
  EXPECT_EQ(1, linesOf());
  fs::resize_file(file, 0);
  EXPECT_EQ(1, linesOf());
}

TEST_F(FileUtilsTest, DamagedPropertyListsEndInNothingWorse) {
  for (const char* name : {"files/values.plist", "files/binary.plist"}) {
    Data data = files->getDataFromFile(name);
    // Shows first that the undamaged list is read in full, so the damage starts from something
    // valid.
    EXPECT_EQ(files->getValueMapFromFile(name).size(), 6u);
    // What comes back doesn't matter here; the reading just has to return.
    damage({data.span().begin(), data.span().end()}, [this](const std::vector<std::uint8_t>& bytes) {
      files->getValueMapFromData(reinterpret_cast<const char*>(bytes.data()), int(bytes.size()));
    });
  }
  std::string deep = "<plist version='1.0'><dict><key>a</key>";
  // The text is well formed but 20000 arrays deep, enough to use up the stack of a reader that
  // calls itself for each level without a limit.
  for (int i = 0; i < 20000; ++i) deep += "<array>";
  for (int i = 0; i < 20000; ++i) deep += "</array>";
  deep += "</dict></plist>";
  files->getValueMapFromData(deep.data(), int(deep.size()));
}

TEST_F(FileUtilsTest, FoldersAreMadeAndRemovedOnlyByAbsolutePath) {
  std::string root = files->getWritablePath() + "game/";
  EXPECT_TRUE(files->createDirectory(root + "a/b"));
  // Making a folder that is already there counts as success, and missing parents are made on the
  // way. A file in the path makes it fail.
  EXPECT_TRUE(files->createDirectory(root + "a/b/"));
  EXPECT_TRUE(files->isDirectoryExist(root + "a/b"));
  std::ofstream(root + "a/file") << "x";
  EXPECT_FALSE(files->createDirectory(root + "a/file/c"));
  EXPECT_TRUE(files->renameFile(root + "a/", "file", "renamed"));
  EXPECT_TRUE(files->removeFile(root + "a/renamed"));
  EXPECT_FALSE(files->removeFile(root + "a/renamed"));

  fs::create_directory(root + "kept");
  fs::create_directory_symlink(root + "kept", root + "a/link");
  std::ofstream(root + "kept/file") << "x";
  // A slash behind a link makes the system look through it to the folder. Still only the link may
  // go, and the file in kept has to stay.
  EXPECT_TRUE(files->removeDirectory(root + "a/link/"));
  EXPECT_TRUE(fs::exists(root + "kept/file"));
  fs::create_directory_symlink(root + "kept", root + "a/link");
  // Removing a folder needs the slash at the end; without it nothing is touched. The link inside
  // a/ isn't followed either.
  EXPECT_FALSE(files->removeDirectory(root + "a"));
  EXPECT_TRUE(files->removeDirectory(root + "a/"));
  EXPECT_FALSE(fs::exists(root + "a"));
  EXPECT_TRUE(fs::exists(root + "kept/file"));
  EXPECT_FALSE(files->removeDirectory(root + "a/"));

  // Relative names are refused for each change, since they would mean the folder the program was
  // started in. The remove below succeeds only if the folder is still there.
  fs::create_directory("of-the-player");
  EXPECT_FALSE(files->removeDirectory("of-the-player/"));
  EXPECT_FALSE(files->removeFile("of-the-player"));
  EXPECT_FALSE(files->renameFile("", "of-the-player", "gone"));
  EXPECT_FALSE(files->createDirectory("new-one"));
  EXPECT_FALSE(files->removeDirectory(""));
  EXPECT_TRUE(fs::remove("of-the-player"));
  // Asking is different from changing: a relative name is looked up in the bundle.
  EXPECT_TRUE(files->isDirectoryExist("files/ui"));
  EXPECT_FALSE(files->isDirectoryExist("files/ui/x.txt"));
}

TEST_F(FileUtilsTest, WritablePathIsTheDocumentsFolderUntilItIsSet) {
  EXPECT_EQ(files->getWritablePath(), kit::documentsFolder() + "/");
  files->setWritablePath("/elsewhere");
  EXPECT_EQ(files->getWritablePath(), "/elsewhere");
  // Null brings the documents folder back. A path that is set gets its slash.
  files->setWritablePath(nullptr);
  EXPECT_EQ(files->getWritablePath(), kit::documentsFolder() + "/");
}

TEST_F(FileUtilsTest, ReadsEntriesOfArchives) {
  std::string archive = TEST_DATA "/archives/small.zip";
  EXPECT_EQ(files->getFileDataFromZip(archive, "dir/b.txt").getSize(), 140);
  EXPECT_EQ(files->getFileDataFromZip(archive, std::string(300, 'x') + ".txt").getSize(), 9);
  // Names of entries are compared with their case, and an unknown one gives null data, as does a
  // file that is no archive.
  for (const char* entry : {"DIR/b.txt", "no", ""}) EXPECT_TRUE(files->getFileDataFromZip(archive, entry).isNull());
  EXPECT_TRUE(files->getFileDataFromZip("", "a.txt").isNull());
  EXPECT_TRUE(files->getFileDataFromZip(path("ui/x.txt"), "a.txt").isNull());
}

// The caller frees the buffer with free(). The size starts at -1 here to show that a failed
// reading sets it to 0 instead of leaving it alone.
TEST_F(FileUtilsTest, ABufferOfAFileIsTheCallersOwn) {
  std::ptrdiff_t size = -1;
  unsigned char* bytes = files->getFileData("files/ui/x.txt", "rb", &size);
  EXPECT_EQ(files->getStringFromFile("files/ui/x.txt"), std::string(bytes, bytes + size));
  std::free(bytes);
  EXPECT_EQ(nullptr, files->getFileData("missing", "rb", &size));
  EXPECT_EQ(0, size);
}

TEST_F(FileUtilsTest, AReadErrorLeavesNothingOfAFileAndAnInterruptionAllOfIt) {
  const std::string file = path("ui/x.txt");
  // After "pla" two interruptions are retried, and the real disk then gives the rest, "plain". An
  // I/O error drops the three bytes already read and logs one line. An early end is no error: the
  // file is simply "pla".
  const std::tuple<std::vector<int>, const char*, std::string> cases[] = {
      {{3, -EINTR, -EINTR}, "plain", ""},
      {{3, -EINTR, -EIO}, "", "FileUtils: " + file + " can't be read: Input/output error\n"},
      {{3, 0}, "pla", ""},
  };
  for (const auto& [answers, text, line] : cases) {
    // Set right before the reading, because the next read on this thread takes the first answer,
    // whichever file it is for.
    diskAnswers = answers;
    testing::internal::CaptureStdout();
    const std::string content = files->getStringFromFile(file);
    EXPECT_EQ(line, testing::internal::GetCapturedStdout());
    EXPECT_EQ(text, content);
  }
}
