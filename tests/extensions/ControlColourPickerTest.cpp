#include "engine/extensions/ControlColourPicker.h"

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/director/Director.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"
#include "kit/files.h"
#include "tests/extensions/ControlsTest.h"

using namespace engine;
using namespace engine::extension;

namespace {

class ControlColourPickerTest : public ControlsTest {
 protected:
  // The ring lies around (200, 160), the square from (170.5, 130.5) to (234.5, 194.5).
  ControlColourPicker* picker = show(ControlColourPicker::create(), 210, 160);
  Color4B chosen() const { return Color4B(picker->getColor()); }
};

}  // namespace

TEST(ControlHelperTest, ColoursGoToHueSaturationAndValueAndBack) {
  const std::pair<ControlRgba, ControlHsv> cases[] = {
      {{1, 0.25, 0}, {15, 1, 1}},       {{0.75, 1, 0}, {75, 1, 1}},  {{0.5, 1, 0.625}, {135, 0.5, 1}},
      {{0, 0.375, 0.5}, {195, 1, 0.5}}, {{0.25, 0, 1}, {255, 1, 1}}, {{1, 0, 0.75}, {315, 1, 1}},
      {{0, 0, 0}, {-1, 0, 0}},
  };
  for (const auto& [rgb, hsv] : cases) {
    const ControlHsv there = ControlHelper::hsvFromRgb(rgb);
    const ControlRgba back = ControlHelper::rgbFromHsv(hsv);
    EXPECT_EQ(std::tuple(hsv.hue, hsv.saturation, hsv.value), std::tuple(there.hue, there.saturation, there.value));
    EXPECT_EQ(std::tuple(rgb.r, rgb.g, rgb.b), std::tuple(back.r, back.g, back.b));
  }
  EXPECT_TRUE(std::isnan(ControlHelper::hsvFromRgb({1, 1, 1}).hue));
  EXPECT_EQ(Color3B::RED, ControlHelper::colorFromHsv({360, 1, 1}));
}

TEST_F(ControlColourPickerTest, TheChosenColourIsTheOneThatWasUnderTheFinger) {
  picker->setColor(Color3B::RED);
  EXPECT_EQ("", told());
  for (Vec2 point : {Vec2(200, 232), Vec2(272, 160), Vec2(250, 110), Vec2(190, 180), Vec2(220, 150)}) {
    frame();
    const Color4B seen = pixel(point.x, point.y);
    tap(point.x, point.y);
    EXPECT_TRUE(isColor(seen, chosen(), 8)) << point.x << ", " << point.y;
    EXPECT_EQ("256 ", told());
  }
  tap(200, 245);  // on the panel
  EXPECT_EQ("", told());
}

TEST_F(ControlColourPickerTest, ItShrinksWhereItStands) {
  picker->setColor(Color3B::RED);
  picker->setScale(0.5f);
  frame();
  const Color4B seen = pixel(241, 160);
  tap(241, 160);
  EXPECT_EQ("256 ", told());
  EXPECT_TRUE(isColor(seen, chosen(), 8));
}

TEST_F(ControlColourPickerTest, AGreyStaysGreyWhenItsHueIsTurnedAndStandsAtRed) {
  picker->setColor(Color3B::WHITE);
  EXPECT_NEAR(-79.5, picker->getHuePicker()->getSlider()->getPositionX(), 0.01);
  EXPECT_EQ(Color3B::RED, picker->getcolourPicker()->getBackground()->getColor());
  tap(272, 160);
  EXPECT_COLOR(Color4B::WHITE, chosen());
  tap(165, 200);  // beyond the square's corner
  EXPECT_TRUE(isColor(Color4B(0, 255, 255, 255), chosen(), 4));
}

TEST_F(ControlColourPickerTest, ItShowsAlsoAfterAllTexturesWereRemoved) {
  frame();
  const Color4B ring = pixel(272, 160);
  picker->removeFromParent();
  director->getTextureCache()->removeAllTextures();
  show(ControlColourPicker::create(), 210, 160);
  frame();
  EXPECT_COLOR(ring, pixel(272, 160));
}

TEST_F(ControlColourPickerTest, AGamesOwnSheetComesBeforeThatOfTheEngine) {
  const std::string name = "extensions/CCControlColourPickerSpriteSheet.plist";
  FileUtils* files = FileUtils::getInstance();
  EXPECT_EQ(std::filesystem::canonical(REPOSITORY "/resources/" + name),
            std::filesystem::canonical(files->fullPathForFilename(name)));
  EXPECT_FALSE(files->isFileExist("extensions/../make.py"));
  const std::string game = files->getWritablePath() + "game/";
  std::filesystem::create_directories(game + "extensions");
  std::ofstream(game + name) << "own";
  files->addSearchPath(game);
  EXPECT_EQ("own", files->getStringFromFile(name));
  std::filesystem::remove_all(game);
}
