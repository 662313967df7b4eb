// Reads a ".ccbi" document of the scene builder into a tree of nodes, and starts its auto-play timeline.
//   auto* reader = autoreleased(new CCBReader(NodeLoaderLibrary::getInstance()));
//   addChild(reader->readNodeGraphFromFile("title", this));
// Outlets and callbacks go to C++ objects at once (targets.h), unless the document is script-controlled: then those of
// the owner are listed here, and those of a root in its CCBAnimationManager.
#pragma once
#include <memory>
#include <set>

#include "engine/editor/scenebuilder/CCBAnimationManager.h"
#include "engine/editor/scenebuilder/DocumentStream.h"

namespace engine {
class Data;
}

namespace scenebuilder {

class CCBFile;
class NodeLoaderLibrary;

class CCBReader : public engine::Ref, public DocumentStream {
 public:
  struct Document {
    engine::WeakPtr<engine::Node> root;
    engine::RefPtr<CCBAnimationManager> manager;
  };
  using AnimationManagerMap = std::shared_ptr<std::vector<Document>>;  // nested ones before those that hold them

  static constexpr int DEEPEST_RECORD = 256;  // counted through nested documents
  static constexpr int DEEPEST_DOCUMENT = 32;

  // Only the library is owned.
  explicit CCBReader(NodeLoaderLibrary* library = nullptr, CCBMemberVariableAssigner* assigner = nullptr,
                     CCBSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);
  explicit CCBReader(const CCBReader& outer);  // for a nested document
  ~CCBReader() override;
  bool init();  // takes a new animation manager

  // ---- Reading: null when the document can't be read. Without a parent size that of the window counts ----
  engine::Node* readNodeGraphFromFile(const std::string& file, engine::Ref* owner = nullptr);
  engine::Node* readNodeGraphFromFile(const std::string& file, engine::Ref* owner, const engine::Size& parentSize);
  engine::Node* readNodeGraphFromData(std::shared_ptr<engine::Data> data, engine::Ref* owner,
                                      const engine::Size& parentSize);

  // ---- Settings, and what the last reading left ----
  CCBAnimationManager* getAnimationManager() const { return animationManager; }
  void setAnimationManager(CCBAnimationManager* manager);  // the next document takes it, unless it has one
  AnimationManagerMap getAnimationManagerMap() const { return animationManagerMap; }
  void setAnimationManagerMap(AnimationManagerMap map) { animationManagerMap = std::move(map); }
  const std::string& getCCBRootPath() const { return ccbRootPath; }  // stands before the paths within documents
  void setCCBRootPath(const char* path) { ccbRootPath = path ? path : ""; }
  engine::Ref* getOwner() const { return owner; }
  CCBSelectorResolver* getSelectorResolver() const { return selectorResolver; }
  std::set<std::string>& getLoadedSpriteSheets() { return loadedSpriteSheets; }
  bool isScriptControlled() const { return scriptControlled; }
  static float getResolutionScale() { return resolutionScale; }  // for values whose unit is "multiply by resolution"
  static void setResolutionScale(float scale) { resolutionScale = scale; }

  // ---- For scripts: names, nodes and events stand at the same places of their lists; each reading adds to them ----
  void addOwnerOutletName(const std::string& name) { ownerOutletNames.emplace_back(name); }
  void addOwnerOutletNode(engine::Node* node);
  void addOwnerCallbackName(const std::string& name) { ownerCallbackNames.emplace_back(name); }
  void addOwnerCallbackNode(engine::Node* node);
  void addOwnerCallbackControlEvents(int events) { ownerCallbackControlEvents.emplace_back(events); }
  void addDocumentCallbackName(const std::string& name) { animationManager->addDocumentCallbackName(name); }
  void addDocumentCallbackNode(engine::Node* node) { animationManager->addDocumentCallbackNode(node); }
  void addDocumentCallbackControlEvents(int events) { animationManager->addDocumentCallbackControlEvents(events); }
  const engine::ValueVector& getOwnerOutletNames() const { return ownerOutletNames; }
  const engine::Vector<engine::Node*>& getOwnerOutletNodes() const { return ownerOutletNodes; }
  const engine::ValueVector& getOwnerCallbackNames() const { return ownerCallbackNames; }
  const engine::Vector<engine::Node*>& getOwnerCallbackNodes() const { return ownerCallbackNodes; }
  const engine::ValueVector& getOwnerCallbackControlEvents() const { return ownerCallbackControlEvents; }
  // The roots of all documents, nested ones too.
  const engine::Vector<engine::Node*>& getNodesWithAnimationManagers() const { return nodesWithAnimationManagers; }
  const engine::Vector<CCBAnimationManager*>& getAnimationManagersForNodes() const { return animationManagersForNodes; }

  // ---- For loaders ----
  const std::set<std::string>& getAnimatedProperties() const { return animatedProperties; }  // of the present record
  engine::SpriteFrame* loadSpriteFrame(const std::string& sheet, const std::string& file);  // no sheet: a whole picture
  engine::Node* readNestedDocument(const std::string& file, engine::Node* parent);

  // ---- The parts of a document, from where the stream stands ----
  engine::Node* readDocument(bool cleanUp, AnimationManagerMap map);
  bool readHeader();
  bool readSequences();
  bool readCallbackKeyframesForSeq(CCBSequence* sequence);
  bool readSoundKeyframesForSeq(CCBSequence* sequence);
  engine::Node* readNodeGraph(engine::Node* parent);  // null for a class without a loader
  CCBKeyframe* readKeyframe(PropertyType type);
  static void clearUserObjects(engine::Node* node);  // of all below it, too

  // ---- Texts ----
  static bool endsWith(const std::string& text, const std::string& end) { return text.ends_with(end); }
  static std::string lastPathComponent(const std::string& path) { return path.substr(path.rfind('/') + 1); }
  static std::string deletePathExtension(const std::string& path) { return path.substr(0, path.rfind('.')); }

 private:
  engine::Node* readOutermost(const engine::Data& data, const std::string& path, engine::Ref* owner,
                              const engine::Size& parentSize);
  engine::Node* readAndPlay(const engine::Data& data, engine::Ref* owner, const engine::Size& parentSize,
                            AnimationManagerMap map);
  void carryOwnerLists(const CCBReader& nested);
  engine::Node* readRecord(engine::Node* parent);
  CCBAnimationManager::Tracks readTracks();
  engine::Node* lift(CCBFile& standIn);
  void assignMember(TargetType type, const std::string& name, engine::Node* node);
  void assignCustomProperties(engine::Node* node, const engine::ValueMap& properties);

  static inline float resolutionScale = 1;

  engine::RefPtr<NodeLoaderLibrary> nodeLoaderLibrary;
  CCBMemberVariableAssigner* memberVariableAssigner;
  CCBSelectorResolver* selectorResolver;
  NodeLoaderListener* nodeLoaderListener;
  std::string ccbRootPath;
  std::set<std::string> loadedSpriteSheets;

  engine::RefPtr<engine::Ref> owner;
  engine::RefPtr<CCBAnimationManager> animationManager;  // never null
  AnimationManagerMap animationManagerMap;
  bool scriptControlled = false;

  std::vector<std::string> openFiles;  // being read: the outermost first, this reader's last; "" for bare data
  int depth = 0;                       // of the present record
  bool dropping = false;               // that record, or one above it, has no loader
  std::set<std::string> animatedProperties;

  engine::ValueVector ownerOutletNames, ownerCallbackNames, ownerCallbackControlEvents;
  engine::Vector<engine::Node*> ownerOutletNodes, ownerCallbackNodes, nodesWithAnimationManagers;
  engine::Vector<CCBAnimationManager*> animationManagersForNodes;
};

}  // namespace scenebuilder
