/*
 * Plays animations on tracks and reports what happens to them. advance() moves the clocks and lets
 * queued entries take over; apply() poses the skeleton and finds the events that were passed.
 * Reports gather in `waiting` and go out through tell() once the walk over the tracks is done. An
 * entry's `appliedAt` links the frames: it marks how far its poses and reports have come.
 */
#include "kit/skeleton/AnimationState.h"

#include <climits>

namespace kit::skeleton {

namespace {

struct Progress {
  double passes;  // whole ones
  float time;     // in the animation
};
// Lies before 0, so that the first step also passes an event at time 0.
constexpr Progress beforeStart{0, -1};

Progress progressAt(const TrackEntry& entry, std::optional<double> time) {
  if (!time) return beforeStart;
  const double duration = entry.animation->duration;
  if (!entry.loop || duration == 0) return {*time >= duration ? 1. : 0., float(std::min(*time, duration))};
  const double rest = std::fmod(*time, duration);
  // In a loop of 2 seconds, time 5 leaves a rest of 1 and makes (5 - 1) / 2 = 2 passes. Rounding
  // removes any error of the division.
  return {std::round((*time - rest) / duration), float(rest)};
}

struct Step {  // from an entry's last apply to its present time
  explicit Step(const TrackEntry& entry)
      : from(progressAt(entry, entry.appliedAt)),
        to(progressAt(entry, entry.time)),
        completes(to.passes > from.passes),
        beginsAnew(completes && entry.loop && entry.animation->duration > 0) {}

  // The initialisers run in the order of these fields: `completes` needs both ends, and
  // `beginsAnew` needs `completes`.
  Progress from, to;
  bool completes, beginsAnew;
};

void applyEntry(TrackEntry& entry, Skeleton& skeleton, float weight) {
  const Step step(entry);
  entry.animation->apply(skeleton, step.to.time, weight, step.beginsAnew);
  entry.appliedAt = entry.time;
}

std::shared_ptr<TrackEntry> newEntry(const Animation& animation, bool loop) {
  auto entry = std::make_shared<TrackEntry>();
  entry->animation = &animation;
  entry->loop = loop;
  return entry;
}

}  // namespace

AnimationState::AnimationState(Listener listener) : listener(std::move(listener)) {
  constexpr std::size_t usual = 8;  // so that the first event of a figure allocates nothing
  waiting.reserve(usual);
  beingTold.reserve(usual);
}

void AnimationState::setMix(const Animation& from, const Animation& to, float duration) {
  // 0 means no fade. The pair is ordered, so a mix from A to B says nothing about B to A.
  mixes[{&from, &to}] = std::isfinite(duration) && duration > 0 ? duration : 0;
}

float AnimationState::mixOf(const TrackEntry& from, const TrackEntry& to) const {
  const auto found = mixes.find({from.animation, to.animation});
  return found == mixes.end() ? 0 : found->second;
}

// ---- Tracks ----

TrackEntry* AnimationState::set(int number, const Animation& animation, bool loop) {
  if (number < 0) return nullptr;
  Track& track = tracks[number];
  track.queue.clear();
  makeCurrent(number, track, newEntry(animation, loop));
  return track.current.get();
}

TrackEntry* AnimationState::add(int number, const Animation& animation, bool loop, float delay) {
  const auto found = tracks.find(number);
  if (found == tracks.end()) return set(number, animation, loop);
  Track& track = found->second;
  const TrackEntry& before = track.queue.empty() ? *track.current : *track.queue.back();
  const Entry entry = newEntry(animation, loop);
  if (std::isnan(delay) || delay == -INFINITY) delay = 0;  // the entry's time will count from it
  const double duration = before.animation->duration;
  // After an animation of 2 seconds with a mix of 0.5, a delay of 0 becomes 1.5 and one of -0.25
  // becomes 1.25.
  entry->delay = delay > 0 ? delay : delay + duration - mixOf(before, *entry);
  if (const double late = before.time - entry->delay; late > 0) {
    // It still plays from its beginning, and a loop that it follows ends the running pass first.
    const bool awaitsPass = before.loop && delay <= 0 && duration > 0;
    // With a delay left in the past, the entry would start that far into its animation. For a loop
    // of 2 seconds at time 5 and a delay of 1.5, `late` is 3.5 and its rest 1.5, so the new delay
    // is 5 + 0.5 = 5.5, and a mix of 0.5 is over when the pass ends at 6.
    entry->delay = before.time + (awaitsPass ? duration - std::fmod(late, duration) : 0);
  }
  track.queue.push_back(entry);
  return entry.get();
}

void AnimationState::makeCurrent(int number, Track& track, Entry entry) {
  if (const Entry& replaced = track.current) {
    waiting.push_back({number, ReportType::END, replaced});
    // Judged by the running fade, so before mixDuration changes. When A fades into B over 0.4
    // seconds and C comes after 0.1, B weighs only a quarter, and C fades from A.
    const bool hardlyFadedIn = track.old && replaced->time < track.mixDuration / 2;
    if (!hardlyFadedIn) track.old = replaced;
    track.mixDuration = mixOf(*replaced, *entry);
    // apply() divides by mixDuration whenever there is an old entry, so none may stay with a 0.
    if (track.mixDuration == 0) track.old = nullptr;
  }
  track.current = std::move(entry);
  waiting.push_back({number, ReportType::START, track.current});
}

void AnimationState::clear(int number) {
  const auto found = tracks.find(number);
  if (found == tracks.end()) return;
  // The report shares the entry and keeps it alive once the track is gone.
  waiting.push_back({number, ReportType::END, found->second.current});
  tracks.erase(found);
}

void AnimationState::clearAll() {
  while (!tracks.empty()) clear(tracks.begin()->first);
}

TrackEntry* AnimationState::getCurrent(int number) const {
  if (told && told->track == number) return told->entry.get();
  const auto found = tracks.find(number);
  return found == tracks.end() ? nullptr : found->second.current.get();
}

// ---- A frame ----

void AnimationState::advance(float seconds) {
  if (!std::isfinite(seconds)) seconds = 0;
  for (auto next = tracks.begin(); next != tracks.end();) {
    // Steps on first, because clear() erases this track.
    auto& [number, track] = *next++;
    if (!advanceTrack(number, track, seconds)) clear(number);
  }
  tell();
}

bool AnimationState::advanceTrack(int number, Track& track, float seconds) {
  for (TrackEntry* entry : {track.current.get(), track.old.get()})
    if (entry) entry->time = std::max(entry->time + seconds, 0.);

  // An entry makes way only for what it was applied at, so that its last pose and its reports are not skipped.
  const TrackEntry& current = *track.current;
  if (!current.appliedAt) return true;
  if (track.queue.empty()) return current.loop || *current.appliedAt < current.animation->duration;
  if (const Entry next = track.queue.front(); *current.appliedAt >= next->delay) {
    track.queue.erase(track.queue.begin());
    // Hands on the surplus: a delay of 1.5 passed at 1.6 starts the next entry at 0.1.
    next->time = std::max(current.time - next->delay, 0.);
    makeCurrent(number, track, next);
  }
  return true;
}

void AnimationState::apply(Skeleton& skeleton) {
  // No report overtakes a start that waits for the next advance.
  const bool othersWait = !waiting.empty();
  for (auto& [number, track] : tracks) {
    float weight = 1;
    if (track.old) {
      // The old pose goes on in full, then the new one is blended over it: 0.1 seconds into a mix
      // of 0.4 give a weight of 0.25.
      applyEntry(*track.old, skeleton, 1);
      weight = float(std::min(track.current->time / track.mixDuration, 1.));
      if (weight == 1) track.old = nullptr;
    }
    // Has to come before applyEntry(), which moves `appliedAt`. The old entry reports nothing
    // here, as its END was queued when it was replaced.
    reportProgress(number, track.current);
    applyEntry(*track.current, skeleton, weight);
  }
  if (!othersWait) tell();
}

void AnimationState::reportProgress(int number, const Entry& entry) {
  if (entry->appliedAt && entry->time < *entry->appliedAt) return;
  const Timeline<Event>& events = entry->animation->events;
  // Excludes `after` and includes `until`, so that steps that meet tell an event once.
  const auto reportEvents = [&](float after, float until) {
    for (auto key = events.firstAfter(after); key != events.keys.end() && key->time <= until; ++key)
      waiting.push_back({number, ReportType::EVENT, entry, &key->value});
  };
  const Step step(*entry);
  // From 1.8 to 2.3 in a loop of 2, this reports up to 2, and the next line from before 0 to 0.3.
  // A step over several passes does the same, with one COMPLETE that carries the latest count.
  if (step.beginsAnew) reportEvents(step.from.time, entry->animation->duration);
  reportEvents(step.beginsAnew ? beforeStart.time : step.from.time, step.to.time);
  if (step.completes)
    waiting.push_back({number, ReportType::COMPLETE, entry, nullptr, int(std::min<double>(step.to.passes, INT_MAX))});
}

void AnimationState::tell() {
  if (told) return;  // a listener plays a frame of its own, whose reports have to wait
  // What listeners cause goes into the emptied `waiting`, so the list being walked does not
  // change.
  beingTold.swap(waiting);
  for (const Report& report : beingTold) {
    told = &report;
    if (listener) listener(report.track, report.type, report.event, report.loopCount);
  }
  told = nullptr;
  beingTold.clear();
}

}  // namespace kit::skeleton
