// The classes of engine/content2d/menu.
#include "engine/content2d/menu/Menu.h"
#include "engine/content2d/menu/MenuItemFont.h"
#include "engine/content2d/menu/MenuItemImage.h"
#include "engine/content2d/menu/MenuItemToggle.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scripting/bindings/arrays.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

using Text = Lax<std::string>;

// What is no menu item is left out.
Vector<MenuItem*> itemsOf(const Rest& arguments) {
  // The range includes last, so a call without arguments has last below first and yields an empty
  // list. An argument can go three ways: a menu item is kept, one that reads as null is passed
  // over in silence, and one of another type is reported and passed over. The result may thus be
  // shorter than the argument list, and later items move up.
  Vector<MenuItem*> items;
  for (int i = arguments.first; i <= arguments.last; ++i) {
    MenuItem* item = nullptr;
    if (!Conv<MenuItem*>::read(arguments.L, i, item)) {
      // pushTypeName leaves the name on the Lua stack, which is why one slot is popped afterwards.
      // The pop has to come after the message is built, since the text belongs to Lua until it is
      // copied into the string. Without it each wrong argument would leave a slot behind.
      tellMistake(std::string("create got ") + pushTypeName(arguments.L, i) + " in place of a menu item");
      lua_pop(arguments.L, 1);
    } else if (item) {
      items.pushBack(item);
    }
  }
  return items;
}

// Makes one entry per argument, in order. emplace_back adds the entry first and read fills it in
// place; the result of read isn't looked at, so an argument that can't be read still holds its
// position and the later counts don't shift. alignItemsInRows(2, 3) gives two entries, 2 and 3.
// The forms with loose arguments come through here, those named WithArray through toValues, and
// both end in the same methods of Menu.
ValueVector countsOf(const Rest& arguments) {
  ValueVector counts;
  for (int i = arguments.first; i <= arguments.last; ++i) Conv<Value>::read(arguments.L, i, counts.emplace_back());
  return counts;
}

// ---- Items ----

constexpr Row menuItem[] = {
    fn<&MenuItem::activate>("activate"),
    fn<&MenuItem::selected>("selected"),
    fn<&MenuItem::unselected>("unselected"),
    fn<&MenuItem::isSelected>("isSelected"),
    fn<&MenuItem::isEnabled>("isEnabled"),
    fn<&MenuItem::setEnabled>("setEnabled"),
    fn<&MenuItem::rect>("rect"),
    own<[](MenuItem& item, Handler tapped) {
      // The handler is kept by the manager under the item and MENU_CLICKED. Unregistering has to
      // use the same pair.
      ScriptHandlerMgr::getInstance()->registerScriptHandler(&item, tapped, HandlerType::MENU_CLICKED);
    }>("registerScriptTapHandler", 1)
        .takes("(function(tag: integer, item: cc.MenuItem))"),
    own<[](MenuItem& item) {
      ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&item, HandlerType::MENU_CLICKED);
    }>("unregisterScriptTapHandler", 0),
};
constexpr Row menuItemLabel[] = {
    own<[](Node* label) { return MenuItemLabel::create(label); }>("create", 1),
    fn<orNil<&MenuItemLabel::setLabel>>("setLabel"),
    fn<&MenuItemLabel::getLabel>("getLabel"),
    fn<&MenuItemLabel::setString>("setString"),
    fn<&MenuItemLabel::setDisabledColor>("setDisabledColor"),
    fn<&MenuItemLabel::getDisabledColor>("getDisabledColor"),
};
// The plain setters and getters of font size and name are static and called on the class; those
// ending in Obj work on one item.
constexpr Row menuItemFont[] = {
    own<[](Text text) { return MenuItemFont::create(text); }>("create", 1),
    st<&MenuItemFont::setFontSize>("setFontSize"),
    st<&MenuItemFont::getFontSize>("getFontSize"),
    st<&MenuItemFont::setFontName>("setFontName"),
    st<&MenuItemFont::getFontName>("getFontName"),
    fn<&MenuItemFont::setFontSizeObj>("setFontSizeObj"),
    fn<&MenuItemFont::getFontSizeObj>("getFontSizeObj"),
    fn<&MenuItemFont::setFontNameObj>("setFontNameObj"),
    fn<&MenuItemFont::getFontNameObj>("getFontNameObj"),
};
// create is chosen by the number of arguments, two or three. The selected and disabled images may
// be nil, the normal one is not marked so, and the setters below keep the same rule. A script can
// thus give a disabled image without a selected one: create(normal, nil, disabled).
constexpr Row menuItemSprite[] = {
    own<[](Node* normal, OrNil<Node> selected) { return MenuItemSprite::create(normal, selected); },
        [](Node* normal, OrNil<Node> selected, OrNil<Node> disabled) {
          return MenuItemSprite::create(normal, selected, disabled);
        }>("create", 3),
    fn<&MenuItemSprite::setNormalImage>("setNormalImage"),
    fn<orNil<&MenuItemSprite::setSelectedImage>>("setSelectedImage"),
    fn<orNil<&MenuItemSprite::setDisabledImage>>("setDisabledImage"),
    fn<&MenuItemSprite::getNormalImage>("getNormalImage"),
    fn<&MenuItemSprite::getSelectedImage>("getSelectedImage"),
    fn<&MenuItemSprite::getDisabledImage>("getDisabledImage"),
    fn<&MenuItemSprite::selected>("selected"),
    fn<&MenuItemSprite::unselected>("unselected"),
    fn<&MenuItemSprite::setEnabled>("setEnabled"),
};
// Takes no path, two or three; there is no form for a single one.
constexpr Row menuItemImage[] = {
    own<[] { return MenuItemImage::create(); },
        [](Text normal, Text selected) { return MenuItemImage::create(normal, selected); },
        [](Text normal, Text selected, Text disabled) { return MenuItemImage::create(normal, selected, disabled); }>(
        "create", 0),
    fn<&MenuItemImage::setNormalSpriteFrame>("setNormalSpriteFrame"),
    fn<&MenuItemImage::setSelectedSpriteFrame>("setSelectedSpriteFrame"),
    fn<&MenuItemImage::setDisabledSpriteFrame>("setDisabledSpriteFrame"),
};
constexpr Row menuItemToggle[] = {
    own<[](Some items) {
      // The toggle is made empty and filled afterwards, so that its items pass through the same
      // filter as those of a menu.
      auto* toggle = MenuItemToggle::create();
      toggle->setSubItems(itemsOf(items));
      // The index refers to the sub items, so it is set after them.
      toggle->setSelectedIndex(0);
      return toggle;
    }>("create", 1)
        .takes("(item: cc.MenuItem, …)"),
    fn<&MenuItemToggle::addSubItem>("addSubItem"),
    fn<&MenuItemToggle::setSubItems>("setSubItems"),
    fn<&MenuItemToggle::setSelectedIndex>("setSelectedIndex"),
    fn<&MenuItemToggle::getSelectedIndex>("getSelectedIndex"),
    fn<&MenuItemToggle::getSelectedItem>("getSelectedItem"),
};

// ---- Menu ----

constexpr Row menu[] = {
    own<[](Rest items) { return Menu::createWithArray(itemsOf(items)); }>(
        "create", "create wrong number of arguments: %d, was expecting %d\n", 0)
        .takes("([item: cc.MenuItem, …])"),
    told<[](__Array* items) { return Menu::createWithArray(elements<MenuItem>(items)); }>("createWithArray"),
    fn<&Menu::isEnabled>("isEnabled"),
    fn<&Menu::setEnabled>("setEnabled"),
    fn<&Menu::alignItemsVertically>("alignItemsVertically"),
    fn<&Menu::alignItemsVerticallyWithPadding>("alignItemsVerticallyWithPadding"),
    fn<&Menu::alignItemsHorizontally>("alignItemsHorizontally"),
    fn<&Menu::alignItemsHorizontallyWithPadding>("alignItemsHorizontallyWithPadding"),
    told<[](Menu& menu, __Array* counts) { menu.alignItemsInColumnsWithArray(toValues(counts)); }>(
        "alignItemsInColumnsWithArray"),
    told<[](Menu& menu, __Array* counts) { menu.alignItemsInRowsWithArray(toValues(counts)); }>(
        "alignItemsInRowsWithArray"),
    own<[](Menu& menu, Some counts) { menu.alignItemsInRowsWithArray(countsOf(counts)); }>(
        "alignItemsInRows",
        "'alignItemsInRows' has wrong number of arguments in tolua_engine_Menu_alignItemsInRows: %d, was expecting "
        "%d\n",
        1)
        .takes("(rowsOfFirstColumn: integer, …)"),
    own<[](Menu& menu, Some counts) { menu.alignItemsInColumnsWithArray(countsOf(counts)); }>(
        "alignItemsInColumns",
        "'alignItemsInColumns' has wrong number of arguments in tolua_engine_Menu_alignItemsInColumns: %d, was "
        "expecting %d\n",
        1)
        .takes("(columnsOfFirstRow: integer, …)"),
};

}  // namespace

void bindContent2dMenu(lua_State* L) {
  bindClass<MenuItem>(L, "cc.MenuItem", "cc.Node", menuItem);
  bindClass<MenuItemLabel>(L, "cc.MenuItemLabel", "cc.MenuItem", menuItemLabel);
  // The empty table is on purpose: the class has no methods of its own for scripts, but still gets
  // its name and its place under cc.MenuItemLabel.
  bindClass<MenuItemAtlasFont>(L, "cc.MenuItemAtlasFont", "cc.MenuItemLabel", {});
  bindClass<MenuItemFont>(L, "cc.MenuItemFont", "cc.MenuItemLabel", menuItemFont);
  bindClass<MenuItemSprite>(L, "cc.MenuItemSprite", "cc.MenuItem", menuItemSprite);
  // Below MenuItemSprite, whose table gives it the setters that take nodes; its own add those that
  // take sprite frames.
  bindClass<MenuItemImage>(L, "cc.MenuItemImage", "cc.MenuItemSprite", menuItemImage);
  bindClass<MenuItemToggle>(L, "cc.MenuItemToggle", "cc.MenuItem", menuItemToggle);
  // The parent is cc.Layer and not cc.Node, so the layers must be bound earlier; bindings.cpp
  // lists bindSceneLayer before this subject.
  bindClass<Menu>(L, "cc.Menu", "cc.Layer", menu);
}

}  // namespace engine::script
