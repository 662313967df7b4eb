#include "engine/platform/EAGLView.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventKeyboard.h"
#include "engine/events/EventMouse.h"
#include "engine/events/IMEDispatcher.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/Application.h"
#include "engine/platform/ES2Renderer.h"
#include "engine/platform/GLView.h"
#include "engine/scene/core/Node.h"
#include "kit/keys.h"
#include "kit/mouse.h"
#include "kit/surface.h"

namespace engine {

namespace {

constexpr double smallFont = 12;  // the height that the system gives small text

GLView* glView() { return Director::hasInstance() ? Director::getInstance()->getOpenGLView() : nullptr; }

// The device numbers its keys as events do, so a cast is enough.
using kit::Key;
using Code = EventKeyboard::KeyCode;
constexpr struct {
  Key key;
  Code code;
} sameKeys[] = {{Key::Escape, Code::ESCAPE},  {Key::Backspace, Code::BACKSPACE}, {Key::Tab, Code::TAB},
                {Key::Return, Code::RETURN},  {Key::Menu, Code::MENU},           {Key::Delete, Code::DELETE},
                {Key::Left, Code::LEFT},      {Key::Right, Code::RIGHT},         {Key::Up, Code::UP},
                {Key::Down, Code::DOWN},      {Key::Home, Code::HOME},           {Key::End, Code::END},
                {Key::PageUp, Code::PAGE_UP}, {Key::PageDown, Code::PAGE_DOWN},  {Key::Insert, Code::INSERT},
                {Key::Shift, Code::SHIFT},    {Key::Control, Code::CONTROL},     {Key::Alt, Code::ALT},
                {Key::F1, Code::F1}};
static_assert(std::ranges::all_of(sameKeys, [](const auto& same) { return Code(same.key) == same.code; }));

void dispatchKey(Key key, bool pressed) {
  if (!Director::hasInstance()) return;
  const auto event = RefPtr<EventKeyboard>::adopt(new EventKeyboard(Code(key), pressed));
  Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
}

void dispatchMouse(const kit::MouseEvent& mouse) {
  const GLView* view = glView();
  const EAGLView* surface = EAGLView::current();
  if (!surface) return;
  const auto event = RefPtr<EventMouse>::adopt(new EventMouse(EventMouse::MouseEventType(mouse.kind)));
  event->setMouseButton(mouse.button);
  event->setScrollData(float(mouse.scroll.x), float(mouse.scroll.y));
  const double scale = surface->contentScaleFactor();
  for (const kit::Point& place : {mouse.start, mouse.previous, mouse.place}) {
    const Vec2 point = view->toDesign(float((place.x - surface->frame().x) * scale),  //
                                      float((place.y - surface->frame().y) * scale));
    event->setCursorPosition(point.x, point.y);
  }
  Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
}

}  // namespace

EAGLView::EAGLView(const kit::Rect& frame, unsigned pixelFormat, unsigned depthFormat, bool multiSampling,
                   unsigned samples)
    : View(frame), colorFormat(pixelFormat), depth(depthFormat), sampling(multiSampling) {
  buffers = ES2Renderer::create({frame.width, frame.height}, depthFormat, multiSampling, samples);
  if (!buffers) {
    log("OpenGL ES 2.0 is required.");
    std::fflush(stdout);
    std::_Exit(1);
  }
  kit::window().addSubview(this);
  setFrame(kit::window().bounds());  // the desktop may have given another size
  originalRect = this->frame();
  listening = kit::keyboardNotices().listen([this](const auto& notice) { onKeyboardNotice(notice); });
  kit::setKeyHandler(dispatchKey);
  kit::setMouseHandler(dispatchMouse);
}

EAGLView::~EAGLView() = default;

EAGLView* EAGLView::current() { return glView() ? glView()->getEAGLView() : nullptr; }

// ---- Surface ----

int EAGLView::getWidth() const { return int(int(bounds().width) * contentScaleFactor()); }
int EAGLView::getHeight() const { return int(int(bounds().height) * contentScaleFactor()); }
kit::Size EAGLView::surfaceSize() const { return buffers->backingSize(); }
double EAGLView::contentScaleFactor() const { return kit::mainScreen().scale; }
bool EAGLView::makeCurrent() { return buffers->makeCurrent(); }
void EAGLView::swapBuffers() { buffers->present(); }

kit::Point EAGLView::convertPointFromViewToSurface(const kit::Point& point) const {
  const kit::Size size = surfaceSize();
  return {point.x / bounds().width * size.width, point.y / bounds().height * size.height};
}
kit::Rect EAGLView::convertRectFromViewToSurface(const kit::Rect& rect) const {
  const kit::Point origin = convertPointFromViewToSurface({rect.x, rect.y});
  const kit::Point size = convertPointFromViewToSurface({rect.width, rect.height});
  return {origin.x, origin.y, size.x, size.y};
}

void EAGLView::layoutSubviews() {
  buffers->resize({bounds().width, bounds().height});
  originalRect.width = bounds().width;
  originalRect.height = bounds().height;
  const RefPtr<GLView> view = glView();  // the game may set another one as it hears of the size
  if (!view || view->getEAGLView() != this) return;
  const Size frame = {float(getWidth()), float(getHeight())};
  if (view->getFrameSize() != frame) {
    view->resizeFrame(frame.width, frame.height);
    if (Application* application = Application::getInstance()) application->screenSizeChanged(getWidth(), getHeight());
  }
  Director::getInstance()->drawScene();
}

void EAGLView::touches(kit::TouchPhase phase, std::span<const kit::Touch> touches) {
  const RefPtr<GLView> kept = glView();  // the game may set another one as it hears that the typing ends
  if (phase == kit::TouchPhase::Began && keyboardShown) handleTouchesAfterKeyboardShow();
  GLView* view = glView();
  if (!view) return;
  std::vector<std::intptr_t> identifiers;
  std::vector<float> xs, ys;
  for (const kit::Touch& touch : touches) {
    identifiers.push_back(touch.id);
    xs.push_back(float(touch.position.x * contentScaleFactor()));
    ys.push_back(float(touch.position.y * contentScaleFactor()));
  }
  const int count = int(touches.size());
  switch (phase) {
    case kit::TouchPhase::Began:
      return view->handleTouchesBegin(count, identifiers.data(), xs.data(), ys.data());
    case kit::TouchPhase::Moved:
      return view->handleTouchesMove(count, identifiers.data(), xs.data(), ys.data());
    case kit::TouchPhase::Ended:
      return view->handleTouchesEnd(count, identifiers.data(), xs.data(), ys.data());
    case kit::TouchPhase::Cancelled:
      return view->handleTouchesCancel(count, identifiers.data(), xs.data(), ys.data());
  }
}

// ---- Native controls ----

kit::Size EAGLView::designUnit() const {
  const GLView* view = glView();
  return {(view ? view->getScaleX() : 1) / contentScaleFactor(), (view ? view->getScaleY() : 1) / contentScaleFactor()};
}

kit::Rect EAGLView::frameOf(const Node& node) const {
  const Rect box = RectApplyAffineTransform({Vec2(), node.getContentSize()}, node.getNodeToWorldAffineTransform());
  const Vec2 corner = glView() ? glView()->getViewPortRect().origin : Vec2();
  const kit::Size unit = designUnit();
  return {corner.x / contentScaleFactor() + box.getMinX() * unit.width,
          (double(getHeight()) - corner.y) / contentScaleFactor() - box.getMaxY() * unit.height,
          box.size.width * unit.width, box.size.height * unit.height};
}

// ---- Text ----

bool EAGLView::canBecomeFirstResponder() {
  markedText.clear();
  return wantsKeyboard;
}

void EAGLView::didResignFirstResponder() {
  wantsKeyboard = false;
  IMEDispatcher::sharedDispatcher()->keyboardWasTaken();
}

bool EAGLView::editsText() { return IMEDispatcher::sharedDispatcher()->hasReceiver(); }

void EAGLView::openKeyboard() {
  wantsKeyboard = true;
  becomeFirstResponder();
}
void EAGLView::closeKeyboard() {
  wantsKeyboard = false;
  resignFirstResponder();
}

void EAGLView::insertText(const std::string& text) {
  markedText.clear();
  IMEDispatcher::sharedDispatcher()->dispatchInsertText(text.c_str(), text.size());
}
void EAGLView::deleteBackward() {
  markedText.clear();
  IMEDispatcher::sharedDispatcher()->dispatchDeleteBackward();
}
void EAGLView::setMarkedText(const std::string& text) { markedText = text; }
void EAGLView::unmarkText() {
  if (!markedText.empty()) insertText(std::string(markedText));
}

// ---- Keyboard ----

void EAGLView::handleTouchesAfterKeyboardShow() {
  for (kit::View* view : std::vector(subviews())) {
    if (!view->isFirstResponder()) continue;
    view->resignFirstResponder();
    return;
  }
}

KeyboardNotificationInfo EAGLView::toDesign(const kit::KeyboardNotice& notice) const {
  const float scale = float(contentScaleFactor()), height = float(bounds().height);
  const auto toPixels = [&](const kit::Rect& rect) {
    const float x = float(rect.x - frame().x), y = float(rect.y - frame().y);
    return Rect(x * scale, (height - y - float(rect.height)) * scale, float(rect.width) * scale,
                float(rect.height) * scale);
  };
  Rect begin = toPixels(notice.begin), end = toPixels(notice.end);
  float scaleX = scale, scaleY = scale;
  if (const GLView* view = glView()) {
    scaleX = view->getScaleX();
    scaleY = view->getScaleY();
    if (const float cut = view->getViewPortRect().origin.y; cut < 0) {
      begin.origin.y += cut;
      begin.size.height -= cut;
      end.size.height -= cut;
    }
  }
  const auto toPoints = [&](const Rect& rect) {
    return Rect(rect.origin.x / scaleX, rect.origin.y / scaleY, rect.size.width / scaleX, rect.size.height / scaleY);
  };
  return {toPoints(begin), toPoints(end), float(notice.duration)};
}

void EAGLView::onKeyboardNotice(const kit::KeyboardNotice& notice) {
  if (EAGLView::current() != this) return;  // receivers hear of it once
  const KeyboardNotificationInfo info = toDesign(notice);
  IMEDispatcher* receivers = IMEDispatcher::sharedDispatcher();
  switch (notice.step) {
    case kit::KeyboardNotice::WillShow:
      setKeyboardShowNotification(notice);
      receivers->dispatchKeyboardWillShow(info);
      break;
    case kit::KeyboardNotice::DidShow:
      receivers->dispatchKeyboardDidShow(info);
      caret = {info.end.origin.x, bounds().height - (info.end.origin.y + info.end.size.height + smallFont),
               info.end.size.width, 0};
      keyboardShown = true;
      break;
    case kit::KeyboardNotice::WillHide:
      receivers->dispatchKeyboardWillHide(info);
      break;
    case kit::KeyboardNotice::DidHide:
      caret = {};
      receivers->dispatchKeyboardDidHide(info);
      keyboardShown = false;
      break;
  }
}

void EAGLView::doAnimationWhenKeyboardMove(double, float distance) {
  const bool hardware = showNotice && showNotice->end.height <= 0;
  const double points = hardware ? 0 : std::max(distance, 0.0f) * designUnit().height;
  setFrame({originalRect.x, originalRect.y - points, originalRect.width, originalRect.height});
}

void EAGLView::doAnimationWhenAnotherEditBeClicked() {
  if (showNotice) kit::keyboardNotices().tell(kit::KeyboardNotice(*showNotice));
}

}  // namespace engine
