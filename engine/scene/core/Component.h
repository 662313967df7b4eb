// A named piece of behaviour that is attached to a node with Node::addComponent. Its update() runs with the node's own.
#pragma once
#include <string>

#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Node;

class Component : public Ref {
 public:
  static Component* create();
  Component();
  ~Component() override;
  virtual bool init() { return true; }
  virtual void onEnter();  // it was attached
  virtual void onExit();   // it is taken away
  virtual void update(float delta);
  virtual bool serialize(void*) { return true; }

  virtual bool isEnabled() const { return enabled; }
  virtual void setEnabled(bool value) { enabled = value; }  // for subclasses to look at
  const std::string& getName() const { return name; }
  void setName(const std::string& value) { name = value; }
  Node* getOwner() const;
  void setOwner(Node* node);

 protected:
  WeakPtr<Node> owner;  // null once it is taken away
  std::string name;
  bool enabled = true;

 private:
  void tellScript(int action);
};

}  // namespace engine
