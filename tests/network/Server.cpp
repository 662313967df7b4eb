#include "tests/network/Server.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/sha.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <utility>

#include "kit/files.h"

namespace support {

namespace {

SSL_CTX* makeTlsContext() {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  X509_set_version(certificate, X509_VERSION_3);
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 86400);
  X509_NAME* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("tests"), -1, -1, 0);
  X509_set_issuer_name(certificate, name);
  X509_set_pubkey(certificate, key);
  X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
  X509_add_ext(certificate, address, -1);
  X509_sign(certificate, key, EVP_sha256());

  FILE* file = fopen((kit::cachesFolder() + "/server.pem").c_str(), "w");
  PEM_write_X509(file, certificate);
  fclose(file);
  SSL_CTX* context = SSL_CTX_new(TLS_server_method());
  SSL_CTX_use_certificate(context, certificate);
  SSL_CTX_use_PrivateKey(context, key);
  X509_EXTENSION_free(address);
  X509_free(certificate);
  EVP_PKEY_free(key);
  return context;
}

SSL_CTX* tlsContext() {
  static SSL_CTX* context = makeTlsContext();
  return context;
}

std::string headOf(int status, std::size_t length, const std::string& headers = "") {
  return "HTTP/1.1 " + std::to_string(status) + (status / 100 == 2 ? " OK" : " Not Here") +
         "\r\nConnection: close\r\nContent-Length: " + std::to_string(length) + "\r\n" + headers + "\r\n";
}

}  // namespace

std::string certificateFile() {
  static const std::string path = kit::cachesFolder() + "/server.pem";
  tlsContext();
  return path;
}

std::string Request::header(const std::string& name) const {
  const auto line = head.find("\r\n" + name + ": ");
  if (line == head.npos) return "";
  const auto start = line + name.size() + 4;
  return head.substr(start, head.find('\r', start) - start);
}

// ---- One connection ----

std::string Peer::read(std::size_t count) {
  std::string bytes(count, 0);
  std::size_t done = 0;
  while (done < count) {
    const long got = tls ? SSL_read(tls, &bytes[done], int(count - done)) : recv(socket, &bytes[done], count - done, 0);
    if (got <= 0) break;
    done += got;
  }
  return bytes.substr(0, done);
}

bool Peer::read(Request& request) {
  while (!request.head.ends_with("\r\n\r\n")) {
    const std::string byte = read(1);
    if (byte.empty()) return false;
    request.head += byte;
  }
  const auto blank = request.head.find(' ');
  request.method = request.head.substr(0, blank);
  request.path = request.head.substr(blank + 1, request.head.find(' ', blank + 1) - blank - 1);
  request.body = read(std::atoi(request.header("Content-Length").c_str()));
  return true;
}

bool Peer::write(const std::string& bytes) {
  return (tls ? SSL_write(tls, bytes.data(), int(bytes.size())) : send(socket, bytes.data(), bytes.size(), 0)) > 0;
}

void Peer::answer(int status, const std::string& body, const std::string& headers) {
  write(headOf(status, body.size(), headers) + body);
}

void Peer::stall() {
  while (!read(1).empty()) {
  }
}

void Peer::upgrade(const Request& request, const std::string& headers) {
  const std::string key = request.header("Sec-WebSocket-Key") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  unsigned char digest[20], text[32];
  SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
  EVP_EncodeBlock(text, digest, sizeof digest);
  write("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
        std::string(text, text + 28) + "\r\n" + headers + "\r\n");
}

Peer::Frame Peer::readFrame() {
  const std::string head = read(2);
  if (head.size() < 2) return {-1};
  std::size_t length = head[1] & 127;
  if (length >= 126)
    for (const unsigned char byte : read(std::exchange(length, 0) == 126 ? 2 : 8)) length = length << 8 | byte;
  const std::string mask = read(4);
  Frame frame = {head[0] & 15, bool(head[0] & 128), read(length)};
  for (std::size_t i = 0; i < frame.bytes.size(); ++i) frame.bytes[i] ^= mask[i % 4];
  return frame;
}

void Peer::write(const Frame& frame) {  // of less than 64 KB
  const std::size_t length = frame.bytes.size();
  std::string head = {char(frame.opcode | (frame.final ? 128 : 0)), char(std::min<std::size_t>(length, 126))};
  if (length >= 126) head += {char(length >> 8), char(length)};
  write(head + frame.bytes);
}

// ---- The server ----

Server::Server(bool secure) : secure(secure), listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  if (secure) certificateFile();
  sockaddr_in address = {AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
  socklen_t size = sizeof address;
  if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 512) != 0) std::abort();
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
  port = ntohs(address.sin_port);
  accepting = std::thread([this] {
    sigset_t all;  // the conversations inherit this: a client may hang up at any time
    sigemptyset(&all);
    sigaddset(&all, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &all, nullptr);
    for (int client; (client = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;)
      conversations.emplace_back(client, [this, client] { converse(client); });
  });
}

Server::~Server() {
  shutdown(listener, SHUT_RDWR);
  accepting.join();
  close(listener);
  for (auto& [socket, thread] : conversations) {
    shutdown(socket, SHUT_RDWR);
    thread.join();
    close(socket);
  }
}

std::string Server::url(const std::string& path, const std::string& scheme) const {
  return scheme + (secure ? "s" : "") + "://127.0.0.1:" + std::to_string(port) + path;
}

void Server::converse(int socket) {
  SSL* tls = secure ? SSL_new(tlsContext()) : nullptr;
  if (tls) SSL_set_fd(tls, socket);
  Peer peer(socket, tls);
  if (Request request; (!tls || SSL_accept(tls) == 1) && peer.read(request)) {
    std::unique_lock lock(mutex);
    heard.push_back(request);
    const Answer answer = answers[request.path];
    lock.unlock();
    if (answer)
      answer(peer, request);
    else
      peer.answer(404, "no such page");
  }
  SSL_free(tls);
  shutdown(socket, SHUT_WR);
}

void Server::on(const std::string& path, Answer answer) {
  std::lock_guard guard(mutex);
  answers[path] = answer;
}

void Server::serve(const std::string& path, const std::string& content) {
  on(path, [content](Peer& peer, const Request& request) {
    std::size_t first = 0, last = content.size() - 1;
    if (sscanf(request.header("Range").c_str(), "bytes=%zu-%zu", &first, &last) < 1) return peer.answer(200, content);
    const std::string ofAll = "/" + std::to_string(content.size()) + "\r\n";
    if (first >= content.size()) return peer.answer(416, "too far", "Content-Range: bytes *" + ofAll);
    peer.answer(206, content.substr(first, last + 1 - first),
                "Content-Range: bytes " + std::to_string(first) + "-" + std::to_string(last) + ofAll);
  });
}

void Server::redirect(const std::string& path, const std::string& to) {
  on(path, [to](Peer& peer, const Request&) { peer.answer(302, "it has moved", "Location: " + to + "\r\n"); });
}

void Server::cut(const std::string& path, const std::string& content, std::size_t after) {
  on(path, [=](Peer& peer, const Request&) { peer.write(headOf(200, content.size()) + content.substr(0, after)); });
}

void Server::stall(const std::string& path, const std::string& content, std::size_t after) {
  on(path, [=](Peer& peer, const Request&) {
    peer.write(headOf(200, content.size()) + content.substr(0, after));
    peer.stall();
  });
}

void Server::echo(const std::string& path) {
  on(path, [this](Peer& peer, const Request& request) {
    peer.upgrade(request);
    for (Peer::Frame frame = {0}; frame.opcode != 8 && frame.opcode >= 0;) {
      frame = peer.readFrame();
      std::unique_lock lock(mutex);
      heardFrames.push_back(frame);
      lock.unlock();
      if (frame.opcode >= 0) peer.write(frame);
    }
  });
}

std::vector<Request> Server::requests(const std::string& path) const {
  std::lock_guard guard(mutex);
  std::vector<Request> found = heard;
  std::erase_if(found, [&](const Request& request) { return !path.empty() && request.path != path; });
  return found;
}

std::vector<Peer::Frame> Server::frames() const {
  std::lock_guard guard(mutex);
  return heardFrames;
}

}  // namespace support
