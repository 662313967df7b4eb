// A page with a label of each kind, saved as pictures/labels.png beside the test program.
#include "engine/label/Label.h"
#include "engine/label/LabelAtlas.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class LabelPageTest : public EngineTest {
 protected:
  void place(Node* node, float x, float y) {  // by the upper left corner
    ASSERT_TRUE(node);
    node->setAnchorPoint({0, 1});
    node->setPosition(x, y);
    scene->addChild(node);
  }
  bool isEmpty(int left, int bottom, int right, int top) {
    for (int y = bottom; y < top; ++y)
      for (int x = left; x < right; ++x)
        if (!isColor(Color4B::BLACK, pixel(float(x), float(y)))) return false;
    return true;
  }
};

TEST_F(LabelPageTest, ShowsALabelOfEachKind) {
  const std::string latin = "fonts/DejaVuSans.ttf", chinese = "fonts/DroidSansFallback.ttf";
  place(Label::createWithTTF("TrueType, AVA", latin, 20), 10, 310);

  Label* outlined = Label::createWithTTF("Outlined", latin, 24);
  outlined->setTextColor({255, 220, 80, 255});
  outlined->enableOutline({200, 0, 0, 255}, 2);
  place(outlined, 10, 280);

  Label* glowing = Label::createWithTTF("Glowing", latin, 28);
  glowing->enableGlow({0, 120, 255, 255});
  place(glowing, 10, 240);

  Label* shadowed = Label::createWithTTF("Shadow", latin, 28);
  shadowed->enableShadow({255, 0, 255, 255}, {3, -3});
  place(shadowed, 10, 200);

  TTFConfig config;
  config.fontFilePath = latin;
  config.fontSize = 20;
  config.distanceFieldEnabled = true;
  Label* field = Label::createWithTTF(config, "Distance field");
  field->setScale(1.3f);
  place(field, 10, 160);

  place(Label::createWithBMFont("label/small.fnt", "Bitmap font, wrapped", TextHAlignment::CENTER, 160), 10, 125);
  place(Label::createWithCharMap("label/digits.plist"), 10, 55);
  static_cast<Label*>(scene->getChildren().back())->setString("12:34");
  place(LabelAtlas::create("56:78", "label/digits.plist"), 110, 55);

  Label* system = Label::createWithSystemFont("System font, wrapped and centred", "Helvetica", 16, {130, 0},
                                              TextHAlignment::CENTER);
  system->enableOutline({0, 100, 0, 255}, 2);
  system->enableShadow({120, 120, 120, 255}, {2, -2});
  place(system, 200, 310);

  place(
      Label::createWithTTF("Wrapped, and aligned to the right of its box", latin, 14, {130, 0}, TextHAlignment::RIGHT),
      340, 310);
  place(Label::createWithTTF("中文标签会自动换行，也能居中。你好，世界", chinese, 20, {130, 0}, TextHAlignment::CENTER),
        200, 230);
  Label* lines = Label::createWithTTF("中文标签", chinese, 28);
  lines->enableOutline({0, 0, 200, 255}, 2);
  place(lines, 340, 230);
  place(Label::createWithSystemFont("你好，世界", "Helvetica", 20), 340, 180);
  place(Label::createWithTTF("Breaks within words", latin, 16), 200, 120);
  static_cast<Label*>(scene->getChildren().back())->setLineBreakWithoutSpace(true);
  static_cast<Label*>(scene->getChildren().back())->setMaxLineWidth(70);

  frame();
  capture("labels.png");
  for (Node* label : scene->getChildren()) {
    Rect box = label->getBoundingBox();  // that of the camera has no size
    EXPECT_TRUE(!box.size.height ||
                !isEmpty(int(box.getMinX()), int(box.getMinY()), int(box.getMaxX()), int(box.getMaxY())));
  }
}
