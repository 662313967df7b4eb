// A box that may stand at any angle: a centre, three axes and half its length along each. A plain value.
// Make one of a model's AABB and transform it, or fit one to points; then test it against points, boxes and rays.
#pragma once
#include "engine/3d/volumes/AABB.h"

namespace engine {

struct OBB {
  Vec3 _center, _xAxis, _yAxis, _zAxis;
  Vec3 _extents;

  OBB() = default;  // a point at the origin
  explicit OBB(const AABB& box);
  OBB(const Vec3* points, int count);  // along the directions in which they spread
  void reset() { *this = OBB(); }
  void set(const Vec3& center, const Vec3& xAxis, const Vec3& yAxis, const Vec3& zAxis, const Vec3& extents);
  void transform(const Mat4& matrix);

  // ---- Questions ----
  bool isEmpty() const { return _extents.x < 0 || _extents.y < 0 || _extents.z < 0; }  // then it meets nothing
  void getCorners(Vec3* corners) const;                                                // eight, as an AABB has them
  bool containPoint(const Vec3& point) const;                                          // also on its faces
  bool intersects(const OBB& other) const;                                             // also when they only touch

  // ---- The directions along which two boxes may lie apart: index 0 to 2, zero for any other ----
  Vec3 getEdgeAxis(int index) const;
  Vec3 getFaceNormal(int index) const;
  static void getProjectionRange(const OBB& box, const Vec3& axis, float& min, float& max);
};

}  // namespace engine
