// Base of everything that the event dispatcher delivers. A listener may keep an event, so none lives on the stack.
#pragma once
#include <string>

#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Node;

class Event : public Ref {
 public:
  enum class Type { TOUCH, KEYBOARD, ACCELERATION, MOUSE, FOCUS, GAME_CONTROLLER, CUSTOM };

  explicit Event(Type type) : type(type) {}

  Type getType() const { return type; }
  Node* getCurrentTarget() const;  // the node of the listener that is being called, if it has one

  void stopPropagation() { stopped = true; }  // no further listener gets this event
  bool isStopped() const { return stopped; }

  // A text that a listener may leave for the sender.
  const std::string& getResult() const { return result; }
  void setResult(const std::string& text) { result = text; }

 private:
  friend class EventDispatcher;
  Type type;
  bool stopped = false;
  WeakPtr<Node> currentTarget;
  std::string result;
};

}  // namespace engine
