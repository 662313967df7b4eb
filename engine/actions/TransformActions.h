// Actions that move, turn, skew and scale their node. The "By" classes change it by an amount, the "To" classes work
// out that amount when they start.
#pragma once
#include "engine/actions/Created.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/foundation/math/Vec3.h"

namespace engine {

class Node;

// ---- Position ----

// Moves along a path that is relative to where the node stood. What others move the node meanwhile is kept, so several
// of these add up on one node.
class PathAction : public ActionInterval {
 public:
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  virtual Vec2 offset(float time) const = 0;

 private:
  Vec2 start, previous;
};

class MoveBy : public Created<MoveBy, PathAction> {
 public:
  static MoveBy* create(float duration, const Vec2& delta);
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(duration, delta); }
  Vec2 offset(float time) const override { return delta * time; }
  Vec2 delta;
};

class MoveTo : public Created<MoveTo, MoveBy> {
 public:
  static MoveTo* create(float duration, const Vec2& position);
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(duration, end); }

 private:
  Vec2 end;
};

class JumpBy : public Created<JumpBy, PathAction> {
 public:
  static JumpBy* create(float duration, const Vec2& delta, float height, int jumps);
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(duration, delta, height, jumps); }
  Vec2 offset(float time) const override;
  Vec2 delta;
  float height = 0;
  int jumps = 0;
};

class JumpTo : public Created<JumpTo, JumpBy> {
 public:
  static JumpTo* create(float duration, const Vec2& position, float height, int jumps);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(duration, end, height, jumps); }

 private:
  Vec2 end;
};

struct BezierConfig {
  Vec2 endPosition, controlPoint1, controlPoint2;
};

class BezierBy : public Created<BezierBy, PathAction> {
 public:
  static BezierBy* create(float duration, const BezierConfig& curve);  // points relative to the start
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(duration, curve); }
  Vec2 offset(float time) const override;
  BezierConfig curve;
};

class BezierTo : public Created<BezierTo, BezierBy> {
 public:
  static BezierTo* create(float duration, const BezierConfig& destination);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(duration, destination); }

 private:
  BezierConfig destination;
};

// ---- Rotation, in degrees ----

class RotateAction : public ActionInterval {
 public:
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  bool is3D = false;  // else x and y are the node's two rotation skews
  Vec3 start, amount;
};

// Takes the shorter way, with one correction by a full turn: from 0 to 720 it turns by 360.
class RotateTo : public Created<RotateTo, RotateAction> {
 public:
  static RotateTo* create(float duration, float angle);
  static RotateTo* create(float duration, float angleX, float angleY);
  static RotateTo* create(float duration, const Vec3& angles);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(duration, end, is3D); }

 private:
  Vec3 end;
};

class RotateBy : public Created<RotateBy, RotateAction> {
 public:
  static RotateBy* create(float duration, float angle);
  static RotateBy* create(float duration, float angleX, float angleY);
  static RotateBy* create(float duration, const Vec3& angles);
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(duration, amount, is3D); }
};

// ---- Skew, in degrees ----

class SkewTo : public Created<SkewTo, ActionInterval> {
 public:
  static SkewTo* create(float duration, float skewX, float skewY);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, end); }
  Vec2 start, delta;

 private:
  Vec2 end;
};

class SkewBy : public Created<SkewBy, SkewTo> {
 public:
  static SkewBy* create(float duration, float deltaX, float deltaY);
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(duration, amount); }

 private:
  Vec2 amount;
};

// ---- Scale ----

class ScaleTo : public Created<ScaleTo, ActionInterval> {
 public:
  static ScaleTo* create(float duration, float scale);
  static ScaleTo* create(float duration, float scaleX, float scaleY);  // z goes to 1
  static ScaleTo* create(float duration, float scaleX, float scaleY, float scaleZ);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, end); }
  Vec3 start, delta;

 private:
  Vec3 end;
};

class ScaleBy : public Created<ScaleBy, ScaleTo> {
 public:
  static ScaleBy* create(float duration, float factor);
  static ScaleBy* create(float duration, float factorX, float factorY);
  static ScaleBy* create(float duration, float factorX, float factorY, float factorZ);
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(duration, factor); }

 private:
  Vec3 factor;
};

}  // namespace engine
