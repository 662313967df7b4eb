/*
 * Turns mouse input into events for the game's handler, and the left button also into a touch,
 * which is delivered first. The buttons that are down wait in a list with the place of their
 * press, and a move is told for the oldest of them. The events share one last place, which each of
 * them hands on as its previous one.
 */
#include "kit/mouse.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "kit/internal.h"

namespace kit {

namespace {

constexpr std::intptr_t finger = -1;
constexpr int left = 0;

std::function<void(const MouseEvent&)> handler;
struct Button {
  int number;
  Point start;
};
std::vector<Button> down;  // in their order: a second button does not end the first one's drag
std::optional<Point> lastPlace;

void moveFinger(TouchPhase phase, const Point& place) {
  const Touch touches[] = {{finger, place}};
  internal::deliverTouches(phase, touches);
}

void tell(MouseEvent::Kind kind, const Button& button, const Point& place, const Point& scroll = {}) {
  const Point previous = std::exchange(lastPlace, place).value_or(place);
  // Called through a copy, since the handler may set another one meanwhile.
  if (const auto call = handler) call({kind, button.number, button.start, previous, place, scroll});
}

auto findDown(int number) { return std::ranges::find(down, number, &Button::number); }
Button downAt(const Point& place) { return down.empty() ? Button{-1, lastPlace.value_or(place)} : down.front(); }

}  // namespace

void setMouseHandler(std::function<void(const MouseEvent&)> newHandler) { handler = std::move(newHandler); }

void internal::moveMouse(const Point& place) {
  // Before the first event there is no last place, which equals no point, so a first move gets
  // through.
  if (place == lastPlace) return;
  if (findDown(left) != down.end()) moveFinger(TouchPhase::Moved, place);
  tell(MouseEvent::Moved, downAt(place), place);
}

void internal::pressMouse(int number, const Point& place) {
  if (findDown(number) != down.end()) return;
  down.push_back({number, place});
  if (number == left) moveFinger(TouchPhase::Began, place);
  tell(MouseEvent::Pressed, {number, place}, place);
}

void internal::releaseMouse(int number, const Point& place) {
  const auto found = findDown(number);
  if (found == down.end()) return;
  // Copied, since the erasing ends the iterator and the event still needs the start.
  const Button button = *found;
  down.erase(found);
  if (number == left) moveFinger(TouchPhase::Ended, place);
  tell(MouseEvent::Released, button, place);
}

void internal::turnWheel(const Point& scroll, const Point& place) {
  tell(MouseEvent::Scrolled, downAt(place), place, scroll);
}

// Each round takes the front button off the list, so this ends.
void internal::releaseMouse() {
  while (!down.empty()) releaseMouse(down.front().number, *lastPlace);
}

}  // namespace kit
