// The HTTP request of scripts, in the manner of a browser's: open, send, and one call of the script's handler when it
// is over. It lives until then by itself. It may be used again; only the answer to its latest request counts.
#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/foundation/base/Ref.h"

namespace engine {

namespace network {
class HttpResponse;
}

class LuaMinXmlHttpRequest : public Ref {
 public:
  enum class ReadyState { UNSENT = 0, OPENED = 1, DONE = 4 };  // a request that fails stays OPENED
  enum class ResponseType { STRING = 0, ARRAY_BUFFER = 1, JSON = 4 };

  // ---- The request ----
  void open(const std::string& method, const std::string& url);
  void setRequestHeader(const std::string& name, const std::string& value);  // a second value is joined with a comma
  void send(const std::string& body);
  void abort();  // the transfer goes on, unheard

  // ---- The answer: of the last one with a status of 2xx ----
  ReadyState getReadyState() const { return readyState; }
  int getStatus() const { return status; }  // 0 unless it is DONE
  const std::string& getStatusText() const { return statusText; }
  const std::string& getResponseText() const { return responseBody; }
  std::string getAllResponseHeaders() const;
  // All that follows the colon, with the blank and the carriage return.
  std::optional<std::string> getResponseHeader(const std::string& name) const;

  ResponseType responseType = ResponseType::STRING;
  unsigned timeout = 0;  // these two have no effect
  bool withCredentials = true;

 private:
  void complete(network::HttpResponse& response);
  void parseHeaderLine(const std::string& line);

  std::string method, url;
  std::map<std::string, std::string> requestHeaders, responseHeaders;
  unsigned currentRequest = 0;  // counts up, so that an earlier answer is known as such
  bool aborted = false;
  ReadyState readyState = ReadyState::UNSENT;
  int status = 0;
  std::string statusText, responseBody;
};

}  // namespace engine
