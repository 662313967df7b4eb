// Actions that change the percentage of a ProgressTimer.
#pragma once
#include "engine/actions/Created.h"

namespace engine {

class Node;

class ProgressFromTo : public Created<ProgressFromTo, ActionInterval> {
 public:
  static ProgressFromTo* create(float duration, float from, float to);
  FiniteTimeAction* reverse() const override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, from, to); }

 private:
  float from = 0, to = 0;
};

// Begins with what the timer shows.
class ProgressTo : public Created<ProgressTo, ActionInterval> {
 public:
  static ProgressTo* create(float duration, float percent);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, to); }

 private:
  float from = 0, to = 0;
};

}  // namespace engine
