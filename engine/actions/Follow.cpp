#include "engine/actions/Follow.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/scene/core/Node.h"

namespace engine {

namespace {

// The positions, along one axis, at which the screen shows nothing outside of the world; the middle of a smaller world.
void limit(float start, float length, float screen, float* lowest, float* highest) {
  *lowest = -(start + length - screen);
  *highest = -start;
  if (*highest < *lowest) *lowest = *highest = (*lowest + *highest) / 2;
}

}  // namespace

Follow* Follow::create(Node* followed, const Rect& world) { return with(followed, world); }

bool Follow::ready() {
  if (!followed) return false;
  const Size& screen = Director::getInstance()->getWinSize();
  middle = {screen.width / 2, screen.height / 2};
  boundarySet = !world.equals(Rect());
  if (!boundarySet) return true;
  limit(world.origin.x, world.size.width, screen.width, &lowest.x, &highest.x);
  limit(world.origin.y, world.size.height, screen.height, &lowest.y, &highest.y);
  return true;
}

bool Follow::isDone() const { return !followed->isRunning(); }

void Follow::step(float) {
  if (!target) return;
  Vec2 position = middle - followed->getPosition();
  if (boundarySet) {
    if (lowest == highest) return;  // all of the world is on the screen
    position = {std::clamp(position.x, lowest.x, highest.x), std::clamp(position.y, lowest.y, highest.y)};
  }
  target->setPosition(position);
}

}  // namespace engine
