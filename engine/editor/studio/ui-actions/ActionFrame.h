// The key frames of UI actions, one class for each property. A frame knows its value and how the span that ends at it
// is eased, and builds the action that leads there; its ActionNode runs that. The key frames of node files are others:
// timeline/KeyFrames.h.
#pragma once
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {
class ActionInterval;
}

namespace studio {

class ActionFrame : public engine::Ref {
 public:
  enum class Kind { MOVE, SCALE, ROTATION, TINT, FADE };
  // How the change that leads to the frame speeds up and slows down.
  enum class Easing {  // clang-format off
    CUSTOM = -1, LINEAR,
    SINE_IN, SINE_OUT, SINE_IN_OUT,
    QUAD_IN, QUAD_OUT, QUAD_IN_OUT,
    CUBIC_IN, CUBIC_OUT, CUBIC_IN_OUT,
    QUART_IN, QUART_OUT, QUART_IN_OUT,
    QUINT_IN, QUINT_OUT, QUINT_IN_OUT,
    EXPO_IN, EXPO_OUT, EXPO_IN_OUT,
    CIRCLE_IN, CIRCLE_OUT, CIRCLE_IN_OUT,
    ELASTIC_IN, ELASTIC_OUT, ELASTIC_IN_OUT,
    BACK_IN, BACK_OUT, BACK_IN_OUT,
    BOUNCE_IN, BOUNCE_OUT, BOUNCE_IN_OUT,
  };
  // clang-format on

  explicit ActionFrame(Kind kind = Kind::MOVE) : frameType(kind) {}

  // ---- Its place ----
  void setFrameIndex(int index) { frameIndex = index; }
  int getFrameIndex() const { return frameIndex; }
  void setFrameTime(float seconds) { frameTime = seconds; }  // only kept: the index tells the time
  float getFrameTime() const { return frameTime; }
  void setFrameType(Kind kind) { frameType = kind; }
  Kind getFrameType() const { return frameType; }

  // ---- Easing ----
  void setEasingType(Easing easing) { easingType = easing; }  // an unknown one is linear
  Easing getEasingType() const { return easingType; }
  // The four values of the custom curve; missing ones are 0.
  virtual void setEasingParameter(const std::vector<float>& parameters) { easingParameters = parameters; }
  virtual engine::ActionInterval* getEasingAction(engine::ActionInterval* action);  // null for null

  // ---- The eased action that ends at this frame's value ----
  virtual engine::ActionInterval* getAction(float duration);
  virtual engine::ActionInterval* getAction(float duration, ActionFrame* source);  // only rotations use the source

 private:
  Kind frameType;
  int frameIndex = 0;
  float frameTime = 0;
  Easing easingType = Easing::LINEAR;
  std::vector<float> easingParameters;
};

class ActionMoveFrame : public ActionFrame {
 public:
  ActionMoveFrame() : ActionFrame(Kind::MOVE) {}
  void setPosition(const engine::Vec2& value) { position = value; }
  engine::Vec2 getPosition() const { return position; }
  using ActionFrame::getAction;
  engine::ActionInterval* getAction(float duration) override;

 private:
  engine::Vec2 position;
};

class ActionScaleFrame : public ActionFrame {
 public:
  ActionScaleFrame() : ActionFrame(Kind::SCALE) {}
  void setScaleX(float value) { scaleX = value; }
  float getScaleX() const { return scaleX; }
  void setScaleY(float value) { scaleY = value; }
  float getScaleY() const { return scaleY; }
  using ActionFrame::getAction;
  engine::ActionInterval* getAction(float duration) override;

 private:
  float scaleX = 1;
  float scaleY = 1;
};

class ActionRotationFrame : public ActionFrame {
 public:
  ActionRotationFrame() : ActionFrame(Kind::ROTATION) {}
  void setRotation(float degrees) { rotation = degrees; }
  float getRotation() const { return rotation; }
  engine::ActionInterval* getAction(float duration) override;  // the short way round
  // By the whole difference, when the source is a rotation frame too.
  engine::ActionInterval* getAction(float duration, ActionFrame* source) override;

 private:
  float rotation = 0;
};

class ActionTintFrame : public ActionFrame {
 public:
  ActionTintFrame() : ActionFrame(Kind::TINT) {}
  void setColor(const engine::Color3B& value) { color = value; }
  engine::Color3B getColor() const { return color; }
  using ActionFrame::getAction;
  engine::ActionInterval* getAction(float duration) override;

 private:
  engine::Color3B color{255, 255, 255};
};

class ActionFadeFrame : public ActionFrame {
 public:
  ActionFadeFrame() : ActionFrame(Kind::FADE) {}
  void setOpacity(int value) { opacity = value; }  // the action takes its low 8 bits
  int getOpacity() const { return opacity; }
  using ActionFrame::getAction;
  engine::ActionInterval* getAction(float duration) override;

 private:
  int opacity = 255;
};

}  // namespace studio
