// All math types.
#pragma once
#include "engine/foundation/math/AffineTransform.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Quaternion.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/foundation/math/Vec3.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/foundation/math/angles.h"
