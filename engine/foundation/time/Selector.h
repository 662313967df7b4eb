// A member function that takes the seconds passed, of any class derived from Ref: `node->schedule(&Clock::tick, 1)`.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace engine {

class Selector {
 public:
  using Method = void (Ref::*)(float);

  Selector() = default;
  Selector(std::nullptr_t) {}
  template <class T>
  Selector(void (T::*method)(float)) : method(static_cast<Method>(method)) {}

  void call(Ref* target, float seconds) const { (target->*method)(seconds); }
  explicit operator bool() const { return method; }
  bool operator==(const Selector&) const = default;

 private:
  Method method = nullptr;
};

}  // namespace engine
