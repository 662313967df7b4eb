#include "engine/actions/SplineActions.h"

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/numbers.h"
#include "engine/scene/core/Node.h"

namespace engine {

// ---- To ----

CardinalSplineTo* CardinalSplineTo::create(float duration, PointArray* points, float tension) {
  return with(duration, points, tension);
}

bool CardinalSplineTo::initWithDuration(float seconds, PointArray* path, float pull) {
  if (!path || path->count() < 2) {
    log("Spline action: expected two points or more, got %td", path ? path->count() : 0);
    return false;
  }
  points = path;
  tension = pull;
  return ActionInterval::initWithDuration(seconds);
}

FiniteTimeAction* CardinalSplineTo::reverse() const {
  return points ? with(duration, points->reverse(), tension) : nullptr;
}

void CardinalSplineTo::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (node) previous = node->getPosition();
  pushed = {};
}

void CardinalSplineTo::update(float time) {
  if (!target || !points) return;
  std::ptrdiff_t segments = points->count() - 1, segment = segments;
  float part = 1;
  if (segments < 1) return;
  if (time != 1) {  // an ease may leave the range: the end segments then go on
    float length = 1 / float(segments);
    segment = toInt(time / length);
    part = (time - length * float(segment)) / length;
  }
  auto point = [&](std::ptrdiff_t index) { return points->getControlPointAtIndex(index); };
  Vec2 position =
      cardinalSplineAt(point(segment - 1), point(segment), point(segment + 1), point(segment + 2), tension, part);
  pushed += target->getPosition() - previous;
  updatePosition(position + pushed);
}

void CardinalSplineTo::updatePosition(const Vec2& position) {
  if (!target) return;
  target->setPosition(position);
  previous = position;
}

CatmullRomTo* CatmullRomTo::create(float duration, PointArray* points) { return with(duration, points); }
bool CatmullRomTo::initWithDuration(float duration, PointArray* points) {
  return CardinalSplineTo::initWithDuration(duration, points, 0.5f);
}
FiniteTimeAction* CatmullRomTo::reverse() const { return points ? with(duration, points->reverse()) : nullptr; }

// ---- By ----

CardinalSplineBy* CardinalSplineBy::create(float duration, PointArray* points, float tension) {
  return with(duration, points, tension);
}

FiniteTimeAction* CardinalSplineBy::reverse() const {
  return points ? with(duration, reversedPath(), tension) : nullptr;
}

// The same way back, seen from its end: with a first point at (0, 0) the node returns to where it started.
PointArray* CardinalSplineBy::reversedPath() const {
  Vec2 first = points->getControlPointAtIndex(0), last = points->getControlPointAtIndex(points->count() - 1);
  PointArray* path = points->reverse();
  path->replaceControlPoint(-first, 0);
  for (std::ptrdiff_t i = 1; i < path->count(); ++i)
    path->replaceControlPoint(path->getControlPointAtIndex(i) - last - first, i);
  return path;
}

void CardinalSplineBy::startWithTarget(Node* node) {
  CardinalSplineTo::startWithTarget(node);
  if (node) start = node->getPosition();
}

void CardinalSplineBy::updatePosition(const Vec2& position) { CardinalSplineTo::updatePosition(position + start); }

CatmullRomBy* CatmullRomBy::create(float duration, PointArray* points) { return with(duration, points); }
bool CatmullRomBy::initWithDuration(float duration, PointArray* points) {
  return CardinalSplineTo::initWithDuration(duration, points, 0.5f);
}
FiniteTimeAction* CatmullRomBy::reverse() const { return points ? with(duration, reversedPath()) : nullptr; }

}  // namespace engine
