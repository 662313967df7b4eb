// The action tag of a node, by which timelines find it. Every node that is read from an editor file has one as its
// user object; a node made by hand gets one with setUserObject(ActionTimelineData::create(tag)).
#pragma once
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/make.h"

namespace studio::timeline {

class ActionTimelineData : public engine::Ref {
 public:
  static ActionTimelineData* create(int tag) { return engine::make<ActionTimelineData>(tag); }
  virtual bool init(int tag) {
    actionTag = tag;
    return true;
  }

  virtual void setActionTag(int tag) { actionTag = tag; }
  virtual int getActionTag() const { return actionTag; }

 private:
  int actionTag = 0;
};

}  // namespace studio::timeline
