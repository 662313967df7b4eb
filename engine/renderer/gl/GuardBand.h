// While one lives, the viewport reaches a whole picture further on every side and the projection shrinks to match: the
// same pixels, but quads that cross the picture's edge are no longer cut into triangles. The software driver takes its
// slow way for those, and for their neighbours in the draw call. Graphics cards do this by themselves.
//   GuardBand band(program);   // before the program is given the projection
#pragma once
#include "engine/renderer/gl/GLStateCache.h"

namespace engine {

class GLProgram;

class GuardBand {
 public:
  explicit GuardBand(const GLProgram* program);  // does nothing for a game's own, which may not use the projection
  ~GuardBand();
  GuardBand(const GuardBand&) = delete;
  GuardBand& operator=(const GuardBand&) = delete;

 private:
  bool widened;
  GL::Box viewport = GL::getViewport(), scissor = GL::getScissor();
  bool scissorEnabled = GL::isScissorEnabled();
};

}  // namespace engine
