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

using CreateWithFile = Label*(const std::string&, const std::string&, float, const Size&, TextHAlignment,
                              TextVAlignment);
using CreateWithConfig = Label*(const TTFConfig&, const std::string&, TextHAlignment, int);

// Gives scripts four label classes, each as a list of rows that pair a script name with a C++
// function. Values that follow a function in the template arguments are defaults for its last
// parameters, so scripts may leave those out. Where C++ has overloads, as<> picks one by its
// signature, and rows such as createWithCharMap list several candidates under one name. At the end
// bindLabel passes each list to bindClass together with the class's script name and that of its
// base.
constexpr Row label[] = {
    st<&Label::create>("create"),
    st<&Label::createWithSystemFont, none, TextHAlignment::LEFT, TextVAlignment::TOP>("createWithSystemFont"),
    own<with<as<CreateWithFile>(&Label::createWithTTF), none, TextHAlignment::LEFT, TextVAlignment::TOP>,
        with<as<CreateWithConfig>(&Label::createWithTTF), TextHAlignment::CENTER, 0>>("createWithTTF",
                                                                                      wrongCount::ofStatics, 2),
    st<&Label::createWithBMFont, TextHAlignment::LEFT, 0, none>("createWithBMFont"),
    stOver<needs<as<Label*(Texture2D*, int, int, int)>(&Label::createWithCharMap)>,
           as<Label*(const std::string&, int, int, int)>(&Label::createWithCharMap),
           as<Label*(const std::string&)>(&Label::createWithCharMap)>("createWithCharMap", 1),

    // ---- Font ----
    fn<&Label::setTTFConfig>("setTTFConfig"),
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

// Scripts see the creating function as `_create`, while says() gives it the name
// cc.LabelAtlas:create. It has forms for 0, 2 and 5 arguments, so their number tells them apart.
// That is not enough for initWithString, which has one form of 2 arguments and two of 5: those two
// differ only in the second argument, a string in one and a Texture2D in the other, so its type
// has to decide. A new overload must likewise differ from the others in number or type.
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

// ---- Labels under other names ----

constexpr Row labelBMFont[] = {
    ctor<LabelBMFont>(),
    own<as<LabelBMFont*()>(&LabelBMFont::create),
        with<as<LabelBMFont*(const std::string&, const std::string&, float, TextHAlignment, const Vec2&)>(
                 &LabelBMFont::create),
             0, TextHAlignment::LEFT, none>>("create", wrongCount::ofStaticForms, 2),
    quiet<&LabelBMFont::initWithString, 0, TextHAlignment::LEFT, none>("initWithString"),
    quiet<&LabelBMFont::setString>("setString"),
    quiet<&LabelBMFont::getString>("getString"),
    quiet<&LabelBMFont::setFntFile, none>("setFntFile"),
    quiet<&LabelBMFont::getFntFile>("getFntFile"),
    quiet<&LabelBMFont::setAlignment>("setAlignment"),
    quiet<&LabelBMFont::setWidth>("setWidth"),
    quiet<&LabelBMFont::setLineBreakWithoutSpace>("setLineBreakWithoutSpace"),
    quiet<&LabelBMFont::getLetter>("getLetter"),
    quiet<&LabelBMFont::setBlendFunc>("setBlendFunc"),
    quiet<&LabelBMFont::getBlendFunc>("getBlendFunc"),
    quiet<&LabelBMFont::setOpacityModifyRGB>("setOpacityModifyRGB"),
    quiet<&LabelBMFont::isOpacityModifyRGB>("isOpacityModifyRGB"),
};

// `create` takes either no arguments or at least three: two strings and a number. With just three,
// the size is none and the text is centred at the top. initWithString has LEFT in place of CENTER,
// so the same three arguments align differently there, and the defaults of the two rows should not
// be merged. The `true` on the shadow, stroke and fill colour rows is the default of their last
// parameter, so a script that leaves it out passes true.
constexpr Row labelTTF[] = {
    ctor<LabelTTF>(),
    own<as<LabelTTF*()>(&LabelTTF::create),
        with<as<LabelTTF*(const std::string&, const std::string&, float, const Size&, TextHAlignment, TextVAlignment)>(
                 &LabelTTF::create),
             none, TextHAlignment::CENTER, TextVAlignment::TOP>>("create", wrongCount::ofStaticForms, 3),
    own<&LabelTTF::createWithFontDefinition>("createWithFontDefinition", wrongCount::ofStatics, 2),
    quiet<&LabelTTF::initWithString, none, TextHAlignment::LEFT, TextVAlignment::TOP>("initWithString"),
    quiet<&LabelTTF::initWithStringAndTextDefinition>("initWithStringAndTextDefinition"),

    // ---- Text and font ----
    quiet<&LabelTTF::setString>("setString"),
    quiet<&LabelTTF::getString>("getString"),
    quiet<&LabelTTF::setFontName>("setFontName"),
    quiet<&LabelTTF::getFontName>("getFontName"),
    quiet<&LabelTTF::setFontSize>("setFontSize"),
    quiet<&LabelTTF::getFontSize>("getFontSize"),
    quiet<&LabelTTF::setTextDefinition>("setTextDefinition"),
    quiet<&LabelTTF::getTextDefinition>("getTextDefinition"),

    // ---- Layout ----
    quiet<&LabelTTF::setDimensions>("setDimensions"),
    quiet<&LabelTTF::getDimensions>("getDimensions"),
    quiet<&LabelTTF::setHorizontalAlignment>("setHorizontalAlignment"),
    quiet<&LabelTTF::getHorizontalAlignment>("getHorizontalAlignment"),
    quiet<&LabelTTF::setVerticalAlignment>("setVerticalAlignment"),
    quiet<&LabelTTF::getVerticalAlignment>("getVerticalAlignment"),

    // ---- Look ----
    quiet<&LabelTTF::enableShadow, true>("enableShadow"),
    quiet<&LabelTTF::disableShadow, true>("disableShadow"),
    quiet<&LabelTTF::enableStroke, true>("enableStroke"),
    quiet<&LabelTTF::disableStroke, true>("disableStroke"),
    quiet<&LabelTTF::setFontFillColor, true>("setFontFillColor"),
    quiet<&LabelTTF::setBlendFunc>("setBlendFunc"),
    quiet<&LabelTTF::getBlendFunc>("getBlendFunc"),
    quiet<&LabelTTF::setFlippedX>("setFlippedX"),
    quiet<&LabelTTF::setFlippedY>("setFlippedY"),
};

}  // namespace

// None of the four classes is the base of another, so these calls do not depend on each other's
// order. The base is given by its script name, which must match the name that class is bound
// under.
void bindLabel(lua_State* L) {
  // With cc.SpriteBatchNode as the base, the list for Label needs rows only for what Label adds or
  // does differently.
  bindClass<Label>(L, "cc.Label", "cc.SpriteBatchNode", label);
  bindClass<LabelAtlas>(L, "cc.LabelAtlas", "cc.AtlasNode", labelAtlas);
  // The base here is cc.Node and not cc.Label, so the rows of `label` do not carry over. A method
  // that scripts should find on this class needs a row in its own list: labelBMFont has one for
  // setWidth, for example, but none for getWidth.
  bindClass<LabelBMFont>(L, "cc.LabelBMFont", "cc.Node", labelBMFont);
  // The same holds for this class, which is why labelTTF repeats names such as setString and
  // setDimensions that `label` also has.
  bindClass<LabelTTF>(L, "cc.LabelTTF", "cc.Node", labelTTF);
}

}  // namespace engine::script
