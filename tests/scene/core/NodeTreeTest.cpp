// Trees of all kinds of nodes whose handlers rearrange them at random, whatever the nodes hear.
#include <map>
#include <random>
#include <set>

#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/core/ProtectedNode.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/Layer.h"
#include "engine/scene/layer/ParallaxNode.h"
#include "engine/scene/offscreen/ClippingNode.h"
#include "engine/scene/offscreen/NodeGrid.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "tests/support/EngineTest.h"
#include "tests/support/SilentScripts.h"

using namespace engine;

namespace {

// Lets a script engine hear what happens to the nodes. A handler runs inside the operation that
// sent the event, so rearrange() may change the tree while the engine is still changing it. The
// script engine points back to the test, so the destructor must take it out again.
class NodeTreeTest : public EngineTest {
 public:
  NodeTreeTest() { ScriptEngineManager::getInstance()->setScriptEngine(new Ears(this)); }
  ~NodeTreeTest() override { ScriptEngineManager::getInstance()->setScriptEngine(nullptr); }

 protected:
  struct Ears : support::SilentScripts {
    explicit Ears(NodeTreeTest* test) : test(test) {}
    int sendEvent(const ScriptEvent& event) override {
      const auto& data = *static_cast<ScriptObjectEventData*>(event.data);
      test->hear(static_cast<Node*>(data.nativeObject), *static_cast<int*>(data.value));
      return 0;
    }
    NodeTreeTest* test;
  };
  struct Told {  // what a node knows from its handler
    bool inside = false, finished = false, leaves = false;
  };

  // Compares the event with what the node heard before, then may rearrange the tree. The record is
  // updated first, as rearrange() can bring further events for the same node before this call
  // returns.
  void hear(Node* node, int action) {
    Told& told = heard[node];
    // Entering and cleanup must find the node outside, any other event must find it inside.
    EXPECT_EQ(action != NODE_ENTER && action != NODE_CLEANUP, told.inside) << "it hears " << action;
    // Replaces the whole record, so that both transition events are allowed once more for the next
    // stay.
    if (action == NODE_ENTER || action == NODE_EXIT) told = {.inside = action == NODE_ENTER};
    bool unknown = false;  // what it hears but once
    // Other actions fall to the local flag, which starts as false and so never reports a
    // repetition.
    bool& known = action == NODE_ENTER_TRANSITION_FINISHED ? told.finished
                  : action == NODE_EXIT_TRANSITION_STARTED ? told.leaves
                                                           : unknown;
    EXPECT_FALSE(std::exchange(known, true)) << "it hears " << action << " twice";
    if (pick(100) < chance) rearrange();
  }

  // Returns the last node made, or null for a count of zero. The list holds a reference, so a node
  // lives on when a handler takes it out of the tree.
  template <class T>
  T* make(int count) {
    T* last = nullptr;
    for (int i = 0; i < count; ++i) {
      last = new T;
      last->init();
      last->luaId = 1;  // a script knows it
      nodes.push_back(RefPtr<Node>::adopt(last));
    }
    return last;
  }
  // The count must be above zero, as it is the divisor.
  int pick(int count) { return int(random() % unsigned(count)); }

  // Handlers call this again through the engine, and the depth ends that recursion after five
  // nested calls.
  void rearrange() {
    if (depth == 5) return;
    ++depth;
    Node* node = nodes[std::size_t(pick(int(nodes.size())))];
    // Both may be the same node, or one may stand above the other, so impossible requests are
    // tried too.
    Node* other = nodes[std::size_t(pick(int(nodes.size())))];
    int order = pick(5) - 2;
    switch (pick(10)) {
      case 0:
        if (auto* layered = dynamic_cast<ProtectedNode*>(other)) layered->addProtectedChild(node, order);
        break;
      case 1:
        node->removeFromParentAndCleanup(order > 0);
        break;
      case 2:
        if (order == 0) node->removeAllChildren();
        break;
      case 3:
        node->setLocalZOrder(order);
        break;
      case 4:
        // Only the outermost call draws, so no frame starts within another one.
        if (depth == 1) frame();
        break;
      // Takes the picks 5 to 9, half of them, so that the tree grows faster than it is taken
      // apart.
      default:
        if (auto* parallax = dynamic_cast<ParallaxNode*>(other))
          parallax->addChild(node, order, {1, 1}, {});
        else
          other->addChild(node, order);
    }
    --depth;
  }

  // Gathers the node and what stands below it. A node met twice ends its branch, so even a ring of
  // nodes can't recurse forever.
  void collect(Node* node, std::set<Node*>& below) {
    ASSERT_TRUE(below.insert(node).second) << "a node stands in two places";
    for (Node* child : node->getChildren()) {
      EXPECT_EQ(node, child->getParent());
      collect(child, below);
    }
    // Protected children aren't in getChildren() and are found by their parent. Those already
    // gathered are skipped, or ordinary children would count as standing in two places.
    for (Node* child : nodes)  // protected ones
      if (child->getParent() == node && !below.contains(child)) collect(child, below);
  }
  // Being reachable from the scene, running and having heard of it must agree for a node. Both
  // batches must hold exactly the quads that their children need.
  void expectWhole() {
    std::set<Node*> inside;
    collect(scene, inside);
    for (Node* node : nodes) {
      EXPECT_EQ(inside.contains(node), node->isRunning());
      EXPECT_EQ(node->isRunning(), heard[node].inside);
      EXPECT_EQ(node->isRunning(), heard[node].finished);
    }
    std::set<Node*> drawn;
    collect(batch, drawn);
    // The one more is the batch itself, which collect() puts in as well.
    EXPECT_EQ(drawn.size(), batch->getDescendants().size() + 1);
    EXPECT_EQ(batch->getDescendants().size(), std::size_t(batch->getTextureAtlas()->getTotalQuads()));
    for (Sprite* sprite : batch->getDescendants()) EXPECT_TRUE(drawn.contains(sprite));
    int particles = 0;
    for (Node* system : systems->getChildren()) particles += static_cast<ParticleSystem*>(system)->getTotalParticles();
    EXPECT_EQ(particles, systems->getTextureAtlas()->getTotalQuads());
  }

  std::mt19937 random;
  int chance = 0;  // that a handler does something, in percent
  int depth = 0;
  std::vector<RefPtr<Node>> nodes;
  // The keys are plain addresses, which a later node may get again, so this is emptied between
  // seeds.
  std::map<Node*, Told> heard;
  SpriteBatchNode* batch = nullptr;
  ParticleBatchNode* systems = nullptr;
};

}  // namespace

TEST_F(NodeTreeTest, StaysWholeHoweverHandlersRearrangeIt) {
  for (unsigned seed = 1; seed <= 60 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    random.seed(seed);
    // Seed 1 gives 15 percent, seed 2 gives 30 and seed 3 gives none, where the tree changes only
    // from outside.
    chance = int(seed % 3) * 15;
    make<Node>(4);
    make<ProtectedNode>(2);
    make<Sprite>(4);
    make<ParallaxNode>(1);
    make<Layer>(1);
    make<NodeGrid>(1);
    make<ClippingNode>(1);
    batch = make<SpriteBatchNode>(1);
    make<ParticleSystemQuad>(2);
    systems = make<ParticleBatchNode>(1);
    systems->initWithTexture(batch->getTexture(), 1);
    scene->addChild(nodes[0]);
    for (int i = 0; i < 200 && !HasFailure(); ++i) {
      rearrange();
      expectWhole();
    }
    // Keeps handlers from rearranging while the tree is emptied. The records go last, as events
    // sent by nodes on their way out would add new ones.
    chance = 0;
    scene->removeAllChildren();
    nodes.clear();
    heard.clear();
  }
}
