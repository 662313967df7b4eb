// How the nodes that are being visited are looked at: by a camera or, when a script visits them, as the window shows
// them. A scene sets it for each of its cameras, and whoever draws into a picture sets another one meanwhile.
#pragma once
#include <optional>

#include "engine/foundation/math/Mat4.h"

namespace engine {

struct Viewpoint {
  Mat4 eye;         // its place, among the transforms that nodes are drawn with
  Mat4 toEye;       // the way back
  Mat4 projection;  // shows the nodes in the window
  Mat4 window;      // shows the plane that the window shows, in what is drawn into now

  static const Viewpoint& current();
  static const Viewpoint& ofWindow();  // whichever camera is at work
  // None: that of the window. Returns the one before.
  static std::optional<Viewpoint> replace(const std::optional<Viewpoint>& next);

  float depthOf(const Mat4& transform) const;  // how far in front of the eye its origin lies
  // The projection that leads what the window would show to the window's place in what is drawn into now.
  Mat4 projectionIntoPicture() const;
};

}  // namespace engine
