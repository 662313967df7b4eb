/*
 * Draws simple shapes through DrawPrimitives and checks one pixel of the window for each, together
 * with the draw calls and vertices that the renderer counted. The table holds a shape, its
 * expected counts and a telling pixel, and one loop clears the window, resets the counters, draws
 * and compares. A second test computes curve points without drawing and checks their number and
 * their ends.
 */
#include "engine/renderer/gl/DrawPrimitives.h"

#include <functional>

#include "engine/director/Director.h"
#include "engine/foundation/math/PointArray.h"
#include "engine/renderer/gl/curves.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

TEST_F(EngineTest, ShapesShowWhereTheirPointsAreAndCountTheirVertices) {
  namespace draw = DrawPrimitives;
  auto points = PointArray::create(2);
  points->addControlPoint({100, 100});
  points->addControlPoint({200, 100});
  // Pixel centres lie at halves, so a line at 100.5 runs through the middle of row 100 and does
  // not fall between two rows. The edge from the last corner back to the first passes pixel (100,
  // 75), which tells the closed polygon from the open one.
  const Vec2 square[] = {{100.5f, 100.5f}, {200.5f, 100.5f}, {200.5f, 50.5f}, {100.5f, 50.5f}};
  const Color4F red = {1, 0, 0, 1};
  struct Case {
    const char* name;
    std::function<void()> drawIt;
    int drawCalls, vertices;
    Vec2 at;  // a pixel of it
    Color4B color;
  };
  const Case cases[] = {
      {"point",
       [&] {
         draw::drawPoint({150, 100});
       },
       1,
       1,
       {150, 100},
       Color4B::GREEN},
      {"line",
       [&] {
         draw::drawLine({100, 100.5f}, {200, 100.5f});
       },
       1,
       2,
       {150, 100},
       Color4B::GREEN},
      {"rectangle",
       [&] {
         draw::drawRect({100, 50.5f}, {200, 100.5f});
       },
       4,
       8,
       {150, 100},
       Color4B::GREEN},
      {"open polygon", [&] { draw::drawPoly(square, 4, false); }, 1, 4, {100, 75}, Color4B::BLACK},
      {"closed polygon", [&] { draw::drawPoly(square, 4, true); }, 1, 4, {100, 75}, Color4B::GREEN},
      {"circle",
       [&] {
         // Four segments take 5 points, since the first is repeated at the end, and the line to
         // the centre adds the sixth. That line passes pixel (175, 50).
         draw::drawCircle({150, 50.5f}, 50, 0, 4, true);
       },
       1,
       6,
       {175, 50},
       Color4B::GREEN},
      {"curve",
       [&] {
         // One segment joins just the two ends, so the control point at (0, 0) leaves the line
         // straight.
         draw::drawQuadBezier({100, 100.5f}, {0, 0}, {200, 100.5f}, 1);
       },
       1,
       2,
       {150, 100},
       Color4B::GREEN},
      {"solid rectangle",
       [&] {
         draw::drawSolidRect({100, 50}, {200, 150}, red);
       },
       1,
       4,
       {150, 100},
       Color4B::RED},
      {"solid circle",
       [&] {
         draw::drawSolidCircle({150, 100}, 50, 0, 8);
       },
       1,
       9,
       {180, 100},
       Color4B::GREEN},
      {"no segments",
       [&] {
         draw::drawSolidCircle({150, 100}, 50, 0, 0);
       },
       0,
       0,
       {150, 100},
       Color4B::BLACK},
      {"no points", [&] { draw::drawPoly(nullptr, 3, true); }, 0, 0, {150, 100}, Color4B::BLACK},
  };
  auto renderer = director->getRenderer();
  // Colour and point size stay set for the whole loop; the solid rectangle brings its own red.
  draw::drawColor4B(0, 255, 0, 255);
  draw::setPointSize(4);
  for (auto& [name, drawIt, drawCalls, vertices, at, color] : cases) {
    SCOPED_TRACE(name);
    glClear(GL_COLOR_BUFFER_BIT);
    renderer->resetCounters();
    drawIt();
    EXPECT_EQ(renderer->getBatchCount(), drawCalls);
    EXPECT_EQ(renderer->getVertexCount(), vertices);
    Color4B pixel;
    glReadPixels(int(at.x), int(at.y), 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    EXPECT_COLOR(color, pixel);
  }
}

TEST(Curves, BeginAndEndAtTheirEnds) {
  auto points = PointArray::create(3);
  for (Vec2 point : {Vec2(1, 2), Vec2(5, 9), Vec2(3, 4)}) points->addControlPoint(point);
  auto spline = cardinalSplinePoints(points, 0.5f, 10);
  auto cubic = cubicBezierPoints({1, 2}, {50, 0}, {0, 50}, {3, 4}, 10);
  for (auto& curve : {spline, cubic}) {
    // Ten segments have 11 points, as both ends are included.
    ASSERT_EQ(curve.size(), 11u);
    EXPECT_TRUE(curve.front().equals({1, 2}));
    EXPECT_TRUE(curve.back().equals({3, 4}));
  }
  EXPECT_TRUE(cardinalSplinePoints(nullptr, 0.5f, 10).empty());
}

}  // namespace
