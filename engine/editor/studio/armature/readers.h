// The readers of the three kinds of armature files, for DataReaderHelper. Each fills a LoadContext and touches nothing
// else, so it runs on any thread. A file that is missing or broken is one log line and no records.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/editor/studio/armature/AnimationData.h"
#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/RefPtr.h"

namespace studio {

struct LoadContext {
  std::string filename;      // as the game gave it: the key of all that the file brings in
  std::string baseFilePath;  // its folder, with the slash
  // Finds the armature of an animation that has none in its own file; only XML needs to know it.
  std::function<const ArmatureData*(const std::string& name)> findArmature;

  // ---- What was read ----
  engine::Vector<ArmatureData*> armatures;
  engine::Vector<AnimationData*> animations;
  engine::Vector<TextureData*> textures;
  std::vector<std::string> sheets;  // paths without extension
  bool needsOtherFile = false;      // the reader stopped, since it needed findArmature and had none
};

void addDataFromXml(const engine::Data& content, LoadContext& context);
void addDataFromJson(const engine::Data& content, LoadContext& context);
void addDataFromBinary(const engine::Data& content, LoadContext& context);

// ---- For the readers ----

template <class T>
engine::RefPtr<T> newRecord() {  // not create(): the pool is the main thread's
  return engine::RefPtr<T>::adopt(new T);
}

// What older files leave to the reader: to number key frames that only tell their length, with a closing one behind
// them, and to bring angles that were cut to one turn near to their neighbours.
void finishTrack(MovementBoneData& track, bool numberFrames, bool unwrapAngles);

}  // namespace studio
