#include "engine/network/websocket/WebSocket.h"

#include "engine/network/http/HttpClient.h"
#include "engine/network/websocket/WsThreadHelper.h"

namespace engine::network {

using Kind = WsThreadMessage::Kind;

WebSocket::WebSocket() = default;
WebSocket::~WebSocket() { closeSilently(); }

bool WebSocket::init(Delegate& newDelegate, const std::string& url, const std::vector<std::string>* protocols) {
  closeSilently();
  delegate = &newDelegate;
  WsAddress address(url);
  if (protocols && !protocols->empty()) address.protocols = *protocols;
  address.caFile = HttpClient::getInstance()->getCaFilePath();
  helper = RefPtr<WsThreadHelper>::adopt(new WsThreadHelper);
  helper->startThread(*this, address);
  return true;
}

WebSocket::State WebSocket::getReadyState() const { return helper ? helper->getState() : stateAlone; }

void WebSocket::send(const std::string& text) {
  if (getReadyState() == State::OPEN) helper->postToSubThread({Kind::TEXT, text});
}

void WebSocket::send(const unsigned char* bytes, unsigned length) {
  if (getReadyState() == State::OPEN) helper->postToSubThread({Kind::BINARY, std::string(bytes, bytes + length)});
}

void WebSocket::close() {
  if (closeSilently()) delegate->onClose(this);
}

bool WebSocket::closeSilently() {
  stateAlone = getReadyState() == State::CLOSING ? State::CLOSING : State::CLOSED;
  if (!helper) return false;
  helper->stop();
  helper = nullptr;
  return true;
}

void WebSocket::onMainThreadMessage(const WsThreadMessage& message) {
  switch (message.what) {
    case Kind::OPENED:
      return delegate->onOpen(this);
    case Kind::TEXT:
    case Kind::BINARY:
      return delegate->onMessage(this, {message.bytes.c_str(), message.bytes.size(), message.what == Kind::BINARY});
    case Kind::FAILED:
      return delegate->onError(this, ErrorCode::CONNECTION_FAILURE);
    case Kind::CLOSED:
      return close();
  }
}

}  // namespace engine::network
