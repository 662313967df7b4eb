/*
 * Fits a box to points, moves it and tests it, by a center, three axes and half the length along
 * each. For points the axes are the eigenvectors of their covariance, and the extents come from
 * measuring the points along them. Corners and containPoint work in the frame of the box, where it
 * is an AABB around 0. intersects compares the ranges that the corners of two boxes cover on a set
 * of directions.
 */
#include "engine/3d/volumes/OBB.h"

#include <algorithm>
#include <array>
#include <cfloat>
#include <span>
#include <utility>

#include "engine/foundation/math/Mat4.h"

namespace engine {

namespace {

using Matrix3 = std::array<std::array<double, 3>, 3>;

Vec3 across(const Vec3& a, const Vec3& b) {
  Vec3 product;
  Vec3::cross(a, b, &product);
  return product.getNormalized();
}

// One pass gathers sums and products, and the means are taken out at the end: for 1 and 3 on one
// axis that is (10 - 4 * 4 / 2) / 2 = 1. Expects at least one point, as it divides by their count.
Matrix3 covarianceOf(std::span<const Vec3> points) {
  const double count = double(points.size());
  double sums[3] = {};
  Matrix3 result = {};
  for (const Vec3& point : points) {
    const double values[] = {point.x, point.y, point.z};
    for (int row = 0; row < 3; ++row) {
      sums[row] += values[row];
      for (int column = 0; column < 3; ++column) result[row][column] += values[row] * values[column];
    }
  }
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      result[row][column] = (result[row][column] - sums[row] * sums[column] / count) / count;
  return result;
}

// Turns the symmetric matrix in the plane of two axes until they are independent, and the vectors with it.
void rotateApart(Matrix3& matrix, Matrix3& vectors, int p, int q) {
  // Divides by the element to be removed, so the caller must not pass a pair whose element is 0.
  const double theta = (matrix[q][q] - matrix[p][p]) / (2 * matrix[p][q]);
  // The smaller of the two possible turns, at most 45 degrees. Equal diagonal elements give theta
  // 0 and tangent 1, which is the full 45.
  const double tangent = (theta < 0 ? -1 : 1) / (std::abs(theta) + std::hypot(1.0, theta));
  const double cosine = 1 / std::hypot(1.0, tangent), sine = tangent * cosine;
  // The exchange stores the new x but hands back the old one, which y still needs.
  const auto rotate = [&](double& x, double& y) { y = sine * std::exchange(x, cosine * x - sine * y) + cosine * y; };
  // Columns and then rows, so that the matrix stays symmetric and the element at p, q vanishes.
  // The vectors collect the turns and are turned by columns only.
  for (auto& row : matrix) rotate(row[p], row[q]);
  for (int column = 0; column < 3; ++column) rotate(matrix[p][column], matrix[q][column]);
  for (auto& row : vectors) rotate(row[p], row[q]);
}

// As columns, by Jacobi's method.
Matrix3 eigenvectorsOf(Matrix3 matrix) {
  Matrix3 vectors = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
  for (int sweep = 0; sweep < 50; ++sweep) {
    // The matrix is symmetric, so the elements on one side of the diagonal are enough.
    const double rest = std::abs(matrix[0][1]) + std::abs(matrix[0][2]) + std::abs(matrix[1][2]);
    if (rest < FLT_EPSILON) break;
    // In the first three sweeps small elements wait: with a rest of 0.9 those up to 0.02 are left
    // alone. Later the threshold is 0, and only an exact zero is skipped, which rotateApart could
    // not divide by.
    const double threshold = sweep < 3 ? 0.2 * rest / 9 : 0;  // the large ones first
    for (auto [p, q] : {std::pair(0, 1), std::pair(0, 2), std::pair(1, 2)})
      if (std::abs(matrix[p][q]) > threshold) rotateApart(matrix, vectors, p, q);
  }
  return vectors;
}

}  // namespace

// The extents are half lengths: a side from 1 to 5 has its center at 3 and the extent 2.
OBB::OBB(const AABB& box) { set(box.getCenter(), {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, (box._max - box._min) * 0.5f); }

OBB::OBB(const Vec3* points, int count) {
  if (!points || count < 1) return;
  const std::span<const Vec3> all(points, std::size_t(count));
  const Matrix3 vectors = eigenvectorsOf(covarianceOf(all));
  const auto column = [&](int i) { return Vec3(float(vectors[0][i]), float(vectors[1][i]), float(vectors[2][i])); };
  const Vec3 x = column(0), y = column(1), z = column(2);

  // The points measured along the new axes, still from the origin of the world. The middle found
  // there is therefore a set of distances along x, y and z, and has to be put together from them
  // to be a place again.
  AABB inFrame;
  for (const Vec3& point : all) {
    const Vec3 place(point.dot(x), point.dot(y), point.dot(z));
    inFrame.updateMinMax(&place, 1);
  }
  const Vec3 middle = inFrame.getCenter();
  set(x * middle.x + y * middle.y + z * middle.z, x, y, z, (inFrame._max - inFrame._min) * 0.5f);
}

void OBB::set(const Vec3& center, const Vec3& xAxis, const Vec3& yAxis, const Vec3& zAxis, const Vec3& extents) {
  _center = center;
  _xAxis = xAxis;
  _yAxis = yAxis;
  _zAxis = zAxis;
  _extents = extents;
}

void OBB::transform(const Mat4& matrix) {
  if (isEmpty()) return;
  // With 1 as the fourth coordinate the center takes part in a translation.
  matrix.transformVector(_center.x, _center.y, _center.z, 1, &_center);
  Vec3* const axes[] = {&_xAxis, &_yAxis, &_zAxis};
  float* const extents[] = {&_extents.x, &_extents.y, &_extents.z};
  for (int i = 0; i < 3; ++i) {
    // What the matrix stretches an axis by goes into its extent, before the axis gets its length
    // of 1 back: doubling makes an extent of 3 one of 6.
    matrix.transformVector(axes[i]);
    *extents[i] *= axes[i]->length();
    axes[i]->normalize();
  }
  // A box that was pressed flat still has a front and a back.
  for (int i = 0; i < 3; ++i)
    if (*axes[i] == Vec3()) *axes[i] = across(*axes[(i + 1) % 3], *axes[(i + 2) % 3]);
}

// ---- Questions ----

void OBB::getCorners(Vec3* corners) const {
  AABB(-_extents, _extents).getCorners(corners);
  for (Vec3& corner : std::span(corners, 8))
    corner = _center + _xAxis * corner.x + _yAxis * corner.y + _zAxis * corner.z;
}

bool OBB::containPoint(const Vec3& point) const {
  // The products are distances along the axes as long as those have the length 1. With the center
  // at 10 on an axis and an extent of 2, a point at 11 lies at 1 and is inside.
  const Vec3 offset = point - _center;
  return AABB(-_extents, _extents).containPoint({offset.dot(_xAxis), offset.dot(_yAxis), offset.dot(_zAxis)});
}

// Two convex boxes are apart exactly when some direction separates their shadows. For boxes it is
// enough to try the three face normals of each and the nine products of their edges, 15 in all;
// the first that separates them ends the search.
bool OBB::intersects(const OBB& other) const {
  if (isEmpty() || other.isEmpty()) return false;
  const auto separates = [&](const Vec3& axis) {
    float min = 0, max = 0, otherMin = 0, otherMax = 0;
    getProjectionRange(*this, axis, min, max);
    getProjectionRange(other, axis, otherMin, otherMax);
    // Strictly less, so boxes that only touch do intersect.
    return max < otherMin || otherMax < min;
  };
  for (int i = 0; i < 3; ++i)
    if (separates(getFaceNormal(i)) || separates(other.getFaceNormal(i))) return false;
  // Needed for boxes that pass each other edge to edge, where no face normal separates them.
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      if (separates(across(getEdgeAxis(i), other.getEdgeAxis(j)))) return false;
  return true;
}

// ---- Directions: from the axes, since the corners of a flat box do not tell them ----

Vec3 OBB::getEdgeAxis(int index) const {
  const Vec3 axes[] = {_xAxis, _yAxis, _zAxis};
  return index >= 0 && index < 3 ? axes[index].getNormalized() : Vec3();
}

// The products and not the third axis itself, since a matrix that skews leaves the axes at other
// than right angles. Index 0 is the face spanned by x and y, 1 by y and z, 2 by x and z.
Vec3 OBB::getFaceNormal(int index) const {
  if (index == 0) return across(_xAxis, _yAxis);
  if (index == 1) return across(_yAxis, _zAxis);
  return index == 2 ? across(_xAxis, _zAxis) : Vec3();
}

void OBB::getProjectionRange(const OBB& box, const Vec3& axis, float& min, float& max) {
  Vec3 corners[8];
  box.getCorners(corners);
  const float length = axis.length();
  // Starts from a corner and not from 0, which would pull the origin into the range: 5 to 7 would
  // become 0 to 7. The factor is the same for both boxes on an axis, so it does not change how
  // their ranges compare.
  min = max = corners[0].dot(axis) * length;
  for (const Vec3& corner : corners) {
    min = std::min(min, corner.dot(axis) * length);
    max = std::max(max, corner.dot(axis) * length);
  }
}

}  // namespace engine
