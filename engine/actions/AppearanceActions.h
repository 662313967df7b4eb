// Actions that blink, fade and tint their node.
#pragma once
#include "engine/actions/Created.h"
#include "engine/foundation/math/Color.h"

namespace engine {

class Node;

class Blink : public Created<Blink, ActionInterval> {
 public:
  static Blink* create(float duration, int blinks);
  FiniteTimeAction* reverse() const override { return clone(); }
  void stop() override;  // the node is as visible as the game has set it
  void dropped() override { stop(); }
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, times); }

 private:
  int times = 0;
};

class FadeTo : public Created<FadeTo, ActionInterval> {
 public:
  static FadeTo* create(float duration, std::uint8_t opacity);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, to); }
  std::uint8_t to = 0;
  std::uint8_t from = 255;  // where a fade that never ran would most likely begin

 private:
  friend class FadeIn;
  friend class FadeOut;
};

// The reverse of a FadeIn or FadeOut leads back to the opacity that the fade began with, so it keeps that fade.
class FadeIn : public Created<FadeIn, FadeTo> {
 public:
  FadeIn() { from = 0; }
  static FadeIn* create(float duration);
  void setReverseAction(FadeTo* fade) { forward = fade; }
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;

 private:
  RefPtr<FadeTo> forward;
};

class FadeOut : public Created<FadeOut, FadeTo> {
 public:
  static FadeOut* create(float duration);
  void setReverseAction(FadeTo* fade) { forward = fade; }
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;

 private:
  RefPtr<FadeTo> forward;
};

class TintTo : public Created<TintTo, ActionInterval> {
 public:
  static TintTo* create(float duration, std::uint8_t red, std::uint8_t green, std::uint8_t blue);
  FiniteTimeAction* reverse() const override { return nullptr; }
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, to); }

 private:
  Color3B to, from;
};

// A component that leaves the range 0 to 255 wraps around.
class TintBy : public Created<TintBy, ActionInterval> {
 public:
  static TintBy* create(float duration, std::int16_t deltaRed, std::int16_t deltaGreen, std::int16_t deltaBlue);
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, red, green, blue); }

 private:
  std::int16_t red = 0, green = 0, blue = 0;
  Color3B from;
};

}  // namespace engine
