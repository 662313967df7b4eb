// An action that spreads its work over its duration: update() gets the part of it that has passed, from 0 to 1. The
// first step after a start applies time 0, whatever the frame took.
#pragma once
#include "engine/scene/core/FiniteTimeAction.h"

namespace engine {

class ActionInterval : public FiniteTimeAction {
 public:
  bool initWithDuration(float seconds);  // 0 becomes the smallest step that can be divided by
  ActionInterval* clone() const override { return nullptr; }

  bool isDone() const override { return elapsed >= duration; }
  void startWithTarget(Node* node) override;
  void step(float delta) override;
  float getElapsed() const { return elapsed; }  // seconds since the first step

  // For the grid effects, which have an amplitude and their own accessors.
  void setAmplitudeRate(float) {}
  float getAmplitudeRate() const { return 0; }

 protected:
  float elapsed = 0;
  bool firstTick = true;
};

}  // namespace engine
