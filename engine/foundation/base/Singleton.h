// The one object of a class, made when it is first asked for:
//   class AnimationCache : public Ref, public Singleton<AnimationCache> { … };
// An `init()` that answers bool runs once the object is stored, so that it may already call getInstance(); the object
// is dropped again when it answers false.
#pragma once
#include <type_traits>

namespace engine {

class Ref;

template <class T>
class Singleton {
 public:
  static T* getInstance() {
    if (!instance) {
      instance = new T;
      if constexpr (requires { bool(instance->init()); })
        if (!instance->init()) destroyInstance();
    }
    return instance;
  }

  static void destroyInstance() {
    if (!instance) return;
    if constexpr (std::is_base_of_v<Ref, T>)
      instance->release();
    else
      delete instance;
    instance = nullptr;  // only now: it can still be reached while its destructor runs
  }

  static bool hasInstance() { return instance; }  // for those who must not create it

 protected:
  Singleton() = default;
  ~Singleton() = default;

 private:
  static inline T* instance = nullptr;
};

}  // namespace engine
