// For nodes whose update is the engine's own work, such as the physics of a scene. It outlasts their cleanup, so that
// they go on when the game shows them again. The game's own function for every frame ends, as on every node.
//
//   const LastingUpdate update(this);
//   Node::cleanup();
#pragma once
#include "engine/foundation/time/Scheduler.h"
#include "engine/scene/core/Node.h"

namespace engine {

class LastingUpdate {
 public:
  // An update that the game has ended stays so. So does all that moves when the game cleans up what it shows.
  explicit LastingUpdate(Node* cleaned) {
    if (cleaned->isRunning() || !cleaned->getScheduler()->isUpdateScheduled(cleaned)) return;
    node = cleaned;
    node->unscheduleUpdate();
  }
  ~LastingUpdate() {
    if (node) node->scheduleUpdate();
  }
  LastingUpdate(const LastingUpdate&) = delete;

 private:
  RefPtr<Node> node;
};

}  // namespace engine
