#include "engine/editor/studio/armature/ArmatureDataManager.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/editor/studio/armature/DataReaderHelper.h"
#include "engine/editor/studio/armature/SpriteFrameCacheHelper.h"

using namespace engine;

namespace studio {

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(ArmatureDataManager::destroyInstance);
  return true;
}();

}  // namespace

void ArmatureDataManager::destroyInstance() {
  SpriteFrameCacheHelper::purge();
  DataReaderHelper::purge();
  Singleton::destroyInstance();
}

bool ArmatureDataManager::init() {
  armatureDatas.clear();
  animationDatas.clear();
  textureDatas.clear();
  for (RelativeData& each : relativeDatas) {
    each.armatures.clear();
    each.animations.clear();
    each.textures.clear();
  }
  return true;
}

// ---- Records ----

void ArmatureDataManager::addArmatureData(const std::string& id, ArmatureData* data,
                                          const std::string& configFilePath) {
  relativeDataOf(configFilePath).armatures.insert(id, data);
  armatureDatas.insert(id, data);
}

void ArmatureDataManager::addAnimationData(const std::string& id, AnimationData* data,
                                           const std::string& configFilePath) {
  relativeDataOf(configFilePath).animations.insert(id, data);
  animationDatas.insert(id, data);
}

void ArmatureDataManager::addTextureData(const std::string& id, TextureData* data, const std::string& configFilePath) {
  relativeDataOf(configFilePath).textures.insert(id, data);
  textureDatas.insert(id, data);
}

// ---- Files ----

void ArmatureDataManager::addArmatureFileInfo(const std::string& configFilePath) {
  autoLoadSpriteFile = true;
  DataReaderHelper::getInstance()->addDataFromFile(configFilePath);
}

void ArmatureDataManager::addArmatureFileInfo(const std::string& imagePath, const std::string& plistPath,
                                              const std::string& configFilePath) {
  autoLoadSpriteFile = false;
  DataReaderHelper::getInstance()->addDataFromFile(configFilePath);
  addSpriteFrameFromFile(plistPath, imagePath, configFilePath);
}

void ArmatureDataManager::addArmatureFileInfoAsync(const std::string& configFilePath, Ref* target,
                                                   const Selector& selector) {
  autoLoadSpriteFile = true;
  DataReaderHelper::getInstance()->addDataFromFileAsync("", "", configFilePath, target, selector);
}

void ArmatureDataManager::addArmatureFileInfoAsync(const std::string& imagePath, const std::string& plistPath,
                                                   const std::string& configFilePath, Ref* target,
                                                   const Selector& selector) {
  autoLoadSpriteFile = false;
  addSpriteFrameFromFile(plistPath, imagePath, configFilePath);  // first: a file that is there is reported at once
  DataReaderHelper::getInstance()->addDataFromFileAsync(imagePath, plistPath, configFilePath, target, selector);
}

void ArmatureDataManager::addSpriteFrameFromFile(const std::string& plistPath, const std::string& imagePath,
                                                 const std::string& configFilePath) {
  relativeDataOf(configFilePath).plistFiles.insert(plistPath);
  SpriteFrameCacheHelper::getInstance()->addSpriteFrameFromFile(plistPath, imagePath);
}

void ArmatureDataManager::removeArmatureFileInfo(const std::string& configFilePath) {
  const RelativeData own = std::move(relativeDataOf(configFilePath));
  std::erase_if(relativeDatas, [&](const RelativeData& each) { return each.configFilePath == configFilePath; });

  removeRecords(own.armatures, &RelativeData::armatures, armatureDatas);
  removeRecords(own.animations, &RelativeData::animations, animationDatas);
  removeRecords(own.textures, &RelativeData::textures, textureDatas);
  for (const std::string& plist : own.plistFiles)
    if (std::ranges::none_of(relativeDatas,
                             [&](const RelativeData& other) { return other.plistFiles.contains(plist); }))
      SpriteFrameCacheHelper::getInstance()->removeSpriteFrameFromFile(plist);
  DataReaderHelper::getInstance()->removeConfigFile(configFilePath);
}

ArmatureDataManager::RelativeData& ArmatureDataManager::relativeDataOf(const std::string& configFilePath) {
  const auto found = std::ranges::find(relativeDatas, configFilePath, &RelativeData::configFilePath);
  if (found != relativeDatas.end()) return *found;
  relativeDatas.emplace_back().configFilePath = configFilePath;
  return relativeDatas.back();
}

template <class Records>
void ArmatureDataManager::removeRecords(const Records& own, Records RelativeData::*kind, Records& table) {
  for (const auto& [id, record] : own) {
    if (table.at(id) != record) continue;  // a later file's
    table.erase(id);
    for (const RelativeData& other : relativeDatas)
      if (auto* former = (other.*kind).at(id)) table.insert(id, former);
  }
}

}  // namespace studio
