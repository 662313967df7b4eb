/*
 * Writes the next drawn frame to an image file. captureScreen only leaves work with the director;
 * once the frame is drawn, that work settles the path, has saveScreen read and store the pixels,
 * and reports the result.
 */
#include "engine/debug/capture.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/ES2Renderer.h"
#include "engine/platform/GLView.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/image/Image.h"

namespace engine::utils {

namespace {

bool saveScreen(const std::string& path) {
  GLView* view = Director::getInstance()->getOpenGLView();
  if (!view) return false;
  const Size size = view->getFrameSize();
  // Noted before resolve and the reading, which may bind another framebuffer, and bound again
  // whether or not the reading worked.
  const unsigned target = GL::getFramebuffer();
  if (EAGLView* surface = view->getEAGLView()) surface->renderer()->resolve();
  auto image = RefPtr<Image>::adopt(new Image);
  bool read = image->initWithFrameBuffer(int(size.width), int(size.height));
  GL::bindFramebuffer(target);
  return read && image->saveToFile(path);
}

}  // namespace

void captureScreen(const std::function<void(bool, const std::string&)>& afterCaptured, const std::string& filename) {
  // Captures copies, since the caller's arguments may be gone by then.
  Director::getInstance()->afterDrawing([=] {
    auto* files = FileUtils::getInstance();
    std::string path = files->isAbsolutePath(filename) ? filename : files->getWritablePath() + filename;
    bool saved = saveScreen(path);
    if (!saved) log("captureScreen: %s could not be written", path.c_str());
    if (afterCaptured) afterCaptured(saved, path);
  });
}

}  // namespace engine::utils
