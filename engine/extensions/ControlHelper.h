// What several controls and the scroll view share: placing sprites, colours as hue, saturation and value, and the
// small sums of touches and ranges.
#pragma once
#include <initializer_list>
#include <string>
#include <vector>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {
class EventListenerTouchOneByOne;
class Layer;
class Node;
class Sprite;
}  // namespace engine

namespace engine::extension {

struct ControlRgba {  // from 0 to 1
  double r = 0, g = 0, b = 0, a = 1;
};
struct ControlHsv {
  double hue = 0;                    // degrees; -1 for black, and no number for the other greys
  double saturation = 0, value = 0;  // from 0 to 1
};

namespace ControlHelper {

// ---- Nodes ----
// Null, and a line in the log, when the cache has no such frame.
Sprite* addSpriteFrameToTarget(const std::string& frameName, Node* target, const Vec2& position, const Vec2& anchor);
std::vector<Sprite*> spritesFromFiles(std::initializer_list<std::string> files);  // none when one can't be read
bool allGiven(const char* control, std::initializer_list<const Node*> parts);     // logs when one is null
Vec2 centreOf(const Size& size);
Rect rectUnion(const Rect& a, const Rect& b);

// ---- Touches ----
EventListenerTouchOneByOne* listenToTouches(Layer* layer);  // brings them to its onTouch… functions

// ---- Ranges ----
float fractionOf(float part, float whole);  // 0 when the whole is empty

// ---- Colours ----
ControlHsv hsvFromRgb(const ControlRgba& colour);
ControlRgba rgbFromHsv(const ControlHsv& colour);  // a hue that is not from 0 to 360 counts as 0
Color3B colorFromHsv(const ControlHsv& colour);

}  // namespace ControlHelper

}  // namespace engine::extension
