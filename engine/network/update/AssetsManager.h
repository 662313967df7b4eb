// The simpler of the two updaters: when a version file on a server differs from the version that was installed last, it
// fetches one zip archive, installs all of it or nothing in a folder, and puts that first among the search paths.
// It is a node so that a scene can own it, and draws nothing. It lives on while an update runs.
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "engine/network/transfer/Transfer.h"
#include "engine/network/update/storage.h"
#include "engine/scene/core/Node.h"

namespace engine::extension {

class AssetsManagerDelegateProtocol;

class AssetsManager : public Node {
 public:
  enum class ErrorCode { CREATE_FILE, NETWORK, NO_NEW_VERSION, UNCOMPRESS };

  static AssetsManager* create(const std::string& packageUrl, const std::string& versionFileUrl,
                               const std::string& storagePath, const std::function<void(int)>& onError,
                               const std::function<void(int)>& onProgress, const std::function<void()>& onSuccess);
  AssetsManager(const std::string& packageUrl, const std::string& versionFileUrl, const std::string& storagePath);
  ~AssetsManager() override;

  // ---- Requests: both wait for the version file ----
  virtual bool checkUpdate();  // whether there is a new version; the delegate hears why not
  virtual void update();       // nothing while one runs, or when the package's URL lacks ".zip"
  using Node::update;

  // ---- Settings: an update that runs keeps those it began with ----
  const std::string& getPackageUrl() const { return packageUrl; }
  void setPackageUrl(const std::string& url) { packageUrl = url; }
  const std::string& getStoragePath() const { return storagePath; }
  void setStoragePath(const std::string& path);  // absolute, of a folder that exists
  const std::string& getVersionFileUrl() const { return versionFileUrl; }
  void setVersionFileUrl(const std::string& url) { versionFileUrl = url; }
  std::string getVersion() const;  // the installed one of this package's URL; empty for none
  void deleteVersion();
  unsigned getConnectionTimeout() const { return connectionTimeout; }
  void setConnectionTimeout(unsigned seconds) { connectionTimeout = seconds; }  // with 0 it is ten
  AssetsManagerDelegateProtocol* getDelegate() const { return delegate; }
  void setDelegate(AssetsManagerDelegateProtocol* value);  // retained if it is a Ref, otherwise not owned

 private:
  struct Job;
  network::Transfer::Request requestFor(const std::string& url) const;
  void finish(const Job& job, std::optional<ErrorCode> error);
  void tell(const std::function<void(AssetsManagerDelegateProtocol&)>& news);
  void tellLater(ErrorCode error);

  std::string packageUrl, versionFileUrl, storagePath;
  std::string version;  // the version file, as it was last fetched
  unsigned connectionTimeout = 0;
  bool downloading = false;
  FolderLock lock;  // held meanwhile
  AssetsManagerDelegateProtocol* delegate = nullptr;
  RefPtr<Ref> countedDelegate;
  std::unique_ptr<AssetsManagerDelegateProtocol> ownDelegate;  // of create()
};

// Hears of an update on the main thread, in a later frame than the request.
class AssetsManagerDelegateProtocol {
 public:
  virtual ~AssetsManagerDelegateProtocol() = default;
  virtual void onError(AssetsManager::ErrorCode error) = 0;
  virtual void onProgress(int percent) = 0;
  virtual void onSuccess() = 0;
};

}  // namespace engine::extension
