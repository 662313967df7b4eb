// Actions that look at a node from elsewhere: they turn its picture in space, around its anchor point.
#pragma once
#include <cfloat>

#include "engine/actions/Created.h"
#include "engine/foundation/math/Vec3.h"

namespace engine {

class Node;

// Applies its three vectors whenever one is set; without a node it keeps them. It does nothing over time.
class ActionCamera : public Created<ActionCamera, ActionInterval> {
 public:
  void setEye(const Vec3& value);
  void setEye(float x, float y, float z) { setEye(Vec3(x, y, z)); }
  void setCenter(const Vec3& value);
  void setUp(const Vec3& value);
  const Vec3& getEye() const { return eye; }
  const Vec3& getCenter() const { return center; }
  const Vec3& getUp() const { return up; }
  void updateTransform();

  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(); }  // a clone has the vectors and the duration of a new camera
  bool ready() { return true; }

  Vec3 center;
  Vec3 eye{0, 0, FLT_EPSILON};  // so near that the view only turns the node
  Vec3 up{0, 1, 0};
};

// Moves the eye on a sphere. Angles are in degrees: z from the z axis, x around it. A radius of 1 is the smallest
// distance. A radius or angle that is not-a-number begins where the eye is when the action first starts.
class OrbitCamera : public Created<OrbitCamera, ActionCamera> {
 public:
  static OrbitCamera* create(float duration, float radius, float deltaRadius, float angleZ, float deltaAngleZ,
                             float angleX, float deltaAngleX);
  // Where the eye is, with angles in radians.
  void sphericalRadius(float* radius, float* zenith, float* azimuth) const;

  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, radius, deltaRadius, angleZ, deltaAngleZ, angleX, deltaAngleX); }
  bool ready() { return initWithDuration(duration); }

 private:
  float radius = 0, deltaRadius = 0;
  float angleZ = 0, deltaAngleZ = 0;
  float angleX = 0, deltaAngleX = 0;
};

}  // namespace engine
