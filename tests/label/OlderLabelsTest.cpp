#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/label/Label.h"
#include "engine/label/LabelAtlas.h"
#include "engine/label/LabelBMFont.h"
#include "engine/label/LabelTTF.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class OlderLabelsTest : public EngineTest {};

TEST_F(OlderLabelsTest, AnAtlasLabelShowsACellForEachByte) {
  LabelAtlas* label = LabelAtlas::create("888", "label/digits.plist");
  ASSERT_TRUE(label);
  EXPECT_EQ(Size(48, 24), label->getContentSize());
  label->setPosition(100, 100);
  scene->addChild(label);
  frame();
  auto lit = [this](int left) {
    int sum = 0;
    for (int y = 100; y < 124; ++y)
      for (int x = left; x < left + 16; ++x) sum += pixel(float(x), float(y)).g;
    return sum;
  };
  int eight = lit(100);
  EXPECT_GT(eight, 1000);
  EXPECT_NEAR(eight, lit(132), 50);
  label->setString("18888");
  frame();
  EXPECT_LT(lit(100), eight);
  EXPECT_NEAR(eight, lit(164), 50);
  for (bool sameText : {false, true}) {  // colours are the same whichever setter was the last
    label->setOpacity(128);
    if (sameText) label->setString("18888");
    frame();
    EXPECT_NEAR(eight / 2, lit(164), eight / 20);
  }
  label->setString("");
  frame();
  EXPECT_EQ(0, lit(100));
}

TEST_F(OlderLabelsTest, AnAtlasLabelWithoutAPictureKeepsItsText) {
  LabelAtlas* label = LabelAtlas::create();
  label->setString("12");
  scene->addChild(label);
  frame();
  EXPECT_EQ("12", label->getString());
  EXPECT_FALSE(LabelAtlas::create("1", "missing.png", 8, 8, 48));
  EXPECT_FALSE(LabelAtlas::create("1", "missing.plist"));
}

TEST_F(OlderLabelsTest, SizesFollowTheText) {
  LabelTTF* systemFont = LabelTTF::create("a", "Helvetica", 20);
  LabelBMFont* bitmapFont = LabelBMFont::create("AA", "label/small.fnt");
  Size one = systemFont->getContentSize(), two = bitmapFont->getContentSize();
  systemFont->setString("aaaa");
  bitmapFont->setString("AAAA");
  EXPECT_GT(systemFont->getContentSize().width, 3 * one.width);
  EXPECT_GT(bitmapFont->getBoundingBox().size.width, 1.5f * two.width);
}

TEST_F(OlderLabelsTest, ABitmapFontThatFailsChangesNothing) {
  LabelBMFont* label = LabelBMFont::create("AV", "label/small.fnt");
  Size size = label->getContentSize();
  label->setFntFile("missing.fnt");
  EXPECT_EQ("label/small.fnt", label->getFntFile());
  EXPECT_EQ(size, label->getContentSize());
  EXPECT_EQ(label->getLetter(1), label->getChildByTag(1));
  EXPECT_TRUE(label->getLetter(1));
  EXPECT_FALSE(LabelBMFont::create("AV", "missing.fnt"));
}

TEST_F(OlderLabelsTest, ATintOfABitmapFontGoesBackToTheColourThatItFound) {
  LabelBMFont* label = LabelBMFont::create("AV", "label/small.fnt");
  const Node* text = label->getChildren().front();
  label->setColor(Color3B(200, 100, 50));
  scene->addChild(label);
  auto* tint = TintBy::create(0.1f, -50, 50, 100);
  label->runAction(Sequence::createWithTwoActions(tint, tint->reverse()));
  frames(20);
  EXPECT_EQ(Color3B(200, 100, 50), text->getColor());
}

TEST_F(OlderLabelsTest, TheInnerLabelMayBeRemoved) {
  LabelTTF* label = LabelTTF::create("a", "Helvetica", 20);
  label->removeAllChildren();
  label->setString("b");
  EXPECT_EQ("b", label->getString());
}
