// A 3D model in a scene: Sprite3D::create("robot.c3t"), also from ".c3b" and ".obj" files. Animate3D moves its bones,
// the scene's lights shine on it, and getAttachNode gives a node that follows a bone.
// The parts of a file with several nodes become children, each a Sprite3D with its own texture, colour and box.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/3d/CrossFade.h"
#include "engine/3d/volumes/AABB.h"
#include "engine/debug/nodeSearch.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class AttachNode;
class Mesh;
class Skeleton3D;

class Sprite3D : public Node, public BlendProtocol, public Figure {
 public:
  // Null, and a line in the log, for a missing or broken model.
  static Sprite3D* create(const std::string& modelPath);
  static Sprite3D* create(const std::string& modelPath, const std::string& texturePath);
  Sprite3D();
  ~Sprite3D() override;
  bool initWithFile(const std::string& modelPath);  // again for another model; children other than attach nodes stay

  // ---- Meshes: null for one that is not there ----
  Mesh* getMesh() const { return getMeshByIndex(0); }
  Mesh* getMeshByIndex(int index) const;  // from 0
  Mesh* getMeshByName(const std::string& name) const;
  std::ptrdiff_t getMeshCount() const { return std::ssize(meshes); }

  // ---- Looks, of all its meshes ----
  void setTexture(const std::string& path);
  void setTexture(Texture2D* texture);
  void setBlendFunc(const BlendFunc& blend) override;
  const BlendFunc& getBlendFunc() const override { return blend; }
  void setCullFace(unsigned face);  // GL_BACK (1029) at first, or GL_FRONT (1028)
  void setCullFaceEnabled(bool enabled);
  void setLightMask(unsigned mask) { lightMask = mask; }  // lights whose flag shares a bit with it shine on it
  unsigned getLightMask() const { return lightMask; }
  // Until the first of its lights comes or the last one goes.
  void setGLProgramState(GLProgramState* state) override;
  void setGLProgram(GLProgram* program) override;

  // ---- Bones ----
  Skeleton3D* getSkeleton() const { return skeleton; }
  AttachNode* getAttachNode(const std::string& boneName);  // a child, made when it is needed; null without such a bone
  void removeAttachNode(const std::string& boneName);
  void removeAllAttachNode();
  CrossFade& getCrossFade() { return crossFade; }

  // ---- Bounds of its visible meshes, in the world ----
  const AABB& getAABB() const;  // its own box, which the next call brings up to date
  Rect getBoundingBox() const override;
  Rect getBoxInWorld() const override { return getBoundingBox(); }

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  class Builder;
  void addMesh(Mesh* mesh);
  AttachNode* findAttachNode(const std::string& boneName) const;
  bool isLitBy(const Scene* scene) const;  // null: the running one

  std::vector<RefPtr<Mesh>> meshes;
  BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
  unsigned lightMask = ~0u;
  bool programsAreLit = false;

  RefPtr<Skeleton3D> skeleton;
  std::map<std::string, WeakPtr<AttachNode>> attachments;  // a game may have taken one away
  CrossFade crossFade;

  mutable AABB box;
  mutable Mat4 boxTransform;  // to the world, when the box was worked out
  mutable bool boxDirty = true;
};

}  // namespace engine
