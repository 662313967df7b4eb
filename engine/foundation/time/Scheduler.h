// Runs what happens every frame or every few seconds: updates by priority, timers of an object, timers of scripts, and
// functions that other threads hand to the main thread. The director ticks it once a frame; nodes offer the same calls
// for themselves (Node::scheduleUpdate, Node::schedule).
//
// Callbacks may schedule and unschedule whatever they like, themselves included. Targets are not retained; what is
// scheduled for an object ends with it.
#pragma once
#include <functional>
#include <limits>
#include <list>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/time/Selector.h"
#include "engine/foundation/time/Timer.h"

namespace engine {

class SchedulerScriptHandlerEntry;

class Scheduler : public Ref {
 public:
  static constexpr int PRIORITY_SYSTEM = std::numeric_limits<int>::min();  // runs first: the action manager

  Scheduler();
  ~Scheduler() override;

  void update(float delta);  // one tick
  float getTimeScale() const { return timeScale; }
  void setTimeScale(float scale) { timeScale = scale; }

  // ---- Every frame: one update for each target, lower priorities first ----
  template <class T>
  void scheduleUpdate(T* target, int priority, bool paused) {
    schedulePerFrame([target](float delta) { target->update(delta); }, target, priority, paused);
  }
  void schedulePerFrame(const std::function<void(float)>& callback, Ref* target, int priority, bool paused);
  void unscheduleUpdate(Ref* target);
  bool isUpdateScheduled(const Ref* target) const;  // also one that is paused

  // ---- Timers: one for each selector of a target ----
  // Calls the selector 1 + repeat times. A selector that is scheduled already only takes the new interval.
  void schedule(const Selector& selector, Ref* target, float interval, unsigned repeat, float delay, bool paused);
  void schedule(const Selector& selector, Ref* target, float interval, bool paused) {
    schedule(selector, target, interval, Timer::REPEAT_FOREVER, 0, paused);
  }
  void unschedule(const Selector& selector, Ref* target);
  bool isScheduled(const std::string&, const Ref*) const { return false; }  // no timer goes by a name

  // ---- Updates and timers together ----
  void unscheduleAllForTarget(Ref* target);
  void unscheduleAllWithMinPriority(int minimum);  // all timers, and the updates from that priority on
  void unscheduleAll();
  void pauseTarget(Ref* target);
  void resumeTarget(Ref* target);

  // ---- Timers of scripts ----
  unsigned scheduleScriptFunc(int handler, float interval, bool paused);  // the id for unscheduleScriptEntry
  void unscheduleScriptEntry(unsigned id);
  void setScriptEntryPause(bool paused) { scriptEntryPaused = paused; }

  // ---- From any thread: runs at the end of the next tick ----
  void performFunctionInEngineThread(std::function<void()> function);

 private:
  struct UpdateEntry {
    std::function<void(float)> callback;  // empty while it runs
    WeakPtr<Ref> target;
    const Ref* key;
    int priority;
    bool paused;
    bool removed = false;
  };
  struct TimerEntry {
    std::vector<RefPtr<TimerTargetSelector>> timers;
    WeakPtr<Ref> target;
    const Ref* key;
    bool paused;
  };
  using Updates = std::list<UpdateEntry>;
  using Timers = std::list<TimerEntry>;

  void tickUpdates(float delta);
  void tickTimers(float delta);
  void tickScriptEntries(float delta);
  void runPostedFunctions();

  UpdateEntry* findUpdate(const Ref* target);
  TimerEntry* findTimers(const Ref* target);
  Updates::iterator placeFor(int priority);
  void dropLater(const Ref* target);  // what is marked as removed there: at once, or when the tick has ended
  void dropRemoved();

  float timeScale = 1;
  Updates updates;  // sorted by priority, equal ones as they came
  std::unordered_map<const Ref*, Updates::iterator> updatesByTarget;
  Timers timers;  // in the order in which their targets came
  std::unordered_map<const Ref*, Timers::iterator> timersByTarget;

  // During a tick nothing is erased and nothing changes its place.
  bool ticking = false;
  std::vector<const Ref*> toDrop;
  bool unsorted = false;
  const Timer* runningTimer = nullptr;

  Vector<SchedulerScriptHandlerEntry*> scriptEntries;
  bool scriptEntryPaused = false;

  std::vector<std::function<void()>> postedFunctions;
  std::vector<std::function<void()>> runningFunctions;  // keeps its room from tick to tick
  std::mutex postedFunctionsMutex;
};

}  // namespace engine
