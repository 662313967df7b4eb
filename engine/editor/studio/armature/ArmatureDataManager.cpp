#include "engine/editor/studio/armature/ArmatureDataManager.h"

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
  return true;
}

// ---- Records ----

void ArmatureDataManager::addArmatureData(const std::string& id, ArmatureData* data,
                                          const std::string& configFilePath) {
  relativeDatas[configFilePath].armatures.insert(id);
  armatureDatas.insert(id, data);
}

void ArmatureDataManager::addAnimationData(const std::string& id, AnimationData* data,
                                           const std::string& configFilePath) {
  relativeDatas[configFilePath].animations.insert(id);
  animationDatas.insert(id, data);
}

void ArmatureDataManager::addTextureData(const std::string& id, TextureData* data, const std::string& configFilePath) {
  relativeDatas[configFilePath].textures.insert(id);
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
  relativeDatas[configFilePath].plistFiles.insert(plistPath);
  SpriteFrameCacheHelper::getInstance()->addSpriteFrameFromFile(plistPath, imagePath);
}

void ArmatureDataManager::removeArmatureFileInfo(const std::string& configFilePath) {
  RelativeData own = std::move(relativeDatas[configFilePath]);
  relativeDatas.erase(configFilePath);
  for (const auto& [path, other] : relativeDatas)
    for (auto names :
         {&RelativeData::plistFiles, &RelativeData::armatures, &RelativeData::animations, &RelativeData::textures})
      for (const std::string& shared : other.*names) (own.*names).erase(shared);

  for (const std::string& id : own.armatures) removeArmatureData(id);
  for (const std::string& id : own.animations) removeAnimationData(id);
  for (const std::string& id : own.textures) removeTextureData(id);
  for (const std::string& plist : own.plistFiles)
    SpriteFrameCacheHelper::getInstance()->removeSpriteFrameFromFile(plist);
  DataReaderHelper::getInstance()->removeConfigFile(configFilePath);
}

}  // namespace studio
