#include "engine/platform/ES2Renderer.h"

#include <algorithm>

#include "engine/foundation/base/log.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

// Of newer versions and extensions; all there or none is used.
constexpr unsigned MAX_SAMPLES = 0x8D57, READ_FRAMEBUFFER = 0x8CA8, RGBA8 = 0x8058, DEPTH24_STENCIL8 = 0x88F0;
using RenderbufferStorageMultisample = void (*)(GLenum, GLsizei, GLenum, GLsizei, GLsizei);
using BlitFramebuffer = void (*)(GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum);

RenderbufferStorageMultisample storageMultisample() {
  return reinterpret_cast<RenderbufferStorageMultisample>(kit::glFunction("glRenderbufferStorageMultisample"));
}
BlitFramebuffer blit() { return reinterpret_cast<BlitFramebuffer>(kit::glFunction("glBlitFramebuffer")); }

void logError(const char* function, int line) {
  if (GLenum error = glGetError()) log("OpenGL error 0x%04X in %s %d", error, function, line);
}

}  // namespace

std::unique_ptr<ES2Renderer> ES2Renderer::create(const kit::Size& size, unsigned depthFormat, bool multiSampling,
                                                 unsigned samples) {
  std::unique_ptr<ES2Renderer> renderer(new ES2Renderer);
  renderer->surface = kit::Surface::open(size);
  if (!renderer->surface) return nullptr;
  renderer->depthFormat = depthFormat;
  if (multiSampling && storageMultisample() && blit()) {
    GLint most = 0;
    glGetIntegerv(MAX_SAMPLES, &most);
    renderer->samples = std::min(unsigned(std::max(most, 0)), samples);
  }
  GL::invalidateStateCache();  // the context may be new
  if (renderer->samples) glGenFramebuffers(1, &renderer->sampledFrameBuffer);
  logError(__func__, __LINE__);
  return renderer->resize(size) ? std::move(renderer) : nullptr;
}

ES2Renderer::~ES2Renderer() {
  if (!samples || !surface->makeCurrent()) return;
  GL::bindFramePicture(0);
  GL::deleteFramebuffer(sampledFrameBuffer);
  glDeleteRenderbuffers(1, &sampledColorBuffer);
  glDeleteRenderbuffers(1, &sampledDepthBuffer);
}

bool ES2Renderer::resize(const kit::Size& size) {
  surface->resize(size);
  if (!samples) return true;
  const int width = surface->pixelWidth(), height = surface->pixelHeight();
  GL::bindFramePicture(sampledFrameBuffer);
  glDeleteRenderbuffers(1, &sampledColorBuffer);
  glGenRenderbuffers(1, &sampledColorBuffer);
  glBindRenderbuffer(GL_RENDERBUFFER, sampledColorBuffer);
  storageMultisample()(GL_RENDERBUFFER, GLsizei(samples), RGBA8, width, height);  // the window's: else no copy into it
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, sampledColorBuffer);
  if (depthFormat) {
    if (!sampledDepthBuffer) glGenRenderbuffers(1, &sampledDepthBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, sampledDepthBuffer);
    storageMultisample()(GL_RENDERBUFFER, GLsizei(samples), depthFormat, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, sampledDepthBuffer);
    if (depthFormat == DEPTH24_STENCIL8)
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, sampledDepthBuffer);
  }
  logError(__func__, __LINE__);
  return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

kit::Size ES2Renderer::backingSize() const { return {double(surface->pixelWidth()), double(surface->pixelHeight())}; }

void ES2Renderer::resolve() {
  GL::bindFramebuffer(0);
  if (!samples) return;
  const int width = surface->pixelWidth(), height = surface->pixelHeight();
  glBindFramebuffer(READ_FRAMEBUFFER, sampledFrameBuffer);
  blit()(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(READ_FRAMEBUFFER, 0);
}

void ES2Renderer::present() {
  if (samples) resolve();
  surface->present();
  GL::bindFramePicture(sampledFrameBuffer);  // the next frame goes to the screen, wherever a script went astray
}

std::string ES2Renderer::description() const {
  return StringUtils::format("<ES2Renderer = %08lX | size = %dx%d>", reinterpret_cast<unsigned long>(this),
                             surface->pixelWidth(), surface->pixelHeight());
}

}  // namespace engine
