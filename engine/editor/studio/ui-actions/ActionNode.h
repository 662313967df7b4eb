// The share of one widget in a UI action: its key frames, one list for each property. It turns them into actions that
// run side by side on the widget, or puts the widget into the state of a time. It does not keep the widget alive, and
// does nothing without one. Its ActionObject starts and stops it.
#pragma once
#include <array>

#include "engine/editor/studio/formats/JsonCursor.h"
#include "engine/editor/studio/ui-actions/ActionFrame.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"

namespace engine {
class Node;
class Sequence;
class Spawn;
}  // namespace engine

namespace studio {

class ActionNode : public engine::Ref {
 public:
  ActionNode();
  ~ActionNode() override;

  // ---- Reading an element of "actionnodelist"; its widget is looked for under the root ----
  void read(JsonCursor record, engine::Ref* root);
  void initWithDictionary(const kit::json::Value& record, engine::Ref* root) { read(record, root); }
  void initWithBinary(const BinaryJsonLoader* loader, const BinaryJsonNode* record, engine::Ref* root) {
    read({loader, record}, root);
  }

  // ---- Its widget ----
  virtual void initActionNodeFromRoot(engine::Ref* root);
  virtual engine::Node* getActionNode() const;
  bool hasLostWidget() const;  // it had one

  // ---- Time ----
  void setUnitTime(float seconds);  // of one frame index; stops what is playing
  int getFirstFrameIndex() const;
  int getLastFrameIndex() const;
  virtual bool updateActionToTimeLine(float time);  // whether the time lies within the key frames

  // ---- Playing ----
  virtual void playAction();
  virtual void stopAction();
  virtual bool isActionDoneOnce() const;  // also when there is nothing to play

 protected:
  virtual engine::Spawn* refreshActionProperty();
  virtual void runAction();
  virtual void easingToFrame(float duration, float part, ActionFrame* source, ActionFrame* destination);

 private:
  void readFrames(JsonCursor record);
  float secondsBetween(const ActionFrame* from, const ActionFrame* to) const;

  float unitTime = 0.1f;
  int actionTag = 0;
  engine::WeakPtr<engine::Node> widget;
  bool hadWidget = false;
  std::array<engine::Vector<ActionFrame*>, 5> frameLists;  // by ActionFrame::Kind, in the order of the file
  engine::RefPtr<engine::Spawn> spawn;                     // of all lists
  engine::RefPtr<engine::Sequence> sequence;               // the latest run of the spawn
};

}  // namespace studio
