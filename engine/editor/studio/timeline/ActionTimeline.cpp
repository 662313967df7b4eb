/*
 * Moves a playhead over frames and tells the timelines where it stands. Each step adds the passed
 * time, turns it into a frame, has the timelines step to it and then handles the end of the clip:
 * a callback, then a return to the start or a halt. Timelines are kept twice, by action tag to
 * find their nodes and in a flat list to be moved, and both must change together. Callbacks may
 * interfere at any of these points, so counters tell the running code what they did.
 */
#include "engine/editor/studio/timeline/ActionTimeline.h"

#include <tuple>

#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/foundation/base/numbers.h"
#include "engine/scene/core/ActionManager.h"

namespace studio::timeline {

using namespace engine;

namespace {

constexpr float frameInterval = 1.0f / 60;

// Products are rounded to single precision and sums are not: that decides in which step a frame is reached.
double timeOf(int frame) { return float(frame) * frameInterval; }

}  // namespace

ActionTimeline* ActionTimeline::create() { return make<ActionTimeline>(); }

ActionTimeline* ActionTimeline::clone() const {
  ActionTimeline* copy = create();
  copy->setDuration(duration);
  copy->setTimeSpeed(timeSpeed);
  for (const auto& [tag, timelines] : timelineMap)
    for (const Timeline* timeline : timelines) copy->addTimeline(timeline->clone());
  return copy;
}

// ---- Playing ----

void ActionTimeline::gotoFrameAndPlay(int start, int end, int current, bool loops) {
  startFrame = start;
  endFrame = end;
  loop = loops;
  setPlayhead(current);
  // Resumed before the timelines move: a frame event raised there may pause or jump, and that must
  // not be undone here.
  resume();
  gotoFrame(current);
}

void ActionTimeline::gotoFrameAndPause(int start) {
  startFrame = start;
  setPlayhead(start);
  pause();
  gotoFrame(start);
}

void ActionTimeline::setCurrentFrame(int frame) {
  if (frame >= startFrame && frame <= endFrame) setPlayhead(frame);
}

// Counts as a jump even if the frame stays the same. That ends a moveTimelines under way and keeps
// a running step from judging the new position as the end.
void ActionTimeline::setPlayhead(int frame) {
  ++jumps;
  endIsReported = false;
  currentFrame = frame;
  time = timeOf(frame);
}

void ActionTimeline::gotoFrame(int frame) {
  if (getTarget()) moveTimelines(&Timeline::gotoFrame, frame);
}

void ActionTimeline::stepToFrame(int frame) { moveTimelines(&Timeline::stepToFrame, frame); }

void ActionTimeline::moveTimelines(void (Timeline::*move)(int), int frame) {
  const RefPtr<ActionTimeline> self(this);
  const unsigned jumpsBefore = jumps;
  for (std::ptrdiff_t next = 0; next < timelineList.size() && jumps == jumpsBefore;) {
    const unsigned removalsBefore = removals;
    (timelineList[next]->*move)(frame);
    // A removal has shifted the list. Those that are at the frame already lose nothing by being told again.
    next = removals == removalsBefore ? next + 1 : 0;
  }
}

// ---- Timelines ----

void ActionTimeline::addTimeline(Timeline* timeline) {
  Vector<Timeline*>& ofTag = timelineMap[timeline->getActionTag()];
  if (ofTag.contains(timeline)) return;
  timelineList.pushBack(timeline);
  ofTag.pushBack(timeline);
  timeline->setActionTimeline(this);
}

void ActionTimeline::removeTimeline(Timeline* timeline) {
  const auto ofTag = timelineMap.find(timeline->getActionTag());
  if (ofTag == timelineMap.end() || !ofTag->second.eraseObject(timeline)) return;
  ++removals;
  // The flat list still holds the timeline here, though the map has let it go, so it is alive
  // while its link is cleared.
  timeline->setActionTimeline(nullptr);
  timelineList.eraseObject(timeline);
}

// ---- Callbacks ----

void ActionTimeline::emitFrameEvent(Frame* frame) {
  const RefPtr<ActionTimeline> self(this);
  // Calls a copy, since the callback may replace or clear itself while it runs.
  if (const auto callback = frameEventCallback) callback(frame);
}

// False when the callback has jumped, paused or stopped, and so has decided how it goes on.
bool ActionTimeline::reportEnd() {
  if (!lastFrameCallback || endIsReported) return true;
  const auto state = [this] { return std::tuple(jumps, playing, getTarget(), isBeingRun()); };
  const auto before = state();
  const auto callback = lastFrameCallback;
  // Stays set if the callback pauses: once play resumes, the next step past the end gets true at
  // once and loops or halts without a second call.
  endIsReported = true;
  callback();
  return state() == before;
}

bool ActionTimeline::isBeingRun() const { return getTarget() && getTarget()->getActionManager()->holds(this); }

// ---- As an action ----

void ActionTimeline::startWithTarget(Node* node) {
  Action::startWithTarget(node);
  if (!node) return;
  setTag(node->getTag());
  foreachNodeDescendant(node, [this](Node* each) {
    const auto* data = dynamic_cast<ActionTimelineData*>(each->getUserObject());
    const auto ofTag = data ? timelineMap.find(data->getActionTag()) : timelineMap.end();
    if (ofTag == timelineMap.end()) return;
    for (Timeline* timeline : ofTag->second) timeline->setNode(each);
  });
}

void ActionTimeline::step(float seconds) {
  if (!playing || timelineMap.empty() || duration == 0) return;
  const RefPtr<ActionTimeline> self(this);
  const unsigned jumpsBefore = jumps;
  if (const float passed = timeSpeed * seconds; passed != 0) {  // else rounding would step back behind a jump
    time += passed;
    currentFrame = toInt(time / frameInterval);
  }
  stepToFrame(currentFrame);
  // The end must be passed and not just reached: with 30 as end frame, a time of exactly
  // timeOf(30) plays on, so that frame is shown before the clip ends.
  const bool isPastTheEnd = jumps == jumpsBefore && time > timeOf(endFrame);
  if (!isPastTheEnd || !reportEnd()) return;

  endIsReported = false;
  if (loop) {
    // The time beyond the end is dropped, so each further round begins exactly at the start frame,
    // however far the step overshot.
    setPlayhead(startFrame);
    gotoFrame(startFrame);
  } else {
    playing = false;
    time = timeOf(endFrame);
  }
}

void ActionTimeline::foreachNodeDescendant(Node* node, const std::function<void(Node*)>& function) {
  function(node);
  // Walks a copy, since the function may add or remove children.
  const Vector<Node*> children = node->getChildren();
  for (Node* child : children) foreachNodeDescendant(child, function);
}

}  // namespace studio::timeline
