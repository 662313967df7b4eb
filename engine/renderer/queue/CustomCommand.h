// Calls a function when its turn comes: for nodes that do their own GL drawing (see drawVertices.h).
//   command.init(globalOrder);
//   command.func = [this] { onDraw(); };      // up to two pointers captured: nothing is allocated
//   renderer->addCommand(&command);
#pragma once
#include <functional>

#include "engine/renderer/queue/RenderCommand.h"

namespace engine {

class CustomCommand : public RenderCommand {
 public:
  CustomCommand() : RenderCommand(Type::CUSTOM) {}
  void init(float globalOrder) { start(globalOrder); }
  void execute() override;

  std::function<void()> func;  // set it after init

 protected:
  std::unique_ptr<RenderCommand> copy() const override { return std::make_unique<CustomCommand>(*this); }
};

}  // namespace engine
