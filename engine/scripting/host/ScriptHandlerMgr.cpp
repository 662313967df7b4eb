#include "engine/scripting/host/ScriptHandlerMgr.h"

#include <algorithm>

namespace engine {

void ScriptHandlerMgr::registerScriptHandler(Ref* object, const script::Handler& handler, HandlerType kind) {
  if (!object) return;
  unregisterScriptHandler(object, kind);
  if (!handler) return;
  entries[object].push_back({kind, handler});
  object->luaId = int(object->objectId);  // so that it reports its end, also when no script ever saw it
}

void ScriptHandlerMgr::unregisterScriptHandler(Ref* object, HandlerType kind) {
  const auto found = entries.find(object);
  if (found == entries.end()) return;
  std::erase_if(found->second, [kind](const Entry& entry) { return entry.kind == kind; });
  if (found->second.empty()) entries.erase(found);
}

void ScriptHandlerMgr::removeObjectAllHandlers(const Ref* object) { entries.erase(object); }

HandlerType ScriptHandlerMgr::newCustomHandlerType(Ref* object, const script::Handler& handler) {
  const auto kind = HandlerType(nextCustomType++);
  registerScriptHandler(object, handler, kind);
  return kind;
}

script::Handler ScriptHandlerMgr::lookupHandler(const Ref* object, HandlerType kind) const {
  const auto found = entries.find(object);
  if (found == entries.end()) return {};
  for (const Entry& entry : found->second)
    if (entry.kind == kind) return entry.handler;
  return {};
}

void ScriptHandlerMgr::copyHandlers(const Ref* from, Ref* to) {
  const auto found = entries.find(from);
  if (found == entries.end()) return;
  for (const Entry& entry : std::vector<Entry>(found->second)) registerScriptHandler(to, entry.handler, entry.kind);
}

}  // namespace engine
