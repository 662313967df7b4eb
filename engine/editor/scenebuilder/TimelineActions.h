// The actions that timelines need beyond those of engine/actions. CCBAnimationManager makes them from keyframes.
#pragma once
#include <string>

#include "engine/actions/EaseActions.h"
#include "engine/scene/core/ActionInstant.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace scenebuilder {

// For sprites; nothing happens to other nodes, or without a frame.
class CCBSetSpriteFrame : public engine::Created<CCBSetSpriteFrame, engine::ActionInstant> {
 public:
  static CCBSetSpriteFrame* create(engine::SpriteFrame* frame);
  FiniteTimeAction* reverse() const override { return clone(); }
  void update(float) override;

 protected:
  auto fields() { return std::tie(spriteFrame); }

 private:
  engine::RefPtr<engine::SpriteFrame> spriteFrame;
};

class CCBSoundEffect : public engine::Created<CCBSoundEffect, engine::ActionInstant> {
 public:
  static CCBSoundEffect* create(const std::string& soundFile);
  FiniteTimeAction* reverse() const override { return clone(); }
  void update(float) override;

 protected:
  auto fields() { return std::tie(soundFile); }

 private:
  std::string soundFile;
};

// Turns to an angle by the whole difference, not by the shorter way: from 350 to 10 it goes back through 180.
template <class Self, auto Get, auto Set>
class TurnTo : public engine::Created<Self, engine::ActionInterval> {
 public:
  static Self* create(float duration, float angle) { return TurnTo::with(duration, angle); }
  void startWithTarget(engine::Node* node) override {
    engine::ActionInterval::startWithTarget(node);
    if (node) startAngle = (node->*Get)();
  }
  void update(float time) override {
    if (engine::Node* node = this->target) (node->*Set)(startAngle + (destinationAngle - startAngle) * time);
  }

 protected:
  auto fields() { return std::tie(this->duration, destinationAngle); }

 private:
  float startAngle = 0, destinationAngle = 0;
};
class CCBRotateTo : public TurnTo<CCBRotateTo, &engine::Node::getRotation, &engine::Node::setRotation> {};
class CCBRotateXTo : public TurnTo<CCBRotateXTo, &engine::Node::getRotationSkewX, &engine::Node::setRotationSkewX> {};
class CCBRotateYTo : public TurnTo<CCBRotateYTo, &engine::Node::getRotationSkewY, &engine::Node::setRotationSkewY> {};

// Shows the end of its inner action from the first step on, and lasts as long.
inline float instantEase(float time) { return time < 0 ? 0 : 1; }
class CCBEaseInstant : public engine::Eased<CCBEaseInstant, instantEase> {};

}  // namespace scenebuilder
