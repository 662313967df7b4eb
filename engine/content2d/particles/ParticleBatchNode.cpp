/*
 * Gives each child system a block of neighbouring quads in one shared atlas, so that a single
 * command draws them all. Blocks are inserted when a child is added and taken out when it is
 * removed; they lie in the order of the children, and atlasIndex says where a system's block
 * starts. Whatever changes that order has to keep quads and indices in step. A child that is not
 * batched has no block and is skipped in the counting.
 */
#include "engine/content2d/particles/ParticleBatchNode.h"

#include <algorithm>

#include "engine/content2d/particles/ParticleSystem.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/BatchCommand.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

// ---- Creation ----

ParticleBatchNode* ParticleBatchNode::create(const std::string& imageFile, int capacity) {
  return make<ParticleBatchNode, &ParticleBatchNode::initWithFile>(imageFile, capacity);
}

ParticleBatchNode* ParticleBatchNode::createWithTexture(Texture2D* texture, int capacity) {
  return make<ParticleBatchNode, &ParticleBatchNode::initWithTexture>(texture, capacity);
}

ParticleBatchNode::ParticleBatchNode() : batchCommand(std::make_unique<BatchCommand>()) {}

ParticleBatchNode::~ParticleBatchNode() {
  for (Node* child : children.all()) static_cast<ParticleSystem*>(child)->leaveBatch();  // a script may keep them
}

bool ParticleBatchNode::initWithFile(const std::string& imageFile, int capacity) {
  return initWithTexture(Director::getInstance()->getTextureCache()->addImage(imageFile), capacity);
}

bool ParticleBatchNode::initWithTexture(Texture2D* texture, int capacity) {
  static const std::string program = "ShaderPositionTextureColor";
  // A batch that has an atlas is already set up, and a second call leaves that atlas alone.
  if (!texture || textureAtlas) return false;
  textureAtlas = RefPtr<TextureAtlas>::adopt(new TextureAtlas);
  if (!textureAtlas->initWithTexture(texture, capacity)) return false;
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
  return true;
}

// ---- Children ----

bool ParticleBatchNode::accepts(const Node* child) const {
  // The cast gives null for a null child too, so that is refused as well. The static casts to
  // ParticleSystem in the other methods rely on this test.
  if (textureAtlas && dynamic_cast<const ParticleSystem*>(child)) return true;
  log("ParticleBatchNode: only particle systems can be added");
  return false;
}

void ParticleBatchNode::addChild(Node* child, int order, int childTag) {
  if (accepts(child)) Node::addChild(child, order, childTag);
}

void ParticleBatchNode::addChild(Node* child, int order, const std::string& childName) {
  if (accepts(child)) Node::addChild(child, order, childName);
}

void ParticleBatchNode::insertChild(ParticleSystem* system, int order) {
  if (!children.contains(system)) Node::addChild(system, order);
}

bool ParticleBatchNode::childAdded(Node* child) {
  auto* system = static_cast<ParticleSystem*>(child);
  // Also true when a child is added to a batch that has been emptied, so the blend function is
  // then taken anew.
  if (children.size() == 1) blendFunc = system->getBlendFunc();
  // insertBlock finds the place of the new block by walking the children, so they must be in order
  // by now.
  children.sort();
  return insertBlock(system);
}

void ParticleBatchNode::childRemoved(Node* child) { removeBlock(static_cast<ParticleSystem*>(child)); }

void ParticleBatchNode::removeChildAtIndex(int index, bool cleanup) {
  if (index >= 0 && index < getChildrenCount()) removeChild(getChildren().at(index), cleanup);
}

void ParticleBatchNode::removeAllChildrenWithCleanup(bool cleanup) {
  // All blocks at once: taking them out one by one would move those behind each time.
  for (Node* child : children.all()) static_cast<ParticleSystem*>(child)->leaveBatch();
  // The systems have left the batch by now, so removeBlock has nothing more to do for them.
  if (textureAtlas) textureAtlas->removeAllQuads();
  Node::removeAllChildrenWithCleanup(cleanup);
}

void ParticleBatchNode::reorderChild(Node* child, int order) {
  if (!children.contains(child) || child->getLocalZOrder() == order) return;
  auto* system = static_cast<ParticleSystem*>(child);
  // Noted before renumberBlocks overwrites it, because the quads still lie there.
  const int former = system->atlasIndex;
  Node::reorderChild(child, order);
  children.sort();
  if (!system->isBatched()) return;
  renumberBlocks();
  // Blocks of 10, 20 and 5 quads start at 0, 10 and 30. If the last child comes to the front, its
  // 5 quads move from 30 to 0, and the other blocks then start at 5 and 15.
  textureAtlas->moveQuadsFromIndex(former, system->getTotalParticles(), system->atlasIndex);
}

// ---- Blocks ----

bool ParticleBatchNode::insertBlock(ParticleSystem* system) {
  const int size = system->getTotalParticles();
  const std::ptrdiff_t needed = textureAtlas->getTotalQuads() + size;
  // Grows only when the block doesn't fit, and asks for just what is needed: with 480 of 500 quads
  // in use, a system of 100 particles asks for 580.
  if (needed > textureAtlas->getCapacity() && !textureAtlas->resizeCapacity(needed)) {
    log("ParticleBatchNode: no memory for %td particles", needed);
    return false;
  }
  // Adds up the batched blocks in front of the new child: after blocks of 10 and 20 quads it
  // starts at 30.
  std::ptrdiff_t first = 0;
  for (Node* child : children.all()) {
    if (child == system) break;
    auto* before = static_cast<ParticleSystem*>(child);
    if (before->isBatched()) first += before->getTotalParticles();
  }
  // The blocks behind move up by size to open a gap, which is then counted in and emptied, so that
  // no leftovers of the moved quads are drawn there.
  textureAtlas->moveQuadsFromIndex(first, first + size);
  textureAtlas->increaseTotalQuadsWith(size);
  textureAtlas->fillWithEmptyQuadsFromIndex(first, size);
  system->joinBatch(this, int(first));
  // The systems behind the gap still carry the indices from before the move.
  renumberBlocks();
  return true;
}

void ParticleBatchNode::removeBlock(ParticleSystem* system) {
  // This is so for a child that got no block for want of memory, or one that has left the batch
  // already.
  if (!system->isBatched()) return;
  textureAtlas->removeQuadsAtIndex(system->atlasIndex, system->getTotalParticles());
  system->leaveBatch();
  renumberBlocks();
}

// Sets each index to the sum of the blocks before it, so sizes of 10, 20 and 5 give 0, 10 and 30.
// It moves no quads; the callers see to that.
void ParticleBatchNode::renumberBlocks() {
  int next = 0;
  for (Node* child : children.all()) {
    auto* system = static_cast<ParticleSystem*>(child);
    if (!system->isBatched()) continue;
    system->atlasIndex = next;
    next += system->getTotalParticles();
  }
}

void ParticleBatchNode::disableParticle(int atlasIndex) {
  if (!textureAtlas || atlasIndex < 0 || atlasIndex >= textureAtlas->getTotalQuads()) return;
  // The quad shrinks to a point but keeps its place, so no other particle's index changes.
  PositionColorTexQuad& quad = textureAtlas->getQuads()[atlasIndex];
  for (auto* vertex : {&quad.topLeft, &quad.topRight, &quad.bottomLeft, &quad.bottomRight})
    vertex->position.x = vertex->position.y = 0;
}

// ---- Texture ----

Texture2D* ParticleBatchNode::getTexture() const { return textureAtlas ? textureAtlas->getTexture() : nullptr; }

void ParticleBatchNode::setTexture(Texture2D* texture) {
  if (!texture || !textureAtlas) return log("ParticleBatchNode::setTexture: there is no texture");
  textureAtlas->setTexture(texture);
  // The premultiplied function doesn't suit a texture whose colours are not multiplied by alpha.
  // Any other blend function is kept.
  if (!texture->hasPremultipliedAlpha() && blendFunc == BlendFunc::ALPHA_PREMULTIPLIED)
    blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
}

void ParticleBatchNode::setTextureAtlas(TextureAtlas* atlas) {
  if (!atlas || atlas == textureAtlas) return;
  const std::ptrdiff_t count = textureAtlas ? textureAtlas->getTotalQuads() : 0;
  // If the new atlas can't be made large enough, the old one stays in use unchanged.
  if (atlas->getCapacity() < count && !atlas->resizeCapacity(count)) return;
  if (count) std::copy_n(textureAtlas->getQuads(), count, atlas->getQuads());
  // The new atlas may already count quads of its own. With 40 counted there and 30 copied, the
  // total has to end at 30, not 70.
  atlas->removeAllQuads();
  atlas->increaseTotalQuadsWith(count);
  textureAtlas = atlas;
}

// ---- Drawing ----

void ParticleBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (visible) visitAlone(renderer, parentTransform, parentFlags);
}

void ParticleBatchNode::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (!textureAtlas || !textureAtlas->getTotalQuads()) return;
  const BlendFunc& drawn = drawnBlendFunc();
  for (Node* child : children.all()) static_cast<ParticleSystem*>(child)->fitColors(blendFunc, drawn);
  // The one command is filled anew at each draw, and the renderer gets a bare pointer to it, so
  // the batch must live until the renderer is done with it.
  batchCommand->init(globalZOrder, getGLProgram(), drawn, textureAtlas, transform);
  renderer->addCommand(batchCommand.get());
}

}  // namespace engine
