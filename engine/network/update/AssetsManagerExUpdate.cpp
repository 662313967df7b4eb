// An update in its order: plan, download into the staging folder, extract and flush on a worker, install.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <unordered_set>

#include "engine/foundation/text/StringUtils.h"
#include "engine/network/update/AssetsManagerEx.h"
#include "engine/network/update/storage.h"

namespace engine::extension {

using network::Worker;
using DownloadState = Manifest::DownloadState;

namespace {

bool isStaged(const Manifest::Diff& diff, const Staging& staging) {  // an archive is deleted once it is extracted
  return std::ranges::all_of(diff, [&](const auto& entry) {
    const auto& [asset, type] = entry.second;
    std::error_code error;
    return type == Manifest::DiffType::DELETED || asset.compressed ||
           std::filesystem::exists(staging.files() + *pathInside(asset.path), error);
  });
}

bool isDownloaded(const Manifest& record, const std::string& key) {
  const auto asset = record.getAssets().find(key);
  return asset != record.getAssets().end() && asset->second.downloadState == DownloadState::DOWNLOADED;
}

}  // namespace

// ---- Planning ----

void AssetsManagerEx::startUpdate() {
  state = State::UPDATING;
  waitingToUpdate = false;
  percent = 0;
  if (!claimStorage() || !staging.install(manifestFile)) return abandonUpdate();
  // Another copy of the game may have installed an update since this one read the folder.
  const RefPtr<Manifest> current = findLocalManifest(true);
  if (current->fingerprint() != localManifest->fingerprint()) localManifest = current;

  // What is to be fetched depends on both versions, and a server may have changed files without changing the version.
  const std::string purpose = localManifest->fingerprint() + " to " + remoteManifest->fingerprint();
  const auto unfinished = RefPtr<Manifest>::adopt(new Manifest(staging.isFor(purpose) ? staging.last() : ""));
  const bool resumes = unfinished->hasDownloadStates();
  if (!resumes && !staging.begin(purpose)) return abandonUpdate();
  const Manifest::Diff diff = findChanges();
  planUpdate(diff, resumes ? unfinished.get() : nullptr);
  if (diff.empty()) return finishUpdate();

  remoteManifest->saveToFile(staging.last());  // if that fails, a later updater starts anew
  updateAssets(downloadUnits);
  const int count = int(downloadUnits.size());
  dispatchUpdateEvent(
      EventCode::UPDATE_PROGRESS, "",
      resumes ? StringUtils::format("Resuming from previous unfinished update, %d files remains to be finished.", count)
              : StringUtils::format("Start to update %d files from remote package.", count));
}

// Two updaters on one folder would each take the other's files for their own.
bool AssetsManagerEx::claimStorage() {
  static std::unordered_map<std::string, WeakPtr<AssetsManagerEx>> users;
  WeakPtr<AssetsManagerEx>& user = users[storagePath];
  if (user && user->state == State::UPDATE_INCOMPLETE) user->backToUnchecked();  // it can begin anew
  if (!lock.take(storagePath)) return false;
  user = this;
  return true;
}

// Also what lies under the files of an archive that changes or goes: it is to be fetched again.
Manifest::Diff AssetsManagerEx::findChanges() const {
  Manifest::Diff changes = localManifest->genDiff(remoteManifest);
  std::unordered_set<std::string> covered;  // paths
  for (const auto& [key, asset] : localManifest->getAssets())
    for (const auto& [path, stamp] : asset.extracted)
      if (changes.contains(key) && stampOf(storagePath + path) == stamp) covered.insert(path);
  for (const auto& [key, asset] : remoteManifest->getAssets()) {
    if (changes.contains(key)) continue;
    const Stamps& extracted = localManifest->getAssets().at(key).extracted;
    const auto isCovered = [&](const auto& file) { return covered.contains(file.first); };
    if (covered.contains(*pathInside(asset.path)) || std::ranges::any_of(extracted, isCovered))
      changes[key] = {asset, Manifest::DiffType::MODIFIED};
  }
  return changes;
}

// The files of the old version that the new one has dropped, or has changed and keeps elsewhere. What an archive has
// brought is the player's as soon as it was changed.
std::vector<std::string> AssetsManagerEx::findObsolete(const Manifest::Diff& changes) const {
  std::unordered_set<std::string> needed;
  for (const auto& [key, asset] : remoteManifest->getAssets()) {
    needed.insert(*pathInside(asset.path));
    for (const auto& [path, stamp] : asset.extracted) needed.insert(path);
  }
  std::vector<std::string> obsolete;
  for (const auto& [key, asset] : localManifest->getAssets()) {
    if (changes.contains(key) && !needed.contains(*pathInside(asset.path))) obsolete.push_back(asset.path);
    for (const auto& [path, stamp] : asset.extracted)
      if (!needed.contains(path) && stampOf(storagePath + path) == stamp) obsolete.push_back(path);
  }
  return obsolete;
}

void AssetsManagerEx::planUpdate(const Manifest::Diff& diff, const Manifest* unfinished) {
  downloadUnits.clear();
  failedUnits.clear();
  for (const auto& [key, asset] : remoteManifest->getAssets()) {
    const std::string file = staging.files() + *pathInside(asset.path);
    const bool done = !diff.contains(key) ||
                      (unfinished && isDownloaded(*unfinished, key) && (asset.compressed || sizeOfFile(file) >= 0));
    remoteManifest->setAssetDownloadState(key, done ? DownloadState::DOWNLOADED : DownloadState::NOT_STARTED);
    const Manifest& known = diff.contains(key) && done ? *unfinished : *localManifest;
    remoteManifest->setExtracted(key, done ? known.getAssets().at(key).extracted : Stamps());
    if (done) continue;
    // A killed program has saved no state for the files that it got. They go on as unfinished ones: the server confirms
    // their size, and their digest is checked.
    if (unfinished && sizeOfFile(file) >= 0) std::rename(file.c_str(), (file + ".temp").c_str());
    makeFolders(directoryOf(file));
    downloadUnits[key] = {remoteManifest->urlOf(asset), file, key, unfinished != nullptr, asset.md5};
  }
  progress = UpdateProgress(downloadUnits.size());
}

// ---- Downloading ----

void AssetsManagerEx::updateAssets(const Downloader::DownloadUnits& batch) {
  state = State::UPDATING;
  downloader->batchDownloadAsync(batch, "@batch_update");
}

void AssetsManagerEx::onAssetProgress(const std::string& key, double total, double downloaded) {
  remoteManifest->setAssetDownloadState(key, DownloadState::DOWNLOADING);
  progress.received(key, total, downloaded);
  tellPercent();
}

void AssetsManagerEx::onAssetError(const Downloader::Error& error) {
  if (const auto unit = downloadUnits.find(error.customId); unit != downloadUnits.end()) {
    failedUnits.insert(*unit);
    progress.ended(error.customId);
    tellPercent();
  }
  dispatchUpdateEvent(EventCode::ASSET_UPDATE_FAILED, error.customId, error.message, error.curleCode, error.curlmCode);
}

void AssetsManagerEx::onAssetSuccess(const std::string& key) {
  if (remoteManifest->getAssets().at(key).compressed)
    downloadedZips.push_back(key);
  else
    remoteManifest->setAssetDownloadState(key, DownloadState::DOWNLOADED);
  failedUnits.erase(key);
  progress.ended(key);
  tellPercent();
  progress.fileDone();
  dispatchUpdateEvent(EventCode::UPDATE_PROGRESS);  // no handler can change the state UPDATING
  dispatchUpdateEvent(EventCode::ASSET_UPDATED, key);
}

void AssetsManagerEx::tellPercent() {
  if (!progress.knowsAllSizes() || int(progress.percent()) == int(percent)) return;
  percent = progress.percent();
  dispatchUpdateEvent(EventCode::UPDATE_PROGRESS);
}

// ---- The end of a batch ----

void AssetsManagerEx::decompressDownloadedZips() {
  struct Zip {
    std::string key, path;
    bool isNew;  // or it was fetched for what lay under others, and goes there again
  };
  std::vector<Zip> zips;
  const Manifest::Diff changes = localManifest->genDiff(remoteManifest);
  for (const std::string& key : std::exchange(downloadedZips, {}))
    zips.push_back({key, *pathInside(remoteManifest->getAssets().at(key).path), changes.contains(key)});
  extraction = Worker::start(nullptr, [this, zips, staging = staging](Worker& worker) {
    Extracted archives;
    for (const auto& [key, path, isNew] : zips) {
      const std::string archive = staging.files() + path;
      archives[key] = staging.extract(archive, directoryOf(path), worker, isNew);
      worker.unlessCancelled([&] { return std::remove(archive.c_str()) == 0; });
    }
    worker.post([this, archives, flushed = staging.flush(worker)] { endBatch(archives, flushed); });
  });
}

void AssetsManagerEx::endBatch(const Extracted& archives, bool flushed) {
  const RefPtr<AssetsManagerEx> kept = this;
  for (const auto& [key, files] : archives) {
    remoteManifest->setAssetDownloadState(key, files ? DownloadState::DOWNLOADED : DownloadState::NOT_STARTED);
    remoteManifest->setExtracted(key, files.value_or(Stamps()));
    if (files) continue;
    failedUnits[key] = downloadUnits.at(key);
    progress.fileUndone();
    dispatchUpdateEvent(EventCode::DECOMPRESS_FAILED, "",
                        "Unable to decompress file " + storagePath + remoteManifest->getAssets().at(key).path);
  }
  // A file that did not come is not missed where an archive has put one. Fetched later, it would replace that.
  std::erase_if(failedUnits, [&](const auto& failed) {
    const std::string path = failed.second.storagePath.substr(staging.files().size());
    const auto holdsPath = [&](const auto& archive) { return archive.second && archive.second->contains(path); };
    if (std::ranges::none_of(archives, holdsPath)) return false;
    std::remove((failed.second.storagePath + ".temp").c_str());
    remoteManifest->setAssetDownloadState(failed.first, DownloadState::DOWNLOADED);
    progress.fileDone();
    return true;
  });
  if (flushed && progress.isComplete()) return finishUpdate();
  if (flushed) remoteManifest->saveToFile(staging.last());  // it must not promise lost files
  failUpdate();
}

// On the main thread and in one go, so that no frame sees two versions.
void AssetsManagerEx::finishUpdate() {
  const Manifest::Diff diff = findChanges();
  if (!isStaged(diff, staging)) {  // somebody has cleaned up
    staging.discard();
    return abandonUpdate();
  }
  if (!remoteManifest->saveToFile(staging.last()) || !staging.commit(findObsolete(diff))) return failUpdate();
  removeStored(storagePath, temporaryManifestFile);
  staging.install(manifestFile);  // what can't be moved is read from where it lies, and the next start tries again
  copyManifest();
  localManifest = std::exchange(remoteManifest, nullptr);
  prependSearchPaths();
  state = State::UP_TO_DATE;
  lock.release();
  dispatchUpdateEvent(EventCode::UPDATE_FINISHED);
}

void AssetsManagerEx::failUpdate() {
  state = State::UPDATE_INCOMPLETE;
  dispatchUpdateEvent(EventCode::UPDATE_FAILED);
}

void AssetsManagerEx::abandonUpdate() {
  backToUnchecked();
  dispatchUpdateEvent(EventCode::UPDATE_FAILED);
}

}  // namespace engine::extension
