// Animations by name, filled by code or from animation lists (addAnimationsWithFile).
#pragma once
#include <string>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Singleton.h"
#include "engine/foundation/base/Value.h"

namespace engine {

class Animation;

class AnimationCache : public Ref, public Singleton<AnimationCache> {
 public:
  AnimationCache();
  ~AnimationCache() override;
  bool init() { return true; }

  void addAnimation(Animation* animation, const std::string& name);  // takes the place of one with that name
  void removeAnimation(const std::string& name);
  Animation* getAnimation(const std::string& name) const;  // null when there is none

  // An animation list names its sprite sheets, which are loaded first.
  void addAnimationsWithFile(const std::string& plist);
  void addAnimationsWithDictionary(const ValueMap& dictionary, const std::string& plist);

 private:
  Map<std::string, Animation*> animations;
};

}  // namespace engine
