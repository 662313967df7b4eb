// Fetches files on worker threads, one at a time or in batches, and reports on the main thread. A file is written as
// "name.temp" and gets its name only when it is whole. Expects to be owned by a std::shared_ptr. When it ends, its
// transfers end: they report nothing and change no file any more.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/network/transfer/Worker.h"

namespace engine::extension {

class Downloader : public std::enable_shared_from_this<Downloader> {
 public:
  enum class ErrorCode {
    CREATE_FILE_FAILED = 0,
    DOWNLOAD_INCOMPLETE = 1,  // any failure of a transfer in a batch, and a wrong digest
    CURL_MULTI_FAILED = 5,
    CURL_EASY_FAILED = 6,
    INVALID_URL_OR_NAME = 7,
  };
  struct Error {
    ErrorCode code;
    int curlmCode = 0;
    int curleCode = 0;
    std::string message;
    std::string customId;
    std::string url = {};  // always empty
  };
  struct DownloadUnit {
    std::string srcUrl;
    std::string storagePath;  // absolute, in a folder that exists
    std::string customId;
    bool resumeDownload = false;  // go on with the temporary file, if the server can
    std::string md5 = {};         // checked when it is 32 hexadecimal digits
    std::int64_t mostBytes = 0;   // more is a failure; 0: as many as come
  };
  using DownloadUnits = std::unordered_map<std::string, DownloadUnit>;

  using ErrorCallback = std::function<void(const Error&)>;
  // The total is 0 when the server names none. Of several reports between two frames only the last is made.
  using ProgressCallback =
      std::function<void(double total, double downloaded, const std::string& url, const std::string& customId)>;
  using SuccessCallback =
      std::function<void(const std::string& url, const std::string& storagePath, const std::string& customId)>;

  ~Downloader();

  // ---- Settings ----
  int getConnectionTimeout() const { return connectionTimeout; }
  void setConnectionTimeout(int seconds);  // 0: the library's own; less is ignored
  void setErrorCallback(const ErrorCallback& callback) { onError = callback; }
  void setProgressCallback(const ProgressCallback& callback) { onProgress = callback; }
  void setSuccessCallback(const SuccessCallback& callback) { onSuccess = callback; }

  // ---- Each file ends in one success or one error ----
  // A file that can't be created is reported before this returns. After a failure nothing is left.
  void downloadAsync(const std::string& srcUrl, const std::string& storagePath, const std::string& customId,
                     std::int64_t mostBytes = 0);
  // Twenty at a time; what arrived of a failed one stays, unless the disk is full. The end is a success with two empty
  // texts and the batch's id.
  void batchDownloadAsync(const DownloadUnits& units, const std::string& batchId);
  void batchDownloadSync(const DownloadUnits& units, const std::string& batchId);  // the reports still come later

 private:
  class Job;
  void watch(network::Worker::Id worker);
  template <class Callback, class... Arguments>
  void tell(Callback callback, const Arguments&... arguments);

  int connectionTimeout = 5;
  ErrorCallback onError;
  ProgressCallback onProgress;
  SuccessCallback onSuccess;
  std::vector<network::Worker::Id> workers;
};

}  // namespace engine::extension
