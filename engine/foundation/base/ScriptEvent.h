// What the engine tells scripts: a kind and the record that belongs to it. Records live on the sender's stack and last
// only for the call.
#pragma once
#include <string>
#include <vector>

namespace engine {

class Event;
class Ref;
class Touch;

enum ScriptEventType {  // and the record that `data` points to
  NODE_EVENT,           // ScriptObjectEventData: the node, an int of NodeAction
  MENU_CLICKED_EVENT,   // ScriptObjectEventData: the item
  CALLFUNC_EVENT,       // ScriptObjectEventData: the action, its target node or null
  SCHEDULE_EVENT,       // ScriptScheduleEventData
  TOUCH_EVENT,          // ScriptTouchEventData
  TOUCHES_EVENT,        // ScriptTouchesEventData
  KEYPAD_EVENT,         // ScriptKeypadEventData
  ACCELEROMETER_EVENT,  // ScriptObjectEventData: the layer, an Acceleration
  CONTROL_EVENT,        // ScriptObjectEventData: the control, an int with a bit for each control event
  COMMON_EVENT,         // ScriptCommonEventData
  COMPONENT_EVENT,      // ScriptObjectEventData: the component, an int of ComponentAction; for JavaScript only
};

struct ScriptEvent {
  ScriptEventType type;
  void* data;
};

struct ScriptObjectEventData {
  Ref* nativeObject;  // the one whose handler is looked up
  void* value;
};

enum NodeAction {  // the int behind a node event's value
  NODE_ENTER,
  NODE_EXIT,
  NODE_ENTER_TRANSITION_FINISHED,
  NODE_EXIT_TRANSITION_STARTED,
  NODE_CLEANUP,
};

enum ComponentAction {
  COMPONENT_ENTER,
  COMPONENT_EXIT,
  COMPONENT_UPDATE,
};

struct ScriptScheduleEventData {
  int handler;
  float elapsed;  // seconds
};

// `actionCode` of touches: 0 began, 1 moved, 2 ended, 3 cancelled.
struct ScriptTouchEventData {
  int actionCode;
  Ref* nativeObject;
  Touch* touch;
  Event* event;
};
struct ScriptTouchesEventData {
  int actionCode;
  Ref* nativeObject;
  const std::vector<Touch*>& touches;
  Event* event;
};

struct ScriptKeypadEventData {
  int keyCode;  // 7 back, 18 menu
  Ref* nativeObject;
};

struct ScriptCommonEventData {
  int handler;
  std::string eventName;
  Ref* eventSource = nullptr;          // handed to the handler when there is one
  std::string eventSourceClassName{};  // its script type, "cc.Ref" when empty
};

}  // namespace engine
