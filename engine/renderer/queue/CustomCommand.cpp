#include "engine/renderer/queue/CustomCommand.h"

namespace engine {

void CustomCommand::execute() {
  auto running = func;  // the function may end this command, or give it another function
  if (running) running();
}

}  // namespace engine
