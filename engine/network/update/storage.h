// Files as workers handle them: by absolute paths and plain calls, since FileUtils belongs to the main thread, and with
// every result looked at, since a disk can be full.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine::network {
class Worker;
}

namespace engine::extension {

// ---- Paths ----
std::string adjustPath(const std::string& path);   // with a "/" at its end, unless it is empty
std::string directoryOf(const std::string& path);  // up to and with its last "/" or "\"; empty without one
// A path from outside, counted from some folder also when it begins with "/": its plain form, or nothing when it leaves
// that folder. A "\" counts as "/": some programs write archives and lists so.
std::optional<std::string> pathInside(std::string_view path);

// ---- Files ----
bool makeFolders(const std::string& path);                       // with its parents; false for a relative path
std::int64_t sizeOfFile(const std::string& path);                // -1 when it is no file
bool writeText(const std::string& path, std::string_view text);  // all or nothing, and on the disk at the return

// A stamp tells whether somebody has written to a file since: it is another one then, and empty when the file is gone.
using Stamps = std::map<std::string, std::string>;  // by path
std::string stampOf(const std::string& path);
Stamps stampsIn(const std::string& folder);  // of all files in it, also those in other folders; counted from it

// A file that a worker writes. Nothing is held back in memory, and nothing is written once the worker is cancelled.
class OutputFile {
 public:
  OutputFile() = default;
  OutputFile(const OutputFile&) = delete;
  ~OutputFile() { close(); }

  bool open(const std::string& path, bool append = false);  // errno tells why not; refuses a relative path
  bool write(network::Worker& worker, std::string_view bytes);
  bool close();

 private:
  int descriptor = -1;
};

// Keeps other updaters out of a storage folder, also those of another copy of the game. It ends with the program.
class FolderLock {
 public:
  FolderLock() = default;
  FolderLock(const FolderLock&) = delete;
  ~FolderLock() { release(); }

  bool take(const std::string& folder);  // false: someone else has it, or there is no such folder
  void release();
  static bool isHeld(const std::string& folder);  // by anybody; true also where nobody can tell

 private:
  int descriptor = -1;
};

// ---- Digests ----
bool isMd5(std::string_view text);  // 32 hexadecimal digits
bool fileHasMd5(const std::string& path, const std::string& digest, const network::Worker& worker);
std::uint64_t fixedHash(std::string_view text);  // the same in every build, for what is stored

// Writes the entries of a zip archive to root + folder + name. Fails, with some of them written, when one is damaged,
// can't be written or would lie outside the root.
bool extractZip(const std::string& archive, const std::string& root, const std::string& folder,
                network::Worker& worker);

}  // namespace engine::extension
