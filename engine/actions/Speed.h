// Runs an interval action with its clock scaled by a factor, which may change meanwhile. It has no duration of its own,
// so it cannot stand in a Sequence or Spawn.
#pragma once
#include "engine/actions/Created.h"

namespace engine {

class Speed : public Created<Speed, Action> {
 public:
  static Speed* create(ActionInterval* action, float speed);
  float getSpeed() const { return speed; }
  void setSpeed(float factor) { speed = factor; }
  ActionInterval* getInnerAction() const { return inner; }
  void setInnerAction(ActionInterval* action) { inner = action; }

  Action* reverse() const override;
  bool isDone() const override { return !inner || inner->isDone(); }
  void startWithTarget(Node* node) override;
  void stop() override;
  void step(float seconds) override;

 protected:
  auto fields() { return std::tie(inner, speed); }

 private:
  Inner<ActionInterval> inner;
  float speed = 0;
};

}  // namespace engine
