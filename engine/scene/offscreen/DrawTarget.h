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
  void enter(unsigned frameBuffer, const Rect& viewport);  // in pixels of the frame buffer
  void leave();                                            // back to the target before, or the screen

  // Leaves GL's clear values as they are. `flags` are GL buffer bits.
  static void clear(unsigned flags, const Color4F& color, float depth, int stencil);

 private:
  static inline DrawTarget* innermost = nullptr;  // null: the screen

  bool entered = false;
  DrawTarget* outer = nullptr;
  unsigned outerFrameBuffer = 0;
  StencilClip::State outerStencil;
  bool outerScissor = false, outerDepthStale = false;
  Rect viewport;
};

}  // namespace engine
