// Leads all drawing into another frame buffer, between enter and leave. Clips of the picture outside don't reach in
// there, and it has clips of its own. Call it while the renderer draws, from queued commands.
#pragma once
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/scene/offscreen/StencilClip.h"

namespace engine {

class DrawTarget {
 public:
  ~DrawTarget() { leave(); }
  // `viewport`, in pixels of the frame buffer, shows a part of the world from (0, 0) on that is as large as `shown`.
  void enter(unsigned frameBuffer, const Rect& viewport, const Size& shown);
  void leave();  // back to the target before, or the screen

  // Leaves GL's clear values as they are. `flags` are GL buffer bits.
  static void clear(unsigned flags, const Color4F& color, float depth, int stencil);

  // A rectangle of the world where the drawing goes to now, as GLView::setScissorInPoints takes it.
  static Rect toView(const Rect& world);

 private:
  static inline DrawTarget* innermost = nullptr;  // null: the screen

  bool entered = false;
  DrawTarget* outer = nullptr;
  unsigned outerFrameBuffer = 0;
  StencilClip::State outerStencil;
  bool outerScissor = false;
  Rect viewport;
  Size shown;
};

}  // namespace engine
