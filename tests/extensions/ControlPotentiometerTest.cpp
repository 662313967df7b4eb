#include "engine/extensions/ControlPotentiometer.h"

#include "tests/extensions/ControlsTest.h"

using namespace engine;
using namespace engine::extension;

namespace {

class ControlPotentiometerTest : public ControlsTest {
 protected:
  static constexpr const char* picture = REPOSITORY "/examples/controls/art/dial.png";  // 104 x 104
  ControlPotentiometer* knob = show(ControlPotentiometer::create(picture, picture, picture), 200, 100);
};

}  // namespace

TEST_F(ControlPotentiometerTest, ATurnAddsItsShareAlsoAcrossTheBottom) {
  knob->setMaximumValue(8);
  touchBegan(200, 140);
  touchMoved(240, 100);
  EXPECT_NEAR(2, knob->getValue(), 0.05);
  touchMoved(230, 70);
  touchMoved(170, 70);
  EXPECT_NEAR(5, knob->getValue(), 0.05);
  EXPECT_NEAR(225, knob->getThumbSprite()->getRotation(), 2);
  EXPECT_NEAR(62.5, knob->getProgressTimer()->getPercentage(), 1);
  EXPECT_TRUE(knob->isSelected());
  touchCancelled(170, 70);
  EXPECT_FALSE(knob->isSelected());
  EXPECT_EQ(Color3B::WHITE, knob->getThumbSprite()->getColor());
}

TEST_F(ControlPotentiometerTest, ItGrowsAndTurnsWhereItStands) {
  knob->setScale(2);
  knob->setRotation(90);
  touchBegan(200, 180);
  touchMoved(280, 100);
  EXPECT_NEAR(0.25, knob->getValue(), 0.01);
}

TEST_F(ControlPotentiometerTest, ItsCornersTakeNoTouchAndANewEndSendsItToTheOther) {
  touchBegan(245, 145);
  EXPECT_FALSE(knob->isSelected());
  knob->setMinimumValue(3);
  EXPECT_EQ(4, knob->getValue());
  knob->setMaximumValue(10);
  EXPECT_EQ(3, knob->getValue());
}
