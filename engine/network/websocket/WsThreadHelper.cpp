#include "engine/network/websocket/WsThreadHelper.h"

#include "engine/director/Director.h"
#include "engine/foundation/time/Scheduler.h"

namespace engine::network {

void WsThreadHelper::startThread(WebSocket& owner, const WsAddress& address) {
  socket = &owner;
  connection = std::make_shared<WsConnection>(address);
  worker = Worker::start(nullptr, [connection = connection](Worker& thread) { connection->threadBody(thread); });
  if (worker) Director::getInstance()->getScheduler()->scheduleUpdate(this, 0, false);  // ends with this object
}

void WsThreadHelper::stop() {
  socket = nullptr;
  Worker::cancel(worker);
}

void WsThreadHelper::update(float) {
  const RefPtr<WsThreadHelper> kept = this;
  const auto message = connection->takeForMainThread();
  if (message && socket) socket->onMainThreadMessage(*message);
}

}  // namespace engine::network
