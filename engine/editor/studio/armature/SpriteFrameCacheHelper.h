// Loads the sprite sheets of armature files, for ArmatureDataManager, and holds on to their frames: when the engine
// drops the frames that nobody shows, a figure that is made later still finds its pictures.
#pragma once
#include <map>
#include <string>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Singleton.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace studio {

class SpriteFrameCacheHelper : public engine::Singleton<SpriteFrameCacheHelper> {
 public:
  static void purge() { destroyInstance(); }  // the frames stay in the cache, like any others

  void addSpriteFrameFromFile(const std::string& plistPath, const std::string& imagePath);
  void removeSpriteFrameFromFile(const std::string& plistPath);
  void retainSpriteFrames(const std::string& plistPath);  // those that the cache has
  void releaseSpriteFrames(const std::string& plistPath) { usingSpriteFrames.erase(plistPath); }

 private:
  using Frames = engine::Map<std::string, engine::SpriteFrame*>;
  std::map<std::string, Frames> usingSpriteFrames;  // by sheet
};

}  // namespace studio
