#include "engine/editor/studio/armature/ArmatureData.h"

#include "engine/foundation/base/make.h"

using namespace engine;

namespace studio {

// ---- Displays ----

DisplayData* DisplayData::create() { return autoreleased(new DisplayData); }

std::string DisplayData::changeDisplayToTexture(const std::string& displayName) {
  return displayName.substr(0, displayName.rfind('.'));
}

void DisplayData::copy(const DisplayData* source) {
  displayName = source->displayName;
  displayType = source->displayType;
}

SpriteDisplayData* SpriteDisplayData::create() { return autoreleased(new SpriteDisplayData); }

void SpriteDisplayData::copy(const DisplayData* source) {
  DisplayData::copy(source);
  if (auto* sprite = dynamic_cast<const SpriteDisplayData*>(source)) skinData = sprite->skinData;
}

ArmatureDisplayData* ArmatureDisplayData::create() { return autoreleased(new ArmatureDisplayData); }

ParticleDisplayData* ParticleDisplayData::create() { return autoreleased(new ParticleDisplayData); }

// ---- Bones ----

BoneData* BoneData::create() { return autoreleased(new BoneData); }

ArmatureData* ArmatureData::create() { return autoreleased(new ArmatureData); }

void ArmatureData::addBoneData(BoneData* bone) {
  if (!boneDataDic.contains(bone->name)) boneNames.push_back(bone->name);
  boneDataDic.insert(bone->name, bone);
}

// ---- Pictures ----

ContourData* ContourData::create() { return autoreleased(new ContourData); }

TextureData* TextureData::create() { return autoreleased(new TextureData); }

}  // namespace studio
