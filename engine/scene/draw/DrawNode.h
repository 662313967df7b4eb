// Points, lines and filled shapes that stay until clear(): each draw… function adds to what there is. However many they
// are, they cost three draw calls at most. Points share one colour and size.
#pragma once
#include <vector>

#include "engine/foundation/math/Bounds.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/VertexStream.h"
#include "engine/renderer/queue/RenderCommand.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class PointArray;

class DrawNode : public Node, public BlendProtocol {
 public:
  static DrawNode* create();
  DrawNode();
  ~DrawNode() override;
  bool init() override;
  void clear();

  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setBlendFunc(const BlendFunc& value) override { blendFunc = value; }

  // ---- Points: the last size (in pixels) and colour count for all of them ----
  void drawPoint(const Vec2& position, float pointSize, const Color4F& color);
  void drawPoints(const Vec2* positions, unsigned count, const Color4F& color);

  // ---- Lines ----
  void drawLine(const Vec2& origin, const Vec2& destination, const Color4F& color);
  void drawRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
  void drawPoly(const Vec2* points, unsigned count, bool close, const Color4F& color);
  // Angles are in radians.
  void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter, float scaleX,
                  float scaleY, const Color4F& color);
  void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter,
                  const Color4F& color);
  void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments,
                      const Color4F& color);
  void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                       unsigned segments, const Color4F& color);
  void drawCardinalSpline(PointArray* points, float tension, unsigned segments, const Color4F& color);
  void drawCatmullRom(PointArray* points, unsigned segments, const Color4F& color);

  // ---- Filled: convex shapes ----
  void drawDot(const Vec2& position, float radius, const Color4F& color);
  // The ellipse within the four corners.
  void drawRect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, const Color4F& color);
  void drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color);  // with round ends
  void drawPolygon(const Vec2* vertices, int count, const Color4F& fillColor, float borderWidth,
                   const Color4F& borderColor);
  void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
  void drawSolidPoly(const Vec2* points, unsigned count, const Color4F& color);
  void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX, float scaleY,
                       const Color4F& color);
  void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, const Color4F& color);
  void drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color);

  // ---- Drawing: the three passes, each at once ----
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;
  void onDraw(const Mat4& transform, unsigned flags);
  void onDrawGLPoint(const Mat4& transform, unsigned flags);
  void onDrawGLLine(const Mat4& transform, unsigned flags);

 private:
  using DrawPass = void (DrawNode::*)(const Mat4&, unsigned);
  class Command : public RenderCommand {
   public:
    Command(DrawNode* node, DrawPass pass) : RenderCommand(Type::CUSTOM), node(node), pass(pass) {}
    void init(float globalOrder, const Mat4& value) {
      start(globalOrder);
      transform = value;
    }
    void execute() override { (node->*pass)(transform, 0); }

   protected:
    std::unique_ptr<RenderCommand> copy() const override { return std::make_unique<Command>(*this); }

   private:
    DrawNode* node;
    DrawPass pass;
    Mat4 transform;
  };
  struct Shapes {
    Shapes(DrawNode* node, DrawPass pass) : command(node, pass) {}
    std::vector<Position2DColorTexVertex> vertices;
    Bounds bounds;  // of the vertices
    VertexStream stream{2};
    Command command;
  };
  // `edge` is where the vertex lies in the unit circle that its triangle is cut to.
  void add(Shapes& shapes, const Vec2& position, const Color4B& color, const Vec2& edge = {});
  void drawShapes(Shapes& shapes, GLProgram* program, const Mat4& transform, unsigned mode);

  BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
  Shapes triangles, points, lines;
  Color4F pointColor{1, 1, 1, 1};
  int pointSize = 1;
};

}  // namespace engine
