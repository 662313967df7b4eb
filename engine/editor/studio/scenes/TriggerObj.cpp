/*
 * Reads a trigger from its record, listens for its events, and runs its actions when one arrives
 * and detect answers true. Conditions and actions are made by the ObjectFactory, filled,
 * initialised and only then kept, while listeners are registered through TriggerMng. The game's
 * code in them may remove the trigger, so references are held while it runs.
 */
#include "engine/editor/studio/scenes/TriggerObj.h"

#include <utility>

#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/scenes/TriggerMng.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"

namespace studio {

using namespace engine;

namespace {

template <class Part>
void readParts(JsonCursor list, Vector<Part*>& parts) {
  for (JsonCursor record : list) {
    const std::string className = record.member("classname", 0).asText();
    auto* part = dynamic_cast<Part*>(ObjectFactory::getInstance()->createObject(className));
    if (!part) {
      Load::report("\"" + className + "\" is left out of a trigger's " + std::string(list.name()) +
                   ": there is no such class");
      continue;
    }
    part->serialize(record.isBinary() ? record.at(1) : record);
    part->init();
    parts.pushBack(part);
  }
}

}  // namespace

TriggerObj* TriggerObj::create() { return make<TriggerObj>(); }
TriggerObj::TriggerObj() = default;
TriggerObj::~TriggerObj() = default;

void TriggerObj::serialize(JsonCursor record) {
  if (record["id"].exists() || !record.isBinary()) id = unsigned(record["id"].asInt());
  readParts(record["conditions"], conditions);
  readParts(record["actions"], actions);
  // Negative ids are passed over. A missing one counts as -1 in binary JSON and adds no listener,
  // but as 0 in JSON, where the trigger then listens to event 0.
  for (JsonCursor element : record["events"])
    if (const int event = element.member("id", 0).asInt(element.isBinary() ? -1 : 0); event >= 0) listenTo(event);
}

void TriggerObj::listenTo(int event) {
  // The trigger holds its listeners, so a strong reference back would keep both alive for ever.
  // The RefPtr inside holds the trigger through detect and done.
  auto* listener = EventListenerCustom::create(std::to_string(event), [weak = WeakPtr<TriggerObj>(this)](EventCustom*) {
    if (const RefPtr<TriggerObj> trigger = weak.get(); trigger && trigger->detect()) trigger->done();
  });
  listeners.pushBack(listener);
  TriggerMng::getInstance()->addEventListenerWithFixedPriority(listener, 1);
}

void TriggerObj::removeAll() {
  for (BaseTriggerCondition* condition : std::exchange(conditions, {})) condition->removeAll();
  for (BaseTriggerAction* action : std::exchange(actions, {})) action->removeAll();
  for (EventListenerCustom* listener : std::exchange(listeners, {}))
    TriggerMng::getInstance()->removeEventListener(listener);
}

// ---- What an event does. The lists are walked by position: what they hold may remove the trigger ----

bool TriggerObj::detect() {
  if (!enabled || conditions.empty()) return true;
  // One condition that holds is enough, and the rest are not asked. If one empties the list by
  // removing the trigger and does not hold, the answer is false.
  for (std::ptrdiff_t i = 0; i < conditions.size(); ++i)
    if (RefPtr(conditions[i])->detect()) return true;
  return false;
}

void TriggerObj::done() {
  if (!enabled) return;
  for (std::ptrdiff_t i = 0; i < actions.size(); ++i) RefPtr(actions[i])->done();
}

}  // namespace studio
