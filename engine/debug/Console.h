// The debug console: a developer connects with telnet, types commands ("help" lists them) and sees the engine's log
// ("debugmsg on"). It is the director's (Director::getConsole) and serves nobody until it is told to listen.
#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/foundation/base/Ref.h"

namespace engine {

class ConsoleServer;

class Console : public Ref {
 public:
  struct Command {
    std::string name;
    std::string help;
    std::function<void(int client, const std::string& arguments)> callback;  // on the main thread; answers with send
  };

  Console();
  ~Console() override;

  // ---- Serving ----
  void setListenAddress(const std::string& address) { listenAddress = address; }  // "0.0.0.0": the whole network
  bool listenOnTCP(int port);
  bool listenOnFileDescriptor(int descriptor);  // takes over a listening socket
  void stop();

  // ---- Commands ----
  void addCommand(const Command& command);  // in place of one that has the name
  const std::map<std::string, Command>& getCommands() const { return commands; }
  void send(int client, const std::string& bytes);
  void disconnect(int client);

  // ---- Log: from any thread ----
  void log(const char* text);  // to all clients, while forwarding is on
  bool isForwardingLog() const { return forwardDebugMessages; }
  void setForwardingLog(bool on) { forwardDebugMessages = on; }

 private:
  void runLine(int client, const std::string& line);

  std::string listenAddress = "127.0.0.1";
  std::map<std::string, Command> commands;
  std::atomic<bool> forwardDebugMessages = false;
  std::mutex serverMutex;  // logging threads use the server while the main thread may end it
  std::unique_ptr<ConsoleServer> server;
  std::shared_ptr<Console*> self;  // for work that reaches the main thread after the console has ended
};

}  // namespace engine
