// All that is known of armatures, by name, and the way to load more of it:
//   ArmatureDataManager::getInstance()->addArmatureFileInfo("hero.ExportJson");
//   scene->addChild(Armature::create("hero"));
// It remembers what each file brought in, so that the file can be unloaded. Main thread only.
#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/editor/studio/armature/AnimationData.h"
#include "engine/foundation/base/Singleton.h"
#include "engine/foundation/time/Selector.h"

namespace studio {

class ArmatureDataManager : public engine::Ref, public engine::Singleton<ArmatureDataManager> {
 public:
  static void destroyInstance();  // and forgets which files were loaded
  bool init();                    // empties the tables

  // ---- Records: a new one takes the place of one with its id; unknown ids answer null ----
  void addArmatureData(const std::string& id, ArmatureData* data, const std::string& configFilePath = "");
  ArmatureData* getArmatureData(const std::string& id) const { return armatureDatas.at(id); }
  void removeArmatureData(const std::string& id) { forget(id, &RelativeData::armatures, armatureDatas); }
  const engine::Map<std::string, ArmatureData*>& getArmatureDatas() const { return armatureDatas; }

  void addAnimationData(const std::string& id, AnimationData* data, const std::string& configFilePath = "");
  AnimationData* getAnimationData(const std::string& id) const { return animationDatas.at(id); }
  void removeAnimationData(const std::string& id) { forget(id, &RelativeData::animations, animationDatas); }
  const engine::Map<std::string, AnimationData*>& getAnimationDatas() const { return animationDatas; }

  void addTextureData(const std::string& id, TextureData* data, const std::string& configFilePath = "");
  TextureData* getTextureData(const std::string& id) const { return textureDatas.at(id); }
  void removeTextureData(const std::string& id) { forget(id, &RelativeData::textures, textureDatas); }
  const engine::Map<std::string, TextureData*>& getTextureDatas() const { return textureDatas; }

  // ---- Files. DataReaderHelper.h tells of target and selector ----
  // With the sheets that it lists, or with the one that is named here. A path is not read again until it is removed,
  // even if it failed.
  void addArmatureFileInfo(const std::string& configFilePath);
  void addArmatureFileInfo(const std::string& imagePath, const std::string& plistPath,
                           const std::string& configFilePath);
  void addArmatureFileInfoAsync(const std::string& configFilePath, engine::Ref* target,
                                const engine::Selector& selector);
  void addArmatureFileInfoAsync(const std::string& imagePath, const std::string& plistPath,
                                const std::string& configFilePath, engine::Ref* target,
                                const engine::Selector& selector);
  void addSpriteFrameFromFile(const std::string& plistPath, const std::string& imagePath,
                              const std::string& configFilePath = "");
  // Armatures that exist keep what they use. What another file brought in under the same name is there again.
  void removeArmatureFileInfo(const std::string& configFilePath);
  bool isAutoLoadSpriteFile() const { return autoLoadSpriteFile; }  // the last file came without a named sheet

 private:
  struct RelativeData {  // what one file brought in, also where a later file has a record of the same name
    std::string configFilePath;
    std::set<std::string> plistFiles;
    engine::Map<std::string, ArmatureData*> armatures;
    engine::Map<std::string, AnimationData*> animations;
    engine::Map<std::string, TextureData*> textures;
  };

  RelativeData& relativeDataOf(const std::string& configFilePath);
  template <class Records>
  void forget(const std::string& id, Records RelativeData::*kind, Records& table) {
    table.erase(id);
    for (RelativeData& each : relativeDatas) (each.*kind).erase(id);
  }
  template <class Records>
  void removeRecords(const Records& own, Records RelativeData::*kind, Records& table);

  engine::Map<std::string, ArmatureData*> armatureDatas;
  engine::Map<std::string, AnimationData*> animationDatas;
  engine::Map<std::string, TextureData*> textureDatas;
  bool autoLoadSpriteFile = false;
  std::vector<RelativeData> relativeDatas;  // in the order in which the files came
};

}  // namespace studio
