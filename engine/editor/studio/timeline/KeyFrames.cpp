/*
 * Writes the values of key frames into nodes. The show methods are called from onEnter with the
 * frame's own value, and for tweening kinds also from apply with a value in between, so they take
 * the value as an argument and do not read the member.
 */
#include "engine/editor/studio/timeline/KeyFrames.h"

#include <utility>

#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace studio::timeline {

using namespace engine;

void TextureFrame::show(Node& target, const std::string& name) const {
  auto* sprite = dynamic_cast<Sprite*>(&target);
  if (!sprite) return;
  if (SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name))
    return sprite->setSpriteFrame(frame);
  const bool isThere =
      FileUtils::getInstance()->isFileExist(name) || Director::getInstance()->getTextureCache()->getTextureForKey(name);
  // A name that is not found still goes to setTexture once per frame object, so that the miss is
  // told; exchange sets the flag in the same step. Later misses, and an empty name, fall through
  // and blank the sprite.
  if (isThere || (!name.empty() && !std::exchange(toldMissing, true))) return sprite->setTexture(name);
  sprite->setTexture(static_cast<Texture2D*>(nullptr));
  sprite->setTextureRect(Rect());
}

void EventFrame::onEnter(Frame*, int currentFrame) {
  // The first frame of a timeline is also entered while the playhead stands before it.
  if (frameIndex <= unsigned(currentFrame)) emitEvent();
}

void SkewFrame::show(Node& target, const Numbers& degrees) const {
  target.setSkewX(degrees[0]);
  target.setSkewY(degrees[1]);
}

// Takes the same two numbers as SkewFrame but writes them to the rotation skews.
void RotationSkewFrame::show(Node& target, const Numbers& degrees) const {
  target.setRotationSkewX(degrees[0]);
  target.setRotationSkewY(degrees[1]);
}

void PositionFrame::show(Node& target, const Numbers& position) const {
  target.setPosition(Vec2(position[0], position[1]));
}

void ScaleFrame::show(Node& target, const Numbers& scale) const {
  target.setScaleX(scale[0]);
  target.setScaleY(scale[1]);
}

void ColorFrame::show(Node& target, const Numbers& channels) const {
  target.setOpacity(toByte(channels[ALPHA]));
  target.setColor(colorOf(channels));
}

Color3B ColorFrame::colorOf(const Numbers& channels) {
  return {toByte(channels[RED]), toByte(channels[GREEN]), toByte(channels[BLUE])};
}

}  // namespace studio::timeline
