// The surface that the director draws into, whatever the platform: its size in pixels (the frame), the size that the
// game is designed for, and the policy that fits one into the other. Touches pass through it on their way to the event
// dispatcher and get their slot and their design coordinates here. GLViewImpl draws on a real surface.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Geometry.h"

enum class ResolutionPolicy {
  EXACT_FIT,     // fills the window, stretched
  NO_BORDER,     // fills the window; what does not fit is cut off
  SHOW_ALL,      // shows everything, with bars on two sides
  FIXED_HEIGHT,  // keeps the height; the width follows the window's shape
  FIXED_WIDTH,   // keeps the width; the height follows the window's shape
  UNKNOWN        // none was chosen yet
};

namespace engine {

class EAGLView;
class Touch;

// Bits of the surface; the application sets them before the first view is made.
struct GLContextAttrs {
  int redBits, greenBits, blueBits, alphaBits, depthBits, stencilBits;
};

class GLView : public Ref {
 public:
  static void setGLContextAttrs(const GLContextAttrs& attributes);
  static const GLContextAttrs& getGLContextAttrs();

  // ---- Surface ----
  virtual void end() = 0;
  virtual bool isOpenGLReady() const = 0;
  virtual void swapBuffers() = 0;
  virtual void setIMEKeyboardState(bool open) = 0;
  virtual bool windowShouldClose() const { return false; }
  virtual void pollEvents() {}
  virtual EAGLView* getEAGLView() const { return nullptr; }
  const std::string& getViewName() const { return viewName; }
  void setViewName(const std::string& name) { viewName = name; }

  // ---- Frame, in pixels ----
  const Size& getFrameSize() const { return frameSize; }
  virtual void setFrameSize(float width, float height);  // also makes it the design size
  virtual void setFrameZoomFactor(float) {}
  virtual float getFrameZoomFactor() const { return 1; }
  virtual int getRetinaFactor() const { return 1; }
  virtual bool setContentScaleFactor(float) { return false; }
  virtual float getContentScaleFactor() const { return 1; }
  virtual bool isRetinaDisplay() const { return false; }
  void resizeFrame(float width, float height);  // the surface changed: design size and policy stay and are applied anew

  // ---- Design, in points ----
  void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);
  const Size& getDesignResolutionSize() const { return designSize; }
  ResolutionPolicy getResolutionPolicy() const { return policy; }
  Size getVisibleSize() const;
  Vec2 getVisibleOrigin() const;
  Rect getVisibleRect() const { return {getVisibleOrigin(), getVisibleSize()}; }

  // ---- Where the design lies in the frame ----
  const Rect& getViewPortRect() const { return viewport; }
  float getScaleX() const { return scaleX; }  // pixels per point
  float getScaleY() const { return scaleY; }
  void setViewPortInPoints(float x, float y, float width, float height);
  void setScissorInPoints(float x, float y, float width, float height);
  void setScissorEnabled(bool enabled);
  bool isScissorEnabled() const { return scissorEnabled; }  // by the view: a script's own GL calls do not count
  Rect getScissorRect() const;
  static int wholePixels(float pixels);  // cuts off a part of a pixel, but not one that only rounding has taken
  // The design's point at a pixel; y goes down for both.
  Vec2 toDesign(float x, float y) const { return {(x - viewport.origin.x) / scaleX, (y - viewport.origin.y) / scaleY}; }

  // ---- Touches: the platform's identifiers and pixels, y down; each list is one report ----
  void handleTouchesBegin(int count, const std::intptr_t* identifiers, const float* xs, const float* ys);
  void handleTouchesMove(int count, const std::intptr_t* identifiers, const float* xs, const float* ys);
  void handleTouchesEnd(int count, const std::intptr_t* identifiers, const float* xs, const float* ys);
  void handleTouchesCancel(int count, const std::intptr_t* identifiers, const float* xs, const float* ys);
  std::vector<Touch*> getAllTouches() const;
  void takeTouches(GLView& from);  // a finger that is down when the view changes goes on in the new one

 protected:
  GLView();
  ~GLView() override;

  Rect viewport;
  float scaleX = 1, scaleY = 1;

 private:
  void applyResolutionPolicy();
  void finishTouches(bool cancelled, int count, const std::intptr_t* identifiers, const float* xs, const float* ys);

  Size frameSize, designSize;
  ResolutionPolicy policy = ResolutionPolicy::UNKNOWN;
  std::string viewName;
  bool scissorEnabled = false;
  std::optional<Rect> scissor;  // pixels; the whole frame until one is set

  static constexpr int MAX_TOUCHES = 15;
  RefPtr<Touch> slots[MAX_TOUCHES];               // the index is the touch's id; null where free
  std::map<std::intptr_t, int> slotOfIdentifier;  // the platform's identifiers of the used slots
};

}  // namespace engine
