// Base of every shared engine object: it counts its owners and ends when the last one lets go.
// Objects are made with make<T>() (make.h), kept with RefPtr<T>, and watched with WeakPtr<T>. None is a plain member or
// variable, or belongs to a unique_ptr: it would end while others count on it. A build with sanitizers tells of that.
// Main thread only; a worker may construct an object and hand its one reference over, no more.
#pragma once
#include <atomic>
#include <cstdint>

namespace engine {

// What a WeakPtr can watch: each Ref, and objects that have one owner and are not counted.
class Watchable {
 public:
  Watchable(const Watchable&) = delete;
  Watchable& operator=(const Watchable&) = delete;

  // What a WeakPtr shares with its object: `object` is null as soon as that begins to end.
  struct WeakHandle {
    Watchable* object;
    unsigned users;
  };
  WeakHandle* weakHandle();

 protected:
  Watchable() = default;
  ~Watchable() { dropHandle(); }
  void dropHandle();  // destructors that call out begin with it

 private:
  WeakHandle* handle = nullptr;  // made by the first WeakPtr
};

class Ref : public Watchable {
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

 protected:
  Ref();

 private:
  void end();

  unsigned referenceCount = 1;
  bool pooled = false;  // who made it has handed its reference to the pool: read by a build with sanitizers
};

}  // namespace engine
