#include "engine/extensions/ControlStepper.h"

#include <cmath>

#include "tests/extensions/ControlsTest.h"

using namespace engine;
using namespace engine::extension;

namespace {

class ControlStepperTest : public ControlsTest {
 protected:
  static constexpr float minus = 180, plus = 220;
  ControlStepper* stepper = show(ControlStepper::create(block(40, 30), block(40, 30)), 200, 100);
};

}  // namespace

TEST_F(ControlStepperTest, ATapStepsUpToTheEndOrAroundIt) {
  tap(minus, 100);
  EXPECT_EQ(0, stepper->getValue());
  EXPECT_EQ("256 ", told());
  stepper->setStepValue(60);
  tap(plus, 100);
  EXPECT_EQ(60, stepper->getValue());
  tap(plus, 100);
  EXPECT_EQ(100, stepper->getValue());
  EXPECT_EQ(Color3B(147, 147, 147), stepper->getPlusLabel()->getColor());
  stepper->setValue(std::nan(""));
  EXPECT_EQ(0, stepper->getValue());
  stepper->setValue(100);
  stepper->setWraps(true);
  EXPECT_EQ(Color3B(55, 55, 55), stepper->getPlusLabel()->getColor());
  tap(plus, 100);
  EXPECT_EQ(0, stepper->getValue());
}

TEST_F(ControlStepperTest, ItsSignsFadeWithItsPanelAndNotWithTheirButtons) {
  const auto sign = [&] { return stepper->getPlusLabel(); };
  stepper->getPlusSprite()->setOpacity(0);
  EXPECT_EQ(255, sign()->getDisplayedOpacity());
  stepper->setCascadeOpacityEnabled(true);
  stepper->setCascadeColorEnabled(true);
  stepper->setOpacity(100);
  stepper->setColor(Color3B::BLUE);
  tap(plus, 100);
  EXPECT_EQ(100, sign()->getDisplayedOpacity());
  EXPECT_EQ(Color3B(0, 0, 55), sign()->getDisplayedColor());
}

TEST_F(ControlStepperTest, AHeldButtonRepeatsSlowlyThenFast) {
  touchBegan(plus, 100);
  frame();
  std::string values;
  for (int tick = 0; tick < 17; ++tick) {
    frame(0.151);
    values += std::to_string(int(stepper->getValue()));
  }
  EXPECT_EQ("00111222333444567", values);
  touchEnded(plus, 100);
  frames(10, 0.151);
  EXPECT_EQ(8, stepper->getValue());
}

TEST_F(ControlStepperTest, ATouchThatIsCancelledLeavesOrIsLostStepsNoMore) {
  const std::function<void()> endings[] = {
      [&] { touchCancelled(plus, 100); },
      [&] { touchMoved(plus, 200); },
      [&] {
        stepper->pause();
        touchEnded(plus, 100);
        stepper->resume();
      },
  };
  for (const auto& end : endings) {
    touchBegan(plus, 100);
    EXPECT_EQ(Color3B(166, 166, 166), stepper->getPlusSprite()->getColor());
    end();
    frames(10, 0.151);
    EXPECT_EQ(Color3B::WHITE, stepper->getPlusSprite()->getColor());
    touchEnded(plus, 200);
    EXPECT_EQ("", told());
  }
}
