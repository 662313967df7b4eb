#include "engine/scene/sprite/AnimationFrame.h"

#include "engine/foundation/base/make.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace engine {

AnimationFrame* AnimationFrame::create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo) {
  return make<AnimationFrame, &AnimationFrame::initWithSpriteFrame>(spriteFrame, delayUnits, userInfo);
}

AnimationFrame::AnimationFrame() = default;

AnimationFrame::~AnimationFrame() = default;

bool AnimationFrame::initWithSpriteFrame(SpriteFrame* frame, float units, const ValueMap& info) {
  spriteFrame = frame;
  delayUnits = units;
  userInfo = info;
  return true;
}

AnimationFrame* AnimationFrame::clone() const {
  return create(spriteFrame ? spriteFrame->clone() : nullptr, delayUnits, userInfo);
}

void AnimationFrame::setSpriteFrame(SpriteFrame* frame) { spriteFrame = frame; }

}  // namespace engine
