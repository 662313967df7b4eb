#include "engine/ui/images/Button.h"

#include "engine/label/Label.h"
#include "tests/ui/PaintedTest.h"

using namespace engine;
using ui::Button;

namespace {

using ButtonTest = PaintedTest;

}  // namespace

TEST_F(ButtonTest, EachLookShowsItsPictureAndATapReachesTheScript) {
  run(R"(button = ccui.Button:create('/red', '/green', '/blue')
         button:setPosition(125, 110)
         events = ''
         button:addTouchEventListener(function(_, event) events = events .. event end)
         scene:addChild(button))");
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(102, 102));
  touchBegan(148, 118);
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(102, 102));
  touchEnded(148, 118);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(102, 102));
  EXPECT_EQ("02", run("return events"));
  run("button:setBright(false)");
  frame();
  EXPECT_COLOR(Color4B::BLUE, pixel(102, 102));
}

TEST_F(ButtonTest, WithoutAPressedPictureItGrowsOrTurnsGrey) {
  auto* button = Button::create("/white");
  button->ignoreContentAdaptWithSize(false);
  button->setContentSize({200, 100});
  button->setColor({255, 0, 255});
  button->setZoomScale(1);
  show(button);
  EXPECT_COLOR(Color4B::BLACK, pixel(95, 150));
  touchBegan(150, 150);
  frame();
  EXPECT_COLOR(Color4B(255, 0, 255, 255), pixel(95, 150));
  EXPECT_FLOAT_EQ(11, button->getTitleRenderer()->getScaleX());
  touchEnded(150, 150);

  button->setScale9Enabled(true);
  touchBegan(150, 150);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(95, 150));
  EXPECT_COLOR(Color4B(166, 0, 166, 255), pixel(102, 150));
  touchEnded(150, 150);
  frame();
  EXPECT_COLOR(Color4B(255, 0, 255, 255), pixel(298, 198));
}

TEST_F(ButtonTest, ThePressedPictureZoomsInAndTheNormalOneBack) {
  auto* button = Button::create("/red", "/green");
  button->setPressedActionEnabled(true);
  button->setBright(true);  // starts a zoom before the size is known
  button->ignoreContentAdaptWithSize(false);
  button->setContentSize({100, 40});
  show(button);
  frames(6);
  EXPECT_FLOAT_EQ(2, button->getVirtualRenderer()->getScaleX());
  touchBegan(150, 120);
  EXPECT_FLOAT_EQ(2, button->getVirtualRenderer()->getScaleX());
  frames(6);
  EXPECT_FLOAT_EQ(2.1f, button->getVirtualRenderer()->getScaleX());
  touchEnded(150, 120);
  EXPECT_FLOAT_EQ(2.1f, button->getVirtualRenderer()->getScaleX());
  frames(6);
  EXPECT_FLOAT_EQ(2, button->getVirtualRenderer()->getScaleX());
}

TEST_F(ButtonTest, ItsSizeComesFromPictureOrTitle) {
  auto* button = Button::create();
  button->setTitleFontName("fonts/DejaVuSans.ttf");
  button->setTitleText("A wide title for it");
  const Size title = button->getTitleRenderer()->getContentSize();
  EXPECT_GT(title.width, 50);
  EXPECT_TRUE(button->getContentSize().equals(title));
  button->loadTextureNormal("/red");
  EXPECT_TRUE(button->getContentSize().equals({50, 20}));
  button->setUnifySizeEnabled(true);
  button->setTitleFontSize(10);
  EXPECT_TRUE(button->getContentSize().equals({title.width, 20}));
}

TEST_F(ButtonTest, InsetsLargerThanThePictureAreDropped) {
  auto* button = Button::create("/red", "/halves");
  button->setCapInsets({5, 6, 60, 8});
  EXPECT_TRUE(button->getCapInsetsNormalRenderer().equals({0, 6, 0, 8}));
  EXPECT_TRUE(button->getCapInsetsPressedRenderer().equals({5, 6, 60, 8}));
}

TEST_F(ButtonTest, APressedPictureThatIsMissingDoesNotMakeItVanish) {
  scripts.takeLog();
  show(Button::create("/red", "missing.png"));
  EXPECT_EQ("TextureCache: cannot load missing.png", scripts.takeLog());
  touchBegan(110, 110);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(110, 110));
}
