// Gets the events of one AssetsManagerEx, which it does not keep alive. The caller adds it to the event dispatcher.
#pragma once
#include "engine/events/EventListenerCustom.h"
#include "engine/network/update/AssetsManagerEx.h"

namespace engine::extension {

class EventListenerAssetsManagerEx : public EventListenerCustom {
 public:
  using Callback = std::function<void(EventAssetsManagerEx*)>;  // null for an event of another class with that name

  static EventListenerAssetsManagerEx* create(AssetsManagerEx* manager, const Callback& callback);
  bool init(AssetsManagerEx* manager, const Callback& callback);
  bool checkAvailable() const override;
  EventListenerAssetsManagerEx* clone() const override;

 private:
  Callback onUpdateEvent;
  WeakPtr<AssetsManagerEx> manager;
};

}  // namespace engine::extension
