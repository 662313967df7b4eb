#include "engine/3d/MeshVertexData.h"

#include <algorithm>

#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/IndexBuffer.h"
#include "engine/renderer/gl/VertexBuffer.h"
#include "engine/renderer/gl/VertexData.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

// ---- MeshIndexData ----

MeshIndexData* MeshIndexData::create(const std::string& id, MeshVertexData* vertexData, IndexBuffer* indexBuffer,
                                     const AABB& aabb) {
  auto* part = autoreleased(new MeshIndexData);
  part->id = id;
  part->aabb = aabb;
  part->indexBuffer = indexBuffer;
  part->vertexData = vertexData;
  return part;
}

MeshIndexData::~MeshIndexData() = default;

unsigned MeshIndexData::getPrimitiveType() const { return GL_TRIANGLES; }
MeshVertexData* MeshIndexData::getMeshVertexData() const { return vertexData; }
VertexBuffer* MeshIndexData::getVertexBuffer() const { return vertexData ? vertexData->getVertexBuffer() : nullptr; }

// ---- MeshVertexData ----

template <class Use>
void MeshVertexData::eachStream(const Use& use) const {
  int offset = 0;
  for (const MeshVertexAttribute& attribute : attributes) {
    // GL would refuse any other type, and draw from whatever was pointed at before. Files hold floats.
    const unsigned type = attribute.type >= GL_BYTE && attribute.type <= GL_UNSIGNED_SHORT ? attribute.type : GL_FLOAT;
    if (attribute.usage != VertexAttribUsage::UNKNOWN)
      use(VertexStreamAttribute{false, offset, int(attribute.usage), type, attribute.size});
    offset += attribute.byteSize;
  }
}

MeshVertexData* MeshVertexData::create(const MeshGeometryData& mesh) {
  auto* data = autoreleased(new MeshVertexData);
  const int vertexCount = int(mesh.getVertexCount());
  data->attributes = mesh.attributes;
  data->vertexData = VertexData::create();
  data->vertexBuffer = VertexBuffer::create(mesh.getVertexSize(), vertexCount);
  if (data->vertexBuffer) data->vertexBuffer->updateVertices(mesh.vertices.data(), vertexCount, 0);
  data->eachStream(
      [&](const VertexStreamAttribute& stream) { data->vertexData->setStream(data->vertexBuffer, stream); });

  const bool hasBounds = mesh.partBounds.size() == mesh.partIndices.size();
  for (std::size_t part = 0; part < mesh.partIndices.size(); ++part) {
    const std::vector<std::uint16_t>& indices = mesh.partIndices[part];
    IndexBuffer* buffer = IndexBuffer::create(IndexBuffer::IndexType::INDEX_TYPE_SHORT_16, int(indices.size()));
    if (!buffer) continue;
    buffer->updateIndices(indices.data(), int(indices.size()), 0);
    const AABB bounds = hasBounds ? mesh.partBounds[part] : mesh.boundsOf(indices);
    data->indexDatas.emplace_back(MeshIndexData::create(mesh.getPartId(part), data, buffer, bounds));
  }
  return data;
}

MeshVertexData::~MeshVertexData() = default;

MeshIndexData* MeshVertexData::getMeshIndexDataById(const std::string& id) const {
  const auto found = std::ranges::find(indexDatas, id, &MeshIndexData::getId);
  return found == indexDatas.end() ? nullptr : found->get();
}

bool MeshVertexData::hasVertexAttribute(VertexAttribUsage usage) const {
  return std::ranges::count(attributes, usage, &MeshVertexAttribute::usage) > 0;
}

GLProgramState* MeshVertexData::getProgramState(bool lit, bool skinned) {
  using enum VertexAttribUsage;
  constexpr const char* keys[2][2] = {{"Shader3DPositionTexture", "Shader3DSkinPositionTexture"},
                                      {"Shader3DPositionNormalTexture", "Shader3DSkinPositionNormalTexture"}};
  const bool textured = hasVertexAttribute(TEX_COORD);
  lit = lit && textured && hasVertexAttribute(NORMAL);
  skinned = skinned && textured && hasVertexAttribute(BLEND_INDEX) && hasVertexAttribute(BLEND_WEIGHT);
  RefPtr<GLProgramState>& state = states[lit][skinned];
  if (state) return state;

  state = GLProgramState::create(
      GLProgramCache::getInstance()->getGLProgram(textured ? keys[lit][skinned] : "Shader3DPosition"));
  if (!state || !vertexBuffer) return state;
  eachStream([&](const VertexStreamAttribute& stream) {
    state->setVertexAttribPointer(vertexAttribNames[stream.semantic], stream.size, stream.type, stream.normalize,
                                  vertexBuffer->getSizePerVertex(),
                                  reinterpret_cast<const void*>(std::size_t(stream.offset)));
  });
  return state;
}

}  // namespace engine
