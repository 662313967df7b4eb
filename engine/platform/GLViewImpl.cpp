#include "engine/platform/GLViewImpl.h"

#include "engine/foundation/base/make.h"
#include "engine/platform/DirectorCaller.h"
#include "engine/platform/EAGLView.h"
#include "kit/app.h"
#include "kit/surface.h"

namespace engine {

namespace {

// Of the surfaces that GL views make from now on.
unsigned colorFormat = EAGLView::RGB565, depthFormat = EAGLView::DEPTH16;

}  // namespace

GLViewImpl::GLViewImpl() = default;
GLViewImpl::~GLViewImpl() = default;

GLViewImpl* GLViewImpl::createWithEAGLView(EAGLView* view) {
  return make<GLViewImpl, &GLViewImpl::initWithEAGLView>(view);
}
GLViewImpl* GLViewImpl::create(const std::string&) {
  return make<GLViewImpl, &GLViewImpl::open>(kit::mainScreen().size);
}
GLViewImpl* GLViewImpl::createWithFullScreen(const std::string& viewName) {
  kit::setFullScreen(true);
  return create(viewName);
}
GLViewImpl* GLViewImpl::createWithRect(const std::string&, const Rect& rect, float) {
  return make<GLViewImpl, &GLViewImpl::initWithRect>(rect);
}

void GLViewImpl::convertContextAttrs() {
  const GLContextAttrs& bits = getGLContextAttrs();
  if (bits.redBits == 8 && bits.greenBits == 8 && bits.blueBits == 8 && bits.alphaBits == 8)
    colorFormat = EAGLView::RGBA8;
  if (bits.depthBits == 24 && bits.stencilBits == 8) depthFormat = EAGLView::DEPTH24_STENCIL8;
}

bool GLViewImpl::initWithEAGLView(EAGLView* view) {
  if (!view) return false;
  eaglView = view;
  setFrameSize(float(view->getWidth()), float(view->getHeight()));
  return true;
}

bool GLViewImpl::initWithRect(const Rect& rect) {
  if (!(rect.size.width >= 1 && rect.size.height >= 1)) return false;
  kit::setFullScreen(false);
  return open({rect.size.width, rect.size.height});
}

bool GLViewImpl::open(const kit::Size& size) {
  convertContextAttrs();
  ownView = std::make_unique<EAGLView>(kit::Rect{0, 0, size.width, size.height}, colorFormat, depthFormat);
  return initWithEAGLView(ownView.get());
}

void GLViewImpl::end() {
  DirectorCaller::destroyInstance();
  if (!eaglView) return;
  eaglView->removeFromSuperview();
  eaglView = nullptr;
  ownView.reset();
  kit::quit();  // nothing will be drawn any more
}

void GLViewImpl::swapBuffers() {
  if (eaglView) eaglView->swapBuffers();
}

void GLViewImpl::setIMEKeyboardState(bool open) {
  if (eaglView) open ? eaglView->openKeyboard() : eaglView->closeKeyboard();
}

bool GLViewImpl::setContentScaleFactor(float factor) {
  if (!(factor > 0)) return false;
  scaleX = scaleY = factor;
  if (eaglView) eaglView->setNeedsLayout();
  return true;
}
float GLViewImpl::getContentScaleFactor() const { return eaglView ? float(eaglView->contentScaleFactor()) : 1; }

}  // namespace engine
