// What a file tells about the build of a figure: its bones, what each of them can show, and the pivots and outlines of
// the pictures. The readers fill these records, ArmatureDataManager keeps them by name, and all armatures of a name
// share them. Getters by index answer null outside the list.
#pragma once
#include <string>
#include <vector>

#include "engine/editor/studio/armature/BaseData.h"
#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/Vec2.h"

namespace studio {

template <class T>
T* entryOrNull(const engine::Vector<T*>& list, int index) {
  return index >= 0 && index < list.size() ? list[index] : nullptr;
}

// ---- Displays ----

enum class DisplayType { SPRITE, ARMATURE, PARTICLE, NOT_SET };

class DisplayData : public engine::Ref {
 public:
  static DisplayData* create();
  static std::string changeDisplayToTexture(const std::string& displayName);  // without its last point and what follows

  virtual void copy(const DisplayData* source);

  DisplayType displayType = DisplayType::NOT_SET;
  std::string displayName;  // of a sprite frame, of an armature, or of a particle file
};

class SpriteDisplayData : public DisplayData {
 public:
  static SpriteDisplayData* create();
  SpriteDisplayData() { displayType = DisplayType::SPRITE; }

  void copy(const DisplayData* source) override;

  Pose skinData;  // where the picture stands on its bone
};

class ArmatureDisplayData : public DisplayData {
 public:
  static ArmatureDisplayData* create();
  ArmatureDisplayData() { displayType = DisplayType::ARMATURE; }
};

class ParticleDisplayData : public DisplayData {
 public:
  static ParticleDisplayData* create();
  ParticleDisplayData() { displayType = DisplayType::PARTICLE; }
};

// ---- Bones ----

class BoneData : public BaseData {  // in its setup pose
 public:
  static BoneData* create();

  void addDisplayData(DisplayData* display) { displayDataList.pushBack(display); }
  DisplayData* getDisplayData(int index) const { return entryOrNull(displayDataList, index); }

  std::string name;
  std::string parentName;  // empty for a top bone
  engine::Vector<DisplayData*> displayDataList;
};

class ArmatureData : public engine::Ref {
 public:
  // From this version on key frames count from the setup pose and know their own frame number.
  static constexpr float VERSION_COMBINED = 0.3f;

  static ArmatureData* create();

  void addBoneData(BoneData* bone);  // takes the place of one with that name
  BoneData* getBoneData(const std::string& boneName) const { return boneDataDic.at(boneName); }

  std::string name;  // also that of its AnimationData
  engine::Map<std::string, BoneData*> boneDataDic;
  std::vector<std::string> boneNames;  // the keys of that table, in the order of the file
  float dataVersion = 0.1f;
};

// ---- Pictures ----

class ContourData : public engine::Ref {
 public:
  static ContourData* create();

  void addVertex(const engine::Vec2& vertex) { vertexList.push_back(vertex); }

  std::vector<engine::Vec2> vertexList;  // from the pivot
};

class TextureData : public engine::Ref {
 public:
  static TextureData* create();

  void addContourData(ContourData* contour) { contourDataList.pushBack(contour); }
  ContourData* getContourData(int index) const { return entryOrNull(contourDataList, index); }

  float height = 0, width = 0;
  float pivotX = 0.5f, pivotY = 0.5f;  // fractions of the size
  std::string name;                    // that of the displays which show it, without extension
  engine::Vector<ContourData*> contourDataList;
};

}  // namespace studio
