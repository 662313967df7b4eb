/*
 * Checks how a node with ordinary and protected children draws them, tells them of entering and
 * leaving, and passes on its opacity and colour. Witness nodes write their names into one shared
 * diary, with a plus on entering, a minus on leaving and bare when drawn, so comparing its text
 * checks the order too. The fixture empties the diary for each test, and tests about drawing empty
 * it again once the tree has entered.
 */
#include "engine/scene/core/ProtectedNode.h"

#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::string diary;

template <class Base>
class Witness : public Base {
 public:
  explicit Witness(const std::string& name) {
    this->setName(name);
    this->autorelease();
  }
  // Writes after the base class has told the children, so their names come before that of the
  // parent.
  void onEnter() override {
    Base::onEnter();
    diary += "+" + this->getName() + " ";
  }
  void onExit() override {
    Base::onExit();
    diary += "-" + this->getName() + " ";
  }
  using Base::draw;
  // Replaces the drawing of the base class, so only the diary shows that a node was reached.
  void draw(Renderer*, const Mat4&, unsigned) override { diary += this->getName() + " "; }
};

}  // namespace

class ProtectedNodeTest : public EngineTest {
 protected:
  ProtectedNodeTest() : parent(new Witness<ProtectedNode>("parent")) { diary.clear(); }
  ProtectedNode* parent;
  Node* node(const std::string& name) { return new Witness<Node>(name); }
};

TEST_F(ProtectedNodeTest, DrawsProtectedChildrenNearerToItselfThanTheOthers) {
  parent->addChild(node("low"), -1);
  parent->addChild(node("high"), 1);
  parent->addProtectedChild(node("back"), -1);
  parent->addProtectedChild(node("front"), 5);
  scene->addChild(parent);
  diary.clear();
  frame();
  EXPECT_EQ("low back parent front high ", diary);

  // No camera has this bit, and the children vanish together with their parent.
  parent->setCameraMask(2, false);
  diary.clear();
  frame();
  EXPECT_EQ("", diary);
}

TEST_F(ProtectedNodeTest, ChildrenFollowANewSizeAlsoWhenAnotherCameraLooksFirst) {
  Camera* camera = Camera::create();
  camera->setCameraFlag(2);
  scene->addChild(camera);
  scene->addChild(parent);
  Node* child = node("child");
  child->setNormalizedPosition({0.5f, 0.5f});
  parent->addChild(child);
  // A size of 100 must put the child at 50, 50 and then 300 at 150, 150, each within a single
  // frame.
  for (float size : {100, 300}) {
    parent->setContentSize({size, size});
    frame();
    EXPECT_EQ(child->getPosition(), Vec2(size / 2, size / 2));
  }
}

TEST_F(ProtectedNodeTest, KeepsThemApartFromTheChildren) {
  Node* inner = node("inner");
  scene->addChild(parent);
  parent->addProtectedChild(inner, 0, 7);
  EXPECT_TRUE(inner->isRunning());
  EXPECT_EQ(0, parent->getChildrenCount());
  EXPECT_EQ(nullptr, parent->getChildByTag(7));
  // Emptying the ordinary children must leave the protected one where it is.
  parent->removeAllChildren();
  EXPECT_EQ(inner, parent->getProtectedChildByTag(7));

  parent->addChild(inner);  // it changes sides
  EXPECT_EQ(nullptr, parent->getProtectedChildByTag(7));
  EXPECT_EQ(1, parent->getChildrenCount());
  parent->addProtectedChild(inner);
  EXPECT_EQ(0, parent->getChildrenCount());
  parent->removeAllProtectedChildren();
  EXPECT_FALSE(inner->isRunning());
}

TEST_F(ProtectedNodeTest, TellsThemOfEnteringAndLeavingAfterItself) {
  parent->addProtectedChild(node("inner"));
  parent->addChild(node("child"));
  scene->addChild(parent);
  parent->removeFromParent();
  // Ordinary children hear of both events before the protected ones.
  EXPECT_EQ("+child +inner +parent -child -inner -parent ", diary);
}

TEST_F(ProtectedNodeTest, DimsThemWithoutCascading) {
  Node *inner = node("inner"), *child = node("child");
  parent->addProtectedChild(inner);
  parent->addChild(child);
  parent->setOpacity(100);
  parent->setColor(Color3B::RED);
  EXPECT_EQ(100, inner->getDisplayedOpacity());
  EXPECT_EQ(Color3B::RED, inner->getDisplayedColor());
  // Nothing turned cascading on, so the ordinary child keeps its full 255 while the protected one
  // follows to 100.
  EXPECT_EQ(255, child->getDisplayedOpacity());
}
