/*
 * Checks what a drawing node hands to the renderer and how it looks. Most tests fill one node with
 * shapes, draw a frame and compare draw calls and vertices, or read pixels back. Shapes stay in
 * the node until clear(), so a test that wants to count one alone must clear first. Triangles,
 * lines and points are gathered separately, which gives up to three draw calls for any mixture.
 */
#include "engine/scene/draw/DrawNode.h"

#include "engine/director/Director.h"
#include "engine/foundation/math/PointArray.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class DrawNodeTest : public EngineTest {
 protected:
  // The node exists already, as member initialisers run before this body.
  DrawNodeTest() { scene->addChild(node); }
  // Draw calls and vertices of the next frame.
  std::pair<int, int> drawn() {
    frame();
    Renderer* renderer = director->getRenderer();
    return {int(renderer->getBatchCount()), int(renderer->getVertexCount())};
  }
  DrawNode* node = DrawNode::create();
  const Color4F red{1, 0, 0, 1}, half{0, 1, 0, 0.5f};
};

}  // namespace

TEST_F(DrawNodeTest, EachShapeAddsItsVertices) {
  const Vec2 square[] = {{0, 0}, {50, 0}, {50, 50}, {0, 50}};
  RefPtr<PointArray> points = PointArray::create(4);
  for (Vec2 point : square) points->addControlPoint(point);
  // Pairs a drawing with the vertices it must add: one for a point, two for a line, three for a
  // triangle.
  const std::pair<std::function<void()>, int> cases[] = {
      {[&] {
         node->drawPoint({10, 10}, 4, red);
       },
       1},
      {[&] { node->drawPoints(square, 4, red); }, 4},
      {[&] {
         node->drawLine({0, 0}, {9, 9}, red);
       },
       2},
      {[&] {
         // Four sides, each a line of two vertices.
         node->drawRect({0, 0}, {9, 9}, red);
       },
       8},
      {[&] { node->drawPoly(square, 3, false, red); }, 4},
      {[&] { node->drawPoly(square, 3, true, red); }, 6},
      {[&] {
         // The 24 vertices make 12 lines, two more than the 10 segments.
         node->drawCircle({0, 0}, 9, 0, 10, true, red);
       },
       24},
      {[&] {
         // Five segments become five separate lines, hence 10 vertices.
         node->drawQuadBezier({0, 0}, {9, 9}, {18, 0}, 5, red);
       },
       10},
      {[&] {
         node->drawCubicBezier({0, 0}, {9, 9}, {18, 0}, {1, 1}, 5, red);
       },
       10},
      {[&] { node->drawCatmullRom(points, 5, red); }, 10},
      {[&] {
         // A dot is a square of two triangles, and its roundness takes no further vertices.
         node->drawDot({9, 9}, 3, red);
       },
       6},
      {[&] {
         node->drawSegment({0, 0}, {9, 9}, 3, red);
       },
       18},
      {[&] {
         node->drawSolidRect({0, 0}, {9, 9}, red);
       },
       6},
      {[&] { node->drawPolygon(square, 4, red, 2, half); }, 30},
      {[&] {
         // A border with an alpha of 0 is left out, and the two triangles of the filling remain.
         // The visible border above adds 24, six for each of the four sides.
         node->drawPolygon(square, 4, red, 2, {1, 1, 1, 0});
       },
       6},
      {[&] {
         // A filled figure with 10 corners splits into 8 triangles, hence 24 vertices.
         node->drawSolidCircle({0, 0}, 9, 0, 10, red);
       },
       24},
      {[&] {
         node->drawTriangle({0, 0}, {9, 0}, {0, 9}, red);
       },
       3},
      // Nothing to draw.
      {[&] { node->drawPolygon(square, 2, red, 2, half); }, 0},
      {[&] { node->drawPoly(nullptr, 3, true, red); }, 0},
      {[&] {
         // Zero segments must add nothing, filled or not.
         node->drawSolidCircle({0, 0}, 9, 0, 0, red);
         node->drawCircle({0, 0}, 9, 0, 0, true, red);
       },
       0},
      {[&] {
         node->drawCatmullRom(nullptr, 5, red);
         // At two vertices a segment this would be 8000000000, more than 32 bits can count, and it
         // must add nothing.
         node->drawQuadBezier({}, {}, {}, 4000000000u, red);
       },
       0},
  };
  for (auto& [draw, vertices] : cases) {
    node->clear();
    draw();
    // Shapes without vertices must not cost a draw call either.
    EXPECT_EQ(drawn(), std::pair(vertices ? 1 : 0, vertices)) << &draw - &cases[0].first;
  }
}

TEST_F(DrawNodeTest, AnyNumberOfShapesCostsThreeDrawCalls) {
  for (int i = 0; i < 1000; ++i) {
    node->drawDot({float(i % 100) * 4, 100}, 2, red);
    node->drawPoint({float(i % 100) * 4, 150}, 2, red);
    node->drawLine({0, float(i % 300)}, {400, float(i % 300)}, red);
  }
  // A round adds 6 + 1 + 2 vertices, so 1000 rounds make 9000. The kinds alternate here and must
  // still be gathered into one call each.
  EXPECT_EQ(drawn(), std::pair(3, 9000));
}

TEST_F(DrawNodeTest, ShapesBesideThePictureCostNoDrawCall) {
  node->drawDot({-100, 100}, 5, red);
  EXPECT_EQ(drawn().first, 0);
  // The centre moves to -2, and with a radius of 5 the dot reaches 3 pixels into the window.
  node->setPositionX(98);
  EXPECT_EQ(drawn().first, 1);
  // Must also forget the area that the dot covered, or the line far outside would still be drawn.
  node->clear();
  node->drawLine({1000, 0}, {1000, 100}, red);
  EXPECT_EQ(drawn().first, 0);
}

TEST_F(DrawNodeTest, ShapesLookAsTheyAreCalled) {
  // Pixels below are the shapes' coordinates plus 100.
  node->setPosition(100, 100);
  node->drawDot({0, 0}, 20, red);
  node->drawSegment({100, 0}, {200, 0}, 10, red);
  node->drawSolidRect({0, 100}, {50, 150}, half);
  const Vec2 square[] = {{100, 100}, {150, 100}, {150, 150}, {100, 150}};
  node->drawPolygon(square, 4, half, 4, {0, 0, 1, 1});
  node->drawPoint({250, 100}, 6, half);
  node->drawPoint({270, 100}, 6, red);
  frame();
  capture("shapes.png");
  const Color4B black = Color4B::BLACK, faint(0, 128, 0, 255);
  // At 113, 113 the dot's centre is 18.4 away, within its radius of 20, while 117, 117 is 24 away.
  // The segment starts at 200 and its round end reaches back to 190. The polygon's border lies on
  // both sides of its edge at 200, so 197 and 203 are both blue.
  const std::pair<Vec2, Color4B> seen[] = {
      {{100, 100}, Color4B::RED},  {{113, 113}, Color4B::RED},  {{117, 117}, black},  // round
      {{193, 100}, Color4B::RED},  {{307, 100}, Color4B::RED},  {{192, 108}, black},  // with round ends
      {{125, 225}, faint},         {{225, 225}, faint},         {{197, 225}, Color4B::BLUE},
      {{203, 225}, Color4B::BLUE}, {{197, 197}, Color4B::BLUE},  // the corner is closed
      {{350, 200}, Color4B::RED},  {{370, 200}, Color4B::RED},   // all points have the last colour
  };
  for (auto& [place, color] : seen) EXPECT_COLOR(color, pixel(place.x, place.y)) << place.x << " " << place.y;
}

TEST_F(DrawNodeTest, ANodeDrawnTwiceInAFrameStandsInBothPlaces) {
  node->drawSolidRect({0, 0}, {10, 10}, red);
  // Visits one node twice in a frame with different transforms, so what the first visit queued
  // must survive the second.
  struct Twice : Node {
    void visit(Renderer* renderer, const Mat4& transform, unsigned) override {
      Mat4 aside;
      Mat4::createTranslation(Vec3(100, 0, 0), &aside);
      // The flag makes the node take over the given transform instead of keeping its last one.
      twice->visit(renderer, aside, TRANSFORM_CHANGED);
      twice->visit(renderer, transform, TRANSFORM_CHANGED);
    }
    using Node::visit;
    RefPtr<Node> twice;
  };
  auto drawer = RefPtr<Twice>::adopt(new Twice);
  // Takes a reference before the node leaves the scene, which would otherwise release it.
  drawer->twice = node;
  node->removeFromParent();
  scene->addChild(drawer);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(5, 5));
  EXPECT_COLOR(Color4B::RED, pixel(105, 5));
}
