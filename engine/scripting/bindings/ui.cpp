// The base of engine/ui: Widget, Layout and what places widgets in it.
#include "engine/scripting/bindings/ui.h"

#include "engine/scripting/bindings/bindings.h"
#include "engine/ui/Helper.h"
#include "engine/ui/layout/Box.h"
#include "engine/ui/layout/LayoutComponent.h"

namespace engine::script {

using namespace ui;

namespace {

// Makes the layout side of the ui library callable from Lua: layout parameters, widgets, layouts,
// boxes, the layout component and the helper functions. Constant tables of rows join the name a
// script uses to the C++ function behind it, and bindUi hands each table to bindClass with the
// script name of the class and of its parent. A margin crosses between the languages as a Lua
// table, which Conv<Margin> reads and builds. Both directions walk marginFields, so a name or
// member changed here changes for reading and writing together.
constexpr std::pair<const char*, float Margin::*> marginFields[] = {
    {"left", &Margin::left}, {"top", &Margin::top}, {"right", &Margin::right}, {"bottom", &Margin::bottom}};

}  // namespace

// Names Helper itself as its top type. An explicit specialisation has to be declared before the
// first use that would instantiate the general template, so it stays above the tables and bindUi.
template <>
struct TopOf<Helper> {
  using type = Helper;
};

// Lets bound functions take and return a Margin as four named numbers. It has to stand above the
// rows that use a Margin, for the same reason as the specialisation before it.
template <>
struct Conv<Margin> {
  // Reads by name, so the order of the fields doesn't matter and other fields are ignored. A
  // missing field is nil, which lua_tonumber turns into 0, and a string that spells a number is
  // converted: {left = 5, top = "7"} gives left 5, top 7, right 0 and bottom 0.
  static bool read(lua_State* L, int index, Margin& to) {  // what can't be indexed is the language's own error
    // Each turn pushes one value and pops it again. The stack is therefore level before the next
    // lua_getfield, and even a negative index goes on naming the same slot.
    for (const auto& [name, field] : marginFields) {
      // Not a raw access: an __index metamethod is honoured, so an object that computes its fields
      // works as well as a plain table.
      lua_getfield(L, index, name);
      // Lua hands out a double, which is narrowed here because the members are floats. A value
      // such as 0.1 is rounded to the nearest float.
      to.*field = float(lua_tonumber(L, -1));
      // Without this pop the four values would pile up, and a negative index would point at one of
      // them from the second turn on.
      lua_pop(L, 1);
    }
    // Whatever could be indexed is accepted, so a table with none of the four names is read as a
    // margin of zeros and not refused.
    return true;
  }
  // Leaves one new table on top of the stack. Changing that table in a script doesn't touch the
  // C++ margin, since only numbers are copied into it.
  static void push(lua_State* L, const Margin& value) {
    // Room for no array elements and four named ones, as many as marginFields has. The sizes are
    // only a hint to Lua: a fifth field would still fit, at the price of growing the table.
    lua_createtable(L, 0, 4);
    // Uses the same names as read, so a margin that is pushed and read back keeps its four values:
    // each float fits exactly into Lua's double and returns unchanged.
    for (const auto& [name, field] : marginFields) setField(L, name, value.*field);
  }
};

namespace {

// ---- Layout parameters ----

constexpr Row layoutParameter[] = {
    st<&LayoutParameter::create>("create"),
    fn<&LayoutParameter::clone>("clone"),
    fn<needs<&LayoutParameter::copyProperties>>("copyProperties"),
    own<&LayoutParameter::setMargin>("setMargin", 1).says("'setMargin' function of LayoutParameter"),
    own<&LayoutParameter::getMargin>("getMargin", 0).says("'getMargin' function of LayoutParameter"),
    fn<&LayoutParameter::getLayoutType>("getLayoutType"),
};

// Holds only what linear parameters add. Cloning, copying and margins stand in the table of
// ccui.LayoutParameter, which bindUi names as the parent, so they aren't repeated here.
constexpr Row linearLayoutParameter[] = {
    st<&LinearLayoutParameter::create>("create"),
    fn<&LinearLayoutParameter::setGravity>("setGravity"),
    fn<&LinearLayoutParameter::getGravity>("getGravity"),
};

// The two pairs about names are easily confused: relativeName and relativeToWidgetName have a
// setter and a getter each and lead to different C++ functions. A row that mixed them up would
// still compile, because nothing compares the string with the member.
constexpr Row relativeLayoutParameter[] = {
    st<&RelativeLayoutParameter::create>("create"),
    fn<&RelativeLayoutParameter::setAlign>("setAlign"),
    fn<&RelativeLayoutParameter::getAlign>("getAlign"),
    fn<&RelativeLayoutParameter::setRelativeToWidgetName>("setRelativeToWidgetName"),
    fn<&RelativeLayoutParameter::getRelativeToWidgetName>("getRelativeToWidgetName"),
    fn<&RelativeLayoutParameter::setRelativeName>("setRelativeName"),
    fn<&RelativeLayoutParameter::getRelativeName>("getRelativeName"),
};

// ---- Widgets ----

constexpr Row widget[] = {
    st<&Widget::create>("create"),

    // ---- State and looks ----
    fn<&Widget::setEnabled>("setEnabled"),
    fn<&Widget::isEnabled>("isEnabled"),
    fn<&Widget::setBright>("setBright"),
    fn<&Widget::isBright>("isBright"),
    fn<&Widget::setBrightStyle>("setBrightStyle"),
    fn<&Widget::setHighlighted>("setHighlighted"),
    fn<&Widget::isHighlighted>("isHighlighted"),

    // ---- Touches ----
    fn<&Widget::setTouchEnabled>("setTouchEnabled"),
    fn<&Widget::isTouchEnabled>("isTouchEnabled"),
    fn<&Widget::setPropagateTouchEvents>("setPropagateTouchEvents"),
    fn<&Widget::isPropagateTouchEvents>("isPropagateTouchEvents"),
    fn<&Widget::setSwallowTouches>("setSwallowTouches"),
    fn<&Widget::isSwallowTouches>("isSwallowTouches"),
    fn<&Widget::hitTest>("hitTest"),
    fn<&Widget::isClippingParentContainsPoint>("isClippingParentContainsPoint"),
    listener<&Widget::addTouchEventListener>("addTouchEventListener", "'addTouchEventListener' function of Widget")
        .takes("(function(sender, event: Widget::TouchEventType))"),
    listener<&Widget::addClickEventListener>("addClickEventListener", "'addClickEventListener' function of Widget")
        .takes("(function(sender))"),
    fn<&Widget::getTouchBeganPosition>("getTouchBeganPosition"),
    fn<&Widget::getTouchMovePosition>("getTouchMovePosition"),
    fn<&Widget::getTouchEndPosition>("getTouchEndPosition"),

    // ---- Size ----
    fn<&Widget::resize>("resize"),
    fn<&Widget::getCustomSize>("getCustomSize"),
    fn<&Widget::getLayoutSize>("getLayoutSize"),
    fn<&Widget::ignoreContentAdaptWithSize>("ignoreContentAdaptWithSize"),
    fn<&Widget::isIgnoreContentAdaptWithSize>("isIgnoreContentAdaptWithSize"),
    fn<&Widget::setUnifySizeEnabled>("setUnifySizeEnabled"),
    fn<&Widget::isUnifySizeEnabled>("isUnifySizeEnabled"),
    fn<&Widget::setSizeType>("setSizeType"),
    fn<&Widget::getSizeType>("getSizeType"),
    fn<&Widget::setSizePercent>("setSizePercent"),
    fn<&Widget::getSizePercent>("getSizePercent"),
    fn<&Widget::getVirtualRenderer>("getVirtualRenderer"),
    fn<&Widget::getVirtualRendererSize>("getVirtualRendererSize"),

    // ---- Position ----
    fn<&Widget::setPositionType>("setPositionType"),
    fn<&Widget::getPositionType>("getPositionType"),
    fn<&Widget::setPositionPercent>("setPositionPercent"),
    fn<&Widget::getPositionPercent>("getPositionPercent"),
    over<as<void()>(&Widget::updateSizeAndPosition), as<void(const Size&)>(&Widget::updateSizeAndPosition)>(
        "updateSizeAndPosition", 1),
    fn<&Widget::getWorldPosition>("getWorldPosition"),
    fn<&Widget::getLeftBoundary>("getLeftBoundary"),
    fn<&Widget::getBottomBoundary>("getBottomBoundary"),
    fn<&Widget::getRightBoundary>("getRightBoundary"),
    fn<&Widget::getTopBoundary>("getTopBoundary"),

    // ---- Mirroring ----
    fn<&Widget::setFlippedX>("setFlippedX"),
    fn<&Widget::isFlippedX>("isFlippedX"),
    fn<&Widget::setFlippedY>("setFlippedY"),
    fn<&Widget::isFlippedY>("isFlippedY"),

    // ---- In a layout ----
    fn<&Widget::setLayoutParameter>("setLayoutParameter"),
    fn<&Widget::getLayoutParameter>("getLayoutParameter"),

    // ---- Focus ----
    fn<&Widget::setFocused>("setFocused"),
    fn<&Widget::isFocused>("isFocused"),
    fn<&Widget::setFocusEnabled>("setFocusEnabled"),
    fn<&Widget::isFocusEnabled>("isFocusEnabled"),
    fn<&Widget::requestFocus>("requestFocus"),
    st<&Widget::getCurrentFocusedWidget>("getCurrentFocusedWidget"),
    fn<&Widget::findNextFocusedWidget>("findNextFocusedWidget"),
    st<&Widget::enableDpadNavigation>("enableDpadNavigation"),

    // ---- What editors store ----
    fn<&Widget::setActionTag>("setActionTag"),
    fn<&Widget::getActionTag>("getActionTag"),
    fn<&Widget::setCallbackType>("setCallbackType"),
    fn<&Widget::getCallbackType>("getCallbackType"),
    fn<&Widget::setCallbackName>("setCallbackName"),
    fn<&Widget::getCallbackName>("getCallbackName"),

    // ---- Cloning ----
    fn<&Widget::clone>("clone"),
};

// setBackGroundColor exists with one colour and with two, so its name alone doesn't say which
// function is meant. Each as<...> spells out one signature to settle that, and over puts both
// behind a single script name. Reading back is split too: one row for the single colour, and one
// each for the start and the end colour.
constexpr Row layout[] = {
    st<&Layout::create>("create"),

    // ---- Placing ----
    fn<&Layout::setLayoutType>("setLayoutType"),
    fn<&Layout::getLayoutType>("getLayoutType"),
    fn<&Layout::requestDoLayout>("requestDoLayout"),
    fn<&Layout::forceDoLayout>("forceDoLayout"),

    // ---- Background colour ----
    fn<&Layout::setBackGroundColorType>("setBackGroundColorType"),
    fn<&Layout::getBackGroundColorType>("getBackGroundColorType"),
    over<as<void(const Color3B&)>(&Layout::setBackGroundColor),
         as<void(const Color3B&, const Color3B&)>(&Layout::setBackGroundColor)>("setBackGroundColor", 2),
    fn<&Layout::getBackGroundColor>("getBackGroundColor"),
    fn<&Layout::getBackGroundStartColor>("getBackGroundStartColor"),
    fn<&Layout::getBackGroundEndColor>("getBackGroundEndColor"),
    fn<&Layout::setBackGroundColorOpacity>("setBackGroundColorOpacity"),
    fn<&Layout::getBackGroundColorOpacity>("getBackGroundColorOpacity"),
    fn<&Layout::setBackGroundColorVector>("setBackGroundColorVector"),
    fn<&Layout::getBackGroundColorVector>("getBackGroundColorVector"),

    // ---- Background image ----
    fn<&Layout::setBackGroundImage, none>("setBackGroundImage"),
    fn<&Layout::removeBackGroundImage>("removeBackGroundImage"),
    fn<&Layout::setBackGroundImageScale9Enabled>("setBackGroundImageScale9Enabled"),
    fn<&Layout::isBackGroundImageScale9Enabled>("isBackGroundImageScale9Enabled"),
    fn<&Layout::setBackGroundImageCapInsets>("setBackGroundImageCapInsets"),
    fn<&Layout::getBackGroundImageCapInsets>("getBackGroundImageCapInsets"),
    fn<&Layout::setBackGroundImageColor>("setBackGroundImageColor"),
    fn<&Layout::getBackGroundImageColor>("getBackGroundImageColor"),
    fn<&Layout::setBackGroundImageOpacity>("setBackGroundImageOpacity"),
    fn<&Layout::getBackGroundImageOpacity>("getBackGroundImageOpacity"),
    fn<&Layout::getBackGroundImageTextureSize>("getBackGroundImageTextureSize"),

    // ---- Clipping ----
    fn<&Layout::setClippingEnabled>("setClippingEnabled"),
    fn<&Layout::isClippingEnabled>("isClippingEnabled"),
    fn<&Layout::setClippingType>("setClippingType"),
    fn<&Layout::getClippingType>("getClippingType"),

    // ---- Focus ----
    fn<&Layout::setLoopFocus>("setLoopFocus"),
    fn<&Layout::isLoopFocus>("isLoopFocus"),
    fn<&Layout::setPassFocusToChild>("setPassFocusToChild"),
    fn<&Layout::isPassFocusToChild>("isPassFocusToChild"),
};

// One table for all the box classes: box<HBox>, box<VBox> and box<RelativeBox> are separate arrays
// made from the same text. A further box class fits if it has a static create() and a static
// create(const Size&) that both return a pointer to that very class; otherwise its instantiation
// doesn't compile.
template <class Box>
constexpr Row box[] = {
    stOver<as<Box*()>(&Box::create), as<Box*(const Size&)>(&Box::create)>("create", 1),
};

// Offsets can be given in two ways, setCornerOffset and setCornerOffsetPercent, while the content
// size has only its percent form here. The flags isContentSizeByPercent and isPositionByPercent
// and the reference corner can only be read through this table.
constexpr Row layoutComponent[] = {
    st<&LayoutComponent::create>("create"),
    fn<&LayoutComponent::isContentSizeByPercent>("isContentSizeByPercent"),
    fn<&LayoutComponent::setContentSizePercent>("setContentSizePercent"),
    fn<&LayoutComponent::getContentSizePercent>("getContentSizePercent"),
    fn<&LayoutComponent::getReferenceCorner>("getReferenceCorner"),
    fn<&LayoutComponent::isPositionByPercent>("isPositionByPercent"),
    fn<&LayoutComponent::setCornerOffset>("setCornerOffset"),
    fn<&LayoutComponent::getCornerOffset>("getCornerOffset"),
    fn<&LayoutComponent::setCornerOffsetPercent>("setCornerOffsetPercent"),
    fn<&LayoutComponent::getCornerOffsetPercent>("getCornerOffsetPercent"),
};

// All rows are static, so scripts call them on the class and need no Helper object. The substring
// row is a lambda because its signed parameters must be converted before the C++ function can take
// them.
constexpr Row helper[] = {
    st<&Helper::seekWidgetByTag>("seekWidgetByTag"),
    st<&Helper::seekWidgetByName>("seekWidgetByName"),
    st<&Helper::seekActionWidgetByActionTag>("seekActionWidgetByActionTag"),
    // A length of -1 reaches to the end.
    st<[](const std::string& text, std::ptrdiff_t start, std::ptrdiff_t length) {
      // The cast of -1 wraps round to the largest std::size_t, 18446744073709551615 where that
      // type has 64 bits, which is also std::string::npos. The start goes through the same cast,
      // so a negative start becomes a huge position and doesn't count from the end.
      return Helper::getSubStringOfUTF8String(text, std::size_t(start), std::size_t(length));
    }>("getSubStringOfUTF8String"),
    st<&Helper::changeLayoutSystemActiveState>("changeLayoutSystemActiveState"),
    st<needs<&Helper::doLayout>>("doLayout"),
};

}  // namespace

// Binds each parent before the classes that name it: LayoutParameter before its two kinds, Widget
// before Layout, Layout before the boxes. Keep to that when adding a class. The parents cc.Ref,
// cc.ProtectedNode and cc.Component aren't bound here.
void bindUi(lua_State* L) {
  bindClass<LayoutParameter>(L, "ccui.LayoutParameter", "cc.Ref", layoutParameter, "ui_");
  bindClass<LinearLayoutParameter>(L, "ccui.LinearLayoutParameter", "ccui.LayoutParameter", linearLayoutParameter,
                                   "ui_");
  bindClass<RelativeLayoutParameter>(L, "ccui.RelativeLayoutParameter", "ccui.LayoutParameter", relativeLayoutParameter,
                                     "ui_");
  // The bindings for images, native controls and scrolling name ccui.Widget as a parent too, so
  // renaming it here means changing the string in those functions as well.
  bindClass<Widget>(L, "ccui.Widget", "cc.ProtectedNode", widget, "ui_");
  // Also the parent of ccui.ScrollView and ccui.PageView, which bindUiScroll binds.
  bindClass<Layout>(L, "ccui.Layout", "ccui.Widget", layout, "ui_");
  bindClass<HBox>(L, "ccui.HBox", "ccui.Layout", box<HBox>, "ui_");
  bindClass<VBox>(L, "ccui.VBox", "ccui.Layout", box<VBox>, "ui_");
  bindClass<RelativeBox>(L, "ccui.RelativeBox", "ccui.Layout", box<RelativeBox>, "ui_");
  // Its parent is a component, not a widget, so the rows of the widget table aren't meant for it.
  bindClass<LayoutComponent>(L, "ccui.LayoutComponent", "cc.Component", layoutComponent, "ui_");
  bindClass<Helper>(L, "ccui.Helper", "", helper, "ui_");
}

}  // namespace engine::script
