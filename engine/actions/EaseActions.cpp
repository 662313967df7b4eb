#include "engine/actions/EaseActions.h"

#include "engine/scene/core/Node.h"

namespace engine {

void ActionEase::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  inner->startWithTarget(node);
}

void ActionEase::stop() {
  inner->stop();
  ActionInterval::stop();
}

void ActionEase::update(float time) { inner->update(curve(time)); }

EaseBezierAction* EaseBezierAction::create(ActionInterval* action) { return with(action, 0.0f, 0.0f, 0.0f, 0.0f); }

void EaseBezierAction::setBezierParamer(float a, float b, float c, float d) {
  p0 = a;
  p1 = b;
  p2 = c;
  p3 = d;
}

FiniteTimeAction* EaseBezierAction::reverse() const { return with(reversed(inner), p3, p2, p1, p0); }

}  // namespace engine
