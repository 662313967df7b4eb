// Actions that do one thing at once, mostly between others in a Sequence.
#pragma once
#include <functional>

#include "engine/actions/Created.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/scene/core/ActionInstant.h"

namespace engine {

class Node;

class Show : public Created<Show, ActionInstant> {
 public:
  static Show* create();
  FiniteTimeAction* reverse() const override;
  void update(float) override;
};

class Hide : public Created<Hide, ActionInstant> {
 public:
  static Hide* create();
  FiniteTimeAction* reverse() const override;
  void update(float) override;
};

class ToggleVisibility : public Created<ToggleVisibility, ActionInstant> {
 public:
  static ToggleVisibility* create();
  FiniteTimeAction* reverse() const override;
  void update(float) override;
};

// Takes the node out of its parent; with cleanup this ends all its actions and timers.
class RemoveSelf : public Created<RemoveSelf, ActionInstant> {
 public:
  static RemoveSelf* create(bool cleanup = true);
  FiniteTimeAction* reverse() const override;
  void update(float) override;

 protected:
  auto fields() { return std::tie(cleanup); }

 private:
  bool cleanup = true;
};

// For sprites; nothing happens to other nodes.
class FlipX : public Created<FlipX, ActionInstant> {
 public:
  static FlipX* create(bool flipped);
  FiniteTimeAction* reverse() const override;
  void update(float) override;

 protected:
  auto fields() { return std::tie(flipped); }

 private:
  bool flipped = false;
};

class FlipY : public Created<FlipY, ActionInstant> {
 public:
  static FlipY* create(bool flipped);
  FiniteTimeAction* reverse() const override;
  void update(float) override;

 protected:
  auto fields() { return std::tie(flipped); }

 private:
  bool flipped = false;
};

class Place : public Created<Place, ActionInstant> {
 public:
  static Place* create(const Vec2& position);
  FiniteTimeAction* reverse() const override;
  void update(float) override;

 protected:
  auto fields() { return std::tie(position); }

 private:
  Vec2 position;
};

// Calls a function. The action can hold an object that the function needs.
class CallFunc : public Created<CallFunc, ActionInstant> {
 public:
  static CallFunc* create(const std::function<void()>& function);
  Ref* getTargetCallback() const { return held; }
  void setTargetCallback(Ref* object) { held = object; }

  FiniteTimeAction* reverse() const override { return clone(); }
  void update(float) override;
  virtual void execute();

 protected:
  auto fields() { return std::tie(function, held); }
  RefPtr<Ref> held;

 private:
  std::function<void()> function;
};

// Calls a function with the node that the action runs on.
class CallFuncN : public Created<CallFuncN, CallFunc> {
 public:
  static CallFuncN* create(const std::function<void(Node*)>& function);
  void execute() override;

 protected:
  auto fields() { return std::tie(function, held); }

 private:
  std::function<void(Node*)> function;
};

}  // namespace engine
