#include "engine/scripting/host/LuaWebSocket.h"

#include "engine/scripting/host/Payload.h"

namespace engine {

LuaWebSocket::~LuaWebSocket() { script::forget(this); }

void LuaWebSocket::sendString(const std::string& text) {
  if (text.find('\0') == text.npos)
    send(text);
  else
    send(reinterpret_cast<const unsigned char*>(text.data()), unsigned(text.size()));
}

void LuaWebSocket::setHandler(HandlerKind kind, const script::Handler& handler) {
  if (std::size_t(kind) < handlers.size()) handlers[std::size_t(kind)] = handler;
}

void LuaWebSocket::onOpen(WebSocket*) { handlerOf(HandlerKind::OPEN)(""); }
void LuaWebSocket::onMessage(WebSocket*, const Data& data) {
  handlerOf(HandlerKind::MESSAGE)(script::Payload{{data.bytes, data.len}, data.isBinary});
}
void LuaWebSocket::onClose(WebSocket*) { handlerOf(HandlerKind::CLOSE)(""); }
void LuaWebSocket::onError(WebSocket*, ErrorCode) { handlerOf(HandlerKind::ERROR)(""); }

}  // namespace engine
