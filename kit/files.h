// Folders and files of the game. The bundle is what ships with it, read only; documents and caches belong to the
// person who plays, one folder per game, and are there from the first use on.
#pragma once
#include <cstdint>
#include <span>
#include <string>

namespace kit {

// Names the game: where its files lie, and what its folders among the user's data are called.
void openBundle(const std::string& folder, const std::string& name);

// Full path of a bundled file or folder, empty when there is none. `directory` counts from the bundle's root and may
// be empty. Names are case-sensitive.
std::string bundlePath(const std::string& file, const std::string& directory = "");
const std::string& bundleName();
const std::string& bundleFolder();  // these end without "/"
const std::string& documentsFolder();
const std::string& cachesFolder();

// The old file stays whole until the new one is complete on disk. False: nothing was changed.
bool writeFileAtomically(const std::string& path, std::span<const std::uint8_t> bytes);

}  // namespace kit
