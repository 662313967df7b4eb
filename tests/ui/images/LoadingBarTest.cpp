#include "engine/ui/images/LoadingBar.h"

#include <cmath>

#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "tests/ui/PaintedTest.h"

using namespace engine;
using ui::LoadingBar;

namespace {

class LoadingBarTest : public PaintedTest {
 protected:
  // A letter for each 20 points from x = 100: red, green, blue, or a point for nothing.
  std::string picture() {
    frame();
    std::string letters;
    for (float x = 110; x < 300; x += 20) {
      const Color4B color = pixel(x, 110);
      letters += color.r ? 'r' : color.g ? 'g' : color.b ? 'b' : '.';
    }
    return letters;
  }
};

}  // namespace

TEST_F(LoadingBarTest, ItFillsFromEitherSideCutOffOrStretched) {
  show(LoadingBar::create("/halves", 70))->setName("bar");
  run("bar = scene:getChildByName('bar')");
  const std::pair<const char*, const char*> steps[] = {
      {"", "rrrrrgg..."},
      {"bar:setDirection(1)", "...ggrrrrr"},
      {"bar:loadTexture('/halves')", "...ggrrrrr"},
      {"bar:setPercent(250)", "gggggrrrrr"},
      {"bar:setPercent(0 / 0)", ".........."},
      {"bar:setPercent(40) bar:setScale9Enabled(true) bar:setCapInsets({x = 2, y = 2, width = 196, height = 16})",
       "......rrgg"},
      {"bar:setDirection(0)", "rrgg......"},
      {"bar:setScale9Enabled(false)", "rrrr......"},
      {"bar:ignoreContentAdaptWithSize(false) bar:loadTexture('/blue')", "bbbb......"},
  };
  for (auto [code, expected] : steps) {
    run(code);
    EXPECT_EQ(expected, picture()) << code;
  }
}

TEST_F(LoadingBarTest, ATrimmedFrameIsCutWhereItStoodAndShowsNoNeighbour) {
  for (bool rotated : {false, true}) {
    // Of 200 points the sheet holds those from 20 to 140: 60 red, 60 green.
    Texture2D* sheet = paint(rotated ? "/turned" : "/upright", 256, 256, [&](int x, int y) {
      const int along = rotated ? y : x;
      return along < 60 ? Color4B::RED : along < 120 ? Color4B::GREEN : Color4B::BLUE;
    });
    SpriteFrameCache::getInstance()->addSpriteFrame(
        SpriteFrame::createWithTexture(sheet, {0, 0, 120, 20}, rotated, {-20, 0}, {200, 20}), "bar");
    auto* bar = LoadingBar::create();
    bar->loadTexture("bar", LoadingBar::TextureResType::PLIST);
    show(bar);
    EXPECT_EQ(".rrrggg...", picture());
    bar->setPercent(50);
    EXPECT_EQ(".rrrg.....", picture());
    bar->setDirection(LoadingBar::Direction::RIGHT);
    EXPECT_EQ(".....grrr.", picture());
    bar->removeFromParent();
  }
}

TEST_F(LoadingBarTest, AStretchedBarEndsAtItsPercentageAndStaysInItsTrack) {
  paint("/borders", 60, 20, [](int x, int) { return x < 20 ? Color4B::RED : x < 40 ? Color4B::GREEN : Color4B::BLUE; });
  auto* bar = LoadingBar::create("/borders", 100);
  bar->setScale9Enabled(true);
  bar->setContentSize({200, 20});
  show(bar);
  auto ends = [this] {
    frame();
    std::pair<int, int> found(0, 0);
    for (int x = 50; x < 350; ++x) {
      const Color4B color = pixel(float(x) + 0.5f, 110);
      if (color.r || color.g || color.b) found = {found.first ? found.first : x, x + 1};
    }
    return found;
  };
  for (int percent : {0, 1, 5, 9, 10, 15, 19, 20, 21, 50, 100}) {
    const int length = percent * 2;
    bar->setPercent(float(percent));
    bar->setDirection(LoadingBar::Direction::LEFT);
    EXPECT_EQ(length ? std::pair(100, 100 + length) : std::pair(0, 0), ends()) << percent;
    bar->setDirection(LoadingBar::Direction::RIGHT);
    EXPECT_EQ(length ? std::pair(300 - length, 300) : std::pair(0, 0), ends()) << percent;
  }
  bar->setPercent(15);
  EXPECT_EQ("........rb", picture());
  EXPECT_COLOR(Color4B::BLUE, pixel(285, 110));
  bar->setCapInsets({1, 1, 58, 18});  // now the borders have room
  frame();
  EXPECT_COLOR(Color4B::GREEN, pixel(285, 110));
}
