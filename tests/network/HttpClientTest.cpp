/*
 * Sends requests through the shared HttpClient to a local server and checks both sides: the
 * response given to the callback and the request the server heard. send() installs a callback,
 * starts the request and waits until the response is there, so one test can go through many
 * requests in order. A response code of -1 means that no complete, acceptable answer came, and the
 * error text then says why. Settings such as the certificate file are made on the client itself
 * and hold for the requests that follow, so their place within a test matters.
 */
#include "engine/network/http/HttpClient.h"

#include "engine/network/http/HttpResponse.h"
#include "tests/network/NetworkTest.h"

using namespace engine;
using namespace engine::network;
using support::Peer;
using Type = HttpRequest::Type;

namespace {

std::string textOf(const std::vector<char>* bytes) { return {bytes->begin(), bytes->end()}; }

class NetworkHttp : public NetworkTest {
 protected:
  static RefPtr<HttpRequest> requestFor(Type type, const std::string& url) {
    // adopt() takes over the reference that new created. Counting another one would leave the
    // request alive for good.
    const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
    request->setRequestType(type);
    request->setUrl(url);
    return request;
  }
  RefPtr<HttpResponse> send(HttpRequest* request) {
    RefPtr<HttpResponse> answer;
    // The RefPtr keeps the response alive after the callback has returned. The lambda refers to
    // locals, so the wait below must not end before it has run.
    request->setResponseCallback([&](HttpClient*, HttpResponse* response) { answer = response; });
    HttpClient::getInstance()->sendImmediate(request);
    EXPECT_TRUE(until([&] { return answer; }));
    return answer;
  }
  std::int64_t codeOf(const std::string& url) { return send(requestFor(Type::GET, url))->getResponseCode(); }
};

TEST_F(NetworkHttp, EachKindOfAnswerGivesItsCodeAndBody) {
  server.serve("/a%20page", "hello");
  server.redirect("/moved", "/a%20page");
  server.redirect("/loop", "/loop");
  server.redirect("/file", "file:///etc/passwd");
  server.cut("/cut", "hello", 2);
  server.on("/empty", [](Peer& peer, auto&) { peer.answer(204, ""); });
  // The first URL reaches the server as "/a%20page": the space is escaped, and what follows the
  // line end is not part of the path. GET and DELETE follow a redirect, while POST and PUT get the
  // 302 and its page. A transfer that is cut keeps the bytes that came, "he", but has the code -1.
  // Redirects to file URLs are refused like file URLs given directly.
  const struct {
    Type type;
    std::string url;
    int code;
    std::string body;
  } cases[] = {
      {Type::GET, server.url("/a page\r\nEvil: 1"), 200, "hello"},
      {Type::GET, server.url("/moved"), 200, "hello"},
      {Type::DELETE, server.url("/moved"), 200, "hello"},
      {Type::POST, server.url("/moved"), 302, "it has moved"},
      {Type::PUT, server.url("/moved"), 302, "it has moved"},
      {Type::GET, server.url("/empty"), 204, ""},
      {Type::GET, server.url("/none"), 404, "no such page"},
      {Type::GET, server.url("/cut"), -1, "he"},
      {Type::GET, server.url("/loop"), -1, ""},
      {Type::GET, server.url("/file"), -1, ""},
      {Type::GET, "file:///etc/passwd", -1, ""},
      {Type::GET, nobody, -1, ""},
      {Type::UNKNOWN, server.url("/moved"), -1, ""},
  };
  for (const auto& [type, url, code, body] : cases) {
    SCOPED_TRACE(url);
    const auto response = send(requestFor(type, url));
    EXPECT_EQ(code, response->getResponseCode());
    // Integer division leaves the first digit: 204 gives 2, 302 gives 3 and -1 gives 0, so success
    // means a 2xx code.
    EXPECT_EQ(code / 100 == 2, response->isSucceed());
    EXPECT_EQ(body, textOf(response->getResponseData()));
    EXPECT_EQ(code == -1, !response->getErrorBuffer().empty());
  }
  // The first request and 20 followed redirects; the next one is given up.
  EXPECT_EQ(21u, server.requests("/loop").size());
}

TEST_F(NetworkHttp, BodyAndHeadersGoOutAsGivenAndALineEndAddsNoHeader) {
  // The length is given because the text would otherwise end at its zero byte. All 3 bytes have to
  // arrive.
  const std::string bytes("a\0b", 3);
  for (const auto& [type, method, body] : {std::tuple(Type::POST, "POST", bytes),
                                           {Type::PUT, "PUT", bytes},
                                           {Type::POST, "POST", ""},
                                           {Type::DELETE, "DELETE", ""}}) {
    const auto request = requestFor(type, server.url("/"));
    request->setRequestData(body.data(), body.size());
    request->setHeaders({"B: 1\r\nEvil: 1", "A: 2"});
    send(request);
    const auto heard = server.requests().back();
    EXPECT_EQ(method, heard.method);
    EXPECT_EQ(body, heard.body);
    // The pattern runs from one line end to the next, so it also proves that "A" directly follows
    // "B", with no "Evil" header between them, and that the order is kept.
    EXPECT_TRUE(heard.head.find("\r\nB: 1\r\nA: 2\r\n") != heard.head.npos) << heard.head;
  }
}

TEST_F(NetworkHttp, OnlyATrustedCertificateForThatHostCountsAndHttpsNeverLeadsToHttp) {
  support::Server secure(true);
  secure.serve("/page", "secret");
  secure.redirect("/down", server.url("/page"));
  server.redirect("/up", secure.url("/page"));
  // The certificate is refused until its file is named below, so this check has to come first.
  EXPECT_EQ(-1, codeOf(secure.url("/page")));
  HttpClient::getInstance()->setCaFilePath(support::certificateFile());
  EXPECT_EQ(200, codeOf(server.url("/up")));
  EXPECT_EQ(-1, codeOf(secure.url("/page").replace(8, 9, "localhost")));
  EXPECT_EQ(-1, codeOf(secure.url("/down")));
  // Starting with http gives no right to return to it: once a redirect has led to https, a further
  // one to http is refused too.
  server.redirect("/up-and-down", secure.url("/down"));
  EXPECT_EQ(-1, codeOf(server.url("/up-and-down")));
  // Refusing has to happen before the request is sent, so the plain server must not have been
  // asked for the page at all.
  EXPECT_TRUE(server.requests("/page").empty());
}

// The second request has to bring back what the first answer set.
TEST_F(NetworkHttp, CookiesComeBackWhenThereIsAFileForThem) {
  server.on("/", [](Peer& peer, auto&) { peer.answer(200, "", "Set-Cookie: id=7\r\n"); });
  HttpClient::getInstance()->setCookieFilePath(folder + "cookies");
  codeOf(server.url("/"));
  codeOf(server.url("/"));
  EXPECT_EQ("id=7", server.requests().back().header("Cookie"));
}

TEST_F(NetworkHttp, AHundredRequestsAtOnceAreEachCompletedOnce) {
  struct Target : Ref {
    int told = 0;
    void hear(HttpClient*, HttpResponse* response) { told += response->isSucceed(); }
  };
  // No answer is given until all 100 requests have arrived, so a client that held some back until
  // others had finished would get stuck. The wait runs on the server's side and must not run
  // frames.
  server.on("/", [this](Peer& peer, auto&) {
    if (untilWithoutFrames([&] { return server.requests().size() == 100; })) peer.answer(200, "");
  });
  const auto target = RefPtr<Target>::adopt(new Target);
  int called = 0;
  for (int i = 0; i < 100; ++i) {
    const auto request = requestFor(Type::GET, server.url("/"));
    request->setResponseCallback(target, static_cast<HttpRequest::Selector>(&Target::hear));
    // A later callback replaces the earlier one. The first 30 requests are therefore told to the
    // lambda and the other 70 to the target, none to both.
    if (i < 30) request->setResponseCallback([&](auto...) { ++called; });
    HttpClient::getInstance()->sendImmediate(request);
  }
  // A null request is ignored and adds nothing to the counts.
  HttpClient::getInstance()->sendImmediate(nullptr);
  ASSERT_TRUE(untilWorkersEnd());
  EXPECT_EQ(30, called);
  EXPECT_EQ(70, target->told);
  // Each request held the target while it was under way. A count of 1 shows that all of these
  // holds were given back.
  EXPECT_EQ(1u, target->getReferenceCount());
}

}  // namespace
