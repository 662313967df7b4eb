// How the nodes that are being visited are looked at: by a camera or, when a script visits them, as the window shows
// them. A scene sets it for each of its cameras, and whoever draws into a picture sets another one meanwhile.
#pragma once
#include <optional>

#include "engine/foundation/math/Mat4.h"

namespace engine {

struct Viewpoint {
  // The transforms that draw() is given lead from a node into the world.
  Mat4 eyeToWorld;  // the eye's place
  Mat4 worldToEye;
  Mat4 worldToWindow;
  // The plane is the one that the window shows, with what stands before and behind it. The target is what is drawn into
  // now: the window itself, or the picture of a render texture, a grid or a transition.
  Mat4 planeToTarget;

  static const Viewpoint& current();
  static const Viewpoint& ofWindow();  // whichever camera is at work
  // None: that of the window. Returns the one before.
  static std::optional<Viewpoint> replace(const std::optional<Viewpoint>& next);

  void move(const Mat4& by);                   // the eye, with all that it sees
  float depthOf(const Mat4& transform) const;  // how far in front of the eye its origin lies
  Mat4 projectionIntoPicture() const;          // from the world to the window's place in the target
};

}  // namespace engine
