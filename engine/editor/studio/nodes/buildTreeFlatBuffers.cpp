/*
 * Builds the nodes of a flat-buffer file, parents before children. buildTree loads the sheets,
 * then TreeBuilder walks the tree: for each node it finds a reader, lets it verify the options,
 * and only then has it make the node. Nested files go back through CSLoader and bring their
 * animation along. Damaged options refuse the load, while a node that can't be made is reported
 * and left out. The first node introduced during a load becomes the handler for the callbacks of
 * later widgets, so the order of the walk matters.
 */
#include <unordered_map>

#include "engine/editor/studio/Load.h"
#include "engine/editor/studio/attachChild.h"
#include "engine/editor/studio/nodes/CSLoader.h"
#include "engine/editor/studio/nodes/NodeReaders.h"
#include "engine/editor/studio/nodes/buildTree.h"
#include "engine/editor/studio/scenes/ComAudio.h"
#include "engine/editor/studio/timeline/ActionTimelineCache.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Widget.h"

namespace studio {

using namespace engine;

namespace {

class TreeBuilder {
 public:
  // The file is kept by reference and has to outlive the builder, since options and texts are read
  // from its bytes.
  TreeBuilder(const CsbFile& file, CsbOrigin origin) : file(file), origin(origin) {}

  Node* build(const csb::NodeTree& tree) {
    // Lives until the children are built, so each generation of nodes holds one more level while
    // its descendants are made.
    const Load::Level level;
    Node* node = level.ok() ? createNode(tree) : nullptr;
    if (!node) return nullptr;
    for (const csb::NodeTree* child : csb::orEmpty(tree.children()))
      attachChild(node, build(*child), ChildOrigin::LOWER_LEFT_CORNER);
    return node;
  }

 private:
  Node* createNode(const csb::NodeTree& tree) {
    const std::string className = csb::text(tree.classname());
    const csb::AnyOptions* options = csb::orEmpty(tree.options()).data();
    // This class and the next are handled before the search for a reader: the factory doesn't have
    // theirs, and those readers make no node themselves.
    if (className == "ProjectNode") return accepts(ProjectNodeReader::getInstance(), options) ? nest(options) : nullptr;
    if (className == "SimpleAudio") return accepts(ComAudioReader::getInstance(), options) ? sound(options) : nullptr;

    // The custom class comes first, so a game's own reader wins over the one of the built-in
    // class. If it isn't found, the node is made as its built-in class.
    NodeReaderProtocol* reader = readerOf(csb::text(tree.customClassName()));
    if (!reader) reader = readerOf(className);
    if (!reader) return standIn(className, options);
    if (!accepts(reader, options)) return nullptr;
    Node* node = reader->createNodeWithFlatBuffers(options);
    if (node)
      introduce(node);
    else
      Load::report("a node of the class \"" + className + "\" is left out: it could not be made");
    return node;
  }

  NodeReaderProtocol* readerOf(const std::string& className) {
    if (className.empty()) return nullptr;
    // A search that finds nothing is stored as null too, so the factory is asked once per name.
    const auto [known, isNew] = readers.try_emplace(className);
    if (isNew) known->second = findNodeReader(className);
    return known->second;
  }

  bool verifies(const NodeReaderProtocol* reader, const csb::AnyOptions* options) const {
    // A new verifier for each check, because a FlatBuffers verifier counts the tables it has seen
    // against a limit.
    flatbuffers::Verifier verifier = file.verifier();
    return reader->verifyOptions(options, verifier);
  }

  bool accepts(const NodeReaderProtocol* reader, const csb::AnyOptions* options) const {
    if (verifies(reader, options)) return true;
    Load::refuse("the options of a node are damaged, or not those of its class");
    return false;
  }

  // The first node of a load is the handler of the widgets after it.
  static void introduce(Node* node) {
    // The pointer is weak and doesn't keep the handler alive. Sounds aren't introduced, so a sound
    // at the root doesn't become the handler.
    WeakPtr<Node>& handler = Load::state().handler;
    if (!handler)
      handler = node;
    else if (auto* widget = dynamic_cast<ui::Widget*>(node))
      CSLoader::getInstance()->bindCallback(widget->getCallbackName(), widget->getCallbackType(), widget, handler);
  }

  Node* standIn(const std::string& className, const csb::AnyOptions* options) const {
    Load::report("the class \"" + className + "\" has no reader, and a plain node stands for it");
    SingleNodeReader* reader = SingleNodeReader::getInstance();
    // Options that don't fit are no reason to refuse the file here, as the class is unknown: the
    // node is then made without them.
    Node* node = verifies(reader, options) ? reader->createNodeWithFlatBuffers(options) : Node::create();
    introduce(node);
    return node;
  }

  Node* nest(const csb::AnyOptions* options) const {
    const std::string name = csb::text(ProjectNodeReader::tableOf(options).fileName());
    if (name.empty()) {
      Load::report("a nested file is left out: it has no name");
      return nullptr;
    }
    // One origin decides for both the tree and the action, which have to come from the same kind
    // of file.
    const bool isDesign = origin == CsbOrigin::DESIGN;
    CSLoader* loader = CSLoader::getInstance();
    Node* root =
        isDesign ? loader->createNodeWithFlatBuffersForSimulator(name) : loader->createNodeWithFlatBuffersFile(name);
    if (!root) return nullptr;
    // The root already has the options of its own file; now those of the node that places it are
    // laid over them.
    ProjectNodeReader::getInstance()->setPropsWithFlatBuffers(root, options);

    auto* cache = timeline::ActionTimelineCache::getInstance();
    timeline::ActionTimeline* action =
        isDesign ? cache->createActionWithFlatBuffersForSimulator(name) : cache->createActionWithFlatBuffersFile(name);
    if (action->getTimelines().empty()) return root;  // it would only keep the node alive
    root->runAction(action);
    action->gotoFrameAndPlay(0);
    return root;
  }

  static Node* sound(const csb::AnyOptions* options) {
    Node* node = Node::create();
    node->addComponent(ComAudioReader::getInstance()->createComAudioWithFlatBuffers(options));
    // The common options go to the node that carries the component, as the sound itself has no
    // place in the scene.
    ComAudioReader::getInstance()->setPropsWithFlatBuffers(node, options);
    return node;
  }

  const CsbFile& file;
  CsbOrigin origin;
  std::unordered_map<std::string, NodeReaderProtocol*> readers;  // by class: a file has few, and many nodes of each
};

}  // namespace

Node* buildTree(const CsbFile& file, CsbOrigin origin) {
  if (!file.ok()) return nullptr;
  if (!file.root().nodeTree()) {
    Load::refuse("the file holds no nodes");
    return nullptr;
  }
  // Sheets come before nodes, because a sprite looks up its frame by name while it is made. An
  // empty name is possible, for a sprite frame whose element gives no sheet, and is skipped.
  for (const flatbuffers::String* sheet : csb::orEmpty(file.root().textures()))
    if (sheet->size() > 0) SpriteFrameCache::getInstance()->addSpriteFramesWithFile(csb::text(sheet));
  return TreeBuilder(file, origin).build(*file.root().nodeTree());
}

}  // namespace studio
