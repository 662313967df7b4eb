// Lets content show only within an upright rectangle of the picture, and within those that are open already. Clipping
// nodes and clipped layouts keep one as a member and queue begin and end around their content.
#pragma once
#include "engine/foundation/math/Geometry.h"
#include "engine/renderer/queue/CustomCommand.h"

namespace engine {

class Renderer;
struct Mat4;

class ScissorClip {
 public:
  // The region lies where `transform` and the camera at work put it. One that is turned is clipped to the upright
  // rectangle around it.
  void begin(Renderer* renderer, float globalOrder, const Rect& region, const Mat4& transform);
  void end(Renderer* renderer, float globalOrder);

 private:
  CustomCommand before, after;
};

}  // namespace engine
