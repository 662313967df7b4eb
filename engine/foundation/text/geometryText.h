// Points, sizes and rectangles as property lists write them: "{3,4}" and "{{1,2},{3,4}}". Anything else reads as zero.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/math/Geometry.h"

namespace engine {

Vec2 pointFromText(const std::string& text);
Size sizeFromText(const std::string& text);
Rect rectFromText(const std::string& text);

// "{a,b}", whatever stands around it: exactly two pieces, neither empty, no braces inside. Else false, and no pieces.
bool splitBracedPair(std::string_view text, std::vector<std::string>& pieces);

}  // namespace engine
