#include "engine/scene/sprite/Sprite.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/sprite/Animation.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace engine {

// ---- Creation ----

namespace {

constexpr auto withTexture = [](Sprite* sprite, const auto&... arguments) {
  return sprite->initWithTexture(arguments...);
};
constexpr auto withFile = [](Sprite* sprite, const auto&... arguments) { return sprite->initWithFile(arguments...); };

Texture2D* loadTexture(const std::string& filename) {
  return Director::getInstance()->getTextureCache()->addImage(filename);
}

}  // namespace

Sprite* Sprite::create() { return make<Sprite>(); }
Sprite* Sprite::create(const std::string& filename) { return make<Sprite, withFile>(filename); }
Sprite* Sprite::create(const std::string& filename, const Rect& rect) { return make<Sprite, withFile>(filename, rect); }
Sprite* Sprite::createWithTexture(Texture2D* texture) { return make<Sprite, withTexture>(texture); }
Sprite* Sprite::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
  return make<Sprite, withTexture>(texture, rect, rotated);
}
Sprite* Sprite::createWithSpriteFrame(SpriteFrame* frame) { return make<Sprite, &Sprite::initWithSpriteFrame>(frame); }
Sprite* Sprite::createWithSpriteFrameName(const std::string& name) {
  return make<Sprite, &Sprite::initWithSpriteFrameName>(name);
}

Sprite::Sprite() = default;

Sprite::~Sprite() = default;

bool Sprite::init() { return initWithTexture(nullptr, Rect()); }

bool Sprite::initWithFile(const std::string& filename) {
  Texture2D* loaded = loadTexture(filename);
  return loaded && initWithTexture(loaded);
}

bool Sprite::initWithFile(const std::string& filename, const Rect& area) {
  Texture2D* loaded = loadTexture(filename);
  return loaded && initWithTexture(loaded, area);
}

bool Sprite::initWithSpriteFrameName(const std::string& name) {
  SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
  if (!frame) tellMistake("Sprite: there is no sprite frame \"" + name + "\"");
  return initWithSpriteFrame(frame);
}

bool Sprite::initWithSpriteFrame(SpriteFrame* frame) {
  if (!frame || !initWithTexture(frame->getTexture(), frame->getRect())) return false;
  setSpriteFrame(frame);
  return true;
}

bool Sprite::initWithTexture(Texture2D* newTexture) {
  return initWithTexture(newTexture, {Vec2(), newTexture ? newTexture->getContentSize() : Size()});
}

bool Sprite::initWithTexture(Texture2D* newTexture, const Rect& area) {
  return initWithTexture(newTexture, area, false);
}

bool Sprite::initWithTexture(Texture2D* newTexture, const Rect& area, bool rotated) {
  static const std::string program = "ShaderPositionTextureColor_noMVP";
  bool ready = Node::init();
  if (ready) {
    setBatchNode(nullptr);
    opacityModifyRGB = true;
    blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    flippedX = flippedY = false;
    setAnchorPoint({0.5f, 0.5f});
    unflippedOffset = {};
    quadColor = Color4B::WHITE;
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
    setTexture(newTexture);
    setTextureRect(area, rotated, area.size);
  }
  recursiveDirty = true;
  setDirty(true);
  return ready;
}

std::string Sprite::getDescription() const {
  Texture2D* shown = batchNode && textureAtlas ? textureAtlas->getTexture() : texture.get();
  return StringUtils::format("<Sprite | Tag = %d, TextureID = %d>", tag, shown ? int(shown->getName()) : -1);
}

// ---- Texture ----

// Where the quad begins within the untrimmed size.
static Vec2 offsetOf(const Sprite& sprite, const Vec2& trimmed) {
  const Size margin = sprite.getContentSize() - sprite.getTextureRect().size;
  return {(sprite.isFlippedX() ? -trimmed.x : trimmed.x) + margin.width / 2,
          (sprite.isFlippedY() ? -trimmed.y : trimmed.y) + margin.height / 2};
}

void Sprite::setTexture(const std::string& filename) {
  Texture2D* loaded = loadTexture(filename);
  setTexture(loaded);
  unflippedOffset = Vec2();  // that of a trimmed frame shown before
  setTextureRect({Vec2(), loaded ? loaded->getContentSize() : Size()});
}

void Sprite::setTexture(Texture2D* value) {
  if (!value) value = Director::getInstance()->getTextureCache()->getWhiteTexture();
  if (batchNode || texture == value) return;  // in a batch node the atlas has the texture
  texture = value;
  updateBlendFunc();
}

void Sprite::updateBlendFunc() {
  const bool premultiplied = texture && texture->hasPremultipliedAlpha();
  blendFunc = BlendFunc::alpha(premultiplied);
  opacityModifyRGB = premultiplied;
  updateColor();
}

void Sprite::setBlendFunc(const BlendFunc& value) {
  if (blendFunc == value) return;
  blendFunc = value;
  updateColor();  // see isOpacityModifyRGB
}

void Sprite::setTextureRect(const Rect& area) { setTextureRect(area, false, area.size); }

void Sprite::setTextureRect(const Rect& area, bool rotated, const Size& untrimmedSize) {
  rectRotated = rotated;
  setContentSize(untrimmedSize);
  setVertexRect(area);
  setTextureCoords(area);
  offsetPosition = offsetOf(*this, unflippedOffset);
  if (batchNode) setDirty(true);
}

void Sprite::setTextureCoords(const Rect& points) {
  const Texture2D* shown = batchNode && textureAtlas ? textureAtlas->getTexture() : texture.get();
  if (!shown || !shown->getPixelsWide() || !shown->getPixelsHigh()) return;
  float factor = Director::getInstance()->getContentScaleFactor();
  float unitX = factor / float(shown->getPixelsWide()), unitY = factor / float(shown->getPixelsHigh());
  Size area = rectRotated ? Size(points.size.height, points.size.width) : points.size;
  float left = points.origin.x * unitX, right = (points.origin.x + area.width) * unitX;
  float top = points.origin.y * unitY, bottom = (points.origin.y + area.height) * unitY;
  if (rectRotated ? flippedY : flippedX) std::swap(left, right);
  if (rectRotated ? flippedX : flippedY) std::swap(top, bottom);
  if (rectRotated) {
    bottomLeft = {left, top};
    bottomRight = {left, bottom};
    topLeft = {right, top};
    topRight = {right, bottom};
  } else {
    bottomLeft = {left, bottom};
    bottomRight = {right, bottom};
    topLeft = {left, top};
    topRight = {right, top};
  }
}

// Flipping swaps the corners: a label's letter is shown at another size than it has in the texture.
void Sprite::setFlippedX(bool flipped) {
  if (flippedX == flipped) return;
  flippedX = flipped;
  std::swap(topLeft, topRight);
  std::swap(bottomLeft, bottomRight);
  offsetPosition = offsetOf(*this, unflippedOffset);
  if (batchNode) setDirty(true);
}

void Sprite::setFlippedY(bool flipped) {
  if (flippedY == flipped) return;
  flippedY = flipped;
  std::swap(topLeft, bottomLeft);
  std::swap(topRight, bottomRight);
  offsetPosition = offsetOf(*this, unflippedOffset);
  if (batchNode) setDirty(true);
}

// ---- Frames ----

void Sprite::setSpriteFrame(const std::string& name) {
  SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
  if (!frame) return tellMistake("Sprite: there is no sprite frame \"" + name + "\"");
  setSpriteFrame(frame);
}

void Sprite::setSpriteFrame(SpriteFrame* frame) {
  if (!frame) return;
  unflippedOffset = frame->getOffset();
  if (Texture2D* shown = frame->getTexture(); shown != texture) setTexture(shown);
  setTextureRect(frame->getRect(), frame->isRotated(), frame->getOriginalSize());
}

SpriteFrame* Sprite::getSpriteFrame() const {
  float factor = Director::getInstance()->getContentScaleFactor();
  return SpriteFrame::createWithTexture(texture, {rect.origin * factor, rect.size * factor}, rectRotated,
                                        unflippedOffset * factor, contentSize * factor);
}

bool Sprite::isFrameDisplayed(SpriteFrame* frame) const {
  const Texture2D* shown = frame ? frame->getTexture() : nullptr;
  return shown && texture && shown->getName() == texture->getName() && frame->getRect().equals(rect) &&
         frame->getOffset().equals(unflippedOffset);
}

void Sprite::setDisplayFrameWithAnimationName(const std::string& animationName, std::ptrdiff_t index) {
  Animation* animation = AnimationCache::getInstance()->getAnimation(animationName);
  if (!animation || index < 0 || index >= animation->getFrames().size())
    return tellMistake("Sprite: there is no frame " + std::to_string(index) + " of an animation \"" + animationName +
                       "\"");
  setSpriteFrame(animation->getFrames().at(index)->getSpriteFrame());
}

// ---- The quad ----

inline void Sprite::writeQuad(const Mat4& transform, PositionColorTexQuad* quad) const {
  const float* m = transform.m;
  // One corner and two edges tell the other three corners.
  float x = offsetPosition.x, y = offsetPosition.y, width = rect.size.width, height = rect.size.height;
  Vec3 corner(m[0] * x + m[4] * y + m[12], m[1] * x + m[5] * y + m[13], m[2] * x + m[6] * y + m[14]);
  Vec3 right(m[0] * width, m[1] * width, m[2] * width), up(m[4] * height, m[5] * height, m[6] * height);
  quad->topLeft = {corner + up, quadColor, topLeft};
  quad->bottomLeft = {corner, quadColor, bottomLeft};
  quad->topRight = {corner + up + right, quadColor, topRight};
  quad->bottomRight = {corner + right, quadColor, bottomRight};
}

void Sprite::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  if (flags & TRANSFORM_CHANGED) insideBounds = renderer->checkVisibility(transform, contentSize);
  if ((!insideBounds && Camera::cullsByWindow()) || !texture) return;
  auto* quad = renderer->addQuads(globalZOrder, glProgramState, texture, blendFunc, 1, transform);
  if (quad) writeQuad(transform, quad);
}

void Sprite::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return rest(typeid(Sprite));
  if (!children.empty()) {
    if (visitTree(renderer, parentTransform, parentFlags) && !insideBounds) rest(typeid(Sprite));
    return;
  }
  // The usual sprite has no children, for which a visit prepares most.
  unsigned flags = processParentFlags(parentTransform, parentFlags);
  if (isVisitableByVisitingCamera()) draw(renderer, modelViewTransform, flags);
  if (!flags && !insideBounds) rest(typeid(Sprite));
}

PositionColorTexQuad Sprite::getQuad() const {
  PositionColorTexQuad quad;
  Mat4 transform;
  if (batchNode) {
    AffineTransformToMat4(hiddenByAncestor ? AffineTransform{0, 0, 0, 0, 0, 0} : transformToBatch, &transform);
    transform.m[14] = hiddenByAncestor ? 0 : positionZ;
  }
  writeQuad(transform, &quad);
  return quad;
}

void Sprite::writeQuadToAtlas() {
  PositionColorTexQuad quad = getQuad();
  textureAtlas->updateQuad(&quad, atlasIndex);
}

// ---- Colour ----

void Sprite::setOpacityModifyRGB(bool modify) {
  if (opacityModifyRGB == modify) return;
  opacityModifyRGB = modify;
  updateColor();
}

bool Sprite::isOpacityModifyRGB() const {
  if (opacityModifyRGB || batchNode || !texture || texture->hasPremultipliedAlpha()) return opacityModifyRGB;
  // What was drawn into a render texture is multiplied by its alpha, though the texture does not say so. Blended as
  // such, it would get brighter while it fades, if its colours stayed as they are.
  return blendFunc.dst == GL_ONE_MINUS_SRC_ALPHA && blendFunc.src != GL_SRC_ALPHA;
}

void Sprite::updateColor() {
  quadColor = vertexColor();
  if (!batchNode) return;
  if (atlasIndex >= 0 && textureAtlas)
    writeQuadToAtlas();
  else
    setDirty(true);
}

// ---- In a batch node ----

void Sprite::setBatchNode(SpriteBatchNode* node) {
  batchNode = node;
  quadColor = vertexColor();  // a batch node blends its sprites in its own way
  if (node) {
    transformToBatch = {};
    textureAtlas = node->getTextureAtlas();
    node->markQuadsOutdated();
  } else {
    atlasIndex = -1;
    textureAtlas = nullptr;
    recursiveDirty = false;
    hiddenByAncestor = false;
    setDirty(false);
  }
}

SpriteBatchNode* Sprite::getBatchNode() const { return batchNode; }
void Sprite::setTextureAtlas(TextureAtlas* atlas) { textureAtlas = atlas; }

std::ptrdiff_t Sprite::getAtlasIndex() const {
  if (batchNode) batchNode->closeGaps();
  return atlasIndex;
}

void Sprite::setDirty(bool value) {
  dirty = value;
  if (dirty && batchNode) batchNode->markQuadsOutdated();
}

void Sprite::updateTransform() {
  if (isDirty()) {
    auto* above = parent == batchNode ? nullptr : dynamic_cast<const Sprite*>(parent);
    hiddenByAncestor = !visible || (above && above->hiddenByAncestor);
    if (!hiddenByAncestor) {
      transformToBatch = getNodeToParentAffineTransform();
      if (above) transformToBatch = AffineTransformConcat(transformToBatch, above->transformToBatch);
    }
    if (textureAtlas) writeQuadToAtlas();
    recursiveDirty = false;
    setDirty(false);
  }
  Node::updateTransform();
}

void Sprite::markTransformDirty() {
  Node::markTransformDirty();
  if (!recursiveDirty)
    setDirtyRecursively(true);
  else if (batchNode)
    batchNode->markQuadsOutdated();  // the last round may have passed it by: a script adds quad and child apart
}

void Sprite::setVisible(bool value) {
  const bool changes = visible != value;
  Node::setVisible(value);
  if (changes && !recursiveDirty) setDirtyRecursively(true);
}

void Sprite::setDirtyRecursively(bool value) {
  recursiveDirty = value;
  setDirty(value);
  for (Node* child : children.all())
    if (auto* sprite = dynamic_cast<Sprite*>(child)) sprite->setDirtyRecursively(true);
}

// ---- Children ----

void Sprite::addChild(Node* child, int order, int childTag) {
  if (batchNode && !batchNode->accepts(child)) return;
  Node::addChild(child, order, childTag);
  if (batchNode) setReorderChildDirtyRecursively();
}

void Sprite::addChild(Node* child, int order, const std::string& childName) {
  if (batchNode && !batchNode->accepts(child)) return;
  Node::addChild(child, order, childName);
  if (batchNode) setReorderChildDirtyRecursively();
}

bool Sprite::childAdded(Node* child) {
  if (!batchNode) return true;
  if (!batchNode->accepts(child)) return false;  // a handler has put this sprite into the batch only now
  auto* sprite = static_cast<Sprite*>(child);
  batchNode->appendChild(sprite);
  return sprite->batchNode == batchNode;  // else there is no room for its quad
}

void Sprite::childRemoved(Node* child) {
  if (batchNode) batchNode->removeSpriteFromAtlas(dynamic_cast<Sprite*>(child));
}

void Sprite::reorderChild(Node* child, int order) {
  Node::reorderChild(child, order);
  if (batchNode) setReorderChildDirtyRecursively();
}

void Sprite::sortAllChildren() {
  if (!children.isUnsorted()) return;
  Node::sortAllChildren();
  if (!batchNode) return;
  for (Node* child : children.all()) child->sortAllChildren();
}

// All the way up: the batch node only renumbers what is marked.
void Sprite::setReorderChildDirtyRecursively() {
  children.setUnsorted(true);
  if (auto* sprite = parent == batchNode ? nullptr : dynamic_cast<Sprite*>(parent))
    sprite->setReorderChildDirtyRecursively();
  else if (batchNode)
    batchNode->reorderBatch(true);
}

}  // namespace engine
