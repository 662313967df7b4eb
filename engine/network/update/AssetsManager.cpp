/*
 * Compares a version file from a server with the version noted for the package's URL, and when
 * they differ has a worker fetch the zip archive and unpack it into a staging folder. The worker
 * gets a Job, a copy of the settings, and its outcome comes back to finish() on the main thread,
 * which commits, installs and tells the delegate. Two notes per package URL outlive the program:
 * the installed version, and the version whose archive lies complete on the disk. The folder's
 * lock is held from update() to finish().
 */
#include "engine/network/update/AssetsManager.h"

#include "engine/foundation/base/make.h"
#include "engine/network/http/HttpClient.h"
#include "engine/network/transfer/Worker.h"
#include "engine/network/update/Staging.h"
#include "engine/network/update/UpdateProgress.h"
#include "engine/network/update/storage.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/platform/files/UserDefault.h"

namespace engine::extension {

using network::Transfer;
using network::Worker;
using Delegate = AssetsManagerDelegateProtocol;

namespace {

constexpr const char* packageFile = "engine-update-temp-package.zip";
constexpr const char* installedKey = "current-version-code";
constexpr const char* downloadedKey = "downloaded-version-code";  // whose package waits on the disk
constexpr unsigned usualConnectionTimeout = 10;                   // the game stands still while it checks
// Keeps the cast to int and the doubling in checkUpdate() in range: at most 2 * 100'000 = 200'000
// seconds.
constexpr unsigned longestConnectionTimeout = 100'000;

// A hash of 42 gives "current-version-code42". Versions noted on players' devices are found by
// this key, so another hash or prefix would make them look absent.
std::string keyOf(const char* prefix, const std::string& packageUrl) {
  return prefix + std::to_string(std::int64_t(fixedHash(packageUrl)));
}
std::string recall(const char* prefix, const std::string& packageUrl) {
  return UserDefault::getInstance()->getStringForKey(keyOf(prefix, packageUrl).c_str());
}
void note(const char* prefix, const std::string& packageUrl, const std::string& version) {
  UserDefault::getInstance()->setStringForKey(keyOf(prefix, packageUrl).c_str(), version);
}

Staging stagingOf(const std::string& storagePath) { return {storagePath, ".update-package"}; }

// Files that are committed but not yet moved go before the folder, where older ones of the same
// name may still lie.
void putFirstInSearch(const std::string& folder) {
  std::vector<std::string> paths = {folder};
  const Staging staging = stagingOf(folder);
  if (staging.isCommitted()) paths.insert(paths.begin(), staging.files());  // with what could not be moved
  FileUtils::getInstance()->putFirstInSearch(paths);
}

// The callback gets an error as its place in the enum, from 0 for CREATE_FILE to 3 for UNCOMPRESS,
// so reordering ErrorCode changes what it hears.
struct Callbacks : Delegate {
  std::function<void(int)> error, progress;
  std::function<void()> success;

  void onError(AssetsManager::ErrorCode code) override {
    if (error) error(int(code));
  }
  void onProgress(int percent) override {
    if (progress) progress(percent);
  }
  void onSuccess() override {
    if (success) success();
  }
};

}  // namespace

// One update, as the worker sees it.
struct AssetsManager::Job {
  AssetsManager* owner;  // for reports only
  Transfer::Request request;
  std::string storagePath, version;
  bool isDownloaded;

  // No error means that the archive lies unpacked and flushed in the staging folder; finish()
  // still has to commit it.
  std::optional<ErrorCode> run(Worker& worker) const {
    if (!storagePath.starts_with('/')) return ErrorCode::CREATE_FILE;
    if (!isDownloaded)
      if (const auto error = download(worker)) return error;
    const Staging staging = stagingOf(storagePath);
    const bool ready = worker.unlessCancelled([&] { return staging.begin(packageFile); }) &&
                       staging.extract(storagePath + packageFile, "", worker) && staging.flush(worker);
    if (ready) return std::nullopt;
    worker.unlessCancelled([&] {
      staging.discard();
      return true;
    });
    return ErrorCode::UNCOMPRESS;
  }

  std::optional<ErrorCode> download(Worker& worker) const {
    OutputFile file;
    if (!worker.unlessCancelled([&] { return file.open(storagePath + packageFile); })) return ErrorCode::CREATE_FILE;
    Transfer transfer;
    transfer.request = request;
    double size = 0;
    int lastPercent = 0;
    transfer.onBody = [&](std::string_view bytes) {
      size += double(bytes.size());
      const int percent = int(percentOf(size, double(transfer.announcedSize())));
      // Whole percents only: going from 41.2 to 41.9 tells nothing, going on to 42.0 does.
      if (std::exchange(lastPercent, percent) != percent)
        worker.postLatest(0, [owner = owner, percent] { owner->tell([=](Delegate& to) { to.onProgress(percent); }); });
      return file.write(worker, bytes);
    };
    if (!transfer.run(worker)) return ErrorCode::NETWORK;
    if (!file.close()) return ErrorCode::CREATE_FILE;
    // Noted only once the file is closed, and ahead of finish(), which clears it again. If the
    // program ends during the extraction, the next update() to the same version finds the note and
    // skips the download.
    worker.post([url = request.url, version = version] {
      note(downloadedKey, url, version);
      UserDefault::getInstance()->flush();
    });
    return std::nullopt;
  }
};

AssetsManager* AssetsManager::create(const std::string& packageUrl, const std::string& versionFileUrl,
                                     const std::string& storagePath, const std::function<void(int)>& onError,
                                     const std::function<void(int)>& onProgress,
                                     const std::function<void()>& onSuccess) {
  auto callbacks = std::make_unique<Callbacks>();
  callbacks->error = onError;
  callbacks->progress = onProgress;
  callbacks->success = onSuccess;
  auto* manager = new AssetsManager(packageUrl, versionFileUrl, storagePath);
  // Callbacks is no Ref, so setDelegate() does not retain it; ownDelegate does, even after another
  // delegate is set.
  manager->setDelegate(callbacks.get());
  manager->ownDelegate = std::move(callbacks);
  return autoreleased(manager);
}

AssetsManager::AssetsManager(const std::string& packageUrl, const std::string& versionFileUrl,
                             const std::string& storagePath)
    : packageUrl(packageUrl), versionFileUrl(versionFileUrl) {
  setStoragePath(storagePath);
}

AssetsManager::~AssetsManager() = default;

// ---- Requests ----

bool AssetsManager::checkUpdate() {
  if (versionFileUrl.empty()) return false;
  version.clear();
  Transfer transfer;
  transfer.request = requestFor(versionFileUrl);
  transfer.request.totalSeconds = 2 * transfer.request.connectSeconds;  // it may come byte by byte
  transfer.onBody = [this](std::string_view bytes) {
    version += bytes;
    return version.size() <= 1 << 20;  // more is no version, and might never end
  };
  bool fetched = false;
  // The work has ended when runHere() returns, so it may capture locals by reference. Without a
  // director it does not run, and fetched stays false.
  Worker::runHere(nullptr, [&](Worker& worker) { fetched = transfer.run(worker); });
  // Any difference counts, an older version or a line break at the end too.
  if (fetched && version != getVersion()) return true;
  tellLater(fetched ? ErrorCode::NO_NEW_VERSION : ErrorCode::NETWORK);
  if (fetched) putFirstInSearch(storagePath);
  return false;
}

void AssetsManager::update() {
  if (downloading || packageUrl.find(".zip") == packageUrl.npos || !checkUpdate()) return;
  if (!lock.take(storagePath)) return tellLater(ErrorCode::CREATE_FILE);
  if (!stagingOf(storagePath).install()) {  // half a package would be lost
    lock.release();
    return tellLater(ErrorCode::CREATE_FILE);
  }
  downloading = true;
  // An empty note means that no package waits, so an empty version must not match it.
  const bool isDownloaded = !version.empty() && recall(downloadedKey, packageUrl) == version;
  if (!isDownloaded) note(downloadedKey, packageUrl, "");  // that package is about to be overwritten
  const Job job = {this, requestFor(packageUrl), storagePath, version, isDownloaded};
  // The job runs while the inner capture is being built, on the worker's thread; only finish()
  // runs on the main thread.
  Worker::start(
      this, [job](Worker& worker) { worker.post([job, error = job.run(worker)] { job.owner->finish(job, error); }); });
}

Transfer::Request AssetsManager::requestFor(const std::string& url) const {
  Transfer::Request request;
  request.url = url;
  request.wantsFile = true;
  const unsigned seconds = connectionTimeout ? connectionTimeout : usualConnectionTimeout;
  request.connectSeconds = int(std::min(seconds, longestConnectionTimeout));
  request.caFile = network::HttpClient::getInstance()->getCaFilePath();
  return request;
}

// Installs on the main thread and in one go, so that no frame sees two versions.
void AssetsManager::finish(const Job& job, std::optional<ErrorCode> error) {
  const Staging staging = stagingOf(job.storagePath);
  if (!error && !staging.commit({})) error = ErrorCode::UNCOMPRESS;
  if (!error) {
    staging.install();  // what can't be moved is read from where it lies, and the next start tries again
    note(installedKey, job.request.url, job.version);
  }
  note(downloadedKey, job.request.url, "");
  UserDefault::getInstance()->flush();
  removeStored(job.storagePath, packageFile);  // also half of one, which would leave the disk full
  // Both are given back before the delegate hears, so that its handler can call update() again.
  downloading = false;
  lock.release();
  if (error) return tell([&](Delegate& to) { to.onError(*error); });
  putFirstInSearch(job.storagePath);
  tell([](Delegate& to) { to.onSuccess(); });
}

void AssetsManager::tell(const std::function<void(Delegate&)>& news) {
  // A handler may set another delegate, which could otherwise end the one whose code is running.
  const RefPtr<Ref> kept = countedDelegate;
  if (delegate) news(*delegate);
}

// Goes through post() so that the delegate hears after the request has returned; this object is
// retained until then.
void AssetsManager::tellLater(ErrorCode error) {
  Worker::runHere(
      this, [&](Worker& worker) { worker.post([this, error] { tell([=](Delegate& to) { to.onError(error); }); }); });
}

// ---- Settings ----

void AssetsManager::setStoragePath(const std::string& path) {
  storagePath = adjustPath(path);
  const Staging staging = stagingOf(storagePath);
  // Skipped while another holds the folder; the lock is let go at the end of this statement.
  if (FolderLock start; staging.take(start)) staging.install();  // the program may have been killed while it did that
}

std::string AssetsManager::getVersion() const { return recall(installedKey, packageUrl); }
// Only the note is emptied: the files stay, and the next check takes any version that is not empty
// for new.
void AssetsManager::deleteVersion() { note(installedKey, packageUrl, ""); }

void AssetsManager::setDelegate(Delegate* value) {
  delegate = value;
  countedDelegate = dynamic_cast<Ref*>(value);
}

}  // namespace engine::extension
