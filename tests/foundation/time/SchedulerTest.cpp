#include "engine/foundation/time/Scheduler.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "tests/support/SilentScripts.h"

using namespace engine;

namespace {

// Writes down what happens to it, and does what the test wants meanwhile.
struct Target : Ref {
  explicit Target(std::string& diary, std::string name = "t") : diary(diary), name(std::move(name)) {}
  void update(float delta) { note("u", delta); }
  void tick(float elapsed) { note("", elapsed); }
  void tock(float elapsed) { note("'", elapsed); }

  void note(const std::string& kind, float seconds) {
    char text[40];
    std::snprintf(text, sizeof text, "%s%s%.4g ", name.c_str(), kind.c_str(), seconds);
    diary += text;
    if (does) std::exchange(does, nullptr)();  // once
  }

  std::string& diary;
  std::string name;
  std::function<void()> does;
};

class SchedulerTest : public testing::Test {
 protected:
  RefPtr<Target> make(const std::string& name) { return RefPtr<Target>::adopt(new Target(diary, name)); }
  std::string ticks(int count, float delta) {
    diary.clear();
    while (count--) scheduler->update(delta);
    return diary;
  }

  std::string diary;
  RefPtr<Scheduler> scheduler = RefPtr<Scheduler>::adopt(new Scheduler);
  RefPtr<Target> a = make("a"), b = make("b"), c = make("c");
};

}  // namespace

TEST_F(SchedulerTest, TimersFireByIntervalRepeatAndDelay) {
  struct Case {
    const char* name;
    float interval;
    unsigned repeat;
    float delay;
    const char* expected;  // in 9 ticks of 0.4 s, the first of which only starts the timer
  };
  for (const Case& row : {
           Case{"a second, for ever", 1, Timer::REPEAT_FOREVER, 0, "a1.2 a1.2 "},
           Case{"every tick", 0, Timer::REPEAT_FOREVER, 0, "a0.4 a0.4 a0.4 a0.4 a0.4 a0.4 a0.4 a0.4 "},
           Case{"once", 0.4f, 0, 0, "a0.4 "},
           Case{"three times", 0.4f, 2, 0, "a0.4 a0.4 a0.4 "},
           Case{"the delayed call counts", 1, 1, 0.5f, "a0.8 a1.1 "},
       }) {
    scheduler->schedule(&Target::tick, a, row.interval, row.repeat, row.delay, false);
    EXPECT_EQ(row.expected, ticks(9, 0.4f)) << row.name;
    scheduler->unscheduleAllForTarget(a);
  }
}

TEST_F(SchedulerTest, UpdatesRunByPriorityAndThenAsTheyCame) {
  scheduler->scheduleUpdate(a.get(), 5, false);
  scheduler->scheduleUpdate(b.get(), 0, false);
  scheduler->scheduleUpdate(c.get(), 0, false);
  auto first = make("first"), early = make("early");
  scheduler->scheduleUpdate(early.get(), -1, false);
  scheduler->scheduleUpdate(first.get(), Scheduler::PRIORITY_SYSTEM, false);
  EXPECT_EQ("firstu1 earlyu1 bu1 cu1 au1 ", ticks(1, 1));

  scheduler->scheduleUpdate(b.get(), 9, false);
  EXPECT_EQ("firstu1 earlyu1 cu1 au1 bu1 ", ticks(1, 1)) << "a new priority moves the target";
  c->does = [&] { scheduler->scheduleUpdate(c.get(), -7, false); };
  EXPECT_EQ("firstu1 earlyu1 cu1 au1 bu1 ", ticks(1, 1));
  EXPECT_EQ("firstu1 cu1 earlyu1 au1 bu1 ", ticks(1, 1)) << "also when it changed during a tick";

  scheduler->unscheduleAllWithMinPriority(0);
  EXPECT_EQ("firstu1 cu1 earlyu1 ", ticks(1, 1));
}

TEST_F(SchedulerTest, AnUpdateUnscheduledByAnotherIsSkippedAtOnce) {
  for (auto& target : {a, b, c}) scheduler->scheduleUpdate(target.get(), 0, false);
  a->does = [&] { scheduler->unscheduleUpdate(b); };
  EXPECT_EQ("au1 cu1 au1 cu1 ", ticks(2, 1));
}

TEST_F(SchedulerTest, AnUpdateScheduledAnewInTheTickThatRemovedItGetsItsNewCallback) {
  scheduler->scheduleUpdate(a.get(), 0, false);
  a->does = [&] {
    scheduler->unscheduleUpdate(a);
    scheduler->schedulePerFrame([&](float) { diary += "new "; }, a, 0, false);
  };
  EXPECT_EQ("au1 new ", ticks(2, 1));
}

TEST_F(SchedulerTest, UpdatesThatKeepMakingUpdatesLetTheTickEnd) {
  std::vector<RefPtr<Target>> made;
  std::function<void(float)> next = [&](float) {
    made.push_back(make("x"));
    scheduler->schedulePerFrame(next, made.back(), 0, false);
  };
  next(0);
  ticks(1, 1);
  EXPECT_EQ(2u, made.size());
}

TEST_F(SchedulerTest, ATimerMayEndItselfWhileItsNeighboursRunOn) {
  scheduler->schedule(&Target::tick, a, 0, false);
  scheduler->schedule(&Target::tock, a, 0, false);
  a->does = [&] { scheduler->unschedule(&Target::tick, a); };
  EXPECT_EQ("a1 a'1 a'1 ", ticks(3, 1));
  a->does = [&] { scheduler->unscheduleAllForTarget(a); };
  EXPECT_EQ("a'1 ", ticks(3, 1));
}

TEST_F(SchedulerTest, ASpentTimerThatSchedulesItselfStartsAnew) {
  scheduler->schedule(&Target::tick, a, 1, 0, 0, false);
  a->does = [&] { scheduler->schedule(&Target::tick, a, 2, 0, 0, false); };
  EXPECT_EQ("a1 a2 ", ticks(8, 1));
}

TEST_F(SchedulerTest, SchedulingAKnownSelectorOnlyChangesItsInterval) {
  scheduler->schedule(&Target::tick, a, 3, 1, 0, false);
  ticks(2, 1);
  scheduler->schedule(&Target::tick, a, 2, 7, 9, true);
  EXPECT_EQ("a2 a2 ", ticks(9, 1));
}

TEST_F(SchedulerTest, APausedTargetWaitsWithTimersAndUpdate) {
  scheduler->scheduleUpdate(a.get(), 0, true);
  scheduler->schedule(&Target::tick, a, 0, false);
  EXPECT_EQ("a1 ", ticks(2, 1));
  scheduler->resumeTarget(a);
  EXPECT_EQ("au1 a1 ", ticks(1, 1));
  scheduler->pauseTarget(a);
  EXPECT_EQ("", ticks(2, 1));
}

TEST_F(SchedulerTest, WhatWasScheduledEndsWithItsTarget) {
  scheduler->scheduleUpdate(a.get(), 0, false);
  scheduler->schedule(&Target::tick, a, 0, false);
  ticks(1, 1);
  a = nullptr;
  EXPECT_EQ("", ticks(2, 1));

  auto held = std::make_shared<int>();
  scheduler->schedulePerFrame([held](float) {}, b, 0, true);
  b = nullptr;
  ticks(1, 1);
  EXPECT_EQ(1, held.use_count()) << "also what was paused";
}

TEST_F(SchedulerTest, ATargetThatLosesItsLastReferenceInACallbackLivesUntilTheCallbackEnds) {
  scheduler->scheduleUpdate(a.get(), 0, false);
  scheduler->schedule(&Target::tick, b, 0, 0, 0, false);
  a->does = [&] { a = nullptr; };
  b->does = [&] { b = nullptr; };
  EXPECT_EQ("au1 b1 ", ticks(4, 1));
}

TEST_F(SchedulerTest, TheTimeScaleReachesUpdatesAndTimers) {
  scheduler->scheduleUpdate(a.get(), 0, false);
  scheduler->schedule(&Target::tick, b, 0, false);
  scheduler->setTimeScale(0.5f);
  EXPECT_EQ("au2 au2 b2 ", ticks(2, 4));
}

TEST_F(SchedulerTest, FunctionsOfOtherThreadsRunAfterTheUpdatesInTheirOrder) {
  scheduler->scheduleUpdate(a.get(), 0, false);
  std::thread([&] {
    scheduler->performFunctionInEngineThread([&] {
      diary += "1 ";
      scheduler->performFunctionInEngineThread([&] { diary += "3 "; });
    });
    scheduler->performFunctionInEngineThread([&] { diary += "2 "; });
  }).join();
  EXPECT_EQ("au1 1 2 au1 3 ", ticks(2, 1));
}

namespace {

// Stands for scripts: a handler is a number, and what it does stands in the test.
struct Scripts : support::SilentScripts {
  void removeScriptHandler(int handler) override { diary += "-" + std::to_string(handler) + " "; }
  int sendEvent(const ScriptEvent& event) override {
    int handler = static_cast<ScriptScheduleEventData*>(event.data)->handler;
    diary += std::to_string(handler) + " ";
    if (called) called(handler);
    return 0;
  }

  std::string diary;
  std::function<void(int)> called;
};

}  // namespace

TEST_F(SchedulerTest, TimersOfScriptsRunUntilTheyAreUnscheduled) {
  auto* scripts = new Scripts;
  ScriptEngineManager::getInstance()->setScriptEngine(scripts);
  auto ticks = [&](int count) {
    while (count--) scheduler->update(1);
    PoolManager::getInstance()->getCurrentPool()->clear();
    return std::exchange(scripts->diary, "");
  };
  unsigned first = scheduler->scheduleScriptFunc(11, 0, false);
  scheduler->scheduleScriptFunc(12, 2, false);
  scheduler->scheduleScriptFunc(13, 0, true);
  EXPECT_EQ("11 12 11 ", ticks(3));

  scheduler->setScriptEntryPause(true);
  EXPECT_EQ("", ticks(2));
  scheduler->setScriptEntryPause(false);
  scripts->called = [&](int handler) {
    if (handler == 11) scheduler->unscheduleScriptEntry(first);
  };
  EXPECT_EQ("11 12 -11 ", ticks(2));
  scripts->called = [&](int) { scheduler->unscheduleAll(); };
  EXPECT_EQ("12 -13 -12 ", ticks(4));
  ScriptEngineManager::getInstance()->setScriptEngine(nullptr);
}
