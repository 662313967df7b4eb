// A key frame: the value that one property of a node has from a frame number on. Its timeline enters it when the
// playhead comes into its span, and then applies how far the playhead is on its way to the next one. The kinds are in
// KeyFrames.h.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/scene/core/Node.h"

namespace studio::timeline {

class Timeline;

class Frame : public engine::Ref {
 public:
  virtual Frame* clone() const = 0;  // without node and timeline

  // ---- Settings ----
  virtual void setFrameIndex(unsigned index) { frameIndex = index; }
  virtual unsigned getFrameIndex() const { return frameIndex; }
  virtual void setTimeline(Timeline* value);
  virtual Timeline* getTimeline() const;
  virtual void setNode(engine::Node* value) { node = value; }
  virtual engine::Node* getNode() const { return node; }
  virtual void setTween(bool value) { tween = value; }
  virtual bool isTween() const { return tween; }
  virtual bool isEnterWhenPassed() const { return enterWhenPassed; }  // a step that jumps over it still enters it

  // ---- Playing ----
  virtual void onEnter(Frame* next, int currentFrame) = 0;  // `next` is the frame itself where none follows
  virtual void apply(float /*percent*/) {}                  // from 0 to 1

 protected:
  virtual void emitEvent();  // to the callback of its timeline's action
  virtual void cloneProperty(const Frame* from);

  unsigned frameIndex = 0;
  bool tween = true;
  bool enterWhenPassed = false;
  engine::WeakPtr<engine::Node> node;
  engine::WeakPtr<Timeline> timeline;
};

}  // namespace studio::timeline
