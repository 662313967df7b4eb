// A frame buffer that puts what is drawn between begin and end into a texture. It has depth and stencil of its own, so
// that clipping works in there, too.
#pragma once
#include "engine/foundation/base/Ref.h"
#include "engine/scene/offscreen/DrawTarget.h"

namespace engine {

class Texture2D;

class Grabber : public Ref {
 public:
  Grabber();
  ~Grabber() override;
  void attachTexture(Texture2D* texture);
  void beginCapture();  // clears to transparent
  void endCapture();    // back to where drawing went before

 private:
  unsigned frameBuffer = 0;
  unsigned depthStencil = 0;
  Size pixels;  // of the texture
  DrawTarget target;
};

}  // namespace engine
