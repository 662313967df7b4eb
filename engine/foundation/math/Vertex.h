// The vertex and quad records that go to OpenGL as they stand in memory.
#pragma once
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Vec3.h"

namespace engine {

struct Tex2F {
  float u = 0, v = 0;
  constexpr bool operator==(const Tex2F&) const = default;
};

struct PositionColorTexVertex {
  Vec3 position;
  Color4B color;
  Tex2F texCoords;
};
static_assert(sizeof(PositionColorTexVertex) == 24);

struct PositionColorTexQuad {  // its triangles: (topLeft, bottomLeft, topRight), (bottomRight, topRight, bottomLeft)
  PositionColorTexVertex topLeft, bottomLeft, topRight, bottomRight;
};
static_assert(sizeof(PositionColorTexQuad) == 96);

// Shows one cell of a texture, such as a letter. `place` in the node; `cell` and `texture` in one unit, the cell from
// the texture's upper left corner.
PositionColorTexQuad cellQuad(const Rect& place, const Rect& cell, const Size& texture, const Color4B& color);

struct Position2DColorTexVertex {  // flat shapes
  Vec2 position;
  Color4B color;
  Tex2F texCoords;
};
static_assert(sizeof(Position2DColorTexVertex) == 20);

// Two vertices for each point of a line, half the stroke to either side: a triangle strip. Computes `count` points from
// `offset` on.
void vertexLineToPolygon(const Vec2* points, float stroke, Vec2* vertices, unsigned offset, unsigned count);

}  // namespace engine
