// The classes of engine/editor/studio/ui-files, and the readers that scripts add to them.
#include "engine/editor/studio/ui-files/GUIReader.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/CustomGUIReader.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/ui/Widget.h"

namespace engine::script {

using studio::CustomGUIReader;
using studio::GUIReader;

namespace {

// Gives Lua the shared GUIReader, which builds widgets from JSON or binary files, and
// CustomGUIReader, which a script creates from a class name and two functions of its own.
// createCustomReader checks and converts those raw arguments, and bindEditorUiFiles registers both
// classes under cc.Ref.
constexpr Row guiReader[] = {
    st<&GUIReader::getInstance>("getInstance"),
    st<&GUIReader::destroyInstance>("destroyInstance"),
    fn<&GUIReader::widgetFromJsonFile>("widgetFromJsonFile"),
    fn<&GUIReader::widgetFromBinaryFile>("widgetFromBinaryFile"),
    fn<&GUIReader::getVersionInteger>("getVersionInteger"),
    fn<&GUIReader::setFilePath>("setFilePath"),
    fn<&GUIReader::getFilePath>("getFilePath"),
};

// Accepts exactly three arguments: with the name at index 2, last must be 4. The type is tested
// because lua_tostring also accepts a number and converts it in place. A bad count or name throws
// before any Handler is made.
CustomGUIReader* createCustomReader(Rest arguments) {
  const auto [L, name, last] = arguments;
  if (last != name + 2 || lua_type(L, name) != LUA_TSTRING) throw WrongCount();
  return CustomGUIReader::create(lua_tostring(L, name), Handler(L, name + 1), Handler(L, name + 2));
}

constexpr Row customGUIReader[] = {
    stOver<createCustomReader>("create", 3)
        .takes("(className: string, function() → ccui.Widget, function(className, widget, json: string)) → "
               "ccs.CustomGUIReader"),
};

}  // namespace

void bindEditorUiFiles(lua_State* L) {
  bindClass<GUIReader>(L, "ccs.GUIReader", "cc.Ref", guiReader, "studio_");
  bindClass<CustomGUIReader>(L, "ccs.CustomGUIReader", "cc.Ref", customGUIReader, "studio_");
}

}  // namespace engine::script
