#include "engine/3d/Animation3D.h"

#include <array>
#include <bit>
#include <cmath>

#include "engine/3d/files/Bundle3D.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(Animation3DDataCache::destroyInstance);
  return true;
}();

template <int N, class Value>
AnimationCurve<N>* curveOf(const std::vector<Keyframe<Value>>& keys) {
  std::vector<float> times, values;
  for (const Keyframe<Value>& key : keys) {
    times.push_back(key.time);
    for (const float number : std::bit_cast<std::array<float, N>>(key.value)) values.push_back(number);
  }
  return AnimationCurve<N>::create(times.data(), values.data(), int(keys.size()));
}

}  // namespace

// ---- Animation3D ----

Animation3D* Animation3D::create(const std::string& fileName, const std::string& animationName) {
  const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(fileName);
  const std::string key = fullPath + "#" + animationName;
  if (Animation3D* known = Animation3DDataCache::getInstance()->getAnimation(key)) return known;

  Bundle3D& bundle = *Bundle3D::getInstance();
  BoneAnimationData data;
  if (!bundle.load(fullPath) || !bundle.loadAnimation(animationName, data)) {
    tellMistake("Animation3D: cannot load \"" + animationName + "\" of " + fileName + ": " + bundle.getError());
    return nullptr;
  }
  Animation3D* animation = make<Animation3D, &Animation3D::initFromData>(data);
  Animation3DDataCache::getInstance()->addAnimation(key, animation);
  return animation;
}

bool Animation3D::initFromData(const BoneAnimationData& data) {
  duration = std::isfinite(data.duration) ? std::max(data.duration, 0.f) : 0;
  for (const auto& [bone, keys] : data.translationKeys) boneCurves[bone].translation = curveOf<3>(keys);
  for (const auto& [bone, keys] : data.rotationKeys) boneCurves[bone].rotation = curveOf<4>(keys);
  for (const auto& [bone, keys] : data.scaleKeys) boneCurves[bone].scale = curveOf<3>(keys);
  return true;
}

const Animation3D::BoneCurves* Animation3D::getBoneCurves(const std::string& boneName) const {
  const auto found = boneCurves.find(boneName);
  return found == boneCurves.end() ? nullptr : &found->second;
}

// ---- Animation3DDataCache ----

Animation3D* Animation3DDataCache::getAnimation(const std::string& key) const {
  const auto found = animations.find(key);
  return found == animations.end() ? nullptr : found->second.get();
}

void Animation3DDataCache::addAnimation(const std::string& key, Animation3D* animation) {
  if (animation) animations.try_emplace(key, animation);
}

}  // namespace engine
