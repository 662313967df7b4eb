#include "engine/events/GCControllerConnectionEventHandler.h"

namespace engine {

void GCControllerConnectionEventHandler::observerConnection(Block connection, Block disconnection) {
  connectionBlock = std::move(connection);
  disconnectionBlock = std::move(disconnection);
  observation = kit::observeControllers([this](const kit::ControllerNotice& notice) {
    notice.connected ? onControllerConnected(notice.controller) : onControllerDisconnected(notice.controller);
  });
}

void GCControllerConnectionEventHandler::onControllerConnected(const kit::GameController& controller) {
  if (const Block block = connectionBlock) block(controller);  // a copy: it may end this observer
}

void GCControllerConnectionEventHandler::onControllerDisconnected(const kit::GameController& controller) {
  if (const Block block = disconnectionBlock) block(controller);
}

}  // namespace engine
