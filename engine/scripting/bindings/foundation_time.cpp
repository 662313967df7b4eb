// The classes of engine/foundation/time.
#include "engine/foundation/time/Scheduler.h"
#include "engine/foundation/time/Timer.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Each list pairs script names with C++ functions, and bindFoundationTime hands the lists to the
// Lua state. The fn rows expose a method directly, while the own rows run a lambda that unpacks
// the script's arguments before it calls the scheduler. Scheduler has two lists that end up in one
// class, and Timer has one.
constexpr Row scheduler[] = {
    ctor<Scheduler>(),
    fn<&Scheduler::getTimeScale>("getTimeScale"),
    fn<&Scheduler::setTimeScale>("setTimeScale"),
};

// What Scheduler::scheduleScriptFunc answers is for unscheduleScriptEntry. A timer keeps its function until then.
constexpr Row schedulerForScripts[] = {
    own<[](Scheduler& self, Handler handler, Lax<float> interval, Lax<bool> paused) {
      // The scheduler is handed the id that newId() gives for the handler, not the handler itself.
      return self.scheduleScriptFunc(handler.newId(), interval, paused);
    }>("scheduleScriptFunc", 3)
        .takes("(function(seconds), interval: number, paused: boolean) → entry: integer"),
    own<[](Scheduler& self, Lax<unsigned> entry) { self.unscheduleScriptEntry(entry); }>("unscheduleScriptEntry", 1),
    own<[](Scheduler& self, Lax<bool> paused) { self.setScriptEntryPause(paused); }>("setScriptEntryPause", 1),
};

constexpr Row timer[] = {
    fn<&Timer::setupTimerWithInterval>("setupTimerWithInterval"),
    fn<&Timer::getInterval>("getInterval"),
    fn<&Timer::setInterval>("setInterval"),
    fn<&Timer::update>("update"),
    fn<&Timer::trigger>("trigger"),
    fn<&Timer::cancel>("cancel"),
};

}  // namespace

void bindFoundationTime(lua_State* L) {
  bindClass<Scheduler>(L, "cc.Scheduler", "cc.Ref", scheduler);
  // These rows join the class bound just above, so the two calls stay in this order.
  addRows(L, typeOf<Scheduler>, schedulerForScripts);
  bindClass<Timer>(L, "cc.Timer", "cc.Ref", timer);
}

}  // namespace engine::script
