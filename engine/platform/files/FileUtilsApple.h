// The FileUtils of this device: files come from the game's bundle, the writable path is the player's documents folder,
// and property lists become values and back.
#pragma once
#include "engine/platform/files/FileUtils.h"

namespace engine {

class FileUtilsApple : public FileUtils {
 public:
  ValueMap getValueMapFromFile(const std::string& name) override;
  ValueMap getValueMapFromData(const char* bytes, int length) override;
  ValueVector getValueVectorFromFile(const std::string& name) override;
  // Leaves out what a property list cannot hold: empty values, bytes and maps with whole-number keys.
  bool writeToFile(const ValueMap& map, const std::string& fullPath) override;

  std::string getWritablePath() const override;

 protected:
  bool fileExistsAtFullPath(const std::string& path) const override;
  std::string fullPathInDirectory(const std::string& directory, const std::string& file) const override;
};

}  // namespace engine
