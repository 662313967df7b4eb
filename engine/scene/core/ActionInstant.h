// An action that does its work in one step, at the first frame after it was run.
#pragma once
#include "engine/scene/core/FiniteTimeAction.h"

namespace engine {

class ActionInstant : public FiniteTimeAction {
 public:
  void step(float) override { update(1); }
};

}  // namespace engine
