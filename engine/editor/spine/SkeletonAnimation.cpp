/*
 * Drives the pose of a skeleton from an animation state and passes on what that state reports.
 * Each update advances the state, applies it to the skeleton and then poses the bones. Reports
 * arrive through the callback given to the state in the constructor: they go first to the
 * listeners attached to the current track entry, if there are any, and then to those of the node.
 * Animations are looked up by name in the skeleton's data before they reach a track.
 */
#include "engine/editor/spine/SkeletonAnimation.h"

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/tellMistake.h"

namespace spine {

using namespace engine;

namespace {

// The listener is taken by value, so the function that runs is a copy: assigning a new listener to
// the member during the call does not destroy the one being executed. An empty function is
// skipped.
void callCopy(auto listener, auto... arguments) {  // it may replace itself
  if (listener) listener(arguments...);
}

}  // namespace

void Listeners::tell(int track, ReportType type, spEvent* event, int loopCount) const {
  switch (type) {
    case ReportType::START:
      return callCopy(startListener, track);
    case ReportType::END:
      return callCopy(endListener, track);
    case ReportType::COMPLETE:
      return callCopy(completeListener, track, loopCount);
    case ReportType::EVENT:
      return callCopy(eventListener, track, event);
  }
}

SkeletonAnimation* SkeletonAnimation::createWithFile(const std::string& skeletonFile, const std::string& atlasFile,
                                                     float scale) {
  return make<SkeletonAnimation, &SkeletonAnimation::initWithFile>(skeletonFile, atlasFile, scale);
}

SkeletonAnimation::SkeletonAnimation()
    : state([this](int track, ReportType type, spEvent* event, int loopCount) {
        // Only an entry that carries something in `attached` gets its own call, and it comes
        // before the node's, so a listener of the entry hears of the event first.
        if (state.getCurrent(track)->attached.has_value()) onTrackEntryEvent(track, type, event, loopCount);
        onAnimationStateEvent(track, type, event, loopCount);
      }) {}

void SkeletonAnimation::update(float delta) {
  // A listener may remove the node from its parent and so drop the last reference to it. This one
  // keeps the object alive until the steps below are done.
  RefPtr<Node> self(this);
  SkeletonRenderer::update(delta);
  // The base class scales only the skeleton's own clock, so the same factor is applied here again:
  // with a time scale of 2, a delta of 0.1 moves both by 0.2 seconds. `pose` comes last because it
  // works from the values that `apply` has set.
  state.advance(delta * getTimeScale());
  state.apply(*getSkeleton());
  getSkeleton()->pose();
}

// ---- Tracks ----

void SkeletonAnimation::setMix(const std::string& from, const std::string& to, float duration) {
  // Asks the data directly and not through findAnimation, so an unknown name is passed over
  // without a log line.
  const auto* first = getSkeleton()->data.findAnimation(from);
  const auto* second = getSkeleton()->data.findAnimation(to);
  if (first && second) state.setMix(*first, *second, duration);
}

TrackEntry* SkeletonAnimation::setAnimation(int track, const std::string& name, bool loop) {
  const auto* animation = findAnimation(name);
  return animation ? state.set(track, *animation, loop) : nullptr;
}

TrackEntry* SkeletonAnimation::addAnimation(int track, const std::string& name, bool loop, float delay) {
  const auto* animation = findAnimation(name);
  return animation ? state.add(track, *animation, loop, delay) : nullptr;
}

// Null for an unknown name, after logging it; setAnimation and addAnimation turn that into a null
// entry and leave the track alone.
const kit::skeleton::Animation* SkeletonAnimation::findAnimation(const std::string& name) {
  const auto* animation = getSkeleton()->data.findAnimation(name);
  if (!animation) tellMistake("Spine: Animation not found: " + name);
  return animation;
}

// ---- Listeners ----

void SkeletonAnimation::setStartListener(std::function<void(int)> listener) {
  listeners.startListener = std::move(listener);
}

void SkeletonAnimation::setEndListener(std::function<void(int)> listener) {
  listeners.endListener = std::move(listener);
}

void SkeletonAnimation::setCompleteListener(std::function<void(int, int)> listener) {
  listeners.completeListener = std::move(listener);
}

void SkeletonAnimation::setEventListener(std::function<void(int, spEvent*)> listener) {
  listeners.eventListener = std::move(listener);
}

void SkeletonAnimation::onAnimationStateEvent(int track, ReportType type, spEvent* event, int loopCount) {
  listeners.tell(track, type, event, loopCount);
}

void SkeletonAnimation::onTrackEntryEvent(int track, ReportType type, spEvent* event, int loopCount) {
  const TrackEntry* entry = state.getCurrent(track);
  // The pointer form of any_cast gives null, and does not throw, when `attached` is empty or holds
  // something other than Listeners. Such an entry is passed over.
  if (const auto* own = entry ? std::any_cast<Listeners>(&entry->attached) : nullptr)
    own->tell(track, type, event, loopCount);
}

}  // namespace spine
