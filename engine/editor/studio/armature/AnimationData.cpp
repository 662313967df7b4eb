/*
 * Makes the autoreleased records that hold a figure's movements, tracks and key frames, copies the
 * pose and tween settings of a key frame, and files movements under their names.
 */
#include "engine/editor/studio/armature/AnimationData.h"

#include "engine/foundation/base/make.h"

using namespace engine;

namespace studio {

FrameData* FrameData::create() { return autoreleased(new FrameData); }

void FrameData::copy(const BaseData* source) {
  BaseData::copy(source);
  auto* frame = dynamic_cast<const FrameData*>(source);
  // A source that is no FrameData has given its base values by now; the tween settings and the
  // display index here stay as they were.
  if (!frame) return;
  duration = frame->duration;
  tweenEasing = frame->tweenEasing;
  easingParams = frame->easingParams;
  isTween = frame->isTween;
  displayIndex = frame->displayIndex;
  blendFunc = frame->blendFunc;
}

MovementBoneData* MovementBoneData::create() { return autoreleased(new MovementBoneData); }

MovementData* MovementData::create() { return autoreleased(new MovementData); }

AnimationData* AnimationData::create() { return autoreleased(new AnimationData); }

void AnimationData::addMovement(MovementData* movement) {
  movementDataDic.insert(movement->name, movement);
  movementNames.push_back(movement->name);
}

}  // namespace studio
