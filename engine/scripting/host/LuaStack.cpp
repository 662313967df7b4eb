/*
 * Sets up the Lua state and brings code into it. init has to succeed first, since the other
 * methods use the state without a check. Plain text goes through run; script files and archive
 * entries go through loadChunk, which deciphers what begins with the sign and compiles it. Archive
 * entries then wait in package.preload until a script requires them, while findModule serves the
 * modules that are not there. Methods that work on the Lua stack leave it as high as they found
 * it, except loadChunk, which leaves one value.
 */
#include "engine/scripting/host/LuaStack.h"

#include <algorithm>
#include <string_view>

#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/ZipFile.h"
#include "engine/foundation/text/xxtea.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/bridge.h"
#include "engine/scripting/host/modules.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/errors.h"

namespace engine {

namespace {

// Numbers and strings alone reach lua_tostring, so it cannot return null here. It turns a number
// on the stack into a string in place, and the text of a string ends at its first zero byte.
std::string describe(lua_State* L, int index) {
  switch (lua_type(L, index)) {
    case LUA_TNIL:
      return "nil";
    case LUA_TBOOLEAN:
      return lua_toboolean(L, index) ? "true" : "false";
    case LUA_TLIGHTUSERDATA:
      return "lightuserdata";
    case LUA_TNUMBER:
    case LUA_TSTRING:
      return lua_tostring(L, index);
    default:
      return luaL_typename(L, index);
  }
}
// release_print(1, nil, "a") logs the three texts with tabs between them. The text is an argument
// of the format, so percent signs in it do no harm.
int releasePrint(lua_State* L) {
  std::string text;
  for (int i = 1; i <= lua_gettop(L); ++i) {
    if (i > 1) text += '\t';
    text += describe(L, i);
  }
  log("[LUA-print] %s", text.c_str());
  return 0;
}
int silentPrint(lua_State*) { return 0; }  // games keep their own traces quiet; release_print is heard

int tellOfPanic(lua_State* L) {  // then the program ends
  log("Lua: an error outside of any script: %s", describe(L, -1).c_str());
  return 0;
}

}  // namespace

LuaStack* LuaStack::create() { return make<LuaStack>(); }

bool LuaStack::init() {
#ifdef __SANITIZE_ADDRESS__  // which watches only what comes from the heap block by block
  state = luaL_newstate();
#else
  // The state keeps the address of memory and uses it for each allocation, so memory has to
  // outlive the state.
  state = lua_newstate(ScriptMemory::reallocate, &memory);
#endif
  if (!state) return false;
  lua_atpanic(state, tellOfPanic);
  luaL_openlibs(state);
  lua_getglobal(state, "package");  // a game finds its own modules, not those of the machine it runs on
  lua_pushliteral(state, "./?.lua");
  lua_setfield(state, -2, "path");
  lua_pushliteral(state, "");
  lua_setfield(state, -2, "cpath");
  lua_pop(state, 1);
  // Comes after luaL_openlibs, which would otherwise put Lua's own print back.
  lua_register(state, "print", silentPrint);
  lua_register(state, "release_print", releasePrint);

  script::attach(state);
  script::catchErrorsOfFinalizers(state);
  script::bindEngine(state);
  openClassMethodBridge(state);
  addLoader(findModule);
  return true;
}

LuaStack::~LuaStack() {
  // The state is null when init could not make one, and lua_close does not take null. lua_close
  // still runs finalizers and frees through memory, which as a member is destroyed only after this
  // body.
  if (!state) return;
  script::detach();
  lua_close(state);
}

// ---- Running ----

std::optional<int> LuaStack::run(const std::string& code) {
  // Restoring this height drops the result or the error message, whichever was left.
  const int top = lua_gettop(state);
  std::optional<int> result;
  if (luaL_loadbuffer(state, code.data(), code.size(), code.c_str()))
    log("%s", lua_tostring(state, -1));
  else if (script::tryFunction(state, 0, 1))
    result = script::toAnswer(state, -1);
  lua_settop(state, top);
  return result;
}
// An error and a returned 0 look alike here; run tells them apart.
int LuaStack::executeString(const std::string& code) { return run(code).value_or(0); }

int LuaStack::executeScriptFile(const std::string& file) {
  const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
  const Data data = FileUtils::getInstance()->getDataFromFile(path);
  if (data.isNull()) return 0;
  // loadChunk answers 0 for success, with the function on top ready to be called; otherwise the
  // message lies there and must be popped.
  if (!loadChunk(state, data.span(), path)) return script::callFunction(state, 0);
  log("%s", lua_tostring(state, -1));
  lua_pop(state, 1);
  return 0;
}

int LuaStack::executeGlobalFunction(const std::string& name) {
  script::pushGlobal(state, name.c_str());
  if (lua_isfunction(state, -1)) return script::callFunction(state, 0);
  lua_pop(state, 1);
  return 0;
}

// ---- Modules ----

void LuaStack::addSearchPath(const std::string& path) {
  // With "./?.lua" as the old path, adding "src" gives "./?.lua;src/?.lua", so paths added later
  // are searched later. After the push, package lies at -3.
  lua_getglobal(state, "package");
  lua_getfield(state, -1, "path");
  const char* old = lua_tostring(state, -1);
  lua_pushfstring(state, "%s;%s/?.lua", old ? old : "", path.c_str());
  lua_setfield(state, -3, "path");
  lua_pop(state, 2);
}

void LuaStack::addLoader(lua_CFunction loader) {
  if (!loader) return;
  lua_getglobal(state, "package");
  lua_getfield(state, -1, "loaders");
  // Moves from the end so that nothing is overwritten: of four loaders, 4 goes to 5, 3 to 4 and 2
  // to 3, which frees place 2. A loader added later is thus asked before those added earlier.
  for (int i = int(lua_objlen(state, -1)); i >= 2; --i) {
    lua_rawgeti(state, -1, i);
    lua_rawseti(state, -2, i + 1);
  }
  lua_pushcfunction(state, loader);
  lua_rawseti(state, -2, 2);
  lua_pop(state, 2);
}

// require returns what package.loaded holds without running the file again, so the entry has to go
// first. An empty name loads nothing and answers 1.
int LuaStack::reloadModule(const std::string& name) {
  if (name.empty()) return 1;
  lua_getglobal(state, "package");
  lua_getfield(state, -1, "loaded");
  lua_pushnil(state);
  lua_setfield(state, -2, name.c_str());
  lua_pop(state, 2);
  return executeString("require '" + name + "'");
}

bool LuaStack::hasModule(const std::string& name) {
  lua_getglobal(state, "package");
  lua_getfield(state, -1, "preload");
  lua_getfield(state, -1, name.c_str());
  const bool preloaded = !lua_isnil(state, -1);
  lua_pop(state, 3);
  return preloaded || !fileOfModule(state, name).empty();
}

// ---- Cipher ----

void LuaStack::setCipherKeyAndSign(const std::string& key, const std::string& sign) {
  // With one of them empty both are cleared, and behindSign then takes all bytes for plain.
  const bool both = !key.empty() && !sign.empty();
  cipherKey = both ? key : "";
  cipherSign = both ? sign : "";
}

// The result is a view into the caller's bytes, which must outlive it. With the sign "AB", "ABxyz"
// gives "xyz". The test for an empty sign is needed because every text starts with the empty one.
std::optional<LuaStack::ByteSpan> LuaStack::behindSign(ByteSpan bytes) const {
  const std::string_view start(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  if (cipherSign.empty() || !start.starts_with(cipherSign)) return {};
  return bytes.subspan(cipherSign.size());
}

// ---- Chunks ----

int LuaStack::loadChunk(lua_State* L, ByteSpan bytes, const std::string& name) {
  // Declared out here because bytes points into it after deciphering, until luaL_loadbuffer has
  // read the code.
  std::optional<Bytes> plain;
  if (auto cipher = behindSign(bytes)) {
    plain = xxtea_decrypt(*cipher, cipherKey);
    constexpr std::uint8_t nothing[4] = {};  // the cipher text of an empty chunk
    if (!plain && std::ranges::equal(*cipher, nothing)) plain.emplace();
    if (!plain) {
      lua_pushfstring(L, "%s cannot be deciphered: it has another key, or is damaged", name.c_str());
      return LUA_ERRSYNTAX;
    }
    bytes = *plain;
  }
  std::string_view code(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  if (code.starts_with("\xEF\xBB\xBF")) code.remove_prefix(3);  // a byte order mark
  const std::string file = "@" + name;                          // so Lua knows it for the name of a file
  return luaL_loadbuffer(L, code.data(), code.size(), file.c_str());
}

bool LuaStack::loadChunksFromZip(lua_State* L, const std::string& path) {
  const Data data = FileUtils::getInstance()->getDataFromFile(path);
  ByteSpan bytes = data.span();
  std::optional<Bytes> plain;
  if (auto cipher = behindSign(bytes)) {
    plain = xxtea_decrypt(*cipher, cipherKey);
    // A failed deciphering leaves no bytes, so no archive opens and the answer is false.
    bytes = plain ? ByteSpan(*plain) : ByteSpan();
  }
  const auto archive = ZipFile::createFromMemory(bytes);
  if (!archive) return false;

  const int top = lua_gettop(L);
  lua_getglobal(L, "package");
  lua_getfield(L, -1, "preload");
  for (std::string name = archive->firstEntryName(); !name.empty(); name = archive->nextEntryName()) {
    const Data entry = archive->readEntry(name);
    if (name.ends_with('/') || !entry.getBytes()) continue;  // a folder, or damaged
    if (!loadChunk(L, entry.span(), name)) {
      // package lies at top + 1 and preload at top + 2. Setting the field takes the function off,
      // so each pass begins at the same height. An entry replaces an earlier one of its name, but
      // a module already in package.loaded stays in use until it is reloaded.
      lua_setfield(L, top + 2, name.c_str());
    } else {
      log("%s: left out: %s", path.c_str(), lua_tostring(L, -1));
      lua_pop(L, 1);
    }
  }
  lua_settop(L, top);
  return true;
}

int LuaStack::luaLoadChunksFromZip(lua_State* L) {
  if (!lua_gettop(L)) return 0;
  std::string path;
  // The path is copied out before the pop, after which Lua may collect the string. An argument
  // that cannot be read as a string gives false.
  const bool named = script::Conv<std::string>::read(L, lua_gettop(L), path);
  lua_pop(L, 1);
  lua_pushboolean(L, named && loadChunksFromZip(L, path));
  return 1;
}

}  // namespace engine
