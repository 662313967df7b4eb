// Nodes that show nothing rest until something changes. Whatever changes, the next frame shows what a frame shows for
// which every node is placed anew.
#include <random>

#include "engine/director/Director.h"
#include "engine/label/Label.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/ProtectedNode.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/Layer.h"
#include "engine/scene/offscreen/ClippingNode.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class RestingNodesTest : public EngineTest {
 protected:
  // Draws one frame and counts its vertices, so a node that is wrongly left out lowers the result.
  std::ptrdiff_t shown() {
    frame();
    return director->getRenderer()->getVertexCount();
  }
  Sprite* square() {
    auto* sprite = Sprite::create();
    sprite->setTextureRect({0, 0, 20, 20});
    return sprite;
  }
  // The map has one character of 1 x 1, enlarged 20 times. A digit costs six vertices.
  Label* label() {
    auto* text = Label::createWithCharMap(square()->getTexture(), 1, 1, '0');
    text->setString("0");
    text->setScale(20);
    return text;
  }
};

TEST_F(RestingNodesTest, WakeForEveryChangeThatShowsThem) {
  std::mt19937 random;
  auto pick = [&](std::size_t count) { return std::size_t(random() % count); };
  // The scene is the first entry: changes may add nodes to it, but never move or remove it.
  std::vector<RefPtr<Node>> nodes = {scene};
  for (int i = 0; i < 200; ++i) {
    auto* layered = i % 20 == 1 ? ProtectedNode::create() : nullptr;
    // For example, 1 gives a protected node, 2 a label, 3 a square, 4 a layer and 8 a plain node.
    nodes.push_back(layered       ? layered
                    : i % 10 == 2 ? label()
                    : i % 4       ? square()
                    : i % 8       ? Layer::create()
                                  : Node::create());
    scene->addChild(nodes.back());
  }
  auto* second = Camera::createOrthographic(480, 320, -100, 100);
  second->setCameraFlag(2);

  auto change = [&] {
    Node *node = nodes[1 + pick(nodes.size() - 1)],
         *other = nodes[pick(1 + pick(nodes.size()))];  // rather an early one: a flat tree shows more
    const Vec2 place(float(pick(2000)) - 1000, float(pick(400)));
    Mat4 moved;
    switch (pick(15)) {
      case 0:
        // Visible five times out of six, so that enough is left to compare.
        return node->setVisible(pick(6));
      case 1:
        return node->removeFromParentAndCleanup(false);
      case 2:
        return node->setLocalZOrder(int(pick(5)) - 2);
      case 3:
        // Mostly the mask 1, otherwise 2 or 3, which only matter to the second camera or to both.
        return node->setCameraMask(std::uint16_t(pick(6) ? 1 : 2 + pick(2)), pick(2));
      case 4:
        moved.translate(place.x, place.y, 0);
        return node->setNodeToParentTransform(moved);
      case 5:
        return node->setNormalizedPosition(place / 480);
      case 6:
        return other->setContentSize({float(pick(400)), 20});
      case 7:
        // Does nothing three times out of four, so the second camera stays in or out for a while.
        if (pick(4)) return;
        return second->getParent() ? second->removeFromParent() : scene->addChild(second);
      case 8:
        // Mostly returns the camera to 240, the middle of a window 480 wide.
        return scene->getDefaultCamera()->setPositionX(pick(6) ? 240 : place.x);
      case 9:
        if (auto* layered = dynamic_cast<ProtectedNode*>(other)) layered->addProtectedChild(node, int(pick(3)) - 1);
        return;
      case 10:
      case 11:
        return other->addChild(node);
      case 12:
        if (auto* text = dynamic_cast<Label*>(node)) text->setString(std::string(pick(60), '0'));
        return;
      default:
        return node->setPosition(place);
    }
  };
  // Holds the second camera while it is out of the scene.
  RefPtr<Camera> kept = second;
  for (int i = 0; i < 1500; ++i) {
    // Up to three frames without a change give nodes the time to come to rest.
    for (std::size_t quiet = pick(4); quiet; --quiet) frame();
    for (Node* node : nodes) node->getChildren();  // moves those up that stand behind a removed one
    for (std::size_t changes = 1 + pick(3); changes; --changes) change();
    const auto now = shown();  // more when a camera has moved back: what it saw elsewhere is still drawn
    scene->setVisible(false);
    scene->setVisible(true);  // which places every node anew
    // A node that slept through a change is missing from the first count and present in the
    // second, which makes the second larger.
    ASSERT_LE(shown(), now) << "after " << i << " rounds";
  }
}

TEST_F(RestingNodesTest, AreWholeFiguresWhoseNamesMayGrowIntoTheWindow) {
  // The member pointer is named through the derived class, which may reach it, but it applies to
  // any node.
  struct Peek : Node {
    static bool rests(Node* node) { return node->*&Peek::resting; }
  };
  Node *layer = Layer::create(), *figure = square();
  Label* name = label();
  // The squares end left of the window, so at first the whole layer has nothing to show.
  figure->setPosition(-100, 100);
  scene->addChild(layer);
  layer->addChild(figure);
  figure->addChild(square());
  figure->addChild(name);
  frames(2);
  EXPECT_TRUE(Peek::rests(layer));
  name->setString(std::string(20, '0'));
  // Twenty digits of six vertices make 120. The label counts as a whole, with the digits outside
  // the window, while the squares add nothing.
  EXPECT_EQ(shown(), 20 * 6);
}

TEST_F(RestingNodesTest, DoNotMissAMoveDuringTheirOwnVisit) {
  Node* layer = Layer::create();
  Label* name = label();
  name->setString("00");
  name->setDimensions(10, 5);
  name->setPosition(-500, 100);
  scene->addChild(layer);
  layer->addChild(name);
  // Runs while the label is being visited, when the visit of the layer above it has already begun.
  // The move takes the label from -500 to 200, into the window.
  name->getLetter(1)->setOnExitCallback([layer] { layer->setPositionX(700); });
  frames(3);
  name->setString("0");  // the letter leaves when the next visit lays the text out
  frame();
  // One digit is left, and its six vertices must appear in the frame after the move at the latest
  // in this one call.
  EXPECT_EQ(shown(), 6);
}

TEST_F(RestingNodesTest, NeedNoStencil) {
  auto* clip = ClippingNode::create(square());
  clip->addChild(square());
  clip->setPosition(-100, 100);
  scene->addChild(clip);
  frames(2);
  // Outside the window neither the content nor the stencil may cost a vertex.
  EXPECT_EQ(shown(), 0);
  clip->setPositionX(100);
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(100, 100));
}

TEST_F(RestingNodesTest, AreSortedByTheNextFrameAllTheSame) {
  Node *parent = Node::create(), *first = square(), *second = square();
  parent->setPosition(-100, 0);
  scene->addChild(parent);
  parent->addChild(first);
  parent->addChild(second);
  frames(3);
  // The parent lies outside the window and shows nothing, yet its children must still be put in
  // order.
  second->setLocalZOrder(-1);
  frame();
  EXPECT_EQ(second, parent->getChildren().front());
}
