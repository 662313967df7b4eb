// Servers on the loopback interface, plain or with a certificate of their own. Each connection is a conversation on a
// thread of its own, which ends when the server does.
#pragma once
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

struct ssl_st;

namespace support {

std::string certificateFile();  // of all secure servers: for 127.0.0.1, not for localhost

struct Request {
  std::string method, path, head, body;
  std::string header(const std::string& name) const;  // empty when there is none
};

class Peer {
 public:
  Peer(int socket, ssl_st* tls) : socket(socket), tls(tls) {}
  std::string read(std::size_t count);  // fewer when the other side hangs up
  bool read(Request& request);
  bool write(const std::string& bytes);  // false once the other side has hung up
  void answer(int status, const std::string& body, const std::string& headers = "");  // each with its line end
  void stall();                                                                       // until the other side hangs up

  struct Frame {
    int opcode;  // 0 continues, 1 text, 2 binary, 8 close; -1: the other side hung up
    bool final = true;
    std::string bytes = {};
  };
  void upgrade(const Request& request, const std::string& headers = "");  // to a web socket
  Frame readFrame();
  void write(const Frame& frame);

 private:
  int socket;
  ssl_st* tls;
};

class Server {
 public:
  using Answer = std::function<void(Peer&, const Request&)>;  // the connection is closed after it

  explicit Server(bool secure = false);
  ~Server();
  std::string url(const std::string& path, const std::string& scheme = "http") const;  // with an "s" if it is secure

  // ---- What it answers; 404 to other paths ----
  void on(const std::string& path, Answer answer);
  void serve(const std::string& path, const std::string& content);  // a file, also in ranges
  void redirect(const std::string& path, const std::string& to);    // with a page of its own
  void cut(const std::string& path, const std::string& content, std::size_t after);
  void stall(const std::string& path, const std::string& content, std::size_t after);
  void echo(const std::string& path);  // a web socket that sends each frame back, and notes it

  // ---- What it heard ----
  std::vector<Request> requests(const std::string& path = "") const;  // all without a path
  std::vector<Peer::Frame> frames() const;

 private:
  void converse(int socket);

  const bool secure;
  int listener, port;
  mutable std::mutex mutex;
  std::map<std::string, Answer> answers;
  std::vector<Request> heard;
  std::vector<Peer::Frame> heardFrames;
  std::list<std::pair<int, std::thread>> conversations;
  std::thread accepting;
};

}  // namespace support
