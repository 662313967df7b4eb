// Builds the scene of a scene file, ".json" or binary ".csb": a tree of game objects, which are plain nodes with
// components, and then hands the file's triggers to TriggerMng. A file that is refused gives null; that, and every
// object or component that is left out, is a log line. Node files are read by CSLoader, UI files by GUIReader.
#pragma once
#include <functional>
#include <string>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {
class Node;
}

namespace studio {

class SceneReader : public engine::Singleton<SceneReader> {
 public:
  enum class AttachComponentType {
    EMPTY_NODE,   // what a game object shows is a child of it, which its ComRender knows
    RENDER_NODE,  // what a game object shows is the game object itself
  };
  // Hears of every component record. The component is null when none was made, and in a binary file also when it
  // refused its record. The data are null for JSON, and the SerData for a binary file.
  using ComponentCallback = std::function<void(engine::Ref* component, void* data)>;

  static void destroyInstance();  // also ends the triggers and the SimpleAudioEngine
  static const char* sceneReaderVersion() { return "1.0.0.0"; }
  ~SceneReader();

  // ---- Reading ----
  engine::Node* createNodeWithSceneFile(const std::string& fileName,
                                        AttachComponentType attachType = AttachComponentType::EMPTY_NODE);
  void setTarget(const ComponentCallback& callback) { componentCallback = callback; }
  // Always the default, whatever a read was given.
  AttachComponentType getAttachComponentType() const { return AttachComponentType::EMPTY_NODE; }

  // ---- The scene that was read last, for as long as it lives ----
  engine::Node* getNodeByTag(int tag) const;  // depth first

 private:
  ComponentCallback componentCallback;
  engine::WeakPtr<engine::Node> lastRoot;
};

}  // namespace studio
