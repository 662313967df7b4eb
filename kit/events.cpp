// What the system tells of its window, the person's fingers, the mouse and the keys.
#include <algorithm>
#include <utility>

#include "kit/internal.h"

namespace kit {

namespace {

// Fingers that change together arrive one after the other; views get them in one call.
struct TouchBatch {
  TouchPhase phase = TouchPhase::Began;
  std::vector<Touch> touches;

  void add(TouchPhase newPhase, std::intptr_t id, const Point& position) {
    if (newPhase != phase) flush();
    phase = newPhase;
    auto same = std::ranges::find(touches, id, &Touch::id);
    if (same != touches.end() && phase != TouchPhase::Moved) {
      flush();
      same = touches.end();
    }
    if (same != touches.end())
      same->position = position;
    else
      touches.push_back({id, position});
  }
  void flush() {
    auto report = std::exchange(touches, {});
    if (!report.empty()) internal::deliverTouches(phase, report);
  }
};

constexpr std::intptr_t MOUSE = -1;

// SDL misses that the button is let go outside a window that has lost the focus. It then leaves out the next press.
bool pressWillBeMissing = false;

void addMouse(TouchBatch& batch, TouchPhase phase, const Point& position) {
  const auto isPressed = [] { return SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK; };
  if (pressWillBeMissing && (phase == TouchPhase::Ended || isPressed())) {
    pressWillBeMissing = false;
    batch.add(TouchPhase::Began, MOUSE, position);
  }
  batch.add(phase, MOUSE, position);
}

void handleWindowEvent(const SDL_WindowEvent& event) {
  if (internal::offscreen()) return;  // nobody can have done anything: the surface changed its window
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
      int width, height;
      SDL_GL_GetDrawableSize(internal::sdlWindow(), &width, &height);
      internal::setScreen({double(event.data1), double(event.data2)}, double(width) / std::max(event.data1, 1));
      break;
    }
    case SDL_WINDOWEVENT_FOCUS_LOST:
      internal::setActive(false);
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      pressWillBeMissing =
          SDL_GetMouseState(nullptr, nullptr) & ~SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
      internal::setActive(true);
      break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      internal::setBackground(true);
      break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
      internal::setBackground(false);
      break;
  }
}

}  // namespace

void internal::handleSystemEvents() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  TouchBatch batch;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    const Size& size = mainScreen().size;
    const Point finger = {event.tfinger.x * size.width, event.tfinger.y * size.height};
    switch (event.type) {
      case SDL_FINGERDOWN:
        batch.add(TouchPhase::Began, event.tfinger.fingerId, finger);
        continue;
      case SDL_FINGERMOTION:
        batch.add(TouchPhase::Moved, event.tfinger.fingerId, finger);
        continue;
      case SDL_FINGERUP:
        batch.add(TouchPhase::Ended, event.tfinger.fingerId, finger);
        continue;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          addMouse(batch, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                   {double(event.button.x), double(event.button.y)});
        continue;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
          addMouse(batch, TouchPhase::Moved, {double(event.motion.x), double(event.motion.y)});
        continue;
    }
    batch.flush();
    switch (event.type) {
      case SDL_QUIT:
        return closeGame();  // what else has happened to the window would bring it back
      case SDL_WINDOWEVENT:
        handleWindowEvent(event.window);
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        reportKey(event.key);
        break;
      case SDL_JOYDEVICEADDED:
      case SDL_JOYDEVICEREMOVED:
        internal::reportController(event.jdevice);
        break;
      case SDL_TEXTINPUT:
        if (View* view = firstResponder()) view->insertText(event.text.text);
        break;
      case SDL_TEXTEDITING:
        if (View* view = firstResponder()) view->setMarkedText(event.edit.text);
        break;
    }
  }
  batch.flush();
}

}  // namespace kit
