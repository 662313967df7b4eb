/*
 * Carries a request from the calling thread to a worker and its answer back to the callback.
 * sendImmediate copies the request's settings into a Transfer::Request, the worker runs that and
 * fills the response, and a posted call to complete tells the game. The response is handed over in
 * that order, so it needs no lock.
 */
#include "engine/network/http/HttpClient.h"

#include "engine/network/http/HttpResponse.h"
#include "engine/network/transfer/Worker.h"

namespace engine::network {

using Type = HttpRequest::Type;

static constexpr std::size_t mostBytes = 256 << 20;  // of an answer: it is kept in memory, and some never end

void HttpClient::sendImmediate(HttpRequest* request) {
  if (!request) return;
  // Until it is completed nobody else knows the response: the worker may fill it in, and never touches its count.
  const auto response = RefPtr<HttpResponse>::adopt(new HttpResponse(request));
  // Relies on the order of the enum, where UNKNOWN follows DELETE. An unknown type still goes
  // through the worker, so its callback comes the same way as for others.
  const bool known = request->getRequestType() >= Type::GET && request->getRequestType() <= Type::DELETE;
  if (!known) response->errorBuffer = "Unknown request type: only GET, POST, PUT and DELETE are sent";
  // describe runs here, before the worker starts, so the worker reads its own copy of the
  // settings.
  Worker::start(response, [known, response = response.get(), described = describe(*request)](Worker& worker) {
    if (known) networkThreadAlone(worker, described, *response);
    worker.post([response] { complete(response); });
  });
}

Transfer::Request HttpClient::describe(const HttpRequest& request) const {
  const Type type = request.getRequestType();
  Transfer::Request result;
  result.url = request.getUrl();
  if (type == Type::POST || type == Type::PUT) {
    result.method = type == Type::POST ? Transfer::Method::POST : Transfer::Method::PUT;
    result.body.assign(request.getRequestData().begin(), request.getRequestData().end());
    // A redirect of a POST or PUT is not followed: a 302 reaches the callback as the answer.
    result.mostRedirects = 0;
  } else if (type == Type::DELETE) {
    result.method = Transfer::Method::DELETE;
  }
  result.headers = request.getHeaders();
  result.connectSeconds = getTimeoutForConnect();
  result.totalSeconds = getTimeoutForRead();
  result.caFile = caFilePath;
  result.cookieFile = cookieFilePath;
  return result;
}

void HttpClient::networkThreadAlone(Worker& worker, const Transfer::Request& request, HttpResponse& response) {
  const auto appendTo = [](std::vector<char>& all) {
    return [&all](std::string_view bytes) {
      all.insert(all.end(), bytes.begin(), bytes.end());
      return all.size() <= mostBytes;
    };
  };
  Transfer transfer;
  transfer.request = request;
  transfer.onBody = appendTo(response.responseData);
  transfer.onHeader = appendTo(response.responseHeader);
  // After a failure the code stays -1, even if a status line and part of the body had arrived.
  if (transfer.run(worker)) response.responseCode = transfer.result.status;
  response.errorBuffer = transfer.result.text;
}

void HttpClient::complete(HttpResponse* response) {
  const HttpRequest* request = response->getHttpRequest();
  // Target and callback are held by copies, so they outlive the call even if it changes the
  // request. A function takes precedence over a target.
  const RefPtr<Ref> target = request->getTarget();
  if (const HttpRequest::Callback callback = request->getCallback())
    callback(getInstance(), response);
  else if (target && request->getSelector())
    (target.get()->*request->getSelector())(getInstance(), response);
}

}  // namespace engine::network
