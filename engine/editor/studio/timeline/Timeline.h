// The key frames of one property of one node, in the order of their frame numbers; it never sorts them. It turns a
// frame number into changes of the node, by a jump, or by a step, which also fires the events that it passes. An
// ActionTimeline owns it, gives it its node and moves it.
#pragma once
#include <cstdint>

#include "engine/editor/studio/timeline/Frame.h"
#include "engine/foundation/base/Vector.h"

namespace studio::timeline {

class ActionTimeline;

class Timeline : public engine::Ref {
 public:
  static Timeline* create();
  virtual Timeline* clone() const;  // the tag and the frames

  // ---- Playing. A negative frame number lies behind the last key frame ----
  virtual void gotoFrame(int frameNumber);
  virtual void stepToFrame(int frameNumber);  // always forwards: to go back, it goes round by the last key frame

  // ---- Key frames ----
  virtual const engine::Vector<Frame*>& getFrames() const { return frames; }
  virtual void addFrame(Frame* frame);  // in the order of their indexes; it has no node until the next setNode
  virtual void insertFrame(Frame* frame, int position);  // positions count from 0
  virtual void removeFrame(Frame* frame);

  // ---- What it belongs to ----
  virtual void setActionTag(int tag) { actionTag = tag; }
  virtual int getActionTag() const { return actionTag; }
  virtual void setNode(engine::Node* value);  // with another node it starts afresh
  virtual engine::Node* getNode() const { return node; }
  virtual void setActionTimeline(ActionTimeline* action);
  virtual ActionTimeline* getActionTimeline() const;

 private:
  using Number = std::int64_t;  // of a frame: unsigned, and room for differences

  // These two are false when an event's callback has moved or changed the timeline, which is then left as it is.
  bool binarySearchKeyFrame(Number number);
  bool updateCurrentKeyFrame(Number number);
  void apply(Number number);

  Number indexAt(std::ptrdiff_t position) const { return frames[position]->getFrameIndex(); }
  std::ptrdiff_t search(Number number) const;
  void standAt(std::ptrdiff_t position);
  bool enter(Number number);
  void framesChanged();
  void findPlaceAgain();

  // ---- Where the playhead stands ----
  Frame* currentKeyFrame = nullptr;  // one of `frames`; null before the first move
  Number currentKeyFrameIndex = 0;   // where its span begins; 0 before the first key frame
  Number betweenDuration = 0;        // the length of the span; 0 at the last key frame
  Number reached = 0;
  unsigned moves = 0;            // counts all that a callback can do to a move under way
  bool placeIsLost = false;      // the frames have changed under the playhead
  std::ptrdiff_t fromIndex = 0;  // its position in `frames`; -1 before the first
  std::ptrdiff_t toIndex = 0;    // the position that a step reaches next

  engine::Vector<Frame*> frames;
  int actionTag = 0;
  engine::WeakPtr<ActionTimeline> actionTimeline;
  engine::WeakPtr<engine::Node> node;
};

}  // namespace studio::timeline
