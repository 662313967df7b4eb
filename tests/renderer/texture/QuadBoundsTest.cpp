/*
 * Compares the ranges that QuadBounds reports for a view with a direct test of each quad's
 * corners. A large field of tiles is measured once and then looked at through several matrices.
 * Every quad with a corner in the picture must be named; extra ones are allowed up to a limit per
 * view, so reporting everything would fail.
 */
#include "engine/renderer/texture/QuadBounds.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/foundation/math/AffineTransform.h"
#include "engine/foundation/math/Vec3.h"

using namespace engine;

namespace {

constexpr int side = 201;  // tiles of 10 points

std::vector<PositionColorTexQuad> tiles() {
  std::vector<PositionColorTexQuad> quads;
  for (int i = 0; i < side * side; ++i)
    quads.push_back(cellQuad({float(i % side * 10), float(i / side * 10), 10, 10}, {}, {1, 1}, Color4B::WHITE));
  return quads;
}

// After the transform a point is in the picture when x and y lie strictly between -w and w. That
// also needs a positive w, so points behind the eye fail, as do corners that are not a number.
// Depth is not looked at.
bool shows(const PositionColorTexQuad& quad, const Mat4& toPicture) {
  return std::ranges::any_of(std::array{quad.topLeft, quad.bottomLeft, quad.topRight, quad.bottomRight}, [&](auto& at) {
    Vec4 point(at.position.x, at.position.y, at.position.z, 1);
    toPicture.transformVector(&point);
    return std::abs(point.x) < point.w && std::abs(point.y) < point.w;
  });
}

TEST(QuadBounds, NameAllQuadsThatShowAndFewOthers) {
  Mat4 flat, deep;
  Mat4::createOrthographicOffCenter(0, 200, 0, 200, -1, 1, &flat);
  Mat4::createPerspective(30, 1, 10, 1000, &deep);
  // The matrix is built from the outside in: a tile is first moved by `by`, then scaled, turned
  // around z, tilted around x and finally projected.
  const auto placed = [](Mat4 view, const Vec3& by, float aroundX, float aroundZ, float scale) {
    Mat4 turn;
    Mat4::createRotationX(aroundX, &turn);
    view.multiply(turn);
    AffineTransformToMat4({std::cos(aroundZ), std::sin(aroundZ), -std::sin(aroundZ), std::cos(aroundZ), 0, 0}, &turn);
    view.multiply(turn);
    view.scale({scale, scale, 1});
    view.translate(by.x, by.y, by.z);
    return view;
  };
  // The flat view spans 200 by 200 points, so about 20 x 20 = 400 of the 40401 tiles show from the
  // first corner, against a limit of 1500. In the last case the field starts at x = 300, outside
  // the view, and nothing may be named.
  const struct {
    const char* name;
    Mat4 toPicture;
    int most;
  } cases[] = {
      {"the first corner", flat, 1500},
      {"the last corner", placed(flat, {-1900, -1900, 0}, 0, 0, 1), 1000},
      {"turned", placed(flat, {-1000, -1000, 0}, 0, 2, 1), 3000},
      {"mirrored", placed(flat, {-1000, -1000, 0}, 0, 0, -1), 1500},
      {"in perspective, some behind the eye", placed(deep, {-1000, -1000, -100}, -1, 0, 1), 2000},
      {"beside", placed(flat, {300, 0, 0}, 0, 0, 1), 0},
  };
  auto quads = tiles();
  // The quad's other three corners still show in the first view, so it has to be named itself as
  // well.
  quads[1].topLeft.position.x = std::nanf("");  // hides no neighbour
  QuadBounds bounds;
  bounds.measure(quads);
  for (const auto& [name, toPicture, most] : cases) {
    // Marking quads one by one counts a quad once even if ranges overlap.
    std::vector<bool> named(quads.size());
    for (const QuadRange& range : bounds.showing(toPicture)) {
      ASSERT_LE(range.end(), std::ssize(quads)) << name;
      std::fill_n(named.begin() + range.first, range.count, true);
    }
    int showing = 0;
    for (std::size_t i = 0; i < quads.size(); ++i)
      if (shows(quads[i], toPicture)) {
        ++showing;
        ASSERT_TRUE(named[i]) << name << ": quad " << i;
      }
    // Makes sure the view itself is as meant; a view that shows nothing would pass the loop above
    // unnoticed.
    EXPECT_EQ(showing > 0, most > 0) << name;
    EXPECT_LE(std::ranges::count(named, true), most) << name;
  }
}

}  // namespace
