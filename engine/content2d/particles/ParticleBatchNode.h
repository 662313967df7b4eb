// Draws the particles of several systems in one call. They must share one texture and one blend function, those of the
// first child; everything else is refused.
//   auto* batch = ParticleBatchNode::create("spark.png");
//   batch->addChild(system);
#pragma once
#include <memory>

#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class BatchCommand;
class ParticleSystem;
class TextureAtlas;

class ParticleBatchNode : public Node, public TextureProtocol {
 public:
  // The capacity is that of the atlas, in particles; it grows as needed. Null when there is no such picture.
  static ParticleBatchNode* create(const std::string& imageFile, int capacity = 500);
  static ParticleBatchNode* createWithTexture(Texture2D* texture, int capacity = 500);
  ParticleBatchNode();
  ~ParticleBatchNode() override;
  bool initWithFile(const std::string& imageFile, int capacity);
  bool initWithTexture(Texture2D* texture, int capacity);

  // ---- Children ----
  using Node::addChild;
  void addChild(Node* child, int localZOrder, int tag) override;
  void addChild(Node* child, int localZOrder, const std::string& name) override;
  void removeChildAtIndex(int index, bool cleanup);
  void removeAllChildrenWithCleanup(bool cleanup) override;
  void reorderChild(Node* child, int localZOrder) override;
  void insertChild(ParticleSystem* system, int localZOrder);  // adds it, unless it is a child already

  // ---- Texture ----
  Texture2D* getTexture() const override;
  void setTexture(Texture2D* texture) override;
  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setBlendFunc(const BlendFunc& value) override { blendFunc = value; }
  TextureAtlas* getTextureAtlas() const { return textureAtlas; }
  void setTextureAtlas(TextureAtlas* atlas);  // the children's blocks are copied into it; null is refused
  void disableParticle(int atlasIndex);       // its quad covers nothing until it is written again

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  friend class ParticleSystem;
  bool accepts(const Node* child) const;
  bool childAdded(Node* child) override;
  void childRemoved(Node* child) override;
  bool insertBlock(ParticleSystem* system);  // false when there is no memory for it
  void removeBlock(ParticleSystem* system);
  void renumberBlocks();

  RefPtr<TextureAtlas> textureAtlas;  // a block of quads for each child, in the order of the children
  BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
  std::unique_ptr<BatchCommand> batchCommand;
};

}  // namespace engine
