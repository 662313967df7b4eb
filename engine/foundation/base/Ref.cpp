#include "engine/foundation/base/Ref.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>

#include <cstdlib>
#endif

#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"

namespace engine {

// ---- Watchable ----

Watchable::WeakHandle* Watchable::weakHandle() {
  if (!handle) handle = new WeakHandle{this, 1};
  return handle;
}

void Watchable::dropHandle() {
  if (!handle) return;
  handle->object = nullptr;
  if (--handle->users == 0) delete handle;
  handle = nullptr;
}

// ---- Ref ----

static std::atomic<unsigned> objectsMade = 0;
constexpr unsigned ended = 1u << 30;  // as a count

Ref::Ref() : objectId(++objectsMade) {}

// Scripts hear once of an object's end, and before its destructor begins: that may call handlers, which must not reach
// what is half gone.
static void tellScripts(Ref* object) {
  if (object->luaId == -1) return;
  // At the end of the program the script engine goes first, and objects that wait in the pool follow.
  ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
  if (scripts && (object->luaId != 0 || scripts->getScriptType() == ScriptEngineProtocol::JAVASCRIPT))
    scripts->removeScriptObject(object);
  object->luaId = -1;
}

Ref::~Ref() {
#ifdef __SANITIZE_ADDRESS__
  if (referenceCount < ended && (referenceCount > 1 || pooled)) {
    log("An object of the engine was destroyed while others still use it. Make it with create() or make<T>(), and keep "
        "it in a RefPtr<T>, never as a plain member or variable or in a unique_ptr. This destroyed it:");
    __sanitizer_print_stack_trace();
    std::abort();
  }
#endif
  dropHandle();
  tellScripts(this);  // of an object that was not ended by its last release
}

void Ref::end() {
  dropHandle();
  // The destructor may hand the object to code that retains and releases it: that must not end it a second time.
  referenceCount = ended;
  tellScripts(this);
  delete this;
}

Ref* Ref::autorelease() {
  pooled = true;
  PoolManager::getInstance()->getCurrentPool()->addObject(this);
  return this;
}

}  // namespace engine
