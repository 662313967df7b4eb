/*
 * Stateless helpers that make sprites, connect a layer to touches and convert colours both ways.
 * hsvFromRgb marks colours without a hue by -1 or NaN, and rgbFromHsv accepts both marks, so its
 * result can be passed straight back.
 */
#include "engine/extensions/ControlHelper.h"

#include <algorithm>
#include <limits>

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/numbers.h"
#include "engine/scene/layer/Layer.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension::ControlHelper {

// ---- Nodes ----

Sprite* addSpriteFrameToTarget(const std::string& frameName, Node* target, const Vec2& position, const Vec2& anchor) {
  Sprite* sprite = Sprite::createWithSpriteFrameName(frameName);
  if (!sprite) return nullptr;
  sprite->setPosition(position);
  sprite->setAnchorPoint(anchor);
  target->addChild(sprite);
  return sprite;
}

// All or nothing: the first file that fails discards the sprites made so far, so callers need only
// test for empty. Otherwise the sprites stand in the order of the files.
std::vector<Sprite*> spritesFromFiles(std::initializer_list<std::string> files) {
  std::vector<Sprite*> sprites;
  for (const std::string& file : files)
    if (!sprites.emplace_back(Sprite::create(file))) return {};
  return sprites;
}

bool allGiven(const char* control, std::initializer_list<const Node*> parts) {
  if (std::ranges::find(parts, nullptr) == parts.end()) return true;
  log("%s: one of its parts is missing", control);
  return false;
}

Vec2 centreOf(const Size& size) { return {size.width / 2, size.height / 2}; }

Rect rectUnion(const Rect& a, const Rect& b) {
  Rect both = a;
  both.merge(b);
  return both;
}

// ---- Touches ----

EventListenerTouchOneByOne* listenToTouches(Layer* layer) {
  // The bound functions hold the bare layer pointer, so the listener must not call them once the
  // layer is gone. letGo shares the handler for cancelled touches.
  auto* listener = EventListenerTouchOneByOne::create();
  listener->onTouchBegan = std::bind_front(&Layer::onTouchBegan, layer);
  listener->onTouchMoved = std::bind_front(&Layer::onTouchMoved, layer);
  listener->onTouchEnded = std::bind_front(&Layer::onTouchEnded, layer);
  listener->onTouchCancelled = listener->letGo = std::bind_front(&Layer::onTouchCancelled, layer);
  layer->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, layer);
  return listener;
}

// ---- Ranges ----

float fractionOf(float part, float whole) { return whole > 0 ? part / whole : 0; }

// ---- Colours ----

ControlHsv hsvFromRgb(const ControlRgba& colour) {
  const auto [r, g, b, alpha] = colour;
  const double value = std::max({r, g, b}), delta = value - std::min({r, g, b});
  // Black leaves before the division by value, and the other greys before the division by delta.
  if (value <= 0) return {-1, 0, value};
  if (delta == 0) return {std::numeric_limits<double>::quiet_NaN(), 0, value};
  // The largest channel sets the base, 0, 2 or 4 sixths of the circle, and the other two shift it
  // by at most one. For (1, 0, 0.5) this gives -0.5, so -30 degrees, which the next line lifts to
  // 330.
  const double sixths = r >= value ? (g - b) / delta : g >= value ? 2 + (b - r) / delta : 4 + (r - g) / delta;
  return {sixths * 60 + (sixths < 0 ? 360 : 0), delta / value, value};
}

ControlRgba rgbFromHsv(const ControlHsv& colour) {
  const auto [hue, saturation, value] = colour;
  if (saturation <= 0) return {value, value, value};
  // NaN fails both comparisons, so it ends as 0 just like -1 and 360.
  const double sixths = hue >= 0 && hue < 360 ? hue / 60 : 0;
  const int sector = toInt(sixths);
  const double within = sixths - sector;
  const double least = value * (1 - saturation);
  const double falling = value * (1 - saturation * within), rising = value * (1 - saturation * (1 - within));
  const ControlRgba sectors[] = {{value, rising, least},  {falling, value, least}, {least, value, rising},
                                 {least, falling, value}, {rising, least, value},  {value, least, falling}};
  // Each sector has its own order of the four levels. Hue 90 at full saturation and value is 1.5
  // sixths: sector 1, halfway, falling 0.5, which gives (0.5, 1, 0). The cap keeps the index
  // inside the table.
  return sectors[std::min(sector, 5)];
}

Color3B colorFromHsv(const ControlHsv& colour) {
  const ControlRgba rgb = rgbFromHsv(colour);
  return {toByte(rgb.r * 255), toByte(rgb.g * 255), toByte(rgb.b * 255)};
}

}  // namespace engine::extension::ControlHelper
