#include "engine/renderer/texture/QuadBounds.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::ptrdiff_t few = 16;

std::size_t boxesFor(std::size_t things) { return (things + few - 1) / few; }

}  // namespace

void QuadBounds::measure(std::span<const PositionColorTexQuad> quads) {
  count = std::ssize(quads);
  inner.assign(boxesFor(quads.size()), {});
  outer.assign(boxesFor(inner.size()), {});
  for (std::size_t i = 0; i < quads.size(); ++i)
    for (auto* corner : {&quads[i].topLeft, &quads[i].bottomLeft, &quads[i].topRight, &quads[i].bottomRight})
      inner[i / few].add(corner->position);
  for (std::size_t i = 0; i < inner.size(); ++i) {
    outer[i / few].add(inner[i].low);
    outer[i / few].add(inner[i].high);
  }
}

std::span<const QuadRange> QuadBounds::showing(const Mat4& toPicture) {
  ranges.clear();
  for (std::size_t group = 0; group < outer.size(); ++group) {
    if (outer[group].isBeside(toPicture)) continue;
    for (std::size_t box = group * few; box < std::min((group + 1) * few, inner.size()); ++box) {
      if (inner[box].isBeside(toPicture)) continue;
      const std::ptrdiff_t first = std::ptrdiff_t(box) * few;
      if (ranges.empty() || ranges.back().end() != first) ranges.push_back({first, 0});
      ranges.back().count += std::min(few, count - first);
    }
  }
  return ranges;
}

}  // namespace engine
