// The nine-slice sprite, and the widgets of engine/ui/images.
#include "engine/label/Label.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/ui.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/images/Button.h"
#include "engine/ui/images/CheckBox.h"
#include "engine/ui/images/ImageView.h"
#include "engine/ui/images/LoadingBar.h"
#include "engine/ui/images/Slider.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::script {

namespace {

using namespace ui;
using Name = const std::string&;
using Kind = Widget::TextureResType;

// Makes the nine-slice sprite and the controls that show pictures usable from Lua. Each table
// joins script names to C++ functions, with as<...> choosing among functions of the same name, and
// bindUiImages hands the tables to bindClass. Name and Kind only shorten the signatures written
// inside as<...>. Events of the check box and the slider go through listener, which wraps the
// script's function in a std::function. Among the forms of create, (Name, Rect) and (Rect, Name)
// have equally many arguments, so only their types tell them apart.
constexpr Row scale9Sprite[] = {
    stOver<as<Scale9Sprite*()>(&Scale9Sprite::create), as<Scale9Sprite*(Name)>(&Scale9Sprite::create),
           as<Scale9Sprite*(Name, const Rect&)>(&Scale9Sprite::create),
           as<Scale9Sprite*(const Rect&, Name)>(&Scale9Sprite::create),
           as<Scale9Sprite*(Name, const Rect&, const Rect&)>(&Scale9Sprite::create)>("create", 3),
    stOver<needs<as<Scale9Sprite*(SpriteFrame*)>(&Scale9Sprite::createWithSpriteFrame)>,
           needs<as<Scale9Sprite*(SpriteFrame*, const Rect&)>(&Scale9Sprite::createWithSpriteFrame)>>(
        "createWithSpriteFrame", 2),
    stOver<as<Scale9Sprite*(Name)>(&Scale9Sprite::createWithSpriteFrameName),
           as<Scale9Sprite*(Name, const Rect&)>(&Scale9Sprite::createWithSpriteFrameName)>("createWithSpriteFrameName",
                                                                                           2),
    fn<&Scale9Sprite::resizableSpriteWithCapInsets>("resizableSpriteWithCapInsets"),

    // ---- The picture ----
    over<as<bool(Sprite*, const Rect&, bool, const Rect&)>(&Scale9Sprite::updateWithSprite),
         as<bool(Sprite*, const Rect&, bool, const Vec2&, const Size&, const Rect&)>(&Scale9Sprite::updateWithSprite)>(
        "updateWithSprite", 6),
    fn<needs<&Scale9Sprite::setSpriteFrame, none>>("setSpriteFrame"),
    fn<&Scale9Sprite::getSprite>("getSprite"),
    fn<&Scale9Sprite::setScale9Enabled>("setScale9Enabled"),
    fn<&Scale9Sprite::isScale9Enabled>("isScale9Enabled"),

    // ---- Sizes ----
    fn<&Scale9Sprite::getOriginalSize>("getOriginalSize"),
    fn<&Scale9Sprite::setPreferredSize>("setPreferredSize"),
    fn<&Scale9Sprite::getPreferredSize>("getPreferredSize"),

    // ---- Cap insets ----
    fn<&Scale9Sprite::setCapInsets>("setCapInsets"),
    fn<&Scale9Sprite::getCapInsets>("getCapInsets"),
    fn<&Scale9Sprite::setInsetLeft>("setInsetLeft"),
    fn<&Scale9Sprite::getInsetLeft>("getInsetLeft"),
    fn<&Scale9Sprite::setInsetTop>("setInsetTop"),
    fn<&Scale9Sprite::getInsetTop>("getInsetTop"),
    fn<&Scale9Sprite::setInsetRight>("setInsetRight"),
    fn<&Scale9Sprite::getInsetRight>("getInsetRight"),
    fn<&Scale9Sprite::setInsetBottom>("setInsetBottom"),
    fn<&Scale9Sprite::getInsetBottom>("getInsetBottom"),

    // ---- Mirroring ----
    fn<&Scale9Sprite::setFlippedX>("setFlippedX"),
    fn<&Scale9Sprite::isFlippedX>("isFlippedX"),
    fn<&Scale9Sprite::setFlippedY>("setFlippedY"),
    fn<&Scale9Sprite::isFlippedY>("isFlippedY"),
};

// The long form of create has four parameters and with lists three entries for it, which fits the
// count of 1 given after the name: one picture name is enough. Cap insets can be set for all
// renderers by one row, or for the normal, pressed and disabled one by a row each, but are read
// only one renderer at a time. setTitleFontName is a lambda because the name first goes through
// checkFontName; the button receives the result of that call, not the script's own string.
constexpr Row button[] = {
    stOver<as<Button*()>(&Button::create),
           with<as<Button*(Name, Name, Name, Kind)>(&Button::create), none, none, none>>("create", 1),

    // ---- Pictures ----
    fn<&Button::loadTextures, none>("loadTextures"),
    fn<&Button::loadTextureNormal, none>("loadTextureNormal"),
    fn<&Button::loadTexturePressed, none>("loadTexturePressed"),
    fn<&Button::loadTextureDisabled, none>("loadTextureDisabled"),

    // ---- Stretching ----
    fn<&Button::setScale9Enabled>("setScale9Enabled"),
    fn<&Button::isScale9Enabled>("isScale9Enabled"),
    fn<&Button::setCapInsets>("setCapInsets"),
    fn<&Button::setCapInsetsNormalRenderer>("setCapInsetsNormalRenderer"),
    fn<&Button::getCapInsetsNormalRenderer>("getCapInsetsNormalRenderer"),
    fn<&Button::setCapInsetsPressedRenderer>("setCapInsetsPressedRenderer"),
    fn<&Button::getCapInsetsPressedRenderer>("getCapInsetsPressedRenderer"),
    fn<&Button::setCapInsetsDisabledRenderer>("setCapInsetsDisabledRenderer"),
    fn<&Button::getCapInsetsDisabledRenderer>("getCapInsetsDisabledRenderer"),

    // ---- Pressing ----
    fn<&Button::setPressedActionEnabled>("setPressedActionEnabled"),
    fn<&Button::setZoomScale>("setZoomScale"),
    fn<&Button::getZoomScale>("getZoomScale"),

    // ---- Title ----
    fn<&Button::setTitleText>("setTitleText"),
    fn<&Button::getTitleText>("getTitleText"),
    fn<&Button::setTitleColor>("setTitleColor"),
    fn<&Button::getTitleColor>("getTitleColor"),
    fn<&Button::setTitleFontSize>("setTitleFontSize"),
    fn<&Button::getTitleFontSize>("getTitleFontSize"),
    fn<[](Button& self, Name name) { self.setTitleFontName(checkFontName(name)); }>("setTitleFontName"),
    fn<&Button::getTitleFontName>("getTitleFontName"),
    fn<&Button::getTitleRenderer>("getTitleRenderer"),
};

// The long form of create has six parameters, five names and a Kind. One entry in with leaves 5,
// the count given after the name, so the five pictures go together and only the last parameter may
// be left out. To change a single picture later there is one load row for each of the five. The
// row addEventListener is separate from the touch and click listeners in the widget table, and its
// callback gets the event as a second argument.
constexpr Row checkBox[] = {
    stOver<as<CheckBox*()>(&CheckBox::create),
           with<as<CheckBox*(Name, Name, Name, Name, Name, Kind)>(&CheckBox::create), none>>("create", 5),

    // ---- Pictures ----
    fn<&CheckBox::loadTextures, none>("loadTextures"),
    fn<&CheckBox::loadTextureBackGround, none>("loadTextureBackGround"),
    fn<&CheckBox::loadTextureBackGroundSelected, none>("loadTextureBackGroundSelected"),
    fn<&CheckBox::loadTextureFrontCross, none>("loadTextureFrontCross"),
    fn<&CheckBox::loadTextureBackGroundDisabled, none>("loadTextureBackGroundDisabled"),
    fn<&CheckBox::loadTextureFrontCrossDisabled, none>("loadTextureFrontCrossDisabled"),

    // ---- State ----
    fn<&CheckBox::setSelected>("setSelected"),
    fn<&CheckBox::isSelected>("isSelected"),
    listener<&CheckBox::addEventListener>("addEventListener", "'addEventListener' function of CheckBox")
        .takes("(function(sender, event: CheckBox::EventType))"),
};

// create has one form without overloads, so pictures are loaded afterwards through the rows below
// it. Scripts find a function by the exact text of its name, and this includes
// setCapInsetProgressBarRebderer, with Inset in the setter and Insets in the getter. Changing such
// a string breaks the scripts that call it, and the compiler can't tell. The member name beside it
// is checked by the compiler.
constexpr Row slider[] = {
    st<&Slider::create>("create"),

    // ---- Pictures ----
    fn<&Slider::loadBarTexture, none>("loadBarTexture"),
    fn<&Slider::loadProgressBarTexture, none>("loadProgressBarTexture"),
    fn<&Slider::loadSlidBallTextures, none>("loadSlidBallTextures"),
    fn<&Slider::loadSlidBallTextureNormal, none>("loadSlidBallTextureNormal"),
    fn<&Slider::loadSlidBallTexturePressed, none>("loadSlidBallTexturePressed"),
    fn<&Slider::loadSlidBallTextureDisabled, none>("loadSlidBallTextureDisabled"),

    // ---- Stretching ----
    fn<&Slider::setScale9Enabled>("setScale9Enabled"),
    fn<&Slider::isScale9Enabled>("isScale9Enabled"),
    fn<&Slider::setCapInsets>("setCapInsets"),
    fn<&Slider::setCapInsetsBarRenderer>("setCapInsetsBarRenderer"),
    fn<&Slider::getCapInsetsBarRenderer>("getCapInsetsBarRenderer"),
    fn<&Slider::setCapInsetProgressBarRebderer>("setCapInsetProgressBarRebderer"),
    fn<&Slider::getCapInsetsProgressBarRebderer>("getCapInsetsProgressBarRebderer"),

    // ---- Value ----
    fn<&Slider::setPercent>("setPercent"),
    fn<&Slider::getPercent>("getPercent"),
    listener<&Slider::addEventListener>("addEventListener", "'addEventListener' function of Slider")
        .takes("(function(sender, event: Slider::EventType))"),
};

// create takes either nothing or a name and a float. The second form isn't wrapped in with, unlike
// those of the button and the check box, so no value is supplied here for an argument left out;
// the count after the name is the full 2. The table has no listener: the bar offers a script no
// event of its own, and its value is read with getPercent.
constexpr Row loadingBar[] = {
    stOver<as<LoadingBar*()>(&LoadingBar::create), as<LoadingBar*(Name, float)>(&LoadingBar::create)>("create", 2),

    // ---- Picture ----
    fn<&LoadingBar::loadTexture, none>("loadTexture"),
    fn<&LoadingBar::setScale9Enabled>("setScale9Enabled"),
    fn<&LoadingBar::isScale9Enabled>("isScale9Enabled"),
    fn<&LoadingBar::setCapInsets>("setCapInsets"),
    fn<&LoadingBar::getCapInsets>("getCapInsets"),

    // ---- Value ----
    fn<&LoadingBar::setPercent>("setPercent"),
    fn<&LoadingBar::getPercent>("getPercent"),
    fn<&LoadingBar::setDirection>("setDirection"),
    fn<&LoadingBar::getDirection>("getDirection"),
};

// The same arithmetic as for the button: create has two parameters, with lists one entry, and the
// count is 1, so the picture's name is enough. Clicks on an image are listened for with the rows
// of ccui.Widget, its parent, since this table adds no listener.
constexpr Row imageView[] = {
    stOver<as<ImageView*()>(&ImageView::create), with<as<ImageView*(Name, Kind)>(&ImageView::create), none>>("create",
                                                                                                             1),
    fn<&ImageView::loadTexture, none>("loadTexture"),
    fn<&ImageView::setTextureRect>("setTextureRect"),
    fn<&ImageView::setScale9Enabled>("setScale9Enabled"),
    fn<&ImageView::isScale9Enabled>("isScale9Enabled"),
    fn<&ImageView::setCapInsets>("setCapInsets"),
    fn<&ImageView::getCapInsets>("getCapInsets"),
};

}  // namespace

// No class here is the parent of another, so these lines may stand in any order. Five of the six
// name ccui.Widget, which bindUi binds, so bindUi belongs before this function, as parents stand
// before children there.
void bindUiImages(lua_State* L) {
  // The only class here below cc.Node. It isn't a widget, so the rows for touches, focus and
  // layout parameters in the widget table aren't meant for it, and it needs its own rows for
  // mirroring.
  bindClass<Scale9Sprite>(L, "ccui.Scale9Sprite", "cc.Node", scale9Sprite, "ui_");
  // The C++ type, the script name and the table have to belong together. The compiler doesn't
  // compare the string with the type, so a copied line with an old name still compiles and binds
  // the class under the wrong name.
  bindClass<Button>(L, "ccui.Button", "ccui.Widget", button, "ui_");
  bindClass<CheckBox>(L, "ccui.CheckBox", "ccui.Widget", checkBox, "ui_");
  bindClass<Slider>(L, "ccui.Slider", "ccui.Widget", slider, "ui_");
  bindClass<LoadingBar>(L, "ccui.LoadingBar", "ccui.Widget", loadingBar, "ui_");
  bindClass<ImageView>(L, "ccui.ImageView", "ccui.Widget", imageView, "ui_");
}

}  // namespace engine::script
