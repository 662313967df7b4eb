// Which script functions an engine object has, by the kind of event that they are for. They leave with their object.
//   ScriptHandlerMgr::getInstance()->registerScriptHandler(listener, handler, HandlerType::EVENT_CUSTOM);
//   ScriptHandlerMgr::getInstance()->call(listener, HandlerType::EVENT_CUSTOM, event);
#pragma once
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/Singleton.h"
#include "engine/scripting/runtime/Handler.h"

namespace engine {

// Scripts name kinds by these numbers.
enum class HandlerType {
  NODE = 0,  // "enter", "exit", "enterTransitionFinish", "exitTransitionStart", "cleanup"
  MENU_CLICKED = 1,
  CALLFUNC = 2,
  TOUCHES = 4,  // of a layer, one and several
  KEYPAD = 5,
  ACCELEROMETER = 6,
  CONTROL_EVENT_BASE = 7,  // and the number of the control event, 0 to 8
  WEBSOCKET_OPEN = 16,
  WEBSOCKET_MESSAGE,
  WEBSOCKET_CLOSE,
  WEBSOCKET_ERROR,
  GL_NODE_DRAW = 20,
  SCROLLVIEW_SCROLL,
  SCROLLVIEW_ZOOM,
  TABLECELL_TOUCHED,
  TABLECELL_HIGHLIGHT,
  TABLECELL_UNHIGHLIGHT,
  TABLECELL_WILL_RECYCLE,
  TABLECELL_SIZE_FOR_INDEX,
  TABLECELL_AT_INDEX,
  TABLEVIEW_CELL_COUNT,
  XMLHTTPREQUEST_READY_STATE = 30,
  ASSETSMANAGER_PROGRESS,
  ASSETSMANAGER_SUCCESS,
  ASSETSMANAGER_ERROR,
  ARMATURE_EVENT = 35,
  EVENT_ACCELERATION,
  EVENT_CUSTOM,
  EVENT_KEYBOARD_PRESSED,
  EVENT_KEYBOARD_RELEASED,
  EVENT_TOUCH_BEGAN = 40,
  EVENT_TOUCH_MOVED,
  EVENT_TOUCH_ENDED,
  EVENT_TOUCH_CANCELLED,
  EVENT_TOUCHES_BEGAN,
  EVENT_TOUCHES_MOVED,
  EVENT_TOUCHES_ENDED,
  EVENT_TOUCHES_CANCELLED,
  EVENT_MOUSE_DOWN = 48,
  EVENT_MOUSE_UP,
  EVENT_MOUSE_MOVE,
  EVENT_MOUSE_SCROLL,
  EVENT_PHYSICS_CONTACT_BEGIN = 53,
  EVENT_PHYSICS_CONTACT_PRESOLVE,
  EVENT_PHYSICS_CONTACT_POSTSOLVE,
  EVENT_PHYSICS_CONTACT_SEPARATE,
  EVENT_FOCUS = 57,
  EVENT_SPINE_START = 64,
  EVENT_SPINE_END,
  EVENT_SPINE_COMPLETE,
  EVENT_SPINE_EVENT,
  FIRST_CUSTOM = 10000,  // newCustomHandlerType counts from here
};

class ScriptHandlerMgr : public Singleton<ScriptHandlerMgr> {
 public:
  // An object has one function for each kind: a new one takes the place of the old, also when it is no function.
  void registerScriptHandler(Ref* object, const script::Handler& handler, HandlerType kind);
  void unregisterScriptHandler(Ref* object, HandlerType kind);
  void removeObjectAllHandlers(const Ref* object);
  HandlerType newCustomHandlerType(Ref* object, const script::Handler& handler);  // a kind that no other handler has

  script::Handler lookupHandler(const Ref* object, HandlerType kind) const;  // empty when there is none
  void copyHandlers(const Ref* from, Ref* to);                               // for a clone

  // The handler's answer, as a whole number; 0 without one.
  template <class... A>
  int call(const Ref* object, HandlerType kind, const A&... arguments) const {
    return lookupHandler(object, kind)(arguments...);
  }

 private:
  struct Entry {
    HandlerType kind;
    script::Handler handler;
  };
  std::unordered_map<const Ref*, std::vector<Entry>> entries;
  int nextCustomType = int(HandlerType::FIRST_CUSTOM);
};

}  // namespace engine
