/*
 * Ties a script handler to the life of a counted object, whose destructor hands the id back to the
 * script engine.
 */
#include "engine/foundation/base/ScriptHandlerEntry.h"

#include "engine/foundation/base/ScriptEngineManager.h"

namespace engine {

// A plain int without a lock: entries must not be made on two threads at once.
static int entriesMade = 0;

ScriptHandlerEntry::ScriptHandlerEntry(int handler) : handler(handler), scriptEntryId(++entriesMade) {}

ScriptHandlerEntry::~ScriptHandlerEntry() {
  ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
  if (scripts && handler) scripts->removeScriptHandler(handler);
}

}  // namespace engine
