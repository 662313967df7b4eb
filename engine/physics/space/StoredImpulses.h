// Each contact and each joint stores the impulse that it gave in a step, and begins the next step with it. Without that
// no tower would stand. The library is made for steps of one length, and ours differ: in a shorter step it would give
// only a part of the impulse, but the solver could take back all of it. That would pull down a figure that jumps right
// after landing, and leave a joint of limited force hardly any.
//
// So between two steps all impulses are stored as those of the longest step. A shorter step finds only its share, as if
// the step before had been as short. What it makes of the share is then added to the rest. It is not scaled up: a hit
// gives all of its impulse in one step, however short that is.
#pragma once
#include <utility>
#include <vector>

#include "engine/physics/space/library.h"

namespace engine {

class StoredImpulses {
 public:
  explicit StoredImpulses(cpSpace* space) : space(space) {}
  void beginStep(double seconds);
  void beginSolving();  // within the step, when all contacts are known and none has given its impulse
  void endStep();

 private:
  void take(double& stored);

  cpSpace* space;
  double longestStep = 0;                         // is forgotten slowly
  double share = 1;                               // of the present step
  std::vector<std::pair<double*, double>> rests;  // what the present step leaves, and where it belongs
};

}  // namespace engine
