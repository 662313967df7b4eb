/*
 * Settles which manifest the updater starts from, then finds out whether the server has another
 * version. A check fetches the small version file first and the whole manifest when an update is
 * to go on, and ends in UP_TO_DATE, in UPDATE_AVAILABLE or back in UNCHECKED. The downloader's
 * reports drive it from step to step, and the state tells what each report is about. An outcome is
 * written to the state before its event goes out, since a handler may call in again; the code goes
 * on by itself only if the state is unchanged afterwards.
 */
#include "engine/network/update/AssetsManagerEx.h"

#include <algorithm>
#include <filesystem>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/make.h"
#include "engine/network/update/storage.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/files.h"

namespace engine::extension {

namespace fs = std::filesystem;

namespace {

constexpr const char* versionId = "@version";
constexpr const char* manifestId = "@manifest";

RefPtr<Manifest> newManifest(const std::string& path = "") { return RefPtr<Manifest>::adopt(new Manifest(path)); }

// Links and dots are resolved first. It relies on adjustPath() closing with a slash: /data/game/
// holds /data/game/save/ but not /data/games/.
bool holds(const std::string& folder, const std::string& other) {  // or is it
  std::error_code error;
  return adjustPath(fs::weakly_canonical(other, error)).starts_with(adjustPath(fs::weakly_canonical(folder, error)));
}

}  // namespace

// ---- The start ----

AssetsManagerEx* AssetsManagerEx::create(const std::string& manifestPath, const std::string& storagePath) {
  return autoreleased(new AssetsManagerEx(manifestPath, storagePath));
}

AssetsManagerEx::AssetsManagerEx(const std::string& manifestPath, const std::string& path)
    : storagePath(adjustPath(path)),
      staging(storagePath, ".update"),
      eventDispatcher(Director::hasInstance() ? Director::getInstance()->getEventDispatcher() : nullptr),
      downloader(std::make_shared<Downloader>()),
      shippedManifest(newManifest(manifestPath)),
      remoteManifest(newManifest()) {
  const auto held = [this](auto report) {  // a handler may release the updater
    return [this, report](const auto&... arguments) {
      const RefPtr<AssetsManagerEx> kept = this;
      (this->*report)(arguments...);
    };
  };
  downloader->setConnectionTimeout(8);
  downloader->setErrorCallback(held(&AssetsManagerEx::onError));
  downloader->setProgressCallback(held(&AssetsManagerEx::onProgress));
  downloader->setSuccessCallback(held(&AssetsManagerEx::onSuccess));

  makeFolders(storagePath);
  // Without the lock another may be at work in the folder, so nothing there is installed, deleted
  // or copied. It is held just for the start; an update takes it anew.
  const bool alone = staging.take(lock);
  if (alone) staging.install(manifestFile);  // the program may have been killed while it did that
  localManifest = findLocalManifest(alone);
  if (alone && localManifest != shippedManifest) copyManifest();
  lock.release();
  if (localManifest->isLoaded()) prependSearchPaths();
}

// Returns once no file change of the extraction is under way; an id of 0, for no extraction, does
// nothing.
AssetsManagerEx::~AssetsManagerEx() { network::Worker::cancel(extraction); }

std::string AssetsManagerEx::eventNameOf(const AssetsManagerEx* manager) {
  return "__cc_assets_manager_" + std::to_string(manager ? manager->objectId : 0);
}

// Settles on the installed manifest when both are loaded and the shipped one is not newer, so
// equal versions keep what was installed. Otherwise it is the shipped one, even if that is not
// loaded, and the requests then answer NO_LOCAL_MANIFEST.
RefPtr<Manifest> AssetsManagerEx::findLocalManifest(bool cleansUp) const {
  const RefPtr<Manifest> installed = newManifest(storagePath.starts_with('/') ? storagePath + manifestFile : "");
  if (installed->isEmpty()) installed->clear();  // a file with no more than {} is damaged too
  // Without either file no update was ever installed here: what lies here is an unfinished first one, or the player's.
  const bool isLost = !installed->isLoaded() &&
                      (sizeOfFile(storagePath + manifestFile) >= 0 || sizeOfFile(storagePath + manifestCopy) >= 0);
  if (isLost && cleansUp) removeInstalled(*newManifest(storagePath + manifestCopy));
  if (!installed->isLoaded() || !shippedManifest->isLoaded()) return shippedManifest;
  if (!shippedManifest->isNewerThan(installed)) return installed;
  if (cleansUp) removeInstalled(*installed);
  return shippedManifest;
}

void AssetsManagerEx::prependSearchPaths() const {
  const bool isStored = localManifest != shippedManifest;
  localManifest->prependSearchPaths(isStored && staging.isCommitted() ? staging.files() : "");
}

void AssetsManagerEx::removeInstalled(const Manifest& installed) const {
  staging.discard();
  const std::string others[] = {FileUtils::getInstance()->getWritablePath(), kit::documentsFolder(),
                                kit::bundleFolder()};  // with the player's saved games, or the game itself
  // A storage folder that is or contains one of these is not emptied; just the files that the
  // manifest knows of are removed.
  if (std::ranges::any_of(others, [&](const std::string& folder) { return holds(storagePath, folder); })) {
    for (const auto& [key, asset] : installed.getAssets()) {
      removeStored(storagePath, asset.path);
      for (const auto& [path, stamp] : asset.extracted)
        if (stampOf(storagePath + path) == stamp) removeStored(storagePath, path);
    }
  } else {
    std::error_code error, ignored;
    for (fs::directory_iterator entry(storagePath, error), end; entry != end; entry.increment(error))
      if (const fs::path name = entry->path().filename(); name != manifestFile && name != manifestCopy)
        fs::remove_all(*entry, ignored);
  }
  // The manifest and its copy go last: while one is there, the next start goes on with this.
  for (const char* file : {versionFile, temporaryManifestFile, manifestFile, manifestCopy})
    removeStored(storagePath, file);
}

void AssetsManagerEx::copyManifest() const {
  std::error_code error;
  // With update_existing the copy is made only when the manifest is newer than it, so a start
  // without a change writes nothing.
  fs::copy_file(storagePath + manifestFile, storagePath + manifestCopy, fs::copy_options::update_existing, error);
}

// ---- Requests ----

void AssetsManagerEx::checkUpdate() {
  const RefPtr<AssetsManagerEx> kept = this;
  if (!localManifest->isLoaded())
    dispatchUpdateEvent(EventCode::NO_LOCAL_MANIFEST);
  else if (state == State::UNCHECKED)
    downloadVersion();
  else if (state == State::UP_TO_DATE)
    dispatchUpdateEvent(EventCode::ALREADY_UP_TO_DATE);
  else if (state == State::UPDATE_AVAILABLE || state == State::UPDATE_INCOMPLETE)
    dispatchUpdateEvent(EventCode::NEW_VERSION_FOUND);
}

void AssetsManagerEx::update() {
  const RefPtr<AssetsManagerEx> kept = this;
  if (!localManifest->isLoaded()) {
    dispatchUpdateEvent(EventCode::NO_LOCAL_MANIFEST);
    return;
  }
  // Relies on the order of State: true from UNCHECKED to UPDATE_AVAILABLE, false for UPDATING,
  // UP_TO_DATE and UPDATE_INCOMPLETE. During a check that is already fetching, update() does no
  // more than set this, and announceVersion() reads it later.
  waitingToUpdate = state < State::UPDATING;
  // In UPDATE_AVAILABLE the remote manifest may hold no more than the version file told; then the
  // whole one is fetched first.
  if (state == State::UNCHECKED)
    downloadVersion();
  else if (state == State::UPDATE_AVAILABLE && remoteManifest->isLoaded())
    startUpdate();
  else if (state == State::UPDATE_AVAILABLE)
    downloadManifest();
}

void AssetsManagerEx::downloadFailedAssets() {
  // backToUnchecked() leaves the remote manifest as it is, so a loaded one in UNCHECKED tells an
  // update that could not begin from an updater that has not checked yet.
  if (state == State::UPDATE_INCOMPLETE)
    updateAssets(failedUnits);
  else if (state == State::UNCHECKED && remoteManifest->isLoaded())
    update();
}

bool AssetsManagerEx::dispatchUpdateEvent(EventCode code, const std::string& assetId, const std::string& message,
                                          int curleCode, int curlmCode) {
  const State before = state;
  const auto event = RefPtr<EventAssetsManagerEx>::adopt(new EventAssetsManagerEx(
      eventNameOf(this), this, code, assetId, message, curleCode, curlmCode, percent, progress.percentByFile()));
  if (eventDispatcher) eventDispatcher->dispatchEvent(event);
  // If a handler of NEW_VERSION_FOUND calls update(), the state moves on, the answer is false, and
  // the caller does not take the same step twice.
  return state == before;
}

// ---- The check ----

void AssetsManagerEx::downloadVersion() {
  if (localManifest->getVersionFileUrl().empty()) return downloadManifest();
  state = State::VERSION_DOWNLOADING;
  downloader->downloadAsync(localManifest->getVersionFileUrl(), storagePath + versionFile, versionId,
                            Manifest::mostBytes);
}

void AssetsManagerEx::parseVersionFile() {
  remoteManifest->parseVersion(storagePath + versionFile);
  if (remoteManifest->isEmpty() || announceVersion()) downloadManifest();
}

void AssetsManagerEx::downloadManifest() {
  if (localManifest->getManifestFileUrl().empty()) {
    backToUnchecked();
    dispatchUpdateEvent(EventCode::MANIFEST_DOWNLOAD_FAILED);
    return;
  }
  state = State::MANIFEST_DOWNLOADING;
  // Saved under another name, so that the installed manifest is not overwritten by one whose files
  // are still to come.
  downloader->downloadAsync(localManifest->getManifestFileUrl(), storagePath + temporaryManifestFile, manifestId,
                            Manifest::mostBytes);
}

void AssetsManagerEx::parseManifestFile() {
  remoteManifest->parse(storagePath + temporaryManifestFile);
  if (!remoteManifest->isLoaded() || remoteManifest->isEmpty()) {  // such as a server's {"error": "busy"}
    remoteManifest->clear();
    removeStored(storagePath, temporaryManifestFile);
    backToUnchecked();
    dispatchUpdateEvent(EventCode::MANIFEST_PARSE_FAILED);
  } else if (announceVersion()) {
    startUpdate();
  }
}

// Runs after the version file and again after the manifest, so handlers can hear NEW_VERSION_FOUND
// twice in one update. The dispatch stands first in the condition so that the event goes out in
// any case.
bool AssetsManagerEx::announceVersion() {
  const bool isNew = !localManifest->versionEquals(remoteManifest);
  state = isNew ? State::UPDATE_AVAILABLE : State::UP_TO_DATE;
  return dispatchUpdateEvent(isNew ? EventCode::NEW_VERSION_FOUND : EventCode::ALREADY_UP_TO_DATE) && isNew &&
         waitingToUpdate;
}

void AssetsManagerEx::backToUnchecked() {  // before the event that tells why, so that its handler can try again
  state = State::UNCHECKED;
  waitingToUpdate = false;
  lock.release();
}

// ---- Reports of the downloader: told apart by the state, since an asset may have any key ----

void AssetsManagerEx::onError(const Downloader::Error& error) {
  if (state == State::UPDATING) return onAssetError(error);
  // A version file that can't be had sends no event; handlers hear of a failure only if the
  // manifest fails as well.
  if (state == State::VERSION_DOWNLOADING) return downloadManifest();  // the whole manifest tells the version too
  backToUnchecked();
  dispatchUpdateEvent(EventCode::MANIFEST_DOWNLOAD_FAILED, error.customId, error.message, error.curleCode,
                      error.curlmCode);
}

void AssetsManagerEx::onProgress(double total, double downloaded, const std::string&, const std::string& customId) {
  if (state == State::UPDATING) return onAssetProgress(customId, total, downloaded);
  percent = percentOf(downloaded, total);
  dispatchUpdateEvent(EventCode::UPDATE_PROGRESS, customId);
}

void AssetsManagerEx::onSuccess(const std::string&, const std::string& path, const std::string& customId) {
  // In an update this comes for the assets with their paths, then with an empty path, and only
  // then are the waiting zips unpacked.
  if (state == State::VERSION_DOWNLOADING)
    parseVersionFile();
  else if (state == State::MANIFEST_DOWNLOADING)
    parseManifestFile();
  else if (path.empty())  // the batch is over
    decompressDownloadedZips();
  else
    onAssetSuccess(customId);
}

}  // namespace engine::extension
