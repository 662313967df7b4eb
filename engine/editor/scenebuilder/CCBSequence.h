// The timelines of a document as the reader leaves them: a sequence is one timeline, a sequence property one track of
// it, a keyframe one point on a track. They only hold data; CCBAnimationManager plays them.
#pragma once
#include <string>

#include "engine/editor/scenebuilder/Property.h"
#include "engine/foundation/base/Vector.h"

namespace scenebuilder {

class CCBKeyframe : public engine::Ref {
 public:
  enum class EasingType {
    INSTANT,
    LINEAR,
    CUBIC_IN,
    CUBIC_OUT,
    CUBIC_IN_OUT,
    ELASTIC_IN,
    ELASTIC_OUT,
    ELASTIC_IN_OUT,
    BOUNCE_IN,
    BOUNCE_OUT,
    BOUNCE_IN_OUT,
    BACK_IN,
    BACK_OUT,
    BACK_IN_OUT,
  };

  // Of a callback: its name and TargetType. Of a sound: file, pitch, pan and gain.
  const engine::Value& getValue() const { return value; }
  void setValue(engine::Value newValue) { value = std::move(newValue); }
  engine::Ref* getObject() const { return object; }  // a sprite frame, in place of a value
  void setObject(engine::Ref* newObject) { object = newObject; }
  float getTime() const { return time; }  // seconds from the start of the sequence
  void setTime(float seconds) { time = seconds; }
  EasingType getEasingType() const { return easingType; }  // on the way to the next keyframe
  void setEasingType(EasingType type) { easingType = type; }
  float getEasingOpt() const { return easingOpt; }  // the rate of a cubic easing, the period of an elastic one
  void setEasingOpt(float option) { easingOpt = option; }

 private:
  engine::Value value;
  engine::RefPtr<engine::Ref> object;
  float time = 0;
  EasingType easingType = EasingType::INSTANT;
  float easingOpt = 0;
};

class CCBSequenceProperty : public engine::Ref {
 public:
  const char* getName() const { return name.c_str(); }
  void setName(const char* text) { name = text; }
  PropertyType getType() const { return type; }
  void setType(PropertyType value) { type = value; }
  engine::Vector<CCBKeyframe*>& getKeyframes() { return keyframes; }

 private:
  std::string name;
  PropertyType type = PropertyType::POSITION;
  engine::Vector<CCBKeyframe*> keyframes;
};

class CCBSequence : public engine::Ref {
 public:
  static constexpr int NONE = -1;  // in place of an id

  float getDuration() const { return duration; }
  void setDuration(float seconds) { duration = seconds; }
  const char* getName() const { return name.c_str(); }
  void setName(const char* text) { name = text; }
  int getSequenceId() const { return sequenceId; }
  void setSequenceId(int id) { sequenceId = id; }
  int getChainedSequenceId() const { return chainedSequenceId; }  // what follows; its own id makes a loop
  void setChainedSequenceId(int id) { chainedSequenceId = id; }
  CCBSequenceProperty* getCallbackChannel() const { return callbackChannel; }  // null without keyframes
  void setCallbackChannel(CCBSequenceProperty* channel) { callbackChannel = channel; }
  CCBSequenceProperty* getSoundChannel() const { return soundChannel; }
  void setSoundChannel(CCBSequenceProperty* channel) { soundChannel = channel; }

 private:
  float duration = 0;
  std::string name;
  int sequenceId = 0;
  int chainedSequenceId = 0;
  engine::RefPtr<CCBSequenceProperty> callbackChannel, soundChannel;
};

}  // namespace scenebuilder
