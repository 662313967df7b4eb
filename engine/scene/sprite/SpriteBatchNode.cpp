#include "engine/scene/sprite/SpriteBatchNode.h"

#include <algorithm>
#include <limits>

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/BatchCommand.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

// ---- Creation ----

SpriteBatchNode* SpriteBatchNode::create(const std::string& filename, std::ptrdiff_t capacity) {
  return make<SpriteBatchNode, &SpriteBatchNode::initWithFile>(filename, capacity);
}

SpriteBatchNode* SpriteBatchNode::createWithTexture(Texture2D* texture, std::ptrdiff_t capacity) {
  return make<SpriteBatchNode, &SpriteBatchNode::initWithTexture>(texture, capacity);
}

SpriteBatchNode::SpriteBatchNode() : batchCommand(std::make_unique<BatchCommand>()) {}

SpriteBatchNode::~SpriteBatchNode() {
  for (Sprite* sprite : descendants)  // those that a script keeps
    if (sprite) sprite->setBatchNode(nullptr);
}

bool SpriteBatchNode::init() {
  RefPtr<Texture2D> empty = RefPtr<Texture2D>::adopt(new Texture2D);
  return initWithTexture(empty, 0);
}

bool SpriteBatchNode::initWithFile(const std::string& filename, std::ptrdiff_t capacity) {
  return initWithTexture(Director::getInstance()->getTextureCache()->addImage(filename), capacity);
}

bool SpriteBatchNode::initWithTexture(Texture2D* texture, std::ptrdiff_t capacity) {
  static const std::string program = "ShaderPositionTextureColor";
  if (!texture) return false;
  if (capacity <= 0) capacity = DEFAULT_CAPACITY;
  if (!descendants.empty()) removeAllChildren();
  textureAtlas = RefPtr<TextureAtlas>::adopt(new TextureAtlas);
  if (!textureAtlas->initWithTexture(texture, capacity)) return false;
  updateBlendFunc();
  descendants.reserve(std::size_t(capacity));
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
  return true;
}

std::string SpriteBatchNode::getDescription() const { return StringUtils::format("<SpriteBatchNode | tag = %d>", tag); }

// ---- Texture ----

Texture2D* SpriteBatchNode::getTexture() const { return textureAtlas ? textureAtlas->getTexture() : nullptr; }

void SpriteBatchNode::setTexture(Texture2D* texture) {
  if (!texture || !textureAtlas) return log("SpriteBatchNode::setTexture: there is no texture");
  textureAtlas->setTexture(texture);
  updateBlendFunc();
}

void SpriteBatchNode::updateBlendFunc() {
  bool premultiplied = getTexture() && getTexture()->hasPremultipliedAlpha();
  blendFunc = BlendFunc::alpha(premultiplied);
  setOpacityModifyRGB(premultiplied);
}

TextureAtlas* SpriteBatchNode::getTextureAtlas() const {
  closeGaps();
  return textureAtlas;
}

void SpriteBatchNode::setTextureAtlas(TextureAtlas* atlas) {
  if (!atlas) return log("SpriteBatchNode::setTextureAtlas: there is no atlas");
  closeGaps();
  textureAtlas = atlas;
  for (Sprite* sprite : descendants) sprite->setTextureAtlas(atlas);
}

const std::vector<RefPtr<Sprite>>& SpriteBatchNode::getDescendants() const {
  closeGaps();
  return descendants;
}

// ---- Children ----

bool SpriteBatchNode::accepts(const Node* child) const {
  auto* sprite = dynamic_cast<const Sprite*>(child);
  if (!sprite) {
    log("SpriteBatchNode: only sprites can be added");
    return false;
  }
  if (sprite->batchNode == this) return true;
  bool empty = sprite->getTextureRect().size.equals({});  // it gets its frame later
  if (!empty &&
      (!sprite->getTexture() || !getTexture() || sprite->getTexture()->getName() != getTexture()->getName())) {
    log("SpriteBatchNode: a sprite has another texture than its batch");
    return false;
  }
  for (const Node* below : sprite->getChildren())
    if (!accepts(below)) return false;
  return true;
}

void SpriteBatchNode::addChild(Node* child, int order, int childTag) {
  if (accepts(child)) Node::addChild(child, order, childTag);
}

void SpriteBatchNode::addChild(Node* child, int order, const std::string& childName) {
  if (accepts(child)) Node::addChild(child, order, childName);
}

bool SpriteBatchNode::childAdded(Node* child) {
  auto* sprite = static_cast<Sprite*>(child);
  if (sprite->batchNode == this) return true;
  if (!accepts(child)) return false;  // a handler of its former place has changed it
  appendChild(sprite);
  return sprite->batchNode == this;  // else there is no room for its quad
}

void SpriteBatchNode::childRemoved(Node* child) { removeSpriteFromAtlas(static_cast<Sprite*>(child)); }

void SpriteBatchNode::removeChildAtIndex(std::ptrdiff_t index, bool cleanup) {
  if (index >= 0 && index < getChildrenCount()) removeChild(getChildren().at(index), cleanup);
}

void SpriteBatchNode::removeAllChildrenWithCleanup(bool cleanup) {
  const RefPtr<Node> self = this;
  Node::removeAllChildrenWithCleanup(cleanup);
  if (!children.empty()) return;      // handlers have added some
  for (Sprite* sprite : descendants)  // those that scripts put in are nobody's child
    if (sprite) sprite->setBatchNode(nullptr);
  descendants.clear();
  gaps = 0;
  if (textureAtlas) textureAtlas->removeAllQuads();
}

void SpriteBatchNode::reorderChild(Node* child, int order) {
  if (child && child->getLocalZOrder() != order) Node::reorderChild(child, order);
}

// ---- The atlas ----

bool SpriteBatchNode::makeRoom(std::ptrdiff_t quads) {
  if (!textureAtlas) return false;  // a script made the node without initialising it
  if (quads <= textureAtlas->getCapacity()) return true;
  const std::ptrdiff_t capacity = std::max(quads, (textureAtlas->getCapacity() + 1) * 4 / 3);
  if (textureAtlas->resizeCapacity(capacity)) return true;
  log("SpriteBatchNode: no memory for %td quads", capacity);
  return false;
}

void SpriteBatchNode::increaseAtlasCapacity() {
  if (textureAtlas) makeRoom(textureAtlas->getCapacity() + 1);
}

void SpriteBatchNode::appendChild(Sprite* sprite) {
  if (!sprite || sprite->batchNode == this) return;
  if (!textureAtlas || !makeRoom(textureAtlas->getTotalQuads() + 1)) return;
  children.setUnsorted(true);
  if (sprite->getTexture() != getTexture()) sprite->setTexture(getTexture());
  sprite->setBatchNode(this);
  sprite->setDirty(true);
  sprite->atlasIndex = std::ptrdiff_t(descendants.size());
  descendants.push_back(sprite);
  PositionColorTexQuad quad = sprite->getQuad();
  textureAtlas->insertQuad(&quad, sprite->atlasIndex);
  for (Node* child : sprite->getChildren()) appendChild(dynamic_cast<Sprite*>(child));
}

void SpriteBatchNode::removeSpriteFromAtlas(Sprite* sprite) {
  if (!sprite || sprite->batchNode != this) return;
  RefPtr<Sprite> kept = sprite;
  std::ptrdiff_t index = sprite->atlasIndex, count = std::ptrdiff_t(descendants.size());
  if (index >= 0 && index < count && descendants[index] == sprite) {
    descendants[index] = nullptr;
    ++gaps;
  } else {  // its quad was put in without the sprite, or a script gave it another index
    closeGaps();
    auto found = std::find(descendants.begin(), descendants.end(), sprite);
    if (textureAtlas) textureAtlas->removeQuadAtIndex(found == descendants.end() ? index : found - descendants.begin());
    if (found != descendants.end())
      for (auto later = descendants.erase(found); later != descendants.end(); ++later) --(*later)->atlasIndex;
  }
  sprite->setBatchNode(nullptr);
  for (Node* child : sprite->getChildren()) removeSpriteFromAtlas(dynamic_cast<Sprite*>(child));
}

void SpriteBatchNode::closeGaps() const {
  if (!gaps) return;
  PositionColorTexQuad* quads = textureAtlas->getQuads();
  const std::size_t capacity = std::size_t(textureAtlas->getCapacity());  // a script may have cut it down
  std::ptrdiff_t used = 0;
  for (std::size_t i = 0; i < descendants.size(); ++i) {
    if (!descendants[i]) continue;
    if (i < capacity) quads[used] = quads[i];
    if (std::size_t(used) != i) descendants[used] = std::move(descendants[i]);
    descendants[used]->atlasIndex = used;
    ++used;
  }
  textureAtlas->removeQuadsAtIndex(used, std::exchange(gaps, 0));
  descendants.resize(std::size_t(used));
}

void SpriteBatchNode::reorderBatch(bool reorder) { children.setUnsorted(reorder); }

void SpriteBatchNode::sortAllChildren() {
  if (!children.isUnsorted()) return;
  closeGaps();
  children.sort();
  for (Node* child : children.all()) child->sortAllChildren();
  std::ptrdiff_t index = 0;
  for (Node* child : children.all()) renumberAtlasIndex(static_cast<Sprite*>(child), &index);
}

// The order in which a visit would draw them: children below 0, the sprite, the rest.
void SpriteBatchNode::renumberAtlasIndex(Sprite* sprite, std::ptrdiff_t* index) {
  bool placed = false;
  for (Node* child : sprite->getChildren()) {
    if (!placed && child->getLocalZOrder() >= 0) {
      place(sprite, (*index)++);
      placed = true;
    }
    if (auto* below = dynamic_cast<Sprite*>(child)) renumberAtlasIndex(below, index);
  }
  if (!placed) place(sprite, (*index)++);
}

void SpriteBatchNode::place(Sprite* sprite, std::ptrdiff_t index) {
  std::ptrdiff_t former = std::exchange(sprite->atlasIndex, index);
  std::ptrdiff_t count = std::ptrdiff_t(descendants.size());
  if (former == index || former < 0 || former >= count || index >= count) return;
  PositionColorTexQuad* quads = textureAtlas->getQuads();
  if (std::max(former, index) < textureAtlas->getCapacity()) std::swap(quads[former], quads[index]);
  descendants[index]->atlasIndex = former;
  std::swap(descendants[former], descendants[index]);
}

// The next functions are for scripts that arrange an atlas themselves; they may ask about any sprite.
std::ptrdiff_t SpriteBatchNode::rebuildIndexInOrder(Sprite* parent, std::ptrdiff_t index) {
  const Vector<Node*>& all = parent ? parent->getChildren() : getChildren();
  auto rebuild = [&](bool behind) {
    for (Node* child : all)
      if (auto* sprite = dynamic_cast<Sprite*>(child); sprite && (child->getLocalZOrder() < 0) == behind)
        index = rebuildIndexInOrder(sprite, index);
  };
  rebuild(true);
  if (parent) parent->atlasIndex = std::exchange(index, std::ptrdiff_t(std::size_t(index) + 1));
  rebuild(false);
  return index;
}

std::ptrdiff_t SpriteBatchNode::highestAtlasIndexInChild(Sprite* sprite) const {
  while (auto* last = sprite->getChildren().empty() ? nullptr : dynamic_cast<Sprite*>(sprite->getChildren().back()))
    sprite = last;
  return sprite->getAtlasIndex();
}

std::ptrdiff_t SpriteBatchNode::lowestAtlasIndexInChild(Sprite* sprite) const {
  while (auto* first = sprite->getChildren().empty() ? nullptr : dynamic_cast<Sprite*>(sprite->getChildren().front()))
    sprite = first;
  return sprite->getAtlasIndex();
}

std::ptrdiff_t SpriteBatchNode::atlasIndexForChild(Sprite* sprite, int order) const {
  Node* parent = sprite->getParent();
  auto* above = dynamic_cast<Sprite*>(parent);
  if (parent != this && !above) return 0;
  std::ptrdiff_t place = parent->getChildren().getIndex(sprite);
  auto* previous = place > 0 ? dynamic_cast<Sprite*>(parent->getChildren().at(place - 1)) : nullptr;
  if (parent == this) return previous ? highestAtlasIndexInChild(previous) + 1 : 0;
  if (!previous) return order < 0 ? above->getAtlasIndex() : above->getAtlasIndex() + 1;
  bool sameSide = (previous->getLocalZOrder() < 0) == (order < 0);
  return sameSide ? highestAtlasIndexInChild(previous) + 1 : above->getAtlasIndex() + 1;
}

void SpriteBatchNode::insertQuadFromSprite(Sprite* sprite, std::ptrdiff_t index) {
  closeGaps();
  if (!sprite || !textureAtlas || index < 0 || index == std::numeric_limits<std::ptrdiff_t>::max()) return;
  if (!makeRoom(std::max(index, textureAtlas->getTotalQuads()) + 1)) return;
  sprite->setBatchNode(this);
  sprite->setAtlasIndex(index);
  PositionColorTexQuad quad = sprite->getQuad();
  textureAtlas->insertQuad(&quad, index);
  sprite->setDirty(true);
  sprite->updateTransform();
}

SpriteBatchNode* SpriteBatchNode::addSpriteWithoutQuad(Sprite* sprite, int order, int childTag) {
  if (!sprite || children.contains(sprite) || refuses(sprite)) return this;
  sprite->removeFromParentAndCleanup(false);
  if (sprite->getParent()) return this;  // a handler has put it elsewhere
  closeGaps();
  if (sprite->batchNode != this) sprite->setBatchNode(this);  // or it would get a quad as it is added
  sprite->setAtlasIndex(order);
  auto behind = std::ranges::find_if(descendants, [order](Sprite* other) { return other->atlasIndex >= order; });
  descendants.insert(behind, sprite);
  Node::addChild(sprite, order, childTag);
  reorderBatch(false);
  return this;
}

// ---- Drawing ----

void SpriteBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return;
  unsigned flags = processParentFlags(parentTransform, parentFlags);
  if (!isVisitableByVisitingCamera()) return;
  sortAllChildren();
  Director* director = Director::getInstance();
  director->pushMatrix(Director::MatrixStackType::MODELVIEW);
  director->loadMatrix(Director::MatrixStackType::MODELVIEW, modelViewTransform);
  draw(renderer, modelViewTransform, flags);
  director->popMatrix(Director::MatrixStackType::MODELVIEW);
}

void SpriteBatchNode::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  closeGaps();
  if (!textureAtlas || !textureAtlas->getTotalQuads()) return;
  if (std::exchange(quadsOutdated, false)) Node::updateTransform();
  batchCommand->init(globalZOrder, getGLProgram(), blendFunc, textureAtlas, transform);
  renderer->addCommand(batchCommand.get());
}

}  // namespace engine
