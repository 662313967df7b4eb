#include "kit/defaults.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "kit/files.h"

namespace kit {

namespace {

bool setAside(const std::string& path) {
  std::error_code error;
  std::string kept = path + ".damaged";
  for (int number = 2; std::filesystem::exists(kept, error); ++number)
    kept = path + ".damaged" + std::to_string(number);
  std::filesystem::rename(path, kept, error);
  if (error)
    fprintf(stderr, "the settings in %s are damaged; nothing will be saved\n", path.c_str());
  else
    fprintf(stderr, "the settings are damaged and begin anew; the old ones are kept as %s\n", kept.c_str());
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
  changed = false;
  mayReplace = true;
  values.clear();
  std::error_code error;
  const auto root = readPlist(readFile(path, error));
  if (root && root->dictionary()) {
    values = *root->dictionary();
  } else if (!error) {
    mayReplace = setAside(path);
  } else if (error != std::errc::no_such_file_or_directory) {
    fprintf(stderr, "can't read %s: %s; nothing will be saved\n", path.c_str(), error.message().c_str());
    mayReplace = false;
  }
}

std::optional<Plist> Defaults::get(const std::string& key) const {
  auto entry = values.find(key);
  return entry == values.end() ? std::nullopt : std::optional(entry->second);
}

void Defaults::set(const std::string& key, Plist value) {
  auto [entry, fresh] = values.try_emplace(key, value);
  if (!fresh && entry->second == value) return;
  entry->second = std::move(value);
  changed = true;
}

void Defaults::remove(const std::string& key) { changed = values.erase(key) || changed; }

bool Defaults::synchronize() {
  if (!changed) return true;
  if (!mayReplace) return false;
  changed = !writePlistFile({values}, path);
  if (changed) fprintf(stderr, "can't write the settings to %s\n", path.c_str());
  return !changed;
}

}  // namespace kit
