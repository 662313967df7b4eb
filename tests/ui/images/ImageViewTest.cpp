#include "engine/ui/images/ImageView.h"

#include "tests/ui/PaintedTest.h"

using namespace engine;
using ui::ImageView;

namespace {

using ImageViewTest = PaintedTest;

}  // namespace

TEST_F(ImageViewTest, ThePictureFollowsEverySwitchBetweenScalingAndStretching) {
  auto* image = show(ImageView::create("/nine"));
  image->ignoreContentAdaptWithSize(false);
  image->setContentSize({150, 90});
  for (bool stretched : {false, true, false}) {
    image->setScale9Enabled(stretched);
    frame();
    EXPECT_COLOR(ninth(stretched ? 1 : 0, 1), pixel(130, 145));
    EXPECT_COLOR(ninth(2, 0), pixel(248, 188));
    EXPECT_COLOR(Color4B::BLACK, pixel(252, 145));
  }
}

TEST_F(ImageViewTest, WhileItStretchesItKeepsTheSizeItIsGiven) {
  run(R"(image = ccui.ImageView:create('/nine')
         image:setScale9Enabled(true)
         image:setContentSize({width = 150, height = 90})
         image:ignoreContentAdaptWithSize(true)
         copy = image:clone())");
  EXPECT_EQ("150 150", run("return image:getContentSize().width, copy:getContentSize().width"));
  run("image:setScale9Enabled(false) copy:setScale9Enabled(false)");
  EXPECT_EQ("30 30", run("return image:getContentSize().width, copy:getContentSize().width"));
}

TEST_F(ImageViewTest, AFailedLoadIsOneLogLineAndMayBeTriedAgain) {
  auto* image = show(ImageView::create("/red"));
  scripts.takeLog();
  image->loadTexture("late", ImageView::TextureResType::PLIST);
  EXPECT_EQ("Widget: there is no sprite frame \"late\"", scripts.takeLog());
  image->loadTexture("/late");
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(145, 110));
  paint("/late", 8, 8, [](int, int) { return Color4B::GREEN; });
  image->loadTexture("/late");
  EXPECT_TRUE(image->getContentSize().equals({8, 8}));
}

TEST_F(ImageViewTest, ATextureRectShowsThatPartInTheMiddle) {
  show(ImageView::create("/nine"))->setTextureRect({20, 0, 10, 10});
  frame();
  EXPECT_COLOR(ninth(2, 0), pixel(115, 115));
  EXPECT_COLOR(Color4B::BLACK, pixel(105, 115));
}
