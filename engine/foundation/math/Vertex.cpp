#include "engine/foundation/math/Vertex.h"

#include <cmath>
#include <utility>

namespace engine {

PositionColorTexQuad cellQuad(const Rect& place, const Rect& cell, const Size& texture, const Color4B& color) {
  float left = cell.origin.x / texture.width, right = left + cell.size.width / texture.width;
  float top = cell.origin.y / texture.height, bottom = top + cell.size.height / texture.height;
  return {.topLeft = {{place.getMinX(), place.getMaxY(), 0}, color, {left, top}},
          .bottomLeft = {{place.getMinX(), place.getMinY(), 0}, color, {left, bottom}},
          .topRight = {{place.getMaxX(), place.getMaxY(), 0}, color, {right, top}},
          .bottomRight = {{place.getMaxX(), place.getMinY(), 0}, color, {right, bottom}}};
}

// Where on A-B (0 at A, 1 at B) the line E-F crosses it; false when they never meet.
static bool vertexLineIntersect(const Vec2& a, Vec2 b, Vec2 e, Vec2 f, float* t) {
  if (a == b || e == f) return false;
  b = b - a;
  e = e - a;
  f = f - a;
  float length = b.length();
  float cosine = b.x / length, sine = b.y / length;
  auto turned = [cosine, sine](const Vec2& p) {  // as seen with A at the origin and B to its right
    return Vec2(p.x * cosine + p.y * sine, p.y * cosine - p.x * sine);
  };
  e = turned(e);
  f = turned(f);
  if (e.y == f.y) return false;
  *t = (f.x + (e.x - f.x) * f.y / (f.y - e.y)) / length;
  return true;
}

// The direction of the stroke's width at a point.
static Vec2 widthDirection(const Vec2* points, unsigned i, unsigned end) {
  const Vec2& here = points[i];
  if (i == 0) return (here - points[1]).getNormalized().getPerp();
  if (i == end - 1) return (points[i - 1] - here).getNormalized().getPerp();
  Vec2 before = (points[i - 1] - here).getNormalized(), after = (points[i + 1] - here).getNormalized();
  Vec2 middle = ((after + before) * 0.5f).getNormalized();
  float angle = std::acos(after.dot(before));
  if (angle < 1.2217305f) return middle.getPerp();                   // 70 degrees: a sharp bend
  if (angle < 2.9670596f) return middle;                             // 170 degrees
  return (points[i + 1] - points[i - 1]).getNormalized().getPerp();  // nearly straight, or not a number
}

void vertexLineToPolygon(const Vec2* points, float stroke, Vec2* vertices, unsigned offset, unsigned count) {
  unsigned end = offset + count;
  if (end <= 1) return;
  float half = stroke * 0.5f;
  for (unsigned i = offset; i < end; ++i) {
    Vec2 side = widthDirection(points, i, end) * half;
    vertices[2 * i] = points[i] + side;
    vertices[2 * i + 1] = points[i] - side;
  }

  // Neighbouring pairs that lie crosswise would twist the strip.
  for (unsigned i = offset > 0 ? offset - 1 : 0; i + 1 < end; ++i) {
    Vec2* pair = vertices + 2 * i;
    float t;
    if (!vertexLineIntersect(pair[0], pair[3], pair[1], pair[2], &t) || t < 0 || t > 1) std::swap(pair[2], pair[3]);
  }
}

}  // namespace engine
