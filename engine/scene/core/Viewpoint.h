// How the nodes that are being visited are looked at: by a camera or, when a script visits them, as the window shows
// them. A scene sets it for each of its cameras, and whoever draws into a picture sets another one meanwhile.
#pragma once
#include <optional>

#include "engine/foundation/math/Mat4.h"

namespace engine {

struct Viewpoint {
  Mat4 eye;         // where the eye stands, as nodes stand where the transforms put them that they are drawn with
  Mat4 toEye;       // its inverse: from there to what the eye sees
  Mat4 projection;  // from there to the window
  // The window may itself be drawn into a picture, such as that of a render texture or a transition: from a place of
  // the plane that the window shows to its place in what is drawn into now.
  Mat4 window;

  static const Viewpoint& current();
  static const Viewpoint& ofWindow();  // whichever camera is at work
  // None: that of the window. Returns the one before.
  static std::optional<Viewpoint> replace(const std::optional<Viewpoint>& next);

  void move(const Mat4& by);                   // the eye, with all that it sees
  float depthOf(const Mat4& transform) const;  // how far in front of the eye its origin lies
  // The projection that leads what the window would show to the window's place in what is drawn into now.
  Mat4 projectionIntoPicture() const;
};

}  // namespace engine
