// A client's end of a web socket. It connects, sends and receives on a thread of its own; its delegate hears of that on
// the main thread, one event a frame, and may close or delete the socket in any of its calls.
//   socket.init(delegate, "wss://example.org/chat");   // then onOpen, onMessage …, onClose; or onError, onClose
#pragma once
#include <string>
#include <vector>

#include "engine/foundation/base/RefPtr.h"

namespace engine::network {

class WsThreadHelper;
struct WsThreadMessage;

class WebSocket {
 public:
  enum class State { CONNECTING, OPEN, CLOSING, CLOSED };  // one that could not connect stays CLOSING
  enum class ErrorCode { CONNECTION_FAILURE = 1 };

  struct Data {         // a whole message, valid during the call
    const char* bytes;  // a zero byte follows them
    std::size_t len;
    bool isBinary;
  };

  class Delegate {
   public:
    virtual ~Delegate() = default;
    virtual void onOpen(WebSocket* socket) = 0;
    virtual void onMessage(WebSocket* socket, const Data& data) = 0;
    virtual void onClose(WebSocket* socket) = 0;
    virtual void onError(WebSocket* socket, ErrorCode error) = 0;
  };

  WebSocket();
  WebSocket(const WebSocket&) = delete;
  virtual ~WebSocket();  // closes; the delegate is not told, since it may own the socket and be ending itself

  // The delegate is not owned. Always true: a failure is told to the delegate.
  bool init(Delegate& delegate, const std::string& url, const std::vector<std::string>* protocols = nullptr);
  State getReadyState() const;

  // ---- Nothing happens unless the socket is open ----
  void send(const std::string& text);
  void send(const unsigned char* bytes, unsigned length);

  // Does not wait: what was sent before still goes out, for a second at most. The delegate hears onClose before this
  // returns, unless it has heard it already, and nothing afterwards.
  void close();

 private:
  friend class WsThreadHelper;
  bool closeSilently();  // whether the end was still to be told
  void onMainThreadMessage(const WsThreadMessage& message);

  Delegate* delegate = nullptr;
  RefPtr<WsThreadHelper> helper;         // from init until the end is told
  State stateAlone = State::CONNECTING;  // without a helper
};

}  // namespace engine::network
