#include "engine/scene/layer/ParallaxNode.h"

#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

using ParallaxNodeTest = EngineTest;

}  // namespace

TEST_F(ParallaxNodeTest, ChildrenMoveByTheirPartOfItsMovement) {
  auto* node = ParallaxNode::create();
  Node *half = Node::create(), *still = Node::create();
  node->addChild(half, 0, {0.5f, 1}, {7, 0});
  node->addChild(still, -1, {0, 0}, {0, 3});
  scene->addChild(node);
  auto places = [&] { return std::pair(half->convertToWorldSpace({}), still->convertToWorldSpace({})); };
  frame();
  EXPECT_EQ(places(), std::pair(Vec2(7, 0), Vec2(0, 3)));
  node->setPosition(10, 4);
  frame();
  EXPECT_EQ(places(), std::pair(Vec2(12, 4), Vec2(0, 3)));
  scene->setPosition(10, 0);  // counts, too
  frame();
  EXPECT_EQ(places(), std::pair(Vec2(17, 4), Vec2(0, 3)));
}

TEST_F(ParallaxNodeTest, OnlyChildrenWithARatioComeIn) {
  auto* node = ParallaxNode::create();
  Node* child = Node::create();
  node->addChild(child);
  node->addChild(child, 1);
  node->addChild(child, 1, 2);
  node->addChild(child, 1, "name");
  node->addChild(nullptr, 0, {1, 1}, {});
  EXPECT_EQ(node->getChildrenCount(), 0);
  node->addChild(child, 3, {1, 1}, {5, 5});
  EXPECT_EQ(child->getLocalZOrder(), 3);
  scene->addChild(child);  // leaves the node, which then must not move it any more
  scene->addChild(node);
  node->setPosition(50, 50);
  frame();
  EXPECT_EQ(child->getPosition(), Vec2(5, 5));
}
