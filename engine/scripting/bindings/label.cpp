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

constexpr Row label[] = {
    fn<&Label::isClipMarginEnabled>("isClipMarginEnabled"),
    fn<&Label::enableShadow, Color4B(0, 0, 0, 255), Size(2, -2), 0>("enableShadow"),
    fn<&Label::setDimensions>("setDimensions"),
    fn<&Label::getString>("getString"),
    fn<&Label::getHeight>("getHeight"),
    fn<&Label::disableEffect>("disableEffect"),
    fn<&Label::setTTFConfig>("setTTFConfig"),
    fn<&Label::getTextColor>("getTextColor"),
    fn<&Label::setWidth>("setWidth"),
    fn<&Label::getMaxLineWidth>("getMaxLineWidth"),
    fn<&Label::getHorizontalAlignment>("getHorizontalAlignment"),
    fn<&Label::setClipMarginEnabled>("setClipMarginEnabled"),
    fn<&Label::setString>("setString"),
    fn<&Label::setSystemFontName>("setSystemFontName"),
    fn<&Label::setBMFontFilePath, none>("setBMFontFilePath"),
    fn<[](Label&) { return Nil(); }>("getFontAtlas"),
    fn<&Label::setLineHeight>("setLineHeight"),
    fn<&Label::setSystemFontSize>("setSystemFontSize"),
    fn<&Label::updateContent>("updateContent"),
    fn<&Label::getStringLength>("getStringLength"),
    fn<&Label::setLineBreakWithoutSpace>("setLineBreakWithoutSpace"),
    fn<&Label::getStringNumLines>("getStringNumLines"),
    fn<&Label::enableOutline, -1>("enableOutline"),
    fn<&Label::getAdditionalKerning>("getAdditionalKerning"),
    over<needs<as<bool(Texture2D*, int, int, int)>(&Label::setCharMap)>,
         as<bool(const std::string&, int, int, int)>(&Label::setCharMap),
         as<bool(const std::string&)>(&Label::setCharMap)>("setCharMap", 1),
    fn<&Label::getDimensions>("getDimensions"),
    fn<&Label::setMaxLineWidth>("setMaxLineWidth"),
    fn<&Label::getSystemFontName>("getSystemFontName"),
    fn<&Label::setVerticalAlignment>("setVerticalAlignment"),
    fn<&Label::getLineHeight>("getLineHeight"),
    fn<&Label::getTTFConfig>("getTTFConfig"),
    fn<&Label::getVerticalAlignment>("getVerticalAlignment"),
    fn<&Label::setTextColor>("setTextColor"),
    fn<&Label::setHeight>("setHeight"),
    fn<&Label::getWidth>("getWidth"),
    fn<&Label::enableGlow>("enableGlow"),
    fn<&Label::getLetter>("getLetter"),
    fn<&Label::setAdditionalKerning>("setAdditionalKerning"),
    fn<&Label::getSystemFontSize>("getSystemFontSize"),
    fn<&Label::getTextAlignment>("getTextAlignment"),
    fn<&Label::getBMFontFilePath>("getBMFontFilePath"),
    fn<&Label::setHorizontalAlignment>("setHorizontalAlignment"),
    over<as<void(TextHAlignment, TextVAlignment)>(&Label::setAlignment),
         as<void(TextHAlignment)>(&Label::setAlignment)>("setAlignment", 1),
    fn<&Label::requestSystemFontRefresh>("requestSystemFontRefresh"),
    st<&Label::createWithBMFont, TextHAlignment::LEFT, 0, none>("createWithBMFont"),
    st<&Label::create>("create"),
    stOver<needs<as<Label*(Texture2D*, int, int, int)>(&Label::createWithCharMap)>,
           as<Label*(const std::string&, int, int, int)>(&Label::createWithCharMap),
           as<Label*(const std::string&)>(&Label::createWithCharMap)>("createWithCharMap", 1),
    st<&Label::createWithSystemFont, none, TextHAlignment::LEFT, TextVAlignment::TOP>("createWithSystemFont"),
    own<with<as<Label*(const std::string&, const std::string&, float, const Size&, TextHAlignment, TextVAlignment)>(
                 &Label::createWithTTF),
             none, TextHAlignment::LEFT, TextVAlignment::TOP>,
        with<as<Label*(const TTFConfig&, const std::string&, TextHAlignment, int)>(&Label::createWithTTF),
             TextHAlignment::CENTER, 0>>("createWithTTF", wrongCount[4], 2),
};

constexpr Row labelAtlas[] = {
    fn<&LabelAtlas::setString>("setString"),
    over<as<bool(const std::string&, const std::string&)>(&LabelAtlas::initWithString),
         as<bool(const std::string&, const std::string&, int, int, int)>(&LabelAtlas::initWithString),
         needs<as<bool(const std::string&, Texture2D*, int, int, int)>(&LabelAtlas::initWithString)>>("initWithString",
                                                                                                      5),
    fn<&LabelAtlas::updateAtlasValues>("updateAtlasValues"),
    fn<&LabelAtlas::getString>("getString"),
    stOver<as<LabelAtlas*()>(&LabelAtlas::create),
           as<LabelAtlas*(const std::string&, const std::string&)>(&LabelAtlas::create),
           as<LabelAtlas*(const std::string&, const std::string&, int, int, int)>(&LabelAtlas::create)>("_create", 2)
        .says("cc.LabelAtlas:create"),
};

// ---- The older labels: an argument that does not convert ends the call without an error ----

template <auto F, auto... Last>
constexpr Row old(const char* name) {
  return own<with<F, Last...>>(name, wrongCount[2], form<F, Last...>.least);
}

constexpr Row labelBMFont[] = {
    ctor<LabelBMFont>(),
    old<&LabelBMFont::setLineBreakWithoutSpace>("setLineBreakWithoutSpace"),
    old<&LabelBMFont::getBlendFunc>("getBlendFunc"),
    old<&LabelBMFont::isOpacityModifyRGB>("isOpacityModifyRGB"),
    old<&LabelBMFont::getLetter>("getLetter"),
    old<&LabelBMFont::getString>("getString"),
    old<&LabelBMFont::setBlendFunc>("setBlendFunc"),
    old<&LabelBMFont::setString>("setString"),
    old<&LabelBMFont::initWithString, 0, TextHAlignment::LEFT, none>("initWithString"),
    old<&LabelBMFont::setOpacityModifyRGB>("setOpacityModifyRGB"),
    old<&LabelBMFont::getFntFile>("getFntFile"),
    old<&LabelBMFont::setFntFile, none>("setFntFile"),
    old<&LabelBMFont::setAlignment>("setAlignment"),
    old<&LabelBMFont::setWidth>("setWidth"),
    own<as<LabelBMFont*()>(&LabelBMFont::create),
        with<as<LabelBMFont*(const std::string&, const std::string&, float, TextHAlignment, const Vec2&)>(
                 &LabelBMFont::create),
             0, TextHAlignment::LEFT, none>>("create", wrongCount[3], 2),
};

constexpr Row labelTTF[] = {
    ctor<LabelTTF>(),
    old<&LabelTTF::enableShadow, true>("enableShadow"),
    old<&LabelTTF::setDimensions>("setDimensions"),
    old<&LabelTTF::getFontSize>("getFontSize"),
    old<&LabelTTF::getString>("getString"),
    old<&LabelTTF::setFlippedY>("setFlippedY"),
    old<&LabelTTF::setFlippedX>("setFlippedX"),
    old<&LabelTTF::setTextDefinition>("setTextDefinition"),
    old<&LabelTTF::setFontName>("setFontName"),
    old<&LabelTTF::getHorizontalAlignment>("getHorizontalAlignment"),
    old<&LabelTTF::initWithStringAndTextDefinition>("initWithStringAndTextDefinition"),
    old<&LabelTTF::setString>("setString"),
    old<&LabelTTF::initWithString, none, TextHAlignment::LEFT, TextVAlignment::TOP>("initWithString"),
    old<&LabelTTF::setFontFillColor, true>("setFontFillColor"),
    old<&LabelTTF::getBlendFunc>("getBlendFunc"),
    old<&LabelTTF::enableStroke, true>("enableStroke"),
    old<&LabelTTF::getDimensions>("getDimensions"),
    old<&LabelTTF::setVerticalAlignment>("setVerticalAlignment"),
    old<&LabelTTF::setFontSize>("setFontSize"),
    old<&LabelTTF::getVerticalAlignment>("getVerticalAlignment"),
    old<&LabelTTF::getTextDefinition>("getTextDefinition"),
    old<&LabelTTF::setBlendFunc>("setBlendFunc"),
    old<&LabelTTF::getFontName>("getFontName"),
    old<&LabelTTF::setHorizontalAlignment>("setHorizontalAlignment"),
    old<&LabelTTF::disableShadow, true>("disableShadow"),
    old<&LabelTTF::disableStroke, true>("disableStroke"),
    own<as<LabelTTF*()>(&LabelTTF::create),
        with<as<LabelTTF*(const std::string&, const std::string&, float, const Size&, TextHAlignment, TextVAlignment)>(
                 &LabelTTF::create),
             none, TextHAlignment::CENTER, TextVAlignment::TOP>>("create", wrongCount[3], 3),
    own<&LabelTTF::createWithFontDefinition>("createWithFontDefinition", wrongCount[4], 2),
};

}  // namespace

void bindLabel(lua_State* L) {
  bindClass<Label>(L, "cc.Label", "cc.SpriteBatchNode", label);
  bindClass<LabelAtlas>(L, "cc.LabelAtlas", "cc.AtlasNode", labelAtlas);
  bindClass<LabelBMFont>(L, "cc.LabelBMFont", "cc.Node", labelBMFont);
  bindClass<LabelTTF>(L, "cc.LabelTTF", "cc.Node", labelTTF);
}

}  // namespace engine::script
