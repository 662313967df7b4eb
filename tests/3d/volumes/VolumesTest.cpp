/*
 * Checks how axis-aligned boxes, oriented boxes and rays grow, transform, hold points and meet.
 * Small helpers build the matrices and turn an AABB into an OBB. The tables of cases ask each
 * question twice, for boxes with the roles swapped and for rays after moving ray and box together,
 * and the answer must not change.
 */
#include "engine/3d/volumes/Ray.h"
#include "engine/foundation/math/angles.h"
#include "tests/3d/ModelTest.h"

using namespace engine;

namespace {

const AABB cube({-1, -1, -1}, {1, 1, 1});

OBB transformed(const AABB& box, const Mat4& matrix) {
  OBB result(box);
  result.transform(matrix);
  return result;
}
// The turn comes before what the matrix already does: turned(movedBy(10), 90) turns about the
// origin, then shifts, so a box from (0, 0) to (4, 2) ends up between x 8 and 10, y 0 and 4.
Mat4 turned(Mat4 matrix, float degrees) {
  matrix.rotateZ(degrees * radiansPerDegree);
  return matrix;
}
Mat4 scaledBy(float x, float y, float z) {
  Mat4 matrix;
  matrix.scale({x, y, z});
  return matrix;
}

TEST(AABBTest, AnEmptyBoxStaysEmptyUntilItsFirstPointHoweverFar) {
  AABB box;
  box.transform(turned({}, 30));
  box.enclose(AABB());
  EXPECT_TRUE(box.isEmpty());
  EXPECT_AT(box.getCenter(), 0, 0, 0);

  // The first point must replace both limits; large finite starting values could survive a point
  // this far out.
  const Vec3 far(200000, -200000, 0);
  box.updateMinMax(&far, 1);
  box.enclose(AABB());
  EXPECT_FALSE(box.isEmpty());
  EXPECT_TRUE(box._min == far && box._max == far);
}

TEST(AABBTest, ATurnedBoxHoldsAllItsCorners) {
  AABB box({0, 0, 0}, {4, 2, 1});
  EXPECT_TRUE(box.containPoint({4, 0, 1}));
  EXPECT_FALSE(box.containPoint({4, 0, 1.01f}));
  box.transform(turned(movedBy(10), 90));
  EXPECT_AT(box._min, 8, 0, 0);
  EXPECT_AT(box._max, 10, 4, 1);
}

TEST(OBBTest, EachExtentGrowsWithItsOwnAxis) {
  OBB box = transformed({{-4, -1, -1}, {4, 1, 1}}, turned({}, 90));  // it stands upright now
  // The box's first axis now lies along y, so its extent becomes 4 * 3 = 12. The sign of -2 must
  // not reach the extent.
  box.transform(scaledBy(1, 3, -2));
  EXPECT_AT(box._extents, 12, 1, 2);
  EXPECT_TRUE(box.containPoint({0, 11.9f, 1.9f}));
  EXPECT_FALSE(box.containPoint({1.1f, 0, 0}));

  const OBB pressed = transformed(cube, scaledBy(1, 1, 0));
  EXPECT_TRUE(pressed.containPoint({1, 1, 0}));
  EXPECT_FALSE(pressed.containPoint({0, 0, 1}));
}

TEST(OBBTest, BoxesMeetUnlessSomeDirectionSeparatesThem) {
  const AABB flat({-1, -1, 0}, {1, 1, 0}), rod({-9, -1, -1}, {9, 1, 1});
  Mat4 edgeUp, crossing;  // two rods that turn an edge to each other: no face of theirs separates them
  Mat4::createRotationX(pi / 4, &edgeUp);
  crossing = turned({}, 90) * edgeUp;
  // Distances lie close to the limit. A cube turned by 45 degrees reaches 1.414 from its centre,
  // so at 2.3 its corner comes to 0.886, within the other's 1. Two rods edge to edge reach 2.828,
  // between 2.7 and 2.9. Touching counts as meeting.
  const struct {
    const char* name;
    OBB one, other;
    bool meet;
  } cases[] = {
      {"touching", OBB(cube), transformed(cube, movedBy(2)), true},
      {"apart", OBB(cube), transformed(cube, movedBy(0, 0, 2.1f)), false},
      {"a corner inside", OBB(cube), transformed(cube, turned(movedBy(2.3f), 45)), true},
      {"beside a slanted face", OBB(cube), transformed(cube, turned(movedBy(2, 2), 45)), false},
      {"edges that cross", transformed(rod, edgeUp), transformed(rod, movedBy(0, 0, 2.7f) * crossing), true},
      {"edges that pass", transformed(rod, edgeUp), transformed(rod, movedBy(0, 0, 2.9f) * crossing), false},
      {"flat, apart in one plane", OBB(flat), transformed(flat, movedBy(3)), false},
      {"flat, overlapping", OBB(flat), transformed(flat, movedBy(1)), true},
      {"mirrored", OBB(cube), transformed(cube, scaledBy(-1, 1, 1)), true},
      {"empty", OBB(cube), transformed(AABB(), scaledBy(0, 0, 0)), false},
      {"a point inside", OBB(cube), OBB(), true},
      {"a point outside", transformed(cube, movedBy(2)), OBB(), false},
  };
  for (const auto& [name, one, other, meet] : cases) {
    EXPECT_EQ(meet, one.intersects(other)) << name;
    EXPECT_EQ(meet, other.intersects(one)) << name;
  }
}

TEST(OBBTest, ABoxFittedToTheCornersOfAnotherIsThatBox) {
  Mat4 leaning;
  Mat4::createRotationY(0.3f, &leaning);
  Vec3 corners[8];
  transformed({{-5, -2, -1}, {5, 2, 1}}, turned(movedBy(7, 8, 9), 20) * leaning).getCorners(corners);
  const OBB fitted(corners, 8);
  EXPECT_AT(fitted._center, 7, 8, 9);
  EXPECT_AT(fitted._extents, 5, 2, 1);

  const Vec3 line[] = {{2, 1, 1}, {10, 1, 1}, {3, 1, 1}};
  // The centre is the middle of the range, (2 + 10) / 2 = 6, not the mean of the points, which is
  // 5.
  EXPECT_AT(OBB(line, 3)._center, 6, 1, 1);
  EXPECT_AT(OBB(line, 3)._extents, 4, 0, 0);
  EXPECT_AT(OBB(line, 0)._xAxis, 0, 0, 0);
}

TEST(RayTest, HitsTheBoxesThatItEnters) {
  // Only entering counts, so a ray from inside misses. The slanting one meets the top, y = 1, at x
  // = 2 - 4 * 0.4 = 0.4.
  const struct {
    const char* name;
    Ray ray;
    AABB box;
    bool hits;
  } cases[] = {
      {"along x", {{-5, 0, 0}, {9, 0, 0}}, cube, true},
      {"slanting down", {{2, 5, 0}, {-0.4f, -1, 0}}, cube, true},
      {"a flat one", {{0, 0, 5}, {0, 0, -1}}, {{-1, -1, 0}, {1, 1, 0}}, true},
      {"away from it", {{0, 0, 5}, {0, 0, 1}}, cube, false},
      {"from inside", {{0, 0, 0}, {0, 0, 1}}, cube, false},
      {"past it", {{0, 1.1f, 5}, {0, 0, -1}}, cube, false},
      {"an empty one", {{0, 0, 5}, {0, 0, -1}}, {}, false},
  };
  const Mat4 elsewhere = turned(movedBy(3, 4, 5), 70) * scaledBy(2, -3, 1);
  // Taken by value, since the ray is transformed below.
  for (auto [name, ray, box, hits] : cases) {
    EXPECT_EQ(hits, ray.intersects(box)) << name;
    ray.transform(elsewhere);
    EXPECT_EQ(hits, ray.intersects(transformed(box, elsewhere))) << name;
  }
  EXPECT_FALSE(Ray({0, 1, 5}, {0, 0, -1}).intersects(cube));  // within a face
}

}  // namespace
