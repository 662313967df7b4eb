/*
 * Draws simple shapes at once in one flat colour. Each function turns its arguments into a list of
 * points and passes it to draw(), which fetches the shader program on first use, sends the colour
 * and hands the points to drawVertices. Colour, point size and program are shared by all calls, so
 * a colour or size has to be set before the drawing it is meant for, and it stays until the next
 * change. Solid rectangles and polygons bring their own colour instead.
 */
#include "engine/renderer/gl/DrawPrimitives.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/curves.h"
#include "engine/renderer/gl/drawVertices.h"

namespace engine::DrawPrimitives {

namespace {

RefPtr<GLProgram> program;  // null until something is drawn
// Both belong to the program above and are read again whenever draw() has to fetch it, as after
// free().
int colorLocation = -1, pointSizeLocation = -1;
Color4F currentColor = {1, 1, 1, 1};
float pointSize = 1;

// The default argument is evaluated at each call, so a shape gets the colour that is current when
// it is drawn.
void draw(unsigned mode, const Vec2* points, std::size_t count, const Color4F& color = currentColor) {
  // An empty curve or list ends here, before a program is fetched for it.
  if (!points || !count) return;
  if (!program) {
    program = GLProgramCache::getInstance()->getGLProgram("ShaderPosition_uColor");
    if (!program) return;
    colorLocation = program->getUniformLocation("u_color");
    pointSizeLocation = program->getUniformLocation("u_pointSize");
  }
  // Passes the address of the first component, so r, g, b and a must lie next to each other as
  // four floats.
  program->setUniformLocationWith4fv(colorLocation, &color.r, 1);
  if (mode == GL_POINTS) program->setUniformLocationWith1f(pointSizeLocation, pointSize);
  drawVertices({.program = program,
                .attributes = {{VERTEX_ATTRIB_POSITION, points}},
                .mode = mode,
                .ranges = {{0, int(count)}}});
}

void drawStrip(const std::vector<Vec2>& points) { draw(GL_LINE_STRIP, points.data(), points.size()); }

}  // namespace

void drawColor4F(float r, float g, float b, float a) { currentColor = {r, g, b, a}; }
void drawColor4B(unsigned char r, unsigned char g, unsigned char b, unsigned char a) {
  currentColor = Color4F(Color4B(r, g, b, a));
}
// Stored in pixels: size 4 at a scale factor of 2 gives 8. The factor is read here, so a later
// change of it needs a new call.
void setPointSize(float size) { pointSize = size * Director::getInstance()->getContentScaleFactor(); }
void free() { program = nullptr; }

void drawPoint(const Vec2& point) { draw(GL_POINTS, &point, 1); }
void drawPoints(const Vec2* points, unsigned count) { draw(GL_POINTS, points, count); }

void drawLine(const Vec2& origin, const Vec2& destination) {
  const Vec2 points[] = {origin, destination};
  draw(GL_LINES, points, 2);
}

// The two points are opposite corners, and each edge is a draw of its own: (0,0) and (4,2) give
// the edges to (4,0), (4,2), (0,2) and back to (0,0).
void drawRect(const Vec2& origin, const Vec2& destination) {
  drawLine(origin, {destination.x, origin.y});
  drawLine({destination.x, origin.y}, destination);
  drawLine(destination, {origin.x, destination.y});
  drawLine({origin.x, destination.y}, origin);
}

void drawPoly(const Vec2* points, unsigned count, bool closed) {
  // A loop adds the edge from the last point to the first, so callers need not repeat the first
  // point.
  draw(closed ? GL_LINE_LOOP : GL_LINE_STRIP, points, count);
}

void drawCircle(const Vec2& center, float radius, float angle, int segments, bool lineToCenter, float scaleX,
                float scaleY) {
  auto points = circlePoints(center, radius, angle, segments, scaleX, scaleY);
  // The strip runs on from the last point of the outline to the centre. Without the check, an
  // empty outline would become a lone centre point.
  if (lineToCenter && !points.empty()) points.push_back(center);
  drawStrip(points);
}

void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, int segments) {
  drawStrip(quadBezierPoints(origin, control, destination, segments));
}

void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                     int segments) {
  drawStrip(cubicBezierPoints(origin, control1, control2, destination, segments));
}

void drawCardinalSpline(const PointArray* points, float tension, int segments) {
  drawStrip(cardinalSplinePoints(points, tension, segments));
}

// A Catmull-Rom spline is the cardinal spline with tension 0.5.
void drawCatmullRom(const PointArray* points, int segments) { drawCardinalSpline(points, 0.5f, segments); }

void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
  // The corners go round the outline, so the fan splits into the triangles 0-1-2 and 0-2-3.
  const Vec2 corners[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
  drawSolidPoly(corners, 4, color);
}

void drawSolidPoly(const Vec2* points, unsigned count, const Color4F& color) {
  // All triangles share the first point: 5 points make 3 triangles. In a shape that is not convex
  // they could cover ground outside the outline.
  draw(GL_TRIANGLE_FAN, points, count, color);
}

void drawSolidCircle(const Vec2& center, float radius, float angle, int segments, float scaleX, float scaleY) {
  auto points = circlePoints(center, radius, angle, segments, scaleX, scaleY);
  // No colour is passed, so this fill uses the one from drawColor4F or drawColor4B.
  draw(GL_TRIANGLE_FAN, points.data(), points.size());
}

}  // namespace engine::DrawPrimitives
