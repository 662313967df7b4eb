// The view that fills the window with the game's picture. It hands touches to the director's GL view, typed text to the
// text input dispatcher, tells every text receiver where the keyboard is, and draws the native controls that lie in it.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/platform/SubviewPainter.h"
#include "kit/textinput.h"
#include "kit/view.h"

namespace engine {

class ES2Renderer;
class Node;
struct KeyboardNotificationInfo;

class EAGLView : public kit::View {
 public:
  // Formats are GL's internal ones. Ends the program when there is no OpenGL ES 2.
  explicit EAGLView(const kit::Rect& frame, unsigned pixelFormat = RGB565, unsigned depthFormat = 0,
                    bool multiSampling = false, unsigned samples = 0);
  ~EAGLView() override;
  static EAGLView* current();  // the director's; null when it has none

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
  void setMultiSampling(bool value) { sampling = value; }  // the buffers keep the samples that they were made with
  ES2Renderer* renderer() const { return buffers.get(); }
  bool makeCurrent();
  void swapBuffers();
  kit::Point convertPointFromViewToSurface(const kit::Point& point) const;
  kit::Rect convertRectFromViewToSurface(const kit::Rect& rect) const;

  void layoutSubviews() override;  // follows the new size, then draws a frame at once
  void touches(kit::TouchPhase phase, std::span<const kit::Touch> touches) override;

  // ---- Native controls ----
  kit::Size designUnit() const;                 // how wide and high one design point is, in the view's points
  kit::Rect frameOf(const Node& node) const;    // the box around its content, in the view
  void drawSubviews() { painter.draw(*this); }  // over all that the frame holds

  // ---- Text ----
  bool canBecomeFirstResponder() override;
  void didResignFirstResponder() override;
  bool editsText() override;
  void insertText(const std::string& text) override;
  void deleteBackward() override;
  void setMarkedText(const std::string& text) override;
  void unmarkText() override;
  void openKeyboard();
  void closeKeyboard();

  // ---- Keyboard ----
  bool isKeyboardShown() const { return keyboardShown; }
  const std::optional<kit::KeyboardNotice>& keyboardShowNotification() const { return showNotice; }
  void setKeyboardShowNotification(const std::optional<kit::KeyboardNotice>& notice) { showNotice = notice; }
  const kit::Rect& caretRect() const { return caret; }
  void handleTouchesAfterKeyboardShow();  // closes the native text field that has the keyboard

  // Moves the view up from under the keyboard, by a distance in design points; 0 puts it back. Touches follow; the
  // picture itself stays, since no keyboard covers this window. A hardware keyboard moves nothing.
  void doAnimationWhenKeyboardMove(double seconds, float distance);
  // Another text field was touched while the keyboard is up: all hear again that it shows.
  void doAnimationWhenAnotherEditBeClicked();

 private:
  void onKeyboardNotice(const kit::KeyboardNotice& notice);
  KeyboardNotificationInfo toDesign(const kit::KeyboardNotice& notice) const;

  std::unique_ptr<ES2Renderer> buffers;
  SubviewPainter painter;  // ends before the buffers, which hold GL's context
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
