// A sequence of sprite frames with its timing. The Animate action plays it on a sprite; AnimationCache keeps it.
#pragma once
#include <string>

#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/scene/sprite/AnimationFrame.h"

namespace engine {

class Texture2D;

class Animation : public Ref {
 public:
  static Animation* create();
  static Animation* create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops = 1);
  static Animation* createWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay = 0, unsigned loops = 1);
  Animation();
  ~Animation() override;
  bool init();
  bool initWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay, unsigned loops);
  bool initWithAnimationFrames(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops);
  Animation* clone() const;  // shares the frames

  // Each lasts one unit.
  void addSpriteFrame(SpriteFrame* frame);
  void addSpriteFrameWithFile(const std::string& filename);
  void addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect);

  const Vector<AnimationFrame*>& getFrames() const { return frames; }
  void setFrames(const Vector<AnimationFrame*>& value) { frames = value; }
  float getTotalDelayUnits() const { return totalDelayUnits; }
  float getDelayPerUnit() const { return delayPerUnit; }  // seconds
  void setDelayPerUnit(float seconds) { delayPerUnit = seconds; }
  float getDuration() const { return totalDelayUnits * delayPerUnit; }  // of one loop
  unsigned getLoops() const { return loops; }
  void setLoops(unsigned value) { loops = value; }
  bool getRestoreOriginalFrame() const { return restoreOriginalFrame; }  // after the last loop
  void setRestoreOriginalFrame(bool value) { restoreOriginalFrame = value; }

 private:
  Vector<AnimationFrame*> frames;
  float totalDelayUnits = 0;
  float delayPerUnit = 0;
  unsigned loops = 0;
  bool restoreOriginalFrame = false;
};

}  // namespace engine
