// The lines in the lower left corner that Director::setDisplayStats shows: frames per second and the seconds that a
// frame takes, draw calls, vertices.
#pragma once
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Director;
class GLProgramState;
class Texture2D;

class Statistics {
 public:
  Statistics();
  ~Statistics();

  void draw(Director& director);  // behind everything that the frame has queued
  void endFrame(float seconds);   // that the frame took
  float getFrameRate() const { return frameRate; }
  float getSecondsPerFrame() const { return secondsPerFrame; }

 private:
  void makeGlyphs(Director& director);

  RefPtr<Texture2D> glyphs;  // null until they are drawn for the first time
  RefPtr<GLProgramState> program;
  char frames[32] = "00.0", calls[32] = "000", vertices[32] = "00000";
  float untilNow = 0;  // seconds since the text of the frames changed
  float smoothDelta = 0.016f;
  float frameRate = 0;
  float secondsPerFrame = 0;
};

}  // namespace engine
