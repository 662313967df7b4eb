// One part of a model, drawn in one call: triangles with a texture, a program and perhaps a skin. A Sprite3D makes its
// meshes and draws them; a game asks for one to hide it, or to give it a texture or a program of its own.
#pragma once
#include <cstddef>
#include <functional>
#include <string>

#include "engine/3d/volumes/AABB.h"
#include "engine/renderer/queue/MeshCommand.h"

namespace engine {

class MeshIndexData;
class MeshSkin;
class MeshVertexData;
class Texture2D;

class Mesh : public Ref {
 public:
  static Mesh* create(const std::string& name, MeshIndexData* indexData, MeshSkin* skin = nullptr);
  Mesh();
  ~Mesh() override;
  const std::string& getName() const { return name; }  // of its node in the file

  // ---- Looks ----
  void setVisible(bool visible);
  bool isVisible() const { return visible; }
  void setVisibilityCallback(std::function<void()> callback) { visibilityChanged = std::move(callback); }
  void setTexture(const std::string& path);
  void setTexture(Texture2D* texture);  // null: it is drawn white
  Texture2D* getTexture() const { return texture; }
  void setGLProgramState(GLProgramState* state);
  GLProgramState* getGLProgramState() const { return programState; }
  void setBlendFunc(const BlendFunc& value) { blend = value; }
  const BlendFunc& getBlendFunc() const { return blend; }
  void setTransparent(bool value) { transparent = value; }  // drawn after all that is not, from back to front
  bool isTransparent() const { return transparent; }

  // ---- Shape ----
  void setMeshIndexData(MeshIndexData* indexData);
  MeshIndexData* getMeshIndexData() const { return indexData; }
  void setSkin(MeshSkin* skin);
  MeshSkin* getSkin() const { return skin; }
  const AABB& getAABB() const { return aabb; }  // in the model's space; it does not follow animations

  // ---- What GL knows of it: 0 without index data ----
  unsigned getVertexBuffer() const;
  unsigned getIndexBuffer() const;
  std::ptrdiff_t getIndexCount() const;
  unsigned getIndexFormat() const;
  unsigned getPrimitiveType() const;

  // ---- For its sprite ----
  void chooseProgram(bool lit);  // the engine's own, in place of any other
  MeshCommand& getMeshCommand() { return command; }
  MeshCommand& refreshMeshCommand(float order, const Mat4& transform);  // with all of the above, as it is now

 private:
  void recomputeAABB();

  std::string name;
  bool visible = true, transparent = false;
  std::function<void()> visibilityChanged;
  RefPtr<Texture2D> texture;
  RefPtr<GLProgramState> programState;
  BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
  RefPtr<MeshIndexData> indexData;
  RefPtr<MeshVertexData> vertexData;  // which the index data only points to
  RefPtr<MeshSkin> skin;
  AABB aabb;
  MeshCommand command;
};

}  // namespace engine
