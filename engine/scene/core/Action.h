// Changes a node over time: run it with Node::runAction. The action manager starts it, steps it once a frame and drops
// it when it is done. Most actions derive from ActionInterval (takes its time) or ActionInstant (done in one step) and
// only override update(), clone() and reverse().
#pragma once
#include <string>

#include "engine/foundation/base/Clonable.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Node;

class Action : public Ref, public Clonable {
 public:
  Action();
  ~Action() override;

  virtual std::string description() const;
  Action* clone() const override { return nullptr; }   // the same parameters, not started
  virtual Action* reverse() const { return nullptr; }  // null where there is no way back
  virtual bool isDone() const { return true; }
  virtual void startWithTarget(Node* node);
  virtual void stop();                                          // it is done
  virtual void dropped() {}                                     // it was removed before its end, and is not stopped
  virtual void step(float) {}                                   // seconds since the last frame
  virtual void update(float) {}                                 // the state at a time from 0 to 1
  virtual bool contains(const Action*) const { return false; }  // what it is made of, at any depth

  Node* getTarget() const;  // null once the node is gone
  void setTarget(Node* node);
  Node* getOriginalTarget() const;  // stays after stop()
  void setOriginalTarget(Node* node);
  int getTag() const { return tag; }  // -1: none
  void setTag(int value) { tag = value; }

 protected:
  // Null before the start, after stop() and once the node is gone; scripts may call update() at any of these times.
  WeakPtr<Node> target;
  WeakPtr<Node> originalTarget;  // stays after stop()

 private:
  int tag = -1;
};

}  // namespace engine
