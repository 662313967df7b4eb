// The base for a game's own logic on a game object: attaching it turns on its owner's update, and so that of all its
// components. A derived class overrides update() and the handlers of InputDelegate.
#pragma once
#include "engine/editor/studio/scenes/InputDelegate.h"
#include "engine/scene/core/Component.h"

namespace studio {

class ComController : public engine::Component, public InputDelegate {
 public:
  static ComController* create();
  static engine::Ref* createInstance() { return create(); }
  ComController() { name = "CCComController"; }
  void onEnter() override;
};

}  // namespace studio
