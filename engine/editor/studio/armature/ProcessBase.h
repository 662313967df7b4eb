// The clock of a movement, shared by its player (ArmatureAnimation) and by the tween of every bone. It counts frames of
// 1/60 second through two phases: the blend from the old pose into the movement, then the movement's passes.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace studio {

enum AnimationType {        // the phase; blends are negative
  SINGLE_FRAME = -4,        // a movement without length
  ANIMATION_NO_LOOP,        // the blend into a movement that plays once
  ANIMATION_TO_LOOP_FRONT,  // the blend into one that repeats
  ANIMATION_TO_LOOP_BACK,   // nothing leads here
  ANIMATION_LOOP_FRONT,     // the passes of one that repeats
  ANIMATION_LOOP_BACK,      // before the first play
  ANIMATION_MAX             // the pass of one that plays once
};

class ProcessBase : public engine::Ref {
 public:
  virtual void pause();
  virtual void resume();
  virtual void stop();
  virtual void update(float delta);  // a step above one second is dropped

  int getCurrentFrameIndex() const;
  void setProcessScale(float scale) { processScale = scale; }
  float getProcessScale() const { return processScale; }
  void setIsPause(bool value) { paused = value; }
  bool isPause() const { return paused; }
  void setIsComplete(bool value) { complete = value; }
  bool isComplete() const { return complete; }
  void setIsPlaying(bool value) { playing = value; }
  bool isPlaying() const { return playing; }
  float getCurrentPercent() const { return currentPercent; }  // of the phase, 0 to 1
  int getRawDuration() const { return rawDuration; }

 protected:
  void play(int durationTo, int passLength, bool loop, int easing);  // expects rawDuration to be set
  void gotoFrame(int frameIndex);                                    // ends the blend, and goes on from that frame
  void finish();                                                     // at the end of the one pass
  float frameAt(float percent) const;
  virtual void updateHandler() = 0;  // after each step, in which currentPercent may have passed 1

  float processScale = 1;
  bool paused = true;
  bool complete = true;
  bool playing = false;
  AnimationType loopType = ANIMATION_LOOP_BACK;
  int rawDuration = 0;     // the frames that the movement has
  int durationTween = 0;   // and those that a pass takes
  int tweenEasing = 0;     // of the whole movement
  int nextFrameIndex = 0;  // the length of the phase
  float currentFrame = 0;  // in the phase
  float currentPercent = 0;
};

}  // namespace studio
