#include "engine/actions/TransformActions.h"

#include <cmath>

#include "engine/scene/core/Node.h"

namespace engine {

namespace {

// The way from one angle to another, corrected by one full turn when that is shorter.
float shorterWay(float from, float to) {
  float way = to - from;
  if (way > 180) way -= 360;
  if (way < -180) way += 360;
  return way;
}

float inverse(float factor) { return factor != 0 ? 1 / factor : 0; }

}  // namespace

// ---- Position ----

void PathAction::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (node) start = previous = node->getPosition();
}

void PathAction::update(float time) {
  Node* node = target;
  if (!node) return;
  start += node->getPosition() - previous;
  previous = start + offset(time);
  node->setPosition(previous);
}

MoveBy* MoveBy::create(float duration, const Vec2& delta) { return with(duration, delta); }
FiniteTimeAction* MoveBy::reverse() const { return with(duration, -delta); }

MoveTo* MoveTo::create(float duration, const Vec2& position) { return with(duration, position); }
void MoveTo::startWithTarget(Node* node) {
  MoveBy::startWithTarget(node);
  if (node) delta = end - node->getPosition();
}

JumpBy* JumpBy::create(float duration, const Vec2& delta, float height, int jumps) {
  return jumps < 0 ? with(duration, Vec2(), 0, 0) : with(duration, delta, height, jumps);
}
FiniteTimeAction* JumpBy::reverse() const { return with(duration, -delta, height, jumps); }
Vec2 JumpBy::offset(float time) const {
  float part = std::fmod(time * float(jumps), 1.0f);  // of one jump, which is a parabola
  return {delta.x * time, height * 4 * part * (1 - part) + delta.y * time};
}

JumpTo* JumpTo::create(float duration, const Vec2& position, float height, int jumps) {
  return jumps < 0 ? with(duration, Vec2(), 0, 0) : with(duration, position, height, jumps);
}
void JumpTo::startWithTarget(Node* node) {
  JumpBy::startWithTarget(node);
  if (node) delta = end - node->getPosition();
}

BezierBy* BezierBy::create(float duration, const BezierConfig& curve) { return with(duration, curve); }
FiniteTimeAction* BezierBy::reverse() const {
  auto& [end, control1, control2] = curve;
  return with(duration, BezierConfig{-end, control2 - end, control1 - end});
}
Vec2 BezierBy::offset(float t) const {
  float left = 1 - t;
  return curve.controlPoint1 * (3 * t * left * left) + curve.controlPoint2 * (3 * t * t * left) +
         curve.endPosition * (t * t * t);
}

BezierTo* BezierTo::create(float duration, const BezierConfig& destination) { return with(duration, destination); }
void BezierTo::startWithTarget(Node* node) {
  BezierBy::startWithTarget(node);
  if (!node) return;
  Vec2 start = node->getPosition();
  curve = {destination.endPosition - start, destination.controlPoint1 - start, destination.controlPoint2 - start};
}

// ---- Rotation ----

void RotateAction::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (node) start = is3D ? node->getRotation3D() : Vec3(node->getRotationSkewX(), node->getRotationSkewY(), 0);
}

void RotateAction::update(float time) {
  Node* node = target;
  if (!node) return;
  Vec3 angle = start + amount * time;
  if (is3D) {
    node->setRotation3D(angle);
  } else if (start.x == start.y && amount.x == amount.y) {
    node->setRotation(angle.x);
  } else {
    node->setRotationSkewX(angle.x);
    node->setRotationSkewY(angle.y);
  }
}

RotateTo* RotateTo::create(float duration, float angle) { return create(duration, angle, angle); }
RotateTo* RotateTo::create(float duration, float x, float y) { return with(duration, Vec3(x, y, 0), false); }
RotateTo* RotateTo::create(float duration, const Vec3& angles) { return with(duration, angles, true); }
void RotateTo::startWithTarget(Node* node) {
  RotateAction::startWithTarget(node);
  start = {std::fmod(start.x, 360.0f), std::fmod(start.y, 360.0f), std::fmod(start.z, 360.0f)};
  amount = {shorterWay(start.x, end.x), shorterWay(start.y, end.y), shorterWay(start.z, end.z)};
}

RotateBy* RotateBy::create(float duration, float angle) { return create(duration, angle, angle); }
RotateBy* RotateBy::create(float duration, float x, float y) { return with(duration, Vec3(x, y, 0), false); }
RotateBy* RotateBy::create(float duration, const Vec3& angles) { return with(duration, angles, true); }
FiniteTimeAction* RotateBy::reverse() const { return with(duration, -amount, is3D); }

// ---- Skew ----

SkewTo* SkewTo::create(float duration, float skewX, float skewY) { return with(duration, Vec2(skewX, skewY)); }
void SkewTo::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (!node) return;
  start = {std::fmod(node->getSkewX(), 180.0f), std::fmod(node->getSkewY(), 360.0f)};
  delta = {shorterWay(start.x, end.x), shorterWay(start.y, end.y)};
}
void SkewTo::update(float time) {
  Node* node = target;
  if (!node) return;
  node->setSkewX(start.x + delta.x * time);
  node->setSkewY(start.y + delta.y * time);
}

SkewBy* SkewBy::create(float duration, float deltaX, float deltaY) { return with(duration, Vec2(deltaX, deltaY)); }
FiniteTimeAction* SkewBy::reverse() const { return with(duration, -amount); }
void SkewBy::startWithTarget(Node* node) {
  SkewTo::startWithTarget(node);
  delta = amount;
}

// ---- Scale ----

ScaleTo* ScaleTo::create(float duration, float scale) { return create(duration, scale, scale, scale); }
ScaleTo* ScaleTo::create(float duration, float x, float y) { return create(duration, x, y, 1); }
ScaleTo* ScaleTo::create(float duration, float x, float y, float z) { return with(duration, Vec3(x, y, z)); }
void ScaleTo::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (!node) return;
  start = {node->getScaleX(), node->getScaleY(), node->getScaleZ()};
  delta = end - start;
}
void ScaleTo::update(float time) {
  Node* node = target;
  if (!node) return;
  node->setScaleX(start.x + delta.x * time);
  node->setScaleY(start.y + delta.y * time);
  node->setScaleZ(start.z + delta.z * time);
}

ScaleBy* ScaleBy::create(float duration, float factor) { return create(duration, factor, factor, factor); }
ScaleBy* ScaleBy::create(float duration, float x, float y) { return create(duration, x, y, 1); }
ScaleBy* ScaleBy::create(float duration, float x, float y, float z) { return with(duration, Vec3(x, y, z)); }
FiniteTimeAction* ScaleBy::reverse() const {
  return with(duration, Vec3(inverse(factor.x), inverse(factor.y), inverse(factor.z)));
}
void ScaleBy::startWithTarget(Node* node) {
  ScaleTo::startWithTarget(node);
  delta = Vec3(start.x * factor.x, start.y * factor.y, start.z * factor.z) - start;
}

}  // namespace engine
