// The part of a web socket that runs on its thread, and the two queues through which it talks to the main thread. It
// knows neither the socket nor its delegate, which may be gone long before it.
#pragma once
#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <string_view>

#include "engine/network/websocket/WebSocket.h"

struct lws;
struct lws_context;

namespace engine::network {

class Worker;

struct WsAddress {
  explicit WsAddress(std::string_view url);  // "wss://host:port/path"; all but the host may be left out

  bool secure = false;
  std::string host;
  int port = 0;  // 0: not a port
  std::string path = "/";
  std::vector<std::string> protocols = {"default-protocol"};
  std::string caFile;
};

struct WsThreadMessage {
  enum class Kind { TEXT, BINARY, OPENED, FAILED, CLOSED };  // the first two travel both ways
  Kind what;
  std::string bytes = {};
};

class WsConnection {
 public:
  explicit WsConnection(const WsAddress& address) : address(address) {}

  // ---- On the main thread ----
  WebSocket::State getState() const { return state; }
  void postToSubThread(WsThreadMessage message);
  std::optional<WsThreadMessage> takeForMainThread();

  // ---- On its own ----
  void threadBody(Worker& worker);  // until the connection ends; a cancelled worker closes it

 private:
  struct Library;  // how the library calls back
  bool connect();
  void serve(const Worker& worker);
  void receive(std::string_view bytes);
  bool sendFragment();  // false closes the connection
  void end();
  void wake();
  WsThreadMessage* nextToSend();
  void postToMainThread(WsThreadMessage message);

  // ---- Shared ----
  std::atomic<WebSocket::State> state = WebSocket::State::CONNECTING;
  std::mutex mutex;
  std::deque<WsThreadMessage> toMainThread, toSubThread;
  std::atomic<std::size_t> bytesToMainThread = 0;
  lws_context* context = nullptr;  // only the thread writes it, with the lock

  // ---- Of the thread ----
  WsAddress address;
  lws* connection = nullptr;
  std::string arriving;    // the fragments so far
  bool reading = true;     // or the peer waits until the main thread has caught up
  std::size_t issued = 0;  // bytes of the first waiting message that are sent
  bool leaving = false;    // what waits is sent, then the close frame
  bool saidGoodbye = false;
  bool ended = false;
};

}  // namespace engine::network
