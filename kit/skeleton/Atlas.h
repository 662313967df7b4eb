// The text that tells where the pictures of a skeleton lie in their pages. Only loading needs it.
#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "kit/skeleton/values.h"

namespace kit::skeleton {

struct Atlas {
  struct Region {  // in pixels
    int page = 0;
    bool turned = false;  // by 90 degrees counter-clockwise
    Point corner;         // left and top edge in the page
    Point size;           // of the packed picture, before it was turned
    Point uncut;          // the size before its empty borders were cut off; at least 1
    Point offset;         // what was cut off at the left and at the bottom

    // Both count from the top left corner.
    Point inPage(Point inPacked) const { return corner + (turned ? Point{inPacked.y, size.x - inPacked.x} : inPacked); }
  };

  explicit Atlas(std::string_view text);  // throws a Refusal

  std::vector<std::string> pages;  // their pictures, from the folder of the atlas
  std::map<std::string, Region, std::less<>> regions;
};

}  // namespace kit::skeleton
