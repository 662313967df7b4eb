// What a game object of a scene file shows: a sprite, a tile map, a particle system, an armature or the widgets of a UI
// file. The component owns that node, and makes it a child of its owner for as long as it is attached.
#pragma once
#include "engine/scene/core/Component.h"

namespace studio {

class ComRender : public engine::Component {
 public:
  static ComRender* create();
  static ComRender* create(engine::Node* node, const char* name);
  static engine::Ref* createInstance() { return create(); }
  ComRender();
  ~ComRender() override;
  void onEnter() override;
  void onExit() override;
  bool serialize(void* serData) override;

  virtual void setNode(engine::Node* node);  // does not change the children of an owner
  virtual engine::Node* getNode() const;

 private:
  engine::RefPtr<engine::Node> renderNode;
};

}  // namespace studio
