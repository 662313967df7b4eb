#include "kit/app.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "kit/clock.h"
#include "kit/defaults.h"
#include "kit/drive.h"
#include "kit/files.h"

namespace {

struct Game : kit::AppEvents {
  std::string calls;
  std::function<void()> launch = [] {};
  bool didFinishLaunching() override {
    launch();
    return true;
  }
  void willResignActive() override { calls += "resign "; }
  void didBecomeActive() override { calls += "active "; }
  void didEnterBackground() override { calls += "background "; }
  void willEnterForeground() override { calls += "foreground "; }
  void willTerminate() override { calls += "terminate"; }
};

// Whoever started the tests may ignore signals, as a script does for what it starts in the background.
class SignalsOfATerminal {
 public:
  ~SignalsOfATerminal() {
    for (const auto& [signal, handler] : before) std::signal(signal, handler);
  }

 private:
  const std::pair<int, void (*)(int)> before[3] = {{SIGINT, std::signal(SIGINT, SIG_DFL)},
                                                   {SIGTERM, std::signal(SIGTERM, SIG_DFL)},
                                                   {SIGHUP, std::signal(SIGHUP, SIG_DFL)}};
};

}  // namespace

TEST(App, TicksComeAtTheirPaceAndPostedWorkBetweenThem) {
  Game game;
  std::unique_ptr<kit::DisplayLink> link;
  std::thread worker;
  int ticks = 0, posted = 0;
  const double start = kit::monotonicSeconds();
  game.launch = [&] {
    link = std::make_unique<kit::DisplayLink>(
        [&] {
          if (++ticks == 6) kit::quit(3);
        },
        2);
    worker = std::thread([&] { kit::post([&] { posted = ticks + 1; }); });
  };
  EXPECT_EQ(kit::runApplication(game), 3);
  worker.join();
  EXPECT_GT(kit::monotonicSeconds() - start, 6 * 2 / 60.0 - 0.001);
  EXPECT_GT(posted, 0);
  EXPECT_EQ(game.calls, "terminate");
}

TEST(App, NoVeryShortTickFollowsALateOne) {
  Game game;
  std::unique_ptr<kit::DisplayLink> link;
  std::vector<double> ticks;
  std::function<void()> passTime = [&] {
    kit::drive::advanceClock(0.001);
    if (ticks.size() < 9) kit::post(passTime);
  };
  kit::drive::holdClock();
  game.launch = [&] {
    link = std::make_unique<kit::DisplayLink>(
        [&] {
          ticks.push_back(kit::monotonicSeconds());
          if (ticks.size() % 3 == 1) kit::drive::advanceClock(0.032);  // takes nearly two refreshes
          if (ticks.size() == 9) kit::quit();
        },
        1);
    passTime();
  };
  kit::runApplication(game);
  link = nullptr;
  kit::drive::turn();  // runs what is still posted
  kit::drive::releaseClock();
  for (std::size_t i = 1; i < ticks.size(); ++i) EXPECT_GT(ticks[i] - ticks[i - 1], 0.5 / 60) << i;
}

TEST(App, WhoeverEndsItTheGameLeavesTheScreenFirst) {
  const SignalsOfATerminal signals;
  const std::function<void()> ways[] = {
      [] { std::raise(SIGINT); },
      [] { std::raise(SIGTERM); },
      [] {
        for (int i = 0; i < 2; ++i) std::raise(SIGHUP);  // the shell and the system both tell of a lost terminal
      },
  };
  for (const auto& way : ways) {
    Game game;
    game.launch = way;
    EXPECT_EQ(kit::runApplication(game), 0);
    EXPECT_EQ(game.calls, "resign background terminate");
    kit::drive::enterForeground();  // for the tests that follow
  }
}

TEST(App, ASignalThatTheShellHasSwitchedOffEndsNothing) {
  const auto before = std::signal(SIGHUP, SIG_IGN);
  Game game;
  game.launch = [] {
    std::raise(SIGHUP);
    kit::post([] { kit::post([] { kit::quit(5); }); });
  };
  EXPECT_EQ(kit::runApplication(game), 5);
  EXPECT_EQ(game.calls, "terminate");
  std::signal(SIGHUP, before);
}

TEST(App, ASecondRequestToEndDoesNotWaitForTheGame) {
  const SignalsOfATerminal signals;
  for (const auto& [first, second] : {std::pair(SIGINT, SIGINT), {SIGINT, SIGTERM}, {SIGTERM, SIGINT}}) {
    Game game;
    game.launch = [&] {
      std::raise(first);
      std::raise(second);
      std::_Exit(0);
    };
    EXPECT_EXIT(kit::runApplication(game), testing::KilledBySignal(second), "");
  }
}

// Ends after the objects of all sources, as a thread may that still reads a file when the program exits.
struct Straggler {
  ~Straggler() {
    if (posts) kit::post([] {});
  }
  bool posts = false;
};
[[gnu::init_priority(101)]] Straggler straggler;

TEST(App, AThreadMayPostUntilTheProgramIsGone) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto exits = [] {
    for (int i = 0; i < 3; ++i) kit::post([] {});
    straggler.posts = true;
    std::exit(0);
  };
  EXPECT_EXIT(exits(), testing::ExitedWithCode(0), "");
}

TEST(App, AddressesGoToTheDesktopsProgram) {
  const std::string folder = kit::cachesFolder(), file = folder + "/opened", path = getenv("PATH");
  std::ofstream(folder + "/xdg-open") << "#!/bin/sh\nprintf %s \"$1\" > '" << file << "'\n";
  std::filesystem::permissions(folder + "/xdg-open", std::filesystem::perms::owner_all);
  setenv("PATH", (folder + ":" + path).c_str(), 1);
  EXPECT_TRUE(kit::openURL("https://example.org/?a=b&c='d'"));
  setenv("PATH", path.c_str(), 1);
  std::string opened;
  for (int i = 0; i < 500 && opened.empty(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    std::getline(std::ifstream(file), opened);
  }
  EXPECT_EQ(opened, "https://example.org/?a=b&c='d'");
  EXPECT_FALSE(kit::openURL(""));
}

TEST(App, GoingToTheBackgroundStopsTicksAndSavesSettings) {
  Game game;
  int ticks = 0;
  kit::DisplayLink link([&] { ++ticks; }, 1);
  std::string notices;
  auto listening = kit::lifeNotices().listen([&](kit::Life life) { notices += std::to_string(int(life)); });
  game.launch = [&] {
    kit::Defaults::standard().set("level", {std::int64_t(7)});
    kit::drive::enterBackground();
    kit::openBundle(TEST_DATA, "tests");
    EXPECT_EQ(kit::Defaults::standard().get("level"), kit::Plist{std::int64_t(7)});
    kit::drive::turn();
    EXPECT_EQ(ticks, 0);
    kit::drive::enterForeground();
    kit::drive::turn();
    EXPECT_EQ(ticks, 1);
    kit::quit();
  };
  EXPECT_EQ(kit::runApplication(game), 0);
  EXPECT_EQ(game.calls, "resign background foreground active terminate");
  EXPECT_EQ(notices, "02314");
}

TEST(App, ADisplayLinkMayBeReplacedInItsOwnTick) {
  std::unique_ptr<kit::DisplayLink> link;
  std::string ticks;
  link = std::make_unique<kit::DisplayLink>(
      [&] {
        ticks += "a";
        link = std::make_unique<kit::DisplayLink>([&] { ticks += "b"; }, 0);
        kit::drive::turn();  // ticks never nest
        ticks += "c";
      },
      1);
  for (int i = 0; i < 3; ++i) kit::drive::turn();
  EXPECT_EQ(ticks, "acbb");
  EXPECT_EQ(link->refreshesPerTick(), 1);
  link.reset();
  kit::drive::turn();
  EXPECT_EQ(ticks, "acbb");
}
