/*
 * Runs transitions on pictures of the scenes instead of the live scenes. takePicture() renders a
 * scene once into a texture; the cross fade then fades the old picture out over the new one, while
 * the progress kinds wipe a single picture over a live scene. Subclasses choose the scene and the
 * direction in prepareProgress() and the shape of the wipe in makeProgressTimer(). When a picture
 * or timer can't be had, the base class's animation plays instead.
 */
#include "engine/content2d/transitions/PictureTransitions.h"

#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/ProgressActions.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/renderer/gl/gl.h"
#include "engine/scene/layer/Layer.h"
#include "engine/scene/layer/ProgressTimer.h"
#include "engine/scene/offscreen/RenderTexture.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

RenderTexture* PictureTransition::takePicture(Scene* scene) {
  Size size = Director::getInstance()->getWinSize();
  auto* picture = RenderTexture::create(toInt(size.width), toInt(size.height), Texture2D::PixelFormat::RGBA8888,
                                        GL_DEPTH24_STENCIL8_OES);
  if (!picture) return nullptr;
  picture->setPosition(size.width / 2, size.height / 2);
  // Opaque black, so places that the scene leaves empty don't let anything show through the
  // picture. The visit has to stay between begin and end to be drawn into the texture.
  picture->beginWithClear(0, 0, 0, 1, 1, 0);  // as the window is before a frame
  scene->visit();
  picture->end();
  return picture;
}

// ---- TransitionCrossFade ----

void TransitionCrossFade::animate() {
  RenderTexture *in = takePicture(inScene), *out = takePicture(outScene);
  hasPictures = in && out;
  if (!hasPictures) return PictureTransition::animate();
  auto* layer = Layer::create();
  layer->addChild(in);
  layer->addChild(out);
  // The old picture was added last and lies on top, so lowering its opacity uncovers the new one:
  // at half opacity, both count about equally.
  out->getSprite()->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);  // fading leaves its colours as they are
  cover(layer, int(0xFADEFADE));
  play(TargetedAction::create(out->getSprite(), FadeTo::create(duration, 0)));
}

void TransitionCrossFade::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  // With pictures, the live scenes are left out, since the pictures already show both. Without
  // them, the fallback animation needs the usual drawing.
  if (!hasPictures) PictureTransition::draw(renderer, transform, flags);
}

// ---- TransitionProgress ----

void TransitionProgress::animate() {
  // Comes first, since it sets captured, from and to, which the steps below read.
  prepareProgress();
  RenderTexture* picture = takePicture(captured);
  ProgressTimer* timer = picture ? makeProgressTimer(picture) : nullptr;
  if (!timer) return PictureTransition::animate();
  // A picture of the old scene shrinks from 100 to 0, so the new scene must already be live
  // beneath it. A picture of the new scene grows over the old one, which therefore stays visible.
  // This waits until the timer exists, so the fallback starts with the scenes untouched.
  if (captured == outScene) hideOutShowIn();
  timer->setPosition(contentSize.width / 2, contentSize.height / 2);
  timer->setPercentage(from);
  cover(timer, 0xC001);
  play(TargetedAction::create(timer, ProgressFromTo::create(duration, from, to)));
}

void TransitionProgress::prepareProgress() {
  captured = outScene;
  from = 100;
  to = 0;
}
void TransitionProgressInOut::prepareProgress() {
  captured = inScene;
  from = 0;
  to = 100;
}

// Without an override there is no timer, and animate() falls back to the base class.
ProgressTimer* TransitionProgress::makeProgressTimer(RenderTexture*) { return nullptr; }

ProgressTimer* TransitionProgress::makeHand(RenderTexture* picture, bool reverse) {
  auto* timer = ProgressTimer::create(picture->getSprite());
  timer->setReverseDirection(reverse);
  return timer;
}

// The change rate tells which sides follow the percentage: {1, 0} changes only the width, {0, 1}
// only the height and {1, 1} both. The midpoint is the place the bar shrinks towards or grows
// from, with {0.5, 0.5} as the centre.
ProgressTimer* TransitionProgress::makeBar(RenderTexture* picture, const Vec2& midpoint, const Vec2& changeRate) {
  auto* timer = ProgressTimer::create(picture->getSprite());
  timer->setType(ProgressTimer::Type::BAR);
  timer->setMidpoint(midpoint);
  timer->setBarChangeRate(changeRate);
  return timer;
}

ProgressTimer* TransitionProgressRadialCCW::makeProgressTimer(RenderTexture* picture) {
  return makeHand(picture, false);
}
ProgressTimer* TransitionProgressRadialCW::makeProgressTimer(RenderTexture* picture) { return makeHand(picture, true); }
ProgressTimer* TransitionProgressHorizontal::makeProgressTimer(RenderTexture* picture) {
  return makeBar(picture, {1, 0}, {1, 0});
}
ProgressTimer* TransitionProgressVertical::makeProgressTimer(RenderTexture* picture) {
  return makeBar(picture, {0, 0}, {0, 1});
}
ProgressTimer* TransitionProgressInOut::makeProgressTimer(RenderTexture* picture) {
  return makeBar(picture, {0.5f, 0.5f}, {1, 1});
}
ProgressTimer* TransitionProgressOutIn::makeProgressTimer(RenderTexture* picture) {
  return makeBar(picture, {0.5f, 0.5f}, {1, 1});
}

}  // namespace engine
