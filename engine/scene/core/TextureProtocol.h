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

 protected:
  // For nodes that mix their own colours in. Ordinary transparency multiplies colours by alpha: once too often where
  // the texture's are multiplied already. Then this is another function, for which the node multiplies its own colours.
  const BlendFunc& drawnBlendFunc() const;
};

}  // namespace engine
