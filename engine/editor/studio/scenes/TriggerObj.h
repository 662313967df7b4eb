// A trigger of a scene file, in a game without scripts: when one of its events comes and one of its conditions holds,
// it runs its actions. An event is a custom event whose name is its number. Conditions and actions are the game's own
// classes, which it registers in the ObjectFactory under the names that the file gives them.
#pragma once
#include "engine/editor/studio/formats/JsonCursor.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Vector.h"

namespace engine {
class EventListenerCustom;
}

namespace studio {

// What conditions and actions share.
class TriggerPart : public engine::Ref {
 public:
  virtual void serialize(JsonCursor) {}  // gets its whole record in JSON, and its "dataitems" in binary JSON
  virtual bool init() { return true; }   // after that
  virtual void removeAll() {}            // its trigger ends
};

class BaseTriggerCondition : public TriggerPart {
 public:
  virtual bool detect() { return true; }
};

class BaseTriggerAction : public TriggerPart {
 public:
  virtual void done() {}
};

class TriggerObj : public engine::Ref {
 public:
  static TriggerObj* create();
  TriggerObj();
  ~TriggerObj() override;
  virtual bool init() { return true; }
  virtual void serialize(JsonCursor record);  // it listens from then on
  virtual void removeAll();

  unsigned getId() const { return id; }
  void setEnabled(bool value) { enabled = value; }

  // ---- What an event does: the second, if the first answers true ----
  virtual bool detect();  // also true without conditions, and when it is disabled
  virtual void done();

 private:
  void listenTo(int event);

  engine::Vector<BaseTriggerCondition*> conditions;
  engine::Vector<BaseTriggerAction*> actions;
  engine::Vector<engine::EventListenerCustom*> listeners;
  unsigned id = 0xFFFFFFFF;
  bool enabled = true;
};

}  // namespace studio
