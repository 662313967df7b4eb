#include "engine/foundation/time/Timer.h"

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/ScriptEvent.h"

namespace engine {

void Timer::setupTimerWithInterval(float seconds, unsigned repetitions, float firstDelay) {
  elapsed = -1;
  interval = seconds;
  delay = firstDelay;
  delayPending = delay > 0;
  repeat = repetitions;
  repeatsForever = repeat == REPEAT_FOREVER;
}

void Timer::update(float delta) {
  if (elapsed == -1) {
    elapsed = 0;
    triggerCount = 0;
    return;
  }
  elapsed += delta;
  if (delayPending) {
    if (elapsed < delay) return;
    trigger();
    elapsed -= delay;
    delayPending = false;
  } else {
    if (elapsed < interval) return;
    trigger();
    elapsed = 0;
  }
  if (!repeatsForever && ++triggerCount > repeat) cancel();
}

void TimerTargetSelector::trigger() {
  RefPtr<Ref> kept = target.get();  // the call may let go of the last reference
  if (kept)
    selector.call(kept, elapsed);
  else
    cancel();
}

bool TimerScriptHandler::initWithScriptHandler(int handler, float seconds) {
  scriptHandler = handler;
  elapsed = -1;
  interval = seconds;
  return true;
}

void TimerScriptHandler::trigger() {
  ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
  if (!scripts || !scriptHandler) return;
  ScriptScheduleEventData data{scriptHandler, elapsed};
  scripts->sendEvent({SCHEDULE_EVENT, &data});
}

}  // namespace engine
