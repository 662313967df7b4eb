/*
 * Finds the file of a module that a script requires and loads it as a chunk. findModule() takes
 * the folders from package.path through fileOfModule() and returns the chunk for require to run.
 * When no file fits it returns nothing, and require goes on to its next searcher.
 */
#include "engine/scripting/host/modules.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/platform/files/FileUtils.h"
#include "engine/scripting/host/LuaEngine.h"
#include "engine/scripting/host/LuaStack.h"

namespace engine {

namespace {

std::string nameOfFile(std::string_view module) {  // "app.scene" and "app/scene.lua" are both "app/scene"
  if (const auto ending = module.rfind(".luac"); ending != module.npos)
    module = module.substr(0, ending);
  else if (module.ends_with(".lua"))
    module.remove_suffix(4);
  std::string file(module);
  // Only after the ending is off, or "app/scene.lua" would become "app/scene/lua".
  std::ranges::replace(file, '.', '/');
  return file;
}

std::string findFile(std::string_view searchPath, const std::string& file) {  // empty when there is none
  for (;;) {
    const auto end = searchPath.find(';');
    std::string_view folder = searchPath.substr(0, end);
    // "./src/?.lua" ends up as "src/", and with "app/scene" the candidates are
    // "src/app/scene.luac" and then "src/app/scene.lua". A part without "?.lua" is used whole.
    folder = folder.substr(0, folder.find("?.lua"));
    if (folder.starts_with("./")) folder.remove_prefix(2);
    for (const char* ending : {".luac", ".lua"}) {
      std::string candidate = std::string(folder) + file + ending;
      if (FileUtils::getInstance()->isFileExist(candidate)) return candidate;
    }
    // Stops after the last part, also when the path ends in a semicolon.
    if (end == searchPath.npos || end + 1 == searchPath.size()) return {};
    searchPath.remove_prefix(end + 1);
  }
}

}  // namespace

std::string fileOfModule(lua_State* L, const std::string& module) {
  lua_getglobal(L, "package");
  lua_getfield(L, -1, "path");
  const char* searchPath = lua_tostring(L, -1);
  std::string file = searchPath ? findFile(searchPath, nameOfFile(module)) : "";
  // Popped only now, since searchPath points into the string on the stack.
  lua_pop(L, 2);
  return file;
}

int findModule(lua_State* L) {
  const char* module = luaL_checkstring(L, 1);
  LuaEngine* engine = LuaEngine::getInstance();
  const std::string file = engine ? fileOfModule(L, module) : "";
  if (file.empty()) return 0;
  const Data data = FileUtils::getInstance()->getDataFromFile(file);
  if (data.isNull() && FileUtils::getInstance()->getFileSize(file) != 0) return 0;  // an empty one is a module too
  if (!engine->getStack()->loadChunk(L, data.span(), file)) return 1;
  // An error, not a message for "module not found": the module is there.
  return luaL_error(L, "error loading module '%s' from file '%s':\n\t%s", module, file.c_str(), lua_tostring(L, -1));
}

}  // namespace engine
