// The OpenGL ES 2 context of an EAGLView and the frame buffers that the game draws into: the window's own, or with
// several samples a buffer of its own that is resolved into the window's at every swap.
#pragma once
#include <memory>
#include <string>

#include "kit/surface.h"

namespace engine {

class ES2Renderer {
 public:
  // Null: the device has no OpenGL ES 2. The depth format is GL's internal one; 0 asks for no depth.
  static std::unique_ptr<ES2Renderer> create(const kit::Size& size, unsigned depthFormat, bool multiSampling,
                                             unsigned samples);
  ~ES2Renderer();

  bool resize(const kit::Size& size);  // points; false: the buffers can't be drawn into
  kit::Size backingSize() const;       // pixels
  void resolve();  // binds the window's own buffer, with all that was drawn: several samples can't be read
  void present();
  bool makeCurrent() { return surface->makeCurrent(); }

  unsigned msaaFrameBuffer() const { return sampledFrameBuffer; }
  unsigned msaaColorBuffer() const { return sampledColorBuffer; }
  unsigned depthBuffer() const { return sampledDepthBuffer; }
  unsigned samplesToUse() const { return samples; }
  std::string description() const;

 private:
  ES2Renderer() = default;

  std::unique_ptr<kit::Surface> surface;
  unsigned depthFormat = 0;
  unsigned samples = 0;  // 0: draws straight into the window
  unsigned sampledFrameBuffer = 0, sampledColorBuffer = 0, sampledDepthBuffer = 0;
};

}  // namespace engine
