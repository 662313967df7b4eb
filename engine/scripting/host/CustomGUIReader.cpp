#include "engine/scripting/host/CustomGUIReader.h"

#include <map>

#include "engine/director/Director.h"
#include "engine/editor/studio/ui-files/GUIReader.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/RefPtr.h"

namespace studio {

using namespace engine;

namespace {

// The factory keeps the first function of a name for good, so that one asks here for the reader of the day.
std::map<std::string, RefPtr<CustomGUIReader>> readers;

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded([] { readers.clear(); });
  return true;
}();

RefPtr<CustomGUIReader> readerOf(const std::string& className) {
  const auto found = readers.find(className);
  return found == readers.end() ? nullptr : found->second;
}

}  // namespace

CustomGUIReader* CustomGUIReader::create(const std::string& className, const script::Handler& createHandler,
                                         const script::Handler& propertiesHandler) {
  const auto reader = RefPtr<CustomGUIReader>::adopt(new CustomGUIReader);
  reader->createHandler = createHandler;
  reader->propertiesHandler = propertiesHandler;
  readers[className] = reader;
  const ObjectFactory::TInfo type(className, [className] {
    const RefPtr<CustomGUIReader> current = readerOf(className);
    return current ? current->createInstance() : nullptr;
  });
  GUIReader::getInstance()->setParseCallback(className,
                                             [reader](const std::string& name, Ref* widget, const auto& options) {
                                               reader->applyCustomProperties(name, widget, options);
                                             });
  return reader;
}

Ref* CustomGUIReader::createInstance() const {
  lua_State* L = script::state();
  if (!L || !lua_checkstack(L, 8) || !createHandler.push(L) || !script::tryFunction(L, 0, 1)) return nullptr;
  Ref* object = nullptr;
  const bool isObject = lua_isuserdata(L, -1) && script::Conv<Ref*>::read(L, lua_gettop(L), object);
  lua_pop(L, 1);
  if (!isObject || !object) return nullptr;
  object->retain();  // the script may let go of it while the file is still read
  object->autorelease();
  return object;
}

void CustomGUIReader::applyCustomProperties(const std::string& className, Ref* widget,
                                            const kit::json::Value& options) const {
  propertiesHandler(className, widget, kit::json::write(options));
}

}  // namespace studio
