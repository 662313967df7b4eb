// The view that fills the window with the game's picture. It hands touches to the director's GL view, typed text to the
// text input dispatcher, and tells every text receiver where the keyboard is.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "kit/textinput.h"
#include "kit/view.h"

namespace engine {

class ES2Renderer;
struct KeyboardNotificationInfo;

class EAGLView : public kit::View {
 public:
  // Formats are GL's internal ones. Ends the program when there is no OpenGL ES 2.
  explicit EAGLView(const kit::Rect& frame, unsigned pixelFormat = RGB565, unsigned depthFormat = 0,
                    bool multiSampling = false, unsigned samples = 0);
  ~EAGLView() override;

  static constexpr unsigned RGB565 = 0x8D62, RGBA8 = 0x8058;
  static constexpr unsigned DEPTH16 = 0x81A5, DEPTH24_STENCIL8 = 0x88F0;

  // ---- Surface ----
  int getWidth() const;  // pixels
  int getHeight() const;
  kit::Size surfaceSize() const;      // pixels
  double contentScaleFactor() const;  // pixels per point
  unsigned pixelFormat() const { return colorFormat; }
  unsigned depthFormat() const { return depth; }
  bool multiSampling() const { return sampling; }
  ES2Renderer* renderer() const { return buffers.get(); }
  bool makeCurrent();
  void swapBuffers();
  kit::Point convertPointFromViewToSurface(const kit::Point& point) const;
  kit::Rect convertRectFromViewToSurface(const kit::Rect& rect) const;

  void layoutSubviews() override;  // follows the new size, then draws a frame at once
  void touches(kit::TouchPhase phase, std::span<const kit::Touch> touches) override;

  // ---- Text ----
  bool canBecomeFirstResponder() override;
  void insertText(const std::string& text) override;
  void deleteBackward() override;
  void setMarkedText(const std::string& text) override;
  void unmarkText() override;
  void openKeyboard();
  void closeKeyboard();

  // ---- Keyboard ----
  bool isKeyboardShown() const { return keyboardShown; }
  const std::optional<kit::KeyboardNotice>& keyboardShowNotification() const { return showNotice; }
  const kit::Rect& caretRect() const { return caret; }
  void handleTouchesAfterKeyboardShow();  // closes the native text field that has the keyboard

  // Moves the view up from under the keyboard, by a distance in design points; 0 puts it back. Touches and native
  // controls follow; the picture itself stays, since no keyboard covers this window.
  void doAnimationWhenKeyboardMove(double seconds, float distance);
  // Another text field was touched while the keyboard is up: all hear again that it shows.
  void doAnimationWhenAnotherEditBeClicked();

 private:
  void onKeyboardNotice(const kit::KeyboardNotice& notice);
  KeyboardNotificationInfo toDesign(const kit::KeyboardNotice& notice) const;

  std::unique_ptr<ES2Renderer> buffers;
  unsigned colorFormat, depth;
  bool sampling;
  kit::Rect originalRect;  // where the slide starts from

  bool wantsKeyboard = false;  // openKeyboard was called; else a native text field may have it
  std::string markedText;      // being composed
  kit::Rect caret;
  bool keyboardShown = false;
  std::optional<kit::KeyboardNotice> showNotice;  // the last one that told of a keyboard to come
  kit::Signal<kit::KeyboardNotice>::Listening listening;
};

}  // namespace engine
