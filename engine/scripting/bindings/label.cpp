// The classes of engine/label.
#include "engine/label/Label.h"

#include "engine/label/LabelAtlas.h"
#include "engine/label/LabelBMFont.h"
#include "engine/label/LabelTTF.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/scripting/runtime/fonts.h"

namespace engine::script {

namespace {

Label* createWithFile(const std::string& text, const std::string& file, float size, const Size& dimensions,
                      TextHAlignment horizontal, TextVAlignment vertical) {
  if (!checkFontFile(file)) return nullptr;
  return Label::createWithTTF(text, file, size, dimensions, horizontal, vertical);
}
Label* createWithConfig(const TTFConfig& config, const std::string& text, TextHAlignment alignment, int maxLineWidth) {
  if (!checkFontFile(config.fontFilePath)) return nullptr;
  return Label::createWithTTF(config, text, alignment, maxLineWidth);
}

constexpr Row label[] = {
    st<&Label::create>("create"),
    st<&Label::createWithSystemFont, none, TextHAlignment::LEFT, TextVAlignment::TOP>("createWithSystemFont"),
    own<with<createWithFile, none, TextHAlignment::LEFT, TextVAlignment::TOP>,
        with<createWithConfig, TextHAlignment::CENTER, 0>>("createWithTTF", wrongCount[4], 2),
    st<&Label::createWithBMFont, TextHAlignment::LEFT, 0, none>("createWithBMFont"),
    stOver<needs<as<Label*(Texture2D*, int, int, int)>(&Label::createWithCharMap)>,
           as<Label*(const std::string&, int, int, int)>(&Label::createWithCharMap),
           as<Label*(const std::string&)>(&Label::createWithCharMap)>("createWithCharMap", 1),

    // ---- Font ----
    fn<[](Label& self, TTFConfig config) {
      if (!checkFontFile(config.fontFilePath)) config.fontSize = 0;  // for which there is no font either
      return self.setTTFConfig(config);
    }>("setTTFConfig"),
    fn<&Label::getTTFConfig>("getTTFConfig"),
    fn<&Label::setBMFontFilePath, none>("setBMFontFilePath"),
    fn<&Label::getBMFontFilePath>("getBMFontFilePath"),
    over<needs<as<bool(Texture2D*, int, int, int)>(&Label::setCharMap)>,
         as<bool(const std::string&, int, int, int)>(&Label::setCharMap),
         as<bool(const std::string&)>(&Label::setCharMap)>("setCharMap", 1),
    fn<&Label::setSystemFontName>("setSystemFontName"),
    fn<&Label::getSystemFontName>("getSystemFontName"),
    fn<&Label::setSystemFontSize>("setSystemFontSize"),
    fn<&Label::getSystemFontSize>("getSystemFontSize"),
    fn<&Label::requestSystemFontRefresh>("requestSystemFontRefresh"),
    fn<[](Label&) { return Nil(); }>("getFontAtlas"),

    // ---- Text ----
    fn<&Label::setString>("setString"),
    fn<&Label::getString>("getString"),
    fn<&Label::getStringLength>("getStringLength"),
    fn<&Label::getStringNumLines>("getStringNumLines"),

    // ---- Layout ----
    fn<&Label::setDimensions>("setDimensions"),
    fn<&Label::getDimensions>("getDimensions"),
    fn<&Label::setWidth>("setWidth"),
    fn<&Label::getWidth>("getWidth"),
    fn<&Label::setHeight>("setHeight"),
    fn<&Label::getHeight>("getHeight"),
    fn<&Label::setMaxLineWidth>("setMaxLineWidth"),
    fn<&Label::getMaxLineWidth>("getMaxLineWidth"),
    over<as<void(TextHAlignment, TextVAlignment)>(&Label::setAlignment),
         as<void(TextHAlignment)>(&Label::setAlignment)>("setAlignment", 1),
    fn<&Label::setHorizontalAlignment>("setHorizontalAlignment"),
    fn<&Label::getHorizontalAlignment>("getHorizontalAlignment"),
    fn<&Label::getTextAlignment>("getTextAlignment"),
    fn<&Label::setVerticalAlignment>("setVerticalAlignment"),
    fn<&Label::getVerticalAlignment>("getVerticalAlignment"),
    fn<&Label::setLineBreakWithoutSpace>("setLineBreakWithoutSpace"),
    fn<&Label::setLineHeight>("setLineHeight"),
    fn<&Label::getLineHeight>("getLineHeight"),
    fn<&Label::setAdditionalKerning>("setAdditionalKerning"),
    fn<&Label::getAdditionalKerning>("getAdditionalKerning"),
    fn<&Label::setClipMarginEnabled>("setClipMarginEnabled"),
    fn<&Label::isClipMarginEnabled>("isClipMarginEnabled"),

    // ---- Colour and effects ----
    fn<&Label::setTextColor>("setTextColor"),
    fn<&Label::getTextColor>("getTextColor"),
    fn<&Label::enableShadow, Color4B(0, 0, 0, 255), Size(2, -2), 0>("enableShadow"),
    fn<&Label::enableOutline, -1>("enableOutline"),
    fn<&Label::enableGlow>("enableGlow"),
    fn<&Label::disableEffect>("disableEffect"),

    // ---- Letters ----
    fn<&Label::getLetter>("getLetter")
        .takes("(index: integer from 0) → cc.Sprite, or nil for a system font and a letter that the font lacks"),
    fn<&Label::updateContent>("updateContent"),
};

constexpr Row labelAtlas[] = {
    stOver<as<LabelAtlas*()>(&LabelAtlas::create),
           as<LabelAtlas*(const std::string&, const std::string&)>(&LabelAtlas::create),
           as<LabelAtlas*(const std::string&, const std::string&, int, int, int)>(&LabelAtlas::create)>("_create", 2)
        .says("cc.LabelAtlas:create"),
    over<as<bool(const std::string&, const std::string&)>(&LabelAtlas::initWithString),
         as<bool(const std::string&, const std::string&, int, int, int)>(&LabelAtlas::initWithString),
         needs<as<bool(const std::string&, Texture2D*, int, int, int)>(&LabelAtlas::initWithString)>>("initWithString",
                                                                                                      5),
    fn<&LabelAtlas::setString>("setString"),
    fn<&LabelAtlas::getString>("getString"),
    fn<&LabelAtlas::updateAtlasValues>("updateAtlasValues"),
};

// ---- The older labels: an argument that does not convert ends the call without an error ----

template <auto F, auto... Last>
constexpr Row old(const char* name) {
  return own<with<F, Last...>>(name, wrongCount[2], form<F, Last...>.least);
}

constexpr Row labelBMFont[] = {
    ctor<LabelBMFont>(),
    own<as<LabelBMFont*()>(&LabelBMFont::create),
        with<as<LabelBMFont*(const std::string&, const std::string&, float, TextHAlignment, const Vec2&)>(
                 &LabelBMFont::create),
             0, TextHAlignment::LEFT, none>>("create", wrongCount[3], 2),
    old<&LabelBMFont::initWithString, 0, TextHAlignment::LEFT, none>("initWithString"),
    old<&LabelBMFont::setString>("setString"),
    old<&LabelBMFont::getString>("getString"),
    old<&LabelBMFont::setFntFile, none>("setFntFile"),
    old<&LabelBMFont::getFntFile>("getFntFile"),
    old<&LabelBMFont::setAlignment>("setAlignment"),
    old<&LabelBMFont::setWidth>("setWidth"),
    old<&LabelBMFont::setLineBreakWithoutSpace>("setLineBreakWithoutSpace"),
    old<&LabelBMFont::getLetter>("getLetter"),
    old<&LabelBMFont::setBlendFunc>("setBlendFunc"),
    old<&LabelBMFont::getBlendFunc>("getBlendFunc"),
    old<&LabelBMFont::setOpacityModifyRGB>("setOpacityModifyRGB"),
    old<&LabelBMFont::isOpacityModifyRGB>("isOpacityModifyRGB"),
};

constexpr Row labelTTF[] = {
    ctor<LabelTTF>(),
    own<as<LabelTTF*()>(&LabelTTF::create),
        with<as<LabelTTF*(const std::string&, const std::string&, float, const Size&, TextHAlignment, TextVAlignment)>(
                 &LabelTTF::create),
             none, TextHAlignment::CENTER, TextVAlignment::TOP>>("create", wrongCount[3], 3),
    own<&LabelTTF::createWithFontDefinition>("createWithFontDefinition", wrongCount[4], 2),
    old<&LabelTTF::initWithString, none, TextHAlignment::LEFT, TextVAlignment::TOP>("initWithString"),
    old<&LabelTTF::initWithStringAndTextDefinition>("initWithStringAndTextDefinition"),

    // ---- Text and font ----
    old<&LabelTTF::setString>("setString"),
    old<&LabelTTF::getString>("getString"),
    old<&LabelTTF::setFontName>("setFontName"),
    old<&LabelTTF::getFontName>("getFontName"),
    old<&LabelTTF::setFontSize>("setFontSize"),
    old<&LabelTTF::getFontSize>("getFontSize"),
    old<&LabelTTF::setTextDefinition>("setTextDefinition"),
    old<&LabelTTF::getTextDefinition>("getTextDefinition"),

    // ---- Layout ----
    old<&LabelTTF::setDimensions>("setDimensions"),
    old<&LabelTTF::getDimensions>("getDimensions"),
    old<&LabelTTF::setHorizontalAlignment>("setHorizontalAlignment"),
    old<&LabelTTF::getHorizontalAlignment>("getHorizontalAlignment"),
    old<&LabelTTF::setVerticalAlignment>("setVerticalAlignment"),
    old<&LabelTTF::getVerticalAlignment>("getVerticalAlignment"),

    // ---- Look ----
    old<&LabelTTF::enableShadow, true>("enableShadow"),
    old<&LabelTTF::disableShadow, true>("disableShadow"),
    old<&LabelTTF::enableStroke, true>("enableStroke"),
    old<&LabelTTF::disableStroke, true>("disableStroke"),
    old<&LabelTTF::setFontFillColor, true>("setFontFillColor"),
    old<&LabelTTF::setBlendFunc>("setBlendFunc"),
    old<&LabelTTF::getBlendFunc>("getBlendFunc"),
    old<&LabelTTF::setFlippedX>("setFlippedX"),
    old<&LabelTTF::setFlippedY>("setFlippedY"),
};

}  // namespace

void bindLabel(lua_State* L) {
  bindClass<Label>(L, "cc.Label", "cc.SpriteBatchNode", label);
  bindClass<LabelAtlas>(L, "cc.LabelAtlas", "cc.AtlasNode", labelAtlas);
  bindClass<LabelBMFont>(L, "cc.LabelBMFont", "cc.Node", labelBMFont);
  bindClass<LabelTTF>(L, "cc.LabelTTF", "cc.Node", labelTTF);
}

}  // namespace engine::script
