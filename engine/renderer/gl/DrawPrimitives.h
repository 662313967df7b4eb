// Points, lines and simple shapes in one flat colour, drawn at once: call these from a CustomCommand's function, for
// debug pictures and the like. Shapes that stay belong into a DrawNode.
// The place is the director's model-view matrix; blending and texture stay as they are.
#pragma once
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {
class PointArray;
}

namespace engine::DrawPrimitives {

// ---- For all that follows ----
void drawColor4F(float r, float g, float b, float a);
void drawColor4B(unsigned char r, unsigned char g, unsigned char b, unsigned char a);
void setPointSize(float size);  // in points
void free();                    // lets the shader program go, until the next drawing

// ---- Points and lines ----
void drawPoint(const Vec2& point);
void drawPoints(const Vec2* points, unsigned count);
void drawLine(const Vec2& origin, const Vec2& destination);
void drawRect(const Vec2& origin, const Vec2& destination);
void drawPoly(const Vec2* points, unsigned count, bool closed);
void drawCircle(const Vec2& center, float radius, float angle, int segments, bool lineToCenter, float scaleX = 1,
                float scaleY = 1);
void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, int segments);
void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                     int segments);
void drawCardinalSpline(const PointArray* points, float tension, int segments);
void drawCatmullRom(const PointArray* points, int segments);

// ---- Filled: convex shapes ----
void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
void drawSolidPoly(const Vec2* points, unsigned count, const Color4F& color);
void drawSolidCircle(const Vec2& center, float radius, float angle, int segments, float scaleX = 1, float scaleY = 1);

}  // namespace engine::DrawPrimitives
