// One step of an Animation: what is shown, for how many of the animation's time units, and data for listeners.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Value.h"

namespace engine {

class Node;
class SpriteFrame;

class AnimationFrame : public Ref {
 public:
  // The data of the event that tells of a shown frame with user information; valid while the event is dispatched.
  struct DisplayedEventInfo {
    Node* target = nullptr;
    const ValueMap* userInfo = nullptr;
  };

  static AnimationFrame* create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo);
  AnimationFrame();
  ~AnimationFrame() override;
  bool initWithSpriteFrame(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo);
  AnimationFrame* clone() const;  // with a clone of the sprite frame

  SpriteFrame* getSpriteFrame() const { return spriteFrame; }
  void setSpriteFrame(SpriteFrame* frame);
  float getDelayUnits() const { return delayUnits; }
  void setDelayUnits(float units) { delayUnits = units; }
  const ValueMap& getUserInfo() const { return userInfo; }
  void setUserInfo(const ValueMap& info) { userInfo = info; }

 private:
  RefPtr<SpriteFrame> spriteFrame;
  float delayUnits = 0;
  ValueMap userInfo;
};

}  // namespace engine
