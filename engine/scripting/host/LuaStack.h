// The one Lua state of the game, and the ways in which code enters it: texts, files, archives of modules, and
// `require`, which looks into the game's own files. All of these may be enciphered; then they begin with a sign. The
// engine calls the functions of scripts through script::Handler; a game's C++ may also push and call step by step.
#pragma once
#include <functional>
#include <lua.hpp>
#include <optional>
#include <span>
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/scripting/host/LuaValue.h"
#include "engine/scripting/host/ScriptMemory.h"

namespace engine {

class __Array;

class LuaStack : public Ref {
 public:
  static LuaStack* create();
  bool init();  // opens the libraries, binds the engine
  ~LuaStack() override;
  lua_State* getState() const { return state; }

  // ---- Running: the answer is what the code returned, as a whole number; 0 after an error, which is logged ----
  int executeString(const std::string& code);
  int executeScriptFile(const std::string& file);
  int executeGlobalFunction(const std::string& name);
  std::optional<int> run(const std::string& code);  // none after an error

  // ---- Pushing: one value each ----
  void pushInteger(int value);
  void pushNumber(float value);
  void pushLong(std::int64_t value);
  void pushBoolean(bool value);
  void pushString(const char* text);  // nil for null
  void pushStringWithLength(const char* bytes, int length);
  void pushNil();
  void pushRefObject(Ref* object,
                     const char* typeName);  // the name counts where scripts do not know the object's class
  void pushValue(const LuaValue& value);
  void pushValueDict(const LuaValueDict& dictionary);
  void pushValueArray(const LuaValueArray& array);
  void clearStack();  // but for a coroutine that is being resumed from it

  // ---- Calling: each takes the topmost values off as its arguments, also when there is no function ----
  bool pushHandlerFunction(int handler);  // pushes nothing when it is gone
  int callFunction(int arguments);        // the one below the arguments; answers as "Running" does
  int callHandler(int handler, int arguments);
  // These two answer 0 after an error, else 1. The array gets the last result first, and no nil, table or function.
  int callHandlerCollectResults(int handler, int arguments, int results, __Array& array);
  using ResultReader = std::function<void(lua_State*, int results)>;  // they lie on top, and need not be popped
  int callHandlerWithResultReader(int handler, int arguments, int results, const ResultReader& reader);
  bool handleAssert(const char* message);  // within a script's call it becomes a script error; else false

  // ---- Handlers and objects ----
  int copyHandler(int handler);  // -1 when the function is gone
  void releaseHandler(int handler);
  void removeObjectByRefid(Ref* object);  // what scripts hold of it turns empty

  // ---- Modules ----
  void addSearchPath(const std::string& path);
  void addLoader(lua_CFunction loader);  // asked after package.preload and before all others
  int reloadModule(const std::string& name);
  bool hasModule(const std::string& name);  // whether `require` would find it in an archive or file
  bool loadChunksFromZip(const std::string& path) { return loadChunksFromZip(state, path); }
  // Puts every entry of the archive into package.preload, under the entry's name. An entry that is no valid chunk is
  // logged and left out. False when there is no such archive.
  bool loadChunksFromZip(lua_State* L, const std::string& path);
  int luaLoadChunksFromZip(lua_State* L);  // as a Lua function: the path on top, a boolean as the result

  // ---- Cipher ----
  void setCipherKeyAndSign(const std::string& key, const std::string& sign);  // neither counts when one is empty
  void clearCipherKeyAndSign() { setCipherKeyAndSign({}, {}); }
  const std::string& getCipherKey() const { return cipherKey; }
  const std::string& getCipherSign() const { return cipherSign; }

  using ByteSpan = std::span<const std::uint8_t>;
  std::optional<ByteSpan> behindSign(ByteSpan bytes) const;  // what is enciphered; none for plain bytes

  // Leaves the function, or the message of an error; answers as lua_load.
  int loadChunk(lua_State* L, ByteSpan bytes, const std::string& name);

 private:
  lua_State* withRoom();  // the state, for a few more values

  ScriptMemory memory;
  lua_State* state = nullptr;
  std::string cipherKey, cipherSign;
};

}  // namespace engine
