#include "engine/actions/ProgressActions.h"

#include "engine/scene/layer/ProgressTimer.h"

namespace engine {

ProgressFromTo* ProgressFromTo::create(float duration, float from, float to) { return with(duration, from, to); }
FiniteTimeAction* ProgressFromTo::reverse() const { return with(duration, to, from); }
void ProgressFromTo::update(float time) {
  if (auto timer = checked<ProgressTimer>(target.get())) timer->setPercentage(from + (to - from) * time);
}

ProgressTo* ProgressTo::create(float duration, float percent) { return with(duration, percent); }
void ProgressTo::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (auto timer = checked<ProgressTimer>(node)) from = timer->getPercentage();
}
void ProgressTo::update(float time) {
  if (auto timer = checked<ProgressTimer>(target.get())) timer->setPercentage(from + (to - from) * time);
}

}  // namespace engine
