#include "kit/defaults.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "kit/files.h"

namespace kit {

namespace {

// Held while the file is read and replaced. The folder is locked, since the file itself is another one after each
// saving. On a disk that knows no locks the last copy of a game wins.
class Lock {
 public:
  explicit Lock(const std::string& path)
      : folder(open(std::filesystem::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    while (flock(folder, LOCK_EX) != 0 && errno == EINTR) continue;
  }
  ~Lock() { close(folder); }
  Lock(const Lock&) = delete;
  Lock& operator=(const Lock&) = delete;

 private:
  const int folder;
};

bool setAside(const std::string& path) {
  std::error_code error;
  std::string kept = path + ".damaged";
  for (int number = 2; std::filesystem::exists(kept, error); ++number)
    kept = path + ".damaged" + std::to_string(number);
  std::filesystem::rename(path, kept, error);
  if (error)
    fprintf(stderr, "the settings in %s are damaged; nothing will be saved\n", path.c_str());
  else
    fprintf(stderr, "the file of settings is damaged and begins anew; the old one is kept as %s\n", kept.c_str());
  return !error;
}

}  // namespace

Defaults& Defaults::standard() {
  static auto& defaults = *[] {
    std::atexit([] { standard().synchronize(); });  // a script's os.exit comes this way only
    return new Defaults;
  }();
  if (defaults.path.empty()) documentsFolder();  // opens the game's folders, and these settings with them
  return defaults;
}

void Defaults::load(const std::string& file) {
  synchronize();  // those of the game before
  path = file;
  changed.clear();
  values.clear();
  const Lock lock(path);
  mayReplace = read(values);
}

bool Defaults::read(Plist::Dictionary& saved) {
  std::error_code error;
  const auto root = readPlist(readFile(path, error));
  if (root && root->dictionary()) {
    saved = *root->dictionary();
    return true;
  }
  if (!error) return setAside(path);
  if (error == std::errc::no_such_file_or_directory) return true;
  fprintf(stderr, "can't read %s: %s; nothing will be saved\n", path.c_str(), error.message().c_str());
  return false;
}

std::optional<Plist> Defaults::get(const std::string& key) const {
  auto entry = values.find(key);
  return entry == values.end() ? std::nullopt : std::optional(entry->second);
}

void Defaults::set(const std::string& key, Plist value) {
  auto [entry, fresh] = values.try_emplace(key, value);
  if (!fresh && entry->second == value) return;
  entry->second = std::move(value);
  changed.insert(key);
}

void Defaults::remove(const std::string& key) {
  if (values.erase(key)) changed.insert(key);
}

bool Defaults::synchronize() {
  if (changed.empty()) return true;
  if (!mayReplace) return false;
  const Lock lock(path);
  Plist::Dictionary saved = values;
  if (!read(saved)) return false;
  for (const std::string& key : changed) {
    if (const auto value = values.find(key); value != values.end())
      saved[key] = value->second;
    else
      saved.erase(key);
  }
  if (!writePlistFile({saved}, path)) {
    fprintf(stderr, "can't write the settings to %s\n", path.c_str());
    return false;
  }
  values = std::move(saved);
  changed.clear();
  return true;
}

}  // namespace kit
