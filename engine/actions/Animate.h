// Plays an Animation on a sprite. Frames that carry user information are announced by the custom event
// "CCAnimationFrameDisplayedNotification", whose data is an AnimationFrame::DisplayedEventInfo.
#pragma once
#include <vector>

#include "engine/actions/Created.h"
#include "engine/scene/sprite/Animation.h"

namespace engine {

class EventCustom;
class SpriteFrame;

class Animate : public Created<Animate, ActionInterval> {
 public:
  static Animate* create(Animation* animation);  // null without one
  Animate();
  ~Animate() override;
  Animation* getAnimation() const { return animation; }
  void setAnimation(Animation* value) { animation = value; }  // keeps duration and times

  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;
  void stop() override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(animation); }
  bool ready();

 private:
  void announce(const AnimationFrame& frame);

  Inner<Animation> animation;
  std::vector<float> starts;  // of each frame, as a share of one pass
  std::size_t next = 0;       // the first frame not yet shown in this pass
  unsigned passes = 0;        // begun after the first
  RefPtr<SpriteFrame> original;
  RefPtr<EventCustom> event;
  AnimationFrame::DisplayedEventInfo shown;
};

}  // namespace engine
