#include "engine/editor/studio/armature/SpriteFrameCacheHelper.h"

#include "engine/platform/files/FileUtils.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

using namespace engine;

namespace studio {

void SpriteFrameCacheHelper::addSpriteFrameFromFile(const std::string& plistPath, const std::string& imagePath) {
  SpriteFrameCache::getInstance()->addSpriteFramesWithFile(plistPath, imagePath);
  retainSpriteFrames(plistPath);
}

void SpriteFrameCacheHelper::removeSpriteFrameFromFile(const std::string& plistPath) {
  SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(plistPath);
  releaseSpriteFrames(plistPath);
}

void SpriteFrameCacheHelper::retainSpriteFrames(const std::string& plistPath) {
  Frames& frames = usingSpriteFrames[plistPath];
  if (!frames.empty()) return;
  FileUtils* files = FileUtils::getInstance();
  const ValueMap sheet = files->getValueMapFromFile(files->fullPathForFilename(plistPath));
  for (const auto& entry : valueOf(sheet, "frames").mapOrEmpty())
    if (SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(entry.first))
      frames.insert(entry.first, frame);
}

}  // namespace studio
