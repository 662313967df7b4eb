#include "engine/network/update/Downloader.h"

#include <strings.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <list>
#include <span>

#include "engine/foundation/text/StringUtils.h"
#include "engine/network/http/HttpClient.h"
#include "engine/network/transfer/Transfer.h"
#include "engine/network/update/storage.h"

namespace engine::extension {

using network::Transfer;
using network::TransferGroup;
using network::Worker;
using Error = Downloader::Error;
using ErrorCode = Downloader::ErrorCode;
using Unit = Downloader::DownloadUnit;

namespace {

constexpr std::size_t groupSize = 20;
constexpr int redirectsInBatch = 2;

std::string temporaryPath(const Unit& unit) { return unit.storagePath + ".temp"; }

Error cannotCreate(const Unit& unit, const std::string& path) {
  return {ErrorCode::CREATE_FILE_FAILED, 0, 0,
          StringUtils::format("Can not create file %s: errno %d", path.c_str(), errno), unit.customId};
}

struct Download {  // of one unit
  Unit unit;
  OutputFile file = {};
  Transfer transfer = {};
  std::int64_t size = 0;           // of the temporary file
  std::int64_t sizeOnServer = -1;  // as an answer to a request for a range names it

  std::optional<Error> prepare(bool resume) {
    if (directoryOf(unit.storagePath).empty())
      return Error{ErrorCode::INVALID_URL_OR_NAME, 0, 0, "Invalid url or filename not exist error: " + unit.srcUrl,
                   unit.customId};
    if (!file.open(temporaryPath(unit), resume)) return cannotCreate(unit, temporaryPath(unit));
    size = resume ? std::max<std::int64_t>(sizeOfFile(temporaryPath(unit)), 0) : 0;
    return std::nullopt;
  }
};

}  // namespace

// One download or one batch. It is made on the main thread, and all else of it runs on the worker.
class Downloader::Job {
 public:
  explicit Job(Downloader& owner) : owner(&owner) {
    common.connectSeconds = owner.connectionTimeout;
    common.caFile = network::HttpClient::getInstance()->getCaFilePath();
    common.wantsFile = true;
  }

  void download(Worker& thread, Download& download) {
    worker = &thread;
    describe(download);
    if (download.transfer.run(thread)) return keep(download);
    remove(download);
    const int code = download.transfer.result.code;
    const std::string message = code == Transfer::NOT_STARTED
                                    ? "Can not init curl with curl_easy_init"
                                    : "Unable to download file: [curl error]" + Transfer::textOfCode(code);
    fail({ErrorCode::CURL_EASY_FAILED, 0, code == Transfer::NOT_STARTED ? 0 : code, message, download.unit.customId});
  }

  void downloadBatch(Worker& thread, const DownloadUnits& units, const std::string& batchId) {
    worker = &thread;
    common.mostRedirects = redirectsInBatch;
    std::vector<const Unit*> all;
    for (const auto& [key, unit] : units) all.push_back(&unit);
    if (!all.empty()) {
      const bool resumes = serverResumes(all);
      TransferGroup group(thread);
      for (std::size_t first = 0; first < all.size() && !thread.isCancelled(); first += groupSize)
        downloadGroup(group, std::span(all).subspan(first, std::min(groupSize, all.size() - first)), resumes);
    }
    succeed({"", "", batchId});
  }

 private:
  // Asks for the first byte of a file that is worth resuming, and hangs up when the body begins.
  bool serverResumes(std::span<const Unit*> units) {
    for (const Unit* unit : units) {
      if (!unit->resumeDownload || sizeOfFile(temporaryPath(*unit)) <= 0) continue;
      Transfer probe;
      probe.request = common;
      probe.request.url = unit->srcUrl;
      probe.request.headers = {"Range: bytes=0-0"};
      probe.onBody = [](std::string_view) { return false; };
      probe.run(*worker);
      return probe.result.status == 206;
    }
    return false;
  }

  void downloadGroup(TransferGroup& group, std::span<const Unit*> units, bool resumes) {
    std::list<Download> downloads;
    for (const Unit* unit : units) {
      downloads.emplace_back().unit = *unit;
      start(group, downloads.back(), resumes && unit->resumeDownload);
    }
    if (const int code = group.run())
      fail({ErrorCode::CURL_MULTI_FAILED, code, 0,
            "Unable to continue the download process: [curl error]" + TransferGroup::textOfCode(code), ""});
  }

  void start(TransferGroup& group, Download& download, bool resume) {
    std::optional<Error> error = incomplete(download);
    worker->unlessCancelled([&] { return !(error = download.prepare(resume)); });
    if (error) return fail(*error);
    describe(download);
    const std::string& id = download.unit.customId;
    if (const int code = group.add(download.transfer, [this, &group, &download] { judge(group, download); }))
      fail({ErrorCode::CURL_MULTI_FAILED, code, 0,
            "Unable to add curl handler for " + id + ": [curl error]" + TransferGroup::textOfCode(code), id});
  }

  void describe(Download& download) {
    Transfer& transfer = download.transfer;
    transfer.request = common;
    transfer.request.url = download.unit.srcUrl;
    transfer.request.resumeFrom = download.size;
    transfer.onHeader = [&download](std::string_view bytes) {
      const std::string line(bytes);  // "Content-Range: bytes */1234"
      if (strncasecmp(line.c_str(), "Content-Range:", 14) == 0 && line.find('/') != line.npos)
        download.sizeOnServer = std::strtoll(line.c_str() + line.find('/') + 1, nullptr, 10);
    };
    transfer.onBody = [this, &download, subject = ++transfers](std::string_view bytes) {
      download.size += bytes.size();
      const std::int64_t most = download.unit.mostBytes;
      if ((most > 0 && download.size > most) || !download.file.write(*worker, bytes)) return false;
      const double announced = double(download.transfer.announcedSize());
      const double total = announced > 0 ? announced + double(download.transfer.request.resumeFrom) : 0;
      worker->postLatest(subject,
                         [owner = owner, total, size = double(download.size), url = download.unit.srcUrl,
                          id = download.unit.customId] { owner->tell(owner->onProgress, total, size, url, id); });
      return true;
    };
  }

  void judge(TransferGroup& group, Download& download) {
    const Transfer::Result& result = download.transfer.result;
    const bool resumed = download.transfer.request.resumeFrom > 0;
    const bool rangeRefused = resumed && (result.status == 416 || result.code == Transfer::NO_RANGES);
    if (rangeRefused && download.size != download.sizeOnServer) return start(group, download, false);
    // A server may answer a range with less than the rest of the file.
    const bool partial = result.status == 206 && download.size < download.sizeOnServer;
    if (rangeRefused || (result.code == 0 && !partial)) return keep(download);
    if (result.code == Transfer::WRITE_FAILED) remove(download);
    fail(incomplete(download));
  }

  void keep(Download& download) {  // all bytes have come
    const Unit& unit = download.unit;
    const std::string temporary = temporaryPath(unit);
    if (!download.file.close() || (isMd5(unit.md5) && !fileHasMd5(temporary, unit.md5, *worker))) {
      remove(download);
      return fail(incomplete(download));
    }
    if (!worker->unlessCancelled([&] { return std::rename(temporary.c_str(), unit.storagePath.c_str()) == 0; })) {
      const Error error = cannotCreate(unit, unit.storagePath);
      remove(download);
      return fail(error);
    }
    succeed(unit);
  }

  void remove(const Download& download) {
    worker->unlessCancelled([&] { return unlink(temporaryPath(download.unit).c_str()) == 0; });
  }

  static Error incomplete(const Download& download) {
    return {ErrorCode::DOWNLOAD_INCOMPLETE, 0, 0, "Unable to download file", download.unit.customId};
  }
  void fail(const Error& error) {
    worker->post([owner = owner, error] { owner->tell(owner->onError, error); });
  }
  void succeed(const Unit& unit) {
    worker->post(
        [owner = owner, unit] { owner->tell(owner->onSuccess, unit.srcUrl, unit.storagePath, unit.customId); });
  }

  Downloader* owner;  // for reports only, which do not run once it has ended
  Transfer::Request common;
  Worker* worker = nullptr;
  std::size_t transfers = 0;
};

Downloader::~Downloader() {
  for (const Worker::Id worker : workers) Worker::cancel(worker);
}

void Downloader::setConnectionTimeout(int seconds) {
  if (seconds >= 0) connectionTimeout = seconds;
}

void Downloader::downloadAsync(const std::string& srcUrl, const std::string& storagePath, const std::string& customId,
                               std::int64_t mostBytes) {
  const auto download = std::make_shared<Download>();
  download->unit = {.srcUrl = srcUrl, .storagePath = storagePath, .customId = customId, .mostBytes = mostBytes};
  if (const auto error = download->prepare(false)) return tell(onError, *error);
  watch(Worker::start(nullptr,
                      [job = Job(*this), download](Worker& worker) mutable { job.download(worker, *download); }));
}

void Downloader::batchDownloadAsync(const DownloadUnits& units, const std::string& batchId) {
  watch(Worker::start(nullptr, [job = Job(*this), units, batchId](Worker& worker) mutable {
    job.downloadBatch(worker, units, batchId);
  }));
}

void Downloader::batchDownloadSync(const DownloadUnits& units, const std::string& batchId) {
  watch(Worker::runHere(nullptr, [&](Worker& worker) { Job(*this).downloadBatch(worker, units, batchId); }));
}

void Downloader::watch(Worker::Id worker) {
  std::erase_if(workers, [](Worker::Id each) { return !Worker::exists(each); });
  workers.push_back(worker);
}

template <class Callback, class... Arguments>
void Downloader::tell(Callback callback, const Arguments&... arguments) {
  const auto kept = weak_from_this().lock();
  if (callback) callback(arguments...);
}

}  // namespace engine::extension
