/*
 * Starts the command and takes a queue from the renderer at each init.
 */
#include "engine/renderer/queue/GroupCommand.h"

#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"

namespace engine {

void GroupCommand::init(float globalOrder) {
  start(globalOrder);
  queueId = Director::getInstance()->getRenderer()->takeQueue();
}

}  // namespace engine
