/*
 * Pairs a script handler with the timer that calls it: the base class owns the handler's id, and
 * init() makes the timer for it.
 */
#include "engine/foundation/base/SchedulerScriptHandlerEntry.h"

#include "engine/foundation/base/make.h"
#include "engine/foundation/time/Timer.h"

namespace engine {

SchedulerScriptHandlerEntry* SchedulerScriptHandlerEntry::create(int handler, float interval, bool paused) {
  auto* entry = autoreleased(new SchedulerScriptHandlerEntry(handler));
  entry->init(interval, paused);
  return entry;
}

SchedulerScriptHandlerEntry::SchedulerScriptHandlerEntry(int handler) : ScriptHandlerEntry(handler) {}
SchedulerScriptHandlerEntry::~SchedulerScriptHandlerEntry() = default;

bool SchedulerScriptHandlerEntry::init(float interval, bool pausedAtStart) {
  timer = RefPtr<TimerScriptHandler>::adopt(new TimerScriptHandler);
  paused = pausedAtStart;
  // The timer gets the bare id, which the base class's destructor releases, so it is good only
  // while this entry lives.
  return timer->initWithScriptHandler(getHandler(), interval);
}

}  // namespace engine
