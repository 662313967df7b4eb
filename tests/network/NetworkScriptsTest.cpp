/*
 * Runs Lua scripts that use the network bindings against a local server and checks what their
 * handlers were told. The handlers call hear(), which joins its arguments with spaces and appends
 * the line to the Lua table heard. The C++ method heard() waits for a number of lines, returns
 * them joined by "|" and empties the table. Lua globals such as request and socket live on between
 * run() calls, so the steps of a test depend on the ones before. An unwanted event shows up as an
 * extra line in a later check.
 */
#include "tests/network/NetworkTest.h"

using support::Peer;
using support::Request;

namespace {

class NetworkScripts : public NetworkTest {
 protected:
  NetworkScripts() {
    server.echo("/echo");
    // newRequest() retains the request, so it stays alive until a script calls release(). Its
    // handler reports readyState, status and the text.
    run("http, ws, folder = '" + server.url("") + "', '" + server.url("/echo", "ws") + "', '" + folder + R"('
      heard = {}
      function hear(...) heard[#heard + 1] = table.concat({...}, ' ') end
      function newRequest()
        local request = cc.XMLHttpRequest:new()
        request:retain()
        request:registerScriptHandler(function(text) hear(request.readyState, request.status, request.responseText .. text) end)
        return request
      end)");
  }
  // All lines are returned, even beyond the count, so an event too many makes the comparison fail.
  std::string heard(int count) {  // waits for so many, and forgets them
    EXPECT_TRUE(until([&] { return run("return #heard >= " + std::to_string(count)) == "true"; }));
    return run("local all = table.concat(heard, '|') heard = {} return all");
  }
};

TEST_F(NetworkScripts, ARequestShowsEverySuccessAndOnlyItsLatestAnswer) {
  server.on("/made", [](Peer& peer, const Request& request) { peer.answer(201, request.body, "Made-By: me\r\n"); });
  server.serve("/old", "old");
  server.serve("/new", "new");
  run(R"(request = newRequest()
    request:open('PUT', http .. '/made')
    request:setRequestHeader('B', 'a') request:setRequestHeader('A', 1) request:setRequestHeader('B', 'b')
    request:send('thing'))");
  EXPECT_EQ("4 201 thing", heard(1));
  // Headers go out sorted by name, and values set twice under one name are joined by a comma: "a"
  // and "b" become "a,b".
  EXPECT_NE(std::string::npos, server.requests()[0].head.find("A: 1\r\nB: a,b\r\n"));
  // Status text and header value keep their carriage return, and the value its leading space,
  // hence the two spaces before "me". Header names are matched by case: "made-by" returns no value
  // at all, which select('#') counts as 0.
  EXPECT_EQ("201 OK\r  me\r 0", run("return request.statusText, request:getResponseHeader('Made-By'), "
                                    "select('#', request:getResponseHeader('made-by'))"));
  EXPECT_EQ("Connection:  close\r\nContent-Length:  5\r\nMade-By:  me\r\n",
            run("return request:getAllResponseHeaders()"));

  // From here the server gives no answer. The handler is told state 1 and status 0, while the text
  // of the last good answer stays.
  server.on("/made", {});
  run("request:send()");
  EXPECT_EQ("1 0 thing", heard(1));
  // The method may be all capitals or all small letters; "Get" is neither, so this request fails.
  run("request:open('Get', http .. '/old') request:send()");
  EXPECT_EQ("1 0 thing", heard(1));

  // The aborted request may still finish in the background. Its answer, "old", must not appear
  // among the lines heard below.
  run("request:open('GET', http .. '/old') request:send() request:abort()");
  EXPECT_EQ("0", run("return request.readyState"));
  run("request:open('get', http .. '/new') request:send('no body')");
  ASSERT_TRUE(untilWorkersEnd());
  EXPECT_EQ("4 200 new", heard(1));
  // A body given to send() is left out for GET.
  EXPECT_EQ("", server.requests("/new")[0].body);
  // Releasing the request while it is under way must neither call its handler nor keep the object
  // alive.
  run("request:send() request:abort() request:release()");
  ASSERT_TRUE(untilWorkersEnd());
  EXPECT_EQ("0 true", run("return #heard, tolua.isnull(request)"));
}

TEST_F(NetworkScripts, TheResponseTypeDecidesTheFormOfTheBody) {
  // The length is given so that the zero byte is part of the body.
  server.serve("/x.json", std::string("\xff\0", 2));
  EXPECT_EQ("4 nil", run("request = newRequest() request:open('GET', http .. '/x.json') request:send() "
                         "return request.responseType, request.response"));
  // Waits for the answer; before it has come, response is nil.
  heard(1);
  EXPECT_EQ("2", run("return #request.response"));
  // The type is changed after the answer has come, so the form is chosen on reading: the same two
  // bytes now come as a table of numbers. The timeout loses its fraction, and nil counts as false.
  EXPECT_EQ("255,0 7 false",
            run("request.responseType = 1 request.timeout = 7.5 request.withCredentials = nil "
                "return table.concat(request.response, ','), request.timeout, request.withCredentials"));
  run("request:release()");
}

TEST_F(NetworkScripts, MistakesHaveTheirMessages) {
  // Each script is expected to fail, and its error has to contain the given text, including the
  // line ends and spaces within it.
  const std::pair<const char*, const char*> cases[] = {
      {"cc.XMLHttpRequest:new(1)", "XMLHttpRequest has wrong number of arguments: 1, was expecting 0 \n"},
      {"cc.XMLHttpRequest:new():open('GET')",
       "'open' function of XMLHttpRequest wrong number of arguments: 1, was expecting 2\n"},
      {"cc.WebSocket:create(ws):close(1)", "error in function 'close'."},
      {"cc.WebSocket:create(ws):registerScriptHandler(1, 1)", "error in function 'registerScriptHandler'."},
      {"cc.AssetsManagerEx:create({}, '')", "'lua_engine_assetsmanager_AssetsManagerEx_create'"},
      {"cc.AssetsManager:new('', '', ''):setDelegate(print)",
       "cc.AssetsManager:setDelegate has wrong number of arguments: 1, was expecting 2\n"},
  };
  for (const auto& [code, message] : cases) EXPECT_NE(std::string::npos, error(code).find(message)) << error(code);
  // Called with nil in place of a socket, close() does nothing and getReadyState() returns -1.
  EXPECT_EQ("-1", run("cc.WebSocket.close(nil) return cc.WebSocket.getReadyState(nil)"));
}

TEST_F(NetworkScripts, AWebSocketTellsItsHandlersAndIsSilentWhenCollected) {
  // Each round of the loop has its own kind, so each handler reports the number it was registered
  // for. Data may be text or a table of bytes, and the table is joined by commas to be comparable.
  run(R"(
    function listen(socket)
      for kind = 0, 4 do
        socket:registerScriptHandler(function(data) hear(kind, type(data) == 'table' and table.concat(data, ',') or data) end, kind)
      end
      return socket
    end
    local protocols = CCArray:create()
    protocols:addObject(CCString:create('b')) protocols:addObject(CCString:create('a'))
    socket = listen(cc.WebSocket:createByProtocolArray(ws, protocols)))");
  EXPECT_EQ("0 ", heard(1));
  // The protocols are offered in the order of the array, not sorted.
  EXPECT_EQ("b, a", server.requests()[0].header("Sec-WebSocket-Protocol"));
  // The first text comes back as a string. The second has a zero byte and is no valid UTF-8, and
  // it comes back as a table of bytes.
  run(R"(socket:sendString('hi') socket:sendString('\0\255\10'))");
  EXPECT_EQ("1 hi|1 0,255,10", heard(2));
  // The handler drops the last reference to its own socket and collects garbage while the socket
  // is still calling it. The call has to end properly, and a later event from that socket would
  // show up in the next heard().
  run("socket:registerScriptHandler(function() socket = nil collectgarbage() hear('gone') end, 1) "
      "socket:sendString('')");
  EXPECT_EQ("gone", heard(1));
  ASSERT_TRUE(untilWorkersEnd());

  run("socket = listen(cc.WebSocket:createByAProtocol('127.0.0.1:1', 'chat'))");
  // A failed connection tells an error, kind 3, and then a close, kind 2.
  EXPECT_EQ("3 |2 ", heard(2));
  // The count is read right after close(), in the same script, so the closing has been told before
  // close() returns.
  EXPECT_EQ("1 3", run("socket = listen(cc.WebSocket:create(ws)) socket:unregisterScriptHandler(0) socket:close() "
                       "return #heard, socket:getReadyState()"));
}

TEST_F(NetworkScripts, ThePackageUpdatersHandlersOutliveItsUserObject) {
  server.serve("/version", "7");
  server.serve("/game.zip", zipOf({{"fresh.lua", "return 'fresh'"}}));
  // Setting a user object after each handler shows that the handlers are not kept there. Progress
  // below 100 is left out, because how often it is told depends on the transfer.
  run(R"(updater = cc.AssetsManager:new(http .. '/game.zip', http .. '/version', folder)
    scene:addChild(updater)
    for kind = 0, 2 do
      updater:setDelegate(function(...) if kind > 0 or ... == 100 then hear(kind, ...) end end, kind)
      updater:setUserObject(cc.Node:create())
    end
    updater:deleteVersion()
    updater:update())");
  EXPECT_EQ("0 100|1", heard(2));
  // The installed file is found by require at once. checkUpdate() finds nothing new and tells the
  // error handler, kind 2, with code 2.
  EXPECT_EQ("fresh 7 false", run("return require 'fresh', updater:getVersion(), updater:checkUpdate()"));
  EXPECT_EQ("2 2", heard(1));
}

TEST_F(NetworkScripts, EachListenerHearsItsOwnUpdater) {
  // The JSON is left open in the middle of the last string, so that the local and the remote
  // manifest can each add their own version and assets.
  const std::string urls =
      R"({"packageUrl": ")" + server.url("") + R"(", "remoteManifestUrl": ")" + server.url("/manifest");
  write("shipped.manifest", urls + R"(", "version": "1"})");
  server.serve("/manifest", urls + R"(", "version": "2", "assets": {"a fresh.lua": {}}})");
  server.serve("/a%20fresh.lua", "return 'fresh'");
  // Both updaters use the same dispatcher, so a listener that heard the other one would report the
  // wrong name. The reference from retain() is given back inside the handler of the last event, 0
  // or 8, while that event is still being delivered.
  run(R"(
    for _, name in ipairs {'shipped', 'missing'} do
      local updater = cc.AssetsManagerEx:create(folder .. name .. '.manifest', folder .. name)
      updater:retain()
      scene:getEventDispatcher():addEventListenerWithFixedPriority(cc.EventListenerAssetsManagerEx:create(updater, function(event)
        local code, sender = event:getEventCode(), event:getAssetsManagerEx()
        if code ~= 5 then hear(name, code, sender:getLocalManifest():getVersion() .. event:getAssetId()) end
        if code == 0 or code == 8 then sender:release() end
      end), 1)
      updater:update()
    end)");
  // Without a local manifest the updater ends at once with event 0 and an empty version. The other
  // one still has version 1 when its asset arrives, and has 2 by event 8.
  EXPECT_EQ("missing 0 |shipped 3 1|shipped 6 1a fresh.lua|shipped 8 2", heard(4));
  EXPECT_EQ("fresh", run("return require 'a fresh'"));
}

TEST_F(NetworkScripts, TheSocketLibraryIsThereWhenItIsRequired) {
  server.serve("/page", "hello");
  // The library must not be loaded before a script asks for it.
  EXPECT_EQ("nil", run("return package.loaded.socket"));
  run("for _, name in ipairs {'ftp', 'headers', 'mbox', 'smtp', 'tp', 'url'} do require('socket.' .. name) end");
  // request() is not last in the list, so just its first value, the body, is returned. The
  // parentheses do the same for b64, which gives "aGk=" for "hi".
  EXPECT_EQ("hello aGk=", run("return require 'socket.http'.request(http .. '/page'), (require 'mime'.b64('hi'))"));
  // protect() turns the error raised by try() into the return values nil and "no".
  EXPECT_EQ("nil no",
            run("local socket = require 'socket' return socket.protect(function() socket.try(nil, 'no') end)()"));
  EXPECT_NE(std::string::npos, error("require 'socket'.tcp():settimeout({})").find("number expected"));
}

}  // namespace
