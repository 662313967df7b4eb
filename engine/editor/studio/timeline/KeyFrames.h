// The twelve kinds of key frames. Rotation, skews, position, scale and colour tween, in a straight line; the others
// hold their value until the next frame. A frame without a node changes nothing, but an event frame still fires.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <typeinfo>

#include "engine/editor/studio/timeline/Frame.h"
#include "engine/foundation/base/make.h"

namespace studio::timeline {

// ---- What the kinds share ----

template <class Value>
class ValueFrame : public Frame {
 public:
  // The weak pointer gives null once the node is gone, and then nothing is shown.
  void onEnter(Frame*, int) override {
    if (engine::Node* target = node) show(*target, value);
  }

 protected:
  // Does nothing unless a kind overrides it; InnerActionFrame relies on that.
  virtual void show(engine::Node&, const Value&) const {}
  Value value{};
};

// A value of Count floats that moves in a straight line to the next frame's. onEnter works out the
// difference and apply adds a share of it, so a frame must be entered before it is applied. From
// 10 to 30 the difference is 20, and at 0.25 the node gets 15.
template <std::size_t Count>
class TweeningFrame : public ValueFrame<std::array<float, Count>> {
 public:
  using Numbers = std::array<float, Count>;

  // The next frame counts as a goal only when it is of exactly the same class, since equal Count
  // alone would let a position tween into a scale. Otherwise the goal is the frame's own value,
  // the difference is zero and the value holds. The same happens when `next` is the frame itself.
  void onEnter(Frame* next, int currentFrame) override {
    // The start value is shown first, so the node has it even when the frame does not tween.
    ValueFrame<Numbers>::onEnter(next, currentFrame);
    if (!this->tween) return;
    // Scripts can put frames of any kind into one timeline.
    const Numbers& goal = typeid(*next) == typeid(*this) ? static_cast<TweeningFrame*>(next)->value : this->value;
    // Fixed until the next entry: changing a neighbour's value in between does not alter a tween
    // under way.
    for (std::size_t i = 0; i < Count; ++i) difference[i] = goal[i] - this->value[i];
  }

  void apply(float percent) override {
    engine::Node* target = this->node;
    // With no difference, onEnter has already shown the value, so the node is not written again
    // and keeps what others set meanwhile.
    if (!this->tween || difference == Numbers() || !target) return;
    Numbers between;
    for (std::size_t i = 0; i < Count; ++i) between[i] = this->value[i] + difference[i] * percent;
    this->show(*target, between);
  }

 private:
  Numbers difference{};  // to the next frame
};

// Gives a kind its create and clone. Self is the class being defined and Base holds the value;
// Base may be a finished kind, as with RotationSkewFrame, whose clone then makes a
// RotationSkewFrame and not a SkewFrame.
template <class Self, class Base>
class FrameKind : public Base {
 public:
  // The new frame is autoreleased, so whoever wants it longer must retain it.
  static Self* create() { return engine::autoreleased(new Self); }
  // Copies the value and the common settings. State from playing, such as a tween's difference,
  // starts afresh in the copy.
  Frame* clone() const override {
    FrameKind* copy = create();
    copy->value = this->value;
    copy->cloneProperty(this);
    return copy;
  }
};

// ---- Frames that hold their value ----

class VisibleFrame : public FrameKind<VisibleFrame, ValueFrame<bool>> {
 public:
  // The base would start with false, which would hide the node.
  VisibleFrame() { value = true; }
  void setVisible(bool visible) { value = visible; }
  bool isVisible() const { return value; }

 protected:
  void show(engine::Node& target, const bool& visible) const override { target.setVisible(visible); }
};

// For sprites: the sprite frame of that name, or else the picture file.
class TextureFrame : public FrameKind<TextureFrame, ValueFrame<std::string>> {
 public:
  void setTextureName(const std::string& name) { value = name; }  // a sprite frame, or else a picture file
  const std::string& getTextureName() const { return value; }

 protected:
  void show(engine::Node& target, const std::string& name) const override;

 private:
  // Mutable because show is const. It belongs to one frame object, so a clone tells a miss again.
  mutable bool toldMissing = false;  // a loop would tell it in each pass
};

class AnchorPointFrame : public FrameKind<AnchorPointFrame, ValueFrame<engine::Vec2>> {
 public:
  AnchorPointFrame() { value = {0.5f, 0.5f}; }
  void setAnchorPoint(const engine::Vec2& point) { value = point; }
  const engine::Vec2& getAnchorPoint() const { return value; }

 protected:
  void show(engine::Node& target, const engine::Vec2& point) const override { target.setAnchorPoint(point); }
};

class ZOrderFrame : public FrameKind<ZOrderFrame, ValueFrame<int>> {
 public:
  void setZOrder(int order) { value = order; }
  int getZOrder() const { return value; }

 protected:
  void show(engine::Node& target, const int& order) const override { target.setLocalZOrder(order); }
};

// Carries two numbers of the file for the game to read; playing it changes nothing.
struct InnerAction {
  // Both start at 0, because ValueFrame initializes its value with empty braces.
  int type, startFrameIndex;
};
class InnerActionFrame : public FrameKind<InnerActionFrame, ValueFrame<InnerAction>> {
 public:
  void setInnerActionType(int type) { value.type = type; }
  int getInnerActionType() const { return value.type; }
  void setStartFrameIndex(int index) { value.startFrameIndex = index; }
  int getStartFrameIndex() const { return value.startFrameIndex; }
};

// Overrides onEnter as a whole, so it needs no node. The frame itself is handed up, and the
// receiver reads the name with getEvent.
class EventFrame : public FrameKind<EventFrame, ValueFrame<std::string>> {
 public:
  EventFrame() { init(); }
  // Without this flag a step that jumps from before the event to behind it would not fire it.
  void init() { enterWhenPassed = true; }
  void setEvent(const std::string& event) { value = event; }
  const std::string& getEvent() const { return value; }
  void onEnter(Frame* next, int currentFrame) override;
};

// ---- Frames that tween ----

class RotationFrame : public FrameKind<RotationFrame, TweeningFrame<1>> {
 public:
  void setRotation(float degrees) { value[0] = degrees; }
  float getRotation() const { return value[0]; }

 protected:
  // Degrees are not taken the short way round: from 350 to 10 the difference is -340, so halfway
  // the node stands at 180.
  void show(engine::Node& target, const Numbers& degrees) const override { target.setRotation(degrees[0]); }
};

class SkewFrame : public FrameKind<SkewFrame, TweeningFrame<2>> {
 public:
  void setSkewX(float degrees) { value[0] = degrees; }
  float getSkewX() const { return value[0]; }
  void setSkewY(float degrees) { value[1] = degrees; }
  float getSkewY() const { return value[1]; }

 protected:
  void show(engine::Node& target, const Numbers& degrees) const override;
};

// Although it derives from SkewFrame, the two do not tween into each other, because the goal must
// be of exactly the same class.
class RotationSkewFrame : public FrameKind<RotationSkewFrame, SkewFrame> {
 protected:
  void show(engine::Node& target, const Numbers& degrees) const override;
};

class PositionFrame : public FrameKind<PositionFrame, TweeningFrame<2>> {
 public:
  void setPosition(const engine::Vec2& position) { value = {position.x, position.y}; }
  engine::Vec2 getPosition() const { return {value[0], value[1]}; }
  void setX(float x) { value[0] = x; }
  float getX() const { return value[0]; }
  void setY(float y) { value[1] = y; }
  float getY() const { return value[1]; }

 protected:
  void show(engine::Node& target, const Numbers& position) const override;
};

class ScaleFrame : public FrameKind<ScaleFrame, TweeningFrame<2>> {
 public:
  // The base would start with 0 in both directions, which would shrink the node to nothing.
  ScaleFrame() { setScale(1); }
  void setScale(float scale) { value = {scale, scale}; }
  void setScaleX(float scale) { value[0] = scale; }
  float getScaleX() const { return value[0]; }
  void setScaleY(float scale) { value[1] = scale; }
  float getScaleY() const { return value[1]; }

 protected:
  void show(engine::Node& target, const Numbers& scale) const override;
};

// Keeps the four channels as floats so that they tween like other numbers; they become bytes when
// they are shown or asked for.
class ColorFrame : public FrameKind<ColorFrame, TweeningFrame<4>> {
 public:
  ColorFrame() { value.fill(255); }
  void setAlpha(std::uint8_t alpha) { value[ALPHA] = alpha; }
  // The cast loses nothing, since the setters store whole numbers from 0 to 255.
  std::uint8_t getAlpha() const { return std::uint8_t(value[ALPHA]); }
  void setColor(const engine::Color3B& color) {
    // The new array is built before it is assigned, so the old alpha survives. Its order must
    // match the enum below.
    value = {value[ALPHA], float(color.r), float(color.g), float(color.b)};
  }
  engine::Color3B getColor() const { return colorOf(value); }

 protected:
  void show(engine::Node& target, const Numbers& channels) const override;

 private:
  // Positions in the array of numbers. setColor lists the channels in this order without naming
  // them, so both must change together.
  enum { ALPHA, RED, GREEN, BLUE };
  static engine::Color3B colorOf(const Numbers& channels);
};

}  // namespace studio::timeline
