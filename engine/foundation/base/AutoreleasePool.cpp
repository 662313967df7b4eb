#include "engine/foundation/base/AutoreleasePool.h"

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/Ref.h"

namespace engine {

AutoreleasePool::AutoreleasePool(const std::string& name) : name(name) {
  managedObjects.reserve(150);
  PoolManager::getInstance()->push(this);
}

AutoreleasePool::~AutoreleasePool() {
  clear();
  PoolManager::getInstance()->pop();
}

void AutoreleasePool::clear() {
  while (!managedObjects.empty()) {
    std::vector<Ref*> batch = std::move(spare);
    batch.swap(managedObjects);
    for (Ref* object : batch) object->release();
    batch.clear();
    spare = std::move(batch);
  }
}

}  // namespace engine
