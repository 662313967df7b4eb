// Moves one bone along its track: first from where it stands into the track, then from key frame to key frame, where it
// also switches the bone's display, order and blending and raises the frame events. It writes the bone's tween data.
// Every bone has one, and ArmatureAnimation starts and steps them. Once the bone is gone it does nothing.
#pragma once
#include "engine/editor/studio/armature/AnimationData.h"
#include "engine/editor/studio/armature/ProcessBase.h"
#include "engine/foundation/base/RefPtr.h"

namespace studio {

class ArmatureAnimation;
class Bone;

class Tween final : public ProcessBase {
 public:
  static Tween* create(Bone* bone);
  Tween();
  ~Tween() override;
  bool init(Bone* bone);

  void play(MovementBoneData* track, int durationTo, int durationTween, int loop, int tweenEasing);
  void gotoAndPlay(int frameIndex);
  void gotoAndPause(int frameIndex);

  void setAnimation(ArmatureAnimation* value);  // which takes the frame events
  ArmatureAnimation* getAnimation() const;
  void setMovementBoneData(MovementBoneData* track);
  MovementBoneData* getMovementBoneData() const { return movementBoneData; }

 private:
  // All of these expect the bone, and a track with a key frame.
  void updateHandler() override;
  void endBlend();
  void beginPass();
  void searchAgain();  // the next step does not trust the segment that it has
  // Finds the segment for a place in the pass, and answers how far along it the bone is.
  float updateFrameData(float percent, bool raiseEvents = true);
  void findSegment(float time, bool raiseEvents);
  const FrameData* walkTo(float time, bool raiseEvents);  // answers the key frame that holds at that time
  float ease(float fraction) const;
  void setBetween(const FrameData& start, const FrameData& end, bool limit = true);
  void arriveKeyFrame(const FrameData& key);
  void tweenNodeTo(float percent, FrameData& node);
  void tweenColorTo(float percent, FrameData& node);

  engine::WeakPtr<Bone> bone;
  engine::RefPtr<FrameData> tweenData;  // the bone's
  engine::RefPtr<MovementBoneData> movementBoneData;
  engine::WeakPtr<ArmatureAnimation> animation;

  // ---- The segment ----
  float totalDuration = 0;    // the frame at which it starts
  float betweenDuration = 0;  // its length
  int frameTweenEasing = 0;
  int toIndex = 0;             // of the key frame at its end, where the next search begins
  bool passLastFrame = false;  // the time has reached the last key frame
  bool newPass = false;        // a pass has ended since the last search
  BaseData between;            // the change from its start to its end
  FrameData from;              // its start
};

}  // namespace studio
