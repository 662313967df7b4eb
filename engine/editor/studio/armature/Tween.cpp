#include "engine/editor/studio/armature/Tween.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/actions/TweenFunction.h"
#include "engine/editor/studio/armature/Armature.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"

using namespace engine;

namespace studio {

namespace {

constexpr int noTween = TweenFunction::TweenTypeEnd;  // during such a segment the bone keeps the values that it has

}  // namespace

Tween* Tween::create(Bone* bone) { return make<Tween>(bone); }

Tween::Tween() = default;

Tween::~Tween() = default;

bool Tween::init(Bone* owner) {
  bone = owner;
  tweenData = owner->getTweenData();
  tweenData->displayIndex = -1;
  animation = owner->getArmature() ? owner->getArmature()->getAnimation() : nullptr;
  return true;
}

void Tween::play(MovementBoneData* track, int durationTo, int passLength, int loop, int easing) {
  const RefPtr<Bone> kept = bone.get();
  if (!kept || track->frameList.empty()) return;
  const bool sameTrack = movementBoneData == track;
  setMovementBoneData(track);
  rawDuration = toInt(track->duration);
  ProcessBase::play(durationTo, toInt(float(passLength) * track->scale), loop, easing);

  const RefPtr<FrameData> first = track->frameList.front();
  tweenData->displayIndex = first->displayIndex;
  FrameData pose;
  pose.copy(tweenData);
  pose.isTween = true;

  if (rawDuration != 0 && loop && track->delay != 0) {
    // The blend heads for the pose at the delayed start.
    const float fraction = updateFrameData(1 - track->delay, false);
    FrameData target;
    target.copy(&from);
    target.tweenRotate = 0;
    tweenNodeTo(fraction, target);
    setBetween(pose, target);
  } else if (rawDuration == 0 || sameTrack || durationTo == 0) {  // without a length no clock would run the blend
    setBetween(*first, *first);
  } else {
    setBetween(pose, *first);
  }
  frameTweenEasing = TweenFunction::Linear;
  tweenNodeTo(0, *tweenData);
}

void Tween::gotoAndPlay(int frameIndex) {
  gotoFrame(frameIndex);
  toIndex = 0;
  searchAgain();
}

void Tween::gotoAndPause(int frameIndex) {
  gotoAndPlay(frameIndex);
  pause();
}

void Tween::setAnimation(ArmatureAnimation* value) { animation = value; }

ArmatureAnimation* Tween::getAnimation() const { return animation; }

void Tween::setMovementBoneData(MovementBoneData* track) {
  movementBoneData = track;
  toIndex = 0;
  searchAgain();
}

// ---- The clock ----

void Tween::updateHandler() {
  const RefPtr<Bone> kept = bone.get();  // a key frame may start a nested armature, whose listeners may do anything
  if (!kept || !movementBoneData) return;

  bool passEnded = false;
  if (currentPercent >= 1) {
    if (loopType == ANIMATION_NO_LOOP || loopType == ANIMATION_TO_LOOP_FRONT)
      endBlend();
    else if (loopType == SINGLE_FRAME || loopType == ANIMATION_MAX)
      finish();
    else
      passEnded = true;
  }

  // The step that ends a pass shows its end, but a delayed track is in the next pass already.
  const bool inNextPass = passEnded && currentPercent > 1 && movementBoneData->delay != 0;
  if (inNextPass) beginPass();
  if (loopType < 0 && currentPercent < 1) currentPercent = float(std::sin(currentPercent * std::numbers::pi / 2));
  const float fraction = loopType < 0 ? currentPercent : updateFrameData(currentPercent);
  if (frameTweenEasing != noTween) tweenNodeTo(fraction, *tweenData);
  if (passEnded && !inNextPass) beginPass();
}

void Tween::endBlend() {
  if (loopType == ANIMATION_NO_LOOP) {
    loopType = ANIMATION_MAX;
    currentPercent = durationTween > 0 ? (currentPercent - 1) * float(nextFrameIndex) / float(durationTween) : 1;
    if (currentPercent >= 1) finish();
    nextFrameIndex = durationTween;
  } else {
    loopType = ANIMATION_LOOP_FRONT;
    currentPercent = std::fmod(1 - movementBoneData->delay, 1.0f);
    nextFrameIndex = std::max(durationTween, 1);
  }
  currentFrame = currentPercent * float(nextFrameIndex);
  toIndex = 0;
  searchAgain();
}

void Tween::beginPass() {
  newPass = true;
  passLastFrame = false;
}

// ---- Key frames ----

void Tween::searchAgain() {
  totalDuration = betweenDuration = 0;
  passLastFrame = false;
}

float Tween::updateFrameData(float percent, bool raiseEvents) {
  if (percent > 1 && movementBoneData->delay != 0) percent = std::fmod(percent, 1.0f);
  const float time = frameAt(percent);
  const bool wentRound = std::exchange(newPass, false);
  if (std::isnan(time)) return 0;  // no two keys enclose it
  if (time < totalDuration || time >= totalDuration + betweenDuration)
    findSegment(time, raiseEvents);
  else if (wentRound)  // into the same segment: its event comes again, but a nested movement must not start anew
    walkTo(time, raiseEvents);
  return betweenDuration > 0 ? ease((time - totalDuration) / betweenDuration) : 0;
}

void Tween::findSegment(float time, bool raiseEvents) {
  const RefPtr<MovementBoneData> track = movementBoneData;
  const Vector<FrameData*>& keys = track->frameList;
  // Before the first key frame and from the last one on, the bone stays at that key.
  betweenDuration = 0;
  if (time < float(keys.front()->frameID)) return setBetween(*keys.front(), *keys.front());
  const bool atEnd = time >= float(keys.back()->frameID);
  if (atEnd && passLastFrame) return setBetween(*keys.back(), *keys.back());
  passLastFrame = atEnd;

  const FrameData* start = walkTo(time, raiseEvents);
  const FrameData* end = atEnd ? start : keys[toIndex];
  totalDuration = float(start->frameID);
  betweenDuration = float(end->frameID) - totalDuration;
  frameTweenEasing = start->tweenEasing;
  setBetween(*start, *end, false);
}

// Onward from the old segment, and round the end, so that every key frame on the way raises its event.
const FrameData* Tween::walkTo(float time, bool raiseEvents) {
  const Vector<FrameData*>& keys = movementBoneData->frameList;
  const bool atEnd = time >= float(keys.back()->frameID);
  while (true) {  // in whatever order the keys stand, some two neighbours enclose a time between the first and the last
    const FrameData* key = keys[toIndex];
    toIndex = toIndex + 1 < keys.size() ? toIndex + 1 : 0;
    if (raiseEvents && animation && !key->strEvent.empty())
      animation->frameEvent(bone, key->strEvent, key->frameID, toInt(time));
    if (atEnd ? toIndex == 0 : time >= float(key->frameID) && time < float(keys[toIndex]->frameID)) return key;
  }
}

float Tween::ease(float fraction) const {
  const int type = frameTweenEasing != TweenFunction::Linear ? frameTweenEasing : tweenEasing;
  if (type == TweenFunction::Linear || type == noTween) return fraction;
  const std::vector<float>& parameters = from.easingParams;
  if (type == TweenFunction::CustomEasing && parameters.size() < 8) return fraction;
  return TweenFunction::tweenTo(fraction, TweenFunction::TweenType(type),
                                parameters.empty() ? nullptr : parameters.data());
}

void Tween::setBetween(const FrameData& start, const FrameData& end, bool limit) {
  // A bone that appears or vanishes does so in place.
  const bool appears = start.displayIndex < 0 && end.displayIndex >= 0;
  const bool vanishes = end.displayIndex < 0 && start.displayIndex >= 0;
  from.copy(appears ? &end : &start);
  between.subtract(appears || vanishes ? &end : &start, &end, limit);
  if (!start.isTween) {
    tweenData->copy(&start);
    tweenData->isTween = true;
  }
  arriveKeyFrame(start);
}

void Tween::arriveKeyFrame(const FrameData& key) {
  if (!bone->getDisplayManager()->isForceChangeDisplay()) bone->changeDisplayWithIndex(key.displayIndex, false);
  tweenData->zOrder = key.zOrder;
  bone->updateZOrder();
  bone->setBlendFunc(key.blendFunc);
  if (Armature* child = bone->getChildArmature(); child && !key.strMovement.empty())
    child->getAnimation()->play(key.strMovement);
}

// ---- Between them ----

void Tween::tweenNodeTo(float percent, FrameData& node) {
  if (!from.isTween) percent = 0;
  node.x = from.x + percent * between.x;
  node.y = from.y + percent * between.y;
  node.scaleX = from.scaleX + percent * between.scaleX;
  node.scaleY = from.scaleY + percent * between.scaleY;
  node.skewX = from.skewX + percent * between.skewX;
  node.skewY = from.skewY + percent * between.skewY;
  bone->setTransformDirty(true);
  if (between.isUseColorInfo) tweenColorTo(percent, node);
}

void Tween::tweenColorTo(float percent, FrameData& node) {
  for (auto channel : {&Pose::a, &Pose::r, &Pose::g, &Pose::b})  // a curve may lead beyond both ends
    node.*channel = saturate<std::uint8_t>(float(from.*channel) + percent * float(between.*channel));
  bone->updateColor();
}

}  // namespace studio
