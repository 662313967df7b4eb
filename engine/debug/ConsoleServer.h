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
    std::shared_ptr<std::FILE> upload;
    bool saidAll = false;  // sends no more lines, and leaves once those it sent are answered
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

 private:
  void run();
  void accept();
  void receive(const ClientPointer& client);
  bool handleInput(const ClientPointer& client);  // false: the rest is incomplete
  bool beginUpload(const ClientPointer& client);
  bool continueUpload(const ClientPointer& client);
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
