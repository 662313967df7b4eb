// What a game's C++ classes implement to be connected with a document that no script controls. The reader asks the
// object that the document names (its root, its owner or the node) first, and then the one that it was made with.
#pragma once
#include "engine/extensions/Invocation.h"

namespace engine {
class Node;
class Value;
}  // namespace engine

namespace scenebuilder {

class NodeLoader;

// Member functions of the target: MenuItemHandler(&Title::play). Null: the name is not known.
using MenuItemHandler = void (engine::Ref::*)(engine::Ref* sender);
using CallFuncHandler = void (engine::Ref::*)(engine::Node* sender);
using engine::extension::ControlHandler;

class CCBMemberVariableAssigner {
 public:
  virtual ~CCBMemberVariableAssigner() = default;
  // True when it took the node or the value.
  virtual bool assignMemberVariable(engine::Ref* target, const char* name, engine::Node* node) = 0;
  virtual bool assignCustomProperty(engine::Ref*, const char* /*name*/, const engine::Value&) { return false; }
};

class CCBSelectorResolver {
 public:
  virtual ~CCBSelectorResolver() = default;
  virtual MenuItemHandler resolveMenuItemSelector(engine::Ref*, const char* /*name*/) { return nullptr; }
  virtual CallFuncHandler resolveCallFuncSelector(engine::Ref*, const char* /*name*/) { return nullptr; }
  virtual ControlHandler resolveControlSelector(engine::Ref*, const char* /*name*/) { return nullptr; }
};

class NodeLoaderListener {
 public:
  virtual ~NodeLoaderListener() = default;
  virtual void nodeLoaded(engine::Node* node, NodeLoader* loader) = 0;  // with all its children
};

enum class TargetType { NONE, DOCUMENT_ROOT, OWNER };  // of an outlet or a callback

}  // namespace scenebuilder
