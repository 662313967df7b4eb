#include "engine/network/update/AssetsManagerEx.h"

#include <filesystem>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/network/update/EventListenerAssetsManagerEx.h"
#include "engine/platform/files/FileUtils.h"
#include "tests/network/NetworkTest.h"

using namespace engine;
using namespace engine::extension;
using enum EventAssetsManagerEx::EventCode;
using Code = EventAssetsManagerEx::EventCode;
using Codes = std::vector<Code>;
using State = AssetsManagerEx::State;

namespace {

class NetworkUpdater : public NetworkTest {
 protected:
  NetworkUpdater() { write("bundle/project.manifest", manifestOf("1", {})); }
  ~NetworkUpdater() override { updater = nullptr; }

  static bool reads(const Files& files) {  // through the search paths, as a game does
    return std::ranges::all_of(
        files, [](const auto& file) { return FileUtils::getInstance()->getStringFromFile(file.first) == file.second; });
  }
  std::string manifestOf(const std::string& version, const Files& files) {
    std::string assets;
    for (const auto& [path, content] : files)
      assets += (assets.empty() ? "\"" : ", \"") + path + R"(": {"md5": ")" + md5Of(content) +
                (path.ends_with(".zip") ? R"(", "compressed": true})" : "\"}");
    return R"({"version": ")" + version + R"(", "packageUrl": ")" + server.url("") + R"(", "remoteVersionUrl": ")" +
           server.url("/version") + R"(", "remoteManifestUrl": ")" + server.url("/manifest") + R"(", "assets": {)" +
           assets + "}}";
  }
  void publish(const std::string& version, const Files& files) {
    server.serve("/version", R"({"version": ")" + version + "\"}");
    server.serve("/manifest", manifestOf(version, files));
    for (const auto& [path, content] : files) server.serve("/" + path, content);
  }

  void start(const std::string& storage = "store") {  // the game, anew
    updater = nullptr;
    codes.clear();
    messages.clear();
    updater = RefPtr<AssetsManagerEx>::adopt(new AssetsManagerEx(folder + "bundle/project.manifest", folder + storage));
    auto* listener = EventListenerAssetsManagerEx::create(updater, [this](EventAssetsManagerEx* event) {
      if (event->getEventCode() != UPDATE_PROGRESS) codes.push_back(event->getEventCode());
      if (!event->getMessage().empty()) messages.push_back(event->getMessage());
      if (onEvent) onEvent(*event);
    });
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener->clone(), 1);
  }
  Code outcome() {
    EXPECT_TRUE(until([&] {
      const State state = updater->getState();
      return state == State::UNCHECKED || state == State::UPDATE_AVAILABLE || state > State::UPDATING;
    }));
    return codes.empty() ? UPDATE_PROGRESS : codes.back();
  }
  Code startAndUpdate() {
    start();
    updater->update();
    return outcome();
  }
  Files game() {  // what the game would read
    Files files = filesIn("store");
    std::erase_if(files, [](const auto& file) {
      return file.first.starts_with(".update/") || file.first.find(".manifest") != std::string::npos;
    });
    return files;
  }

  RefPtr<AssetsManagerEx> updater;
  Codes codes;
  std::vector<std::string> messages;
  std::function<void(EventAssetsManagerEx&)> onEvent;
  const Files older = {{"same", "1"}, {"changed", "old"}, {"gone/file", "1"}, {"turns", "a file"}};
  const Files newer = {{"same", "1"}, {"changed", "new"}, {"deep/er/added", ""}, {"turns/into", "a folder"}};
};

TEST_F(NetworkUpdater, AnUpdateTellsItsStepsAndLeavesOnlyAssetsAndManifests) {
  publish("2", {{"a", "first"}, {"@version", "other"}});
  std::vector<std::pair<float, float>> percents;
  onEvent = [&](auto& event) {
    if (event.getEventCode() == ASSET_UPDATED) percents.emplace_back(event.getPercentByFile(), event.getPercent());
  };
  startAndUpdate();
  EXPECT_EQ((Codes{NEW_VERSION_FOUND, NEW_VERSION_FOUND, ASSET_UPDATED, ASSET_UPDATED, UPDATE_FINISHED}), codes);
  EXPECT_EQ(std::vector<std::string>{"Start to update 2 files from remote package."}, messages);
  EXPECT_EQ(50, percents.at(0).first);
  EXPECT_EQ(std::pair(100.f, 100.f), percents.at(1));
  EXPECT_EQ("first", FileUtils::getInstance()->getStringFromFile("a"));
  EXPECT_EQ(5u, filesIn("store").size());
  EXPECT_EQ("2", updater->getLocalManifest()->getVersion());
  EXPECT_FALSE(updater->getRemoteManifest());
  EXPECT_EQ(ALREADY_UP_TO_DATE, startAndUpdate());
}

TEST_F(NetworkUpdater, OnlyChangesAreFetchedAndDroppedFilesGo) {
  publish("2", older);
  startAndUpdate();
  publish("3", newer);
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ(newer, game());
  EXPECT_EQ(1u, server.requests("/same").size());
  EXPECT_FALSE(std::filesystem::exists(folder + "store/gone"));
  for (const char* version : {"4", "5"}) {  // only deletions, then no difference at all
    publish(version, {});
    EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
    EXPECT_EQ(Files{}, game());
  }
}

TEST_F(NetworkUpdater, AFailedFileLeavesTheOldGameUntilItIsFetchedAgain) {
  publish("2", older);
  startAndUpdate();
  publish("3", newer);
  server.serve("/changed", "bad");
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  EXPECT_EQ(1, std::ranges::count(codes, ASSET_UPDATE_FAILED));
  EXPECT_EQ(older, game());
  updater->update();
  EXPECT_EQ(State::UPDATE_INCOMPLETE, updater->getState());

  publish("3", newer);
  codes.clear();
  updater->downloadFailedAssets();
  outcome();
  EXPECT_EQ((Codes{ASSET_UPDATED, UPDATE_FINISHED}), codes);
  EXPECT_EQ(newer, game());
}

TEST_F(NetworkUpdater, TheNextStartResumesTheSameVersionAndForgetsAnAbandonedOne) {
  const Files files = {{"whole", "here"}, {"half", "0123456789"}};
  publish("2", files);
  server.cut("/half", "0123456789", 4);
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  publish("2", files);
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ("Resuming from previous unfinished update, 1 files remains to be finished.", messages.at(0));
  EXPECT_EQ("bytes=4-", server.requests("/half").back().header("Range"));
  EXPECT_EQ(files, game());

  publish("3", {{"abandoned", "x"}, {"lost", "x"}});
  server.on("/lost", {});
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  publish("3", older);
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ(older, game());
}

TEST_F(NetworkUpdater, AFolderServesOneUpdateAtATime) {
  publish("2", older);
  server.on("/same", {});
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  const RefPtr<AssetsManagerEx> first = updater;
  server.on("/same", [](support::Peer& peer, auto&) {  // slow, but never so slow that it is given up
    peer.write("HTTP/1.1 200 OK\r\nContent-Length: 1000000\r\n\r\n");
    while (peer.write("x")) std::this_thread::sleep_for(std::chrono::milliseconds(20));
  });
  start();
  updater->update();
  ASSERT_TRUE(until([&] { return updater->getState() == State::UPDATING; }));
  const RefPtr<AssetsManagerEx> second = updater;
  EXPECT_EQ(State::UNCHECKED, first->getState());
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  EXPECT_EQ(State::UNCHECKED, updater->getState());
  EXPECT_EQ(State::UPDATING, second->getState());
}

TEST_F(NetworkUpdater, WhileAnotherCopyOfTheGameUpdatesItFailsAndCanBeginAnew) {
  publish("2", older);
  FolderLock ofAnotherCopy;
  std::filesystem::create_directory(folder + "store");
  ASSERT_TRUE(ofAnotherCopy.take(folder + "bundle/../store"));
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  EXPECT_EQ(State::UNCHECKED, updater->getState());
  EXPECT_EQ(Files{}, game());
  ofAnotherCopy.release();
  updater->downloadFailedAssets();
  EXPECT_EQ(UPDATE_FINISHED, outcome());
  EXPECT_EQ(older, game());
}

TEST_F(NetworkUpdater, WhatAnotherCopyOfTheGameHasInstalledMeanwhileIsReplacedToo) {
  publish("2", {{"back", "1"}, {"forth", "1"}});
  startAndUpdate();
  start();
  const RefPtr<AssetsManagerEx> early = updater;
  publish("3", {{"back", "2"}, {"forth", "1"}, {"extra", "1"}});
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  const Files last = {{"back", "1"}, {"forth", "2"}};
  publish("4", last);
  updater = early;
  updater->update();
  outcome();
  EXPECT_EQ(last, game());
}

TEST_F(NetworkUpdater, WithoutAllItsFilesNothingIsInstalled) {
  publish("2", older);
  startAndUpdate();
  publish("3", newer);
  onEvent = [&](auto& event) {
    if (event.getEventCode() == ASSET_UPDATED) std::filesystem::remove(folder + "store/.update/files/changed");
  };
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  EXPECT_EQ(older, game());
  onEvent = {};
  updater->downloadFailedAssets();
  EXPECT_EQ(UPDATE_FINISHED, outcome());
  EXPECT_EQ(newer, game());
}

TEST_F(NetworkUpdater, AFileThatCannotBeMovedIsReadFromWhereItLies) {
  publish("2", older);
  startAndUpdate();
  std::filesystem::create_directory_symlink("/proc", folder + "store/linked");  // another device
  Files newest = newer;
  newest["linked/file"] = "new";
  publish("3", newest);
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_TRUE(reads(newest));
  FileUtils::getInstance()->setSearchPaths({});
  publish("4", older);
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  EXPECT_EQ("3", updater->getLocalManifest()->getVersion());
  EXPECT_TRUE(reads(newest));

  std::filesystem::remove(folder + "store/linked");
  start();
  EXPECT_EQ(newest, game());
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ(older, game());
}

TEST_F(NetworkUpdater, EndedAtAnyEventItLeavesTheOldGameOrTheNew) {
  for (int last = 1, heard = last; heard >= last; ++last) {
    SCOPED_TRACE(last);
    publish("2", older);
    ASSERT_EQ(UPDATE_FINISHED, startAndUpdate());
    publish("3", newer);
    start();
    heard = 0;
    onEvent = [&](auto&) {
      if (++heard == last) updater = nullptr;
    };
    updater->update();
    ASSERT_TRUE(until([&] { return !updater || updater->getState() == State::UP_TO_DATE; }));
    onEvent = {};
    start();
    EXPECT_EQ(updater->getLocalManifest()->getVersion() == "2" ? older : newer, game());
    updater->update();
    outcome();
    EXPECT_EQ(newer, game());
  }
}

TEST_F(NetworkUpdater, KilledWhileInstallingItFinishesAtTheNextStart) {
  for (std::size_t moved = 0; moved <= 3; ++moved) {
    publish("2", older);
    startAndUpdate();
    const Staging staging(folder + "store/", ".update");
    FolderLock lock;
    ASSERT_TRUE(lock.take(folder + "store") && staging.begin("test"));
    const char* arriving[] = {"changed", "deep/er/added", "turns/into"};
    for (const std::string path : arriving) write("store/.update/files/" + path, newer.at(path));
    write("store/.update/last", manifestOf("3", newer));
    ASSERT_TRUE(staging.commit({"changed", "gone/file", "turns"}));
    lock.release();
    if (moved > 0) std::filesystem::remove(folder + "store/turns");
    for (const std::string path : std::span(arriving, moved)) {
      std::filesystem::remove(staging.files() + path);
      write("store/" + path, newer.at(path));
    }
    start();
    EXPECT_EQ("3", updater->getLocalManifest()->getVersion());
    EXPECT_EQ(newer, game());
    EXPECT_FALSE(std::filesystem::exists(folder + "store/.update"));
  }
}

TEST_F(NetworkUpdater, AnArchiveIsExtractedWholeOrFailsTheUpdate) {
  const std::string longName = std::string(250, 'a') + "/" + std::string(250, 'b') + "/" + std::string(250, 'c');
  const std::string good = zipOf(
      {{"a/b", "content"}, {"/rooted", "1"}, {"../beside", "2"}, {longName, "3"}, {"lv\\", ""}, {"lv\\1.txt", "4"}});
  std::string damaged = zipOf({{"stray", "1"}, {"b", "content"}});
  damaged[damaged.find("content")] = 'C';
  for (const std::string& broken :
       {damaged, zipOf({{"../../../../out", "1"}}), zipOf({{"..\\..\\..\\..\\out", "1"}}), std::string("no archive")}) {
    publish("2", {{"res/pack.zip", broken}});
    startAndUpdate();
    EXPECT_EQ((Codes{DECOMPRESS_FAILED, UPDATE_FAILED}), Codes(codes.end() - 2, codes.end()));
    EXPECT_EQ("Unable to decompress file " + folder + "store/res/pack.zip", messages.back());
    EXPECT_EQ(Files{}, game());
    EXPECT_FALSE(std::filesystem::exists(folder + "store/.update/extracted"));
    EXPECT_EQ(UPDATE_FAILED, startAndUpdate());  // it does not count as downloaded
  }
  EXPECT_FALSE(filesIn().contains("out"));
  publish("2", {{"res/pack.zip", good}});
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ((Files{{"res/a/b", "content"},
                   {"res/rooted", "1"},
                   {"beside", "2"},
                   {"res/" + longName, "3"},
                   {"res/lv/1.txt", "4"}}),
            game());
}

TEST_F(NetworkUpdater, WhatAnArchiveBroughtGoesWithItAndShowsWhatLayBelow) {
  const auto withWinter = [&](const std::vector<std::pair<std::string, std::string>>& entries) {
    Files files = {{"title", "everyday"}, {"base.zip", zipOf({{"tree", "green"}})}};
    if (!entries.empty()) files["winter.zip"] = zipOf(entries);
    return files;
  };
  publish("2", withWinter({}));
  startAndUpdate();
  Files files = withWinter({{"title", "winter"}, {"tree", "white"}, {"snow/flake", "*"}, {"options", "default"}});
  files["late"] = "1";
  publish("3", files);
  server.on("/late", {});
  EXPECT_EQ(UPDATE_FAILED, startAndUpdate());
  server.serve("/late", "1");
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());  // without the archive, which had come before
  EXPECT_EQ(1u, server.requests("/winter.zip").size());
  EXPECT_EQ((Files{{"title", "winter"}, {"tree", "white"}, {"snow/flake", "*"}, {"options", "default"}, {"late", "1"}}),
            game());

  write("store/options", "the player's");
  publish("4", withWinter({{"title", "winter"}}));
  server.on("/title", {});  // it lies below the archive's, and is not missed
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ((Files{{"title", "winter"}, {"tree", "green"}, {"options", "the player's"}}), game());
  EXPECT_FALSE(std::filesystem::exists(folder + "store/snow"));
  publish("5", withWinter({}));
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ((Files{{"title", "everyday"}, {"tree", "green"}, {"options", "the player's"}}), game());
}

TEST_F(NetworkUpdater, AfterAnOlderEnginesUpdateOnlyNewArchivesAreRemembered) {
  const Files older = {{"a.zip", zipOf({{"a", "1"}})}};
  publish("2", older);
  startAndUpdate();
  write("store/project.manifest", manifestOf("2", older));
  publish("3", {{"b.zip", zipOf({{"b", "1"}})}});
  startAndUpdate();
  EXPECT_EQ((Files{{"a", "1"}, {"b", "1"}}), game());
  publish("4", {});
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_EQ((Files{{"a", "1"}}), game());
}

TEST_F(NetworkUpdater, WithoutItsManifestAnInstalledUpdateGoesButNotThePlayersFiles) {
  write("store/saved", "before the first update");
  start();
  start();
  EXPECT_EQ((Files{{"saved", "before the first update"}}), game());
  for (const bool isShared : {false, true}) {
    if (isShared) FileUtils::getInstance()->setWritablePath((folder + "store/").c_str());
    for (const char* manifest : {"{", "{}", ""}) {
      publish("2", {{"asset", "1"}, {"a.zip", zipOf({{"extracted", "1"}})}});
      EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
      write("store/saved", "game");
      write("store/project.manifest", manifest);
      if (!*manifest) std::filesystem::remove(folder + "store/project.manifest");
      start();
      EXPECT_EQ("1", updater->getLocalManifest()->getVersion());
      EXPECT_EQ((isShared ? Files{{"saved", "game"}} : Files{}), filesIn("store"));
    }
  }
}

TEST_F(NetworkUpdater, AnyNameOfAFileIsFetchedAndInstalled) {
  const Files files = {{"a #1?.txt", "1"}, {"b%20c", "2"}, {"version.manifest.png", "3"}, {".updates/x", "4"}};
  publish("2", files);
  server.serve("/a%20%231%3F.txt", "1");
  EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
  EXPECT_TRUE(reads(files));
}

TEST_F(NetworkUpdater, NothingIsInstalledUnderTheUpdatersOwnNames) {
  const Files files = {{"a.zip", zipOf({{"project.manifest/x", "1"},
                                        {"project.manifest.temp/x", "1"},
                                        {"project.manifest.temp.temp/x", "1"},
                                        {"version.manifest.temp/x", "1"},
                                        {"./.update/complete", "1"},
                                        {"good", "1"}})},
                       {"version.manifest/x", "1"}};
  for (const char* version : {"2", "3"}) {
    publish(version, files);
    EXPECT_EQ(UPDATE_FINISHED, startAndUpdate());
    EXPECT_EQ(version, updater->getLocalManifest()->getVersion());
    EXPECT_EQ((Files{{"good", "1"}}), game());
  }
}

TEST_F(NetworkUpdater, AHandlerMayAskForTheUpdateThatItHearsOf) {
  publish("2", older);
  onEvent = [&](auto& event) {
    if (event.getEventCode() == NEW_VERSION_FOUND) updater->update();
  };
  start();
  updater->checkUpdate();
  EXPECT_EQ(UPDATE_FINISHED, outcome());
  EXPECT_EQ(1u, server.requests("/manifest").size());
  EXPECT_EQ(1u, server.requests("/same").size());
}

TEST_F(NetworkUpdater, AfterAFailedManifestACheckIsOnlyACheck) {
  EXPECT_EQ(MANIFEST_DOWNLOAD_FAILED, startAndUpdate());
  server.on("/manifest", [](support::Peer& peer, auto&) {
    peer.write("HTTP/1.1 200 OK\r\n\r\n");
    while (peer.write(std::string(1 << 20, ' '))) continue;
  });
  updater->update();
  EXPECT_EQ(MANIFEST_DOWNLOAD_FAILED, outcome());
  server.serve("/version", R"({"error": "busy"})");
  for (const std::string& page : {manifestOf("2", {{"../out", "1"}}), std::string(R"({"error": "busy"})")}) {
    server.serve("/manifest", page);
    updater->update();
    EXPECT_EQ(MANIFEST_PARSE_FAILED, outcome());
  }
  server.serve("/manifest", manifestOf("2", older));
  updater->checkUpdate();
  EXPECT_EQ(NEW_VERSION_FOUND, outcome());
  updater->downloadFailedAssets();  // must not install a manifest whose files were never fetched
  EXPECT_EQ(State::UPDATE_AVAILABLE, updater->getState());
  EXPECT_EQ("1", updater->getLocalManifest()->getVersion());
}

TEST_F(NetworkUpdater, ANewerGameDropsOlderUpdatesButNotThePlayersFiles) {
  const auto versionAtStart = [&](const std::string& shipped) {
    write("store/project.manifest", manifestOf("1.0.10", {{"asset", "1"}}));
    write("store/asset", "1");
    write("store/saved", "game");
    write("bundle/project.manifest", manifestOf(shipped, {}));
    start();
    return updater->getLocalManifest()->getVersion();
  };
  EXPECT_EQ("1.0.10", versionAtStart("1.0.2"));
  EXPECT_EQ("1.1", versionAtStart("1.1"));
  EXPECT_EQ(Files{}, filesIn("store"));
  FileUtils::getInstance()->setWritablePath((folder + "store/").c_str());
  EXPECT_EQ("1.1", versionAtStart("1.1"));
  EXPECT_EQ((Files{{"saved", "game"}}), filesIn("store"));
}

TEST_F(NetworkUpdater, WithoutAManifestOrAnAbsoluteFolderNothingIsFetched) {
  publish("2", older);
  updater = AssetsManagerEx::create(folder + "bundle/project.manifest", "relative-store");
  updater->update();
  EXPECT_EQ(State::UNCHECKED, updater->getState());
  EXPECT_FALSE(std::filesystem::exists("relative-store"));
  write("bundle/project.manifest", "broken");
  EXPECT_EQ(NO_LOCAL_MANIFEST, startAndUpdate());
  EXPECT_TRUE(server.requests().empty());
  EXPECT_FALSE(EventListenerAssetsManagerEx::create(nullptr, [](auto) {})->checkAvailable());
}

}  // namespace
