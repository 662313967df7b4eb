// Plays an Animation3D, or a range of it, on a Sprite3D:
//   sprite->runAction(RepeatForever::create(Animate3D::create(Animation3D::create("robot.c3t", "walk"))));
// One that starts while others play takes over from them within getTransitionTime(). On a node without bones it only
// takes its time.
#pragma once
#include <cmath>
#include <optional>
#include <vector>

#include "engine/3d/Animation3D.h"
#include "engine/scene/core/ActionInterval.h"

namespace engine {

class Bone3D;
class Sprite3D;

class Animate3D : public ActionInterval {
 public:
  enum class State { FADE_IN, FADE_OUT, RUNNING };

  static Animate3D* create(Animation3D* animation);  // without one: null, and for a script an error
  // In seconds. Of a range, what lies within the animation is played.
  static Animate3D* create(Animation3D* animation, float fromTime, float duration);
  static Animate3D* createWithFrames(Animation3D* animation, int startFrame, int endFrame, float frameRate = 30);
  ~Animate3D() override;
  Animate3D* clone() const override;
  Animate3D* reverse() const override;

  // ---- Speed and weight ----
  float getSpeed() const { return playsReverse ? -speed : speed; }
  void setSpeed(float value);  // below 0: backwards. Inside a sequence only that counts
  float getWeight() const { return weight; }
  // Against others on the same bones; a start or a fade sets it.
  void setWeight(float value) { weight = std::abs(value); }
  State getState() const { return state; }
  static float getTransitionTime() { return 0.1f; }  // seconds of the action's own time

  void startWithTarget(Node* node) override;
  void step(float delta) override;
  void update(float time) override;

 private:
  friend class CrossFade;
  Animate3D();
  void enter(State state);
  void advanceFade(float time);
  void post(float fraction);

  RefPtr<Animation3D> animation;
  float start = 0, length = 1;  // fractions of the animation
  float speed = 1;              // never below 0
  bool playsReverse = false;
  float weight = 1;

  struct Track {
    RefPtr<Bone3D> bone;
    const Animation3D::BoneCurves* curves;
  };
  WeakPtr<Sprite3D> sprite;  // of the last start; null for any other node
  std::vector<Track> tracks;

  State state = State::RUNNING;
  float fadeFrom = 0;             // the weight when the fade began
  float fadeSeconds = 0;          // since then
  bool fadeCounts = false;        // from the first update beyond the time 0
  std::optional<float> lastTime;  // of the last update since the start
  unsigned lastFrame = 0;         // in which that was
};

}  // namespace engine
