// What the GL implementation can do, and a dictionary of facts about engine and GL. Before there is a GL view nothing
// is supported and all limits are 0.
#pragma once
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Singleton.h"
#include "engine/foundation/base/Value.h"

namespace engine {

class Configuration : public Ref, public Singleton<Configuration> {
 public:
  bool init();
  void gatherGPUInfo();  // expects a current GL context

  // ---- Limits ----
  int getMaxTextureSize() const { return maxTextureSize; }
  int getMaxTextureUnits() const { return maxTextureUnits; }
  int getMaxSamplesAllowed() const { return maxSamplesAllowed; }
  int getMaxSupportDirLightInShader() const { return 1; }
  int getMaxSupportPointLightInShader() const { return 1; }
  int getMaxSupportSpotLightInShader() const { return 1; }

  // ---- Abilities ----
  bool supportsNPOT() const { return npot; }
  bool supportsPVRTC() const { return pvrtc; }
  bool supportsETC() const { return false; }  // the engine unpacks ETC1 itself, whatever GL offers
  bool supportsS3TC() const { return s3tc; }
  bool supportsATITC() const { return atitc; }
  bool supportsBGRA8888() const { return bgra8888; }
  bool supportsDiscardFramebuffer() const { return discardFramebuffer; }
  bool supportsVertexArrayObject() const { return vertexArrayObject; }
  bool supportsMappedBuffers() const { return mappedBuffers; }  // that stay mapped while GL draws from them
  bool supportsMultiDraw() const { return multiDraw; }
  bool drawsInSoftware() const { return software; }         // there is no graphics card
  bool checkForGLExtension(const std::string& name) const;  // a part of a name will do

  // ---- Facts, such as "engine.version" and "gl.renderer" ----
  const Value& getValue(const std::string& key, const Value& defaultValue = Value::Null) const;
  std::string getInfo() const;

 private:
  int maxTextureSize = 0;
  int maxTextureUnits = 0;
  int maxSamplesAllowed = 0;
  bool npot = false;
  bool pvrtc = false;
  bool etc1 = false;
  bool s3tc = false;
  bool atitc = false;
  bool bgra8888 = false;
  bool discardFramebuffer = false;
  bool vertexArrayObject = false;
  bool mappedBuffers = false;
  bool multiDraw = false;
  bool software = false;
  std::string extensionString;
  ValueMap infoDictionary;
};

}  // namespace engine
