// The one Lua state of the game, and the ways in which code enters it: texts, files, archives of modules, and
// `require`, which looks into the game's own files. All of these may be enciphered; then they begin with a sign. Calls
// of functions that scripts handed over go through script::Handler.
#pragma once
#include <lua.hpp>
#include <optional>
#include <span>
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/scripting/host/ScriptMemory.h"

namespace engine {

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

  // ---- Modules ----
  void addSearchPath(const std::string& path);
  void addLoader(lua_CFunction loader);  // asked after package.preload and before all others
  int reloadModule(const std::string& name);
  bool hasModule(const std::string& name);  // whether `require` would find it in an archive or file
  bool loadChunksFromZip(const std::string& path) { return loadChunksFromZip(state, path); }
  // Puts every entry of the archive into package.preload, under the entry's name. An entry that is no valid chunk is
  // logged and left out. False when there is no such archive.
  bool loadChunksFromZip(lua_State* L, const std::string& path);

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
  ScriptMemory memory;
  lua_State* state = nullptr;
  std::string cipherKey, cipherSign;
};

}  // namespace engine
