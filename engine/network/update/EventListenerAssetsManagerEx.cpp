#include "engine/network/update/EventListenerAssetsManagerEx.h"

#include "engine/foundation/base/make.h"

namespace engine::extension {

EventListenerAssetsManagerEx* EventListenerAssetsManagerEx::create(AssetsManagerEx* manager, const Callback& callback) {
  return make<EventListenerAssetsManagerEx>(manager, callback);
}

bool EventListenerAssetsManagerEx::init(AssetsManagerEx* newManager, const Callback& callback) {
  manager = newManager;
  onUpdateEvent = callback;
  return EventListenerCustom::init(AssetsManagerEx::eventNameOf(newManager), [this](EventCustom* event) {
    onUpdateEvent(dynamic_cast<EventAssetsManagerEx*>(event));
  });
}

bool EventListenerAssetsManagerEx::checkAvailable() const {
  return EventListenerCustom::checkAvailable() && manager && onUpdateEvent;
}

EventListenerAssetsManagerEx* EventListenerAssetsManagerEx::clone() const { return create(manager, onUpdateEvent); }

}  // namespace engine::extension
