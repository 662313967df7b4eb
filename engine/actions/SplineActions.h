// Actions that move their node along a smooth curve through two or more points. With a tension of 1 it runs straight
// from point to point; CatmullRom is the curve with a tension of 0.5.
#pragma once
#include "engine/actions/Created.h"
#include "engine/foundation/math/PointArray.h"

namespace engine {

class Node;

class CardinalSplineTo : public Created<CardinalSplineTo, ActionInterval> {
 public:
  static CardinalSplineTo* create(float duration, PointArray* points, float tension);
  bool initWithDuration(float duration, PointArray* points, float tension);  // false with less than two points
  PointArray* getPoints() const { return points; }

  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;
  void update(float time) override;
  virtual void updatePosition(const Vec2& position);

 protected:
  auto fields() { return std::tie(duration, points, tension); }
  bool ready() { return initWithDuration(duration, points, tension); }

  Inner<PointArray> points;
  float tension = 0;
  Vec2 previous;  // where this action last put the node
  Vec2 pushed;    // the sum of what others have moved it since the start
};

// The points are relative to where the node stands at the start.
class CardinalSplineBy : public Created<CardinalSplineBy, CardinalSplineTo> {
 public:
  static CardinalSplineBy* create(float duration, PointArray* points, float tension);
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;
  void updatePosition(const Vec2& position) override;

 protected:
  auto fields() { return std::tie(duration, points, tension); }
  bool ready() { return initWithDuration(duration, points, tension); }
  PointArray* reversedPath() const;

 private:
  Vec2 start;
};

class CatmullRomTo : public Created<CatmullRomTo, CardinalSplineTo> {
 public:
  static CatmullRomTo* create(float duration, PointArray* points);
  bool initWithDuration(float duration, PointArray* points);
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(duration, points); }
  bool ready() { return initWithDuration(duration, points); }
};

class CatmullRomBy : public Created<CatmullRomBy, CardinalSplineBy> {
 public:
  static CatmullRomBy* create(float duration, PointArray* points);
  bool initWithDuration(float duration, PointArray* points);
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(duration, points); }
  bool ready() { return initWithDuration(duration, points); }
};

}  // namespace engine
