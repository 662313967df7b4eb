// The classes of engine/scene/draw.
#include "engine/foundation/math/PointArray.h"
#include "engine/scene/draw/DrawNode.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/blending.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Where a shape has two forms, they differ in the number of arguments: drawRect takes 5 or 3,
// drawCircle 8 or 6, drawSolidCircle 7 or 5. The colour comes last in each of these, after the
// optional pair of floats for the circles.
constexpr Row drawNode[] = {
    st<&DrawNode::create>("create"),
    fn<&DrawNode::clear>("clear"),
    setBlendFunc<DrawNode>,
    fn<&DrawNode::drawPoint>("drawPoint"),
    fn<&DrawNode::drawLine>("drawLine"),
    over<as<void(const Vec2&, const Vec2&, const Vec2&, const Vec2&, const Color4F&)>(&DrawNode::drawRect),
         as<void(const Vec2&, const Vec2&, const Color4F&)>(&DrawNode::drawRect)>("drawRect", 3),
    over<as<void(const Vec2&, float, float, unsigned, bool, const Color4F&)>(&DrawNode::drawCircle),
         as<void(const Vec2&, float, float, unsigned, bool, float, float, const Color4F&)>(&DrawNode::drawCircle)>(
        "drawCircle", 8),
    fn<&DrawNode::drawQuadBezier>("drawQuadBezier"),
    fn<&DrawNode::drawCubicBezier>("drawCubicBezier"),
    fn<&DrawNode::drawDot>("drawDot"),
    fn<&DrawNode::drawSegment>("drawSegment"),
    fn<&DrawNode::drawSolidRect>("drawSolidRect"),
    over<as<void(const Vec2&, float, float, unsigned, const Color4F&)>(&DrawNode::drawSolidCircle),
         as<void(const Vec2&, float, float, unsigned, float, float, const Color4F&)>(&DrawNode::drawSolidCircle)>(
        "drawSolidCircle", 7),
    fn<&DrawNode::drawTriangle>("drawTriangle"),
    fn<&DrawNode::onDraw>("onDraw"),
    fn<&DrawNode::onDrawGLPoint>("onDrawGLPoint"),
    fn<&DrawNode::onDrawGLLine>("onDrawGLLine"),
};

// ---- Points come in a table, with their count ----

using Points = std::vector<Vec2>;

// False when the table has fewer than the script says. A count of 0 is refused like a wrong number of arguments.
bool read(const Table& table, unsigned count, Points& points) {
  // Thrown before the table is looked at, so the drawing methods behind the four callers never get
  // a count of 0.
  if (count == 0) throw WrongCount();
  // With 4 points in the table and a count of 5 the result is false, and the callers then draw
  // nothing.
  return readPoints(table, count, points);
}
// The engine's spline methods want a PointArray where the others take a pointer and a count. It
// starts with a capacity of 0 because setControlPoints brings the whole list at once. Callers rule
// out an empty list first.
PointArray* toArray(const Points& points) {
  PointArray* array = PointArray::create(0);
  array->setControlPoints(points);
  return array;
}

// Where a row takes a count, the points are declared inside the if, so the vector behind data()
// lives until the drawing call returns.
constexpr Row drawNodeForScripts[] = {
    quiet<[](DrawNode& self, const Table& table, Lax<unsigned> count, const Color4F& color) {
      if (Points points; read(table, count, points)) self.drawPoints(points.data(), count, color);
    }>("drawPoints")
        .takes("(points: list of Vec2, count: integer, color: Color4F)"),
    quiet<[](DrawNode& self, const Table& table, Lax<unsigned> count, bool closed, const Color4F& color) {
      if (Points points; read(table, count, points)) self.drawPoly(points.data(), count, closed, color);
    }>("drawPoly")
        .takes("(points: list of Vec2, count: integer, closed: boolean, color: Color4F)"),
    quiet<[](DrawNode& self, const Points& points, float tension, unsigned segments, const Color4F& color) {
      // The spline rows take no count and use the whole table. An empty list draws nothing and
      // raises no error here, unlike a count of 0 in the other rows.
      if (!points.empty()) self.drawCardinalSpline(toArray(points), tension, segments, color);
    }>("drawCardinalSpline"),
    quiet<[](DrawNode& self, const Points& points, unsigned segments, const Color4F& color) {
      // No tension is passed, since a Catmull-Rom curve is a cardinal spline whose tension is
      // fixed.
      if (!points.empty()) self.drawCatmullRom(toArray(points), segments, color);
    }>("drawCatmullRom"),
    own<[](DrawNode& self, const Table& table, Lax<unsigned> count, const Color4F& fill, Lax<float> width,
           const Color4F& border) {
      // This method alone gets its count through toInt; the other three hand on the unsigned
      // value.
      if (Points points; read(table, count, points)) self.drawPolygon(points.data(), toInt(count), fill, width, border);
    }>("drawPolygon", 5)
        .takes("(points: list of Vec2, count: integer, fill: Color4F, borderWidth: number, border: Color4F)"),
    quiet<[](DrawNode& self, const Table& table, Lax<unsigned> count, const Color4F& color) {
      if (Points points; read(table, count, points)) self.drawSolidPoly(points.data(), count, color);
    }>("drawSolidPoly")
        .takes("(points: list of Vec2, count: integer, color: Color4F)"),
};

}  // namespace

void bindSceneDraw(lua_State* L) {
  // Builds on cc.Node, which bindSceneCore binds, so that function has to run first.
  bindClass<DrawNode>(L, "cc.DrawNode", "cc.Node", drawNode);
  // Follows bindClass because it extends the same type. The two tables share no names.
  addRows(L, typeOf<DrawNode>, drawNodeForScripts);
}

}  // namespace engine::script
