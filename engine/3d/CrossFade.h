// Which animations play on one Sprite3D, oldest first: the newest fades in, and all others fade out. Animate3D reports
// here. An action that is removed is told nothing, and a game may keep it: so one counts as gone as soon as the others
// have played a frame without it.
#pragma once
#include <vector>

#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Animate3D;
class Node;

class CrossFade {
 public:
  // A loop that comes round changes no fade; if it has faded out, it returns when no newer action is left.
  void started(Animate3D& action, bool comesRound);
  void updated(Animate3D& action);

 private:
  struct Entry {
    WeakPtr<Animate3D> action;
    unsigned round;  // in which it was heard of last
  };
  std::vector<Entry>::iterator find(const Animate3D& action);
  bool plays(const Entry& entry, const Node* sprite) const;
  bool othersShow(const Animate3D& action) const;

  std::vector<Entry> entries;
  unsigned round = 0;      // counts the frames in which any of them played, so a pause loses none
  unsigned lastFrame = 0;  // the director's, of that round
};

}  // namespace engine
