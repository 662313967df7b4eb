/*
 * Finds a reader by class name: an older widget name gives way to today's, "Reader" is appended,
 * and the ObjectFactory is asked for the result.
 */
#include "engine/editor/studio/nodes/NodeReaderProtocol.h"

#include <string_view>
#include <utility>

#include "engine/foundation/base/ObjectFactory.h"

namespace studio {

std::string getGUIClassName(const std::string& className) {
  static constexpr std::pair<std::string_view, const char*> renamed[] = {
      {"Panel", "Layout"}, {"TextArea", "Text"},        {"TextButton", "Button"},
      {"Label", "Text"},   {"LabelAtlas", "TextAtlas"}, {"LabelBMFont", "TextBMFont"},
  };
  for (const auto& [older, current] : renamed)
    if (className == older) return current;
  return className;
}

engine::Ref* findReader(const std::string& className) {
  return engine::ObjectFactory::getInstance()->createObject(getGUIClassName(className) + "Reader");
}

// Null also where the factory's object is no NodeReaderProtocol, since the cast checks its real
// type.
NodeReaderProtocol* findNodeReader(const std::string& className) {
  return dynamic_cast<NodeReaderProtocol*>(findReader(className));
}

}  // namespace studio
