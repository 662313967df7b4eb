// What every `create` function does: allocate, initialise, autorelease; null when the initialisation fails.
//   static Layer* create() { return make<Layer>(); }                                          // new Layer, init()
//   static Enemy* create(int health) { return make<Enemy, &Enemy::initWithHealth>(health); }  // that has no overloads
#pragma once
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

// For objects whose constructor does all there is to do: return autoreleased(new __String(text));
template <class T>
T* autoreleased(T* object) {
  object->autorelease();
  return object;
}

template <class T, auto Init = nullptr, class... Arguments>
T* make(Arguments&&... arguments) {
  T* object = new T;
  bool ready;
  if constexpr (std::is_same_v<decltype(Init), std::nullptr_t>)
    ready = object->init(std::forward<Arguments>(arguments)...);
  else
    ready = std::invoke(Init, object, std::forward<Arguments>(arguments)...);
  if (ready) return autoreleased(object);
  object->release();
  return nullptr;
}

}  // namespace engine
