#include "engine/scripting/host/LuaEngine.h"

#include <algorithm>

#include "engine/events/EventAcceleration.h"
#include "engine/events/Touch.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/host/LuaTouchEventManager.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/scripting/runtime/errors.h"
#include "engine/scripting/runtime/holding.h"

namespace engine {

namespace {

LuaEngine* instance = nullptr;

struct Source {  // an object whose class only a name tells
  Ref* object;
  const char* className;
};

}  // namespace

template <>
struct script::Conv<Source> {
  static void push(lua_State* L, const Source& source) {
    const Type* type = typeNamed(source.className);
    const bool fits = source.object && type && type->fits && type->fits(*source.object);
    pushCounted(L, source.object, fits ? *type : typeOf<Ref>);
  }
};

LuaEngine* LuaEngine::create() {
  // There is one at a time. The one before would take along what both share, such as the handlers.
  ScriptEngineManager::getInstance()->setScriptEngine(nullptr);
  const auto stack = RefPtr<LuaStack>::adopt(new LuaStack);  // not autoreleased: it ends with the engine
  if (!stack->init()) return nullptr;
  instance = new LuaEngine;
  instance->stack = stack;
  return instance;
}
LuaEngine* LuaEngine::getInstance() { return instance; }

LuaEngine::~LuaEngine() {
  const auto seen = script::holdSeenObjects(stack->getState());
  LuaTouchEventManager::destroyInstance();
  ScriptHandlerMgr::destroyInstance();
  stack = nullptr;  // the last finalizers of scripts run now, and may still call the engine
  instance = nullptr;
}

// ---- Objects and handlers ----

void LuaEngine::removeScriptObject(Ref* object) {
  script::ended(*object);
  ScriptHandlerMgr::getInstance()->removeObjectAllHandlers(object);
  if (LuaTouchEventManager::hasInstance()) LuaTouchEventManager::getInstance()->remove(object);
}
void LuaEngine::forgetObject(void* object) { script::forget(object); }
void LuaEngine::removeScriptHandler(int handler) { script::dropFunction(handler); }

int LuaEngine::copyScriptHandler(int handler) { return stack->copyHandler(handler); }

// ---- Events ----

namespace {

constexpr const char* nodeActions[] = {"enter", "exit", "enterTransitionFinish", "exitTransitionStart", "cleanup"};
constexpr const char* touchActions[] = {"began", "moved", "ended", "cancelled"};

template <std::size_t count>
const char* nameOf(const char* const (&names)[count], int code) {  // null for a code without a name
  return code >= 0 && code < int(count) ? names[code] : nullptr;
}

using Manager = ScriptHandlerMgr;

int send(const ScriptTouchEventData& data) {
  const char* action = nameOf(touchActions, data.actionCode);
  if (!action || !data.touch) return 0;
  const Vec2 place = data.touch->getLocation();
  return Manager::getInstance()->call(data.nativeObject, HandlerType::TOUCHES, action, place.x, place.y);
}
int send(const ScriptTouchesEventData& data) {
  const char* action = nameOf(touchActions, data.actionCode);
  if (!action || data.touches.empty()) return 0;
  std::vector<float> numbers;  // x, y and id of each
  for (const Touch* touch : data.touches) {
    const Vec2 place = touch->getLocation();
    numbers.insert(numbers.end(), {place.x, place.y, float(touch->getID())});
  }
  return Manager::getInstance()->call(data.nativeObject, HandlerType::TOUCHES, action, numbers);
}
int send(const ScriptKeypadEventData& data) {
  const char* name = data.keyCode == 7 ? "backClicked" : data.keyCode == 18 ? "menuClicked" : nullptr;
  return name ? Manager::getInstance()->call(data.nativeObject, HandlerType::KEYPAD, name) : 0;
}
int sendControlEvents(Ref* control, int mask) {
  int answer = 0;
  for (int bit = 0; bit <= 8; ++bit) {
    const auto kind = HandlerType(int(HandlerType::CONTROL_EVENT_BASE) + bit);
    if (!(mask >> bit & 1)) continue;
    if (auto handler = Manager::getInstance()->lookupHandler(control, kind)) answer = handler(control, mask);
  }
  return answer;
}

}  // namespace

int LuaEngine::sendEvent(const ScriptEvent& event) {
  if (!event.data) return 0;
  switch (event.type) {
    case SCHEDULE_EVENT: {
      const auto& data = *static_cast<ScriptScheduleEventData*>(event.data);
      return script::callFunction(data.handler, data.elapsed);
    }
    case COMMON_EVENT: {
      const auto& data = *static_cast<ScriptCommonEventData*>(event.data);
      return executeEvent(data.handler, data.eventName, data.eventSource, data.eventSourceClassName);
    }
    case TOUCH_EVENT:
      return send(*static_cast<ScriptTouchEventData*>(event.data));
    case TOUCHES_EVENT:
      return send(*static_cast<ScriptTouchesEventData*>(event.data));
    case KEYPAD_EVENT:
      return send(*static_cast<ScriptKeypadEventData*>(event.data));
    case COMPONENT_EVENT:
      return 0;
    default:
      break;
  }

  const auto& [object, value] = *static_cast<ScriptObjectEventData*>(event.data);
  const auto manager = ScriptHandlerMgr::getInstance();
  switch (event.type) {
    case MENU_CLICKED_EVENT: {
      auto item = dynamic_cast<Node*>(object);
      return item ? manager->call(item, HandlerType::MENU_CLICKED, item->getTag(), Source{item, "cc.MenuItem"}) : 0;
    }
    case CALLFUNC_EVENT:
      if (!value) return manager->call(object, HandlerType::CALLFUNC);
      return manager->call(object, HandlerType::CALLFUNC, static_cast<Node*>(value));
    default:
      break;
  }
  if (!value) return 0;
  switch (event.type) {
    case NODE_EVENT: {
      const char* action = nameOf(nodeActions, *static_cast<int*>(value));
      return action ? manager->call(object, HandlerType::NODE, action) : 0;
    }
    case ACCELEROMETER_EVENT: {
      const auto& tilt = *static_cast<Acceleration*>(value);
      return manager->call(object, HandlerType::ACCELEROMETER, tilt.x, tilt.y, tilt.z, tilt.timestamp);
    }
    case CONTROL_EVENT:
      return sendControlEvents(object, *static_cast<int*>(value));
    default:
      return 0;
  }
}

int LuaEngine::executeEvent(int handler, const std::string& eventName, Ref* source,
                            const std::string& sourceClassName) {
  if (!source) return script::callFunction(handler, eventName);
  return script::callFunction(handler, eventName, Source{source, sourceClassName.c_str()});
}

int ObserverRegistry::findHandlerByName(const std::string& name) const {
  const auto found = name.empty() ? observers.end() : std::ranges::find(observers, name, &Observer::name);
  return found == observers.end() ? 0 : found->handler;
}

int LuaEngine::executeObserverEvent(const ObserverRegistry& registry, const std::string& name) {
  return script::callFunction(registry.findHandlerByName(name), name);
}

int LuaEngine::executeScheduleHandler(int handler, float elapsed, Node*) {
  return script::callFunction(handler, elapsed);
}

bool LuaEngine::handleAssert(const std::string& message) {
  return stack->handleAssert(message.empty() ? nullptr : message.c_str());
}

bool LuaEngine::parseConfig(int configType, const std::string& text) {
  lua_State* L = script::state();
  script::pushGlobal(L, "__onParseConfig");
  if (!lua_isfunction(L, -1)) {
    lua_pop(L, 1);
    return false;
  }
  lua_pushinteger(L, configType);
  lua_pushlstring(L, text.data(), text.size());
  return script::callFunction(L, 2) != 0;
}

std::string LuaEngine::getCallingLine() const {
  lua_State* L = script::HoldingArguments::getCaller();
  const lua_Debug call = L ? script::callingScript(L) : lua_Debug();
  return call.source ? script::placeOf(call) + " " : "";
}

}  // namespace engine
