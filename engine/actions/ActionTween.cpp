#include "engine/actions/ActionTween.h"

#include "engine/scene/core/Node.h"

namespace engine {

ActionTween* ActionTween::create(float duration, const std::string& key, float from, float to) {
  return with(duration, key, from, to);
}

FiniteTimeAction* ActionTween::reverse() const { return with(duration, key, to, from); }

void ActionTween::update(float time) {
  auto delegate = checked<ActionTweenDelegate>(target.get());
  // Counted back from the end, so that the last value is exactly `to`.
  if (delegate) delegate->updateTweenAction(to - (to - from) * (1 - time), std::string(key));
}

}  // namespace engine
