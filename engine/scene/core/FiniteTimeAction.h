// An action with an end: the base of ActionInterval and ActionInstant.
#pragma once
#include "engine/scene/core/Action.h"

namespace engine {

class FiniteTimeAction : public Action {
 public:
  FiniteTimeAction* clone() const override { return nullptr; }
  FiniteTimeAction* reverse() const override { return nullptr; }

  float getDuration() const { return duration; }  // seconds
  void setDuration(float seconds) { duration = seconds; }

 protected:
  float duration = 0;
};

}  // namespace engine
