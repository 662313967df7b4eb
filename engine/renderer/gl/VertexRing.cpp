#include "engine/renderer/gl/VertexRing.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <utility>

#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"

namespace engine {

namespace {

// Asking GL makes its thread and ours wait for each other, which is a quarter of a small frame and nothing in a large
// one.
constexpr std::ptrdiff_t setsInAPage = 8, enoughForAPage = 40'000;  // vertices

}  // namespace

void VertexRing::send(const PositionColorTexVertex* vertices, std::ptrdiff_t count) {
  if (end + count <= page().capacity) return append(vertices, count);
  Page& full = page();
  ++turn;
  end = 0;
  page().makeRoom(count);
  append(vertices, count);  // first, so that the copy runs beside GL's work on the frame before
  if (full.memory) full.drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  page(1).waitUntilDrawn();
}

void VertexRing::append(const PositionColorTexVertex* vertices, std::ptrdiff_t count) {
  begin = std::exchange(end, end + count);
  if (page().memory) {
    std::copy_n(vertices, count, page().memory + begin);
    Director::getInstance()->getRenderer()->addSentVertexCount(count);
  } else {
    page().stream->setDirty();
    page().stream->update(vertices, count);
  }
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
