#include "engine/3d/CrossFade.h"

#include <algorithm>
#include <utility>

#include "engine/3d/Animate3D.h"
#include "engine/director/Director.h"

namespace engine {

void CrossFade::started(Animate3D& action, bool comesRound) {
  const auto stillPlays = [&](const Entry& entry) { return plays(entry, action.getTarget()); };
  if (const auto own = find(action); comesRound && own != entries.end())
    if (action.getState() != Animate3D::State::FADE_OUT || std::any_of(own + 1, entries.end(), stillPlays)) return;

  std::erase_if(entries, [&](const Entry& entry) { return entry.action == &action || !stillPlays(entry); });
  action.enter(othersShow(action) ? Animate3D::State::FADE_IN : Animate3D::State::RUNNING);
  for (const Entry& entry : entries) entry.action->enter(Animate3D::State::FADE_OUT);
  entries.push_back({&action, round});
}

void CrossFade::updated(Animate3D& action) {
  const unsigned frame = Director::getInstance()->getTotalFrames();
  if (std::exchange(lastFrame, frame) != frame) ++round;
  if (const auto own = find(action); own != entries.end()) own->round = round;
  if (action.getState() == Animate3D::State::FADE_IN && !othersShow(action)) action.enter(Animate3D::State::RUNNING);
}

std::vector<CrossFade::Entry>::iterator CrossFade::find(const Animate3D& action) {
  return std::ranges::find_if(entries, [&](const Entry& entry) { return entry.action == &action; });
}

bool CrossFade::plays(const Entry& entry, const Node* sprite) const {
  return entry.action && entry.action->getTarget() == sprite && round - entry.round <= 1;
}

bool CrossFade::othersShow(const Animate3D& action) const {
  return std::ranges::any_of(entries, [&](const Entry& entry) {
    return entry.action != &action && plays(entry, action.getTarget()) && entry.action->getWeight() > 0;
  });
}

}  // namespace engine
