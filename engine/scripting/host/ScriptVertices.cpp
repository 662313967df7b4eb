#include "engine/scripting/host/ScriptVertices.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

constexpr int longestStride = 2048;  // GL may refuse more, and would then keep an older place to read from

int bytesOf(unsigned type) {  // of an attribute's component; 0 for what is no type
  switch (type) {
    case GL_BYTE:
    case GL_UNSIGNED_BYTE:
      return 1;
    case GL_SHORT:
    case GL_UNSIGNED_SHORT:
      return 2;
    case GL_FLOAT:
    case GL_FIXED:
      return 4;
    default:
      return 0;
  }
}

template <class Index>
std::vector<std::uint8_t> pack(std::span<const unsigned> indices) {
  std::vector<std::uint8_t> bytes(indices.size() * sizeof(Index));
  for (std::size_t i = 0; i < indices.size(); ++i) {
    const auto index = Index(indices[i]);
    std::memcpy(&bytes[i * sizeof index], &index, sizeof index);
  }
  return bytes;
}
template <class Index>
std::int64_t highest(std::span<const std::uint8_t> bytes) {
  Index result = 0;
  for (std::size_t i = 0; i < bytes.size(); i += sizeof(Index)) {
    Index index;
    std::memcpy(&index, &bytes[i], sizeof index);
    result = std::max(result, index);
  }
  return result;
}
const struct IndexKind {
  unsigned type;
  int size;
  std::vector<std::uint8_t> (*pack)(std::span<const unsigned>);
  std::int64_t (*highest)(std::span<const std::uint8_t>);
} indexKinds[] = {
    {GL_UNSIGNED_BYTE, 1, pack<std::uint8_t>, highest<std::uint8_t>},
    {GL_UNSIGNED_SHORT, 2, pack<std::uint16_t>, highest<std::uint16_t>},
    {GL_UNSIGNED_INT, 4, pack<std::uint32_t>, highest<std::uint32_t>},
};

}  // namespace

// ---- Buffers ----

unsigned ScriptVertices::createBuffer() {
  unsigned name = 0;
  glGenBuffers(1, &name);
  buffers[name] = std::make_shared<Buffer>(Buffer{name, {}, GL_STATIC_DRAW});
  return name;
}

void ScriptVertices::bindBuffer(unsigned target, unsigned name) {
  if (name && !buffers.contains(name)) {
    if (glIsBuffer(name)) throw std::runtime_error("this buffer belongs to the engine");
    buffers[name] = std::make_shared<Buffer>(Buffer{name, {}, GL_STATIC_DRAW});
  }
  GL::bindVAO(0);
  glBindBuffer(target, name);
  glBindBuffer(target, 0);  // from now on GL knows it as a buffer
  if (target == GL_ARRAY_BUFFER) arrayBuffer = name ? buffers[name] : nullptr;
  if (target == GL_ELEMENT_ARRAY_BUFFER) elementBuffer = name ? buffers[name] : nullptr;
}

void ScriptVertices::deleteBuffer(unsigned name) {
  const auto found = buffers.find(name);
  if (found == buffers.end()) return;
  for (auto* binding : {&arrayBuffer, &elementBuffer})
    if (*binding == found->second) *binding = nullptr;
  for (Attribute& attribute : attributes)
    if (attribute.buffer == found->second) attribute.buffer = nullptr;
  buffers.erase(found);
  glDeleteBuffers(1, &name);
}

ScriptVertices::Buffer* ScriptVertices::bound(unsigned target) {
  return target == GL_ARRAY_BUFFER           ? arrayBuffer.get()
         : target == GL_ELEMENT_ARRAY_BUFFER ? elementBuffer.get()
                                             : nullptr;
}

void ScriptVertices::setData(unsigned target, std::span<const float> values, unsigned usage) {
  Buffer* buffer = bound(target);
  const bool good = usage == GL_STATIC_DRAW || usage == GL_DYNAMIC_DRAW || usage == GL_STREAM_DRAW;
  GL::bindVAO(0);
  if (buffer) glBindBuffer(target, buffer->name);
  glBufferData(target, GLsizeiptr(good ? values.size_bytes() : 0), values.data(), usage);  // GL notes what is wrong
  if (!buffer) return;
  glBindBuffer(target, 0);
  const auto first = reinterpret_cast<const std::uint8_t*>(values.data());
  buffer->bytes.assign(first, first + (good ? values.size_bytes() : 0));
  if (good) buffer->usage = usage;
}

void ScriptVertices::replaceData(unsigned target, std::int64_t firstByte, std::span<const float> values) {
  Buffer* buffer = bound(target);
  GL::bindVAO(0);
  if (buffer) glBindBuffer(target, buffer->name);
  glBufferSubData(target, GLintptr(firstByte), GLsizeiptr(values.size_bytes()), values.data());
  if (!buffer) return;
  glBindBuffer(target, 0);
  const bool fits = firstByte >= 0 && firstByte + std::int64_t(values.size_bytes()) <= std::ssize(buffer->bytes);
  if (fits && !values.empty()) std::memcpy(&buffer->bytes[std::size_t(firstByte)], values.data(), values.size_bytes());
}

void ScriptVertices::reach(Buffer& buffer, std::int64_t bytes) {
  if (bytes <= std::ssize(buffer.bytes)) return;
  if (bytes > mostBytes) throw std::runtime_error("this would read far past the end of a buffer");
  buffer.bytes.resize(std::size_t(bytes));
  glBindBuffer(GL_ARRAY_BUFFER, buffer.name);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes), buffer.bytes.data(), buffer.usage);
  glBindBuffer(GL_ARRAY_BUFFER, 0);
}

// ---- Attributes ----

void ScriptVertices::enable(unsigned index, bool on) {
  if (index >= most)
    glEnableVertexAttribArray(~0u);  // GL notes the mistake
  else if (on)
    enabled |= 1u << index;
  else
    enabled &= ~(1u << index);
}

bool ScriptVertices::set(unsigned index, const Attribute& a) {
  const bool good = index < most && a.size >= 1 && a.size <= 4 && bytesOf(a.type) && a.stride >= 0 &&
                    a.stride <= longestStride && a.offset >= 0 && a.offset <= mostBytes;
  if (good) attributes[index] = a;
  return good;
}

void ScriptVertices::point(unsigned index, int size, unsigned type, bool normalized, int stride, std::int64_t offset) {
  if (!arrayBuffer) throw std::runtime_error("no array buffer is bound");
  if (offset < 0 || offset > mostBytes) throw std::runtime_error("the offset lies outside of every buffer");
  if (!set(index, {arrayBuffer, nullptr, size, type, normalized, stride, offset}))
    glVertexAttribPointer(index, size, type, normalized, stride, nullptr);  // GL notes the mistake
}

void ScriptVertices::take(const GLProgramState& state, bool enable) {
  unsigned flags = 0;
  for (const auto& pointer : state.getVertexAttribPointers()) {
    if (!pointer.enabled) continue;
    const auto offset = pointer.values ? 0 : reinterpret_cast<std::intptr_t>(pointer.pointer);
    const bool good =
        set(pointer.attribute.index, {pointer.values ? nullptr : arrayBuffer, pointer.values, pointer.size,
                                      pointer.type, pointer.normalized, pointer.stride, offset});
    if (good) flags |= 1u << pointer.attribute.index;
  }
  if (enable && flags) enabled = flags;
}

// ---- Drawing ----

void ScriptVertices::show(std::int64_t vertices) {
  if (vertices > mostVertices) throw std::runtime_error("these are too many vertices");
  GL::bindVAO(0);
  unsigned readable = 0;  // the others give every vertex the same value, as GL does for what is not enabled
  for (unsigned i = 0; i < most; ++i) {
    const Attribute& a = attributes[i];
    if (!(enabled >> i & 1) || !(a.buffer || a.values) || vertices <= 0) continue;
    const int size = a.size * bytesOf(a.type);
    const std::int64_t end = a.offset + (vertices - 1) * (a.stride ? a.stride : size) + size;
    if (a.buffer)
      reach(*a.buffer, end);
    else if (end > std::ssize(*a.values) * std::int64_t(sizeof(float)))
      throw std::runtime_error("there are more vertices than values");
    glBindBuffer(GL_ARRAY_BUFFER, a.buffer ? a.buffer->name : 0);
    const auto start = a.buffer ? a.offset : reinterpret_cast<std::intptr_t>(a.values->data());
    glVertexAttribPointer(i, a.size, a.type, a.normalized, a.stride, reinterpret_cast<const void*>(start));
    readable |= 1u << i;
  }
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  GL::enableVertexAttribs(readable);
}

void ScriptVertices::drawArrays(unsigned mode, int first, int count) {
  show(first >= 0 && count > 0 ? std::int64_t(first) + count : 0);
  glDrawArrays(mode, first, count);
}

void ScriptVertices::drawElements(unsigned mode, int count, unsigned type, std::span<const unsigned> indices) {
  const auto kind = std::ranges::find(indexKinds, type, &IndexKind::type);
  if (kind == std::end(indexKinds)) return;
  if (count > mostVertices) throw std::runtime_error("these are too many vertices");

  const auto size = std::size_t(std::max(count, 0)) * std::size_t(kind->size);
  std::vector<std::uint8_t> own = kind->pack(indices);
  if (indices.empty()) {
    if (!elementBuffer) throw std::runtime_error("no element buffer is bound, and there are no indices");
    reach(*elementBuffer, std::int64_t(size));
  } else {
    own.resize(std::max(own.size(), size));
  }
  const std::vector<std::uint8_t>& bytes = indices.empty() ? elementBuffer->bytes : own;
  show(size ? kind->highest({bytes.data(), size}) + 1 : 0);

  if (indices.empty()) glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, elementBuffer->name);
  glDrawElements(mode, count, type, indices.empty() ? nullptr : own.data());
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

}  // namespace engine
