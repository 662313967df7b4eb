// Keeps a folder of files in step with a manifest on a server, and puts that folder first among the search paths. It
// fetches only what has changed, and installs all of an update or nothing. It answers through events
// (EventListenerAssetsManagerEx), whose handlers may call it again or release it. When it ends, its transfers end.
// AssetsManagerEx.cpp finds out whether there is an update, AssetsManagerExUpdate.cpp fetches and installs it.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/network/update/Downloader.h"
#include "engine/network/update/EventAssetsManagerEx.h"
#include "engine/network/update/Manifest.h"
#include "engine/network/update/Staging.h"
#include "engine/network/update/UpdateProgress.h"
#include "engine/network/update/storage.h"

namespace engine {
class EventDispatcher;
}

namespace engine::extension {

class AssetsManagerEx : public Ref {
 public:
  enum class State {
    UNCHECKED,  // also after a manifest could not be had
    VERSION_PENDING,
    VERSION_DOWNLOADING,
    VERSION_DOWNLOADED,
    MANIFEST_PENDING,
    MANIFEST_DOWNLOADING,
    MANIFEST_DOWNLOADED,
    UPDATE_AVAILABLE,
    UPDATING,
    UP_TO_DATE,  // final: another check needs another updater
    UPDATE_INCOMPLETE,
  };

  // The manifest is the one that ships with the game; the storage path is absolute. Never null.
  static AssetsManagerEx* create(const std::string& manifestPath, const std::string& storagePath);
  AssetsManagerEx(const std::string& manifestPath, const std::string& storagePath);
  ~AssetsManagerEx() override;
  static std::string eventNameOf(const AssetsManagerEx* manager);

  // ---- Requests ----
  void checkUpdate();
  void update();                // checks first, as far as that is not done; nothing in UPDATE_INCOMPLETE
  void downloadFailedAssets();  // in UPDATE_INCOMPLETE; after an update that could not begin, that begins anew

  State getState() const { return state; }
  const std::string& getStoragePath() const { return storagePath; }
  Manifest* getLocalManifest() const { return localManifest; }
  Manifest* getRemoteManifest() const { return remoteManifest; }  // null after a finished update

 protected:
  // ---- Reports of the downloader ----
  virtual void onError(const Downloader::Error& error);
  virtual void onProgress(double total, double downloaded, const std::string& url, const std::string& customId);
  virtual void onSuccess(const std::string& url, const std::string& path, const std::string& customId);

 private:
  using EventCode = EventAssetsManagerEx::EventCode;
  static constexpr const char* versionFile = "version.manifest";
  static constexpr const char* manifestFile = "project.manifest";
  static constexpr const char* temporaryManifestFile = "project.manifest.temp";
  static constexpr const char* manifestCopy = "project.manifest.copy";  // tells what to delete if the manifest is lost

  // Whether the state is still the same: a handler may have taken the next step itself. Expects the caller to hold a
  // reference to the updater.
  bool dispatchUpdateEvent(EventCode code, const std::string& assetId = "", const std::string& message = "",
                           int curleCode = 0, int curlmCode = 0);

  // ---- The start ----
  // The installed manifest, or the shipped one if that is newer. Only who has the folder's lock cleans up.
  RefPtr<Manifest> findLocalManifest(bool cleansUp) const;
  void removeInstalled(const Manifest& installed) const;
  void copyManifest() const;
  void prependSearchPaths() const;

  // ---- The check ----
  void downloadVersion();
  void parseVersionFile();
  void downloadManifest();
  void parseManifestFile();
  bool announceVersion();  // whether the update is to go on
  void backToUnchecked();

  // ---- The update ----
  void startUpdate();
  bool claimStorage();
  Manifest::Diff findChanges() const;
  std::vector<std::string> findObsolete(const Manifest::Diff& changes) const;
  void planUpdate(const Manifest::Diff& diff, const Manifest* unfinished);
  void updateAssets(const Downloader::DownloadUnits& batch);
  void onAssetProgress(const std::string& key, double total, double downloaded);
  void onAssetError(const Downloader::Error& error);
  void onAssetSuccess(const std::string& key);
  void tellPercent();
  void decompressDownloadedZips();
  using Extracted = std::map<std::string, std::optional<Stamps>>;  // by key; nothing of a broken archive
  void endBatch(const Extracted& archives, bool flushed);
  void finishUpdate();
  void failUpdate();
  void abandonUpdate();

  State state = State::UNCHECKED;
  bool waitingToUpdate = false;  // update() was called: the check goes on into the download
  std::string storagePath;
  Staging staging;
  FolderLock lock;  // held in UPDATING and UPDATE_INCOMPLETE, and let go after the downloader's end
  RefPtr<EventDispatcher> eventDispatcher;
  std::shared_ptr<Downloader> downloader;

  RefPtr<Manifest> shippedManifest, localManifest;
  RefPtr<Manifest> remoteManifest;  // from the start of an update on it holds the download states

  Downloader::DownloadUnits downloadUnits, failedUnits;
  std::vector<std::string> downloadedZips;  // by key; they wait for the end of the batch
  network::Worker::Id extraction = 0;
  UpdateProgress progress;
  float percent = 0;  // as last told: of the update, or of the manifest that is being fetched
};

}  // namespace engine::extension
