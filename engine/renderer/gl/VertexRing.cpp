#include "engine/renderer/gl/VertexRing.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <utility>

namespace engine {

namespace {

// Asking GL makes its thread and ours wait for each other, which is a quarter of a small frame and nothing in a large
// one.
constexpr std::ptrdiff_t setsInAPage = 8, enoughForAPage = 40'000;  // vertices

}  // namespace

void VertexRing::send(const PositionColorTexVertex* vertices, std::ptrdiff_t count) {
  const bool full = end + count > page().capacity;
  Page& left = page();
  if (full) {
    ++turn, end = 0;
    page().makeRoom(count);
  }
  begin = std::exchange(end, end + count);
  if (!page().memory) {
    page().stream->setDirty();
    return page().stream->update(vertices, count);
  }
  std::copy_n(vertices, count, page().memory + begin);
  if (!full) return;
  // After the copy, which so runs beside GL's work on the frame before.
  if (left.memory) left.drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  page(1).waitUntilDrawn();
}

void VertexRing::drawTriangles(std::ptrdiff_t firstVertex, std::ptrdiff_t vertexCount) {
  page().stream->draw(GL_TRIANGLES, begin + firstVertex, vertexCount);
}

void VertexRing::drawQuads(std::ptrdiff_t first, std::ptrdiff_t count) {
  page().stream->drawQuads(begin / 4 + first, count);
}

// ---- Pages ----

VertexRing::Page::~Page() {
  if (drawn) glDeleteSync(drawn);
}

void VertexRing::Page::makeRoom(std::ptrdiff_t count) {
  const std::ptrdiff_t wanted = std::max(count, std::min(count * setsInAPage, enoughForAPage));
  if (stream && (!memory || wanted <= capacity)) return;
  capacity = std::max(wanted, capacity + capacity / 2);
  memory = static_cast<PositionColorTexVertex*>(stream.emplace(3).map(capacity));
  if (!memory) capacity = 0;
}

void VertexRing::Page::waitUntilDrawn() {
  if (!drawn) return;
  glClientWaitSync(drawn, GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
  glDeleteSync(std::exchange(drawn, nullptr));
}

}  // namespace engine
