// What a script loads scene-builder documents with: it hands out readers, is the owner of what it reads, and connects
// script functions with the menu items and controls of a document. It need not stand in a scene.
#pragma once
#include "engine/scene/layer/Layer.h"
#include "engine/scripting/runtime/Handler.h"

namespace scenebuilder {
class CCBReader;
}

namespace engine {

class CCBProxy : public Layer {
 public:
  static CCBProxy* create();

  scenebuilder::CCBReader* createCCBReader();  // with the shared loaders
  Node* readCCBFromFile(const std::string& file, scenebuilder::CCBReader* reader, bool asOwner = true);
  const char* getNodeTypeName(Node* node);  // "cc.Sprite"; "No Support" for a class that it does not know
  // A menu item calls it when it is tapped, a control at each of the events. Nothing happens to other nodes.
  void setCallback(Node* node, const script::Handler& handler, int controlEvents);
};

}  // namespace engine
