#include "engine/physics/space/StoredImpulses.h"

#include <algorithm>

#include "engine/physics/space/SpaceJoint.h"

namespace engine {

void StoredImpulses::beginStep(double seconds) {
  longestStep = std::max(0.98 * longestStep, seconds);
  share = seconds < longestStep ? seconds / longestStep : 1;
  space->curr_dt = seconds;  // the library takes it for the length of the step before, and scales nothing
}

void StoredImpulses::beginSolving() {
  if (share == 1) return;  // nearly always
  for (int i = 0; i < space->arbiters->num; ++i) {
    const auto* pair = static_cast<cpArbiter*>(space->arbiters->arr[i]);
    for (cpContact& touch : std::span(pair->contacts, std::size_t(pair->count))) {
      take(touch.jnAcc);
      take(touch.jtAcc);
    }
  }
  for (int i = 0; i < space->constraints->num; ++i)
    for (double& stored : SpaceJoint::impulseOf(static_cast<cpConstraint*>(space->constraints->arr[i]))) take(stored);
}

void StoredImpulses::take(double& stored) {
  remainders.emplace_back(&stored, stored * (1 - share));
  stored *= share;
}

void StoredImpulses::endStep() {
  for (const auto& [stored, remainder] : remainders) *stored += remainder;
  remainders.clear();
}

}  // namespace engine
