// The web socket of scripts: its own delegate, which passes each event on to a script's function. It has no count and
// ends with its userdata, perhaps inside one of its handlers.
#pragma once
#include <array>

#include "engine/network/websocket/WebSocket.h"
#include "engine/scripting/runtime/Handler.h"

namespace engine {

class LuaWebSocket : public network::WebSocket, public network::WebSocket::Delegate {
 public:
  enum class HandlerKind { OPEN, MESSAGE, CLOSE, ERROR };

  ~LuaWebSocket() override;  // no handler hears of it

  void sendString(const std::string& text);                           // with a zero byte in it, as a binary message
  void setHandler(HandlerKind kind, const script::Handler& handler);  // other kinds are ignored

  // ---- As its delegate ----
  void onOpen(WebSocket*) override;
  void onMessage(WebSocket*, const Data& data) override;
  void onClose(WebSocket*) override;
  void onError(WebSocket*, ErrorCode) override;

 private:
  script::Handler handlerOf(HandlerKind kind) const { return handlers[std::size_t(kind)]; }  // a copy, for the call

  std::array<script::Handler, 4> handlers;
};

template <>
struct script::TopOf<LuaWebSocket> {
  using type = LuaWebSocket;
};

}  // namespace engine
