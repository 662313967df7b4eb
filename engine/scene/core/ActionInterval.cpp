/*
 * Adds up frame times and gives update() the passed part of the duration.
 */
#include "engine/scene/core/ActionInterval.h"

#include <algorithm>
#include <limits>

namespace engine {

constexpr float shortest = std::numeric_limits<float>::epsilon();

bool ActionInterval::initWithDuration(float seconds) {
  duration = seconds == 0 ? shortest : seconds;
  elapsed = 0;
  firstTick = true;
  return true;
}

void ActionInterval::startWithTarget(Node* node) {
  FiniteTimeAction::startWithTarget(node);
  elapsed = 0;
  firstTick = true;
}

void ActionInterval::step(float delta) {
  // The first delta is left out: with a duration of 2, steps of 0.5 give 0, 0.25, 0.5.
  elapsed = firstTick ? 0 : elapsed + delta;
  firstTick = false;
  // A negative duration is divided by as the smallest one, so time never runs backwards.
  float time = elapsed / std::max(duration, shortest);
  update(time >= 1 ? 1 : time > 0 ? time : 0);  // 0 also when it is not a number
}

}  // namespace engine
