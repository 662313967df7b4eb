// What came of an HttpRequest. It ends when the request's callback returns, unless that retains it.
#pragma once
#include <cstdint>

#include "engine/network/http/HttpRequest.h"

namespace engine::network {

class HttpResponse : public Ref {
 public:
  explicit HttpResponse(HttpRequest* request) : request(request) {}

  HttpRequest* getHttpRequest() const { return request; }
  bool isSucceed() const { return responseCode / 100 == 2; }
  std::int64_t getResponseCode() const { return responseCode; }  // -1 when the exchange was not completed
  std::vector<char>* getResponseData() { return &responseData; }
  std::vector<char>* getResponseHeader() { return &responseHeader; }  // as it came, with those of all redirects
  const std::string& getErrorBuffer() const { return errorBuffer; }   // why it was not completed

 private:
  friend class HttpClient;

  RefPtr<HttpRequest> request;
  std::int64_t responseCode = -1;
  std::vector<char> responseData;
  std::vector<char> responseHeader;
  std::string errorBuffer;
};

}  // namespace engine::network
