// Sends requests over HTTP and HTTPS, each on a thread of its own, and keeps the answers in memory. Every request is
// completed once, on the main thread and in a later frame, unless the game ends first. Files are the Downloader's work.
#pragma once
#include <string>

#include "engine/foundation/base/Singleton.h"
#include "engine/network/transfer/Transfer.h"

namespace engine::network {

class HttpRequest;
class HttpResponse;

class HttpClient : public Singleton<HttpClient> {
 public:
  virtual ~HttpClient() = default;

  void sendImmediate(HttpRequest* request);  // retains it until it is completed

  int getTimeoutForConnect() const { return 30; }  // seconds
  int getTimeoutForRead() const { return 60; }     // for the whole transfer

  // ---- Full paths, empty for none; they count for what starts afterwards ----
  // Certificates that all transfers and web sockets trust beside the system's.
  const std::string& getCaFilePath() const { return caFilePath; }
  void setCaFilePath(const std::string& path) { caFilePath = path; }
  void setCookieFilePath(const std::string& path) { cookieFilePath = path; }

 private:
  Transfer::Request describe(const HttpRequest& request) const;
  static void networkThreadAlone(Worker& worker, const Transfer::Request& request, HttpResponse& response);
  static void complete(HttpResponse* response);

  std::string caFilePath;
  std::string cookieFilePath;
};

}  // namespace engine::network
