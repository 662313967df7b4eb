// Each contact and each joint stores the impulse that it gave in a step, and begins the next step with it. Without that
// no tower would stand. The library is made for steps of one length, and ours differ: in a shorter step it would give
// only a part of what is stored, but the solver could take back all of it. That would pull down a figure that jumps
// right after landing, and leave a joint of limited force hardly any.
//
// So between two steps all impulses are stored as those of the longest step. A shorter one finds only its share, and
// what it makes of the share is added to the rest. To scale the result up would be wrong: a hit gives all of its
// impulse in a single step, however short that is, and the next step would throw the bodies into the air.
#pragma once
#include <utility>
#include <vector>

#include "engine/physics/space/library.h"

namespace engine {

class StoredImpulses {
 public:
  explicit StoredImpulses(cpSpace* space) : space(space) {}
  void beginStep(double seconds);
  void beginSolving();  // within the step, when all contacts are found and none is solved
  void endStep();

 private:
  void take(double& stored);

  cpSpace* space;
  double longestStep = 0;  // is forgotten slowly
  double share = 1;        // of the present step
  // What the present step leaves, and where it belongs. No place is gone before the step is over: the library keeps its
  // contacts for longer, and the joints that a handler removes stay until then.
  std::vector<std::pair<double*, double>> remainders;
};

}  // namespace engine
