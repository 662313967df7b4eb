// The network side of the debug console: clients, their lines and uploads, on a thread of its own that never waits for
// a single one of them. It knows no engine object; lines go to a function that is called on that thread.
#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "kit/files.h"

namespace engine {

class ConsoleServer {
 public:
  // One connection. Whoever holds it keeps its descriptor from being used for another one.
  struct Client {
    explicit Client(int descriptor) : descriptor(descriptor) {}
    ~Client();
    const int descriptor;
    std::string input;   // received and not handled yet
    std::string output;  // waits until the client takes it
    std::unique_ptr<kit::FileReplacement> upload;
    std::atomic<int> waitingLines = 0;  // handed on, and not taken yet
    bool heldBack = false;              // too many wait: it is not read from, and `input` may hold more of them
    bool saidAll = false;               // sends no more lines, and leaves once those it sent are answered
    std::atomic<bool> cutOff = false;   // the end of its bytes is not the end that it meant
    std::atomic<bool> exited = false;   // by disconnect: what it said after that is not heard
  };
  using ClientPointer = std::shared_ptr<Client>;
  using LineHandler = std::function<void(const ClientPointer&, const std::string& line)>;

  // Takes over a listening socket. Uploads go to `uploadPath`, which ends in "/".
  ConsoleServer(int socket, const std::string& uploadPath, LineHandler handler);
  ~ConsoleServer();

  // ---- From any thread ----
  void send(int descriptor, std::string_view bytes);  // nothing when that client has left
  void sendToAll(std::string_view bytes);
  void disconnect(int descriptor);
  void lineTaken(Client& client);  // for each line that the handler got: only so many may wait

 private:
  void run();
  void accept();
  void receive(const ClientPointer& client);
  void handleInput(const ClientPointer& client);
  bool handleRequest(const ClientPointer& client);  // false: the rest is incomplete
  bool beginUpload(const ClientPointer& client);
  bool continueUpload(const ClientPointer& client);
  void endUpload(Client& client);
  void flush(Client& client);
  void drop(const Client* client);
  void wakeUp();

  const int listenSocket;
  const int wakeEvent;
  const std::string uploadPath;
  const LineHandler handler;
  std::atomic<bool> endRequested = false;
  std::mutex clientsMutex;  // also guards the output of each client
  std::vector<ClientPointer> clients;
  std::thread thread;
};

}  // namespace engine
