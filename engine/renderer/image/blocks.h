// GPU block formats decoded to plain pixels, one level at a time. Missing source bytes count as 0; `pixels` takes all
// rows of the level without gaps.
#pragma once
#include <cstdint>
#include <span>

namespace engine {

enum class BlockAlpha { NONE, EXPLICIT, INTERPOLATED };

// To R, G, B, A.
void decodeS3TC(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, BlockAlpha alpha);
void decodeATITC(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, BlockAlpha alpha);
void decodePVRTC(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, bool twoBits);

// To R, G, B for a pixel size of 3, to little-endian RGB565 for 2. Rows begin `stride` bytes apart; 0: without gaps.
// Answers 0, or -1 for another pixel size.
int decodeETC1(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, int pixelSize = 3,
               std::size_t stride = 0);

}  // namespace engine
