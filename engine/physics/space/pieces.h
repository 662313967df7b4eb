// The library's shapes for a PhysicsShape: one for a circle or a polygon, one for each segment of an edge.
#pragma once
#include <vector>

#include "engine/physics/space/library.h"

namespace engine {

class PhysicsShape;

std::vector<cpShape*> newPieces(PhysicsShape& shape, cpBody* body);               // the caller frees them
void reshapePieces(const PhysicsShape& shape, std::span<cpShape* const> pieces);  // after a change of scale
void dressPieces(const PhysicsShape& shape, std::span<cpShape* const> pieces);    // material and group

// The library takes a polygon of one corner, such as a box at scale 0, to be everywhere, and one of two to go on along
// its line: whoever asks for what lies at a place must leave them out.
int cornersOf(const cpShape* piece);  // of what is no polygon: 3

inline PhysicsShape* shapeOf(const cpShape* piece) { return static_cast<PhysicsShape*>(piece->userData); }

}  // namespace engine
