#include "kit/defaults.h"

#include <cstdio>

#include "kit/files.h"

namespace kit {

Defaults& Defaults::standard() {
  static auto& defaults = *new Defaults;
  if (defaults.path.empty()) documentsFolder();  // opens the game's folders, and these settings with them
  return defaults;
}

void Defaults::load(const std::string& file) {
  synchronize();  // those of the game before
  path = file;
  changed = false;
  auto root = readPlistFile(path);
  values = root && root->dictionary() ? *root->dictionary() : Plist::Dictionary();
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
  changed = !writePlistFile({values}, path);
  if (changed) fprintf(stderr, "can't write the settings to %s\n", path.c_str());
  return !changed;
}

}  // namespace kit
