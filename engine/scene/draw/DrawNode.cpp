/*
 * Collects shapes as plain vertices in three lists, for triangles, points and lines, and hands
 * each list that isn't empty to the renderer as a command of its own. The draw… functions for
 * shapes break them down to corners and end in add(), which also widens the list's bounds and
 * marks its stream as changed. draw() only queues the commands with their transform. When one is
 * executed, it calls the pass bound to it in the constructor, and drawShapes() draws what the list
 * holds by then.
 */
#include "engine/scene/draw/DrawNode.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/curves.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

namespace {

const std::string pointProgramName = "ShaderPosition_uColor";
const std::string programName = "ShaderPositionLengthTextureColor";  // shows only what lies within the unit circle

// The vertex has no field for the place in the unit circle, so it travels as texture coordinates.
Tex2F toTexture(const Vec2& point) { return {point.x, point.y}; }
Vec2 normalOf(const Vec2& from, const Vec2& to) { return (to - from).getPerp().getNormalized(); }

}  // namespace

DrawNode* DrawNode::create() { return make<DrawNode>(); }
DrawNode::DrawNode()
    : triangles(this, &DrawNode::onDraw),
      points(this, &DrawNode::onDrawGLPoint),
      lines(this, &DrawNode::onDrawGLLine) {}
DrawNode::~DrawNode() = default;

bool DrawNode::init() {
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programName));
  return true;
}

// Bounds and stream must be reset along with the vertices: old bounds would keep counting shapes
// that are gone. The colour and size of points stay as they were.
void DrawNode::clear() {
  for (Shapes* shapes : {&triangles, &points, &lines}) {
    shapes->vertices.clear();
    shapes->bounds = {};
    shapes->stream.setDirty();
  }
}

void DrawNode::add(Shapes& shapes, const Vec2& position, const Color4B& color, const Vec2& edge) {
  shapes.vertices.push_back({position, color, toTexture(edge)});
  shapes.bounds.add({position.x, position.y, 0});
  shapes.stream.setDirty();
}

// ---- Points ----

void DrawNode::drawPoint(const Vec2& position, float size, const Color4F& color) {
  // Goes for the points that are already there too, since the size isn't kept in the vertices.
  pointSize = toInt(size);
  drawPoints(&position, 1, color);
}

void DrawNode::drawPoints(const Vec2* positions, unsigned count, const Color4F& color) {
  if (!positions) return;
  // Set even when count is 0, so such a call recolours the points already added.
  pointColor = color;
  for (unsigned i = 0; i < count; ++i) add(points, positions[i], Color4B(color));
}

// ---- Lines ----

void DrawNode::drawLine(const Vec2& origin, const Vec2& destination, const Color4F& color) {
  add(lines, origin, Color4B(color));
  add(lines, destination, Color4B(color));
}

void DrawNode::drawRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
  const Vec2 corners[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
  drawPoly(corners, 4, true, color);
}

// A closed outline of 4 corners gives 3 lines and a closing one, so 8 vertices: neighbouring lines
// share none. Nothing is drawn for null or for no corners, which also keeps count - 1 from
// wrapping around.
void DrawNode::drawPoly(const Vec2* corners, unsigned count, bool close, const Color4F& color) {
  if (!corners || !count) return;
  for (unsigned i = 0; i + 1 < count; ++i) drawLine(corners[i], corners[i + 1], color);
  if (close) drawLine(corners[count - 1], corners[0], color);
}

void DrawNode::drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter,
                          float scaleX, float scaleY, const Color4F& color) {
  auto around = circlePoints(center, radius, angle, toInt(segments), scaleX, scaleY);
  // The outline is closed, so with the centre at its end it runs from the last point to the centre
  // and from there to the first.
  if (lineToCenter && !around.empty()) around.push_back(center);
  drawPoly(around.data(), unsigned(around.size()), true, color);
}

void DrawNode::drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter,
                          const Color4F& color) {
  drawCircle(center, radius, angle, segments, lineToCenter, 1, 1, color);
}

void DrawNode::drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments,
                              const Color4F& color) {
  auto curve = quadBezierPoints(origin, control, destination, toInt(segments));
  drawPoly(curve.data(), unsigned(curve.size()), false, color);
}

void DrawNode::drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                               unsigned segments, const Color4F& color) {
  auto curve = cubicBezierPoints(origin, control1, control2, destination, toInt(segments));
  drawPoly(curve.data(), unsigned(curve.size()), false, color);
}

void DrawNode::drawCardinalSpline(PointArray* controls, float tension, unsigned segments, const Color4F& color) {
  auto curve = cardinalSplinePoints(controls, tension, toInt(segments));
  drawPoly(curve.data(), unsigned(curve.size()), false, color);
}

void DrawNode::drawCatmullRom(PointArray* controls, unsigned segments, const Color4F& color) {
  drawCardinalSpline(controls, 0.5f, segments, color);
}

// ---- Filled ----

void DrawNode::drawDot(const Vec2& position, float radius, const Color4F& color) {
  auto [x, y] = position;
  drawRect({x - radius, y - radius}, {x - radius, y + radius}, {x + radius, y + radius}, {x + radius, y - radius},
           color);
}

void DrawNode::drawRect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, const Color4F& color) {
  const Vec2* corners[] = {&p1, &p2, &p3, &p4};
  const Vec2 edges[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
  // Two triangles that share the diagonal from p1 to p3. The corners have to come in order around
  // the shape, or the two would overlap.
  for (int i : {0, 1, 2, 0, 2, 3}) add(triangles, *corners[i], Color4B(color), edges[i]);
}

// Three quads in a row: a cap at `to`, the body and a cap at `from`. From (0, 0) to (10, 0) with
// radius 2, `back` is (-1, 0), so the caps reach to x = 12 and x = -2, and the body fills 0 to 10.
void DrawNode::drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color) {
  Vec2 side = normalOf(from, to), back = side.getPerp();  // `back` leads from the end to the beginning
  // The same edge moves the corner away from the end and tells where it lies in the unit circle,
  // so the round cut fits the radius by itself.
  auto corner = [&](const Vec2& end, const Vec2& edge) { add(triangles, end + edge * radius, Color4B(color), edge); };
  auto quad = [&](const Vec2& a, const Vec2& edgeA, const Vec2& b, const Vec2& edgeB) {
    corner(a, edgeA + side);
    corner(a, edgeA - side);
    corner(b, edgeB - side);
    corner(a, edgeA + side);
    corner(b, edgeB + side);
    corner(b, edgeB - side);
  };
  // The outer corners of a cap have edges of length 1.41 and are cut off, which rounds it. In the
  // body the edges run from -side to side, never longer than 1, so nothing is cut there.
  quad(to, -back, to, {});
  quad(to, {}, from, {});
  quad(from, {}, from, back);
}

void DrawNode::drawPolygon(const Vec2* corners, int count, const Color4F& fillColor, float borderWidth,
                           const Color4F& borderColor) {
  if (!corners || count < 3) return;
  // A fan from the first corner: 5 corners give the triangles 0 1 2, 0 2 3 and 0 3 4. That fills
  // convex shapes only. Without an edge the vertices lie at the centre of the unit circle, so they
  // are shown whole.
  for (int i = 0; i + 2 < count; ++i)
    for (int corner : {0, i + 1, i + 2}) add(triangles, corners[corner], Color4B(fillColor));
  if (!(borderColor.a > 0 && borderWidth > 0)) return;

  // The borders of two sides meet on the line that halves their corner.
  auto side = [&](int i) { return normalOf(corners[i], corners[(i + 1) % count]); };
  // How far the border's corner lies from the polygon's. Where the sides meet at a right angle,
  // with normals (0, 1) and (1, 0), the dot product is 0 and the result (1, 1) * borderWidth, so
  // the border is as wide along both sides.
  auto reach = [&](int i) {
    // Adding count before the remainder keeps the index from going negative for corner 0, whose
    // side before it is the last.
    Vec2 before = side((i + count - 1) % count), after = side(i);
    return (before + after) / (before.dot(after) + 1) * borderWidth;
  };
  Vec2 reachHere = reach(0);
  // Each side gets a quad that reaches borderWidth to the inside and as far to the outside, so the
  // border is twice that wide. It comes after the fill in the same list and so lies on top of it.
  for (int i = 0; i < count; ++i) {
    int next = (i + 1) % count;
    Vec2 reachNext = reach(next), edge = side(i);
    Vec2 inner = corners[i] - reachHere, innerNext = corners[next] - reachNext;
    Vec2 outer = corners[i] + reachHere, outerNext = corners[next] + reachNext;
    Color4B color(borderColor);
    add(triangles, inner, color, -edge);
    add(triangles, innerNext, color, -edge);
    add(triangles, outerNext, color, edge);
    add(triangles, inner, color, -edge);
    add(triangles, outer, color, edge);
    add(triangles, outerNext, color, edge);
    // The next side begins with the very corner this one ended with, so no gap opens between them.
    reachHere = reachNext;
  }
}

void DrawNode::drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
  const Vec2 corners[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
  drawSolidPoly(corners, 4, color);
}

void DrawNode::drawSolidPoly(const Vec2* corners, unsigned count, const Color4F& color) {
  // A width of 0 makes drawPolygon() stop after the fill, so the empty border colour is never
  // used.
  drawPolygon(corners, toInt(count), color, 0, {});
}

void DrawNode::drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX,
                               float scaleY, const Color4F& color) {
  auto around = circlePoints(center, radius, angle, toInt(segments), scaleX, scaleY);
  // The check for empty also keeps size() - 1 from wrapping around.
  if (!around.empty()) drawSolidPoly(around.data(), unsigned(around.size()) - 1, color);  // the last is the first again
}

void DrawNode::drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, const Color4F& color) {
  drawSolidCircle(center, radius, angle, segments, 1, 1, color);
}

void DrawNode::drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color) {
  for (const Vec2* corner : {&p1, &p2, &p3}) add(triangles, *corner, Color4B(color));
}

// ---- Drawing ----

void DrawNode::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  for (Shapes* shapes : {&triangles, &points, &lines}) {
    if (shapes->vertices.empty()) continue;
    // Only the transform is kept in the command. The vertices are read from the node when it is
    // executed.
    shapes->command.init(globalZOrder, transform);
    renderer->addCommand(&shapes->command);
  }
}

// Runs while the renderer executes the command. The list is checked again, as it may have been
// cleared since draw() queued it.
void DrawNode::drawShapes(Shapes& shapes, GLProgram* program, const Mat4& transform, unsigned mode) {
  if (!program || shapes.vertices.empty()) return;
  const Mat4& projection = Director::getInstance()->getMatrix(Director::MatrixStackType::PROJECTION);
  // A point reaches beyond its place, by as many pixels as a game likes.
  if (mode != GL_POINTS && program->placesByModelView() && shapes.bounds.isBeside(projection * transform)) return;
  // Multiplied with white, the vertex colour comes out unchanged.
  if (program->asksForTexture())
    GL::bindTexture2D(Director::getInstance()->getTextureCache()->getWhiteTexture()->getName());
  GL::blendFunc(blendFunc.src, blendFunc.dst);
  // OpenGL sets uniforms on the program in use, so this comes before the transform is passed.
  program->use();
  program->setUniformsForBuiltins(transform);
  auto count = std::ptrdiff_t(shapes.vertices.size());
  shapes.stream.update(shapes.vertices.data(), count);
  shapes.stream.draw(mode, 0, count);
}

void DrawNode::onDraw(const Mat4& transform, unsigned) {
  // Only the triangles use the node's own program, so replacing that leaves points and lines as
  // they are.
  drawShapes(triangles, getGLProgram(), transform, GL_TRIANGLES);
}

void DrawNode::onDrawGLPoint(const Mat4& transform, unsigned) {
  GLProgram* program = GLProgramCache::getInstance()->getGLProgram(pointProgramName);
  if (!program) return;
  auto place = [program](const char* name) {
    auto* uniform = program->getUniform(name);
    // -1 is OpenGL's location for a uniform that a program doesn't have.
    return uniform ? uniform->location : -1;
  };
  auto [r, g, b, a] = pointColor;
  // Multiplied by alpha to fit the default blend function: (1, 0.5, 0, 0.5) becomes (0.5, 0.25, 0,
  // 0.5).
  program->setUniformLocationWith4f(place("u_color"), r * a, g * a, b * a, a);  // as the other program does itself
  program->setUniformLocationWith1f(place("u_pointSize"), float(pointSize));
  drawShapes(points, program, transform, GL_POINTS);
}

void DrawNode::onDrawGLLine(const Mat4& transform, unsigned) {
  // In pixels, whatever the node's scale. The width is global OpenGL state and is not set back
  // here.
  glLineWidth(2);
  drawShapes(lines, GLProgramCache::getInstance()->getGLProgram(programName), transform, GL_LINES);
}

}  // namespace engine
