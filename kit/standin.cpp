// The frame buffer that stands in for the window while depth and stencil are wanted (surface.h).
#include <GLES3/gl3.h>
// After the header of the core, whose types it uses.
#include <GLES2/gl2ext.h>

#include "kit/internal.h"

namespace kit {

namespace {

struct StandIn {
  unsigned frameBuffer = 0, color = 0, depth = 0;  // names in the open context; 0 until it is first wanted
  int width = 0, height = 0;
  bool wanted = false;
} standIn;

// Leaves the stand-in bound.
void copyPicture(unsigned from, unsigned to) {
  const bool scissor = glIsEnabled(GL_SCISSOR_TEST);
  if (scissor) glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  glBlitFramebuffer(0, 0, standIn.width, standIn.height, 0, 0, standIn.width, standIn.height, GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, standIn.frameBuffer);
  if (scissor) glEnable(GL_SCISSOR_TEST);
}

}  // namespace

void setDepthWanted(bool wanted) {
  if (internal::windowHasDepth() || wanted == standIn.wanted || !SDL_GL_GetCurrentContext()) return;
  standIn.wanted = wanted;
  if (!wanted) return copyPicture(standIn.frameBuffer, 0);
  internal::fitStandIn();
  copyPicture(0, standIn.frameBuffer);
}

unsigned frameBuffer() { return standIn.wanted ? standIn.frameBuffer : 0; }

void internal::fitStandIn() {
  if (!standIn.wanted) return;
  int width, height;
  SDL_GL_GetDrawableSize(sdlWindow(), &width, &height);
  if (width == standIn.width && height == standIn.height) return;
  standIn.width = width;
  standIn.height = height;
  if (!standIn.frameBuffer) {
    glGenFramebuffers(1, &standIn.frameBuffer);
    glGenTextures(1, &standIn.color);
    glGenRenderbuffers(1, &standIn.depth);
  }
  int texture = 0, renderBuffer = 0, frameBuffer = 0;
  glGetIntegerv(GL_RENDERBUFFER_BINDING, &renderBuffer);
  glGetIntegerv(GL_TEXTURE_BINDING_2D, &texture);
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &frameBuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, standIn.frameBuffer);

  // With the window's order of rows and of colours the copy takes half the time.
  const bool alike = SDL_GL_ExtensionSupported("GL_MESA_framebuffer_flip_y") &&
                     SDL_GL_ExtensionSupported("GL_EXT_texture_format_BGRA8888");
  if (alike) {
    const auto set = PFNGLFRAMEBUFFERPARAMETERIMESAPROC(glFunction("glFramebufferParameteriMESA"));
    set(GL_FRAMEBUFFER, GL_FRAMEBUFFER_FLIP_Y_MESA, true);
  }
  const unsigned format = alike ? GL_BGRA_EXT : GL_RGBA;
  glBindTexture(GL_TEXTURE_2D, standIn.color);
  glTexImage2D(GL_TEXTURE_2D, 0, int(format), width, height, 0, format, GL_UNSIGNED_BYTE, nullptr);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, standIn.color, 0);
  glBindRenderbuffer(GL_RENDERBUFFER, standIn.depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, standIn.depth);

  glBindTexture(GL_TEXTURE_2D, unsigned(texture));
  glBindRenderbuffer(GL_RENDERBUFFER, unsigned(renderBuffer));
  glBindFramebuffer(GL_FRAMEBUFFER, unsigned(frameBuffer));
}

void internal::showStandIn() {
  if (standIn.wanted && !offscreen()) copyPicture(standIn.frameBuffer, 0);  // offscreen it is read where it is
}

void internal::forgetStandIn() { standIn = {}; }

}  // namespace kit
