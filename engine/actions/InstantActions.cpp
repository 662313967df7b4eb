#include "engine/actions/InstantActions.h"

#include "engine/scene/core/Node.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

// ---- Visibility ----

Show* Show::create() { return with(); }
FiniteTimeAction* Show::reverse() const { return Hide::create(); }
void Show::update(float) {
  if (target) target->setVisible(true);
}

Hide* Hide::create() { return with(); }
FiniteTimeAction* Hide::reverse() const { return Show::create(); }
void Hide::update(float) {
  if (target) target->setVisible(false);
}

ToggleVisibility* ToggleVisibility::create() { return with(); }
FiniteTimeAction* ToggleVisibility::reverse() const { return create(); }
void ToggleVisibility::update(float) {
  if (target) target->setVisible(!target->isVisible());
}

// ---- Place in the tree and in the parent ----

RemoveSelf* RemoveSelf::create(bool cleanup) { return with(cleanup); }
FiniteTimeAction* RemoveSelf::reverse() const { return clone(); }
void RemoveSelf::update(float) {
  if (target) target->removeFromParentAndCleanup(cleanup);
}

Place* Place::create(const Vec2& position) { return with(position); }
FiniteTimeAction* Place::reverse() const { return clone(); }
void Place::update(float) {
  if (target) target->setPosition(position);
}

// ---- Flipping ----

FlipX* FlipX::create(bool flipped) { return with(flipped); }
FiniteTimeAction* FlipX::reverse() const { return create(!flipped); }
void FlipX::update(float) {
  if (auto sprite = checked<Sprite>(target.get())) sprite->setFlippedX(flipped);
}

FlipY* FlipY::create(bool flipped) { return with(flipped); }
FiniteTimeAction* FlipY::reverse() const { return create(!flipped); }
void FlipY::update(float) {
  if (auto sprite = checked<Sprite>(target.get())) sprite->setFlippedY(flipped);
}

// ---- Calls ----

CallFunc* CallFunc::create(const std::function<void()>& function) { return with(function, nullptr); }
void CallFunc::update(float) {
  RefPtr<CallFunc> self(this);  // the function may drop whatever held this action
  execute();
}
void CallFunc::execute() {
  if (function) function();
}

CallFuncN* CallFuncN::create(const std::function<void(Node*)>& function) { return with(function, nullptr); }
void CallFuncN::execute() {
  if (function) function(target);
}

}  // namespace engine
