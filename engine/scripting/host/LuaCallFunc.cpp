#include "engine/scripting/host/LuaCallFunc.h"

#include "engine/scene/core/Node.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"

namespace engine {

LuaCallFunc* LuaCallFunc::create(const Function& function) {
  return make<LuaCallFunc, &LuaCallFunc::setFunction>(function);
}

bool LuaCallFunc::setFunction(const Function& value) {
  function = value;
  return true;
}

void LuaCallFunc::execute() {
  if (function)
    function(this, target);
  else
    CallFuncN::execute();
}

FiniteTimeAction* LuaCallFunc::clone() const {
  ScriptHandlerMgr* manager = ScriptHandlerMgr::getInstance();
  const script::Handler handler = manager->lookupHandler(this, HandlerType::CALLFUNC);
  if (!handler) return nullptr;
  LuaCallFunc* copy = create(function);
  manager->registerScriptHandler(copy, handler, HandlerType::CALLFUNC);
  return copy;
}

}  // namespace engine
