/*
 * Checks how the loaders turn the typed property entries of a document into the state of nodes.
 * Most tests build one node with load, from a class name and a list of entries, and compare its
 * getters with the expected values; where drawing matters, show puts a whole document on screen
 * and pixels are read. Entries are applied in the order of the list, which several tests use to
 * prove that an odd entry does not disturb the ones after it. The log is compared as exact text,
 * so an extra message fails a test too.
 */
#include "engine/editor/scenebuilder/loaders.h"

#include "engine/content2d/menu/MenuItemImage.h"
#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"
#include "engine/extensions/ControlButton.h"
#include "engine/extensions/ScrollView.h"
#include "engine/label/Label.h"
#include "engine/scene/layer/LayerGradient.h"
#include "engine/scene/sprite/Animation.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/ui/Scale9Sprite.h"
#include "tests/editor/scenebuilder/Documents.h"

namespace documents {

using CCBLoadersTest = Documents;

namespace {

// Each part is stored in a single byte and so has to lie in 0 to 255.
Entry color(Text name, int red, int green, int blue) { return {COLOR3, name, {byte(red), byte(green), byte(blue)}}; }

// Adds the row 'dance' to the rows inherited from SpriteLoader. The setter records in the node's
// name whether an animation was found, as a null pointer gives 'stands', so a test can tell
// without playing anything.
class DancerLoader : public LoaderOf<DancerLoader, SpriteLoader> {
 public:
  static void keep(Node& node, Animation* animation) { node.setName(animation ? "dances" : "stands"); }
  static constexpr PropertyRow properties[] = {property<ANIMATION, keep>("dance")};
};

}  // namespace

TEST_F(CCBLoadersTest, PositionsAndSizesFollowTheirUnits) {
  CCBReader::setResolutionScale(2);
  // The index is the unit. The figures fit a parent of 101 x 201: units 0 to 3 measure from its
  // four corners, as in 201 - 10 = 191 and 101 - 50 = 51; 4 takes percent, 5 multiplies by the
  // scale of 2, and 6 is unknown and gives zero.
  const Vec2 positions[] = {{50, 10}, {50, 191}, {51, 191}, {51, 10}, {50, 20}, {100, 20}, {0, 0}};
  // Sizes read the units differently: 1 is percent of both sides (10 percent of 201, cut to 20), 2
  // is the parent less the value, 3 is percent for the width alone, 4 for the height alone, 5 is
  // scaled, and the unknown 6 keeps the plain value.
  const Size sizes[] = {{50, 10}, {50, 20}, {51, 191}, {50, 10}, {50, 20}, {100, 20}, {50, 10}};
  for (unsigned unit = 0; unit < 7; ++unit) {
    Node* node = load("CCNode", {position(50, 10, unit), size(50, 10, unit), {SCALE_LOCK, "scale", {1.f, 3.f, unit}}});
    EXPECT_EQ(positions[unit], node->getPosition()) << unit;
    EXPECT_EQ(sizes[unit], node->getContentSize()) << unit;
    // Scale has a rule of its own: unit 1 multiplies by the resolution scale, 3 * 2 = 6, and the
    // other units leave the 3 as it is.
    EXPECT_EQ(unit == 1 ? 6 : 3, node->getScaleY()) << unit;
  }
  EXPECT_EQ("Unknown CCB type.", log());
  EXPECT_EQ(Size(10, 50), load("CCNode", {size(10, 50, 3)})->getContentSize());
  // The width stays 200 and the height is half of 201, cut to 100.
  EXPECT_EQ(Size(200, 100), load("CCNode", {size(200, 50, 4)})->getContentSize());
}

TEST_F(CCBLoadersTest, OfAnotherPlatformOnlyPositionAndScaleApply) {
  // The number after the values is the platform. The tag marked 2 is dropped, but its value must
  // still be consumed, or rotationY and skew behind it would be read from the wrong place.
  Node* node = load("CCNode", {{POSITION, "position", {1.f, 2.f, 0u}, 2},
                               {SCALE_LOCK, "scale", {2.f, 2.f, 0u}, 2},
                               {INTEGER, "tag", {5}, 2},
                               {DEGREES, "rotationY", {5.f}, 1},
                               {FLOAT_PAIR, "skew", {6.f, 7.f}}});
  EXPECT_EQ(Vec2(1, 2), node->getPosition());
  EXPECT_EQ(2, node->getScaleX());
  EXPECT_EQ(-1, node->getTag());
  EXPECT_EQ(Vec2(0, 5), Vec2(node->getRotationSkewX(), node->getRotationSkewY()));
  EXPECT_EQ(Vec2(6, 7), Vec2(node->getSkewX(), node->getSkewY()));
}

TEST_F(CCBLoadersTest, APropertyThatAClassHasNotIsLoggedAndTheRestIsRead) {
  // The first three entries are refused with a message each, while isMouseEnabled passes without
  // one. The end colour and start opacity come last to show that reading goes on at the right
  // place after a refusal.
  auto* layer = load<LayerGradient>("CCLayerGradient", {color("color", 1, 2, 3),
                                                        picture("displayFrame", "red"),
                                                        {POINT_LOCK, "anchorPoint", {1.f, 1.f}},
                                                        {CHECK, "isMouseEnabled", {byte(1)}},
                                                        color("endColor", 4, 5, 6),
                                                        {BYTE, "startOpacity", {byte(7)}}});
  EXPECT_EQ(
      "Unexpected property: 'color'!\n\nUnexpected property: 'displayFrame'!\n\nUnexpected property: 'anchorPoint'!\n",
      log());
  EXPECT_EQ(Color3B(4, 5, 6), layer->getEndColor());
  EXPECT_EQ(7, layer->getStartOpacity());
}

TEST_F(CCBLoadersTest, LayersSpritesAndMenuItemsShow) {
  // The blend factors 1 and 1 add the green sprite to the red layer beneath it, which gives the
  // yellow at 50, 50.
  const Record sprite{.kind = "CCSprite",
                      .properties = {position(50, 50),
                                     picture("displayFrame", "green"),
                                     {FLIP, "flip", {byte(0), byte(1)}},
                                     {BLEND_FUNC, "blendFunc", {1u, 1u}},
                                     {SPRITE_FRAME, "displayFrame", {"", ""}}}};
  // The item is switched off, so its blue disabled picture is seen instead of the green one.
  const Record item{.kind = "CCMenuItemImage",
                    .properties = {position(90, 50),
                                   picture("normalSpriteFrame", "green"),
                                   picture("disabledSpriteFrame", "blue"),
                                   {CHECK, "isEnabled", {byte(0)}}}};
  Node* root =
      show({.root = {.kind = "CCLayerColor",
                     .properties = {size(200, 100), color("color", 255, 0, 0), {BYTE, "opacity", {byte(255)}}},
                     .children = {sprite, {.kind = "CCMenu", .properties = {position(0, 0)}, .children = {item}}}}});
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(10, 10));
  EXPECT_COLOR(Color4B::YELLOW, pixel(50, 50));
  EXPECT_COLOR(Color4B::BLUE, pixel(90, 50));
  EXPECT_TRUE(static_cast<Sprite*>(root->getChildren()[0])->isFlippedY());
  EXPECT_EQ(Size(), root->getChildren()[1]->getContentSize());
  EXPECT_EQ("", log());
}

TEST_F(CCBLoadersTest, LabelsTakeTheirFonts) {
  CCBReader::setResolutionScale(2);
  // Character 97 is 'a', with an advance of 20, so 'aa' measures 40 x 20. The resolution scale of
  // 2 does not change that.
  const std::string font =
      "common lineHeight=20 base=20 scaleW=20 scaleH=20 pages=1\npage id=0 file=\"red.png\"\n"
      "char id=97 x=0 y=0 width=20 height=20 xoffset=0 yoffset=0 xadvance=20\n";
  write("my-font.fnt", Bytes(font.begin(), font.end()));
  // The root path is put in front of the name as it is, with no slash between: 'my-' and
  // 'font.fnt' give 'my-font.fnt'.
  reader->setCCBRootPath("my-");
  EXPECT_EQ(Size(40, 20),
            load("CCLabelBMFont", {{FONT_FILE, "fntFile", {"font.fnt"}}, {TEXT, "string", {"aa"}}})->getContentSize());
  // Unit 1 scales the font size, 9 * 2 = 18. Dimensions lose their fraction and do not go below
  // zero, so 80.9 and -5 become 80 and 0.
  auto* label = load<Label>("CCLabelTTF", {{FONT_NAME, "fontName", {"Arial"}},
                                           {FLOAT_SCALE, "fontSize", {9.f, 1u}},
                                           {LABELED_INTEGER, "verticalAlignment", {2}},
                                           {LABELED_INTEGER, "horizontalAlignment", {1}},
                                           {SIZE, "dimensions", {80.9f, -5.f, 0u}}});
  EXPECT_EQ("Arial", label->getSystemFontName());
  EXPECT_EQ(18, label->getSystemFontSize());
  EXPECT_EQ(TextHAlignment::CENTER, label->getHorizontalAlignment());
  EXPECT_EQ(TextVAlignment::BOTTOM, label->getVerticalAlignment());
  EXPECT_EQ(Size(80, 0), label->getDimensions());
}

TEST_F(CCBLoadersTest, NineSlicesViewsAndButtonsHaveSizesOfTheirOwn) {
  // The preferred size wins although a plain size of 5 x 5 follows it.
  auto* panel = load<ui::Scale9Sprite>("CCScale9Sprite", {picture("spriteFrame", "red"),
                                                          {SIZE, "preferedSize", {60.f, 40.f, 0u}},
                                                          size(5, 5),
                                                          {FLOAT, "insetTop", {4.f}}});
  EXPECT_EQ(Size(60, 40), panel->getContentSize());
  EXPECT_EQ(Vec2(), panel->getAnchorPoint());
  EXPECT_EQ(4, panel->getInsetTop());

  write("long", {.root = {.properties = {size(30, 900)}}});
  // The size entry sets the visible window of 30 x 50, while the content size comes from the
  // loaded container, 30 x 900. That container has an animation manager of its own.
  auto* view = load<extension::ScrollView>(
      "CCScrollView", {{CCB_FILE, "container", {"long.ccb"}}, size(30, 50), {LABELED_INTEGER, "direction", {1}}});
  EXPECT_EQ(Size(30, 50), view->getViewSize());
  EXPECT_EQ(Size(30, 900), view->getContentSize());
  EXPECT_EQ(extension::ScrollView::Direction::VERTICAL, view->getDirection());
  EXPECT_TRUE(managerOf(view->getContainer()));

  // The number after the bar chooses the button state. With enabled at 0 the button shows state 3,
  // so the title is 'Sold' and not 'Buy'.
  auto* button = load<extension::ControlButton>("CCControlButton", {{STRING, "title|1", {"Buy"}},
                                                                    {STRING, "title|3", {"Sold"}},
                                                                    color("titleColor|3", 1, 2, 3),
                                                                    picture("backgroundSpriteFrame|1", "red"),
                                                                    {SIZE, "preferedSize", {90.f, 30.f, 0u}},
                                                                    {CHECK, "enabled", {byte(0)}}});
  EXPECT_EQ("Sold", button->getCurrentTitle());
  EXPECT_EQ(Color3B(1, 2, 3), button->getCurrentTitleColor());
  EXPECT_EQ(Size(90, 30), button->getContentSize());
}

TEST_F(CCBLoadersTest, TheEmissionRateOfParticlesHoldsInAnyOrder) {
  const Entry rate{FLOAT, "emissionRate", {7.f}}, total{INTEGER, "totalParticles", {40}};
  const Entry life{FLOAT_VARIANCE, "life", {2.f, 0.5f}};
  // A rate given by the document stays 7 wherever it stands in the list. Without one it is the
  // total divided by the life, 40 / 2 = 20, and with no life it is 0.
  const std::pair<std::vector<Entry>, float> cases[] = {
      {{rate, total, life}, 7}, {{life, total, rate}, 7}, {{rate, life, total}, 7}, {{total, life}, 20}, {{total}, 0}};
  for (const auto& [properties, expected] : cases)
    EXPECT_EQ(expected, load<ParticleSystem>("CCParticleSystemQuad", properties)->getEmissionRate());

  // The eight floats are a whole colour followed by a whole variance, so the 0.5 in sixth place is
  // the green of the variance.
  auto* particles = load<ParticleSystem>("CCParticleSystemQuad",
                                         {life,
                                          {COLOR4_VARIANCE, "endColor", {1.f, 0.f, 0.f, 1.f, 0.f, 0.5f, 0.f, 0.f}},
                                          {TEXTURE, "texture", {"red.png"}}});
  EXPECT_EQ(0.5f, particles->getLifeVar());
  EXPECT_EQ(1, particles->getEndColor().r);
  EXPECT_EQ(0.5f, particles->getEndColorVar().g);
  EXPECT_TRUE(particles->getTexture() && particles->isBlendAdditive());
}

TEST_F(CCBLoadersTest, EachRangeOfParticlesGetsItsValueAndItsVariance) {
  using Particles = ParticleSystem;
  // The value 3 and the variance 2 differ, so a row that swapped the two setters would show. The
  // name serves both as the property and as the label of a failure.
  const struct {
    const char* name;
    std::function<float(Particles*)> value, variance;
  } ranges[] = {
      {"life", &Particles::getLife, &Particles::getLifeVar},
      {"startSize", &Particles::getStartSize, &Particles::getStartSizeVar},
      {"endSize", &Particles::getEndSize, &Particles::getEndSizeVar},
      {"startSpin", &Particles::getStartSpin, &Particles::getStartSpinVar},
      {"endSpin", &Particles::getEndSpin, &Particles::getEndSpinVar},
      {"angle", &Particles::getAngle, &Particles::getAngleVar},
      {"speed", &Particles::getSpeed, &Particles::getSpeedVar},
      {"tangentialAccel", &Particles::getTangentialAccel, &Particles::getTangentialAccelVar},
      {"radialAccel", &Particles::getRadialAccel, &Particles::getRadialAccelVar},
      {"startRadius", &Particles::getStartRadius, &Particles::getStartRadiusVar},
      {"endRadius", &Particles::getEndRadius, &Particles::getEndRadiusVar},
      {"rotatePerSecond", &Particles::getRotatePerSecond, &Particles::getRotatePerSecondVar},
  };
  for (const auto& [name, value, variance] : ranges) {
    auto* particles = load<Particles>("CCParticleSystemQuad", {{FLOAT_VARIANCE, name, {3.f, 2.f}}});
    EXPECT_EQ(Vec2(3, 2), Vec2(value(particles), variance(particles))) << name;
  }
}

TEST_F(CCBLoadersTest, AGamesLoaderAddsRowsToThoseOfItsBaseButTakesNoNameThatIsInUse) {
  const std::string list =
      "<plist><dict><key>animations</key><dict><key>waltz</key><dict><key>delay</key><real>1</real>"
      "<key>frames</key><array><string>red</string></array></dict></dict></dict></plist>";
  write("dances.plist", Bytes(list.begin(), list.end()));
  // 'CCNode' is already taken, so the second registration must change nothing. Had it replaced the
  // loader, the last check would get a Sprite.
  for (const char* name : {"Dancer", "CCNode"})
    NodeLoaderLibrary::getInstance()->registerNodeLoader(name, DancerLoader::create());
  // The folders in front of the file and of the animation name do not count: 'a/dances.plist'
  // finds the file written as 'dances.plist', and 'b/waltz' finds 'waltz'.
  auto* dancer =
      load<Sprite>("Dancer", {picture("displayFrame", "red"), {ANIMATION, "dance", {"a/dances.plist", "b/waltz"}}});
  EXPECT_EQ("dances", dancer->getName());
  EXPECT_EQ(Size(20, 20), dancer->getContentSize());
  EXPECT_FALSE(load<Sprite>("CCNode", {}));
}

}  // namespace documents
