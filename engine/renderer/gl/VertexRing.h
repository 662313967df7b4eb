// Brings new vertices to GL frame after frame without waiting for the frames before. They are written one set behind
// the other into pages that GL reads in place; only a change of the page asks how far GL has come.
//   ring.send(vertices, count);
//   ring.drawQuads(0, count / 4);   // of the last set, as often as wanted
// Vertices that seldom change are better off in a VertexStream.
#pragma once
#include <array>
#include <cstddef>
#include <optional>

#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/VertexStream.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

class VertexRing {
 public:
  void send(const PositionColorTexVertex* vertices, std::ptrdiff_t count);

  // Expect a set. One ring holds quads or triangles, not both.
  void drawTriangles(std::ptrdiff_t firstVertex, std::ptrdiff_t vertexCount);
  void drawQuads(std::ptrdiff_t first, std::ptrdiff_t count);

 private:
  struct Page {
    ~Page();
    void makeRoom(std::ptrdiff_t count);
    void waitUntilDrawn();

    std::optional<VertexStream> stream;
    PositionColorTexVertex* memory = nullptr;  // null: the driver maps nothing, and each set takes a page
    std::ptrdiff_t capacity = 0;               // of the memory, in vertices
    GLsync drawn = nullptr;                    // stands behind the last draw from it, once it is full
  };
  void append(const PositionColorTexVertex* vertices, std::ptrdiff_t count);  // to the current page
  Page& page(std::size_t ahead = 0) { return pages[(turn + ahead) % pages.size()]; }

  std::array<Page, 3> pages;  // GL is done with the one after the current
  std::size_t turn = 0;
  std::ptrdiff_t begin = 0, end = 0;  // of the last set, in the current page
};

}  // namespace engine
