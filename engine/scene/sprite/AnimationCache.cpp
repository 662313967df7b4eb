#include "engine/scene/sprite/AnimationCache.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/sprite/Animation.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace engine {

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(AnimationCache::destroyInstance);
  return true;
}();

}  // namespace

AnimationCache::AnimationCache() = default;

AnimationCache::~AnimationCache() = default;

void AnimationCache::addAnimation(Animation* animation, const std::string& name) {
  if (animation) animations.insert(name, animation);
}

void AnimationCache::removeAnimation(const std::string& name) {
  if (!name.empty()) animations.erase(name);
}

Animation* AnimationCache::getAnimation(const std::string& name) const { return animations.at(name); }

// ---- Animation lists ----

namespace {

// Format 1 names the frames; format 2 describes each one. Null for an animation that isn't to be kept.
Animation* animationFromList(const ValueMap& description, int format) {
  const ValueVector& entries = valueOf(description, "frames").listOrEmpty();
  if (entries.empty()) return nullptr;

  Vector<AnimationFrame*> frames;
  for (const Value& value : entries) {
    const ValueMap& details = value.mapOrEmpty();
    std::string name = format == 1 ? value.asString() : valueOf(details, "spriteframe").asString();
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
    if (!frame) {
      tellMistake("AnimationCache: there is no sprite frame \"" + name + "\"");
      continue;
    }
    float units = format == 1 ? 1 : valueOf(details, "delayUnits").asFloat();
    frames.pushBack(AnimationFrame::create(frame, units, valueOf(details, "notification").mapOrEmpty()));
  }
  if (format == 1) return frames.empty() ? nullptr : Animation::create(frames, valueOf(description, "delay").asFloat());

  const Value& loops = valueOf(description, "loops");
  Animation* animation = Animation::create(frames, valueOf(description, "delayPerUnit").asFloat(),
                                           loops.isNull() ? 1 : unsigned(loops.asInt()));
  animation->setRestoreOriginalFrame(valueOf(description, "restoreOriginalFrame").asBool());
  return animation;
}

}  // namespace

void AnimationCache::addAnimationsWithFile(const std::string& plist) {
  FileUtils* files = FileUtils::getInstance();
  ValueMap dictionary = files->getValueMapFromFile(files->fullPathForFilename(plist));
  if (dictionary.empty()) return tellMistake("AnimationCache: \"" + plist + "\" is missing or no animation list");
  addAnimationsWithDictionary(dictionary, plist);
}

void AnimationCache::addAnimationsWithDictionary(const ValueMap& dictionary, const std::string& plist) {
  const ValueMap& descriptions = valueOf(dictionary, "animations").mapOrEmpty();
  if (descriptions.empty()) return;

  int format = 1;
  if (const Value& properties = valueOf(dictionary, "properties"); !properties.isNull()) {
    format = valueOf(properties.mapOrEmpty(), "format").asInt();
    for (const Value& sheet : valueOf(properties.mapOrEmpty(), "spritesheets").listOrEmpty())
      SpriteFrameCache::getInstance()->addSpriteFramesWithFile(
          FileUtils::getInstance()->fullPathFromRelativeFile(sheet.asString(), plist));
  }
  if (format != 1 && format != 2)
    return tellMistake("AnimationCache: \"" + plist + "\" has the unknown format " + std::to_string(format));

  for (auto& [name, description] : descriptions)
    if (Animation* animation = animationFromList(description.mapOrEmpty(), format)) addAnimation(animation, name);
}

}  // namespace engine
