// What HttpClient is to send, and whom it tells of the answer. Not to be changed while it is under way.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/foundation/base/RefPtr.h"

namespace engine::network {

class HttpClient;
class HttpResponse;

class HttpRequest : public Ref {
 public:
  enum class Type { GET, POST, PUT, DELETE, UNKNOWN };
  using Callback = std::function<void(HttpClient*, HttpResponse*)>;
  using Selector = void (Ref::*)(HttpClient*, HttpResponse*);

  // ---- What is sent ----
  Type getRequestType() const { return requestType; }
  void setRequestType(Type type) { requestType = type; }
  const std::string& getUrl() const { return url; }
  void setUrl(const std::string& value) { url = value; }
  const std::vector<char>& getRequestData() const { return requestData; }  // the body of a POST or a PUT
  void setRequestData(const char* bytes, std::size_t count) { requestData = std::vector(bytes, bytes + count); }
  std::vector<std::string> getHeaders() const { return headers; }  // whole lines: "Accept: text/plain"
  void setHeaders(const std::vector<std::string>& lines) { headers = lines; }
  const std::string& getTag() const { return tag; }  // the caller's own
  void setTag(const std::string& value) { tag = value; }

  // ---- Who is told: the function, or without one the target, which is retained ----
  void setResponseCallback(const Callback& function) { callback = function; }
  void setResponseCallback(Ref* newTarget, Selector newSelector) {
    target = newTarget;
    selector = newSelector;
  }
  const Callback& getCallback() const { return callback; }
  Ref* getTarget() const { return target; }
  Selector getSelector() const { return selector; }

 private:
  Type requestType = Type::UNKNOWN;
  std::string url;
  std::vector<char> requestData;
  std::vector<std::string> headers;
  std::string tag;
  Callback callback;
  RefPtr<Ref> target;
  Selector selector = nullptr;
};

}  // namespace engine::network
