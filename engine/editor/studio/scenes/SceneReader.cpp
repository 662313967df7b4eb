/*
 * Turns the records of a scene file into nodes and components. A read picks the format by the
 * file's extension, then a Builder walks the records depth first through JsonCursor, which serves
 * text and binary files alike. For each object the components come first, since one of them may
 * supply the node itself, then its properties, then its children. The finished root is held weakly
 * for lookups by tag, and only after that are the scene's triggers parsed.
 */
#include "engine/editor/studio/scenes/SceneReader.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/audio/simple/SimpleAudioEngine.h"
#include "engine/director/Director.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/formats/DictionaryHelper.h"
#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/editor/studio/scenes/ComRender.h"
#include "engine/editor/studio/scenes/SerData.h"
#include "engine/editor/studio/scenes/TriggerMng.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/base/tellMistake.h"

namespace studio {

using namespace engine;

namespace {

// Names the base's destroyInstance, so this hook ends the reader alone, while
// SceneReader::destroyInstance would also end the dictionary helper, the triggers and the audio.
[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(Singleton<SceneReader>::destroyInstance);
  return true;
}();

// ---- Records ----

// Binary JSON has these members at fixed positions, where they must also have their names.
JsonCursor memberOf(JsonCursor record, std::string_view key, int position) {
  const JsonCursor member = record.member(key, position);
  return member.name() == key ? member : JsonCursor();
}

std::string classNameOf(JsonCursor record) { return memberOf(record, "classname", 1).asText(); }

// A JSON list of a, null, b gives only a. For a binary list this is always false, and the loop
// runs to its end.
bool endsList(JsonCursor element) { return !element.isBinary() && element.isNull(); }

// In JSON a missing one is set to its default; a binary file leaves the node's own value.
constexpr struct Property {
  const char* key;
  void (*set)(Node& node, JsonCursor value);
} properties[] = {
    {"x", [](Node& node, JsonCursor value) { node.setPositionX(value.asFloat()); }},
    {"y", [](Node& node, JsonCursor value) { node.setPositionY(value.asFloat()); }},
    {"visible", [](Node& node, JsonCursor value) { node.setVisible(value.asInt(1) != 0); }},
    {"objecttag", [](Node& node, JsonCursor value) { node.setTag(value.asInt(-1)); }},
    {"zorder", [](Node& node, JsonCursor value) { node.setLocalZOrder(value.asInt()); }},
    {"scalex", [](Node& node, JsonCursor value) { node.setScaleX(value.asFloat(1)); }},
    {"scaley",  // of the binary numbers, this one alone is read with all its digits
     [](Node& node, JsonCursor value) {
       node.setScaleY(value.isBinary() ? std::strtof(value.asText(), nullptr) : value.asFloat(1));
     }},
    {"rotation", [](Node& node, JsonCursor value) { node.setRotation(value.asFloat()); }},
    {"name", [](Node& node, JsonCursor value) { node.setName(value.asText()); }},
};

// For a JSON record every setter runs, with an empty cursor where the member is missing: without
// "scalex" the scale becomes 1 and without "objecttag" the tag -1, even if the node is a sprite
// that came with other values.
void setProperties(Node& node, JsonCursor record) {
  for (const Property& property : properties)
    if (const JsonCursor value = record[property.key]; value.exists() || !record.isBinary()) property.set(node, value);
}

// ---- Components ----

constexpr struct ComponentClass {
  std::string_view inFile;
  const char* inFactory;
} componentClasses[] = {
    {"CCSprite", "ComRender"},
    {"CCTMXTiledMap", "ComRender"},
    {"CCParticleSystemQuad", "ComRender"},
    {"CCArmature", "ComRender"},
    {"GUIComponent", "ComRender"},
    {"CCComAudio", "ComAudio"},
    {"CCBackgroundAudio", "ComAudio"},
    {"CCComController", "ComController"},
    {"CCComAttribute", "ComAttribute"},
    {"CCScene", "Scene"},
};

// Null both for a name that the table lacks and for an object that is no Component, so callers
// need one test.
Component* createComponent(const std::string& className) {
  const ComponentClass* found = std::ranges::find(componentClasses, className, &ComponentClass::inFile);
  if (found == std::end(componentClasses)) return nullptr;
  return dynamic_cast<Component*>(ObjectFactory::getInstance()->createObject(found->inFactory));
}

void drop(ComRender* render) {
  if (render && render->getNode()) render->getNode()->cleanup();
}

// ---- The tree ----

// Has its own copy of the callback, since the game's code that runs meanwhile may end the reader.
struct Builder {
  SceneReader::AttachComponentType attachType;
  SceneReader::ComponentCallback callback;

  Component* readComponent(JsonCursor record) const;
  Node* createObject(JsonCursor record, Node* parent) const;
};

Component* Builder::readComponent(JsonCursor record) const {
  const std::string className = classNameOf(record);
  Component* component = createComponent(className);
  SerData data{record};
  Component* accepted = component && component->serialize(&data) ? component : nullptr;
  if (!accepted && className != "CCScene")  // which every root has, and the engine has no use for
    Load::report("a component of the class \"" + className +
                 "\" is left out: " + (component ? "its file could not be used" : "there is no such class"));
  // The data live in this call's frame, so the callback may use the pointer only until it returns.
  if (callback) callback(record.isBinary() ? accepted : component, record.isBinary() ? &data : nullptr);
  return accepted;
}

// Null when the level is not ok or the class is wrong; the record's components and children are
// then never read, so its whole branch is missing.
Node* Builder::createObject(JsonCursor record, Node* parent) const {
  const Load::Level level;
  if (!level.ok()) return nullptr;
  const bool isBinaryRoot = record.isBinary() && !parent;  // has other positions, and its class is not asked
  if (!isBinaryRoot && classNameOf(record) != "CCNode") {
    Load::report("an object of the class \"" + classNameOf(record) + "\" is left out: it is no \"CCNode\"");
    return nullptr;
  }

  // These wait until the node is known, since it may come from a ComRender anywhere in the list.
  // With RENDER_NODE and an audio component before a sprite, the audio is kept here and joins the
  // sprite's node later.
  Vector<Component*> components;
  RefPtr<ComRender> render;  // an object shows one thing: the last
  for (JsonCursor element : memberOf(record, "components", isBinaryRoot ? 15 : 13)) {
    if (endsList(element)) break;
    // An empty binary element is a gap and not the end: those behind it still count.
    if (element.isBinary() && element.size() == 0) continue;
    Component* component = readComponent(element);
    // The exchange returns the former one as a temporary, which keeps it alive while drop cleans
    // up its node.
    if (auto* shown = dynamic_cast<ComRender*>(component))
      drop(std::exchange(render, shown));
    else if (component)
      components.pushBack(component);
  }

  // Leaves the root without a render component, so the test below makes it a plain node whatever
  // the attach type.
  if (!parent) drop(std::exchange(render, nullptr));
  const bool isItself = render && render->getNode() && attachType != SceneReader::AttachComponentType::EMPTY_NODE;
  Node* node = isItself ? render->getNode() : Node::create();
  if (parent) parent->addChild(node);
  // A node that stands for the object has its parent before its ComRender lets go of it; that
  // component is then not added to the node.
  if (isItself)
    render->setNode(nullptr);
  else if (render)
    components.pushBack(render);

  setProperties(*node, record);
  for (Component* component : components)
    if (!node->addComponent(component))
      Load::report("a component is left out: its object has another one named \"" + component->getName() + "\"");
  for (JsonCursor child : record.member("gameobjects", isBinaryRoot ? 11 : 12)) {
    if (endsList(child)) break;
    createObject(child, node);
  }
  if (const JsonCursor canvas = record["CanvasSize"]; !record.isBinary() && !canvas.isNull())
    node->setContentSize(Size(float(canvas["_width"].asInt()), float(canvas["_height"].asInt())));
  return node;
}

// Of several nodes with the tag the first in depth-first order wins: one deep under the first
// child is found before the second child itself.
Node* nodeByTag(Node* node, int tag) {
  if (node->getTag() == tag) return node;
  for (Node* child : node->getChildren())
    if (Node* found = nodeByTag(child, tag)) return found;
  return nullptr;
}

}  // namespace

void SceneReader::destroyInstance() {
  DictionaryHelper::destroyInstance();
  TriggerMng::destroyInstance();
  simpleaudio::SimpleAudioEngine::end();
  Singleton::destroyInstance();
}

SceneReader::~SceneReader() {
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) scripts->forgetObject(this);
}

// ---- Reading ----

Node* SceneReader::createNodeWithSceneFile(const std::string& fileName, AttachComponentType attachType) {
  // Cleared first, so that after a failed read a lookup by tag finds nothing instead of nodes of
  // the scene before.
  lastRoot = nullptr;
  const std::string extension = upperCaseExtension(fileName);
  if (extension != ".JSON" && extension != ".CSB") {
    tellMistake("read file [" + fileName + "] error!\n");
    return nullptr;
  }
  const Load load(fileName);  // stays open for the triggers' hook, which must not read this very file without end
  if (!load.ok()) return nullptr;
  const JsonFile file(fileName, extension == ".CSB" ? JsonFile::BINARY : JsonFile::TEXT);
  if (!file.ok()) return nullptr;
  if (!file.root().isObject() || file.root().size() == 0) Load::refuse("the file holds no scene");

  // From here on the game's code runs, which may read other scenes or end this reader.
  Node* root = load.finish(Builder{attachType, componentCallback}.createObject(file.root(), nullptr));
  if (!load.ok()) return nullptr;
  // Asks for the instance again, as the callback may have destroyed this reader. Set after the
  // walk, it also replaces the root of a scene that the callback read meanwhile.
  getInstance()->lastRoot = root;
  TriggerMng::getInstance()->parse(file.root());
  return root;
}

// ---- The scene that was read last ----

Node* SceneReader::getNodeByTag(int tag) const { return lastRoot ? nodeByTag(lastRoot, tag) : nullptr; }

}  // namespace studio
