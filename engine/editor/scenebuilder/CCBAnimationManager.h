// Plays the timelines of one document, and lists the outlets and callbacks that a script connects with its root.
// The reader fills it and leaves it with the root node, as its user object:
//   static_cast<CCBAnimationManager*>(root->getUserObject())->runAnimationsForSequenceNamed("open");
// It owns none of the nodes that it moves: a timeline passes over those that are gone.
#pragma once
#include <map>
#include <unordered_map>

#include "engine/editor/scenebuilder/AnimatedProperty.h"
#include "engine/foundation/base/Map.h"

namespace engine {
class Action;
class CallFunc;
class Sequence;
}  // namespace engine

namespace scenebuilder {

class CCBAnimationManagerDelegate {
 public:
  virtual ~CCBAnimationManagerDelegate() = default;
  virtual void sequenceCompletedNamed(const char* name) = 0;  // the chained sequence runs by then
};

class CCBAnimationManager : public engine::Ref {
 public:
  using Tracks = std::unordered_map<int, engine::Map<std::string, CCBSequenceProperty*>>;  // by sequence id and name

  CCBAnimationManager();
  ~CCBAnimationManager() override;

  // ---- The document ----
  void beginDocument(bool isScriptControlled);
  bool hasDocument() const { return documentBegun || getRootNode(); }
  void setOwner(engine::Ref* value) { owner = value; }  // not owned
  engine::Ref* getTarget(TargetType type) const;        // the root, the owner or null
  engine::Vector<CCBSequence*>& getSequences() { return sequences; }
  void setSequences(const engine::Vector<CCBSequence*>& value) { sequences = value; }
  int getAutoPlaySequenceId() const { return autoPlaySequenceId; }  // -1: none
  void setAutoPlaySequenceId(int id) { autoPlaySequenceId = id; }
  engine::Node* getRootNode() const;
  void setRootNode(engine::Node* node);
  const engine::Size& getRootContainerSize() const { return rootContainerSize; }
  void setRootContainerSize(const engine::Size& size) { rootContainerSize = size; }
  const engine::Size& getContainerSize(engine::Node* parent) const;  // its size; without one that of the root container
  const std::string& getDocumentControllerName() const { return documentControllerName; }
  void setDocumentControllerName(const std::string& name) { documentControllerName = name; }

  // ---- Nested documents ----
  void shareNode(engine::Node* nestedRoot);  // there a sequence stops only the actions that this manager started
  void keepInner(CCBAnimationManager* manager) { inner = manager; }  // of a nested document whose root is ours, too

  // ---- For scripts: names, nodes and events stand at the same places of their lists ----
  void addDocumentOutletName(const std::string& name) { documentOutletNames.emplace_back(name); }
  void addDocumentOutletNode(engine::Node* node);
  const engine::ValueVector& getDocumentOutletNames() const { return documentOutletNames; }
  std::vector<engine::Node*> getDocumentOutletNodes() const;  // null in the place of a root that is gone
  void addDocumentCallbackName(const std::string& name) { documentCallbackNames.emplace_back(name); }
  void addDocumentCallbackNode(engine::Node* node);
  void addDocumentCallbackControlEvents(int events) { documentCallbackControlEvents.emplace_back(events); }
  const engine::ValueVector& getDocumentCallbackNames() const { return documentCallbackNames; }
  std::vector<engine::Node*> getDocumentCallbackNodes() const;
  const engine::ValueVector& getDocumentCallbackControlEvents() const { return documentCallbackControlEvents; }
  static std::string keyframeCallbackText(TargetType target, const std::string& name);
  // "1:name" for the root, "2:name" for the owner; one for each keyframe.
  engine::ValueVector& getKeyframeCallbacks() { return keyframeCallbacks; }
  // For the sequences that start from now on.
  void setCallFuncForLuaCallbackNamed(engine::CallFunc* action, const std::string& text);

  // ---- Tracks, and base values: what a property is while the running sequence has no track for it ----
  void addNode(engine::Node* node, Tracks tracks);
  void setBaseValue(const engine::Value& value, engine::Node* node, const std::string& property);
  void setObject(engine::Ref* object, engine::Node* node, const std::string& property);
  const engine::Value& getBaseValue(engine::Node* node, const std::string& property) const;
  engine::Ref* getObject(engine::Node* node, const std::string& property) const;
  void moveAnimationsFromNode(engine::Node* from, engine::Node* to);

  // ---- Sequences ----
  int getSequenceId(const std::string& name) const;  // -1 when there is none
  CCBSequence* getSequence(int id) const;
  float getSequenceDuration(const std::string& name) const;
  const char* getRunningSequenceName() const;  // null when none runs
  std::string getLastCompletedSequenceName() const { return lastCompletedSequenceName; }

  // ---- Playing: the nodes take `tween` seconds from where they are to the first frame ----
  void runAnimationsForSequenceIdTweenDuration(int id, float tween);
  void runAnimationsForSequenceNamedTweenDuration(const std::string& name, float tween);
  void runAnimationsForSequenceNamed(const std::string& name) { runAnimationsForSequenceNamedTweenDuration(name, 0); }
  void stopAnimations();
  engine::Sequence* actionForCallbackChannel(CCBSequenceProperty* channel);  // null when there is nothing to do
  engine::Sequence* actionForSoundChannel(CCBSequenceProperty* channel);
  void setDelegate(CCBAnimationManagerDelegate* value);  // owned, if it is counted
  void sequenceCompleted();
  void debug() {}  // does nothing; scripts may call it

 private:
  struct Animated {
    engine::WeakPtr<engine::Node> node;
    Tracks tracks;
    std::map<std::string, engine::Value> baseValues;
    std::map<std::string, engine::RefPtr<engine::Ref>> objects;
    std::vector<engine::WeakPtr<engine::Action>> started;
    bool shared = false;

    void run(engine::Action* action);
    void stopStarted();
    void stop();
  };
  struct Listed {
    engine::WeakPtr<engine::Node> node;
    engine::RefPtr<engine::Node> kept;  // null for the root, which owns the manager
  };
  Animated& entryOf(engine::Node* node);
  const Animated* find(engine::Node* node) const;
  Listed listed(engine::Node* node) const;
  static std::vector<engine::Node*> nodesOf(const std::vector<Listed>& list);

  // ---- The steps of playing ----
  void runNode(Animated& entry, int sequenceId, float tween);
  void setFirstFrame(Animated& entry, CCBSequenceProperty* track, float tween);
  void runTrack(Animated& entry, CCBSequenceProperty* track, float tween);
  void setAnimatedProperty(Animated& entry, const std::string& name, const engine::Value& value, engine::Ref* object,
                           float tween);
  AnimatedProperty::Goal goalOf(engine::Node* node, const std::string& name, const engine::Value& value,
                                engine::Ref* object) const;
  void runClock(Animated& root, const CCBSequence& sequence, float tween);
  engine::CallFunc* callbackOf(const engine::ValueVector& keyframe);
  void finishSequence();

  bool documentBegun = false;
  bool scriptControlled = false;
  engine::WeakPtr<engine::Ref> owner;
  engine::Vector<CCBSequence*> sequences;
  int autoPlaySequenceId = 0;
  engine::WeakPtr<engine::Node> rootNode;
  engine::Size rootContainerSize;
  std::string documentControllerName;
  engine::RefPtr<CCBAnimationManager> inner;

  engine::ValueVector documentOutletNames, documentCallbackNames, documentCallbackControlEvents, keyframeCallbacks;
  std::vector<Listed> documentOutletNodes, documentCallbackNodes;
  engine::Map<std::string, engine::CallFunc*> keyframeCallFuncs;

  std::map<unsigned, Animated> animated;  // by the node's objectId: a later node may get its address, never that
  engine::RefPtr<CCBSequence> runningSequence;
  unsigned starts = 0;                                 // of sequences; tells that a callback has begun another one
  engine::WeakPtr<engine::Action> runningChannels[2];  // callbacks and sounds
  std::string lastCompletedSequenceName;
  CCBAnimationManagerDelegate* delegate = nullptr;
  engine::RefPtr<engine::Ref> keptDelegate;
};

}  // namespace scenebuilder
