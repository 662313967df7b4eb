// Where action classes get `clone` from. A class lists the fields that its create function fills, once:
//   class JumpBy : public Created<JumpBy, ActionInterval> {
//    public:
//     static JumpBy* create(float duration, const Vec2& delta, float height, int jumps);  // with(duration, delta, …)
//    protected:
//     auto fields() { return std::tie(duration, delta, height, jumps); }
// Running an action leaves these fields alone, so a clone begins as its original began.
#pragma once
#include <concepts>
#include <tuple>
#include <type_traits>
#include <utility>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/ActionInterval.h"

namespace engine {

// A field for an object within the action, such as the action that it repeats. None is created without them, and a
// clone gets clones of them. Objects that an action only knows, such as a node, are kept in a RefPtr and shared.
template <class T>
class Inner : public RefPtr<T> {
 public:
  using RefPtr<T>::RefPtr;
  Inner clone() const { return *this ? static_cast<T*>(this->get()->clone()) : nullptr; }
};

// The reverse of an inner action; null when it has none.
template <class T>
T* reversed(const Inner<T>& inner) {
  return inner ? dynamic_cast<T*>(inner->reverse()) : nullptr;
}

// The target as a node of another kind; null when it is none, and then there is nothing to do.
template <class T, class Target>
T* checked(Target* target) {
  return dynamic_cast<T*>(target);
}

template <class Self, class Base>
class Created : public Base {
 public:
  auto clone() const -> decltype(std::declval<const Base&>().clone()) override {
    auto& original = const_cast<Self&>(static_cast<const Self&>(*this));  // `fields` serves writing, too
    return std::apply([](auto&... field) { return with(copied(field)...); }, Door::open(original));
  }
  bool contains(const Action* action) const override {
    auto& self = const_cast<Self&>(static_cast<const Self&>(*this));
    return std::apply([action](const auto&... field) { return (within(field, action) || ...); }, Door::open(self));
  }
  void dropped() override {
    std::apply([](auto&... field) { (drop(field), ...); }, Door::open(static_cast<Self&>(*this)));
  }

 protected:
  // A new action with these values in its fields, in their order; null when an inner object is missing.
  template <class... Values>
  static Self* with(const Values&... values) {
    auto action = new Self;
    auto fields = Door::open(*action);
    fields = std::tie(values...);
    bool complete = std::apply([](auto&... field) { return (present(field) && ...); }, fields);
    if (complete && Door::complete(*action)) return autoreleased(action);
    action->release();
    return nullptr;
  }

  // What a class without fields of its own has.
  auto fields() {
    if constexpr (std::is_base_of_v<ActionInterval, Base>)
      return std::tie(this->duration);
    else
      return std::tie();
  }

  // Completes a new action whose fields are filled. A class that has more to do declares its own.
  bool ready() {
    if constexpr (std::is_base_of_v<ActionInterval, Base>) return this->initWithDuration(this->getDuration());
    return true;
  }

 private:
  // The door to what a class keeps protected.
  struct Door : Self {
    static auto open(Self& action) { return (action.*&Door::fields)(); }
    static bool complete(Self& action) { return (action.*&Door::ready)(); }
  };

  template <class T>
  static const T& copied(const T& field) {
    return field;
  }
  template <class T>
  static Inner<T> copied(const Inner<T>& inner) {
    return inner.clone();
  }
  template <class T>
  static bool present(const T&) {
    return true;
  }
  template <class T>
  static bool present(const Inner<T>& inner) {
    return inner;
  }
  template <class T>
  static bool within(const T&, const Action*) {
    return false;
  }
  template <std::derived_from<Action> T>
  static bool within(const Inner<T>& inner, const Action* action) {
    return inner && (inner == action || inner->contains(action));
  }
  template <class T>
  static void drop(const T&) {}
  template <std::derived_from<Action> T>
  static void drop(const Inner<T>& inner) {
    if (inner) inner->dropped();
  }
};

}  // namespace engine
