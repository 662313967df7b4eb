// Draws sprites of one texture in one call from a shared atlas, in which a quad changes only when its sprite does. Add
// sprites as children, and children to those; other nodes and other textures are refused.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class BatchCommand;
class Sprite;
class TextureAtlas;

class SpriteBatchNode : public Node, public TextureProtocol {
 public:
  static constexpr std::ptrdiff_t DEFAULT_CAPACITY = 29;  // quads; it grows as needed

  static SpriteBatchNode* create(const std::string& filename, std::ptrdiff_t capacity = DEFAULT_CAPACITY);
  static SpriteBatchNode* createWithTexture(Texture2D* texture, std::ptrdiff_t capacity = DEFAULT_CAPACITY);
  SpriteBatchNode();
  ~SpriteBatchNode() override;
  bool init() override;
  bool initWithTexture(Texture2D* texture, std::ptrdiff_t capacity);
  bool initWithFile(const std::string& filename, std::ptrdiff_t capacity);
  std::string getDescription() const override;

  Texture2D* getTexture() const override;
  void setTexture(Texture2D* texture) override;
  void setBlendFunc(const BlendFunc& value) override { blendFunc = value; }
  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  TextureAtlas* getTextureAtlas() const;
  void setTextureAtlas(TextureAtlas* atlas);
  const std::vector<RefPtr<Sprite>>& getDescendants() const;

  using Node::addChild;
  void addChild(Node* child, int localZOrder, int tag) override;
  void addChild(Node* child, int localZOrder, const std::string& name) override;
  void removeChildAtIndex(std::ptrdiff_t index, bool cleanup);
  void removeAllChildrenWithCleanup(bool cleanup) override;
  void reorderChild(Node* child, int localZOrder) override;
  void sortAllChildren() override;

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

  // ---- The atlas, for sprites, labels and tile maps ----
  virtual bool accepts(const Node* child) const;  // a sprite with this texture; says so in the log when it isn't
  void appendChild(Sprite* sprite);               // with its children, at the end
  void removeSpriteFromAtlas(Sprite* sprite);     // with its children
  void reorderBatch(bool reorder);
  void markQuadsOutdated() { quadsOutdated = true; }  // one of its sprites has become dirty
  void increaseAtlasCapacity();                       // by a third; without memory it stays
  std::ptrdiff_t rebuildIndexInOrder(Sprite* parent, std::ptrdiff_t index);
  std::ptrdiff_t highestAtlasIndexInChild(Sprite* sprite) const;
  std::ptrdiff_t lowestAtlasIndexInChild(Sprite* sprite) const;
  std::ptrdiff_t atlasIndexForChild(Sprite* sprite, int localZOrder) const;  // for one that is about to be added
  void insertQuadFromSprite(Sprite* sprite, std::ptrdiff_t index);           // without adding the sprite
  SpriteBatchNode* addSpriteWithoutQuad(Sprite* sprite, int localZOrder, int tag);
  // Sprites that were removed leave gaps, which are closed together before anybody sees an index.
  virtual void closeGaps() const;

 protected:
  void updateBlendFunc();
  bool childAdded(Node* child) override;
  void childRemoved(Node* child) override;
  bool makeRoom(std::ptrdiff_t quads);
  void renumberAtlasIndex(Sprite* sprite, std::ptrdiff_t* index);
  void place(Sprite* sprite, std::ptrdiff_t index);

  RefPtr<TextureAtlas> textureAtlas;
  BlendFunc blendFunc{};
  std::unique_ptr<BatchCommand> batchCommand;
  // Entry i has the atlas index i; null: a gap. Retained, since scripts put sprites in that are nobody's child.
  mutable std::vector<RefPtr<Sprite>> descendants;
  mutable std::ptrdiff_t gaps = 0;
  bool quadsOutdated = false;  // else no sprite needs to be asked
};

}  // namespace engine
