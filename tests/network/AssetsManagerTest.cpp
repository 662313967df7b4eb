/*
 * Runs an AssetsManager against a local server that offers a version text and a zip, then compares
 * the reported outcome and the files on disk with what each situation should leave. The updater's
 * callbacks write into the fixture: success or an error number goes to outcome, progress to
 * percent. wait() hands out the outcome and empties it, so an update has to be waited for before
 * the next one starts. Updaters built by make() share these fields, the package URL and the store
 * folder, so a test can't tell from outcome which of two updaters spoke.
 */
#include "engine/network/update/AssetsManager.h"

#include <filesystem>

#include "engine/network/update/Staging.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/platform/files/UserDefault.h"
#include "tests/network/NetworkTest.h"

using namespace engine;
using namespace engine::extension;

namespace {

class NetworkPackage : public NetworkTest {
 protected:
  NetworkPackage() {
    write("store/a", "old");
    server.serve("/version", "2");
    server.serve("/game.zip", package);
    updater = make();
    updater->deleteVersion();  // an earlier test's server may have had this port
  }
  // Members die in reverse order, so outcome and percent would go before updater. Releasing the
  // updater here comes first, while the fields its callbacks write to still exist.
  ~NetworkPackage() override { updater = nullptr; }

  AssetsManager* make() {
    return AssetsManager::create(
        server.url("/game.zip"), server.url("/version"), folder + "store",
        [this](int error) { outcome = "error " + std::to_string(error); }, [this](int value) { percent = value; },
        [this] { outcome = "success"; });
  }
  // The exchange leaves an empty string behind; without it the next wait() would return at once
  // with the previous outcome.
  std::string wait() {
    EXPECT_TRUE(until([&] { return !outcome.empty(); }));
    return std::exchange(outcome, "");
  }
  std::string update() {
    updater->update();
    return wait();
  }

  const std::string package = zipOf({{"a", "new"}, {"b/c/d", "added"}});
  const Files installed = {{"a", "new"}, {"b/c/d", "added"}};
  RefPtr<AssetsManager> updater;
  std::string outcome;
  int percent = 0;
};

// The second update() on the same updater must join or be ignored: the server may see one request
// for the zip. Once version 2 is stored, a further update ends with error 2, and the store is
// still listed once in the search paths.
TEST_F(NetworkPackage, ANewVersionIsInstalledOnceAlsoWhenNobodyHoldsTheUpdater) {
  AssetsManager* unheld = make();
  unheld->update();
  unheld->update();
  EXPECT_EQ("success", wait());
  EXPECT_EQ(100, percent);
  EXPECT_EQ(installed, filesIn("store"));
  EXPECT_EQ("new", FileUtils::getInstance()->getStringFromFile("a"));
  EXPECT_EQ("2", updater->getVersion());
  EXPECT_EQ("error 2", update());
  EXPECT_EQ((std::vector<std::string>{folder + "store/", ""}), FileUtils::getInstance()->getSearchPaths());
  EXPECT_EQ(1u, server.requests("/game.zip").size());
  // The version text is compared as it stands, so "2" with a line end differs from the stored "2"
  // and counts as an update.
  server.serve("/version", "2\n");
  EXPECT_TRUE(updater->checkUpdate());
  // The stored version belongs to the package URL, so another URL has none.
  updater->setPackageUrl("other.zip");
  EXPECT_EQ("", updater->getVersion());
}

TEST_F(NetworkPackage, EveryFailureLeavesTheOldVersion) {
  std::string damaged = package;
  // The find works because the text lies uncompressed in the archive. "added" becomes "Added"
  // while the recorded checksum stays, so unpacking has to fail.
  damaged[damaged.find("added")] = 'A';
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { server.serve("/game.zip", damaged); }, "error 3"},
      {[&] {
         server.serve("/game.zip", zipOf({{"a", "new"}, {"../out", "1"}}));
       },
       "error 3"},
      {[&] { server.cut("/game.zip", package, 20); }, "error 1"},
      {[&] { server.on("/game.zip", {}); }, "error 1"},
      {[&] { updater->setStoragePath("relative"); }, "error 0"},
      {[&] { updater->setStoragePath(folder + "missing"); }, "error 0"},
      {[&] { server.on("/version", {}); }, "error 1"},
      {[&] { server.redirect("/version", "/version"); }, "error 1"},
  };
  // The cases build on each other. The package is still unreachable when the storage path turns
  // bad, yet error 0 is reported, and the path is still missing when the version request fails,
  // yet error 1 is reported.
  for (const auto& [spoil, error] : cases) {
    spoil();
    EXPECT_EQ(error, update());
    // This lists the whole folder and not just the store, so an escaped "../out" or a leftover of
    // the update would show up.
    EXPECT_EQ((Files{{"store/a", "old"}}), filesIn());
    EXPECT_EQ("", updater->getVersion());
  }
}

TEST_F(NetworkPackage, ASecondUpdaterLeavesAFolderInUseAlone) {
  server.stall("/game.zip", package, 20);
  make()->update();
  // Another spelling of the same folder, so comparing the path texts would not notice that it is
  // in use.
  updater->setStoragePath(folder + "./store");
  EXPECT_EQ("error 0", update());
}

TEST_F(NetworkPackage, AFileThatCannotBeMovedIsReadFromWhereItLies) {
  std::filesystem::create_directory_symlink("/proc", folder + "store/b");  // another device
  for (const char* outcome : {"success", "error 2"}) {
    // Clearing the paths makes each round prove that update() itself adds the place where the
    // unmoved file lies, also when it ends with error 2.
    FileUtils::getInstance()->setSearchPaths({});
    EXPECT_EQ(outcome, update());
    for (const auto& [path, content] : installed) EXPECT_EQ(content, FileUtils::getInstance()->getStringFromFile(path));
  }
  // A newer version is refused while the earlier one still waits to be moved.
  server.serve("/version", "3");
  EXPECT_EQ("error 0", update());
  std::filesystem::remove(folder + "store/b");
  // Creating an updater is enough to finish the move; no update() is called.
  make();
  EXPECT_EQ(installed, filesIn("store"));
}

// A byte arrives every 100 ms, so the connection is never idle for long and a limit on silence
// alone would not end it.
TEST_F(NetworkPackage, AVersionFileThatNeverEndsIsGivenUp) {
  server.on("/version", [](support::Peer& peer, auto&) {
    peer.write("HTTP/1.1 200 OK\r\n\r\n");
    while (peer.write("1")) std::this_thread::sleep_for(std::chrono::milliseconds(100));
  });
  updater->setConnectionTimeout(1);
  EXPECT_EQ("error 1", update());
}

// Builds the state between two moves: "a" is in place already, "b/c/d" still lies in the staging
// folder. The lock is released before make(), which needs the folder to finish the job.
TEST_F(NetworkPackage, KilledWhileInstallingItFinishesAtTheNextStart) {
  write("store/.update-package/files/b/c/d", "added");
  write("store/a", "new");
  FolderLock lock;
  ASSERT_TRUE(lock.take(folder + "store"));
  ASSERT_TRUE(Staging(folder + "store/", ".update-package").commit({}));
  lock.release();
  make();
  EXPECT_EQ(installed, filesIn("store"));
}

TEST_F(NetworkPackage, APackageThatIsOnTheDiskAlreadyIsNotFetchedAgain) {
  updater->setPackageUrl("127.0.0.1:1/a.zip");  // the key is stored on players' devices, and must never change
  updater->deleteVersion();
  UserDefault::getInstance()->setStringForKey("downloaded-version-code6171132249051525318", "2");
  // The remembered download equals the version the server offers, so this archive is unpacked as
  // it is. The comparison below also shows that it is deleted afterwards.
  write("store/engine-update-temp-package.zip", package);
  EXPECT_EQ("success", update());
  EXPECT_EQ(installed, filesIn("store"));
}

}  // namespace
