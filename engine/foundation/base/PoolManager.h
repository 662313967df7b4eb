// Owns the autorelease pools; the last one made is current. The engine itself uses only the first.
#pragma once
#include <vector>

#include "engine/foundation/base/AutoreleasePool.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class PoolManager : public Singleton<PoolManager> {
 public:
  PoolManager() { releasePoolStack.reserve(10); }
  ~PoolManager();
  bool init();

  AutoreleasePool* getCurrentPool() const { return releasePoolStack.back(); }
  void push(AutoreleasePool* pool) { releasePoolStack.push_back(pool); }
  void pop() { releasePoolStack.pop_back(); }

 private:
  std::vector<AutoreleasePool*> releasePoolStack;
};

}  // namespace engine
