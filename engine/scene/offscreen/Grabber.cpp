#include "engine/scene/offscreen/Grabber.h"

#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

Grabber::Grabber() {
  glGenFramebuffers(1, &frameBuffer);
  glGenRenderbuffers(1, &depthStencil);
}

Grabber::~Grabber() {
  target.leave();
  GL::deleteFramebuffer(frameBuffer);
  glDeleteRenderbuffers(1, &depthStencil);
}

void Grabber::attachTexture(Texture2D* texture) {
  pixels = texture->getContentSizeInPixels();
  glBindRenderbuffer(GL_RENDERBUFFER, depthStencil);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, texture->getPixelsWide(), texture->getPixelsHigh());
  glBindRenderbuffer(GL_RENDERBUFFER, 0);

  unsigned bound = GL::getFramebuffer();
  GL::bindFramebuffer(frameBuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->getName(), 0);
  for (unsigned place : {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT})
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, depthStencil);
  GL::bindFramebuffer(bound);
}

void Grabber::beginCapture() {
  target.enter(frameBuffer, {{}, pixels});
  DrawTarget::clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, {}, 1, 0);
}

void Grabber::endCapture() { target.leave(); }

}  // namespace engine
