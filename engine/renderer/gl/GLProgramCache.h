// The shader programs by name. The engine's own are built when they are first asked for, since most games need few of
// them: "ShaderPositionTextureColor_noMVP" for sprites, "ShaderPositionColor", "ShaderPositionTexture",
// "ShaderLabelNormal" and the others in BuiltinPrograms.cpp.
#pragma once
#include <string>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class GLProgram;
struct BuiltinProgram;

class GLProgramCache : public Ref, public Singleton<GLProgramCache> {
 public:
  ~GLProgramCache() override;

  GLProgram* getGLProgram(const std::string& key);                // null when there is none
  void addGLProgram(GLProgram* program, const std::string& key);  // in place of one that has the key

  void loadDefaultGLPrograms();    // those that are missing, all at once
  void reloadDefaultGLPrograms();  // builds those in use anew in the same objects, after the GL context was lost

 private:
  GLProgram* add(const BuiltinProgram& builtin);

  Map<std::string, GLProgram*> programs;
};

}  // namespace engine
