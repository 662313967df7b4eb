/*
 * Keeps interleaved position, colour and texture coordinates in a GL buffer and draws them as
 * plain vertices or as indexed quads. Vertices arrive through update, which sends them only while
 * the stream is dirty, or are written straight into the memory that map returns. Either one
 * creates the buffer, and draws before that do nothing. Quad draws of all streams share one index
 * buffer, which grows to the highest quad asked for.
 */
#include "engine/renderer/gl/VertexStream.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "kit/surface.h"

namespace engine {

namespace {

constexpr unsigned attributeFlags =
    1u << VERTEX_ATTRIB_POSITION | 1u << VERTEX_ATTRIB_COLOR | 1u << VERTEX_ATTRIB_TEX_COORD;

}  // namespace

// All quads everywhere have the same indices, so one buffer serves all streams of a GL context. A stream may outlive
// that: the name of the buffer then belongs to nobody, or to another buffer of the next context.
class QuadIndices {
 public:
  // Only streams hold the indices strongly, so the buffer goes with the last of them. After a
  // change of context a new one is made, even if old streams still hold the former.
  static std::shared_ptr<QuadIndices> get() {
    static std::weak_ptr<QuadIndices> shared;
    auto indices = shared.lock();
    if (!indices || indices->context.expired()) shared = indices = std::make_shared<QuadIndices>();
    return indices;
  }

  QuadIndices() { glGenBuffers(1, &buffer); }
  ~QuadIndices() {
    if (!context.expired()) glDeleteBuffers(1, &buffer);
  }

  void draw(std::span<const QuadRange> ranges) {  // expects the array object of the draw, and a range at least
    // A quad takes 6 indices of 4 bytes, so quad 10 starts at byte 240.
    const auto offsetOf = [](std::ptrdiff_t quad) { return reinterpret_cast<const void*>(quad * 24); };
    // The software driver works through 1,023 indices at a time, and knows two triangles for a rectangle only where
    // that cuts no quad in half. So it gets pieces of 1,020, still in one call.
    constexpr std::ptrdiff_t piece = 170;
    // This relies on ascending ranges: the first one's start and the last one's end enclose them
    // all.
    const std::ptrdiff_t first = ranges.front().first, end = ranges.back().end();
    bind(end);
    // One call also draws the gaps between the ranges: {0, 10} and {20, 10} become 30 quads, or
    // 180 indices. That is harmless, since quads left out of the ranges cannot show.
    if (end - first <= piece || !Configuration::getInstance()->supportsMultiDraw())
      return glDrawElements(GL_TRIANGLES, int(end - first) * 6, GL_UNSIGNED_INT, offsetOf(first));

    counts.clear();
    offsets.clear();
    // A range of 400 quads becomes pieces of 170, 170 and 60, with 1020, 1020 and 360 indices.
    for (const QuadRange& range : ranges)
      for (std::ptrdiff_t quad = range.first; quad < range.end(); quad += piece) {
        counts.push_back(int(std::min(piece, range.end() - quad)) * 6);
        offsets.push_back(offsetOf(quad));
      }
    static const auto drawPieces = PFNGLMULTIDRAWELEMENTSEXTPROC(kit::glFunction("glMultiDrawElementsEXT"));
    drawPieces(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, offsets.data(), int(counts.size()));
  }

 private:
  void bind(std::ptrdiff_t quads) {
    // Bound even when nothing has to grow, because the draw call that follows reads from it.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    if (quads <= capacity) return;
    capacity = std::max<std::ptrdiff_t>({quads, capacity * 2, 1024});
    auto indices = std::make_unique_for_overwrite<std::uint32_t[]>(std::size_t(capacity) * 6);
    // Corners go 0, 1, 2 and 3, 2, 1, so quad 1 gets 4, 5, 6, 7, 6, 5. The values depend on the
    // quad's number alone, so refilling a larger buffer changes nothing for quads already in use.
    for (std::ptrdiff_t quad = 0; quad < capacity; ++quad)
      for (int corner = 0; corner < 6; ++corner)
        indices[std::size_t(quad * 6 + corner)] = std::uint32_t(quad * 4 + (corner < 3 ? corner : 6 - corner));
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, capacity * 24, indices.get(), GL_STATIC_DRAW);
  }

  std::weak_ptr<void> context = kit::holdContext();
  unsigned buffer = 0;
  std::ptrdiff_t capacity = 0;  // quads
  std::vector<int> counts;      // of the pieces of the last draw, kept for their memory
  std::vector<const void*> offsets;
};

namespace {

void countDraw(std::ptrdiff_t vertices) {
  auto renderer = Director::getInstance()->getRenderer();
  renderer->addBatchCount(1);
  renderer->addVertexCount(vertices);
}

}  // namespace

// Positions are floats, then come 4 bytes of colour and 8 of texture coordinates: the stride is 20
// for 2 and 24 for 3.
VertexStream::VertexStream(int positionSize) : positionSize(positionSize), stride(positionSize * 4 + 12) {}

VertexStream::~VertexStream() {
  GL::deleteVAO(array);
  if (buffer) glDeleteBuffers(1, &buffer);
}

void VertexStream::update(const void* vertices, std::ptrdiff_t count) {
  // An empty update leaves the stream dirty, so the next one with vertices still sends.
  if (!dirty || count <= 0) return;
  dirty = false;
  bindBuffer();
  std::ptrdiff_t size = count * stride;
  if (size > capacity) {
    // New storage loses the old contents, which is fine because the whole set is sent each time.
    capacity = std::max(size, capacity * 2);
    glBufferData(GL_ARRAY_BUFFER, capacity, nullptr, GL_DYNAMIC_DRAW);
  }
  glBufferSubData(GL_ARRAY_BUFFER, 0, size, vertices);
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  Director::getInstance()->getRenderer()->addSentVertexCount(count);
}

void* VertexStream::map(std::ptrdiff_t count) {
  if (!Configuration::getInstance()->supportsMappedBuffers()) return nullptr;
  static const auto bufferStorage = PFNGLBUFFERSTORAGEEXTPROC(kit::glFunction("glBufferStorageEXT"));
  static const auto mapRange = PFNGLMAPBUFFERRANGEEXTPROC(kit::glFunction("glMapBufferRange"));
  constexpr unsigned forGood = GL_MAP_WRITE_BIT_EXT | GL_MAP_PERSISTENT_BIT_EXT | GL_MAP_COHERENT_BIT_EXT;
  bindBuffer();
  capacity = count * stride;
  // Storage made this way cannot be resized. More room takes a new stream, as VertexRing's pages
  // do.
  bufferStorage(GL_ARRAY_BUFFER, capacity, nullptr, forGood);
  void* memory = mapRange(GL_ARRAY_BUFFER, 0, capacity, forGood);
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  return memory;
}

void VertexStream::bindBuffer() {
  if (!buffer) {
    glGenBuffers(1, &buffer);
    array = GL::createVAO();
  }
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
}

void VertexStream::bind() {
  if (array)
    GL::bindVAO(array);
  else
    GL::enableVertexAttribs(attributeFlags);
  // An array object remembers the pointers, so they are set once. Without one they are set again
  // for each draw.
  if (array && pointed) return;

  // Enables every location up to the highest flag, so the three attributes must be the lowest
  // ones, without a gap.
  if (array)
    for (unsigned i = 0; attributeFlags >> i; ++i) glEnableVertexAttribArray(i);
  pointed = true;
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  auto offset = [&](int bytes) { return reinterpret_cast<const void*>(std::ptrdiff_t(bytes)); };
  glVertexAttribPointer(VERTEX_ATTRIB_POSITION, positionSize, GL_FLOAT, false, stride, offset(0));
  glVertexAttribPointer(VERTEX_ATTRIB_COLOR, 4, GL_UNSIGNED_BYTE, true, stride, offset(positionSize * 4));
  glVertexAttribPointer(VERTEX_ATTRIB_TEX_COORD, 2, GL_FLOAT, false, stride, offset(positionSize * 4 + 4));
  glBindBuffer(GL_ARRAY_BUFFER, 0);
}

void VertexStream::draw(unsigned mode, std::ptrdiff_t first, std::ptrdiff_t count) {
  if (!buffer || count <= 0) return;
  bind();
  glDrawArrays(mode, int(first), int(count));
  countDraw(count);
}

void VertexStream::drawQuads(std::ptrdiff_t first, std::ptrdiff_t count) {
  const QuadRange all = {first, count};
  drawShowingQuads({&all, 1}, count);
}

void VertexStream::drawShowingQuads(std::span<const QuadRange> showing, std::ptrdiff_t count) {
  if (!buffer || count <= 0) return;
  // Counted before the test for an empty list, so that hidden quads appear in the statistics too.
  countDraw(count * 6);
  if (showing.empty()) return;
  if (!quadIndices) quadIndices = QuadIndices::get();
  // The array object must be bound before the indices, because it stores the element buffer
  // binding.
  bind();
  quadIndices->draw(showing);
  if (!array) glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

}  // namespace engine
