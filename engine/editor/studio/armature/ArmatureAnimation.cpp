/*
 * Plays the movements of an armature, singly or as a list. A start sets the clock of the base
 * class and hands a track to the tween of each bone that has one; each step then moves the clock
 * first and the tweens after it. Events on the way are only queued, and reach the listeners once
 * the step is over, because a listener may start something else or drop the armature. The counter
 * in starts rises with each start and stop, which tells a running loop over bones or tweens that
 * it is out of date.
 */
#include "engine/editor/studio/armature/ArmatureAnimation.h"

#include <cmath>

#include "engine/editor/studio/armature/Armature.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/tellMistake.h"

using namespace engine;

namespace studio {

namespace {

template <class Event>
Event takeFirst(std::vector<Event>& queue) {  // a queue is short, and a vector keeps its room
  Event first = std::move(queue.front());
  queue.erase(queue.begin());
  return first;
}

}  // namespace

ArmatureAnimation* ArmatureAnimation::create(Armature* armature) { return make<ArmatureAnimation>(armature); }

ArmatureAnimation::ArmatureAnimation() = default;

ArmatureAnimation::~ArmatureAnimation() = default;

bool ArmatureAnimation::init(Armature* owner) {
  armature = owner;
  tweenList.clear();
  return true;
}

// ---- Playing ----

MovementData* ArmatureAnimation::findMovement(const std::string& name) const {
  MovementData* movement = animationData ? animationData->getMovement(name) : nullptr;
  if (!movement) tellMistake("ArmatureAnimation: there is no movement \"" + name + "\"");
  return movement;
}

// The pointer leads into movementNames, so it holds only until that list changes.
const std::string* ArmatureAnimation::findName(int index) const {
  if (animationData && index >= 0 && index < std::ssize(animationData->movementNames))
    return &animationData->movementNames[std::size_t(index)];
  tellMistake("ArmatureAnimation: there is no movement " + std::to_string(index));
  return nullptr;
}

void ArmatureAnimation::play(const std::string& name, int durationTo, int loop) {
  MovementData* movement = findMovement(name);
  // An unknown name changes nothing: what is playing goes on, and so does a list.
  if (!movement) return;
  onMovementList = false;
  start(movement, durationTo, loop);
}

void ArmatureAnimation::playWithIndex(int index, int durationTo, int loop) {
  if (const std::string* name = findName(index)) play(*name, durationTo, loop);
}

void ArmatureAnimation::playWithNames(const std::vector<std::string>& names, int durationTo, bool loop) {
  if (names.empty()) return tellMistake("ArmatureAnimation: the list of movements is empty");
  // All names are looked up before the first change, so one wrong name leaves the current movement
  // and list alone.
  for (const std::string& name : names)
    if (!findMovement(name)) return;
  movementList = names;
  movementIndex = 0;
  movementListDurationTo = durationTo;
  movementListLoop = loop;
  updateMovementList();
}

void ArmatureAnimation::playWithIndexes(const std::vector<int>& indexes, int durationTo, bool loop) {
  std::vector<std::string> names;
  for (int index : indexes) {
    const std::string* name = findName(index);
    if (!name) return;
    names.push_back(*name);
  }
  playWithNames(names, durationTo, loop);
}

void ArmatureAnimation::updateMovementList() {
  MovementData* movement = findMovement(movementList[movementIndex]);
  // With two entries and no loop, the first call leaves the index at 1 and the list goes on; the
  // second brings it back to 0, which ends the list with that entry. Entries are started with loop
  // 0, since one that repeats would hold up the next.
  movementIndex = (movementIndex + 1) % movementList.size();
  onMovementList = movement && (movementListLoop || movementIndex > 0);  // before listeners hear, who may end the list
  if (movement) start(movement, movementListDurationTo, 0);
}

void ArmatureAnimation::start(MovementData* movement, int durationTo, int loop) {
  const RefPtr<Ref> self(this);
  const RefPtr<Armature> figure = armature.get();
  if (!figure) return;
  const unsigned thisStart = ++starts;
  movementData = movement;
  movementID = movement->name;
  rawDuration = movement->duration;
  processScale = speedScale * movement->scale;
  // A durationTo of -1 and a negative loop both stand for the movement's own setting.
  if (durationTo == -1) durationTo = movement->durationTo;
  if (loop < 0) loop = movement->loop;
  // The length of a pass may differ from that of the key frames: a duration of 30 with a
  // durationTween of 60 plays 30 frames' worth of keys in 60.
  ProcessBase::play(durationTo, movement->durationTween ? movement->durationTween : rawDuration, loop,
                    movement->tweenEasing);

  tweenList.clear();
  const Vector<Bone*>& bones = figure->getBones();
  for (std::ptrdiff_t i = 0; i < bones.size() && starts == thisStart; ++i) {
    const RefPtr<Bone> bone = bones[i];
    const RefPtr<Tween> tween = bone->getTween();
    MovementBoneData* track = movement->getMovementBoneData(bone->getName());
    if (track && !track->frameList.empty()) {
      tweenList.pushBack(tween);
      track->duration = float(rawDuration);
      tween->setProcessScale(processScale);
      tween->play(track, durationTo, durationTween, loop, tweenEasing);
      if (Armature* child = bone->getChildArmature()) child->getAnimation()->setSpeedScale(processScale);
    } else if (!bone->isIgnoreMovementBoneData()) {
      bone->changeDisplayWithIndex(-1, false);
      tween->stop();
    }
  }
  // Shows the first pose at once and not a frame later. It also delivers events, so listeners may
  // run before play() returns.
  figure->update(0);
}

void ArmatureAnimation::gotoAndPlay(int frameIndex) {
  const RefPtr<Ref> self(this);
  if (!armature || !movementData || frameIndex < 0 || frameIndex >= movementData->duration) return;
  // Frame events are not queued during the jump. The former value is put back and not simply
  // false, as the call may come from a frame listener, for which events are off already.
  const bool ignored = std::exchange(ignoreFrameEvent, true);
  gotoFrame(frameIndex);
  for (Tween* tween : tweenList) tween->gotoAndPlay(frameIndex);
  armature->update(0);
  ignoreFrameEvent = ignored;
}

void ArmatureAnimation::gotoAndPause(int frameIndex) {
  const RefPtr<Ref> self(this);
  gotoAndPlay(frameIndex);
  pause();
}

void ArmatureAnimation::pause() {
  for (Tween* tween : tweenList) tween->pause();
  ProcessBase::pause();
}

void ArmatureAnimation::resume() {
  for (Tween* tween : tweenList) tween->resume();
  ProcessBase::resume();
}

void ArmatureAnimation::stop() {
  for (Tween* tween : tweenList) tween->stop();
  tweenList.clear();
  onMovementList = false;
  // Ends a loop in start() or step() that may be under way further up the stack.
  ++starts;
  ProcessBase::stop();
}

void ArmatureAnimation::update(float delta) {
  const RefPtr<Ref> self(this);
  step(delta);
  deliverEvents();
}

void ArmatureAnimation::step(float delta) {
  // Only the step in which the movement ends may move the list on, not later ones that find it
  // complete.
  const bool wasComplete = complete;
  ProcessBase::update(delta);
  const unsigned thisStart = starts;
  for (std::ptrdiff_t i = 0; i < tweenList.size() && starts == thisStart; ++i) {
    const RefPtr<Tween> tween = tweenList[i];
    tween->update(delta);
  }
  // Only now, or the entry that has ended would lose its last key frames.
  if (onMovementList && complete && !wasComplete) updateMovementList();
}

void ArmatureAnimation::updateHandler() {
  // Written as a negation so that a NaN returns here as well.
  if (!(currentPercent >= 1)) return;
  if (loopType == SINGLE_FRAME || loopType == ANIMATION_MAX) {
    finish();
    movementEvent(MovementEventType::COMPLETE);
  } else if (loopType == ANIMATION_NO_LOOP) {
    loopType = ANIMATION_MAX;
    // The time beyond the blend is carried over in frames. With nextFrameIndex 10, durationTween
    // 40 and a percentage of 1.2, two frames are left over, which makes 0.05 of the pass. So
    // nextFrameIndex must keep the old length until this is worked out.
    currentFrame = (currentPercent - 1) * float(nextFrameIndex);
    currentPercent = currentFrame / float(durationTween);
    nextFrameIndex = durationTween;
    movementEvent(MovementEventType::START);
  } else if (loopType == ANIMATION_TO_LOOP_FRONT) {
    loopType = ANIMATION_LOOP_FRONT;
    currentPercent = std::fmod(currentPercent, 1.0f);
    // At least one frame, so that a movement of no length does not give a pass of zero.
    nextFrameIndex = std::max(durationTween, 1);
    movementEvent(MovementEventType::START);
  } else {
    movementEvent(MovementEventType::LOOP_COMPLETE);
  }
}

// ---- Speed ----

void ArmatureAnimation::setSpeedScale(float scale) {
  if (speedScale == scale) return;
  speedScale = scale;
  processScale = movementData ? scale * movementData->scale : scale;
  if (!armature) return;
  for (Bone* bone : armature->getBones()) {
    bone->getTween()->setProcessScale(processScale);
    // The product becomes the speed scale of the nested armature, so speeds multiply inwards: 2
    // here with a movement scale of 1.5 gives 3, and a nested movement with scale 0.5 runs at 1.5.
    if (Armature* child = bone->getChildArmature()) child->getAnimation()->setSpeedScale(processScale);
  }
}

// ---- Events ----

void ArmatureAnimation::movementEvent(MovementEventType type) {
  if (movementEventListener) movementEventQueue.push_back({type, movementID});
}

void ArmatureAnimation::frameEvent(Bone* bone, const std::string& name, int originFrameIndex, int currentFrameIndex) {
  if (frameEventListener && !ignoreFrameEvent)
    frameEventQueue.push_back({bone, name, originFrameIndex, currentFrameIndex});
}

void ArmatureAnimation::deliverEvents() {
  // Most frames could end here, without the cost of holding the armature.
  if (frameEventQueue.empty() && movementEventQueue.empty()) return;
  // Until the end of the frame, so that a script which removes it may still speak to it.
  if (armature) {
    armature->retain();
    armature->autorelease();
  }
  while (!frameEventQueue.empty()) {
    // Out of the queue before the listener runs: a play() in it comes back to this method through
    // the armature's update(0), and would deliver the same event again.
    const FrameEvent event = takeFirst(frameEventQueue);
    const RefPtr<Bone> bone = event.bone.get();
    // A copy, as the listener may replace itself while it runs.
    const FrameListener listener = frameEventListener;
    // Nothing is added to this queue while a frame listener runs, or one that restarts its
    // movement could keep the loop going for ever.
    const bool ignored = std::exchange(ignoreFrameEvent, true);
    if (listener && bone) listener(bone, event.frameEventName, event.originFrameIndex, event.currentFrameIndex);
    ignoreFrameEvent = ignored;
  }
  while (!movementEventQueue.empty()) {
    const MovementEvent event = takeFirst(movementEventQueue);
    const MovementListener listener = movementEventListener;
    if (listener && armature) listener(armature, event.movementType, event.movementID);
  }
}

}  // namespace studio
