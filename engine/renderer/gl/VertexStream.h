// Vertices kept in a GL buffer between frames: whoever owns them in memory marks the stream when they change, and it is
// filled again before the next draw. Every draw counts itself in the statistics.
//   stream.update(vertices, count);   // in the draw step; sends nothing when nothing changed
//   stream.draw(GL_TRIANGLES, 0, count);
// Program, texture and blending are the caller's. Vertices that change every frame: drawVertices.h.
#pragma once
#include <cstddef>
#include <memory>
#include <span>

namespace engine {

class QuadIndices;

struct QuadRange {
  std::ptrdiff_t first, count;
  std::ptrdiff_t end() const { return first + count; }
};

class VertexStream {
 public:
  // 2: Position2DColorTexVertex; 3: PositionColorTexVertex.
  explicit VertexStream(int positionSize);
  ~VertexStream();
  VertexStream(const VertexStream&) = delete;
  VertexStream& operator=(const VertexStream&) = delete;

  void setDirty() { dirty = true; }
  bool isDirty() const { return dirty; }
  void update(const void* vertices, std::ptrdiff_t count);
  // In place of updates, once: room for so many vertices that GL reads where they are written. Whoever writes there
  // must know that GL is done with the old ones (VertexRing.h). Null where the driver has no such buffers.
  void* map(std::ptrdiff_t count);

  void draw(unsigned mode, std::ptrdiff_t first, std::ptrdiff_t count);
  // Four vertices a quad, in the order of PositionColorTexQuad; any number of them.
  void drawQuads(std::ptrdiff_t first, std::ptrdiff_t count);
  // Of `count` quads, which is what the statistics count, those that can show, in ascending order.
  void drawShowingQuads(std::span<const QuadRange> showing, std::ptrdiff_t count);

 private:
  void bindBuffer();
  void bind();

  int positionSize, stride;
  unsigned array = 0, buffer = 0;  // GL names, made by the first update; without array objects `array` stays 0
  std::ptrdiff_t capacity = 0;     // bytes in the buffer
  bool pointed = false;            // the array object knows where the attributes are
  bool dirty = true;
  std::shared_ptr<QuadIndices> quadIndices;  // null until quads are drawn
};

}  // namespace engine
