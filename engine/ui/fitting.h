// How widgets bring the nodes that draw them to their own size.
#pragma once
#include "engine/foundation/math/Geometry.h"

namespace engine {
class Node;
}

namespace engine::ui {

// Puts the renderer into the middle of the box and scales it to fill that, unless it is to keep its size or has none.
// Answers the scale.
Vec2 scaleToFit(Node* renderer, const Size& box, bool keepSize);

}  // namespace engine::ui
