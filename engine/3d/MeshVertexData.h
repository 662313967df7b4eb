// A mesh of a model file in GL's buffers: its vertices (MeshVertexData), and the triangles of each of its parts
// (MeshIndexData). Filled once, and shared by all sprites of that model.
#pragma once
#include <string>
#include <vector>

#include "engine/3d/files/records.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class GLProgramState;
class IndexBuffer;
class MeshVertexData;
class VertexBuffer;
class VertexData;

class MeshIndexData : public Ref {
 public:
  static MeshIndexData* create(const std::string& id, MeshVertexData* vertexData, IndexBuffer* indexBuffer,
                               const AABB& aabb);
  ~MeshIndexData() override;

  const std::string& getId() const { return id; }
  const AABB& getAABB() const { return aabb; }  // in the model's space
  unsigned getPrimitiveType() const;
  IndexBuffer* getIndexBuffer() const { return indexBuffer; }
  MeshVertexData* getMeshVertexData() const;  // null once that has ended
  VertexBuffer* getVertexBuffer() const;

 private:
  std::string id;
  AABB aabb;
  RefPtr<IndexBuffer> indexBuffer;
  WeakPtr<MeshVertexData> vertexData;  // which owns this
};

class MeshVertexData : public Ref {
 public:
  static MeshVertexData* create(const MeshGeometryData& mesh);  // expects one that has passed checkModel
  ~MeshVertexData() override;

  MeshIndexData* getMeshIndexDataById(const std::string& id) const;  // the first; parts without triangles have none
  bool hasVertexAttribute(VertexAttribUsage usage) const;
  VertexBuffer* getVertexBuffer() const { return vertexBuffer; }  // null without vertices
  VertexData* getVertexData() const { return vertexData; }

  // The engine's program for these vertices, as far as their attributes allow light and skin. Meshes that ask alike get
  // the same state, and so are set up once when they follow each other.
  GLProgramState* getProgramState(bool lit, bool skinned);

 private:
  template <class Use>
  void eachStream(const Use& use) const;

  RefPtr<VertexData> vertexData;
  RefPtr<VertexBuffer> vertexBuffer;
  std::vector<RefPtr<MeshIndexData>> indexDatas;
  std::vector<MeshVertexAttribute> attributes;
  RefPtr<GLProgramState> states[2][2];  // by lit and skinned; null until asked for
};

}  // namespace engine
