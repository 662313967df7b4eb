// What holds for every widget that shows pictures or text.
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/ui/Widget.h"
#include "tests/ui/PaintedTest.h"

using namespace engine;

namespace {

struct Kind {
  const char* name;
  const char* code;  // makes `widget`
};

const Kind kinds[] = {
    {"Button",
     "widget = ccui.Button:create('/nine') widget:setTitleText('Go') widget:setScale9Enabled(true) "
     "widget:setCapInsets({x = 3, y = 3, width = 9, height = 9}) widget:setContentSize({width = 90, height = 40})"},
    {"Button", "widget = ccui.Button:create('/red', '/green')"},
    {"CheckBox", "widget = ccui.CheckBox:create('/red', '/green', '/white', '', '') widget:setSelected(true)"},
    {"Slider",
     "widget = ccui.Slider:create() widget:loadBarTexture('/blue') widget:loadProgressBarTexture('/red') "
     "widget:loadSlidBallTextureNormal('/white') widget:setPercent(50)"},
    {"LoadingBar", "widget = ccui.LoadingBar:create('/halves', 60) widget:setDirection(1)"},
    {"ImageView", "widget = ccui.ImageView:create('/nine')"},
    {"Text", "widget = ccui.Text:create() widget:setString('Plain')"},
    {"Text",
     "widget = ccui.Text:create('one two', 'fonts/DejaVuSans.ttf', 16) widget:ignoreContentAdaptWithSize(false) "
     "widget:setTextAreaSize({width = 50, height = 50}) widget:setTextHorizontalAlignment(2)"},
    {"TextAtlas", "widget = ccui.TextAtlas:create('abc', '/nine', 10, 10, 'a')"},
    {"TextBMFont", "widget = ccui.TextBMFont:create('AB', 'label/small.fnt')"},
    {"TextField",
     "widget = ccui.TextField:create() widget:setPasswordEnabled(true) widget:setPasswordStyleText('#') "
     "widget:setString('secret')"},
    {"RichText",
     "widget = ccui.RichText:create() local white = {r = 255, g = 255, b = 255} "
     "widget:pushBackElement(ccui.RichElementText:create(0, white, 255, 'Rich', 'Sans', 14)) "
     "widget:pushBackElement(ccui.RichElementCustomNode:create(0, white, 255, ccui.ImageView:create('/red')))"},
};

// Counts the visits that reach it, and rests whenever it may.
class Probe : public Node {
 public:
  void visit(Renderer* renderer, const Mat4& transform, unsigned flags) override {
    visits++;
    if (visitTree(renderer, transform, flags)) rest(typeid(Probe));
  }
  int visits = 0;
};

class WidgetKindsTest : public PaintedTest, public testing::WithParamInterface<Kind> {
 protected:
  WidgetKindsTest() {
    scene->addChild(probe, 0, "probe");
    run(GetParam().code);
    run("widget:setPosition(200, 100) scene:getChildByName('probe'):addChild(widget)");
  }
  std::vector<Color4B> picture() {
    frame();
    std::vector<Color4B> pixels;
    for (float y = 70; y < 130; y++)
      for (float x = 100; x < 300; x += 2) pixels.push_back(pixel(x, y));
    return pixels;
  }

  Probe* probe = make<Probe>();
};

}  // namespace

TEST_P(WidgetKindsTest, ItsCloneLooksTheSame) {
  const auto model = picture();
  run("copy = widget:clone() scene:addChild(copy) widget:removeFromParent()");
  EXPECT_TRUE(model == picture());
  EXPECT_EQ(std::string("ccui.") + GetParam().name, run("return tolua.type(copy)"));
  run("copy:removeFromParent()");
  EXPECT_FALSE(model == picture());
}

TEST_P(WidgetKindsTest, ItRestsOutsideTheWindowOnly) {
  const auto first = picture();
  frames(4);
  EXPECT_TRUE(first == picture());
  run("widget:setPositionY(-500)");
  frames(4);
  probe->visits = 0;
  frames(2);
  EXPECT_EQ(0, probe->visits);
  run("widget:setPositionY(100)");
  EXPECT_TRUE(first == picture());
}

TEST_P(WidgetKindsTest, ItOutlivesTheLossOfItsRenderers) {
  frame();
  run("widget:removeAllProtectedChildren()");
  frame();
  run("widget:setContentSize({width = 60, height = 30}) widget:setBright(false) widget:clone()");
  tap(200, 100);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(200, 100));
}

TEST_P(WidgetKindsTest, AnyOfItsEventsMayRemoveIt) {
  for (const char* listen : {"addTouchEventListener", "addEventListener"})
    for (int last = 1; last <= 3; last++) {
      probe->removeAllChildren();
      run(GetParam().code);
      run(std::string("local listen, left = widget.") + listen + ", " + std::to_string(last) + R"(
          widget:setPosition(200, 100)
          widget:setTouchEnabled(true)
          scene:getChildByName('probe'):addChild(widget)
          gone = false
          if listen then listen(widget, function(sender)
            left = left - 1
            if left == 0 then gone = true sender:removeFromParent() end
          end) end)");
      const WeakPtr<Node> watched = probe->getChildren().back();
      frame();
      touchBegan(200, 100);
      touchMoved(201, 100);
      touchEnded(201, 100);
      type("ab");
      backspace();
      frames(2);
      EXPECT_EQ(watched ? "false" : "true", run("return gone"));
    }
}

INSTANTIATE_TEST_SUITE_P(Each, WidgetKindsTest, testing::ValuesIn(kinds),
                         [](const auto& info) { return info.param.name + std::to_string(info.index); });

TEST_F(PaintedTest, EditorsMakeWidgetsByTheirNames) {
  for (std::string name :
       {"Button", "CheckBox", "Slider", "LoadingBar", "ImageView", "Text", "TextAtlas", "TextBMFont", "TextField"}) {
    auto* widget = dynamic_cast<ui::Widget*>(ObjectFactory::getInstance()->createObject(name));
    ASSERT_TRUE(widget) << name;
    EXPECT_EQ(name == "Text" ? "Label" : name, widget->getDescription());
  }
}
