/*
 * Serves the console's clients from one thread that sleeps in poll. Other threads leave bytes in a
 * client's output under clientsMutex and write to wakeEvent; the thread sends them, reads input
 * and cuts it into lines for the handler or into uploads. A client leaves the list when its
 * connection fails, when too much output piles up, or when it has said all and been answered. Its
 * descriptor is closed only when the last holder lets go.
 */
#include "engine/debug/ConsoleServer.h"

#include <poll.h>
#include <strings.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

#include "engine/foundation/text/base64.h"

namespace engine {

namespace {

// 16 << 20 is 16,777,216 bytes of unsent output for each client.
constexpr std::size_t longestLine = 511, mostWaitingOutput = 16 << 20;
constexpr std::string_view uploadWord = "upload";
constexpr int mostWaitingLines = 64;  // of one client; all that wait run in one frame

// Any web page can have a browser send a request to this machine, with commands for its body.
bool isFromBrowser(const std::string& line) {
  // The request line comes before any body, and its client is dropped there with the rest of its
  // input, so lines of the body are not run.
  for (const char* method : {"GET ", "HEAD ", "POST ", "PUT ", "PATCH ", "DELETE ", "OPTIONS ", "CONNECT ", "TRACE "})
    if (line.starts_with(method)) return true;
  return strncasecmp(line.c_str(), "Host:", 5) == 0;
}

}  // namespace

ConsoleServer::Client::~Client() { ::close(descriptor); }

ConsoleServer::ConsoleServer(int socket, const std::string& uploadPath, LineHandler handler)
    : listenSocket(socket), wakeEvent(eventfd(0, EFD_NONBLOCK)), uploadPath(uploadPath), handler(std::move(handler)) {
  // Started in the body, when all the members that run uses exist.
  thread = std::thread([this] { run(); });
}

ConsoleServer::~ConsoleServer() {
  // The flag is set before the wake-up, or the thread could look at it too early and sleep again.
  // The sockets are closed after the join, since the thread polls them until then.
  endRequested = true;
  wakeUp();
  thread.join();
  for (auto& client : clients) ::shutdown(client->descriptor, SHUT_RDWR);  // somebody may still hold it open
  ::close(listenSocket);
  ::close(wakeEvent);
}

void ConsoleServer::wakeUp() { eventfd_write(wakeEvent, 1); }

// ---- From any thread ----

void ConsoleServer::send(int descriptor, std::string_view bytes) {
  std::lock_guard guard(clientsMutex);
  for (auto& client : clients)
    if (client->descriptor == descriptor) client->output += bytes;
  // A poll that is under way was built without POLLOUT for this client; waking the thread makes it
  // build a new list.
  wakeUp();
}

void ConsoleServer::sendToAll(std::string_view bytes) {
  std::lock_guard guard(clientsMutex);
  if (clients.empty()) return;
  for (auto& client : clients) client->output += bytes;
  wakeUp();
}

void ConsoleServer::disconnect(int descriptor) {
  std::lock_guard guard(clientsMutex);
  for (auto& client : clients)
    if (client->descriptor == descriptor) {
      // One attempt to deliver what is queued, before the shutdown makes sending impossible.
      // cutOff then keeps a half-received upload from being finished as if it were whole.
      flush(*client);
      client->cutOff = true;
      client->exited = true;
      ::shutdown(descriptor, SHUT_RDWR);  // the thread then finds it closed
    }
}

void ConsoleServer::lineTaken(Client& client) {
  --client.waitingLines;
  // Lines held back may already lie in the input, where no socket event would announce them; the
  // wake-up has handleInput look again.
  wakeUp();
}

// ---- On the thread ----

void ConsoleServer::run() {
  std::vector<pollfd> waiting;
  std::vector<ClientPointer> polled;
  while (!endRequested) {
    waiting = {{wakeEvent, POLLIN, 0}, {listenSocket, POLLIN, 0}};
    int patience = -1;
    // Emptied before the clients are counted below: copies from the last round would keep
    // use_count above 1, and no answered client would leave.
    polled.clear();
    {
      std::lock_guard guard(clientsMutex);
      std::erase_if(clients, [](auto& client) {
        // A line that still waits for its answer holds its client.
        bool answered = client->saidAll && client->output.empty() && client.use_count() == 1;
        return answered || client->output.size() > mostWaitingOutput;  // or never reads
      });
      // A copy, so that entry i goes on matching waiting[i + 2], after the wake event and the
      // listening socket, even when drop changes the list.
      polled = clients;
      for (auto& client : clients) {
        // A socket with unread bytes or a reached end stays readable. Polling it for input without
        // reading it would make the loop spin.
        const bool listening = !client->saidAll && !client->heldBack;
        waiting.push_back(
            {client->descriptor, short((listening ? POLLIN : 0) | (client->output.empty() ? 0 : POLLOUT)), 0});
        // Nothing wakes the thread when the last holder of a leaving client lets go, so it looks
        // again every 16 milliseconds.
        if (client->saidAll) patience = 16;
      }
    }
    if (::poll(waiting.data(), waiting.size(), patience) < 0) continue;  // a signal
    eventfd_t count;
    // Sets the counter back to zero, or poll would return at once from now on. The event is
    // non-blocking, so this doesn't wait when something else ended the poll.
    eventfd_read(wakeEvent, &count);
    for (std::size_t i = 0; i < polled.size(); ++i) {
      short events = waiting[i + 2].revents;
      if (events & POLLOUT) {
        std::lock_guard guard(clientsMutex);
        flush(*polled[i]);
      }
      // poll reports errors and hang-ups without being asked, so receive also gets clients that
      // are not listened to.
      if (events & ~POLLOUT) receive(polled[i]);
      handleInput(polled[i]);
    }
    if (waiting[1].revents) accept();
  }
}

void ConsoleServer::accept() {
  int descriptor = ::accept4(listenSocket, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
  if (descriptor < 0) {
    // Without free descriptors the connection goes on waiting, and poll returns at once.
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
    return;
  }
  std::lock_guard guard(clientsMutex);
  clients.push_back(std::make_shared<Client>(descriptor));
  clients.back()->output = "> ";
}

void ConsoleServer::receive(const ClientPointer& client) {
  char bytes[16384];
  ssize_t count = ::recv(client->descriptor, bytes, sizeof bytes, MSG_DONTWAIT);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
  // A first end may close only the sending side, so the client stays for its answers. A later end
  // or an error drops it.
  if (count == 0 && !client->saidAll) {
    client->saidAll = true;
    return;
  }
  if (count <= 0) return drop(client.get());
  client->input.append(bytes, std::size_t(count));
}

void ConsoleServer::drop(const Client* client) {
  std::lock_guard guard(clientsMutex);
  std::erase_if(clients, [&](auto& one) { return one.get() == client; });
}

void ConsoleServer::flush(Client& client) {
  // The caller holds clientsMutex. What the socket doesn't take now stays in output, and
  // MSG_NOSIGNAL keeps a closed connection from raising SIGPIPE.
  ssize_t sent = ::send(client.descriptor, client.output.data(), client.output.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
  if (sent > 0) client.output.erase(0, std::size_t(sent));
  if (sent < 0 && errno == ECONNRESET) client.cutOff = true;  // told only once: reading finds a plain end now
}

void ConsoleServer::handleInput(const ClientPointer& client) {
  do {
    client->heldBack = client->waitingLines >= mostWaitingLines;
  } while (!client->heldBack && handleRequest(client));
  // The end of the connection also ends an upload that had no line feed, unless the connection was
  // cut.
  if (client->upload && client->saidAll && !client->cutOff) endUpload(*client);
}

bool ConsoleServer::handleRequest(const ClientPointer& client) {
  if (client->upload) return continueUpload(client);
  std::string& input = client->input;
  if (input.starts_with(uploadWord)) return beginUpload(client);

  std::size_t end = input.find('\n');
  // "help\n" has its end at 4, and 5 bytes go. Of 600 bytes without a line feed, 511 become a line
  // and 89 stay as the start of the next.
  if (end >= longestLine) {  // also when there is none
    if (input.size() < longestLine) return false;
    end = longestLine;
  }
  std::string line = input.substr(0, end);
  input.erase(0, end + (end < longestLine));
  if (isFromBrowser(line)) {
    input.clear();
    ::shutdown(client->descriptor, SHUT_RDWR);
    drop(client.get());
    return false;
  }
  // Counted before it is handed on, since the main thread may take the line at once.
  ++client->waitingLines;
  handler(client, line);
  return true;
}

// "upload", a blank, the file's name, a blank, its bytes in base64, a line feed.
bool ConsoleServer::beginUpload(const ClientPointer& client) {
  std::string& input = client->input;
  if (input.size() == uploadWord.size()) return false;
  auto refuse = [&](std::size_t consumed, const char* message) {
    input.erase(0, consumed);
    send(client->descriptor, std::string_view(message, std::strlen(message) + 1));
    send(client->descriptor, "> ");
    return true;
  };
  const std::size_t first = uploadWord.size() + 1;
  if (input[first - 1] != ' ') return refuse(first, "upload: invalid args! Type 'help' for options\n");

  // For "upload a.txt QUJD\n", first is 7 and end is 12, so the name is "a.txt" and "QUJD\n" stays
  // for continueUpload.
  std::size_t end = input.find_first_of(" :/\\?%*<>\"|\r\n\t", first);
  if (end > first + longestLine) {
    if (input.size() < first + longestLine) return false;
    end = first + longestLine;
  } else if (input[end] != ' ') {
    return refuse(end + 1, "upload: invalid file name!\n");
  }
  client->upload = kit::FileReplacement::begin(uploadPath + input.substr(first, end - first));
  if (!client->upload) return refuse(end + 1, "can't create file!\n");
  input.erase(0, end + 1);
  return true;
}

bool ConsoleServer::continueUpload(const ClientPointer& client) {
  std::string& input = client->input;
  std::size_t end = std::min(input.find('\n'), input.size());
  // Of 10 bytes without a line feed, 8 are decoded and 2 wait, so each call starts at a group's
  // first byte. In "QUJD\r\n" the carriage return is the incomplete group.
  std::size_t whole = end - end % 4;  // an incomplete group at the very end is left out
  std::vector<std::uint8_t> decoded;
  for (std::size_t group = 0; group < whole; group += 4) {
    const Data bytes = base64Decode(std::string_view(input).substr(group, 4));
    decoded.insert(decoded.end(), bytes.span().begin(), bytes.span().end());
  }
  client->upload->write(decoded);
  if (end == input.size()) {
    input.erase(0, whole);
    return false;
  }
  input.erase(0, end + 1);
  endUpload(*client);
  return true;
}

void ConsoleServer::endUpload(Client& client) {
  using namespace std::string_view_literals;
  const bool written = client.upload->finish();
  client.upload = nullptr;
  // send takes clientsMutex, so the caller must not hold it. The views keep the zero byte in the
  // message, where a plain C string would end.
  send(client.descriptor, written ? "> "sv : "can't write file!\n\0> "sv);
}

}  // namespace engine
