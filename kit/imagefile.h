// Pictures written to files.
#pragma once
#include <cstdint>
#include <string>

namespace kit {

// Straight (not premultiplied) pixels, top row first, 3 or 4 channels. False: no complete file was written.
bool writePng(const std::string& path, const std::uint8_t* pixels, int width, int height, int channels);
bool writeJpeg(const std::string& path, const std::uint8_t* pixels, int width, int height, int channels, int quality);

}  // namespace kit
