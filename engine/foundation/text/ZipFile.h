// Reads the entries of a zip archive that lies in memory. The bytes must stay as they are for as long as this exists.
#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/foundation/base/Data.h"

namespace engine {

class ZipFile {
 public:
  static std::unique_ptr<ZipFile> createFromMemory(std::span<const std::uint8_t> archive);  // null: no zip archive
  ~ZipFile();

  // Only indexed entries can be read. All of them are, until this is called with a prefix that names must have.
  void indexEntries(const std::string& prefix = "");
  Data readEntry(const std::string& name);  // without bytes when the entry is unknown or damaged

  // All names in the archive's order; the empty one ends the walk.
  std::string firstEntryName();
  std::string nextEntryName();

 private:
  ZipFile();
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace engine
