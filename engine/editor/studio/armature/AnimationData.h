// What a file tells about the movements of a figure: each has a track for every bone that it moves, and a track is a
// list of key frames. Time counts in frames of 1/60 second. Getters by index answer null outside the list.
#pragma once
#include "engine/editor/studio/armature/ArmatureData.h"

namespace studio {

class FrameData : public BaseData {
 public:
  static FrameData* create();

  void copy(const BaseData* source) override;  // of a key frame all but frameID and the texts

  int frameID = 0;                  // the frame at which it starts
  int duration = 1;                 // up to the next one, in files that count so
  int tweenEasing = 0;              // a TweenFunction::TweenType, on the way to the next one
  std::vector<float> easingParams;  // of that curve
  bool isTween = true;              // false: the bone stays until the next one
  int displayIndex = 0;             // negative: the bone shows nothing
  engine::BlendFunc blendFunc = engine::BlendFunc::ALPHA_PREMULTIPLIED;
  std::string strEvent;
  std::string strMovement;  // for the armature that the bone shows
  std::string strSound, strSoundEffect;
};

class MovementBoneData : public engine::Ref {  // a track
 public:
  static MovementBoneData* create();

  void addFrameData(FrameData* frame) { frameList.pushBack(frame); }
  FrameData* getFrameData(int index) const { return entryOrNull(frameList, index); }

  float delay = 0;  // behind the movement, as a fraction of it
  float scale = 1;  // of the time that a pass takes
  float duration = 0;
  std::string name;  // of the bone
  engine::Vector<FrameData*> frameList;
};

class MovementData : public engine::Ref {
 public:
  static MovementData* create();

  void addMovementBoneData(MovementBoneData* track) { movBoneDataDic.insert(track->name, track); }
  MovementBoneData* getMovementBoneData(const std::string& boneName) const { return movBoneDataDic.at(boneName); }

  std::string name;
  int duration = 0;
  float scale = 1;        // of the speed
  int durationTo = 0;     // of the blend into it
  int durationTween = 0;  // of one pass when it is played; 0: its duration
  bool loop = true;
  int tweenEasing = 0;  // for the key frames that name none
  engine::Map<std::string, MovementBoneData*> movBoneDataDic;
};

class AnimationData : public engine::Ref {
 public:
  static AnimationData* create();

  void addMovement(MovementData* movement);  // takes the place of one with that name, which is then listed twice
  MovementData* getMovement(const std::string& movementName) const { return movementDataDic.at(movementName); }
  std::ptrdiff_t getMovementCount() const { return movementDataDic.size(); }

  std::string name;  // of the armature
  engine::Map<std::string, MovementData*> movementDataDic;
  std::vector<std::string> movementNames;  // as they were added
};

}  // namespace studio
