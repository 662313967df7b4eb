#include "kit/view.h"

#include <SDL.h>

#include <algorithm>
#include <map>

#include "kit/internal.h"
#include "kit/textinput.h"

namespace kit {

namespace {

View* responder = nullptr;
struct Finger {
  View* view;      // in which it went down
  Point position;  // in the window
};
std::map<std::intptr_t, Finger> fingers;
Rect keyboardFrame;  // on the screen; empty for a hardware keyboard
double keyboardDuration = 0;
bool keyboardUp = false;
unsigned viewsEnded = 0;  // so far

// Where a point of the window lies in the view.
Point toView(const View* view, Point point) {
  for (; view && view != &window(); view = view->superview()) {
    point.x -= view->frame().x;
    point.y -= view->frame().y;
  }
  return point;
}

View* viewAt(View& root, const Point& point) {
  const auto& children = root.subviews();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (!(*child)->isHidden() && (*child)->frame().contains(point))
      return viewAt(**child, {point.x - (*child)->frame().x, point.y - (*child)->frame().y});
  return &root;
}

void moveKeyboard(bool up) {
  if (keyboardUp == up) return;
  keyboardUp = up;
  const Rect all = window().bounds();
  Rect shown = keyboardFrame, hidden = keyboardFrame;
  if (shown.height <= 0) shown = hidden = {0, all.height, all.width, 0};
  hidden.y = all.height;
  KeyboardNotice notice = {up ? KeyboardNotice::WillShow : KeyboardNotice::WillHide, up ? hidden : shown,
                           up ? shown : hidden, keyboardDuration};
  keyboardNotices().tell(notice);
  if (keyboardUp != up) return;  // a listener turned it back, which all have heard
  notice.step = up ? KeyboardNotice::DidShow : KeyboardNotice::DidHide;
  keyboardNotices().tell(notice);
}

}  // namespace

void ViewPicture::markChanged() {
  static std::uint64_t editions = 0;
  edition = ++editions;
}

View::~View() {
  ++viewsEnded;
  std::erase_if(fingers, [this](const auto& entry) { return entry.second.view == this; });
  if (responder == this) {
    responder = nullptr;
    SDL_StopTextInput();
    moveKeyboard(false);
  }
  for (View* child : children) child->parent = nullptr;
  removeFromSuperview();
}

void View::setFrame(const Rect& frame) {
  const Rect before = place;
  place = frame;
  if (before.width == frame.width && before.height == frame.height) return;
  // A view as large as this one stays so.
  for (View* child : std::vector(children))
    if (child->place.width == before.width && child->place.height == before.height)
      child->setFrame({child->place.x, child->place.y, frame.width, frame.height});
  needsLayout = true;
}

void View::layoutIfNeeded() {
  // A layout may draw a frame, in which the game may end views, this one too. The next turn lays out the rest.
  const unsigned ended = viewsEnded;
  if (needsLayout) {
    needsLayout = false;
    layoutSubviews();
  }
  for (std::size_t i = 0; ended == viewsEnded && i < children.size(); ++i) children[i]->layoutIfNeeded();
}

void View::addSubview(View* view) {
  if (!view || view == this) return;
  view->removeFromSuperview();
  children.push_back(view);
  view->parent = this;
}

void View::removeFromSuperview() {
  if (!parent) return;
  std::erase(parent->children, this);
  parent = nullptr;
}

void View::takeTouches(const View& from) {
  for (auto& [id, finger] : fingers)
    if (finger.view == &from) finger.view = this;
}

bool View::becomeFirstResponder() {
  if (responder == this) return true;
  if (!canBecomeFirstResponder()) return false;
  View* before = responder;
  responder = this;
  if (before) before->didResignFirstResponder();
  if (responder != this) return false;
  if (internal::startVideo()) SDL_StartTextInput();
  didBecomeFirstResponder();
  moveKeyboard(responder != nullptr);  // it may have resigned again, or ended
  return true;
}

bool View::resignFirstResponder() {
  if (responder != this) return true;
  responder = nullptr;
  SDL_StopTextInput();
  didResignFirstResponder();
  moveKeyboard(responder != nullptr);
  return true;
}

bool View::isFirstResponder() const { return responder == this; }

View& window() {
  // Never destroyed: views of static objects may leave it at exit.
  static View& root = *new View({0, 0, mainScreen().size.width, mainScreen().size.height});
  return root;
}

View* firstResponder() { return responder; }
bool isTextEdited() { return responder && responder->editsText(); }

Signal<KeyboardNotice>& keyboardNotices() {
  static auto& signal = *new Signal<KeyboardNotice>;
  return signal;
}

void internal::setKeyboardFrame(const Rect& frame, double duration) {
  keyboardFrame = frame;
  keyboardDuration = duration;
}

void internal::deliverTouches(TouchPhase phase, std::span<const Touch> touches) {
  for (const Touch& touch : touches) {
    if (phase == TouchPhase::Began) fingers[touch.id].view = viewAt(window(), touch.position);
    if (auto finger = fingers.find(touch.id); finger != fingers.end()) finger->second.position = touch.position;
  }
  // One call for each view. Views may end in a call, and then have no fingers any more: look each one up again.
  std::vector<Touch> rest(touches.begin(), touches.end());
  while (!rest.empty()) {
    auto first = fingers.find(rest.front().id);
    View* view = first == fingers.end() ? nullptr : first->second.view;
    std::vector<Touch> own;
    std::erase_if(rest, [&](const Touch& touch) {
      auto finger = fingers.find(touch.id);
      if (finger == fingers.end()) return true;
      if (finger->second.view != view) return false;
      own.push_back({touch.id, toView(view, touch.position)});
      return true;
    });
    if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled)
      for (const Touch& touch : own) fingers.erase(touch.id);
    if (view && !own.empty()) view->touches(phase, own);
  }
}

void internal::cancelTouches() {
  std::vector<Touch> all;
  for (const auto& [id, finger] : fingers) all.push_back({id, finger.position});
  deliverTouches(TouchPhase::Cancelled, all);
}

}  // namespace kit
