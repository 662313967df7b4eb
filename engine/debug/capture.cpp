#include "engine/debug/capture.h"

#include <cstring>
#include <vector>

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/ES2Renderer.h"
#include "engine/platform/GLView.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/image/Image.h"

namespace engine::utils {

namespace {

bool saveScreen(const std::string& path) {
  GLView* view = Director::getInstance()->getOpenGLView();
  if (!view) return false;
  const int width = int(view->getFrameSize().width), height = int(view->getFrameSize().height);
  const std::size_t row = std::size_t(width) * 4;
  std::vector<unsigned char> read(row * std::size_t(height)), pixels(read.size());
  const unsigned target = GL::getFramebuffer();
  if (EAGLView* surface = view->getEAGLView()) surface->renderer()->resolve();
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, read.data());
  GL::bindFramebuffer(target);
  for (int y = 0; y < height; ++y)  // GL's first row is the lowest one
    std::memcpy(&pixels[std::size_t(height - 1 - y) * row], &read[std::size_t(y) * row], row);

  auto image = RefPtr<Image>::adopt(new Image);
  return image->initWithRawData(pixels.data(), std::ptrdiff_t(pixels.size()), width, height) && image->saveToFile(path);
}

}  // namespace

void captureScreen(const std::function<void(bool, const std::string&)>& afterCaptured, const std::string& filename) {
  Director::getInstance()->afterDrawing([=] {
    auto* files = FileUtils::getInstance();
    std::string path = files->isAbsolutePath(filename) ? filename : files->getWritablePath() + filename;
    bool saved = saveScreen(path);
    if (!saved) log("captureScreen: %s could not be written", path.c_str());
    if (afterCaptured) afterCaptured(saved, path);
  });
}

}  // namespace engine::utils
