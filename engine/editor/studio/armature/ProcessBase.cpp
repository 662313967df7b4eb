#include "engine/editor/studio/armature/ProcessBase.h"

#include <cmath>

#include "engine/foundation/base/numbers.h"

using namespace engine;

namespace studio {

namespace {

constexpr float animationInterval = 1 / 60.0f;

}  // namespace

void ProcessBase::pause() {
  paused = true;
  playing = false;
}

void ProcessBase::resume() {
  paused = false;
  playing = true;
}

void ProcessBase::stop() {
  complete = true;
  playing = false;
}

void ProcessBase::update(float delta) {
  if (complete || paused || rawDuration < 1 || delta > 1) return;
  if (nextFrameIndex <= 0) {
    currentPercent = 1;
    currentFrame = 0;
  } else {
    const auto length = float(nextFrameIndex);
    currentFrame += processScale * (delta / animationInterval);
    currentPercent = currentFrame / length;
    if (std::abs(currentFrame) >= length) currentFrame = std::fmod(currentFrame, length);
  }
  updateHandler();
}

int ProcessBase::getCurrentFrameIndex() const { return toInt(frameAt(currentPercent)); }

void ProcessBase::play(int durationTo, int passLength, bool loop, int easing) {
  complete = paused = false;
  playing = true;
  loopType = rawDuration == 0 ? SINGLE_FRAME : loop ? ANIMATION_TO_LOOP_FRONT : ANIMATION_NO_LOOP;
  currentFrame = 0;
  nextFrameIndex = durationTo;
  durationTween = passLength;
  tweenEasing = easing;
}

void ProcessBase::gotoFrame(int frameIndex) {
  complete = paused = false;
  playing = true;
  if (loopType == ANIMATION_NO_LOOP) loopType = ANIMATION_MAX;
  if (loopType == ANIMATION_TO_LOOP_FRONT) loopType = ANIMATION_LOOP_FRONT;
  nextFrameIndex = durationTween;
  currentPercent = rawDuration > 1 ? float(frameIndex) / float(rawDuration - 1) : 0;
  currentFrame = float(nextFrameIndex) * currentPercent;
}

void ProcessBase::finish() {
  currentPercent = 1;
  ProcessBase::stop();
}

float ProcessBase::frameAt(float percent) const {
  // A frame that has been a fraction on its way here must not come out a hair before itself, and before its key.
  const float frame = (float(rawDuration) - 1) * percent;
  const auto nearest = float(toInt(frame + 0.5f));
  return std::abs(frame - nearest) <= nearest * 1e-6f ? nearest : frame;
}

}  // namespace studio
