// One repeating or delayed call of the scheduler. Nodes and services don't make timers: they call Scheduler::schedule.
#pragma once
#include <limits>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/time/Selector.h"

namespace engine {

class Timer : public Ref {
 public:
  static constexpr unsigned REPEAT_FOREVER = std::numeric_limits<unsigned>::max() - 1;

  // `repeat` counts the calls after the first one; `delay` stands in for the first interval when it is above 0.
  void setupTimerWithInterval(float interval, unsigned repeat, float delay);
  float getInterval() const { return interval; }
  void setInterval(float seconds) { interval = seconds; }

  void update(float delta);    // the first one only starts the timer
  virtual void trigger() = 0;  // makes the call
  virtual void cancel() = 0;   // ends the timer after its last call

 protected:
  float elapsed = -1;  // seconds since the last call; -1 until the first update
  bool repeatsForever = false;
  bool delayPending = false;
  unsigned triggerCount = 0;
  unsigned repeat = 0;
  float delay = 0;
  float interval = 0;
};

// Calls a member function of an object.
class TimerTargetSelector : public Timer {
 public:
  TimerTargetSelector(const Selector& selector, Ref* target) : selector(selector), target(target) {}

  const Selector& getSelector() const { return selector; }
  bool isCancelled() const { return cancelled; }

  void trigger() override;
  void cancel() override { cancelled = true; }  // the scheduler drops it

 private:
  Selector selector;
  WeakPtr<Ref> target;
  bool cancelled = false;
};

// Calls a script function. It has no last call: the script ends it.
class TimerScriptHandler : public Timer {
 public:
  bool initWithScriptHandler(int handler, float interval);
  int getScriptHandler() const { return scriptHandler; }

  void trigger() override;
  void cancel() override {}

 private:
  int scriptHandler = 0;
};

}  // namespace engine
