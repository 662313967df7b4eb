#include "engine/foundation/time/Scheduler.h"

#include <algorithm>

#include "engine/foundation/base/SchedulerScriptHandlerEntry.h"

namespace engine {

Scheduler::Scheduler() {
  scriptEntries.reserve(20);
  postedFunctions.reserve(30);
  runningFunctions.reserve(30);
}

Scheduler::~Scheduler() { unscheduleAll(); }

// ---- Ticking ----

void Scheduler::update(float delta) {
  if (ticking) return;
  RefPtr<Scheduler> kept = this;  // a callback may give the director another scheduler
  delta *= timeScale;

  ticking = true;
  tickUpdates(delta);
  tickTimers(delta);
  ticking = false;
  dropRemoved();

  tickScriptEntries(delta);
  runPostedFunctions();
}

void Scheduler::tickUpdates(float delta) {
  for (auto next = updates.begin(); next != updates.end();) {
    // Taken before the call: an update that is scheduled right behind its maker waits for the next tick, so that a
    // chain of makers can't keep the tick going for ever.
    UpdateEntry& entry = *next++;
    if (entry.removed) continue;
    RefPtr<Ref> target = entry.target.get();
    if (!target) {
      entry.removed = true;
      dropLater(entry.key);
      continue;
    }
    if (entry.paused) continue;
    // The callback may schedule its target anew and so bring another callback.
    auto callback = std::exchange(entry.callback, nullptr);
    callback(delta);
    if (!entry.callback) entry.callback = std::move(callback);
  }
}

void Scheduler::tickTimers(float delta) {
  for (TimerEntry& entry : timers) {  // callbacks only ever append
    if (!entry.target) {
      for (auto& timer : entry.timers) timer->cancel();
      dropLater(entry.key);
    }
    for (std::size_t i = 0; i < entry.timers.size() && !entry.paused; ++i) {
      RefPtr<TimerTargetSelector> timer = entry.timers[i];
      if (timer->isCancelled()) continue;
      runningTimer = timer;
      timer->update(delta);
      runningTimer = nullptr;
      if (timer->isCancelled()) dropLater(entry.key);
    }
  }
}

void Scheduler::tickScriptEntries(float delta) {
  bool ended = false;
  for (auto i = scriptEntries.size() - 1; i >= 0; --i) {
    if (i >= scriptEntries.size()) continue;
    RefPtr<SchedulerScriptHandlerEntry> entry = scriptEntries[i];
    if (entry->removalPending)
      ended = true;
    else if (!entry->paused && !scriptEntryPaused)
      entry->getTimer()->update(delta);
  }
  if (!ended) return;
  for (std::ptrdiff_t i = 0; i < scriptEntries.size(); ++i)
    if (scriptEntries[i]->removalPending) scriptEntries.vacate(i);
  scriptEntries.closeGaps();
}

// ---- Every frame ----

Scheduler::UpdateEntry* Scheduler::findUpdate(const Ref* target) {
  auto found = updatesByTarget.find(target);
  return found == updatesByTarget.end() ? nullptr : &*found->second;
}

Scheduler::Updates::iterator Scheduler::placeFor(int priority) {
  auto place = updates.end();
  while (place != updates.begin() && std::prev(place)->priority > priority) --place;
  return place;
}

void Scheduler::schedulePerFrame(const std::function<void(float)>& callback, Ref* target, int priority, bool paused) {
  if (!target || !callback) return;
  UpdateEntry* entry = findUpdate(target);
  if (!entry) {
    updatesByTarget[target] = updates.insert(placeFor(priority), {callback, target, target, priority, paused});
    return;
  }
  entry->callback = callback;
  entry->target = target;  // another object may have had this address
  entry->paused = paused;
  entry->removed = false;
  if (entry->priority == priority) return;
  entry->priority = priority;
  if (ticking) {
    unsorted = true;
    return;
  }
  Updates moved;
  moved.splice(moved.begin(), updates, updatesByTarget[target]);
  updates.splice(placeFor(priority), moved);
}

void Scheduler::unscheduleUpdate(Ref* target) {
  UpdateEntry* entry = findUpdate(target);
  if (!entry || entry->removed) return;
  entry->removed = true;
  dropLater(target);
}

bool Scheduler::isUpdateScheduled(const Ref* target) const {
  auto found = updatesByTarget.find(target);
  return found != updatesByTarget.end() && found->second->target && !found->second->removed;
}

// ---- Timers ----

Scheduler::TimerEntry* Scheduler::findTimers(const Ref* target) {
  auto found = timersByTarget.find(target);
  return found == timersByTarget.end() ? nullptr : &*found->second;
}

void Scheduler::schedule(const Selector& selector, Ref* target, float interval, unsigned repeat, float delay,
                         bool paused) {
  if (!selector || !target) return;
  TimerEntry* entry = findTimers(target);
  if (!entry) {
    timers.push_back({{}, target, target, paused});
    timersByTarget[target] = std::prev(timers.end());
    entry = &timers.back();
  } else if (!entry->target) {  // another object had this address
    for (auto& timer : entry->timers) timer->cancel();
    entry->target = target;
  }

  bool inUse = false;
  for (auto& timer : entry->timers) {
    if (timer->isCancelled()) continue;
    inUse = true;
    if (timer->getSelector() != selector) continue;
    if (timer != runningTimer) return timer->setInterval(interval);
    timer->cancel();  // its call is not over yet; what is scheduled in it starts anew
  }
  if (!inUse) entry->paused = paused;
  auto timer = RefPtr<TimerTargetSelector>::adopt(new TimerTargetSelector(selector, target));
  timer->setupTimerWithInterval(interval, repeat, delay);
  entry->timers.push_back(timer);
}

void Scheduler::unschedule(const Selector& selector, Ref* target) {
  TimerEntry* entry = findTimers(target);
  if (!entry) return;
  for (auto& timer : entry->timers)
    if (timer->getSelector() == selector) timer->cancel();
  dropLater(target);
}

// ---- Updates and timers together ----

void Scheduler::unscheduleAllForTarget(Ref* target) {
  if (TimerEntry* entry = findTimers(target)) {
    for (auto& timer : entry->timers) timer->cancel();
    dropLater(target);
  }
  unscheduleUpdate(target);
}

void Scheduler::unscheduleAllWithMinPriority(int minimum) {
  for (TimerEntry& entry : timers) {
    for (auto& timer : entry.timers) timer->cancel();
    toDrop.push_back(entry.key);
  }
  for (UpdateEntry& entry : updates) {
    if (entry.priority < minimum) continue;
    entry.removed = true;
    toDrop.push_back(entry.key);
  }
  if (!ticking) dropRemoved();
  scriptEntries.clear();
}

void Scheduler::unscheduleAll() { unscheduleAllWithMinPriority(PRIORITY_SYSTEM); }

void Scheduler::pauseTarget(Ref* target) {
  if (TimerEntry* entry = findTimers(target)) entry->paused = true;
  if (UpdateEntry* entry = findUpdate(target)) entry->paused = true;
}

void Scheduler::resumeTarget(Ref* target) {
  if (TimerEntry* entry = findTimers(target)) entry->paused = false;
  if (UpdateEntry* entry = findUpdate(target)) entry->paused = false;
}

void Scheduler::dropLater(const Ref* target) {
  toDrop.push_back(target);
  if (!ticking) dropRemoved();
}

void Scheduler::dropRemoved() {
  if (std::exchange(unsorted, false))
    updates.sort([](const UpdateEntry& a, const UpdateEntry& b) { return a.priority < b.priority; });
  while (!toDrop.empty()) {
    const Ref* target = toDrop.back();
    toDrop.pop_back();

    Updates dropped;  // ends after everything else is in order: what a callback holds may unschedule more as it ends
    auto update = updatesByTarget.find(target);
    if (update != updatesByTarget.end() && update->second->removed) {
      dropped.splice(dropped.end(), updates, update->second);
      updatesByTarget.erase(update);
    }
    auto entry = timersByTarget.find(target);
    if (entry == timersByTarget.end()) continue;
    std::erase_if(entry->second->timers, [](auto& timer) { return timer->isCancelled(); });
    if (!entry->second->timers.empty()) continue;
    timers.erase(entry->second);
    timersByTarget.erase(entry);
  }
}

// ---- Scripts ----

unsigned Scheduler::scheduleScriptFunc(int handler, float interval, bool paused) {
  SchedulerScriptHandlerEntry* entry = SchedulerScriptHandlerEntry::create(handler, interval, paused);
  scriptEntries.pushBack(entry);
  return unsigned(entry->getEntryId());
}

void Scheduler::unscheduleScriptEntry(unsigned id) {
  auto idOf = [](SchedulerScriptHandlerEntry* entry) { return unsigned(entry->getEntryId()); };
  auto found = std::ranges::lower_bound(scriptEntries, id, {}, idOf);  // later ones have higher ids
  if (found != scriptEntries.end() && idOf(*found) == id) (*found)->removalPending = true;
}

// ---- Other threads ----

void Scheduler::performFunctionInEngineThread(std::function<void()> function) {
  std::lock_guard guard(postedFunctionsMutex);
  postedFunctions.push_back(std::move(function));
}

void Scheduler::runPostedFunctions() {
  {
    std::lock_guard guard(postedFunctionsMutex);
    runningFunctions.swap(postedFunctions);
  }
  for (auto& function : runningFunctions)
    if (function) function();
  runningFunctions.clear();
}

}  // namespace engine
