#include "engine/3d/BillBoard.h"

#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Camera.h"
#include "tests/3d/ModelTest.h"

using namespace engine;

namespace {

const Color4B black(0, 0, 0, 255);

class BillBoardTest : public ModelTest {
 protected:
  BillBoard* add(const Vec3& place, Node* parent) {  // red on the left and green on the right, 80 x 40
    BillBoard* board = BillBoard::create("red_green.png");
    board->setScale(40);
    board->setPosition3D(place);
    parent->addChild(board);
    return board;
  }
};

TEST_F(BillBoardTest, FacesACameraThatCirclesItAndKeepsItsRoll) {
  Camera* camera = Camera::createPerspective(60, 1.5f, 1, 1000);
  camera->setCameraFlag(2);
  scene->addChild(camera);
  BillBoard* board = add({}, scene);
  board->setCameraMask(2);
  for (const Vec3& place : {Vec3(0, 0, 277), Vec3(240, 140, 0), Vec3(-100, -100, -240)}) {
    camera->setPosition3D(place);
    camera->lookAt({}, {0, 1, 0});
    for (const bool rolled : {false, true}) {
      board->setRotation(rolled ? 90 : 0);
      frame();
      EXPECT_COLOR(Color4B::RED, rolled ? pixel(255, 195) : pixel(205, 175));
      EXPECT_COLOR(Color4B::GREEN, rolled ? pixel(225, 125) : pixel(275, 145));
      EXPECT_COLOR(black, rolled ? pixel(275, 160) : pixel(240, 195));
    }
  }
}

TEST_F(BillBoardTest, AtTheSideItTurnsToTheCameraUnlessItIsToStayParallel) {
  BillBoard* board = add({420, 160, 0}, scene);
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(466, 160));  // its outer edge has come nearer
  board->setMode(BillBoard::Mode::FACE_VIEW_PLANE);
  frame();
  EXPECT_COLOR(black, pixel(466, 160));
  EXPECT_COLOR(Color4B::GREEN, pixel(456, 160));
}

TEST_F(BillBoardTest, StaysUprightOnAParentThatTurnsItsBackAndCanRollAllTheWayRound) {
  Node* carrier = Node::create();
  carrier->setPosition(240, 160);
  carrier->setRotation3D({0, 150, 0});
  scene->addChild(carrier);
  BillBoard* board = add({}, carrier);
  const struct {
    float roll;
    int x, y;
  } redAt[] = {{0, 205, 160}, {80, 235, 130}, {100, 245, 130}, {180, 275, 160}};  // as it is seen from behind
  for (const auto& [roll, x, y] : redAt) {
    board->setRotation(roll);
    frame();
    EXPECT_COLOR(Color4B::RED, pixel(x, y)) << roll;
  }
}

TEST_F(BillBoardTest, AllAreOneCallFromBackToFrontAndWallsHideThem) {
  for (const float z : {-10, -50, -30}) add({240, 160, z}, scene)->setColor({std::uint8_t(200 + z), 0, 0});
  frame();
  EXPECT_EQ(1, director->getRenderer()->getBatchCount());
  EXPECT_COLOR(Color4B(190, 0, 0, 255), pixel(212, 160));

  show("arm.c3t", 100);  // its hand covers that place
  Sprite3D* glass = show("arm.c3t", 100, 60);
  glass->setPositionZ(-100);
  glass->setOpacity(100);
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(212, 160));
}

TEST_F(BillBoardTest, AVisitByAScriptTurnsItToTheDefaultCamera) {
  Node* carrier = Node::create();
  carrier->setPosition(240, 160);
  carrier->setRotation3D({0, 80, 0});
  add({}, carrier);
  carrier->visit();
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(205, 160));
}

}  // namespace
