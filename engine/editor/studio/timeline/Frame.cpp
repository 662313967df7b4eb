/*
 * Links a key frame to its timeline and passes events up to the action, dropping them when either
 * is gone.
 */
#include "engine/editor/studio/timeline/Frame.h"

#include "engine/editor/studio/timeline/ActionTimeline.h"

namespace studio::timeline {

void Frame::setTimeline(Timeline* value) { timeline = value; }

Timeline* Frame::getTimeline() const { return timeline; }

void Frame::emitEvent() {
  if (ActionTimeline* action = timeline ? timeline->getActionTimeline() : nullptr) action->emitFrameEvent(this);
}

// Leaves out enterWhenPassed, which a clone gets from its constructor.
void Frame::cloneProperty(const Frame* from) {
  frameIndex = from->frameIndex;
  tween = from->tween;
}

}  // namespace studio::timeline
