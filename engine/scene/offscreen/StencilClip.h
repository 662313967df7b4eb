// The pass that lets content show only where a stencil node covers it. Clipping nodes and clipped layouts keep one as a
// member:
//   clip.begin(renderer, globalOrder, stencil, modelViewTransform, flags);
//   … visit the content …
//   clip.end(renderer);
// Passes within passes show where all stencils cover, up to 8 of them.
#pragma once
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/renderer/queue/GroupCommand.h"

namespace engine {

class Node;
class Renderer;
struct Mat4;

class StencilClip {
 public:
  float alphaThreshold = 1;  // below 1, only pixels of the stencil's texture with more alpha than that count
  bool inverted = false;     // shows where the stencil does not cover

  void begin(Renderer* renderer, float globalOrder, Node* stencil, const Mat4& transform, unsigned flags);
  void end(Renderer* renderer);

  // What GL's stencil test does now. Known here, since asking GL would hold up the frame.
  struct State {
    int layers = 0;  // passes that are open; each has a bit of the stencil buffer
    bool enabled = false;
    unsigned writeMask = ~0u;
    unsigned function = GL_ALWAYS;
    int reference = 0;
    unsigned valueMask = ~0u;
    unsigned failOperation = GL_KEEP;
    bool drawsPixels = true;  // colour and depth
  };
  static State replaceState(const State& state);  // returns the one before

 private:
  GroupCommand group, stencilGroup;
  CustomCommand beforeStencil, afterStencil, afterContent;
};

}  // namespace engine
