// The shader programs by name. The engine's own are there from the start: "ShaderPositionTextureColor_noMVP" for
// sprites, "ShaderPositionColor", "ShaderPositionTexture", "ShaderLabelNormal" and the others in BuiltinPrograms.cpp.
#pragma once
#include <string>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class GLProgram;

class GLProgramCache : public Ref, public Singleton<GLProgramCache> {
 public:
  bool init();  // by getInstance()
  ~GLProgramCache() override;

  GLProgram* getGLProgram(const std::string& key) const;          // null when there is none
  void addGLProgram(GLProgram* program, const std::string& key);  // in place of one that has the key

  void loadDefaultGLPrograms();    // those that are missing
  void reloadDefaultGLPrograms();  // builds them anew in the same objects, after the GL context was lost

 private:
  Map<std::string, GLProgram*> programs;
};

}  // namespace engine
