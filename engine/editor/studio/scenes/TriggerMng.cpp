/*
 * Hands a scene's triggers to the script engine or turns them into TriggerObjs. For scripts the
 * list is written as JSON text, and a binary list is first rebuilt as a JSON document. Without
 * them each record becomes a TriggerObj, which reads itself and registers its listeners back
 * through this manager. The manager holds these triggers until removeAll, which its destructor
 * also calls.
 */
#include "engine/editor/studio/scenes/TriggerMng.h"

#include <cmath>
#include <utility>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/ScriptEngineManager.h"

namespace studio {

using namespace engine;

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(TriggerMng::destroyInstance);
  return true;
}();

JsonCursor triggersOf(JsonCursor scene) { return scene.member("Triggers", 13); }

// ---- Binary triggers as JSON: only the members named here, in the order of the file ----

using Json = kit::json::Value;
using Allocator = kit::json::Document::AllocatorType;

Json textOf(JsonCursor member, Allocator& allocator) { return Json(member.asText(), allocator); }

Json listOf(JsonCursor list, Json (*convert)(JsonCursor, Allocator&), Allocator& allocator) {
  Json elements(rapidjson::kArrayType);
  for (JsonCursor element : list)
    if (Json converted = convert(element, allocator); !converted.IsNull()) elements.PushBack(converted, allocator);
  return elements;
}

// Compares the member read as a whole number and as a float: 3 and 3.0 are equal and give 3, while
// 2 and 2.5 differ by 0.5 and give 2.5.
Json valueOf(JsonCursor member, Allocator& allocator) {
  if (member.type() == BinaryJsonNode::STRING) return textOf(member, allocator);
  const int whole = member.asInt();
  const float number = member.asFloat();
  const bool isWhole = std::abs(float(whole) - number) < 1e-7;
  return isWhole || !std::isfinite(number) ? Json(whole) : Json(double(number));  // JSON has no word for infinity
}

Json dataItemOf(JsonCursor record, Allocator& allocator) {
  Json item(rapidjson::kObjectType);
  for (JsonCursor member : record) {
    if (member.name() == "key")
      item.AddMember("key", textOf(member, allocator), allocator);
    else
      item.AddMember("value", valueOf(member, allocator), allocator);
  }
  return item;
}

Json partOf(JsonCursor record, Allocator& allocator) {
  Json part(rapidjson::kObjectType);
  for (JsonCursor member : record) {
    if (member.name() == "classname") part.AddMember("classname", textOf(member, allocator), allocator);
    if (member.name() == "dataitems") part.AddMember("dataitems", listOf(member, dataItemOf, allocator), allocator);
  }
  return part;
}

Json eventOf(JsonCursor record, Allocator& allocator) {
  // A Json is null until SetObject, so a record whose first member is not "id" stays null and
  // listOf leaves it out.
  Json event;
  if (record.at(0).name() == "id") event.SetObject().AddMember("id", record.at(0).asInt(), allocator);
  return event;
}

Json triggerOf(JsonCursor record, Allocator& allocator) {
  Json trigger(rapidjson::kObjectType);
  for (JsonCursor member : record) {
    if (member.name() == "id") trigger.AddMember("id", member.asInt(), allocator);
    if (member.name() == "conditions") trigger.AddMember("conditions", listOf(member, partOf, allocator), allocator);
    if (member.name() == "actions") trigger.AddMember("actions", listOf(member, partOf, allocator), allocator);
    if (member.name() == "events") trigger.AddMember("events", listOf(member, eventOf, allocator), allocator);
  }
  return trigger;
}

}  // namespace

// Holding the dispatcher by a RefPtr keeps it there for removing listeners, even if the director
// has let it go.
TriggerMng::TriggerMng() : dispatcher(Director::getInstance()->getEventDispatcher()) {}
TriggerMng::~TriggerMng() { removeAll(); }

// ---- The triggers of a scene file ----

void TriggerMng::parse(JsonCursor scene) {
  const JsonCursor records = triggersOf(scene);
  if (!records.isArray() || records.size() == 0) return;
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) {
    kit::json::Document converted;
    if (scene.isBinary()) buildJson(converted, scene);
    scripts->parseConfig(configType, kit::json::write(scene.isBinary() ? converted : records.json()));
    return;
  }
  for (JsonCursor record : records) {
    TriggerObj* trigger = TriggerObj::create();
    // Listed before it reads its record, so that the manager already holds it while its conditions
    // and actions run the game's code.
    triggers.pushBack(trigger);
    trigger->serialize(record);
  }
}

void TriggerMng::buildJson(kit::json::Document& document, JsonCursor binaryScene) {
  // Assigned as a Value, which in rapidjson moves the list in. Its elements lie in this document's
  // own allocator, so they live just as long as the document.
  static_cast<Json&>(document) = listOf(triggersOf(binaryScene), triggerOf, document.GetAllocator());
}

void TriggerMng::removeAll() {
  // The list is emptied before it is walked, so whatever a trigger's end does to it cannot disturb
  // the loop, and a second call finds nothing to do.
  for (TriggerObj* trigger : std::exchange(triggers, {})) trigger->removeAll();
}

// ---- For the triggers ----

void TriggerMng::addEventListenerWithFixedPriority(EventListener* listener, int priority) {
  dispatcher->addEventListenerWithFixedPriority(listener, priority);
}

void TriggerMng::removeEventListener(EventListener* listener) { dispatcher->removeEventListener(listener); }

}  // namespace studio
