// TGA pictures as their file has them: for Image, and for tile maps that keep a map in the pixels of a picture.
#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct TGAImage {
  int imageType = 0;   // 2 colour, 3 grey, 10 colour in runs
  int pixelDepth = 0;  // bits
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;  // bottom row first; R, G, B(, A) in pixels of 24 and 32 bits
  int alphaBits = 0;
};

// Nothing when the bytes are no such picture, or not all of it.
std::optional<TGAImage> tgaLoad(const std::string& path);
std::optional<TGAImage> tgaLoadFromMemory(std::span<const std::uint8_t> bytes);

}  // namespace engine
