#include "engine/scene/core/TextureProtocol.h"

#include "engine/renderer/texture/Texture2D.h"

namespace engine {

const BlendFunc& TextureProtocol::drawnBlendFunc() const {
  const BlendFunc& told = getBlendFunc();
  const Texture2D* picture = getTexture();
  const bool twice = told == BlendFunc::ALPHA_NON_PREMULTIPLIED && picture && picture->hasPremultipliedAlpha();
  return twice ? BlendFunc::ALPHA_PREMULTIPLIED : told;
}

}  // namespace engine
