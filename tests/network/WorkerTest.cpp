#include "engine/network/transfer/Worker.h"

#include <dlfcn.h>

#include <filesystem>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"
#include "kit/app.h"
#include "tests/network/NetworkTest.h"

using namespace engine;
using network::Worker;

namespace {

class NetworkWorker : public NetworkTest {
 protected:
  // None of these would end by itself within a minute, so a program that waited for them would be seen to hang.
  void startTransfersThatHang() {
    server.on("/hang", [](support::Peer& peer, const support::Request&) { peer.stall(); });
    server.echo("/echo");
    run("hang, echo = '" + server.url("/hang") + "', '" + server.url("/echo", "ws") + R"('
      heard = 0
      for i = 1, 100 do
        local request = cc.XMLHttpRequest:new()
        request:registerScriptHandler(function() heard = heard + 1 end)
        request:open('GET', hang)
        request:send()
      end
      open, connecting = cc.WebSocket:create(echo), cc.WebSocket:create((hang:gsub('http', 'ws')))
      open:registerScriptHandler(function() heard = heard + 1 end, 2))");
    ASSERT_TRUE(
        until([&] { return server.requests("/hang").size() == 101 && run("return open:getReadyState()") == "1"; }));
    next = Worker::start(nullptr,
                         [this](Worker& worker) { gaveUp = untilWithoutFrames([&] { return worker.isCancelled(); }); });
  }
  void expectAllEnded() {
    EXPECT_TRUE(gaveUp);
    for (Worker::Id id = 1; id <= next; ++id) EXPECT_FALSE(Worker::exists(id));
    EXPECT_EQ("0 3", run("return heard, open:getReadyState()"));
  }

  Worker::Id next = 0;
  bool gaveUp = false;
};

TEST_F(NetworkWorker, TheOwnerLivesUntilTheLastReportHasRun) {
  const WeakPtr<Node> owner = Node::create();
  bool aliveInReport = false;
  Worker::start(owner, [&](Worker& worker) { worker.post([&] { aliveInReport = owner; }); });
  ASSERT_TRUE(until([&] { return !owner; }));
  EXPECT_TRUE(aliveInReport);
}

TEST_F(NetworkWorker, OfManyReportsOnASubjectOnlyTheLatestWaits) {
  std::vector<int> told;
  Worker::runHere(nullptr, [&](Worker& worker) {
    for (int i = 0; i < 1000; ++i) worker.postLatest(i % 2, [&, i] { told.push_back(i); });
    worker.post([&] { told.push_back(-1); });
  });
  frame();
  EXPECT_EQ((std::vector{998, 999, -1}), told);
}

TEST_F(NetworkWorker, TheDirectorsEndEndsAllTransfersUnheard) {
  startTransfersThatHang();
  run("cc.AssetsManager:new('p.zip', '" + server.url("/none") + "', ''):checkUpdate()");  // its report waits
  director->pause();
  director->end();
  frame();
  expectAllEnded();
  run("open:close() open = nil late = cc.WebSocket:create(echo) cc.XMLHttpRequest:new():send() collectgarbage()");
  EXPECT_FALSE(Director::hasInstance());
}

TEST_F(NetworkWorker, AClosedWindowEndsAllTransfersUnheard) {
  startTransfersThatHang();
  kit::lifeNotices().tell(kit::Life::WillTerminate);
  expectAllEnded();
}

TEST_F(NetworkWorker, AScriptsExitEndsAllTransfers) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto play = [&] {
    static const bool* joined = &gaveUp;
    std::atexit([] {  // runs after what the first worker registers
      std::filesystem::remove_all(std::filesystem::path(getenv("XDG_CACHE_HOME")).parent_path());  // as main() would
      std::_Exit(*joined ? 7 : 1);
    });
    const bool loadedUnasked = dlopen("libcurl.so.4", RTLD_NOW | RTLD_NOLOAD);
    startTransfersThatHang();
    if (!loadedUnasked) run("os.exit(0)");
  };
  EXPECT_EXIT(play(), testing::ExitedWithCode(7), "");
}

}  // namespace
