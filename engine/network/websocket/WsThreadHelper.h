// The main thread's hold on a web socket's connection: it starts the thread, and hands the socket one event a frame.
// The thread outlives it when it has a last message to send.
#pragma once
#include <memory>

#include "engine/network/transfer/Worker.h"
#include "engine/network/websocket/WsConnection.h"

namespace engine::network {

class WsThreadHelper : public Ref {
 public:
  void startThread(WebSocket& socket, const WsAddress& address);
  void stop();  // the socket hears no more, and the connection is closed

  WebSocket::State getState() const { return connection->getState(); }
  void postToSubThread(WsThreadMessage message) { connection->postToSubThread(std::move(message)); }
  void update(float);

 private:
  WebSocket* socket = nullptr;
  std::shared_ptr<WsConnection> connection;
  Worker::Id worker = 0;
};

}  // namespace engine::network
