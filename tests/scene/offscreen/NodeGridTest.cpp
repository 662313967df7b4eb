#include "engine/scene/offscreen/NodeGrid.h"

#include "engine/actions/GridActions.h"
#include "engine/actions/TileGridEffects.h"
#include "engine/actions/VertexGridEffects.h"
#include "engine/director/Director.h"
#include "engine/platform/GLView.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/offscreen/ClippingRectangleNode.h"
#include "engine/scene/offscreen/GridBase.h"
#include "engine/scene/offscreen/RenderTexture.h"
#include "engine/scene/sprite/Sprite.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class NodeGridTest : public EngineTest {
 protected:
  Sprite* patch(Vec2 position, const Color3B& color) {
    Sprite* sprite = Sprite::create();
    sprite->setTextureRect(Rect(0, 0, 100, 100));
    sprite->setPosition(position);
    sprite->setColor(color);
    return sprite;
  }
  NodeGridTest() {
    scene->addChild(patch({80, 80}, Color3B::GREEN));
    grid = NodeGrid::create();
    grid->addChild(patch({100, 200}, Color3B::RED));
    scene->addChild(grid);
    scene->addChild(patch({400, 80}, Color3B::BLUE));
  }
  NodeGrid* grid;
};

}  // namespace

TEST_F(NodeGridTest, AFlatGridShowsTheSamePicture) {
  grid->runAction(TurnOffTiles::create(100, {8, 8}));
  for (int i = 0; i < 2; ++i) {
    frame();
    EXPECT_COLOR(Color4B::RED, pixel(100, 200));
    EXPECT_COLOR(Color4B::GREEN, pixel(60, 60));  // shines through where the grid is empty
    EXPECT_COLOR(Color4B::BLUE, pixel(400, 80));  // and what comes after it is in its place
    EXPECT_COLOR(Color4B::BLACK, pixel(300, 200));
  }
}

TEST_F(NodeGridTest, AnEffectMovesThePictureUntilTheGridIsStopped) {
  grid->runAction(SplitRows::create(1, 1));
  frame();
  frame(0.125);
  EXPECT_COLOR(Color4B::RED, pixel(40, 200));  // 60 to the left
  EXPECT_COLOR(Color4B::BLACK, pixel(120, 200));
  EXPECT_COLOR(Color4B::BLUE, pixel(400, 80));
  grid->stopAllActions();
  grid->runAction(StopGrid::create());
  frame();
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(120, 200));
}

TEST_F(NodeGridTest, AnEffectReachesAllOfAWindowThatGrew) {
  grid->addChild(patch({800, 200}, Color3B::GREEN));
  grid->runAction(SplitRows::create(1, 1));
  frame();
  frame(0.125);
  grid->stopAllActions();  // the shape stays: everything is an eighth of the window to the left
  view->setDesignResolutionSize(480, 320, ResolutionPolicy::FIXED_HEIGHT);
  kit::drive::setScreen({960, 320});
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(20, 200));
  EXPECT_COLOR(Color4B::BLACK, pixel(40, 200));
  EXPECT_COLOR(Color4B::GREEN, pixel(635, 200));
  EXPECT_COLOR(Color4B::GREEN, pixel(725, 200));
}

TEST_F(NodeGridTest, AnEffectMayEndAfterAScriptHasDrawnIt) {
  grid->runAction(TurnOffTiles::create(100, {8, 8}));
  frame();
  RenderTexture* picture = RenderTexture::create(480, 320);
  picture->setPosition(240, 160);
  picture->begin();
  grid->visit();
  picture->end();
  grid->getGrid()->setActive(false);
  grid->removeAllChildren();
  scene->addChild(picture);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(100, 200));
}

TEST_F(NodeGridTest, ThePictureCoversWhatIsBehindHoweverItsLastNodeIsBlended) {
  Sprite* light = patch({300, 200}, Color3B::WHITE);
  light->setBlendFunc(BlendFunc::ADDITIVE);
  grid->addChild(patch({80, 80}, Color3B::RED));  // over a green one
  grid->addChild(light);
  grid->runAction(TurnOffTiles::create(100, {8, 8}));
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(80, 80));
}

TEST_F(NodeGridTest, TheWholeSceneIsInTheGridAsSharpAsBeforeAtAnyContentScale) {
  for (float scale : {1.f, 2.f, 0.5f}) {
    director->setContentScaleFactor(scale);
    Sprite* line = patch({240.5f, 160}, Color3B::WHITE);
    line->setTextureRect({0, 0, 1, 100});
    grid->addChild(line);
    auto* clip = ClippingRectangleNode::create(Rect(250, 200, 50, 50));
    clip->addChild(patch({300, 250}, Color3B::WHITE));
    grid->addChild(clip);
    grid->runAction(TurnOffTiles::create(100, {8, 8}));
    frame();
    EXPECT_COLOR(Color4B::WHITE, pixel(252, 202));
    EXPECT_COLOR(Color4B::WHITE, pixel(297, 247));
    EXPECT_COLOR(Color4B::BLACK, pixel(303, 247));
    EXPECT_COLOR(Color4B::BLACK, pixel(297, 253));
    EXPECT_COLOR(Color4B::RED, pixel(145, 245));
    for (float x : {239, 240, 241}) EXPECT_COLOR(x == 240 ? Color4B::WHITE : Color4B::BLACK, pixel(x, 160));
    clip->removeFromParent();
    line->removeFromParent();
    grid->setGrid(nullptr);
  }
  director->setContentScaleFactor(1);
}

TEST_F(NodeGridTest, AnotherCameraShowsItsGridsAndWhatComesAfterThem) {
  Node* world = Node::create();
  const Color3B colors[] = {Color3B::RED, Color3B::GREEN, Color3B::BLUE};
  for (int i = 0; i < 3; ++i) {
    Sprite* shown = patch({1100 + 140 * float(i), 1250}, colors[i]);
    Node* parent = i < 2 ? NodeGrid::create() : Node::create();
    parent->addChild(shown);
    world->addChild(parent);
    if (i < 2) parent->runAction(TurnOffTiles::create(100, {8, 8}));
  }
  world->setCameraMask(2);
  scene->addChild(world);
  Camera* camera = Camera::create();
  camera->setCameraFlag(2);
  camera->setPosition(1240, 1160);
  scene->addChild(camera);
  frames(2);
  for (int i = 0; i < 3; ++i) EXPECT_COLOR(Color4B(colors[i]), pixel(145 + 140 * float(i), 205)) << i;
  EXPECT_COLOR(Color4B::BLUE, pixel(400, 80));  // and so does the scene's own camera
}

TEST_F(NodeGridTest, TheTargetIsDrawnBelowTheChildren) {
  grid->setTarget(patch({120, 200}, Color3B::YELLOW));
  grid->runAction(Waves3D::create(1, {8, 8}, 1, 0));
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(140, 200));
  EXPECT_COLOR(Color4B::YELLOW, pixel(160, 200));
  capture("grid.png");
}
