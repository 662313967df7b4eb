#include "engine/actions/CompositeActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/extensions/ScrollView.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/draw/DrawNode.h"
#include "engine/scene/layer/LayerColor.h"
#include "engine/scene/layer/ProgressTimer.h"
#include "engine/scene/offscreen/ClippingNode.h"
#include "engine/scene/offscreen/ClippingRectangleNode.h"
#include "engine/scene/offscreen/RenderTexture.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/images/ImageView.h"
#include "engine/ui/layout/Layout.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class ClippingTest : public EngineTest {
 protected:
  static DrawNode* square(float x, float y, float size) {
    auto* node = DrawNode::create();
    node->drawSolidRect({x, y}, {x + size, y + size}, {1, 1, 1, 1});
    return node;
  }
  // Of a row of places 20 points apart, at this height: those that show red.
  std::string row(float y) {
    std::string seen;
    for (float x = 10; x < 200; x += 20) seen += pixel(x, y).r > 200 ? 'x' : '.';
    return seen;
  }
  std::string seen(float y) {
    frame();
    return row(y);
  }
  static Node* red() { return LayerColor::create(Color4B::RED); }
};

}  // namespace

TEST_F(ClippingTest, ChildrenShowWhereTheStencilCovers) {
  auto* clip = ClippingNode::create(square(40, 0, 60));
  scene->addChild(clip);
  EXPECT_EQ(seen(10), "..........");  // no children, no stencil
  clip->addChild(red());
  EXPECT_EQ(seen(10), "..xxx.....");
  clip->setInverted(true);
  EXPECT_EQ(seen(10), "xx...xxxxx");
  clip->setPosition(20, 0);
  EXPECT_EQ(seen(10), ".xx...xxxx");
  clip->setStencil(nullptr);
  EXPECT_EQ(seen(10), ".xxxxxxxxx");
  clip->setStencil(square(0, 0, 20));
  for (float order : {-5, 5}) {
    clip->getChildren()[0]->setGlobalZOrder(order);
    EXPECT_EQ(seen(10), "..xxxxxxxx");
  }
  scene->addChild(square(0, 100, 200));  // what follows isn't clipped
  EXPECT_EQ(seen(110), "xxxxxxxxxx");
}

TEST_F(ClippingTest, AStencilMayComeAndGoInAnyFrameAndCostsOnlyWhileItIsThere) {
  auto* clip = ClippingNode::create(square(40, 0, 60));
  clip->addChild(red());
  scene->addChild(LayerColor::create(Color4B::RED, 20, 20));  // drawn before anybody knows of the stencil
  scene->addChild(clip);
  for (char shown : std::string("x.x..xx...x")) {
    clip->setVisible(shown == 'x');
    EXPECT_EQ(seen(10), shown == 'x' ? "x.xxx....." : "x.........");
  }
  clip->setVisible(false);
  frames(2);
  int stencilBits = -1;
  glGetIntegerv(GL_STENCIL_BITS, &stencilBits);
  EXPECT_EQ(stencilBits, 0);
}

TEST_F(ClippingTest, StencilsReachAllOfAWindowThatGrew) {
  auto* clip = ClippingNode::create(square(0, 0, 2000));
  clip->addChild(red());
  scene->addChild(clip);
  frame();
  kit::drive::setScreen({960, 640});
  frame();
  EXPECT_EQ(kit::drive::readPixel(950, 630)[0], 255);
}

TEST_F(ClippingTest, NestedStencilsShowWhatAllOfThemCover) {
  auto *outer = ClippingNode::create(square(0, 0, 160)), *inner = ClippingNode::create(square(20, 0, 160));
  scene->addChild(outer);
  outer->addChild(inner);
  inner->addChild(red());
  outer->addChild(square(0, 100, 40));
  EXPECT_EQ(seen(10), ".xxxxxxx..");
  EXPECT_EQ(row(110), "xxxxxxxx..");  // what follows has the outer clip again
  inner->setInverted(true);
  EXPECT_EQ(seen(10), "x.........");
}

TEST_F(ClippingTest, DeeperThanEightStencilsTheFirstEightCount) {
  Node* parent = scene;
  for (int i = 0; i < 10; ++i) {
    auto* clip = ClippingNode::create(square(float(i) * 20, 0, 200));
    parent->addChild(clip);
    parent = clip;
  }
  parent->addChild(red());
  EXPECT_EQ(seen(10), ".......xxx");
}

TEST_F(ClippingTest, TheAlphaThresholdOfEachNodeCutsItsOwnStencil) {
  std::vector<Color4B> pixels;  // alpha 0, 85, 170, 255
  for (int i = 0; i < 4; ++i) pixels.push_back({255, 255, 255, std::uint8_t(i * 85)});
  auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
  texture->initWithData(pixels.data(), 16, PixelFormat::RGBA8888, 4, 1);
  texture->setAliasTexParameters();
  ClippingNode* clips[2];
  for (int i = 0; i < 2; ++i) {
    auto* stencil = Sprite::createWithTexture(texture);
    stencil->setAnchorPoint({});
    stencil->setScale(20, 50);
    clips[i] = ClippingNode::create(stencil);
    clips[i]->setPosition(float(i) * 100, 0);
    clips[i]->addChild(red());
    scene->addChild(clips[i]);
  }
  EXPECT_EQ(seen(10), "xxxx.xxxx.");
  clips[0]->setAlphaThreshold(0.2f);
  clips[1]->setAlphaThreshold(0.5f);
  EXPECT_EQ(seen(10), ".xxx...xx.");
  clips[1]->setAlphaThreshold(1);
  EXPECT_EQ(seen(10), ".xxx.xxxx.");
  clips[1]->setAlphaThreshold(0.5f);
  clips[0]->setStencil(square(0, 0, 40));  // has no alpha to test
  EXPECT_EQ(seen(10), "xx.....xx.");

  auto* batch = SpriteBatchNode::createWithTexture(texture);
  auto* timer = ProgressTimer::create(Sprite::createWithTexture(texture));
  timer->setPercentage(100);
  batch->addChild(Sprite::createWithTexture(texture));
  SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::createWithTexture(texture, {0, 0, 4, 1}), "steps");
  auto* image = ui::ImageView::create("steps", ui::Widget::TextureResType::PLIST);
  auto *slices = ui::Scale9Sprite::create(), *whole = ui::Scale9Sprite::create();
  for (auto* picture : {slices, whole}) picture->updateWithSprite(Sprite::createWithTexture(texture), {}, false, {});
  whole->setScale9Enabled(false);
  for (const RefPtr<Node>& stencil : std::vector<RefPtr<Node>>{batch, timer, slices, whole, image}) {
    clips[1]->setStencil(stencil);
    stencil->setPosition(40, 0);
    stencil->setScale(20, 50);
    EXPECT_EQ(seen(10), "xx.....xx.");
  }
}

TEST_F(ClippingTest, TheStencilLivesWithItsNode) {
  Node *first = Node::create(), *second = Node::create();
  RefPtr<Node> kept = first;
  auto* clip = ClippingNode::create(first);
  scene->addChild(clip);
  EXPECT_TRUE(first->isRunning());
  clip->setStencil(second);
  EXPECT_TRUE(second->isRunning() && !first->isRunning());
  kept = second;
  kept->addChild(Node::create());
  kept->getChildren().front()->runAction(RepeatForever::create(RotateBy::create(1, 90)));
  clip->removeFromParent();
  EXPECT_FALSE(second->isRunning());
  RefPtr<Node> moving = kept->getChildren().front();
  frame();  // the clipping node ends
  EXPECT_EQ(0, moving->getNumberOfRunningActions());
}

TEST_F(ClippingTest, RectanglesShowWhatTheyShareAndLeaveTheOuterOneInPlace) {
  auto* outer = ClippingRectangleNode::create(Rect(20, 0, 140, 100));
  auto* inner = ClippingRectangleNode::create(Rect(0, 0, 40, 20));
  scene->addChild(outer);
  outer->addChild(inner);
  inner->setPosition(60, 0);
  inner->addChild(red());
  outer->addChild(square(0, 40, 200));
  EXPECT_EQ(seen(10), "...xx.....");
  EXPECT_EQ(row(50), ".xxxxxxx..");
  outer->setScale(0.5f);  // the inner one then goes from 30 to 50
  EXPECT_EQ(seen(5), ".x........");
  outer->setScale(1);
  inner->setClippingEnabled(false);
  EXPECT_EQ(seen(10), "...xxxxx..");
  scene->addChild(square(0, 100, 200));
  EXPECT_EQ(seen(110), "xxxxxxxxxx");
}

TEST_F(ClippingTest, EveryClipLiesWhereItsNodeIsShown) {
  auto layout = [](ui::Layout::ClippingType type) {
    auto* clip = ui::Layout::create();
    clip->setClippingType(type);
    clip->setClippingEnabled(true);
    clip->setContentSize({60, 60});
    clip->setPosition(40, 0);
    return clip;
  };
  auto* view = extension::ScrollView::create({60, 60});
  view->setPosition(40, 0);
  const RefPtr<Node> clips[] = {
      ClippingNode::create(square(40, 0, 60)), ClippingRectangleNode::create(Rect(40, 0, 60, 60)),
      layout(ui::Layout::ClippingType::STENCIL), layout(ui::Layout::ClippingType::SCISSOR), view};
  Camera* camera = Camera::create();
  camera->setCameraFlag(2);
  camera->setPositionX(camera->getPositionX() - 60);
  scene->addChild(camera);
  for (const RefPtr<Node>& clip : clips) {
    clip->addChild(red());
    auto seenAnew = [&](float y) {  // a layout's scissor stays where it was until the layout enters again
      clip->removeFromParent();
      scene->addChild(clip);
      return seen(y);
    };
    EXPECT_EQ(seenAnew(10), "..xxx.....");
    scene->setPosition(20, 0);
    EXPECT_EQ(seenAnew(10), "...xxx....");
    scene->setScale(0.5f);  // around the middle of the window
    EXPECT_EQ(seenAnew(90), "........x.");
    scene->setScale(1);
    scene->setPosition(0, 0);
    clip->setCameraMask(2);
    EXPECT_EQ(seenAnew(10), ".....xxx..");
    clip->removeFromParent();
  }
}

TEST_F(ClippingTest, ClipsWorkInsideATextureAndNotIntoIt) {
  auto* texture = RenderTexture::create(200, 50, PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8_OES);
  texture->setPosition(100, 25);
  texture->setAutoDraw(true);
  texture->setClearFlags(GL_COLOR_BUFFER_BIT);
  auto* within = ClippingNode::create(square(-80, -25, 100));  // from 20 to 120
  auto* rectangle = ClippingRectangleNode::create(Rect(-60, -25, 160, 50));
  rectangle->addChild(square(-100, -25, 200));
  within->addChild(rectangle);
  texture->addChild(within);
  auto* around = ClippingNode::create(square(0, 0, 80));
  around->addChild(texture);
  scene->addChild(around);
  within->setPosition(-100, -25);
  within->setStencil(square(20, 0, 100));
  rectangle->setClippingRegion(Rect(40, 0, 160, 50));
  rectangle->removeAllChildren();
  rectangle->addChild(square(0, 0, 200));
  EXPECT_EQ(seen(10), "..xx......");
  around->setInverted(true);
  EXPECT_EQ(seen(10), "....xx....");
}

TEST_F(ClippingTest, ANodeOfTheGamesOwnThatClipsIsDrawnWhenItsChildrenRest) {
  struct Drawing : ClippingNode {
    void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override {
      shape->visit(renderer, transform, flags);
    }
    RefPtr<Node> shape = red();
  };
  auto clip = RefPtr<Drawing>::adopt(new Drawing);
  clip->initWithStencil(square(40, 0, 60));
  clip->addChild(Node::create());
  scene->addChild(clip);
  frames(3);
  EXPECT_EQ(seen(10), "..xxx.....");
}
