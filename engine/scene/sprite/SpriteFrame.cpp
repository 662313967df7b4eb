#include "engine/scene/sprite/SpriteFrame.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

namespace {

float scaleFactor() { return Director::getInstance()->getContentScaleFactor(); }

Rect scaled(const Rect& rect, float factor) { return {rect.origin * factor, rect.size * factor}; }

constexpr auto withTexture = [](SpriteFrame* frame, const auto&... arguments) {
  return frame->initWithTexture(arguments...);
};
constexpr auto withFilename = [](SpriteFrame* frame, const auto&... arguments) {
  return frame->initWithTextureFilename(arguments...);
};

}  // namespace

// ---- Creation ----

SpriteFrame* SpriteFrame::create(const std::string& filename, const Rect& rect) {
  return make<SpriteFrame, withFilename>(filename, rect);
}

SpriteFrame* SpriteFrame::create(const std::string& filename, const Rect& rect, bool rotated, const Vec2& offset,
                                 const Size& originalSize) {
  return make<SpriteFrame, withFilename>(filename, rect, rotated, offset, originalSize);
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rect) {
  return make<SpriteFrame, withTexture>(texture, rect);
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated, const Vec2& offset,
                                            const Size& originalSize) {
  return make<SpriteFrame, withTexture>(texture, rect, rotated, offset, originalSize);
}

SpriteFrame::SpriteFrame() = default;

SpriteFrame::~SpriteFrame() = default;

bool SpriteFrame::initWithTexture(Texture2D* newTexture, const Rect& points) {
  Rect pixels = scaled(points, scaleFactor());
  return initWithTexture(newTexture, pixels, false, {}, pixels.size);
}

bool SpriteFrame::initWithTexture(Texture2D* newTexture, const Rect& pixels, bool turned, const Vec2& offsetPixels,
                                  const Size& originalSizePixels) {
  initWithTextureFilename("", pixels, turned, offsetPixels, originalSizePixels);
  texture = newTexture;
  return true;
}

bool SpriteFrame::initWithTextureFilename(const std::string& filename, const Rect& points) {
  Rect pixels = scaled(points, scaleFactor());
  return initWithTextureFilename(filename, pixels, false, {}, pixels.size);
}

bool SpriteFrame::initWithTextureFilename(const std::string& filename, const Rect& pixels, bool turned,
                                          const Vec2& offsetPixels, const Size& originalSizePixels) {
  texture = nullptr;
  textureFilename = filename;
  rotated = turned;
  setRectInPixels(pixels);
  setOffsetInPixels(offsetPixels);
  originalSizeInPixels = originalSizePixels;
  originalSize = originalSizePixels / scaleFactor();
  return true;
}

SpriteFrame* SpriteFrame::clone() const {
  SpriteFrame* copy = create(textureFilename, rectInPixels, rotated, offsetInPixels, originalSizeInPixels);
  copy->texture = texture;
  return copy;
}

// ---- Texture and geometry ----

Texture2D* SpriteFrame::getTexture() const {
  if (texture || textureFilename.empty()) return texture;
  return Director::getInstance()->getTextureCache()->addImage(textureFilename);
}

void SpriteFrame::setTexture(Texture2D* value) { texture = value; }

void SpriteFrame::setRect(const Rect& points) {
  rect = points;
  rectInPixels = scaled(points, scaleFactor());
}

void SpriteFrame::setRectInPixels(const Rect& pixels) {
  rectInPixels = pixels;
  rect = {pixels.origin / scaleFactor(), pixels.size / scaleFactor()};
}

void SpriteFrame::setOffset(const Vec2& points) {
  offset = points;
  offsetInPixels = points * scaleFactor();
}

void SpriteFrame::setOffsetInPixels(const Vec2& pixels) {
  offsetInPixels = pixels;
  offset = pixels / scaleFactor();
}

}  // namespace engine
