// The anti-aliased Euclidean distance transform of Gustavson and Strand ("Anti-aliased Euclidean distance transform",
// 2011): like sweeping distances over the grid, but from the true edge within the border pixels.
#include "engine/label/fonts/distanceMap.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Larger than a real distance in the grid, so the first edge found replaces it. If none is found,
// the map's value is clamped to 0.
constexpr double unreached = 1000000;

// From the middle of a pixel with coverage `a` to the edge that crosses it at right angles to (gx, gy).
double edgeDistance(double gx, double gy, double a) {
  // An edge parallel to the pixel's sides moves evenly with coverage: 0.75 gives -0.25, as the
  // middle is already inside. This also catches a zero gradient, which has no length to divide by.
  if (gx == 0 || gy == 0) return 0.5 - a;
  double length = std::hypot(gx, gy);
  gx = std::abs(gx / length);
  gy = std::abs(gy / length);
  if (gx < gy) std::swap(gx, gy);
  // The coverage at which the edge passes a corner of the pixel. Below it the covered part is a
  // triangle, above 1 - corner the uncovered part is one, and between them distance is linear. For
  // (3, 4) the sorted direction is (0.8, 0.6) and corner is 0.375, so coverage 0.4 gives 0.1 * 0.8
  // = 0.08.
  double corner = 0.5 * gy / gx;
  if (a < corner) return 0.5 * (gx + gy) - std::sqrt(2 * gx * gy * a);
  if (a < 1 - corner) return (0.5 - a) * gx;
  return -0.5 * (gx + gy) + std::sqrt(2 * gx * gy * (1 - a));
}

// Finds for each pixel the distance to the nearest covered area. The constructor does all the
// work: gradients first, since the starting distances of border pixels depend on them, then sweeps
// until nothing changes. The coverage is only referred to and must outlive the construction.
class DistanceTransform {
 public:
  DistanceTransform(const std::vector<double>& coverage, int width, int height)
      : coverage(coverage), width(width), height(height), pixels(coverage.size()) {
    findGradients();
    for (std::size_t i = 0; i < pixels.size(); ++i) {
      Pixel& pixel = pixels[i];
      if (coverage[i] <= 0)
        pixel.distance = unreached;
      else if (coverage[i] < 1)
        pixel.distance = edgeDistance(pixel.gradientX, pixel.gradientY, coverage[i]);
    }
    // Ends because each change lowers a distance by more than 0.001.
    while (sweep()) {
    }
  }

  // A pixel more than half covered has a negative distance, which counts as 0 here; the transform
  // of the inverse measures that side.
  double at(std::size_t i) const { return std::max(pixels[i].distance, 0.0); }

 private:
  struct Pixel {
    double gradientX = 0, gradientY = 0;
    double distance = 0;
    int dx = 0, dy = 0;  // from the nearest edge pixel to this one
  };
  struct Step {
    int x, y;
  };

  void findGradients() {
    const double side = std::sqrt(2.0);
    // The outermost pixels lack neighbours and keep a zero gradient, which edgeDistance treats as
    // a straight edge.
    for (int y = 1; y < height - 1; ++y)
      for (int x = 1; x < width - 1; ++x) {
        int i = y * width + x;
        const double* at = &coverage[std::size_t(i)];
        if (*at <= 0 || *at >= 1) continue;
        double gx = -at[-width - 1] - side * at[-1] - at[width - 1] + at[-width + 1] + side * at[1] + at[width + 1];
        double gy =
            -at[-width - 1] - side * at[-width] - at[-width + 1] + at[width - 1] + side * at[width] + at[width + 1];
        double length = std::hypot(gx, gy);
        if (length > 0) {
          pixels[std::size_t(i)].gradientX = gx / length;
          pixels[std::size_t(i)].gradientY = gy / length;
        }
      }
  }

  // Whether the edge that a neighbour knows of is nearer than the pixel's own.
  bool take(int x, int y, Step step) {
    int fromX = x + step.x, fromY = y + step.y;
    if (fromX < 0 || fromX >= width || fromY < 0 || fromY >= height) return false;
    Pixel& pixel = pixels[std::size_t(y * width + x)];
    // The middle of this pixel is already on or inside the edge.
    if (pixel.distance <= 0) return false;
    const Pixel& neighbour = pixels[std::size_t(fromY * width + fromX)];
    // Steps back from the neighbour to the edge pixel it knows. One that knows none points to
    // itself, where coverage is 0, and is turned down below.
    int edge = (fromY - neighbour.dy) * width + fromX - neighbour.dx;
    double a = std::clamp(coverage[std::size_t(edge)], 0.0, 1.0);
    if (a == 0) return false;
    int dx = neighbour.dx - step.x, dy = neighbour.dy - step.y;
    const Pixel& source = pixels[std::size_t(edge)];
    double length = std::hypot(dx, dy);
    // From middle to middle, corrected by where the edge runs inside its pixel: 3 pixels to the
    // right of one with coverage 0.75 is 3 - 0.25 = 2.75.
    double distance =
        length + (length == 0 ? edgeDistance(source.gradientX, source.gradientY, a) : edgeDistance(dx, dy, a));
    // The margin keeps rounding from causing endless changes between nearly equal edges.
    if (distance >= pixel.distance - 0.001) return false;
    pixel.distance = distance;
    pixel.dx = dx;
    pixel.dy = dy;
    return true;
  }

  // Carries edges down the grid and then up again, each row in both directions, so that news can
  // cross the whole grid in one call. Row 0 has nothing above it and waits for the way up, as the
  // last row is finished on the way down.
  bool sweep() {
    constexpr Step before[] = {{-1, 0}, {-1, -1}, {0, -1}, {1, -1}}, behind[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}};
    bool changed = false;
    for (int y = 1; y < height; ++y) {
      for (int x = 0; x < width; ++x)
        for (Step step : before) changed |= take(x, y, step);
      for (int x = width - 2; x >= 0; --x) changed |= take(x, y, {1, 0});
    }
    for (int y = height - 2; y >= 0; --y) {
      for (int x = width - 1; x >= 0; --x)
        for (Step step : behind) changed |= take(x, y, step);
      for (int x = 1; x < width; ++x) changed |= take(x, y, {-1, 0});
    }
    return changed;
  }

  const std::vector<double>& coverage;
  int width, height;
  std::vector<Pixel> pixels;
};

}  // namespace

std::vector<std::uint8_t> makeDistanceMap(const std::vector<std::uint8_t>& coverage, int width, int height,
                                          int spread) {
  // The letter is placed from row 0 on, with the margin at its left, its right and below.
  int mapWidth = width + 2 * spread, mapHeight = height + 2 * spread;
  std::vector<double> grid(std::size_t(mapWidth) * std::size_t(mapHeight));
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      grid[std::size_t(y * mapWidth + x + spread)] = coverage[std::size_t(y * width + x)] / 255.0;
  std::vector<double> inverse(grid.size());
  std::ranges::transform(grid, inverse.begin(), [](double a) { return 1 - a; });

  DistanceTransform outside(grid, mapWidth, mapHeight), inside(inverse, mapWidth, mapHeight);
  std::vector<std::uint8_t> map(grid.size());
  // At most one side is far from 0 for a pixel away from the edge. 2 pixels outside give 128 - 32
  // = 96; from 8 pixels outside on, the value is 0.
  for (std::size_t i = 0; i < map.size(); ++i)
    map[i] = std::uint8_t(std::clamp(128 - 16 * (outside.at(i) - inside.at(i)), 0.0, 255.0));
  return map;
}

}  // namespace engine
