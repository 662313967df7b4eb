// The second bases of nodes that draw with one blend function, or with one texture and one blend function.
#pragma once
#include "engine/foundation/math/Color.h"

namespace engine {

class Texture2D;

class BlendProtocol {
 public:
  virtual ~BlendProtocol() = default;
  virtual void setBlendFunc(const BlendFunc& blendFunc) = 0;
  virtual const BlendFunc& getBlendFunc() const = 0;
};

class TextureProtocol : public BlendProtocol {
 public:
  virtual Texture2D* getTexture() const = 0;
  virtual void setTexture(Texture2D* texture) = 0;
};

}  // namespace engine
