#include "engine/foundation/base/PoolManager.h"

namespace engine {

bool PoolManager::init() {
  new AutoreleasePool("engine autorelease pool");  // puts itself on the stack
  return true;
}

PoolManager::~PoolManager() {
  while (!releasePoolStack.empty()) delete releasePoolStack.back();  // takes itself off
}

}  // namespace engine
