#include "engine/network/websocket/WebSocket.h"

#include <dlfcn.h>
#include <netdb.h>

#include "engine/network/http/HttpClient.h"
#include "engine/network/websocket/WsConnection.h"
#include "tests/network/NetworkTest.h"

using namespace engine::network;
using support::Peer;
using support::Request;
using State = WebSocket::State;
using Texts = std::vector<std::string>;

// The system's look-up, but for one name the name server never answers.
static std::atomic<int> hangingLookUps = 0;
static std::atomic<bool> answers = false;
int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (std::string_view(name ? name : "") != "hangs.test") return real(name, service, hints, result);
  ++hangingLookUps;
  while (!answers) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  --hangingLookUps;
  return EAI_AGAIN;
}

namespace {

class NetworkSocket : public NetworkTest, public WebSocket::Delegate {
 protected:
  NetworkSocket() { server.echo("/echo"); }
  ~NetworkSocket() override {
    afterEvent = {};
    socket = nullptr;
  }

  void connect(const std::string& url, const Texts& protocols = {}) {
    socket = std::make_unique<WebSocket>();
    events.clear();
    socket->init(*this, url, &protocols);
  }
  bool untilEvents(std::size_t count) {
    return until([&] { return events.size() >= count; });
  }

  void hear(const std::string& event) {
    events.push_back(event);
    if (afterEvent) afterEvent();
  }
  void onOpen(WebSocket*) override { hear("open"); }
  void onClose(WebSocket*) override { hear("close"); }
  void onError(WebSocket*, WebSocket::ErrorCode) override { hear("error"); }
  void onMessage(WebSocket*, const WebSocket::Data& data) override {
    EXPECT_EQ(0, data.bytes[data.len]);
    hear((data.isBinary ? "binary " : "text ") + std::string(data.bytes, data.len));
  }

  Texts events;
  std::function<void()> afterEvent;
  std::unique_ptr<WebSocket> socket;
};

TEST(NetworkSocketAddress, IsReadFromTheUrl) {
  const std::tuple<const char*, bool, const char*, int, const char*> cases[] = {
      {"ws://example:8080/chat?room=1", false, "example", 8080, "/chat?room=1"},
      {"wss://example", true, "example", 443, "/"},
      {"example/a:9 b\r\nEvil: 1", false, "example", 80, "/a:9%20b"},
      {"ws://example:65616", false, "example", 0, "/"},
  };
  for (const auto& [url, secure, host, port, path] : cases) {
    const WsAddress address(url);
    EXPECT_EQ(std::tuple(secure, host, port, path),
              std::tuple(address.secure, address.host, address.port, address.path));
  }
}

TEST_F(NetworkSocket, MessagesOfEverySizeGoOutInFragmentsAndComeBackWhole) {
  connect(server.url("/echo", "ws"));
  socket->send("too early");
  ASSERT_TRUE(untilEvents(1));
  const std::string withZero("a\0b", 3), full(2048, 'f'), longer(5000, 'l'), megabyte(1 << 20, 'm');
  socket->send(withZero);
  socket->send("");
  socket->send(full);
  socket->send(reinterpret_cast<const unsigned char*>(longer.data()), 5000);
  socket->send(megabyte);
  ASSERT_TRUE(untilEvents(6));
  EXPECT_TRUE((Texts{"open", "text " + withZero, "text ", "text " + full, "binary " + longer, "text " + megabyte}) ==
              events);

  std::vector<std::tuple<int, bool, int>> frames;
  for (const auto& frame : server.frames()) frames.emplace_back(frame.opcode, frame.final, frame.bytes.size());
  frames.resize(6);
  EXPECT_EQ((decltype(frames){
                {1, true, 3}, {1, true, 0}, {1, true, 2048}, {2, false, 2048}, {0, false, 2048}, {0, true, 904}}),
            frames);
  EXPECT_EQ("default-protocol", server.requests()[0].header("Sec-WebSocket-Protocol"));
}

TEST_F(NetworkSocket, EventsComeOneAFrameAndThePeersCloseComesOnce) {
  server.on("/talk", [](Peer& peer, const Request& request) {
    peer.upgrade(request, "Sec-WebSocket-Protocol: superchat\r\n");
    peer.write({1, false, "on"});
    peer.write({0, false, "e"});
    peer.write({0, true, ""});
    peer.write({2, true, std::string(60000, '2')});
    peer.write({8, true, "\x03\xe8"});
    peer.readFrame();
  });
  connect(server.url("/talk", "ws"), {"chat", "superchat"});
  ASSERT_TRUE(untilWithoutFrames([&] { return socket->getReadyState() == State::CLOSED; }));
  frames(2);
  EXPECT_EQ((Texts{"open", "text one"}), events);
  ASSERT_TRUE(untilEvents(4));
  ASSERT_TRUE(untilWorkersEnd());
  frames(3);
  socket->close();
  EXPECT_TRUE((Texts{"open", "text one", "binary " + std::string(60000, '2'), "close"}) == events);
  EXPECT_EQ("chat, superchat", server.requests()[0].header("Sec-WebSocket-Protocol"));
}

TEST_F(NetworkSocket, CloseIsToldAtOnceAndWhatWasSentBeforeStillArrives) {
  connect(server.url("/echo", "ws"));
  ASSERT_TRUE(untilEvents(1));
  socket->send("farewell");
  socket->close();
  EXPECT_EQ((Texts{"open", "close"}), events);
  EXPECT_EQ(State::CLOSED, socket->getReadyState());
  socket = nullptr;
  ASSERT_TRUE(until([&] { return server.frames().size() == 2; }));
  EXPECT_EQ("farewell", server.frames()[0].bytes);
  EXPECT_EQ("\x03\xe8", server.frames()[1].bytes);
  EXPECT_EQ(2u, events.size());
}

TEST_F(NetworkSocket, WhoClosesItBeforeHearingOfItsEndHearsOfItOnce) {
  server.on("/bye", [](Peer& peer, const Request& request) {
    peer.upgrade(request);
    peer.write({8, true, "\x03\xe8"});
    peer.readFrame();
  });
  connect(server.url("/bye", "ws"));
  ASSERT_TRUE(untilWithoutFrames([&] { return socket->getReadyState() == State::CLOSED; }));
  socket->close();
  frames(3);
  EXPECT_EQ(Texts{"close"}, events);

  afterEvent = [&] { socket->close(); };
  connect(nobody);
  ASSERT_TRUE(untilWorkersEnd());
  frames(3);
  EXPECT_EQ((Texts{"error", "close"}), events);
}

TEST_F(NetworkSocket, NobodyWaitsForANameServerThatNeverAnswers) {
  const std::string proxy = getenv("http_proxy");
  for (const auto& [newProxy, url] :
       {std::pair("", "ws://hangs.test/"), {"http://me:word@hangs.test:1/", "far.test"}}) {
    setenv("http_proxy", newProxy, true);
    answers = false;
    connect(url);
    ASSERT_TRUE(untilWithoutFrames([] { return hangingLookUps == 1; }));
    socket = nullptr;
    EXPECT_TRUE(untilWorkersEnd());
    EXPECT_EQ(1, hangingLookUps);
    answers = true;
    EXPECT_TRUE(untilWithoutFrames([] { return hangingLookUps == 0; }));
  }
  setenv("http_proxy", proxy.c_str(), true);
}

TEST_F(NetworkSocket, SecureOnesMayConnectAtTheSameTime) {
  support::Server secure(true);
  secure.echo("/");
  HttpClient::getInstance()->setCaFilePath(support::certificateFile());
  std::vector<std::unique_ptr<WebSocket>> sockets(5);
  for (auto& each : sockets) {
    each = std::make_unique<WebSocket>();
    each->init(*this, secure.url("/", "ws"));
  }
  ASSERT_TRUE(untilEvents(sockets.size()));
  EXPECT_EQ(Texts(sockets.size(), "open"), events);
}

TEST_F(NetworkSocket, APeerThatNeitherReadsNorAnswersIsGivenUp) {
  auto done = std::make_shared<std::atomic<bool>>();
  server.on("/deaf", [done](Peer& peer, const Request& request) {
    peer.upgrade(request);
    EXPECT_TRUE(untilWithoutFrames([&] { return done->load(); }));
  });
  connect(server.url("/deaf", "ws"));
  ASSERT_TRUE(untilEvents(1));
  socket->send(std::string(20 << 20, 'x'));
  socket->close();
  EXPECT_TRUE(untilWorkersEnd());
  *done = true;
}

TEST_F(NetworkSocket, APeerThatSendsFasterThanFramesPassHasToWait) {
  constexpr int count = 1500, size = 60000;
  auto sent = std::make_shared<std::atomic<int>>();
  server.on("/flood", [sent](Peer& peer, const Request& request) {
    peer.upgrade(request);
    for (const std::string text(size, 'x'); *sent < count; ++*sent) peer.write({1, true, text});
    peer.stall();
  });
  connect(server.url("/flood", "ws"));
  int waiting = 0;
  ASSERT_TRUE(untilWithoutFrames([&] {  // nothing moves any more
    waiting = *sent;
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    return waiting > 0 && waiting == *sent;
  }));
  EXPECT_LT(waiting, count);
  ASSERT_TRUE(untilEvents(waiting + 100));  // and then it goes on
}

TEST_F(NetworkSocket, AMessageWithoutEndClosesIt) {
  server.on("/endless", [](Peer& peer, const Request& request) {
    peer.upgrade(request);
    peer.write({1, false, "x"});
    for (int i = 0; i < 2000; ++i) peer.write({0, false, std::string(60000, 'x')});
    peer.write({0, true, ""});
    peer.stall();
  });
  connect(server.url("/endless", "ws"));
  ASSERT_TRUE(untilEvents(2));
  EXPECT_EQ((Texts{"open", "close"}), events);
}

TEST_F(NetworkSocket, EveryFailureToConnectIsAnErrorAndThenOneClose) {
  support::Server secure(true);
  secure.echo("/");
  server.on("/mute", [](Peer&, const Request&) {});
  const auto expectFailure = [&](const std::string& url) {
    connect(url, {"one", "two"});
    ASSERT_TRUE(untilWorkersEnd());
    frames(4);
    EXPECT_EQ((Texts{"error", "close"}), events) << url;
    EXPECT_EQ(State::CLOSING, socket->getReadyState());
  };
  for (const std::string& url :
       Texts{nobody, "", server.url("/none", "ws"), server.url("/mute", "ws"), secure.url("/", "ws")})
    expectFailure(url);
  HttpClient::getInstance()->setCaFilePath(support::certificateFile());
  expectFailure(secure.url("/", "ws").replace(6, 9, "localhost"));

  connect(secure.url("/", "ws"));
  afterEvent = [&] { socket->send("secret"); };
  ASSERT_TRUE(untilEvents(2));
  EXPECT_EQ((Texts{"open", "text secret"}), events);
}

TEST_F(NetworkSocket, AGreetingThatIsTooLongFailsAndIsNotSentInPart) {
  const auto firstEvent = [&](std::size_t pathSize, std::size_t protocolSize) {
    const std::string path = "/" + std::string(pathSize - 1, 'p');
    server.echo(path);
    connect(server.url(path, "ws"), {std::string(protocolSize, 'n')});
    return untilEvents(1) ? events[0] : "nothing";
  };
  EXPECT_EQ("error", firstEvent(2100, 1));
  EXPECT_EQ("error", firstEvent(1, 3980));
  EXPECT_EQ("error", firstEvent(1, 5000));
  EXPECT_TRUE(server.requests().empty());
  EXPECT_EQ("open", firstEvent(2000, 1400));
}

TEST_F(NetworkSocket, TheDelegateMayDeleteItInAnyCall) {
  afterEvent = [&] { socket = nullptr; };
  for (const auto& [url, heard] : {std::pair(server.url("/echo", "ws"), Texts{"open"}), {nobody, {"error"}}}) {
    connect(url);
    ASSERT_TRUE(until([&] { return !socket; }));
    ASSERT_TRUE(untilWorkersEnd());
    EXPECT_EQ(heard, events);
  }
}

TEST_F(NetworkSocket, ADelegateThatOwnsItIsNotCalledWhenBothEnd) {
  struct Chat : WebSocket::Delegate {
    explicit Chat(Texts& heard) : heard(heard) {}
    void onOpen(WebSocket*) override { heard.push_back("open"); }
    void onClose(WebSocket*) override { heard.push_back("close"); }
    void onError(WebSocket*, WebSocket::ErrorCode) override { heard.push_back("error"); }
    void onMessage(WebSocket*, const WebSocket::Data&) override { heard.push_back("message"); }
    Texts& heard;
    std::unique_ptr<WebSocket> socket = std::make_unique<WebSocket>();
  };
  for (const Texts& heard : {Texts(), {"open"}}) {
    events.clear();
    auto chat = std::make_unique<Chat>(events);
    chat->socket->init(*chat, server.url("/echo", "ws"));
    ASSERT_TRUE(untilEvents(heard.size()));
    chat = nullptr;
    ASSERT_TRUE(untilWorkersEnd());
    EXPECT_EQ(heard, events);
  }
}

}  // namespace
