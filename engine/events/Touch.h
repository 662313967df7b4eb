// One finger on the screen, from the moment it goes down until it is lifted. Keep it no longer than that, or retain it.
#pragma once
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class EventDispatcher;
class EventListenerTouch;

class Touch : public Ref {
 public:
  int getID() const { return id; }
  void setTouchInfo(int id, float x, float y);  // in view coordinates

  // ---- In the scene: the origin at the lower left ----
  Vec2 getLocation() const;
  Vec2 getPreviousLocation() const;
  Vec2 getStartLocation() const;
  Vec2 getDelta() const;

  // ---- In the view: design units, the origin at the upper left ----
  const Vec2& getLocationInView() const { return point; }
  const Vec2& getPreviousLocationInView() const { return prevPoint; }
  const Vec2& getStartLocationInView() const { return startPoint; }

 private:
  friend class EventDispatcher;
  struct Hearer {
    WeakPtr<EventListenerTouch> listener;
    bool leftItself;  // its own callback keeps it from hearing the end
    bool operator==(const EventListenerTouch* other) const;
  };

  int id = 0;
  bool swallowed = false;  // as it went down, by a listener that may be gone since
  bool startPointCaptured = false;
  Vec2 startPoint, point, prevPoint;
  std::vector<Hearer> hearers;  // heard it go down, and not yet how it ended
};

}  // namespace engine
