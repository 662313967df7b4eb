// Plays an animation of the editor over a tree of nodes, at 60 frames a second whatever the display does:
//   ActionTimeline* action = CSLoader::createTimeline("hero.csb");
//   root->runAction(action);                   // its timelines find their nodes by their action tags
//   action->gotoFrameAndPlay(0, 30, false);
// It is never done, and stays with its node until it is stopped. Its callbacks may start the next clip.
#pragma once
#include <functional>
#include <map>

#include "engine/editor/studio/timeline/Timeline.h"
#include "engine/scene/core/Action.h"

namespace studio::timeline {

class ActionTimeline : public engine::Action {
 public:
  static ActionTimeline* create();
  virtual bool init() { return true; }
  ActionTimeline* clone() const override;  // duration, speed and timelines, those in the order of their tags

  // ---- Playing ----
  virtual void gotoFrameAndPlay(int start) { gotoFrameAndPlay(start, true); }  // up to the duration, in a loop
  virtual void gotoFrameAndPlay(int start, bool loop) { gotoFrameAndPlay(start, duration, loop); }
  virtual void gotoFrameAndPlay(int start, int end, bool loop) { gotoFrameAndPlay(start, end, start, loop); }
  virtual void gotoFrameAndPlay(int start, int end, int current, bool loop);  // the first round begins at `current`
  virtual void gotoFrameAndPause(int start);
  virtual void pause() { playing = false; }
  virtual void resume() { playing = true; }
  virtual bool isPlaying() const { return playing; }

  // ---- Time ----
  virtual void setTimeSpeed(float speed) { timeSpeed = speed; }  // 1 is 60 frames a second; to stand still, pause
  virtual float getTimeSpeed() const { return timeSpeed; }
  virtual void setDuration(int frames) { duration = frames; }  // with 0 it does not play
  virtual int getDuration() const { return duration; }
  virtual int getStartFrame() const { return startFrame; }
  virtual int getEndFrame() const { return endFrame; }
  virtual void setCurrentFrame(int frame);                      // shows with the next step; only between start and end
  virtual int getCurrentFrame() const { return currentFrame; }  // may lie behind the end frame

  // ---- Timelines ----
  virtual void addTimeline(Timeline* timeline);  // it finds its node, by its action tag, when the action is run
  virtual void removeTimeline(Timeline* timeline);
  virtual const engine::Vector<Timeline*>& getTimelines() const { return timelineList; }

  // ---- Callbacks ----
  void setFrameEventCallFunc(std::function<void(Frame*)> callback) { frameEventCallback = std::move(callback); }
  void clearFrameEventCallFunc() { frameEventCallback = nullptr; }
  void setLastFrameCallFunc(std::function<void()> callback) { lastFrameCallback = std::move(callback); }
  void clearLastFrameCallFunc() { lastFrameCallback = nullptr; }
  virtual void emitFrameEvent(Frame* frame);

  // ---- As an action ----
  void startWithTarget(engine::Node* node) override;  // takes the node's tag as its own
  void step(float seconds) override;
  bool isDone() const override { return false; }
  static void foreachNodeDescendant(engine::Node* node, const std::function<void(engine::Node*)>& function);

 protected:
  virtual void gotoFrame(int frame);  // nothing without a target
  virtual void stepToFrame(int frame);

 private:
  void setPlayhead(int frame);
  void moveTimelines(void (Timeline::*move)(int), int frame);
  bool reportEnd();
  bool isBeingRun() const;

  std::map<int, engine::Vector<Timeline*>> timelineMap;  // by action tag
  engine::Vector<Timeline*> timelineList;                // in the order in which they were added
  int duration = 0;
  double time = 0;
  float timeSpeed = 1;
  bool playing = false;
  int currentFrame = 0;
  int startFrame = 0;
  int endFrame = 0;
  bool loop = false;
  std::function<void(Frame*)> frameEventCallback;
  std::function<void()> lastFrameCallback;

  // ---- By these a step learns what its callbacks did ----
  unsigned jumps = 0;
  unsigned removals = 0;
  bool endIsReported = false;  // and its callback paused: when play goes on, it is not called again for this pass
};

}  // namespace studio::timeline
