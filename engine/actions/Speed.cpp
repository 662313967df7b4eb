#include "engine/actions/Speed.h"

#include "engine/scene/core/Node.h"

namespace engine {

Speed* Speed::create(ActionInterval* action, float speed) { return with(action, speed); }
Action* Speed::reverse() const { return with(reversed(inner), speed); }

void Speed::startWithTarget(Node* node) {
  Action::startWithTarget(node);
  if (inner) inner->startWithTarget(node);
}

void Speed::stop() {
  if (inner) inner->stop();
  Action::stop();
}

void Speed::step(float seconds) {
  RefPtr<ActionInterval> running = inner;  // it may call a script that replaces it
  if (running) running->step(seconds * speed);
}

}  // namespace engine
