// The classes of engine/foundation/time.
#include "engine/foundation/time/Scheduler.h"
#include "engine/foundation/time/Timer.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {
namespace {

constexpr Row scheduler[] = {
    ctor<Scheduler>(),
    fn<&Scheduler::setTimeScale>("setTimeScale"),
    fn<&Scheduler::getTimeScale>("getTimeScale"),
};

constexpr Row timer[] = {
    fn<&Timer::getInterval>("getInterval"), fn<&Timer::setupTimerWithInterval>("setupTimerWithInterval"),
    fn<&Timer::setInterval>("setInterval"), fn<&Timer::update>("update"),
    fn<&Timer::trigger>("trigger"),         fn<&Timer::cancel>("cancel"),
};

}  // namespace

void bindFoundationTime(lua_State* L) {
  bindClass<Scheduler>(L, "cc.Scheduler", "cc.Ref", scheduler);
  bindClass<Timer>(L, "cc.Timer", "cc.Ref", timer);
}

}  // namespace engine::script
