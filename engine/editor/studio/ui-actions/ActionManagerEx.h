// The UI actions of all UI files that were read, by the file's name without its folder and by their own. Reading a file
// of that name again stops its actions and replaces them, so they move the widgets that were made last.
//   ActionManagerEx::getInstance()->playActionByName("Menu.json", "open");
#pragma once
#include <string>
#include <unordered_map>

#include "engine/editor/studio/ui-actions/ActionObject.h"
#include "engine/foundation/base/Singleton.h"

namespace studio {

class ActionManagerEx : public engine::Ref, public engine::Singleton<ActionManagerEx> {
 public:
  static void destroyInstance();  // stops all actions

  // ---- Reading the "animation" member of a UI file, whose root widget is built ----
  void read(const std::string& fileName, JsonCursor animation, engine::Ref* root);
  void initWithDictionary(const std::string& fileName, const kit::json::Value& animation, engine::Ref* root) {
    read(fileName, animation, root);
  }
  void initWithBinary(const std::string& fileName, engine::Ref* root, const BinaryJsonLoader* loader,
                      const BinaryJsonNode* animation) {
    read(fileName, {loader, animation}, root);
  }

  // ---- Finding and playing: null when there is no such action ----
  ActionObject* getActionByName(const char* fileName, const char* actionName) const;
  ActionObject* playActionByName(const char* fileName, const char* actionName);
  ActionObject* playActionByName(const char* fileName, const char* actionName, engine::CallFunc* completion);

  void releaseActions();  // stops and forgets all

 private:
  std::unordered_map<std::string, engine::Vector<ActionObject*>> actionsByFile;
};

}  // namespace studio
