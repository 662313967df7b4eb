// Base of every shared engine object: it counts its owners and ends when the last one lets go.
// Objects are made with make<T>() (make.h), kept with RefPtr<T>, and watched with WeakPtr<T>.
// Main thread only; a worker may construct an object and hand its one reference over, no more.
#pragma once
#include <atomic>
#include <cstdint>

namespace engine {

class Ref {
 public:
  virtual ~Ref();
  Ref(const Ref&) = delete;
  Ref& operator=(const Ref&) = delete;

  void retain() { ++referenceCount; }
  void release() {
    if (--referenceCount == 0) end();
  }
  Ref* autorelease();  // one release when the current pool is cleared, after this frame
  unsigned getReferenceCount() const { return referenceCount; }

  // ---- For the script host ----
  unsigned objectId;             // unique in the process, from 1
  int luaId = 0;                 // not 0 once a script holds or held the object; -1 once it ends: none may get it then
  void* scriptObject = nullptr;  // free slot of the script engine

  // What a WeakPtr shares with its object: `object` is null as soon as that begins to end.
  struct WeakHandle {
    Ref* object;
    unsigned users;
  };
  WeakHandle* weakHandle();

 protected:
  Ref();

 private:
  void end();
  void dropHandle();

  unsigned referenceCount = 1;
  WeakHandle* handle = nullptr;  // made by the first WeakPtr
};

}  // namespace engine
