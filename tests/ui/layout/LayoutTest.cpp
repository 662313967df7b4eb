/*
 * Checks how layout containers place their children, paint their background, clip what they hold
 * and keep taps from what they cut away. The tests build a small widget tree in the fixture's
 * scene, let frames run, and then compare positions or read single pixels. A changed linear layout
 * needs a frame before its children move, whereas the relative tests call forceDoLayout and look
 * at once. Coordinates run upwards from the lower left corner, so a top margin lowers y.
 */
#include "engine/ui/layout/Layout.h"

#include "engine/content2d/transitions/MovingTransitions.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Helper.h"
#include "engine/ui/layout/Box.h"
#include "engine/ui/layout/LayoutComponent.h"
#include "tests/ui/ScreenTest.h"

using namespace engine;
using namespace engine::ui;

namespace {

using LayoutTest = ScreenTest;
using Gravity = LinearLayoutParameter::LinearGravity;
using Align = RelativeLayoutParameter::RelativeAlign;

// The cast is unchecked, so the widget must already be in a container that gave it a relative
// parameter. `name` is what siblings refer to, and `to` is the sibling this widget leans on. The
// parameter is returned so that a margin can be chained on.
RelativeLayoutParameter* relative(Widget* widget, int align, const char* name, const char* to) {
  auto* parameter = static_cast<RelativeLayoutParameter*>(widget->getLayoutParameter());
  parameter->setAlign(Align(align));
  parameter->setRelativeName(name);
  parameter->setRelativeToWidgetName(to);
  return parameter;
}

// The margins are left 1, top 2, right 3 and bottom 4. In a column the first widget gets y = 100 -
// 2 - 20 = 78; the second then starts at 78 - 4 = 74, which puts its centre at 64. In a row the
// second centre has x = 1 + 50 + 3 + 25 = 79.
TEST_F(LayoutTest, StacksAndRowsKeepMarginsAndGravity) {
  const struct {
    Layout::Type type;
    // Gravity counts only across the direction of the stack, so BOTTOM in a column and RIGHT in a
    // row change nothing. The left and top margins shift the result whatever the side: RIGHT in a
    // column gives 200 - 50 + 1 = 151, and BOTTOM in a row gives 0 - 2 = -2.
    Gravity gravity;
    Vec2 first, second;
  } cases[] = {
      {Layout::Type::VERTICAL, Gravity::BOTTOM, {1, 78}, {25, 64}},
      {Layout::Type::VERTICAL, Gravity::RIGHT, {151, 78}, {25, 64}},
      {Layout::Type::VERTICAL, Gravity::CENTER_HORIZONTAL, {76, 78}, {25, 64}},
      {Layout::Type::HORIZONTAL, Gravity::RIGHT, {1, 78}, {79, 90}},
      {Layout::Type::HORIZONTAL, Gravity::BOTTOM, {1, -2}, {79, 90}},
      {Layout::Type::HORIZONTAL, Gravity::CENTER_VERTICAL, {1, 38}, {79, 90}},
  };
  for (const auto& each : cases) {
    auto* layout = add<Layout>(scene, {0, 0, 200, 100});
    Widget* first = add(layout, {0, 0, 50, 20});
    // A plain node is no widget and takes no room: the expected place of the second widget follows
    // directly from the first.
    layout->addChild(Node::create());
    Widget* second = add(layout, {0, 0, 50, 20});
    // With a centred anchor the expected position is the middle of the widget, not its corner.
    second->setAnchorPoint({0.5f, 0.5f});
    layout->setLayoutType(each.type);
    auto* parameter = static_cast<LinearLayoutParameter*>(first->getLayoutParameter());
    parameter->setMargin({1, 2, 3, 4});
    parameter->setGravity(each.gravity);
    frame();
    EXPECT_TRUE(isAt(each.first, first)) << int(each.gravity);
    EXPECT_TRUE(isAt(each.second, second)) << int(each.gravity);
  }
}

// The index into `places` is the alignment number. Up to 9 the widget is placed in the box, as in
// 3: x = 200 - 20 - 3 = 177, y = 100 - 10 - 2 = 88. From 10 it is placed around the sibling, as in
// 13: x = 80 - 20 - 3 = 57, y = 65 - 10 - 2 = 53. On a centred axis the margins have no effect,
// and 22 ends at the origin without them.
TEST_F(LayoutTest, EveryAlignmentHasItsPlaceWhateverTheOrderOfTheChildren) {
  // The sibling covers 80 to 120 and 35 to 65.
  const Vec2 places[] = {{1, 88},   {1, 88},   {90, 88},  {177, 88}, {1, 45},  {90, 45}, {177, 45}, {1, 4},
                         {90, 4},   {177, 4},  {81, 69},  {90, 69},  {97, 69}, {57, 53}, {57, 45},  {57, 39},
                         {121, 53}, {121, 45}, {121, 39}, {81, 23},  {90, 23}, {97, 23}, {0, 0}};
  RelativeBox* box = RelativeBox::create({200, 100});
  // This widget is added before the sibling it refers to, so the box has to place the later child
  // first.
  Widget* widget = add(box, {0, 0, 20, 10});
  relative(add(box, {0, 0, 40, 30}), 5, "middle", "");
  for (int align = 0; align < int(std::size(places)); ++align) {
    relative(widget, align, "", "middle")->setMargin({1, 2, 3, 4});
    box->forceDoLayout();
    EXPECT_TRUE(isAt(places[align], widget)) << align;
    // Child 0 of the clone is the copy of `widget`, which shows that names, alignment and margins
    // are copied too.
    EXPECT_TRUE(isAt(places[align], static_cast<Layout*>(box->clone())->getChildren()[0]));
  }
}

// Neither a nor b can be placed before the other, so the layout has to give up on the pair instead
// of looping, and both keep the positions they were given. The third widget names nobody and lands
// at the origin plus its left margin of 3.
TEST_F(LayoutTest, WidgetsThatReferToEachOtherStayAndAnUnknownNameMeansTheOrigin) {
  RelativeBox* box = RelativeBox::create({200, 100});
  Widget *a = add(box, {5, 5, 9, 9}), *b = add(box, {7, 7, 9, 9}), *lost = add(box, {9, 9, 9, 9});
  relative(a, 17, "a", "b");
  relative(b, 17, "b", "a");
  relative(lost, 17, "", "nobody")->setMargin({3, 0, 0, 0});
  box->forceDoLayout();
  EXPECT_TRUE(isAt({5, 5}, a));
  EXPECT_TRUE(isAt({7, 7}, b));
  EXPECT_TRUE(isAt({3, 0}, lost));
}

TEST_F(LayoutTest, ALayoutThatRestsStillFollowsRequests) {
  run(R"(box = ccui.VBox:create({width = 100, height = 100})
         child = ccui.Widget:create()
         box:addChild(child)
         scene:addChild(box))");
  frames(4);
  // Changing the margin behind the layout's back does not mark the layout as changed, so the next
  // frame leaves the child at 100.
  run("child:getLayoutParameter():setMargin({top = 30})");
  frame();
  // The request only marks the layout: the position read in the same script is still 100. The
  // following frame moves the child to 100 - 30 = 70.
  EXPECT_EQ("100", run("box:requestDoLayout() return child:getPositionY()"));
  frame();
  EXPECT_EQ("70 30 0",
            run("local m = child:getLayoutParameter():getMargin() return child:getPositionY(), m.top, m.left"));
}

TEST_F(LayoutTest, TheBackGroundColourFollowsTypeAndSizeAndComesBackIntoTheWindow) {
  Layout* layout = panel(scene, {0, 1000, 100, 100}, Color3B::RED);
  // These two colours belong to the gradient, so the solid red has to stay until the type changes.
  layout->setBackGroundColor(Color3B::GREEN, Color3B::BLUE);
  frames(4);
  layout->setPosition(0, 0);
  layout->setContentSize({200, 300});
  frames(4);
  // This point lies outside the first size of 100 by 100 and inside the new one, so the background
  // must have grown along with the layout.
  EXPECT_COLOR(Color4B::RED, pixel(190, 290));

  layout->setBackGroundColorType(Layout::BackGroundColorType::GRADIENT);
  scene->addChild(layout->clone());
  // With the original gone, the gradient that is read below can only come from the clone.
  layout->removeFromParent();
  frame();
  EXPECT_TRUE(isColor(Color4B::GREEN, pixel(100, 298), 6));
  EXPECT_TRUE(isColor(Color4B::BLUE, pixel(100, 1), 6));

  Layout* pane = panel(scene, {300, 0, 100, 100}, Color3B::RED);
  pane->setCascadeOpacityEnabled(false);
  pane->setOpacity(51);
  // Going through NONE and back makes the pane set up its background again, which must then pick
  // up the opacity set earlier.
  pane->setBackGroundColorType(Layout::BackGroundColorType::NONE);
  pane->setBackGroundColorType(Layout::BackGroundColorType::SOLID);
  frame();
  // Opacity 51 is a fifth, so red is 255 / 5 = 51. Alpha is blended by the same factor: 51 / 5 +
  // 255 * 4 / 5 is about 214. The opacity reaches the background although cascading is off.
  EXPECT_TRUE(isColor(Color4B(51, 0, 0, 214), pixel(350, 50), 2));
}

TEST_F(LayoutTest, TheBackGroundImageLiesInTheMiddleOrIsStretched) {
  const std::vector<std::uint8_t> white(30 * 30 * 4, 255);
  auto* texture = autoreleased(new Texture2D);
  texture->initWithData(white.data(), white.size(), Texture2D::PixelFormat::RGBA8888, 30, 30, {30, 30});
  SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::createWithTexture(texture, {0, 0, 30, 30}), "white");
  Layout* layout = panel(scene, {0, 0, 300, 200}, Color3B::RED);
  // The colour is set before there is an image and has to be kept for it.
  layout->setBackGroundImageColor(Color3B::BLUE);
  layout->setBackGroundImage("white", Widget::TextureResType::PLIST);
  layout->setBackGroundImage("");
  EXPECT_TRUE(layout->getBackGroundImageTextureSize().equals({30, 30}));
  // Unstretched, the 30 by 30 image is centred on 150, 100 and covers 135 to 165 and 85 to 115, so
  // the two blue points lie just inside opposite corners. The third round shows that stretching
  // can be undone.
  for (bool stretched : {false, true, false}) {
    layout->setBackGroundImageScale9Enabled(stretched);
    frames(3);
    EXPECT_COLOR(Color4B::BLUE, pixel(138, 88));
    EXPECT_COLOR(Color4B::BLUE, pixel(162, 112));
    EXPECT_COLOR(stretched ? Color4B::BLUE : Color4B::RED, pixel(5, 5));
  }
  // An image that cannot be loaded leaves the previous one in place, also for the clone. The log
  // must hold a single line afterwards, so cloning may not try the missing file again.
  layout->setBackGroundImage("missing.png");
  auto* twin = static_cast<Layout*>(layout->clone());
  EXPECT_TRUE(twin->getBackGroundImageTextureSize().equals({30, 30}));
  layout->removeBackGroundImage();
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(150, 100));
  const std::string log = scripts.takeLog();
  EXPECT_TRUE(log.find("missing.png") != log.npos && log.find('\n') == log.npos) << log;
}

TEST_F(LayoutTest, NestedClipsShowTheOverlapAndTheOuterOneGoesOnAfterwards) {
  using enum Layout::ClippingType;
  for (auto outerType : {STENCIL, SCISSOR})
    for (auto innerType : {STENCIL, SCISSOR}) {
      scene->removeAllChildren();
      auto* outer = add<Layout>(scene, {150, 150, 100, 100});
      // The centred anchor makes the outer layout cover 100 to 200, and the inner one covers 150
      // to 250, which leaves 150 to 200 as the overlap.
      outer->setAnchorPoint({0.5f, 0.5f});
      auto* inner = add<Layout>(outer, {50, 50, 100, 100});
      panel(inner, {-200, -200, 500, 500}, Color3B::RED);
      // Added after the inner layout, this strip is drawn once the inner clip has ended. It shows
      // only between 100 and 200 if the outer clip was restored.
      panel(outer, {-50, 0, 200, 20}, Color3B::BLUE);
      outer->setClippingType(outerType);
      outer->setClippingEnabled(true);
      // The inner layout enables clipping before choosing the type and the outer one does the
      // reverse, so both orders are covered.
      inner->setClippingEnabled(true);
      inner->setClippingType(innerType);
      frames(3);
      SCOPED_TRACE(int(outerType) * 10 + int(innerType));
      EXPECT_COLOR(Color4B::RED, pixel(175, 175));
      EXPECT_COLOR(Color4B::BLACK, pixel(125, 175));
      // This point is inside the inner layout but outside the outer one, so an inner clip that
      // replaced the outer would leave it red.
      EXPECT_COLOR(Color4B::BLACK, pixel(210, 175));
      EXPECT_COLOR(Color4B::BLUE, pixel(110, 110));
      EXPECT_COLOR(Color4B::BLACK, pixel(90, 110));
    }
}

TEST_F(LayoutTest, AStencilFollowsItsLayoutAndAScissorWaitsForTheNextSize) {
  auto* layout = add<Layout>(scene, {0, 0, 100, 100});
  layout->setClippingEnabled(true);
  layout->setClippingType(Layout::ClippingType::SCISSOR);
  panel(layout, {-500, -500, 1000, 1000}, Color3B::RED);
  frame();
  layout->setPosition(200, 100);
  frame();
  // The scissor rectangle is kept from the earlier frame, so the old place still shows red after
  // the move.
  EXPECT_COLOR(Color4B::RED, pixel(50, 50));
  // Setting the size, even to the same value, makes the layout work out its rectangle anew.
  layout->setContentSize({100, 100});
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(210, 190));

  layout->setRotation(45);
  frame();
  layout->setClippingType(Layout::ClippingType::STENCIL);
  frame();
  // Turned by 45 degrees about 200, 100, the square becomes a diamond from 200 to about 341 across
  // and 29 to 171 up. The first point is in the unturned square only, the second in the diamond
  // only.
  EXPECT_COLOR(Color4B::BLACK, pixel(210, 190));
  EXPECT_COLOR(Color4B::RED, pixel(270, 50));
}

TEST_F(LayoutTest, AScissorComesAndGoesWithItsScene) {
  auto make = [this](const Color3B& color) {
    auto* made = Scene::create();
    auto* layout = add<Layout>(made, {100, 100, 100, 100});
    layout->setClippingEnabled(true);
    layout->setClippingType(Layout::ClippingType::SCISSOR);
    panel(layout, {-500, -500, 1000, 1000}, color);
    return made;
  };
  const std::function<Scene*(Scene*)> cases[] = {
      [](Scene* next) { return TransitionSlideInL::create(1, next); },
      [](Scene* next) { return TransitionRotoZoom::create(1, next); },
      [](Scene* next) { return TransitionFlipX::create(1, next); },
      [](Scene* next) { return TransitionFade::create(1, next); },
  };
  for (const auto& transition : cases) {
    director->replaceScene(make(Color3B::RED));
    frame();
    director->replaceScene(transition(make(Color3B::BLUE)));
    frames(2);
    frame(0.3);
    // Comparing addresses picks out the first case, the slide. The old scene moves to the right
    // there, and its scissor has to move along to let red appear at 400, well beyond its resting
    // range of 100 to 200.
    if (&transition == cases) {
      EXPECT_COLOR(Color4B::RED, pixel(400, 150));  // the old scene is half way out
    }
    frames(3, 1);
    // Once the transition is over, the points just inside and just outside 100 to 200 show that
    // the new scene clips at its resting place again.
    EXPECT_COLOR(Color4B::BLUE, pixel(101, 101));
    EXPECT_COLOR(Color4B::BLUE, pixel(198, 198));
    EXPECT_COLOR(Color4B::BLACK, pixel(98, 98));
    EXPECT_COLOR(Color4B::BLACK, pixel(201, 201));
  }
}

// Item and button are 200 wide in a panel of 100, so taps at x = 50 hit the visible half and taps
// at x = 150 the part beyond the panel. Without clipping both halves answer, which gives two
// rounds of item and button; with clipping only the first remains.
TEST_F(LayoutTest, WhatItCutsAwayTakesNoTaps) {
  run(R"(heard = ''
         panel = ccui.Layout:create()
         panel:setContentSize(100, 100)
         scene:addChild(panel)
         local surface = cc.Node:create()
         surface:setContentSize({width = 200, height = 50})
         local item = cc.MenuItemSprite:create(surface, nil)
         item:setAnchorPoint(0, 0)
         item:registerScriptTapHandler(function() heard = heard .. 'item ' end)
         local menu = cc.Menu:create(item)
         menu:setPosition(0, 0)
         panel:addChild(menu)
         local button = cc.ControlButton:create('', 'Arial', 9)
         button:setPreferredSize({width = 200, height = 50})
         button:setAnchorPoint(0, 0)
         button:setPosition(0, 50)
         button:registerControlEventHandler(function() heard = heard .. 'button ' end, 32)
         panel:addChild(button))");
  for (const auto& [clips, expected] : {std::pair("false", "item button item button "), {"true", "item button "}}) {
    run(std::string("heard = '' panel:setClippingEnabled(") + clips + ")");
    frame();
    for (float x : {50, 150})
      for (float y : {25, 75}) tap(x, y);
    EXPECT_EQ(expected, run("return heard"));
  }
}

TEST_F(LayoutTest, TheFactoryMakesTheContainersByName) {
  for (const char* name : {"Layout", "ScrollView", "ListView", "PageView"}) {
    auto* layout = dynamic_cast<Layout*>(ObjectFactory::getInstance()->createObject(name));
    ASSERT_TRUE(layout) << name;
    // The description is asked of the clone, so cloning must yield the same class and not a plain
    // Layout.
    EXPECT_EQ(name, layout->clone()->getDescription());
  }
}

TEST_F(LayoutTest, AComponentKeepsItsNodeAtACornerAndAtAFractionOfTheSize) {
  Node *parent = Node::create(), *child = Node::create();
  parent->setContentSize({100, 50});
  parent->addChild(child);
  LayoutComponent* component = LayoutComponent::create();
  child->addComponent(component);
  component->setReferenceCorner(LayoutComponent::ReferenceCorner::TOP_RIGHT);
  component->setCornerOffset({10, 10});
  // The offset is measured inwards from the corner, 100 - 10 and 50 - 10, and is applied without a
  // layout pass.
  EXPECT_TRUE(isAt({90, 40}, child));

  parent->setContentSize({200, 100});
  component->setPositionByPercent(true);
  component->setContentSizePercent({0.5f, 0.25f});
  component->setContentSizeByPercent(true);
  // This switch is global. While it is off doLayout moves nothing, and it must be on again before
  // the test ends or later layouts would be affected.
  Helper::changeLayoutSystemActiveState(false);
  Helper::doLayout(parent);
  EXPECT_TRUE(isAt({90, 40}, child));
  Helper::changeLayoutSystemActiveState(true);
  Helper::doLayout(parent);
  // The fractions 0.9 and 0.8 date from the parent's size of 100 by 50, so 200 by 100 gives 180,
  // 80. The size is 0.5 * 200 by 0.25 * 100.
  EXPECT_TRUE(isAt({180, 80}, child));
  EXPECT_TRUE(child->getContentSize().equals({100, 25}));
}

}  // namespace
