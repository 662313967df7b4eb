// The GL view on the device's window: an EAGLView gives it surface, touches and keyboard.
#pragma once
#include <memory>

#include "engine/platform/GLView.h"

namespace kit {
struct Size;
}

namespace engine {

class GLViewImpl : public GLView {
 public:
  static GLViewImpl* createWithEAGLView(EAGLView* view);  // the caller keeps owning it
  // The window changes at once, but for `create`, which takes it as it is. Without a display there is no full screen.
  static GLViewImpl* create(const std::string& viewName);
  static GLViewImpl* createWithFullScreen(const std::string& viewName);
  static GLViewImpl* createWithRect(const std::string& viewName, const Rect& rect, float frameZoomFactor = 1);

  // Takes over what GLContextAttrs asks for, where it is one of the two supported kinds of surface.
  static void convertContextAttrs();

  void end() override;
  bool isOpenGLReady() const override { return eaglView != nullptr; }
  void swapBuffers() override;
  void setIMEKeyboardState(bool open) override;
  bool setContentScaleFactor(float factor) override;  // sets both scales until the next design size
  float getContentScaleFactor() const override;
  bool isRetinaDisplay() const override { return getContentScaleFactor() == 2; }
  EAGLView* getEAGLView() const override { return eaglView; }

  GLViewImpl();
  ~GLViewImpl() override;
  bool initWithEAGLView(EAGLView* view);
  bool initWithRect(const Rect& rect);

 private:
  bool open(const kit::Size& size);

  EAGLView* eaglView = nullptr;
  std::unique_ptr<EAGLView> ownView;  // where this GL view made it
};

}  // namespace engine
