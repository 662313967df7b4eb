#include "engine/foundation/base/Ref.h"

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/ScriptEngineManager.h"

namespace engine {

static std::atomic<unsigned> objectsMade = 0;

Ref::Ref() : objectId(++objectsMade) {}

Ref::~Ref() {
  dropHandle();
  // At the end of the program the script engine goes first, and objects that wait in the pool follow.
  ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
  if (scripts && (luaId != 0 || scripts->getScriptType() == ScriptEngineProtocol::JAVASCRIPT))
    scripts->removeScriptObject(this);
}

void Ref::end() {
  dropHandle();
  // The destructor may hand the object to code that retains and releases it: that must not end it a second time.
  referenceCount = 1u << 30;
  delete this;
}

Ref* Ref::autorelease() {
  PoolManager::getInstance()->getCurrentPool()->addObject(this);
  return this;
}

Ref::WeakHandle* Ref::weakHandle() {
  if (!handle) handle = new WeakHandle{this, 1};
  return handle;
}

void Ref::dropHandle() {
  if (!handle) return;
  handle->object = nullptr;
  if (--handle->users == 0) delete handle;
  handle = nullptr;
}

}  // namespace engine
