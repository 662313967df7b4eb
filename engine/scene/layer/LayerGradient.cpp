/*
 * Turns a layer's single colour into a gradient by giving its four corners different mixes of a
 * start and an end colour; drawing is left to LayerColor. The start colour is the layer's own
 * colour, while the end colour, both opacities and the direction are kept here. Each setter ends
 * in updateColor(), because draw() sees nothing but the finished corners.
 */
#include "engine/scene/layer/LayerGradient.h"

#include <array>
#include <cmath>

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/text/StringUtils.h"

namespace engine {

namespace {

constexpr auto toned = [](LayerGradient* layer, const auto&... arguments) {
  return layer->initWithColor(arguments...);
};

}  // namespace

LayerGradient* LayerGradient::create() { return make<LayerGradient>(); }
// Pointing down: the start colour is at the top, the end colour at the bottom.
LayerGradient* LayerGradient::create(const Color4B& start, const Color4B& end) { return create(start, end, {0, -1}); }
LayerGradient* LayerGradient::create(const Color4B& start, const Color4B& end, const Vec2& vector) {
  return make<LayerGradient, toned>(start, end, vector);
}
LayerGradient::LayerGradient() = default;
LayerGradient::~LayerGradient() = default;

bool LayerGradient::init() { return initWithColor(Color4B::BLACK, Color4B::BLACK); }

bool LayerGradient::initWithColor(const Color4B& start, const Color4B& end) {
  return initWithColor(start, end, {0, -1});
}

bool LayerGradient::initWithColor(const Color4B& start, const Color4B& end, const Vec2& vector) {
  // These come before LayerColor::initWithColor(), which calls updateColor() and so reads them.
  endColor = Color3B(end);
  endOpacity = end.a;
  startOpacity = start.a;
  alongVector = vector;
  compressedInterpolation = true;
  // The layer itself starts opaque, since its opacity scales both ends. With start.a in its place,
  // a start at 128 would halve the end's opacity too.
  return LayerColor::initWithColor({start.r, start.g, start.b, 255});
}

std::string LayerGradient::getDescription() const { return StringUtils::format("<LayerGradient | Tag = %d>", tag); }

void LayerGradient::setEndColor(const Color3B& color) {
  endColor = color;
  updateColor();
}

void LayerGradient::setStartOpacity(std::uint8_t opacity) {
  startOpacity = opacity;
  updateColor();
}

void LayerGradient::setEndOpacity(std::uint8_t opacity) {
  endOpacity = opacity;
  updateColor();
}

void LayerGradient::setVector(const Vec2& vector) {
  alongVector = vector;
  updateColor();
}

void LayerGradient::setCompressedInterpolation(bool compressed) {
  compressedInterpolation = compressed;
  updateColor();
}

void LayerGradient::updateColor() {
  LayerColor::updateColor();
  float length = alongVector.length();
  // Without a direction the corners keep the plain colour just filled in.
  if (length == 0) return;
  constexpr float diagonal = 1.4142135f;
  Vec2 along = alongVector / length;
  // Stretches the direction so that the outermost corners get the pure colours. For (0, -1) the
  // parts of the start colour are 0 at the bottom and 1 at the top; uncompressed they would be
  // about 0.15 and 0.85.
  if (compressedInterpolation) along *= diagonal / (std::abs(along.x) + std::abs(along.y));

  auto channels = [this](const Color3B& color, int opacity) {
    // 128 in a layer faded to 128 gives about 64.
    return std::array{float(color.r), float(color.g), float(color.b), float(opacity * displayedOpacity) / 255};
  };
  const auto start = channels(displayedColor, startOpacity), end = channels(endColor, endOpacity);
  for (int corner = 0; corner < 4; ++corner) {
    // The signs place each corner as seen from the middle, turned around, so the start colour lies
    // where the vector comes from. For (1, 1) the bottom left gets 1, the top right 0 and the
    // other two 0.5.
    float x = corner & 1 ? -along.x : along.x, y = corner & 2 ? -along.y : along.y;
    float part = (diagonal + x + y) / (2 * diagonal);  // of the start colour
    auto mixed = [&](std::size_t i) { return toByte(std::lerp(end[i], start[i], part) + 0.5f); };
    squareColors[corner] = {mixed(0), mixed(1), mixed(2), mixed(3)};
  }
}

}  // namespace engine
