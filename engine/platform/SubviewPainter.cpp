#include "engine/platform/SubviewPainter.h"

#include <utility>

#include "engine/director/Director.h"
#include "engine/platform/EAGLView.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

namespace {

void fill(RefPtr<Texture2D>& texture, const kit::Bitmap& bitmap) {
  if (texture && texture->getPixelsWide() == bitmap.width && texture->getPixelsHigh() == bitmap.height) {
    texture->updateWithData(bitmap.pixels.data(), 0, 0, bitmap.width, bitmap.height);
    return;
  }
  texture = RefPtr<Texture2D>::adopt(new Texture2D);
  texture->initWithData(bitmap.pixels.data(), std::ssize(bitmap.pixels), PixelFormat::RGBA8888, bitmap.width,
                        bitmap.height);
}

void blackOut() {
  const Color4F before = GL::getClearColor();
  GL::clearColor(Color4F(0, 0, 0, 1));
  GL::clear(GL_COLOR_BUFFER_BIT);
  GL::clearColor(before);
}

}  // namespace

SubviewPainter::SubviewPainter() = default;
SubviewPainter::~SubviewPainter() = default;

void SubviewPainter::draw(const EAGLView& surface) {
  collectLayers(surface);
  if (layers.empty()) return;

  const GL::Box viewport = GL::getViewport();
  const bool scissor = GL::isScissorEnabled(), depth = GL::isDepthTestEnabled();
  GL::viewport({0, 0, surface.getWidth(), surface.getHeight()});  // also the bars beside the design
  GL::setEnabled(GL_SCISSOR_TEST, false);
  GL::setEnabled(GL_DEPTH_TEST, false);
  GL::blendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

  using Stack = Director::MatrixStackType;
  Director* director = Director::getInstance();
  const kit::Rect all = surface.bounds();
  Mat4 projection;
  Mat4::createOrthographicOffCenter(0, float(all.width), 0, float(all.height), -1, 1, &projection);
  director->pushMatrix(Stack::PROJECTION);
  director->loadMatrix(Stack::PROJECTION, projection);
  director->pushMatrix(Stack::MODELVIEW);
  director->loadIdentityMatrix(Stack::MODELVIEW);

  for (Layer& layer : layers) drawLayer(layer, all.height);

  director->popMatrix(Stack::MODELVIEW);
  director->popMatrix(Stack::PROJECTION);
  GL::setEnabled(GL_DEPTH_TEST, depth);
  GL::setEnabled(GL_SCISSOR_TEST, scissor);
  GL::viewport(viewport);
}

// A layer may get another view than in the last frame: the edition then tells that its texture is outdated.
void SubviewPainter::collectLayers(const EAGLView& surface) {
  std::size_t count = 0;
  for (kit::View* view : surface.subviews()) {
    const kit::ViewPicture* picture = view->isHidden() ? nullptr : view->picture();
    if (!picture) continue;
    if (count == layers.size()) layers.emplace_back();
    Layer& layer = layers[count++];
    layer.picture = picture;
    layer.place = picture->place;
    layer.place.x += view->frame().x;
    layer.place.y += view->frame().y;
  }
  layers.resize(count);
}

void SubviewPainter::drawLayer(Layer& layer, double surfaceHeight) {
  const kit::ViewPicture& picture = *layer.picture;
  if (std::exchange(layer.edition, picture.edition) != picture.edition || !layer.texture)
    fill(layer.texture, picture.bitmap);
  if (picture.coversAll) blackOut();
  const kit::Rect& place = layer.place;
  layer.texture->drawInRect(
      {float(place.x), float(surfaceHeight - place.y - place.height), float(place.width), float(place.height)});
}

}  // namespace engine
