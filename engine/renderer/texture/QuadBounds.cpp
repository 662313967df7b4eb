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
  for (std::size_t i = 0; i < inner.size(); ++i) outer[i / few].add(inner[i].low), outer[i / few].add(inner[i].high);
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

// What is no number leaves the box as it is.
void QuadBounds::Box::add(const Vec3& point) {
  low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
  high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
}

// The picture is where x and y lie between -w and w. The box is beside it when even its best corner misses one of the
// four sides.
bool QuadBounds::Box::isBeside(const Mat4& toPicture) const {
  const float* m = toPicture.m;
  for (int axis : {0, 1})
    for (float side : {-1.f, 1.f}) {
      const auto best = [&](int column, float from, float to) {
        const float weight = m[column + 3] + side * m[column + axis];
        return weight * (weight > 0 ? to : from);
      };
      if (best(0, low.x, high.x) + best(4, low.y, high.y) + best(8, low.z, high.z) + best(12, 1, 1) < 0) return true;
    }
  return false;
}

}  // namespace engine
