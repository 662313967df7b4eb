// The classes of engine/ui/text.
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/bindings/ui.h"
#include "engine/ui/text/RichText.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::script {

namespace {

using namespace ui;
using String = const std::string&;

template <class T>
T* createWithFont(String text, String fontName, int fontSize) {
  return T::create(text, checkFontName(fontName), fontSize);
}
template <class T>
void setFontName(T& widget, String name) {
  widget.setFontName(checkFontName(name));
}

constexpr Row text[] = {
    stOver<as<Text*()>(&Text::create), createWithFont<Text>>("create", 3),

    // ---- Text and font ----
    fn<&Text::setString>("setString"),
    fn<&Text::getString>("getString"),
    fn<&Text::getStringLength>("getStringLength"),
    fn<setFontName<Text>>("setFontName"),
    fn<&Text::getFontName>("getFontName"),
    fn<&Text::setFontSize>("setFontSize"),
    fn<&Text::getFontSize>("getFontSize"),
    fn<&Text::getType>("getType"),

    // ---- Layout ----
    fn<&Text::setTextAreaSize>("setTextAreaSize"),
    fn<&Text::getTextAreaSize>("getTextAreaSize"),
    fn<&Text::setTextHorizontalAlignment>("setTextHorizontalAlignment"),
    fn<&Text::getTextHorizontalAlignment>("getTextHorizontalAlignment"),
    fn<&Text::setTextVerticalAlignment>("setTextVerticalAlignment"),
    fn<&Text::getTextVerticalAlignment>("getTextVerticalAlignment"),

    // ---- Colour and effects ----
    fn<&Text::setTextColor>("setTextColor"),
    fn<&Text::getTextColor>("getTextColor"),
    fn<&Text::setTouchScaleChangeEnabled>("setTouchScaleChangeEnabled"),
    fn<&Text::isTouchScaleChangeEnabled>("isTouchScaleChangeEnabled"),
    fn<&Text::enableShadow, Color4B(0, 0, 0, 255), Size(2, -2), 0>("enableShadow"),
    fn<&Text::enableOutline, -1>("enableOutline"),
    fn<&Text::enableGlow>("enableGlow"),
    fn<&Text::disableEffect>("disableEffect"),
};

constexpr Row textAtlas[] = {
    stOver<as<TextAtlas*()>(&TextAtlas::create), as<TextAtlas*(String, String, int, int, String)>(&TextAtlas::create)>(
        "create", 5),
    fn<&TextAtlas::setProperty>("setProperty"),
    fn<&TextAtlas::setString>("setString"),
    fn<&TextAtlas::getString>("getString"),
    fn<&TextAtlas::getStringLength>("getStringLength"),
};

constexpr Row textBMFont[] = {
    stOver<as<TextBMFont*()>(&TextBMFont::create), as<TextBMFont*(String, String)>(&TextBMFont::create)>("create", 2),
    fn<&TextBMFont::setFntFile>("setFntFile"),
    fn<&TextBMFont::setString>("setString"),
    fn<&TextBMFont::getString>("getString"),
    fn<&TextBMFont::getStringLength>("getStringLength"),
};

// Any table converts to a Color4B, and one without the field a would be invisible.
void setPlaceHolderColor(TextField& field, Table table) {
  Color4B color;
  Conv<Color4B>::read(table.L, table.index, color);
  lua_getfield(table.L, table.index, "a");
  if (lua_isnil(table.L, -1)) color.a = 255;
  lua_pop(table.L, 1);
  field.setPlaceHolderColor(color);
}

constexpr Row textField[] = {
    stOver<as<TextField*()>(&TextField::create), createWithFont<TextField>>("create", 3),

    // ---- Text and font ----
    fn<&TextField::setString>("setString"),
    fn<&TextField::getString>("getString"),
    fn<&TextField::getStringLength>("getStringLength"),
    fn<&TextField::setPlaceHolder>("setPlaceHolder"),
    fn<&TextField::getPlaceHolder>("getPlaceHolder"),
    over<setPlaceHolderColor>("setPlaceHolderColor", 1).takes("(Color3B or Color4B)"),
    fn<&TextField::getPlaceHolderColor>("getPlaceHolderColor"),
    fn<&TextField::setTextColor>("setTextColor"),
    fn<setFontName<TextField>>("setFontName"),
    fn<&TextField::getFontName>("getFontName"),
    fn<&TextField::setFontSize>("setFontSize"),
    fn<&TextField::getFontSize>("getFontSize"),

    // ---- Layout ----
    fn<&TextField::setTextAreaSize>("setTextAreaSize"),
    fn<&TextField::setTextHorizontalAlignment>("setTextHorizontalAlignment"),
    fn<&TextField::setTextVerticalAlignment>("setTextVerticalAlignment"),

    // ---- Length and passwords ----
    fn<&TextField::setMaxLengthEnabled>("setMaxLengthEnabled"),
    fn<&TextField::isMaxLengthEnabled>("isMaxLengthEnabled"),
    fn<&TextField::setMaxLength>("setMaxLength"),
    fn<&TextField::getMaxLength>("getMaxLength"),
    fn<&TextField::setPasswordEnabled>("setPasswordEnabled"),
    fn<&TextField::isPasswordEnabled>("isPasswordEnabled"),
    fn<&TextField::setPasswordStyleText>("setPasswordStyleText"),
    fn<&TextField::getPasswordStyleText>("getPasswordStyleText"),

    // ---- Touches ----
    fn<&TextField::setTouchSize>("setTouchSize"),
    fn<&TextField::getTouchSize>("getTouchSize"),
    fn<&TextField::setTouchAreaEnabled>("setTouchAreaEnabled"),

    // ---- Keyboard and events ----
    fn<&TextField::attachWithIME>("attachWithIME"),
    fn<&TextField::didNotSelectSelf>("didNotSelectSelf"),
    listener<&TextField::addEventListener>("addEventListener", "'addEventListener' function of TextField")
        .takes("(function(sender, event: TextField::EventType))"),
    fn<&TextField::setAttachWithIME>("setAttachWithIME"),
    fn<&TextField::getAttachWithIME>("getAttachWithIME"),
    fn<&TextField::setDetachWithIME>("setDetachWithIME"),
    fn<&TextField::getDetachWithIME>("getDetachWithIME"),
    fn<&TextField::setInsertText>("setInsertText"),
    fn<&TextField::getInsertText>("getInsertText"),
    fn<&TextField::setDeleteBackward>("setDeleteBackward"),
    fn<&TextField::getDeleteBackward>("getDeleteBackward"),
};

constexpr Row richElementText[] = {
    st<[](int tag, const Color3B& color, std::uint8_t opacity, String text, String fontName, float fontSize) {
      return RichElementText::create(tag, color, opacity, text, checkFontName(fontName), fontSize);
    }>("create"),
};
constexpr Row richElementImage[] = {st<&RichElementImage::create>("create")};
constexpr Row richElementCustomNode[] = {st<needs<&RichElementCustomNode::create>>("create")};

constexpr Row richText[] = {
    st<&RichText::create>("create"),
    fn<needs<&RichText::insertElement>>("insertElement"),
    fn<needs<&RichText::pushBackElement>>("pushBackElement"),
    over<as<void(int)>(&RichText::removeElement), as<void(RichElement*)>(&RichText::removeElement)>("removeElement", 1),
    fn<&RichText::setVerticalSpace>("setVerticalSpace"),
    fn<&RichText::formatText>("formatText"),
};

}  // namespace

void bindUiText(lua_State* L) {
  bindClass<Text>(L, "ccui.Text", "ccui.Widget", text, "ui_");
  bindClass<TextAtlas>(L, "ccui.TextAtlas", "ccui.Widget", textAtlas, "ui_");
  bindClass<TextBMFont>(L, "ccui.TextBMFont", "ccui.Widget", textBMFont, "ui_");
  bindClass<TextField>(L, "ccui.TextField", "ccui.Widget", textField, "ui_");
  bindClass<RichElement>(L, "ccui.RichElement", "cc.Ref", {}, "ui_");
  bindClass<RichElementText>(L, "ccui.RichElementText", "ccui.RichElement", richElementText, "ui_");
  bindClass<RichElementImage>(L, "ccui.RichElementImage", "ccui.RichElement", richElementImage, "ui_");
  bindClass<RichElementCustomNode>(L, "ccui.RichElementCustomNode", "ccui.RichElement", richElementCustomNode, "ui_");
  bindClass<RichText>(L, "ccui.RichText", "ccui.Widget", richText, "ui_");
}

}  // namespace engine::script
