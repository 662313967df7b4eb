#include "kit/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "kit/defaults.h"

namespace fs = std::filesystem;

namespace kit {

namespace {

struct Folders {
  std::string name, bundle, documents, caches;
} all;

std::string userFolder(const char* variable, const char* below) {
  if (const char* chosen = getenv(variable); chosen && chosen[0] == '/') return chosen;
  const char* home = getenv("HOME");
  if (!home || home[0] != '/') {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return std::string(home) + "/" + below;
}

std::string make(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  if (error) fprintf(stderr, "can't make the folder %s: %s\n", folder.c_str(), error.message().c_str());
  return folder;
}

const Folders& folders() {
  if (all.bundle.empty()) openBundle(".", "game");
  return all;
}

}  // namespace

void openBundle(const std::string& folder, const std::string& name) {
  std::error_code error;
  fs::path bundle = fs::weakly_canonical(fs::absolute(folder, error), error);
  if (!bundle.has_filename()) bundle = bundle.parent_path();
  // A name of several parts or of dots would leave the user's folder.
  const std::string safe = name.empty() || name[0] == '.' || name.find('/') != name.npos ? "game" : name;
  const fs::path data = fs::path(userFolder("XDG_DATA_HOME", ".local/share")) / safe;
  all = {safe, bundle, make(data / "Documents"), make(fs::path(userFolder("XDG_CACHE_HOME", ".cache")) / safe)};
  Defaults::standard().load(data / "Settings.plist");
}

const std::string& bundleName() { return folders().name; }
const std::string& bundleFolder() { return folders().bundle; }
const std::string& documentsFolder() { return folders().documents; }
const std::string& cachesFolder() { return folders().caches; }

std::string bundlePath(const std::string& file, const std::string& directory) {
  if (file.empty()) return "";
  const std::string path = (fs::path(bundleFolder()) / directory / file).string();
  struct stat status;
  return stat(path.c_str(), &status) == 0 ? path : "";
}

bool writeFileAtomically(const std::string& path, std::span<const std::uint8_t> bytes) {
  // A link keeps pointing to the file that is replaced.
  std::error_code error;
  const fs::path real = fs::canonical(path, error);
  const std::string target = error ? path : real.string();
  if (fs::is_directory(target, error)) return false;

  std::string temporary = target + ".XXXXXX";
  const int file = mkstemp(temporary.data());
  if (file < 0) return false;
  struct stat before;
  mode_t mode = 0644;
  if (stat(target.c_str(), &before) == 0) mode = before.st_mode & 0777;
  bool good = fchmod(file, mode) == 0;
  while (good && !bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    good = written > 0;
    if (good) bytes = bytes.subspan(written);
  }
  good = good && fsync(file) == 0;
  good = close(file) == 0 && good;
  good = good && rename(temporary.c_str(), target.c_str()) == 0;
  if (!good) unlink(temporary.c_str());
  return good;
}

}  // namespace kit
