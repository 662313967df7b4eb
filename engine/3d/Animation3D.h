// One animation of a ".c3b" or ".c3t" file: curves for the bones that it moves, by their names. It is read once and
// shared, and fits every model that has bones of these names. Animate3D plays it.
#pragma once
#include <string>
#include <unordered_map>

#include "engine/3d/AnimationCurve.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

struct BoneAnimationData;

class Animation3D : public Ref {
 public:
  struct BoneCurves {  // each may be null
    RefPtr<AnimationCurve<3>> translation;
    RefPtr<AnimationCurve<4>> rotation;
    RefPtr<AnimationCurve<3>> scale;
  };

  // Without a name the file's first one. Null, and a line in the log, when it is not there or broken.
  static Animation3D* create(const std::string& fileName, const std::string& animationName = "");
  bool initFromData(const BoneAnimationData& data);

  float getDuration() const { return duration; }                       // seconds
  const BoneCurves* getBoneCurves(const std::string& boneName) const;  // null for a bone that it does not name

 private:
  std::unordered_map<std::string, BoneCurves> boneCurves;
  float duration = 0;
};

// By "full path#name". They stay until the director ends.
class Animation3DDataCache : public Singleton<Animation3DDataCache> {
 public:
  Animation3D* getAnimation(const std::string& key) const;
  void addAnimation(const std::string& key, Animation3D* animation);  // the first of a key stays

 private:
  std::unordered_map<std::string, RefPtr<Animation3D>> animations;
};

}  // namespace engine
