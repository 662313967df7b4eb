/*
 * Turns a script's open and send into a transfer of HttpClient and brings the answer back. send
 * copies the stored method, URL and headers into a native request; its callback passes the
 * response to complete, which keeps what a success brought and then calls the script's handler.
 * currentRequest ties each callback to its own send: open and send both raise it, so an older
 * answer finds another number and is dropped. Headers set for one request stay for the next.
 */
#include "engine/scripting/host/LuaMinXmlHttpRequest.h"

#include <sstream>

#include "engine/network/http/HttpClient.h"
#include "engine/network/http/HttpResponse.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"

namespace engine {

using network::HttpRequest;

static HttpRequest::Type typeOfMethod(const std::string& method) {
  if (method == "get" || method == "GET") return HttpRequest::Type::GET;
  if (method == "post" || method == "POST") return HttpRequest::Type::POST;
  if (method == "put" || method == "PUT") return HttpRequest::Type::PUT;
  if (method == "delete" || method == "DELETE") return HttpRequest::Type::DELETE;
  return HttpRequest::Type::UNKNOWN;
}

// ---- The request ----

void LuaMinXmlHttpRequest::open(const std::string& newMethod, const std::string& newUrl) {
  method = newMethod;
  url = newUrl;
  // Only the end of the URL counts: "a.json" switches to JSON, "a.json?x=1" leaves the type as it
  // was.
  if (url.size() > 5 && url.ends_with(".json")) responseType = ResponseType::JSON;
  readyState = ReadyState::OPENED;
  status = 0;
  aborted = false;
  ++currentRequest;
}

void LuaMinXmlHttpRequest::setRequestHeader(const std::string& name, const std::string& value) {
  // emplace keeps a value that is there, so "a" and then "b" for one name become "a,b". Names that
  // differ in case are two headers.
  const auto [header, isNew] = requestHeaders.emplace(name, value);
  if (!isNew) header->second += "," + value;
}

void LuaMinXmlHttpRequest::send(const std::string& body) {
  if (readyState == ReadyState::DONE) open(method, url);  // or a failure would pass for the last success
  const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
  request->setRequestType(typeOfMethod(method));
  request->setUrl(url);
  request->setRequestData(body.data(), body.size());
  std::vector<std::string> lines;
  for (const auto& [name, value] : requestHeaders) lines.push_back(name + ": " + value);
  request->setHeaders(lines);
  // The captured RefPtr keeps this object alive for the callback. After abort, only open makes
  // answers count again.
  request->setResponseCallback(
      [self = RefPtr(this), number = ++currentRequest](network::HttpClient*, network::HttpResponse* response) {
        if (number == self->currentRequest && !self->aborted) self->complete(*response);
      });
  network::HttpClient::getInstance()->sendImmediate(request);
}

void LuaMinXmlHttpRequest::abort() {
  aborted = true;
  readyState = ReadyState::UNSENT;
}

// ---- The answer ----

void LuaMinXmlHttpRequest::complete(network::HttpResponse& response) {
  // After a failure the body, headers and status text of the last success remain; the handler is
  // called all the same and can tell by the ready state.
  if (response.isSucceed()) {
    responseHeaders.clear();
    std::istringstream lines(std::string(response.getResponseHeader()->begin(), response.getResponseHeader()->end()));
    for (std::string line; std::getline(lines, line);) parseHeaderLine(line);
    readyState = ReadyState::DONE;
    status = int(response.getResponseCode());
    responseBody.assign(response.getResponseData()->begin(), response.getResponseData()->end());
  }
  if (ScriptHandlerMgr::hasInstance())
    ScriptHandlerMgr::getInstance()->call(this, HandlerType::XMLHTTPREQUEST_READY_STATE, "");
}

// "HTTP/1.1 404 Not Found" has no colon, so it is taken apart by words: behind the one with HTTP
// come "404" and "Not", and statusText becomes "404 Not". Of headers with the same name the last
// one stays.
void LuaMinXmlHttpRequest::parseHeaderLine(const std::string& line) {
  if (const auto colon = line.find(':'); colon != line.npos) {
    responseHeaders[line.substr(0, colon)] = line.substr(colon + 1);
    return;
  }
  std::istringstream words(line);
  const auto next = [&words] {  // only blanks part words: the carriage return stays
    std::string word;
    while (word.empty() && std::getline(words, word, ' ')) {
    }
    return word;
  };
  for (std::string word = next(); !word.empty(); word = next()) {
    if (word.find("HTTP") == word.npos) continue;
    statusText = next() + ' ';
    statusText += next();
  }
}

std::string LuaMinXmlHttpRequest::getAllResponseHeaders() const {
  std::string all;
  for (const auto& [name, value] : responseHeaders) all += name + ": " + value + "\n";
  return all;
}

std::optional<std::string> LuaMinXmlHttpRequest::getResponseHeader(const std::string& name) const {
  const auto found = responseHeaders.find(name);
  return found == responseHeaders.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace engine
