#include "engine/scene/offscreen/DrawTarget.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/platform/GLView.h"
#include "engine/renderer/gl/GLStateCache.h"

namespace engine {

namespace {

void setGLViewport(const Rect& viewport) {
  GL::viewport(
      {toInt(viewport.origin.x), toInt(viewport.origin.y), toInt(viewport.size.width), toInt(viewport.size.height)});
}

}  // namespace

void DrawTarget::enter(unsigned frameBuffer, const Rect& newViewport) {
  leave();
  entered = true;
  outer = innermost;
  innermost = this;
  viewport = newViewport;
  outerFrameBuffer = GL::getFramebuffer();
  outerDepthStale = GL::setDepthStale(false);
  GL::bindFramebuffer(frameBuffer);
  setGLViewport(viewport);
  outerStencil = StencilClip::replaceState({});
  GLView* view = Director::getInstance()->getOpenGLView();
  outerScissor = view && view->isScissorEnabled();
  if (outerScissor) view->setScissorEnabled(false);
}

void DrawTarget::leave() {
  if (!entered) return;
  entered = false;
  for (DrawTarget* inner = innermost; inner != this; inner = inner->outer) {
    if (inner->outer != this) continue;  // left before its turn: what was around it is now around the inner one
    inner->outer = outer;
    inner->outerFrameBuffer = outerFrameBuffer;
    inner->outerStencil = outerStencil;
    inner->outerScissor = outerScissor;
    inner->outerDepthStale = outerDepthStale;
    return;
  }
  innermost = outer;
  GL::bindFramebuffer(outerFrameBuffer);
  GL::setDepthStale(outerDepthStale);
  if (outer)
    setGLViewport(outer->viewport);
  else
    Director::getInstance()->setViewport();
  StencilClip::replaceState(outerStencil);
  GLView* view = Director::getInstance()->getOpenGLView();
  if (outerScissor && view) view->setScissorEnabled(true);
}

void DrawTarget::clear(unsigned flags, const Color4F& color, float depth, int stencil) {
  const Color4F before = GL::getClearColor();
  if (flags & GL_COLOR_BUFFER_BIT) GL::clearColor(color);
  if (flags & GL_DEPTH_BUFFER_BIT) glClearDepthf(depth);
  if (flags & GL_STENCIL_BUFFER_BIT) glClearStencil(stencil);
  GL::clear(flags & (GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT));
  if (flags & GL_COLOR_BUFFER_BIT) GL::clearColor(before);
  if (flags & GL_DEPTH_BUFFER_BIT) glClearDepthf(1);  // nobody else changes these two
  if (flags & GL_STENCIL_BUFFER_BIT) glClearStencil(0);
}

}  // namespace engine
