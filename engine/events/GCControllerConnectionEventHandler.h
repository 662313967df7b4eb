// Tells a game of controllers that are plugged in and pulled out, until destroyInstance(). It dispatches no events.
//   GCControllerConnectionEventHandler::getInstance()->observerConnection(joined, left);
#pragma once
#include <functional>
#include <memory>

#include "engine/foundation/base/Singleton.h"
#include "kit/controllers.h"

namespace engine {

class GCControllerConnectionEventHandler : public Singleton<GCControllerConnectionEventHandler> {
 public:
  using Block = std::function<void(const kit::GameController&)>;

  void observerConnection(Block connection, Block disconnection);  // in place of those before; each may be empty
  void onControllerConnected(const kit::GameController& controller);
  void onControllerDisconnected(const kit::GameController& controller);

  Block connectionBlock, disconnectionBlock;

 private:
  std::shared_ptr<void> observation;
};

}  // namespace engine
