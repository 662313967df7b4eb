// What ZipFile and FileUtils share: reading the entry at which a minizip archive stands.
#pragma once
#include <minizip/unzip.h>

#include <cstddef>
#include <string>

#include "engine/foundation/base/Data.h"

namespace engine {

constexpr std::size_t mostInflatedBytes = 256u << 20;  // a header may promise anything

Data readCurrentZipEntry(unzFile archive);  // without bytes when it is damaged or too large
std::string currentZipEntryName(unzFile archive);

}  // namespace engine
