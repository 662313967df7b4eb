// One version of a game's downloadable files, as a JSON file describes it: the version, where newer manifests and the
// files are to be had, and each file with its digest. A version file holds only the first part of that.
// A file that is missing or broken, or that names a path outside its folder, leaves the manifest not loaded.
#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/network/update/Downloader.h"
#include "engine/network/update/storage.h"

namespace engine::extension {

class Manifest : public Ref {
 public:
  enum class DownloadState { NOT_STARTED, DOWNLOADING, DOWNLOADED };
  enum class DiffType { ADDED, DELETED, MODIFIED };
  struct Asset {
    std::string md5;   // or any label that changes with the file
    std::string path;  // from the package's URL, and from the storage folder
    bool compressed = false;
    DownloadState downloadState = DownloadState::NOT_STARTED;
    Stamps extracted = {};  // the files that an archive has brought; unknown after updates by older engines
  };
  struct AssetDiff {
    Asset asset;
    DiffType type;
  };
  using Assets = std::unordered_map<std::string, Asset>;
  using Diff = std::unordered_map<std::string, AssetDiff>;

  static constexpr std::int64_t mostBytes = 64 << 20;  // of its file: room for half a million assets

  explicit Manifest(const std::string& path = "");
  ~Manifest() override;

  // ---- Files ----
  void parse(const std::string& path);
  void parseVersion(const std::string& path);
  void clear();
  bool saveToFile(const std::string& fullPath);  // as it was read, with the states and files that were set

  // ---- What it says ----
  bool isVersionLoaded() const { return versionLoaded; }
  bool isLoaded() const { return loaded; }
  bool isEmpty() const { return version.empty() && groups.empty() && assets.empty(); }  // not a manifest at all
  const std::string& getPackageUrl() const { return packageUrl; }
  std::string urlOf(const Asset& asset) const;
  const std::string& getManifestFileUrl() const { return remoteManifestUrl; }
  const std::string& getVersionFileUrl() const { return remoteVersionUrl; }
  const std::string& getVersion() const { return version; }
  const std::string& getEngineVersion() const { return engineVersion; }
  const Assets& getAssets() const { return assets; }
  // Its search paths, then its own folder, before all others. What lies in the overlay hides what lies in its folder.
  void prependSearchPaths(const std::string& overlay = "") const;

  // ---- Against another ----
  bool versionEquals(const Manifest* other) const;  // with all groups, in their order
  bool isNewerThan(const Manifest* other) const;    // numbers in the version count as numbers: 1.10 follows 1.9
  Diff genDiff(const Manifest* newer) const;
  std::string fingerprint() const;  // equal for equal versions with equal assets

  // ---- As the record of an unfinished update ----
  bool hasDownloadStates() const { return statesLoaded; }  // in its file
  void setAssetDownloadState(const std::string& key, DownloadState state);
  void setExtracted(const std::string& key, const Stamps& files);
  void collectResumeUnits(Downloader::DownloadUnits* units) const;

 private:
  struct Document;
  bool load(const std::string& path);
  bool readAssets();

  bool versionLoaded = false;
  bool loaded = false;
  bool statesLoaded = false;
  std::string root;  // the folder of the file
  std::string packageUrl, remoteManifestUrl, remoteVersionUrl;
  std::string version, engineVersion;
  std::vector<std::pair<std::string, std::string>> groups;  // name and version
  Assets assets;
  std::vector<std::string> searchPaths;
  std::unique_ptr<Document> document;
  std::unordered_set<std::string> assetsToSave;  // by key; the document is searched once, when it is saved
};

}  // namespace engine::extension
