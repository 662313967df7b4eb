#include "engine/scene/sprite/AtlasNode.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

AtlasNode* AtlasNode::create(const std::string& tileFile, int tileWidth, int tileHeight, int itemsToRender) {
  return make<AtlasNode, &AtlasNode::initWithTileFile>(tileFile, tileWidth, tileHeight, itemsToRender);
}
AtlasNode::AtlasNode() = default;
AtlasNode::~AtlasNode() = default;

bool AtlasNode::initWithTileFile(const std::string& tileFile, int tileWidth, int tileHeight, int itemsToRender) {
  Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(tileFile);
  return texture && initWithTexture(texture, tileWidth, tileHeight, itemsToRender);
}

bool AtlasNode::initWithTexture(Texture2D* texture, int tileWidth, int tileHeight, int itemsToRender) {
  if (!texture || tileWidth <= 0 || tileHeight <= 0) {
    log("AtlasNode: expected a texture and a tile size, got %s and %d x %d", texture ? "one" : "none", tileWidth,
        tileHeight);
    return false;
  }
  itemWidth = tileWidth;
  itemHeight = tileHeight;
  colorUnmodified = Color3B::WHITE;
  opacityModifyRGB = true;
  quadsToDraw = std::max(itemsToRender, 0);
  auto atlas = RefPtr<TextureAtlas>::adopt(new TextureAtlas);
  if (!atlas->initWithTexture(texture, quadsToDraw)) return false;
  textureAtlas = atlas;
  updateBlendFunc();
  calculateMaxItems();
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor_noMVP"));
  return true;
}

void AtlasNode::calculateMaxItems() {
  const Texture2D* texture = getTexture();
  Size size = ignoreContentScaleFactor ? texture->getContentSizeInPixels() : texture->getContentSize();
  itemsPerColumn = toInt(size.height / float(itemHeight));
  itemsPerRow = toInt(size.width / float(itemWidth));
}

// ---- Texture ----

Texture2D* AtlasNode::getTexture() const { return textureAtlas ? textureAtlas->getTexture() : nullptr; }

void AtlasNode::setTexture(Texture2D* texture) {
  if (!textureAtlas) return;
  textureAtlas->setTexture(texture);
  updateBlendFunc();
}

void AtlasNode::setTextureAtlas(TextureAtlas* atlas) { textureAtlas = atlas; }

void AtlasNode::updateBlendFunc() {
  const Texture2D* texture = getTexture();
  bool premultiplied = texture && texture->hasPremultipliedAlpha();
  blendFunc = BlendFunc::alpha(premultiplied);
  setOpacityModifyRGB(premultiplied);
}

// ---- Colour ----

const Color3B& AtlasNode::getColor() const { return opacityModifyRGB ? colorUnmodified : Node::getColor(); }

void AtlasNode::setColor(const Color3B& color) {
  colorUnmodified = color;
  auto multiplied = [this](int channel) {
    return std::uint8_t(opacityModifyRGB ? channel * displayedOpacity / 255 : channel);
  };
  Node::setColor({multiplied(colorUnmodified.r), multiplied(colorUnmodified.g), multiplied(colorUnmodified.b)});
}

void AtlasNode::setOpacity(std::uint8_t opacity) {
  Node::setOpacity(opacity);
  if (opacityModifyRGB) setColor(Color3B(colorUnmodified));
}

void AtlasNode::setOpacityModifyRGB(bool modify) {
  Color3B color = getColor();
  opacityModifyRGB = modify;
  setColor(color);
}

// ---- Drawing ----

void AtlasNode::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (!getTexture()) return;
  // An atlas of another size may have been set since.
  auto count = std::clamp<std::ptrdiff_t>(quadsToDraw, 0, textureAtlas->getCapacity());
  quadCommand.init(globalZOrder, getTexture()->getName(), getGLProgramState(), blendFunc, textureAtlas->getQuads(),
                   count, transform);
  renderer->addCommand(&quadCommand);
}

}  // namespace engine
