// The place, turn and colour of one bone in one state: what a bone's description and a key frame have in common.
// Points with y up. A turn by t counter-clockwise is the two skews -t and t, in radians.
#pragma once
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Color.h"

namespace studio {

struct Pose {  // the values alone, for whoever keeps or passes them by value
  float x = 0, y = 0;
  int zOrder = 0;
  float skewX = 0, skewY = 0;
  float scaleX = 1, scaleY = 1;
  float tweenRotate = 0;  // whole turns to add on the way to this state
  bool isUseColorInfo = false;
  int a = 255, r = 255, g = 255, b = 255;  // no bytes: they also hold differences
};

class BaseData : public engine::Ref, public Pose {
 public:
  static BaseData* create();

  virtual void copy(const BaseData* source);
  // Becomes the change from one state to the other. With `limit` the skews take the short way round.
  void subtract(const BaseData* from, const BaseData* to, bool limit);
  void setColor(const engine::Color4B& color);
  engine::Color4B getColor() const;
};

}  // namespace studio
