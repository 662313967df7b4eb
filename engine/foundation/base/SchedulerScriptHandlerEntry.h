// A script function that the scheduler calls at an interval.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/ScriptHandlerEntry.h"

namespace engine {

class TimerScriptHandler;

class SchedulerScriptHandlerEntry : public ScriptHandlerEntry {
 public:
  static SchedulerScriptHandlerEntry* create(int handler, float interval, bool paused);
  explicit SchedulerScriptHandlerEntry(int handler);
  ~SchedulerScriptHandlerEntry() override;
  bool init(float interval, bool paused);

  TimerScriptHandler* getTimer() const { return timer; }

  bool paused = false;
  bool removalPending = false;  // the scheduler drops it in its next tick

 private:
  RefPtr<TimerScriptHandler> timer;
};

}  // namespace engine
