// A queue within the queue: what is added between pushGroup and popGroup is drawn at the group's place, whatever its
// global order is outside. What its commands load into the director's matrices is gone behind it.
//   group.init(globalOrder);
//   renderer->addCommand(&group);
//   renderer->pushGroup(group.getQueueId());
//   … visit the children …
//   renderer->popGroup();
#pragma once
#include <limits>

#include "engine/renderer/queue/RenderCommand.h"

namespace engine {

class GroupCommand : public RenderCommand {
 public:
  // Global orders for commands that set the group up and take it down: around all others in it.
  static constexpr float FIRST = -std::numeric_limits<float>::infinity();
  static constexpr float LAST = std::numeric_limits<float>::infinity();

  GroupCommand() : RenderCommand(Type::GROUP) {}
  void init(float globalOrder);  // takes an empty queue, which is the group's until the next rendering ends
  int getQueueId() const { return queueId; }

 protected:
  std::unique_ptr<RenderCommand> copy() const override { return std::make_unique<GroupCommand>(*this); }

 private:
  int queueId = 0;  // 0, the root, until init
};

}  // namespace engine
