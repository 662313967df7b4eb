/*
 * Keeps the UI actions in lists by file name and looks them up to play them. read builds the whole
 * list of a file before it swaps it in, and getActionByName finds it through the same keyOf.
 * releaseActions empties the map and stops what was in it, which destroyInstance does before the
 * instance goes.
 */
#include "engine/editor/studio/ui-actions/ActionManagerEx.h"

#include <utility>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"

namespace studio {

using namespace engine;

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(ActionManagerEx::destroyInstance);
  return true;
}();

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole name stays. "ui/Menu.json" and
// "Menu.json" give the same key.
std::string keyOf(const std::string& fileName) { return fileName.substr(fileName.rfind('/') + 1); }

}  // namespace

void ActionManagerEx::destroyInstance() {
  if (hasInstance()) getInstance()->releaseActions();
  Singleton::destroyInstance();
}

// ---- Reading ----

void ActionManagerEx::read(const std::string& fileName, JsonCursor animation, Ref* root) {
  Vector<ActionObject*> actions;
  for (JsonCursor record : animation["actionlist"]) {
    actions.pushBack(autoreleased(new ActionObject));
    actions.back()->read(record, root);
  }
  // The new list is in the map before the old actions stop. The exchanged list lives until the
  // loop ends and keeps them alive that long.
  for (ActionObject* replaced : std::exchange(actionsByFile[keyOf(fileName)], std::move(actions))) replaced->stop();
}

// ---- Finding and playing ----

ActionObject* ActionManagerEx::getActionByName(const char* fileName, const char* actionName) const {
  const auto file = actionsByFile.find(keyOf(fileName));
  if (file == actionsByFile.end()) return nullptr;
  // Of several actions with the same name the first in the file wins.
  for (ActionObject* action : file->second)
    if (action->getName() == actionName) return action;
  return nullptr;
}

ActionObject* ActionManagerEx::playActionByName(const char* fileName, const char* actionName) {
  ActionObject* action = getActionByName(fileName, actionName);
  // A completion function from an earlier play stays set and is called at the end of this one too.
  if (action) action->play();
  return action;
}

ActionObject* ActionManagerEx::playActionByName(const char* fileName, const char* actionName, CallFunc* completion) {
  ActionObject* action = getActionByName(fileName, actionName);
  if (action) action->play(completion);
  return action;
}

void ActionManagerEx::releaseActions() {
  for (const auto& [file, actions] : std::exchange(actionsByFile, {}))
    for (ActionObject* action : actions) action->stop();
}

}  // namespace studio
