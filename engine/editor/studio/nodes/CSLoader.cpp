/*
 * Builds node trees from flat buffers, design files and JSON, and connects widgets to a handler's
 * callbacks. Each way of loading makes a `Load` first, then reads its source, gives it to
 * `buildTree` and passes the result through `Load::finish`. `createNode` chooses the way by the
 * file's suffix. JSON read from a file also hands its animation to the `ActionTimelineCache`. The
 * JSON folder is kept in `Load::state`, not in the loader.
 */
#include "engine/editor/studio/nodes/CSLoader.h"

#include "engine/director/Director.h"
#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/editor/studio/nodes/FlatBuffersSerializer.h"
#include "engine/editor/studio/nodes/WidgetCallBackHandlerProtocol.h"
#include "engine/editor/studio/nodes/buildTree.h"
#include "engine/editor/studio/timeline/ActionTimelineCache.h"
#include "engine/foundation/base/ScriptEngineManager.h"

namespace engine {

using namespace studio;
using timeline::ActionTimelineCache;

namespace {

// Runs when the program's statics are set up, so the clean-up is registered without a call from
// outside.
[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(CSLoader::destroyInstance);
  return true;
}();

// The animation is read along with the tree, while the folder of its pictures is known.
Node* readJsonFile(const Load& load, const std::string& fileName) {
  if (!load.ok()) return nullptr;
  const JsonFile file(fileName, JsonFile::TEXT);
  if (!file.ok()) return nullptr;
  Node* root = load.finish(buildTree(file.root()));
  // The parsed file is handed on, so the animation needs no second parse; this happens even when
  // no tree came out.
  ActionTimelineCache::getInstance()->loadAnimationActionWithDocument(fileName, file);
  return root;
}

}  // namespace

void CSLoader::destroyInstance() {
  Singleton::destroyInstance();
  ActionTimelineCache::destroyInstance();
}

CSLoader::~CSLoader() {
  // The path lies in `Load::state` and would otherwise outlast this loader.
  setJsonPath("");
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) scripts->forgetObject(this);
}

// ---- By the file's suffix ----

Node* CSLoader::createNode(const std::string& fileName) {
  const auto encoding = nodeFileEncoding(fileName);
  if (!encoding) return nullptr;
  if (encoding == NodeFileEncoding::JSON) return getInstance()->createNodeFromJson(fileName);
  return getInstance()->createNodeWithFlatBuffersFile(fileName);
}

timeline::ActionTimeline* CSLoader::createTimeline(const std::string& fileName) {
  return ActionTimelineCache::getInstance()->createAction(fileName);
}

// ---- Flat buffers ----

Node* CSLoader::createNodeWithFlatBuffersFile(const std::string& fileName) {
  Load load(fileName);
  // The `CsbFile` is a temporary that ends with this statement, so nothing that is built may keep
  // a pointer into its bytes.
  return load.ok() ? load.finish(buildTree(CsbFile(fileName), CsbOrigin::EXPORTED)) : nullptr;
}

Node* CSLoader::createNodeWithFlatBuffersForSimulator(const std::string& designFile) {
  Load load(designFile);
  if (!load.ok()) return nullptr;
  return load.finish(buildTree(FlatBuffersSerializer::getInstance()->simulate(designFile), CsbOrigin::DESIGN));
}

bool CSLoader::bindCallback(const std::string& name, const std::string& type, ui::Widget* sender, Node* handler) {
  // A null handler, or one that does not implement the protocol, gives a null locator and so the
  // answer false.
  auto* locator = dynamic_cast<WidgetCallBackHandlerProtocol*>(handler);
  if (!locator || !sender) return false;
  // Adds the callback only if the handler knew the name, and answers whether it did. For "Touch",
  // `onLocateTouchCallback(name)` is asked; an empty result leaves the sender as it was and gives
  // false.
  const auto give = [sender](auto add, const auto& callback) {
    if (callback) (sender->*add)(callback);
    return bool(callback);
  };
  if (type == "Click") return give(&ui::Widget::addClickEventListener, locator->onLocateClickCallback(name));
  if (type == "Touch") return give(&ui::Widget::addTouchEventListener, locator->onLocateTouchCallback(name));
  if (type == "Event") return give(&ui::Widget::addCCSEventListener, locator->onLocateEventCallback(name));
  return false;
}

// ---- JSON ----

Node* CSLoader::createNodeFromJson(const std::string& fileName) {
  Load load(fileName);
  setJsonPath(recordJsonPath ? folderOf(fileName) : "");
  // Both folders must be set before `readJsonFile`, which builds the tree and reads the animation.
  // Without `recordJsonPath` both are empty.
  Load::state().uiFolder = getJsonPath();
  return readJsonFile(load, fileName);
}

Node* CSLoader::loadNodeWithFile(const std::string& fileName) {
  Load load(fileName);
  // Unlike `createNodeFromJson`, this sets neither the JSON path nor the UI folder.
  return readJsonFile(load, fileName);
}

Node* CSLoader::loadNodeWithContent(const std::string& json) {
  Load load("");
  // The first text only names the document in the log. There is no file name to file an animation
  // under, so only the tree is read.
  const JsonFile file("loadNodeWithContent", json);
  return file.ok() ? load.finish(buildTree(file.root())) : nullptr;
}

void CSLoader::setJsonPath(const std::string& folder) { Load::state().jsonPath = folder; }

const std::string& CSLoader::getJsonPath() const { return Load::state().jsonPath; }

}  // namespace engine
