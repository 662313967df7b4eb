#include "engine/scene/offscreen/GridBase.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/platform/GLView.h"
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
  const RefPtr<Texture2D> picture = pictureOfWindow();
  coversWindow = picture && cover(Director::getInstance()->getWinSize(), size, picture, false);
  return coversWindow;
}

bool GridBase::initWithSize(const Size& size, Texture2D* picture, bool flipped) {
  coversWindow = false;
  return cover(picture ? picture->getContentSize() : Size(), size, picture, flipped);
}

// As many pixels as the scene has in the window, whatever the pictures have: the effect does not blur it.
RefPtr<Texture2D> GridBase::pictureOfWindow() {
  const Director* director = Director::getInstance();
  const GLView* view = director->getOpenGLView();
  const Size& scene = director->getWinSize();
  const float scaleX = view ? view->getScaleX() : 1, scaleY = view ? view->getScaleY() : 1;
  auto picture = RefPtr<Texture2D>::adopt(new Texture2D);
  const bool isMade =
      picture->initWithData(nullptr, 0, PixelFormat::RGBA8888, GLView::wholePixels(scene.width * scaleX),
                            GLView::wholePixels(scene.height * scaleY));
  return isMade ? picture : nullptr;
}

bool GridBase::cover(const Size& scene, const Size& size, Texture2D* picture, bool flipped) {
  if (!picture || !(scene.width > 0 && scene.height > 0) || !(size.width >= 1 && size.height >= 1)) {
    log("Grid: expected a texture and one cell or more, got %g x %g", double(size.width), double(size.height));
    return false;
  }
  active = false;
  reuseGrid = 0;
  gridSize = size;
  texture = picture;
  textureFlipped = flipped;
  covered = scene;
  step = {covered.width / size.width, covered.height / size.height};
  grabber = RefPtr<Grabber>::adopt(new Grabber);
  grabber->attachTexture(texture);
  calculateVertexPoints();
  return hasShape();
}

void GridBase::followWindow() {
  const Size& scene = Director::getInstance()->getWinSize();
  if (!coversWindow || scene == covered) return;
  const RefPtr<Texture2D> picture = pictureOfWindow();
  coversWindow = picture;
  if (!picture) return;
  texture = picture;
  grabber->attachTexture(texture);
  const Vec2 factors(scene.width / covered.width, scene.height / covered.height);
  covered = scene;
  step = {step.x * factors.x, step.y * factors.y};
  stretch(factors);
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
  if (!texture) return;
  Director* director = Director::getInstance();
  const Size pixels = texture->getContentSizeInPixels();
  GL::viewport({0, 0, toInt(pixels.width), toInt(pixels.height)});
  director->loadMatrix(Director::MatrixStackType::PROJECTION, getProjection());
  director->loadIdentityMatrix(Director::MatrixStackType::MODELVIEW);
}

Mat4 GridBase::getProjection() const {
  Mat4 flat;
  Mat4::createOrthographicOffCenter(0, covered.width, 0, covered.height, -1024, 1024, &flat);
  return flat;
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
