// Gets each finger on its own, and only hears on from those that onTouchBegan claimed by answering true.
#pragma once
#include "engine/events/EventListenerTouch.h"
#include "engine/events/Touch.h"
#include "engine/foundation/base/Vector.h"

namespace engine {

class EventListenerTouchOneByOne : public EventListenerTouch {
 public:
  static inline const std::string LISTENER_ID = "__cc_touch_one_by_one";

  static EventListenerTouchOneByOne* create();
  bool init();
  bool checkAvailable() const override { return bool(onTouchBegan); }
  EventListenerTouchOneByOne* clone() const override;

  std::function<bool(Touch*, Event*)> onTouchBegan;
  std::function<void(Touch*, Event*)> onTouchMoved;
  std::function<void(Touch*, Event*)> onTouchEnded;
  std::function<void(Touch*, Event*)> onTouchCancelled;

  // A swallowed touch reaches no listener after the one that claimed it.
  void setSwallowTouches(bool value) { needSwallow = value; }
  bool isSwallowTouches() const { return needSwallow; }

 private:
  friend class EventDispatcher;
  Vector<Touch*> claimedTouches;
  bool needSwallow = false;
};

}  // namespace engine
