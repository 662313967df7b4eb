#include "kit/drive.h"

#include <GLES2/gl2.h>

#include "kit/internal.h"

namespace kit::drive {

void turn() { internal::turn(true); }

void touch(TouchPhase phase, std::span<const Touch> touches) { internal::deliverTouches(phase, touches); }
void moveMouse(const Point& place) { internal::moveMouse(place); }
void pressMouse(int button, const Point& place) { internal::pressMouse(button, place); }
void releaseMouse(int button, const Point& place) { internal::releaseMouse(button, place); }
void turnWheel(const Point& scroll, const Point& place) { internal::turnWheel(scroll, place); }

void type(const std::string& text) {
  if (View* view = firstResponder()) view->insertText(text);
}
void compose(const std::string& text) {
  if (View* view = firstResponder()) view->setMarkedText(text);
}
void acceptComposition() {
  if (View* view = firstResponder()) view->unmarkText();
}
void backspace() {
  if (View* view = firstResponder()) view->deleteBackward();
}
void paste(const std::string& text) {
  SDL_SetClipboardText(text.c_str());
  for (const bool pressed : {true, false}) press(SDL_SCANCODE_V, SDLK_v, pressed, true);
}
void setKeyboard(const Rect& frame, double duration) { internal::setKeyboardFrame(frame, duration); }

void setScreen(const Size& size, double scale) { internal::setScreen(size, scale); }
void resignActive() { internal::setActive(false); }
void becomeActive() { internal::setActive(true); }
void enterBackground() { internal::setBackground(true); }
void enterForeground() { internal::setBackground(false); }
void warnOfMemory() { internal::warnOfMemory(); }

std::array<std::uint8_t, 4> readPixel(int x, int y) {
  std::array<std::uint8_t, 4> pixel = {};
  glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
  return pixel;
}

std::vector<std::uint8_t> readPicture(int width, int height) {
  std::vector<std::uint8_t> rows(std::size_t(width) * height * 4), picture;
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
  picture.reserve(rows.size());
  for (int y = height - 1; y >= 0; --y)
    picture.insert(picture.end(), rows.begin() + std::ptrdiff_t(y) * width * 4,
                   rows.begin() + std::ptrdiff_t(y + 1) * width * 4);
  return picture;
}

}  // namespace kit::drive
