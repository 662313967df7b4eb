#include "engine/scene/sprite/Animation.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace engine {

Animation* Animation::create() { return make<Animation>(); }

Animation* Animation::create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops) {
  return make<Animation, &Animation::initWithAnimationFrames>(frames, delayPerUnit, loops);
}

Animation* Animation::createWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay, unsigned loops) {
  return make<Animation, &Animation::initWithSpriteFrames>(frames, delay, loops);
}

Animation::Animation() = default;

Animation::~Animation() = default;

bool Animation::init() {
  loops = 1;
  delayPerUnit = 0;
  return true;
}

bool Animation::initWithSpriteFrames(const Vector<SpriteFrame*>& spriteFrames, float delay, unsigned loopCount) {
  delayPerUnit = delay;
  loops = loopCount;
  for (SpriteFrame* frame : spriteFrames) addSpriteFrame(frame);
  return true;
}

bool Animation::initWithAnimationFrames(const Vector<AnimationFrame*>& animationFrames, float delay,
                                        unsigned loopCount) {
  delayPerUnit = delay;
  loops = loopCount;
  frames = animationFrames;
  totalDelayUnits = 0;
  for (AnimationFrame* frame : frames) totalDelayUnits += frame->getDelayUnits();
  return true;
}

Animation* Animation::clone() const {
  Animation* copy = create(frames, delayPerUnit, loops);
  copy->restoreOriginalFrame = restoreOriginalFrame;
  return copy;
}

void Animation::addSpriteFrame(SpriteFrame* frame) {
  if (!frame) return log("Animation::addSpriteFrame: there is no frame");
  frames.pushBack(AnimationFrame::create(frame, 1, ValueMapNull));
  ++totalDelayUnits;
}

void Animation::addSpriteFrameWithFile(const std::string& filename) {
  Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(filename);
  if (texture) addSpriteFrameWithTexture(texture, {Vec2(), texture->getContentSize()});
}

void Animation::addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect) {
  addSpriteFrame(SpriteFrame::createWithTexture(texture, rect));
}

}  // namespace engine
