// Unpacks compressed bytes that lie in memory: zlib, gzip, and the CCZ container in which compressed textures come.
// Whatever fails, or would take more than 256 MB, gives a Data without bytes.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

#include "engine/foundation/base/Data.h"

namespace engine::ZipUtils {

bool isGZipData(std::span<const std::uint8_t> bytes);
bool isCCZData(std::span<const std::uint8_t> bytes);

Data inflateMemory(std::span<const std::uint8_t> bytes);  // zlib or gzip
Data inflateMemoryWithSizeHint(std::span<const std::uint8_t> bytes, std::size_t expectedSize);
Data inflateCCZData(std::span<const std::uint8_t> bytes);

void setCCZKey(const std::array<std::uint32_t, 4>& key);  // for enciphered containers

}  // namespace engine::ZipUtils
