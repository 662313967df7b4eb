#include "engine/foundation/math/Math.h"
#include "engine/foundation/math/MathUtil.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <vector>

using namespace engine;

namespace {

void expectNear(const Vec2& is, const Vec2& expected) {
  EXPECT_NEAR(is.x, expected.x, 1e-5);
  EXPECT_NEAR(is.y, expected.y, 1e-5);
}
void expectNear(const Mat4& is, const Mat4& expected, float tolerance = 1e-5f) {
  for (int i = 0; i < 16; ++i) EXPECT_NEAR(is.m[i], expected.m[i], tolerance) << i;
}

Mat4 numbered() { return {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16}; }

}  // namespace

// ---- Vectors ----

TEST(Vec2, NormalizingLeavesExactAndTinyVectorsAlone) {
  EXPECT_EQ(Vec2(3, 4).getNormalized(), Vec2(3 * (1 / 5.0f), 4 * (1 / 5.0f)));
  for (const Vec2& v : {Vec2(0, 0), Vec2(0, 1), Vec2(1e-38f, 0)}) EXPECT_EQ(v.getNormalized(), v);
  Vec3 v(0, 0, 2);
  v.normalize();
  EXPECT_EQ(v, Vec3(0, 0, 1));
}

TEST(Vec2, EqualsWithinTheFloatEpsilon) {
  EXPECT_TRUE(Vec2::ZERO.equals({1e-8f, 0}));
  EXPECT_FALSE(Vec2::ZERO.equals({1e-6f, 0}));
  EXPECT_FALSE(Vec2::ZERO.equals({0, 1}));
}

TEST(Vec2, RotatesCounterClockwiseAboutAPivot) {
  expectNear(Vec2(1, 0).rotateByAngle({0, 0}, pi / 2), {0, 1});
  expectNear(Vec2(3, 1).rotateByAngle({2, 1}, pi), {1, 1});
}

TEST(Vec2, LinesMeetOrLeaveTheOutputsAlone) {
  float s = -1, t = -1;
  EXPECT_FALSE(Vec2::isLineIntersect({0, 0}, {1, 1}, {0, 1}, {1, 2}, &s, &t));
  EXPECT_FALSE(Vec2::isLineIntersect({0, 0}, {0, 0}, {0, 1}, {1, 2}, &s, &t));
  EXPECT_EQ(s, -1);
  EXPECT_TRUE(Vec2::isLineIntersect({0, 0}, {2, 0}, {1, -1}, {1, 3}, &s, &t));
  EXPECT_EQ(s, 0.5f);
  EXPECT_EQ(t, 0.25f);
}

// ---- Quaternion ----

TEST(Quaternion, SlerpFollowsTheShorterArc) {
  auto aboutZ = [](float degrees) {
    float half = degrees * pi / 360;
    return Quaternion(0, 0, std::sin(half), std::cos(half));
  };
  Quaternion a = aboutZ(10), b = aboutZ(100), between;
  Quaternion::slerp(a, b, 0, &between);
  EXPECT_EQ(between, a);
  Quaternion::slerp(a, b, 1, &between);
  EXPECT_EQ(between, b);
  for (float t : {0.1f, 0.25f, 0.5f, 0.9f}) {
    for (float sign : {1.0f, -1.0f}) {  // both stand for the same rotation
      Quaternion::slerp(a, {0, 0, sign * b.z, sign * b.w}, t, &between);
      Quaternion expected = aboutZ(10 + 90 * t);
      EXPECT_NEAR(std::fabs(between.z), expected.z, 1e-3) << t;
      EXPECT_NEAR(std::fabs(between.w), expected.w, 1e-3) << t;
    }
  }
}

TEST(Quaternion, TooShortToNormalize) {
  Quaternion q(1e-7f, 0, 0, 0), before = q;
  q.normalize();
  EXPECT_EQ(q, before);
  q = {0, 0, 3, 4};
  q.normalize();
  EXPECT_NEAR(q.z, 0.6f, 1e-6);
}

// ---- Matrix ----

TEST(Mat4, StoresColumnsAndAppliesTheSecondFactorFirst) {
  EXPECT_EQ(numbered().m[1], 5);
  EXPECT_EQ(numbered().m[4], 2);
  EXPECT_EQ(Mat4(numbered().m), numbered());

  Mat4 move, turn;
  Mat4::createTranslation(10, 0, 0, &move);
  turn.rotateZ(pi / 2);
  Vec3 point;
  (move * turn).transformVector(1, 0, 0, 1, &point);
  expectNear(Vec2(point.x, point.y), {10, 1});
  Vec3 direction(1, 0, 0);
  (move * turn).transformVector(&direction);
  expectNear(Vec2(direction.x, direction.y), {0, 1});

  Mat4 a = numbered(), b = turn, product = a * b;
  Mat4::multiply(a, b, &b);
  EXPECT_EQ(b, product);
  a.multiply(turn);
  EXPECT_EQ(a, product);
  Vec4 v(1, 2, 3, 4);
  numbered().transformVector(&v);
  EXPECT_EQ(v, Vec4(30, 70, 110, 150));
}

TEST(Mat4, InverseUndoesAndSingularMatricesStay) {
  Mat4 matrix(2, 1, 0, 5, 0, 3, 1, -4, 1, 0, 4, 7, 0.5f, 0, 1, 2);
  expectNear(matrix * matrix.getInversed(), Mat4::IDENTITY);
  expectNear(matrix.getInversed() * matrix, Mat4::IDENTITY);
  Mat4 flat(1, 0, 3, 4, 5, 0, 7, 8, 9, 0, 1, 2, 3, 0, 5, 6), before = flat;
  EXPECT_FALSE(flat.inverse());
  EXPECT_EQ(flat, before);
  flat.transpose();
  EXPECT_EQ(flat, Mat4(1, 5, 9, 3, 0, 0, 0, 0, 3, 7, 1, 5, 4, 8, 2, 6));
}

TEST(Mat4, DecomposeGivesBackScaleRotationAndTranslation) {
  // One rotation for each way to start: by w, x, y and z.
  for (Quaternion turn :
       {Quaternion(0.1f, 0.2f, 0.3f, 0.9f), Quaternion(1, 0, 0, 0), Quaternion(0, 1, 0, 0), Quaternion(0, 0, 1, 0)}) {
    turn.normalize();
    Mat4 matrix;
    matrix.translate(7, 8, 9);
    matrix.rotate(turn);
    matrix.scale({2, 3, -4});
    Vec3 scale, translation;
    Quaternion rotation;
    EXPECT_TRUE(matrix.decompose(&scale, &rotation, &translation));
    EXPECT_EQ(translation, Vec3(7, 8, 9));
    EXPECT_NEAR(scale.x, 2, 1e-5);
    EXPECT_NEAR(scale.z, -4, 1e-5);
    Mat4 expected, again;
    Mat4::createRotation(turn, &expected);
    Mat4::createRotation(rotation, &again);
    expectNear(again, expected);
  }
  Mat4 flat;
  flat.scale({1, 0, 1});
  Quaternion untouched(9, 9, 9, 9);
  EXPECT_FALSE(flat.getRotation(&untouched));
  EXPECT_EQ(untouched.x, 9);
}

TEST(Mat4, ProjectionsAndView) {
  Mat4 matrix;
  Mat4::createOrthographicOffCenter(0, 480, 0, 320, -1024, 1024, &matrix);
  expectNear(PointApplyTransform({0, 0}, matrix), {-1, -1});
  expectNear(PointApplyTransform({480, 320}, matrix), {1, 1});

  Mat4::createPerspective(90, 2, 1, 10, &matrix);
  Vec4 corner(10, 5, -5, 1);
  matrix.transformVector(&corner);
  EXPECT_NEAR(corner.x / corner.w, 1, 1e-5);
  EXPECT_NEAR(corner.y / corner.w, 1, 1e-5);
  Mat4 before = matrix;
  for (float impossible : {0.0f, 180.0f}) Mat4::createPerspective(impossible, 1, 1, 10, &matrix);
  EXPECT_EQ(matrix, before);

  Mat4::createLookAt({0, 0, 10}, {0, 0, 0}, {0, 1, 0}, &matrix);
  Mat4 expected;
  expected.translate(0, 0, -10);
  expectNear(matrix, expected);
  Mat4::createLookAt(5, 0, 0, 0, 0, 0, 0, 1, 0, &matrix);
  Vec3 ahead;
  matrix.transformVector(0, 0, 1, 1, &ahead);  // seen from the right, this lies to the left
  EXPECT_NEAR(ahead.x, -1, 1e-5);
  EXPECT_NEAR(ahead.z, -5, 1e-5);
}

// ---- Geometry ----

TEST(Rect, EdgesCountAsInside) {
  Rect rect(0, 0, 10, 10);
  EXPECT_TRUE(rect.containsPoint({10, 0}));
  EXPECT_FALSE(rect.containsPoint({10.1f, 0}));
  EXPECT_TRUE(rect.intersectsRect({10, 0, 5, 5}));
  EXPECT_FALSE(rect.intersectsRect({0, -6, 5, 5}));
  rect.merge({5, -5, 10, 10});
  EXPECT_EQ(rect, Rect(0, -5, 15, 15));
}

TEST(AffineTransform, AgreesWithTheMatrixItBecomes) {
  AffineTransform t = AffineTransformTranslate(AffineTransformRotate({2, 0, 0, 3, 10, 20}, 0.5f), 4, 5);
  Mat4 matrix, expected;
  AffineTransformToMat4(t, &matrix);
  expected.translate(10, 20, 0);
  expected.scale({2, 3, 1});
  expected.rotateZ(0.5f);
  expected.translate(4, 5, 0);
  expectNear(matrix, expected);
  expectNear(PointApplyAffineTransform({1, 2}, t), PointApplyTransform({1, 2}, matrix));

  AffineTransform back, undone = AffineTransformConcat(t, AffineTransformInvert(t));
  Mat4ToAffineTransform(matrix, &back);
  EXPECT_EQ(back, t);
  expectNear(PointApplyAffineTransform({1, 2}, undone), {1, 2});
}

TEST(AffineTransform, RectanglesBecomeTheBoxAroundTheirCorners) {
  Rect turned = RectApplyAffineTransform({0, 0, 2, 1}, AffineTransformRotate({}, pi / 2));
  expectNear(turned.origin, {-1, 0});
  expectNear({turned.size.width, turned.size.height}, {1, 2});
}

TEST(Color, ConvertsByCuttingAndKeepingTheLowBits) {
  EXPECT_EQ(Color4B(Color4F(0.5f, 1, 0, 1)), Color4B(127, 255, 0, 255));
  EXPECT_EQ(Color4B(Color4F(2, -1, std::numeric_limits<float>::quiet_NaN(), 0)), Color4B(254, 1, 0, 0));
  EXPECT_EQ(Color4F(Color3B(255, 0, 51)), Color4F(1, 0, 0.2f, 1));
}

TEST(Vertex, LinesBecomeStripsThatDoNotTwist) {
  struct {
    std::vector<Vec2> points, strip;
  } rows[] = {
      {{{0, 0}, {10, 0}}, {{0, -1}, {0, 1}, {10, -1}, {10, 1}}},
      {{{0, 0}, {10, 0}, {20, 0}}, {{0, -1}, {0, 1}, {10, -1}, {10, 1}, {20, -1}, {20, 1}}},
  };
  for (auto& row : rows) {
    std::vector<Vec2> strip(row.strip.size());
    vertexLineToPolygon(row.points.data(), 2, strip.data(), 0, unsigned(row.points.size()));
    for (std::size_t i = 0; i < strip.size(); ++i) expectNear(strip[i], row.strip[i]);
  }
  Vec2 alone(1, 1), untouched;
  vertexLineToPolygon(&alone, 2, &untouched, 0, 1);
  EXPECT_EQ(untouched, Vec2::ZERO);

  // Around a corner the neighbours stay on the same side.
  Vec2 corner[] = {{0, 0}, {10, 0}, {10, 10}}, strip[6];
  vertexLineToPolygon(corner, 2, strip, 0, 3);
  for (int i = 0; i < 4; i += 2) {
    float t = -1;
    EXPECT_TRUE(Vec2::isLineIntersect(strip[i], strip[i + 3], strip[i + 1], strip[i + 2], &t));
    EXPECT_TRUE(t >= 0 && t <= 1) << t;
  }
}

TEST(MathUtil, AnOutputMayBeAnInput) {
  Mat4 matrix = numbered();
  float vector[] = {1, 0, 0, 1}, other[] = {0, 1, 0};
  MathUtil::transformVec4(matrix.m, vector, vector);
  EXPECT_EQ((std::vector<float>{5, 13, 21, 29}), std::vector(vector, vector + 4));
  MathUtil::crossVec3(vector, other, other);
  EXPECT_EQ((std::vector<float>{-21, 0, 5}), std::vector(other, other + 3));
  MathUtil::transposeMatrix(matrix.m, matrix.m);
  MathUtil::multiplyMatrix(matrix.m, 2, matrix.m);
  MathUtil::transformVec4(matrix.m, 0, 1, 0, 0, other);
  EXPECT_EQ((std::vector<float>{10, 12, 14}), std::vector(other, other + 3));
}
