// Folders and files of the game. The bundle is what ships with it, read only; documents and caches belong to the
// person who plays, one folder per game, and are there from the first use on.
#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <system_error>
#include <vector>

namespace kit {

// Where the program itself lies. The engine's own files and the game that it plays unasked lie beside it.
const std::string& programFolder();  // ends without "/"

// Names the game: where its files lie, and what its folders among the user's data are called. No two names share them.
void openBundle(const std::string& folder, const std::string& name);

// Full path of a bundled file or folder, empty when there is none. `directory` counts from the bundle's root and may
// be empty. Names are case-sensitive.
std::string bundlePath(const std::string& file, const std::string& directory = "");
const std::string& bundleName();
const std::string& bundleFolder();  // these end without "/"
const std::string& documentsFolder();
const std::string& cachesFolder();

// All bytes of a file of the device itself; the engine reads with FileUtils. Empty after an error.
std::vector<std::uint8_t> readFile(const std::string& path, std::error_code& error);

// The old file stays whole until the new one is complete on disk. False: nothing was changed. A link keeps pointing to
// the file that is replaced.
bool writeFileAtomically(const std::string& path, std::span<const std::uint8_t> bytes);

// The same for bytes that come bit by bit. They are written beside the file; without `finish` it stays as it was. A
// link is replaced itself. What a killed program leaves behind goes with the next replacement of that file.
class FileReplacement {
 public:
  static std::unique_ptr<FileReplacement> begin(const std::string& path);  // null: no plain file can be there
  ~FileReplacement();
  FileReplacement(const FileReplacement&) = delete;
  FileReplacement& operator=(const FileReplacement&) = delete;

  void write(std::span<const std::uint8_t> bytes);
  bool finish();  // once; false also when a write has failed

 private:
  FileReplacement(std::string path, std::string draftPath, int draft);

  const std::string path, draftPath;
  const int draft;  // locked, so that no other writer takes it for a leftover
  bool good = true, finished = false;
};

}  // namespace kit
