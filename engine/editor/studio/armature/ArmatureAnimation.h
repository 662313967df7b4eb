// Plays the movements of one armature: armature->getAnimation()->play("walk"). It keeps a clock of its own for the
// events of the movement, and starts a tween for every bone that has a track.
// Events wait until the armature's step is over; a listener may then play, stop or remove whatever it likes.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/editor/studio/armature/Tween.h"

namespace studio {

class Armature;

enum class MovementEventType {
  START,         // the blend into the movement is over
  COMPLETE,      // a movement that plays once has ended
  LOOP_COMPLETE  // a round of one that repeats has ended
};

class ArmatureAnimation : public ProcessBase {
 public:
  using MovementListener = std::function<void(Armature*, MovementEventType, const std::string& movementID)>;
  using FrameListener =
      std::function<void(Bone*, const std::string& name, int originFrameIndex, int currentFrameIndex)>;

  static ArmatureAnimation* create(Armature* armature);
  ArmatureAnimation();
  ~ArmatureAnimation() override;
  bool init(Armature* armature);

  // ---- Playing. An unknown name or index, and an empty list, are logged and change nothing ----
  // `durationTo` is the frames of the blend, and `loop` 0 or 1; -1 takes what the movement says.
  void play(const std::string& name, int durationTo = -1, int loop = -1);
  void playWithIndex(int index, int durationTo = -1, int loop = -1);  // from 0, in the order of the file
  void playByIndex(int index, int durationTo = -1, int loop = -1) { playWithIndex(index, durationTo, loop); }
  // One after the other, each once; `loop` repeats the list.
  void playWithNames(const std::vector<std::string>& names, int durationTo = -1, bool loop = true);
  void playWithIndexes(const std::vector<int>& indexes, int durationTo = -1, bool loop = true);
  void gotoAndPlay(int frameIndex);  // of the movement that was started last; raises no frame events
  void gotoAndPause(int frameIndex);
  void pause() override;
  void resume() override;
  void stop() override;
  void update(float delta) override;

  // ---- Speed, also of nested armatures ----
  void setSpeedScale(float scale);
  float getSpeedScale() const { return speedScale; }
  void setAnimationScale(float scale) { setSpeedScale(scale); }
  float getAnimationScale() const { return speedScale; }
  void setAnimationInternal(float) {}  // has nothing to do: a frame is always 1/60 second

  // ---- Data ----
  void setAnimationData(AnimationData* data) { animationData = data; }
  AnimationData* getAnimationData() const { return animationData; }
  void setUserObject(engine::Ref* object) { userObject = object; }
  engine::Ref* getUserObject() const { return userObject; }
  std::ptrdiff_t getMovementCount() const { return animationData ? animationData->getMovementCount() : 0; }
  std::string getCurrentMovementID() const { return complete ? "" : movementID; }  // empty when it is over

  // ---- Events: those of a step's key frames come before those of its movement ----
  void setMovementEventCallFunc(MovementListener listener) { movementEventListener = std::move(listener); }
  void setFrameEventCallFunc(FrameListener listener) { frameEventListener = std::move(listener); }

  // ---- For the armature, its bones and their tweens ----
  void step(float delta);  // the two halves of update(), between which the armature poses its bones
  void deliverEvents();
  void frameEvent(Bone* bone, const std::string& name, int originFrameIndex, int currentFrameIndex);
  void removeTween(Tween* tween) { tweenList.eraseObject(tween); }

 private:
  struct MovementEvent {
    MovementEventType movementType;
    std::string movementID;
  };
  struct FrameEvent {
    engine::WeakPtr<Bone> bone;
    std::string frameEventName;
    int originFrameIndex, currentFrameIndex;
  };

  MovementData* findMovement(const std::string& name) const;  // both log when they answer null
  const std::string* findName(int index) const;
  void start(MovementData* movement, int durationTo, int loop);
  void updateMovementList();
  void updateHandler() override;
  void movementEvent(MovementEventType type);

  engine::WeakPtr<Armature> armature;
  engine::RefPtr<AnimationData> animationData;
  engine::RefPtr<MovementData> movementData;  // the one that was started last
  std::string movementID;
  engine::Vector<Tween*> tweenList;
  unsigned starts = 0;  // tells a walk over tweens that a nested armature's listener has started another movement
  float speedScale = 1;
  engine::RefPtr<engine::Ref> userObject;

  std::vector<std::string> movementList;
  std::size_t movementIndex = 0;  // of the next entry
  int movementListDurationTo = -1;
  bool onMovementList = false;
  bool movementListLoop = false;

  bool ignoreFrameEvent = false;
  std::vector<FrameEvent> frameEventQueue;
  std::vector<MovementEvent> movementEventQueue;
  MovementListener movementEventListener;
  FrameListener frameEventListener;
};

}  // namespace studio
