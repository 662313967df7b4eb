#include "engine/platform/DirectorCaller.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/GLView.h"
#include "kit/app.h"

namespace engine {

namespace {

// Not a member: the last main loop ends the caller.
void callDirector() {
  if (!Director::hasInstance()) return;
  Director* director = Director::getInstance();
  const GLView* view = director->getOpenGLView();
  if (EAGLView* surface = view ? view->getEAGLView() : nullptr) surface->makeCurrent();
  director->mainLoop();
}

}  // namespace

DirectorCaller::DirectorCaller() = default;
DirectorCaller::~DirectorCaller() = default;

void DirectorCaller::startMainLoop() {
  stopMainLoop();
  displayLink = std::make_unique<kit::DisplayLink>(callDirector, interval);
}

void DirectorCaller::stopMainLoop() { displayLink.reset(); }

void DirectorCaller::setAnimationInterval(double seconds) {
  interval = toInt(seconds * 60);
  startMainLoop();
}

}  // namespace engine
