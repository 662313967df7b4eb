/*
 * Parses manifests from JSON text and checks what is read, refused, compared, turned into download
 * units and saved again. manifest() writes the text to the same file each time and constructs a
 * Manifest from it, so the file on disk matches just the latest one, while earlier objects keep
 * what they have read. The folder of that file is the root from which asset and search paths are
 * built.
 */
#include "engine/network/update/Manifest.h"

#include "engine/platform/files/FileUtils.h"
#include "tests/network/NetworkTest.h"

using namespace engine;
using namespace engine::extension;
using DownloadState = Manifest::DownloadState;

namespace {

class NetworkManifest : public NetworkTest {
 protected:
  RefPtr<Manifest> manifest(const std::string& text) {
    write("project.manifest", text);
    return RefPtr<Manifest>::adopt(new Manifest(folder + "project.manifest"));
  }
};

// A member of the wrong JSON type is treated as missing and does not spoil the rest: the version 3
// reads as "", and "compressed": 1 is not true. Of the two members named "b" the first counts, so
// the digest "second" is not seen.
TEST_F(NetworkManifest, MembersOfAnotherKindCountAsAbsent) {
  const auto read = manifest(R"({"version": 3, "packageUrl": "cdn/pkg", "searchPaths": ["res", 1, "src/"], "assets": {
    "img/a.png": {"md5": "x", "compressed": 1}, "b": 7, "b": {"md5": "second"},
    "c": {"path": "/d/../c.zip", "compressed": true, "downloadState": 1}, "d": {"downloadState": 2}}})");
  EXPECT_EQ("", read->getVersion());
  EXPECT_FALSE(read->getAssets().at("img/a.png").compressed);
  EXPECT_EQ("", read->getAssets().at("b").md5);

  Downloader::DownloadUnits units;
  read->collectResumeUnits(&units);
  // "d" is marked as downloaded, state 2, and needs no unit. "c" was under way, state 1, and is
  // the one to be resumed.
  EXPECT_EQ(3u, units.size());
  EXPECT_EQ("cdn/pkg/img/a.png", units["img/a.png"].srcUrl);
  EXPECT_EQ(folder + "b", units["b"].storagePath);
  EXPECT_TRUE(units["c"].resumeDownload && !units["b"].resumeDownload);

  FileUtils::getInstance()->addSearchPath("own", true);
  // Repeating the call must not add the paths again. They go before those already set, in the
  // manifest's order, with the manifest's own folder after them.
  for (int i = 0; i < 3; ++i) read->prependSearchPaths();
  EXPECT_EQ((std::vector<std::string>{folder + "res/", folder + "src/", folder, "own/", ""}),
            FileUtils::getInstance()->getSearchPaths());
  // Reading just the version drops the assets that were loaded before.
  read->parseVersion(folder + "project.manifest");
  EXPECT_TRUE(read->isVersionLoaded() && !read->isLoaded() && read->getAssets().empty());
}

// The long row of brackets is nested far too deeply and has to be refused rather than use up the
// stack. The other paths climb out of the folder with "..", also after a zero character, in the
// separate "path" member or with backslashes. A path such as "/d/../c.zip" stays inside and is
// accepted in the test above.
TEST_F(NetworkManifest, WhatIsBrokenOrLeavesItsFolderIsNotLoaded) {
  for (const std::string& text :
       std::vector<std::string>{"", "[]", "{", std::string(2'000'000, '['), R"({"assets": {"../a": {}}})",
                                R"({"assets": {"/..": {}}})", R"({"assets": {"a": {"path": "b/../../a"}}})",
                                R"({"assets": {"..\u0000/a": {}}})", R"({"assets": {"a\\..\\..\\b": {}}})"})
    EXPECT_FALSE(manifest(text)->isVersionLoaded()) << text.substr(0, 50);
}

TEST_F(NetworkManifest, VersionsAreEqualWithTheirGroupsAndOrderedByTheirNumbers) {
  const auto groups = [&](const std::string& text) { return manifest(R"({"groupVersions": {)" + text + "}}"); };
  // The number 3 is no valid group version and equals "0" here. The order of the groups counts
  // too, as the last line shows.
  EXPECT_TRUE(groups(R"("a": "2", "b": 3)")->versionEquals(groups(R"("a": "2", "b": "0")")));
  EXPECT_FALSE(groups(R"("a": "2")")->versionEquals(groups(R"("a": "1")")));
  EXPECT_FALSE(groups(R"("a": "1", "b": "1")")->versionEquals(groups(R"("b": "1", "a": "1")")));

  // Each entry is newer than all before it. Parts compare as numbers, so 010 is above 2 and 1.10
  // above 1.9, and the long row of nines would overflow a 64-bit integer. All pairs are tried in
  // both directions, and none is newer than itself.
  std::vector<RefPtr<Manifest>> rising;
  for (const std::string version :
       {"", "1.0", "1.0.2", "1.0.010", "1.0.10a", "1.9", "1.10", "99999999999999999999999", "b"})
    rising.push_back(manifest(R"({"version": ")" + version + "\"}"));
  for (std::size_t i = 0; i < rising.size(); ++i)
    for (std::size_t j = 0; j < rising.size(); ++j)
      EXPECT_EQ(i > j, rising[i]->isNewerThan(rising[j])) << i << " " << j;
}

TEST_F(NetworkManifest, OnlyDigestsMakeADifference) {
  const auto local = manifest(R"({"assets": {"a": {}, "b": {"md5": "1"}, "same": {"md5": "1"}}})");
  auto diff =
      local->genDiff(manifest(R"({"assets": {"b": {"md5": "2"}, "c": {}, "same": {"md5": "1", "path": "x"}}})"));
  // The size is checked first, because diff[] would add an entry for a missing key. "same" is left
  // out although its path differs, since its digest does not.
  EXPECT_EQ(3u, diff.size());
  EXPECT_EQ(Manifest::DiffType::DELETED, diff["a"].type);
  EXPECT_EQ(Manifest::DiffType::MODIFIED, diff["b"].type);
  // A modified entry carries the asset of the new manifest, which is the one to fetch.
  EXPECT_EQ("2", diff["b"].asset.md5);
  EXPECT_EQ(Manifest::DiffType::ADDED, diff["c"].type);
}

TEST_F(NetworkManifest, ItIsSavedAsReadWithItsStates) {
  const auto read = manifest(R"({"z": [], "assets": {"a": {"md5": "1"}, "b": {"downloadState": "x"}, "c": {}}})");
  // The unknown key is ignored and adds no asset. For "b" the state of the wrong type, "x", is
  // replaced by the number.
  for (const char* key : {"a", "b", "unknown"}) read->setAssetDownloadState(key, DownloadState::DOWNLOADED);
  EXPECT_FALSE(read->saveToFile(folder + "no/folder"));
  ASSERT_TRUE(read->saveToFile(folder + "saved"));
  // The unknown member "z" and the order of the members survive, and an asset whose state was not
  // set gains no state.
  EXPECT_EQ(R"({
    "z": [],
    "assets": {
        "a": {
            "md5": "1",
            "downloadState": 2
        },
        "b": {
            "downloadState": 2
        },
        "c": {}
    }
}
)",
            filesIn()["saved"]);
}

}  // namespace
