/*
 * Draws small coloured squares through one or more cameras and reads single pixels back to see
 * where they landed. The fixture's scene brings its default camera, and tests move the scene, the
 * cameras or the squares between frames, since what a sprite stored about being outside the window
 * must not outlast such a change. The remaining tests compare numbers: unprojected points, view
 * matrices, and the lists of cameras and lights that a scene keeps.
 */
#include "engine/scene/core/Scene.h"

#include "engine/actions/TileGridEffects.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/platform/GLView.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/AmbientLight.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/DirectionLight.h"
#include "engine/scene/core/SpotLight.h"
#include "engine/scene/offscreen/NodeGrid.h"
#include "engine/scene/offscreen/RenderTexture.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class SceneTest : public EngineTest {
 protected:
  // The position is the centre, so a square at 20 covers 10 to 30. It joins the scene at once, and
  // adding it to another node moves it there.
  Sprite* square(float x, float y, const Color3B& color) {  // of 20 x 20
    Sprite* sprite = Sprite::create();
    sprite->setTextureRect({0, 0, 20, 20});
    sprite->setPosition(x, y);
    sprite->setColor(color);
    scene->addChild(sprite);
    return sprite;
  }
};

TEST_F(SceneTest, BothProjectionsShowThePlaneAsTheWindow) {
  square(20, 300, Color3B::RED);
  // The first projection comes again at the end, so that switching back is tested as well.
  for (auto projection : {Director::Projection::_3D, Director::Projection::_2D, Director::Projection::_3D}) {
    director->setProjection(projection);
    frame();
    EXPECT_COLOR(Color4B::RED, pixel(12, 308));
    EXPECT_COLOR(Color4B::RED, pixel(28, 292));
    EXPECT_COLOR(Color4B::BLACK, pixel(31, 300));
  }
}

TEST_F(SceneTest, AMovedSceneMovesItsPictureOnce) {
  square(20, 20, Color3B::RED);
  scene->setPosition(100, 50);
  frame();
  // The square moves to 120, 70 and covers 110 to 130 and 60 to 80. Applying the move twice would
  // put it at 220, 120.
  EXPECT_COLOR(Color4B::RED, pixel(112, 62));
  EXPECT_COLOR(Color4B::RED, pixel(128, 78));
  EXPECT_COLOR(Color4B::BLACK, pixel(20, 20));
}

TEST_F(SceneTest, AMovedSceneHasItsGridEffectsAndPicturesWithIt) {
  scene->setPosition(-600, 0);
  NodeGrid* grid = NodeGrid::create();
  // Less the 600 of the scene, the squares appear at 20 and 460, near both ends of the window.
  grid->addChild(square(620, 20, Color3B::RED));
  grid->addChild(square(1060, 20, Color3B::RED));
  scene->addChild(grid);
  // Lasts so long that after two frames the effect is running but has hardly begun.
  grid->runAction(TurnOffTiles::create(100, {8, 8}));
  RenderTexture* picture = RenderTexture::create(40, 40);
  picture->addChild(square(20, 20, Color3B::GREEN));
  picture->setAutoDraw(true);
  // Appears at 200, and its 40 pixels cover 180 to 220. The green square fills only 190 to 210, so
  // 185 shows the empty margin.
  picture->getSprite()->setPosition(800, 100);
  scene->addChild(picture);
  frames(2);
  EXPECT_COLOR(Color4B::RED, pixel(12, 20));
  EXPECT_COLOR(Color4B::RED, pixel(468, 20));
  EXPECT_COLOR(Color4B::GREEN, pixel(200, 100));
  EXPECT_COLOR(Color4B::BLACK, pixel(185, 100));

  const Vec3 middle(240, 160, 0);
  Vec3 point;
  scene->getDefaultCamera()->unproject({480, 320}, &middle, &point);
  // The middle of the view must still be at 240, although the scene was moved by 600.
  EXPECT_NEAR(240, point.x, 0.1);
}

TEST_F(SceneTest, EachCameraDrawsTheNodesThatShareABitWithIt) {
  Sprite *both = square(20, 20, Color3B::RED), *second = square(60, 20, Color3B::GREEN);
  // The mask 3 shares a bit with both cameras, the mask 2 only with the one added below.
  both->setCameraMask(3);
  second->setCameraMask(2);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(60, 20));

  Camera* camera = Camera::createOrthographic(480, 320, -100, 100);
  camera->setCameraFlag(2);
  camera->setPositionY(-100);  // shows everything 100 higher
  scene->addChild(camera);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(20, 20));
  EXPECT_COLOR(Color4B::RED, pixel(20, 120));
  EXPECT_COLOR(Color4B::GREEN, pixel(60, 120));
  EXPECT_COLOR(Color4B::BLACK, pixel(60, 20));
  EXPECT_EQ(2u, scene->getCameras().size());
  // Leaving the tree must also take the camera off the scene's list.
  camera->removeFromParent();
  EXPECT_EQ(1u, scene->getCameras().size());
}

TEST_F(SceneTest, APictureOfTheSceneHoldsWhatEachCameraShows) {
  square(20, 20, Color3B::RED);
  square(1020, 1020, Color3B::GREEN)->setCameraMask(2);
  Camera* camera = Camera::createOrthographic(240, 160, -100, 100);  // shows everything twice as large
  camera->setCameraFlag(2);
  // The camera sees 970 to 1210 at double size. The square covers 1010 to 1030, which becomes 80
  // to 120 in the picture.
  camera->setPosition(970, 970);
  scene->addChild(camera);
  frame();
  RenderTexture* picture = RenderTexture::create(480, 320);
  picture->setPosition(240, 160);
  // What is visited between begin() and end() goes into the picture instead of the window.
  picture->begin();
  scene->visit();
  picture->end();
  Scene* other = Scene::create();
  other->addChild(picture);
  director->pushScene(other);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(28, 28));
  EXPECT_COLOR(Color4B::GREEN, pixel(82, 82));
  EXPECT_COLOR(Color4B::GREEN, pixel(118, 118));
  EXPECT_COLOR(Color4B::BLACK, pixel(122, 100));
}

TEST_F(SceneTest, WhatMovesIntoTheWindowIsDrawnBesideOtherCameras) {
  Sprite* moved = square(600, 20, Color3B::RED);
  frame();                            // the sprite stores that it can't be seen
  Camera* camera = Camera::create();  // draws before the default one
  camera->setCameraFlag(2);
  scene->addChild(camera);
  // The other camera visits the sprite first, and the default one must still learn of the move.
  moved->setPositionX(100);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(100, 20));
}

TEST_F(SceneTest, ACameraThatMovesAwayShowsWhatLayOutsideTheWindow) {
  square(600, 100, Color3B::RED);
  frame();  // the sprite stores that it can't be seen
  // Moving the camera by 400 brings the square from 600 to 200.
  scene->getDefaultCamera()->setPositionX(240 + 400);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(200, 100));
}

TEST_F(SceneTest, AWiderWindowShowsWhatLayOutside) {
  square(600, 100, Color3B::RED);
  frames(2);
  director->getEventDispatcher()->removeAllEventListeners();  // but the scene's own
  // Doubles the width of 480, so that 600 lies inside without any node having moved.
  view->setDesignResolutionSize(960, 640, ResolutionPolicy::EXACT_FIT);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(600, 100));
}

TEST_F(SceneTest, UnprojectsTheMiddleOfTheViewStraightAhead) {
  Vec3 source(240, 160, 0), point;
  scene->getDefaultCamera()->unproject({480, 320}, &source, &point);
  EXPECT_NEAR(240, point.x, 0.1);
  EXPECT_NEAR(160, point.y, 0.1);
  // A depth of 0 is the near plane, which lies 10 in front of the eye.
  EXPECT_NEAR(director->getZEye() - 10, point.z, 0.1);
}

TEST_F(SceneTest, AnEmptiedSceneStillShowsWhatIsAddedToIt) {
  square(20, 20, Color3B::GREEN);
  // The default camera must go on drawing afterwards, or the red square would not appear.
  scene->removeAllChildren();
  square(60, 20, Color3B::RED);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(20, 20));
  EXPECT_COLOR(Color4B::RED, pixel(60, 20));
}

TEST_F(SceneTest, ACameraLooksAtItsTargetFromEverySide) {
  const Vec3 places[] = {{500, 200, 0},  {-500, 200, 0},  {500, -200, 0.01f},
                         {0, 200, -500}, {300, 100, 400}, {0, 0, -9}};
  auto camera = Camera::createPerspective(60, 1.5f, 1, 1000);
  // Two upward directions with six places give twelve views, each compared with the matrix
  // computed directly.
  for (const Vec3& up : {Vec3(0, 1, 0), Vec3(0.3f, 1, 0.2f)})
    for (const Vec3& place : places) {
      camera->setPosition3D(place);
      camera->lookAt({}, up);
      Mat4 wanted;
      Mat4::createLookAt(place, {}, up, &wanted);
      for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(wanted.m[i], camera->getViewMatrix().m[i], 0.001f) << place.x << " " << i;
    }
}

TEST_F(SceneTest, ACameraOutlivesItsScene) {
  RefPtr<Camera> camera = Camera::create();
  {
    Scene* other = new Scene;
    other->addChild(camera);
    camera->setScene(other);
    // Destroys the scene while the camera is still held here, so the camera must not keep pointing
    // to it.
    other->release();
  }
  camera->setScene(scene);
  // Counts the default camera and this one.
  EXPECT_EQ(2u, scene->getCameras().size());
  camera->setScene(nullptr);
}

TEST_F(SceneTest, KnowsTheLightsThatAreInIt) {
  auto* sun = DirectionLight::create({1, 0, 0}, Color3B::WHITE);
  auto* glow = AmbientLight::create(Color3B::RED);
  scene->addChild(sun);
  scene->addChild(glow);
  EXPECT_EQ((std::vector<BaseLight*>{sun, glow}), scene->getLights());
  // A direction along x is stored as a turn of -90 degrees about y, and reading it back must give
  // 1 again.
  EXPECT_NEAR(-90, sun->getRotation3D().y, 1e-3);
  EXPECT_NEAR(1, sun->getDirection().x, 1e-5);
  sun->removeFromParent();
  EXPECT_EQ((std::vector<BaseLight*>{glow}), scene->getLights());
  // The light is still among the scene's children but no longer knows its parent. Removing it must
  // clear the list of lights all the same.
  glow->setParent(nullptr);  // a script's mistake
  scene->removeChild(glow);
  EXPECT_TRUE(scene->getLights().empty());

  auto* spot = SpotLight::create({0, 0, -1}, {1, 2, 3}, Color3B::WHITE, 0.5f, 1, 10);
  // The angle is in radians and is stored as its cosine.
  EXPECT_NEAR(std::cos(0.5f), spot->getCosInnerAngle(), 1e-6);
  EXPECT_EQ(Vec3(1, 2, 3), spot->getPosition3D());
}
