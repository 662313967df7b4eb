// Turns the picture of a letter into a distance field: how far each pixel is from the letter's edge. Drawn at any
// scale, it shows where the edge runs.
#pragma once
#include <cstdint>
#include <vector>

namespace engine {

// `coverage` has a byte for each pixel. The map is wider by `spread` on either side and higher by twice as much, all of
// it below the letter. 128 is the edge, inside is more; a pixel's distance counts 16.
std::vector<std::uint8_t> makeDistanceMap(const std::vector<std::uint8_t>& coverage, int width, int height, int spread);

}  // namespace engine
