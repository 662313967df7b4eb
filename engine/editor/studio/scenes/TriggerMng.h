// Takes the triggers of each scene file that is read. Where there are scripts it only hands them on, as JSON text, to
// their global function "__onParseConfig". Without a script engine it makes a TriggerObj of each, and keeps those of
// all scenes until they are removed.
#pragma once
#include "engine/editor/studio/scenes/TriggerObj.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {
class EventDispatcher;
class EventListener;
}  // namespace engine

namespace studio {

class TriggerMng : public engine::Singleton<TriggerMng> {
 public:
  static constexpr int configType = 1;  // tells the scripts' function that the text holds triggers

  TriggerMng();
  ~TriggerMng();

  // ---- The triggers of a scene file, given its root ----
  void parse(JsonCursor scene);
  static void buildJson(kit::json::Document& document, JsonCursor binaryScene);
  void removeAll();

  // ---- For the triggers ----
  void addEventListenerWithFixedPriority(engine::EventListener* listener, int priority);
  void removeEventListener(engine::EventListener* listener);

 private:
  engine::Vector<TriggerObj*> triggers;
  engine::RefPtr<engine::EventDispatcher> dispatcher;
};

}  // namespace studio
