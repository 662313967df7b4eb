#include "engine/scene/offscreen/GridBase.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/offscreen/Grabber.h"

namespace engine {

GridBase* GridBase::create(const Size& size) { return make<GridBase, sized>(size); }
GridBase* GridBase::create(const Size& size, Texture2D* texture, bool flipped) {
  return make<GridBase, sized>(size, texture, flipped);
}

GridBase::GridBase() = default;
GridBase::~GridBase() = default;

bool GridBase::initWithSize(const Size& size) {
  Size window = Director::getInstance()->getWinSizeInPixels();
  auto picture = RefPtr<Texture2D>::adopt(new Texture2D);
  return picture->initWithData(nullptr, 0, PixelFormat::RGBA8888, toInt(window.width), toInt(window.height)) &&
         initWithSize(size, picture, false);
}

bool GridBase::initWithSize(const Size& size, Texture2D* picture, bool flipped) {
  if (!picture || !(size.width >= 1 && size.height >= 1)) {
    log("Grid: expected a texture and one cell or more, got %g x %g", double(size.width), double(size.height));
    return false;
  }
  active = false;
  reuseGrid = 0;
  gridSize = size;
  texture = picture;
  textureFlipped = flipped;
  Size content = texture->getContentSize();
  step = {content.width / size.width, content.height / size.height};
  grabber = RefPtr<Grabber>::adopt(new Grabber);
  grabber->attachTexture(texture);
  calculateVertexPoints();
  return hasShape();
}

void GridBase::setActive(bool value) {
  active = value;
  Director* director = Director::getInstance();
  if (!active) director->setProjection(director->getProjection());
}

void GridBase::setTextureFlipped(bool flipped) {
  if (textureFlipped == flipped) return;
  textureFlipped = flipped;
  calculateVertexPoints();
}

void GridBase::set2DProjection() {
  Director* director = Director::getInstance();
  Size window = director->getWinSizeInPixels();
  GL::viewport({0, 0, toInt(window.width), toInt(window.height)});
  Mat4 flat;
  Mat4::createOrthographicOffCenter(0, window.width, 0, window.height, -1, 1, &flat);
  director->loadMatrix(Director::MatrixStackType::PROJECTION, flat);
  director->loadIdentityMatrix(Director::MatrixStackType::MODELVIEW);
}

// The matrix itself is kept, and not its kind: it may be that of a camera.
void GridBase::beforeDraw() {
  if (!grabber) return;
  projection = Director::getInstance()->getMatrix(Director::MatrixStackType::PROJECTION);
  set2DProjection();
  grabber->beginCapture();
}

void GridBase::afterDraw(Node*) {
  if (!grabber) return;
  grabber->endCapture();
  Director* director = Director::getInstance();
  director->loadMatrix(Director::MatrixStackType::PROJECTION, projection);
  beforeBlit();
  blit();
  afterBlit();
}

}  // namespace engine
