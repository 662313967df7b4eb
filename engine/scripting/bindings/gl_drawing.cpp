// What scripts draw at once: cc.GLNode, whose handler runs while the renderer draws, and cc.DrawPrimitives, which such
// a handler calls.
#include "engine/foundation/math/PointArray.h"
#include "engine/renderer/gl/DrawPrimitives.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/host/GLNode.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Lets scripts draw by themselves, through a node class and a plain table of drawing functions. A
// script registers a function for a node with ScriptHandlerMgr under GL_NODE_DRAW, and that
// function calls the cc.DrawPrimitives rows. Rows that take lists of points first copy the Lua
// table into a vector of Vec2, by points() or, for splines, by Conv.
constexpr Row glNode[] = {
    told<&GLNode::create>("create"),
    told<[](GLNode& self, GLProgram* program) { self.setGLProgram(program); }>("setShaderProgram"),
    told<[](GLNode& self, const Handler& draw) {
      // The node and GL_NODE_DRAW together name the handler, and unregistering below must give the
      // same pair.
      ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, draw, HandlerType::GL_NODE_DRAW);
    }>("registerScriptDrawHandler")
        .takes("(function(transform: Mat4, flags: integer))"),
    told<[](GLNode& self) {
      ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&self, HandlerType::GL_NODE_DRAW);
    }>("unregisterScriptDrawHandler"),
};

// ---- Points ----

std::vector<Vec2> points(const Table& table, unsigned count) {  // argument 1
  std::vector<Vec2> result;
  // The error names argument 1, so a function that calls this must have the table first.
  if (!readPoints(table, count, result)) throw WrongArgument{1};
  return result;
}

// Serves both spline rows: drawCatmullRom fixes the tension at 0.5, and drawCardinalSpline takes
// it from the script.
void drawCardinalSpline(const Table& table, float tension, unsigned segments) {
  std::vector<Vec2> points;
  // Unlike points(), this draws nothing and raises no error for a table that cannot be read. An
  // empty one also stops here, before the spline would get no control points.
  if (!Conv<std::vector<Vec2>>::read(table.L, table.index, points) || points.empty()) return;
  // Created for 0 points, as setControlPoints brings the whole list.
  PointArray* array = PointArray::create(0);
  array->setControlPoints(points);
  DrawPrimitives::drawCardinalSpline(array, tension, toInt(segments));
}

// ---- Functions ----

constexpr Row drawPrimitives[] = {
    told<&DrawPrimitives::drawPoint>("drawPoint"),
    told<[](const Table& table, unsigned count) { DrawPrimitives::drawPoints(points(table, count).data(), count); }>(
        "drawPoints")
        .takes("(points: list of Vec2, count: integer)"),
    told<&DrawPrimitives::drawLine>("drawLine"),
    told<&DrawPrimitives::drawRect>("drawRect"),
    told<&DrawPrimitives::drawSolidRect>("drawSolidRect"),
    told<[](const Table& table, unsigned count, bool closed) {
      // The vector is a temporary that lives until the end of this statement, so its data holds
      // during the draw and no longer.
      DrawPrimitives::drawPoly(points(table, count).data(), count, closed);
    }>("drawPoly")
        .takes("(points: list of Vec2, count: integer, closed: boolean)")
        .says("ccDrawPoly"),
    told<[](const Table& table, unsigned count, const Color4F& color) {
      DrawPrimitives::drawSolidPoly(points(table, count).data(), count, color);
    }>("drawSolidPoly")
        .takes("(points: list of Vec2, count: integer, color: Color4F)"),
    told<[](const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter, float scaleX,
            float scaleY) {
      // The 1, 1 after the lambda are the scales for a script that leaves them out.
      DrawPrimitives::drawCircle(center, radius, angle, toInt(segments), lineToCenter, scaleX, scaleY);
    },
         1, 1>("drawCircle"),
    told<[](const Vec2& center, float radius, float angle, unsigned segments, float scaleX, float scaleY) {
      DrawPrimitives::drawSolidCircle(center, radius, angle, toInt(segments), scaleX, scaleY);
    },
         1, 1>("drawSolidCircle"),
    told<&DrawPrimitives::drawQuadBezier>("drawQuadBezier"),
    told<&DrawPrimitives::drawCubicBezier>("drawCubicBezier"),
    told<[](const Table& table, unsigned segments) { drawCardinalSpline(table, 0.5f, segments); }>("drawCatmullRom")
        .takes("(points: list of Vec2, segments: integer)"),
    told<&drawCardinalSpline>("drawCardinalSpline").takes("(points: list of Vec2, tension: number, segments: integer)"),
    told<&DrawPrimitives::drawColor4B>("drawColor4B"),
    told<&DrawPrimitives::drawColor4F>("drawColor4F"),
    told<&DrawPrimitives::setPointSize>("setPointSize"),
};

}  // namespace

void bindGLDrawing(lua_State* L) {
  bindClass<GLNode>(L, "cc.GLNode", "cc.Node", glNode);
  // These functions belong to no object, hence a plain table and not a class.
  bindPlain(L, "cc.DrawPrimitives", drawPrimitives);
}

}  // namespace engine::script
