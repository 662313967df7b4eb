/*
 * Takes text commands from remote clients, runs them on the main thread and passes the engine's
 * log back. listenOnTCP makes a socket, and listenOnFileDescriptor starts a ConsoleServer on it.
 * The server's thread calls a handler that posts each line to the main thread, where runLine finds
 * the command and answers through send. Logging threads share the server pointer, so it is set and
 * cleared under serverMutex.
 */
#include "engine/debug/Console.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdio>
#include <sstream>
#include <vector>

#include "engine/debug/ConsoleServer.h"
#include "engine/debug/consoleCommands.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/app.h"

namespace engine {

namespace {

const bool registered = [] {
  Director::whenStarted([](Director& director) {
    // A Console is reference counted, so the shared pointer gives up its reference with release
    // instead of deleting the object.
    director.setConsole(std::shared_ptr<Console>(new Console, [](Console* console) { console->release(); }));
  });
  return true;
}();

std::string trimmed(const std::string& text) {
  constexpr const char* blanks = " \t\n\v\f\r";
  auto first = text.find_first_not_of(blanks);
  return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

}  // namespace

// self is the only strong owner of this small pointer. Posted work holds it weakly and finds it
// expired once the console is gone.
Console::Console() : self(std::make_shared<Console*>(this)) {
  addBuiltInCommands(*this);
  setLogReceiver([this](const char* line) { log(line); });
}

Console::~Console() {
  // The receiver goes first, since it points to this object; then stop joins the server's thread.
  setLogReceiver(nullptr);
  stop();
}

// ---- Serving ----

bool Console::listenOnTCP(int port) {
  if (server) return listenOnFileDescriptor(-1);  // which says why not
  addrinfo wanted{}, *addresses = nullptr;
  wanted.ai_family = AF_INET;
  wanted.ai_socktype = SOCK_STREAM;
  wanted.ai_flags = AI_PASSIVE;
  const std::string service = std::to_string(port);
  // The range is checked here, so that a port such as 70000 ends in the same error path as a
  // failed lookup.
  int fault = port >= 0 && port <= 65535 ? getaddrinfo(listenAddress.c_str(), service.c_str(), &wanted, &addresses)
                                         : EAI_SERVICE;
  if (fault) {
    std::fprintf(stderr, "net_listen error for %s: %s", service.c_str(), gai_strerror(fault));
    return false;
  }
  std::shared_ptr<addrinfo> owner(addresses, &freeaddrinfo);
  for (addrinfo* address = addresses; address; address = address->ai_next) {
    int descriptor = socket(address->ai_family, address->ai_socktype | SOCK_CLOEXEC, address->ai_protocol);
    if (descriptor < 0) continue;
    int on = 1;
    // Lets the port be bound again while connections of an earlier run still linger in the system.
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(descriptor, address->ai_addr, address->ai_addrlen) == 0 && listen(descriptor, 50) == 0) {
      char text[INET_ADDRSTRLEN] = "";
      // The cast to sockaddr_in holds because only AF_INET addresses were asked for.
      inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(address->ai_addr)->sin_addr, text, sizeof text);
      engine::log("Console: listening on  %s : %d", text, port);
      return listenOnFileDescriptor(descriptor);
    }
    close(descriptor);
  }
  std::perror("net_listen:");
  return false;
}

bool Console::listenOnFileDescriptor(int descriptor) {
  if (server) {
    engine::log("Console already started. 'stop' it before calling 'listen' again");
    return false;
  }
  int listening = 0;
  socklen_t size = sizeof listening;
  // The server will call accept on this descriptor, so anything that is not a listening socket is
  // turned away before a thread starts.
  if (getsockopt(descriptor, SOL_SOCKET, SO_ACCEPTCONN, &listening, &size) != 0 || !listening) {
    engine::log("Console:listenOnFileDescriptor: %d is no listening socket", descriptor);
    return false;
  }
  auto handler = [weak = std::weak_ptr<Console*>(self)](const ConsoleServer::ClientPointer& client,
                                                        const std::string& line) {
    // The work holds the client, so that its descriptor can't come to stand for another one meanwhile.
    kit::post([=] {
      const auto console = weak.lock();
      if (!console) return;
      // Each posted line is counted off, even one whose client has exited, and before it runs,
      // because a command may stop the server.
      if ((*console)->server) (*console)->server->lineTaken(*client);
      if (!client->exited) (*console)->runLine(client->descriptor, line);
    });
  };
  auto started = std::make_unique<ConsoleServer>(descriptor, FileUtils::getInstance()->getWritablePath(), handler);
  std::lock_guard guard(serverMutex);
  server = std::move(started);
  return true;
}

void Console::stop() {
  std::unique_ptr<ConsoleServer> ending;  // outside the lock: its thread may be logging
  std::lock_guard guard(serverMutex);
  ending.swap(server);
}

// ---- Commands ----

void Console::addCommand(const Command& command) { commands[command.name] = command; }

void Console::send(int client, const std::string& bytes) {
  // Unlike log, this takes no lock. It relies on running on the thread that starts and stops the
  // server.
  if (server) server->send(client, bytes);
}

void Console::disconnect(int client) {
  if (server) server->disconnect(client);
}

void Console::runLine(int client, const std::string& line) {
  RefPtr<Console> kept = this;
  std::vector<std::string> words;
  std::istringstream stream(line);
  // Splitting at every single blank keeps runs of blanks: "echo a  b" gives "echo", "a", "" and
  // "b", which join again to "a  b". Trimming takes the carriage return off the last word.
  for (std::string word; std::getline(stream, word, ' ');) words.push_back(trimmed(word));

  auto found = words.empty() ? commands.end() : commands.find(words[0]);
  if (found != commands.end()) {
    std::string arguments;
    for (std::size_t i = 1; i < words.size(); ++i) arguments += (i > 1 ? " " : "") + words[i];
    auto callback = found->second.callback;  // a copy: the command may be replaced while it runs
    if (callback) callback(client, arguments);
  } else if (line != "\r") {  // what a terminal sends for an empty line
    using namespace std::string_literals;
    // The suffix makes a std::string of the full literal, so the zero byte at its end is sent too.
    send(client, "Unknown command. Type 'help' for options\n\0"s);
  }
  send(client, "> ");
}

// ---- Log ----

void Console::log(const char* text) {
  // The flag is atomic and read before the lock, so logging costs little while forwarding is off.
  // A caller must not hold serverMutex, which one thread can't take twice.
  if (!forwardDebugMessages || !text) return;
  std::lock_guard guard(serverMutex);
  if (server) server->sendToAll(text);
}

}  // namespace engine
