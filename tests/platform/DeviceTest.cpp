#include "engine/platform/Device.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/platform/FontDefinition.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;
using DeviceTest = EngineTest;

TEST_F(DeviceTest, TiltsAreTurnedToHowTheScreenIsHeld) {
  std::vector<Vec3> samples;
  auto* listener = EventListenerAcceleration::create([&](Acceleration* a, Event*) {
    samples.push_back({float(a->x), float(a->y), float(a->z)});
  });
  director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
  kit::drive::tilt({1, 1, 1, 0});  // off
  Device::setAccelerometerEnabled(true);
  Device::setAccelerometerInterval(0.5);
  using enum kit::Orientation;
  double time = 1;
  for (auto orientation : {Portrait, PortraitUpsideDown, LandscapeRight, LandscapeLeft}) {
    kit::drive::rotate(orientation);
    kit::drive::tilt({0.1, 0.2, 0.3, time});
    kit::drive::tilt({0.1, 0.2, 0.3, time + 0.4});  // too early
    time += 0.5;
  }
  Device::setAccelerometerEnabled(false);
  kit::drive::tilt({1, 1, 1, 9});
  const std::vector<Vec3> expected = {
      {0.1f, 0.2f, 0.3f}, {-0.1f, -0.2f, 0.3f}, {-0.2f, 0.1f, 0.3f}, {0.2f, -0.1f, 0.3f}};
  EXPECT_EQ(samples, expected);
}

TEST_F(DeviceTest, TextBitmapsGrowWithBoxAndStroke) {
  FontDefinition font;
  font.fontName = "fonts/DejaVuSans.ttf";
  font.fontSize = 20;
  int width = 0, height = 0;
  bool premultiplied = false;
  const auto draw = [&](const char* text) {
    const Data data =
        Device::getTextureDataForText(text, font, Device::TextAlign::CENTER, width, height, premultiplied);
    EXPECT_EQ(data.getSize(), width * height * 4);
    return !data.isNull();
  };
  ASSERT_TRUE(draw("Text"));
  EXPECT_TRUE(premultiplied);
  const int textWidth = width, textHeight = height;
  font.strokeEnabled = true;
  font.strokeSize = 1.5;
  ASSERT_TRUE(draw("Text"));
  EXPECT_EQ(width, textWidth + 4);
  EXPECT_EQ(height, textHeight + 4);
  font.strokeEnabled = false;
  font.fontDimensions = {200, 100};
  ASSERT_TRUE(draw("Text"));
  EXPECT_EQ(width, 200);
  EXPECT_EQ(height, 100);
  font.fontDimensions = {1e9f, 1e9f};
  width = height = 0;
  EXPECT_FALSE(draw("Text")) << "larger than any texture";
}
