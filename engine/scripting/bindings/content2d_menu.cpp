// The classes of engine/content2d/menu.
#include "engine/content2d/menu/Menu.h"
#include "engine/content2d/menu/MenuItemFont.h"
#include "engine/content2d/menu/MenuItemImage.h"
#include "engine/content2d/menu/MenuItemToggle.h"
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
  Vector<MenuItem*> items;
  for (int i = arguments.first; i <= arguments.last; ++i)
    if (MenuItem* item = nullptr; Conv<MenuItem*>::read(arguments.L, i, item) && item) items.pushBack(item);
  return items;
}

ValueVector countsOf(const Rest& arguments) {
  ValueVector counts;
  for (int i = arguments.first; i <= arguments.last; ++i) Conv<Value>::read(arguments.L, i, counts.emplace_back());
  return counts;
}

// ---- Items ----

constexpr Row menuItem[] = {
    fn<&MenuItem::setEnabled>("setEnabled"),
    fn<&MenuItem::activate>("activate"),
    fn<&MenuItem::isEnabled>("isEnabled"),
    fn<&MenuItem::selected>("selected"),
    fn<&MenuItem::isSelected>("isSelected"),
    fn<&MenuItem::unselected>("unselected"),
    fn<&MenuItem::rect>("rect"),
    own<[](MenuItem& item, Handler tapped) {
      ScriptHandlerMgr::getInstance()->registerScriptHandler(&item, tapped, HandlerType::MENU_CLICKED);
    }>("registerScriptTapHandler", wrongCount[1], 1),
    own<[](MenuItem& item) {
      ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&item, HandlerType::MENU_CLICKED);
    }>("unregisterScriptTapHandler", wrongCount[1], 0),
};
constexpr Row menuItemLabel[] = {
    fn<&MenuItemLabel::getDisabledColor>("getDisabledColor"),
    fn<&MenuItemLabel::setString>("setString"),
    fn<&MenuItemLabel::setLabel>("setLabel"),
    fn<&MenuItemLabel::setDisabledColor>("setDisabledColor"),
    fn<&MenuItemLabel::getLabel>("getLabel"),
    own<[](Node* label) { return MenuItemLabel::create(label); }>("create", wrongCount[1], 1),
};
constexpr Row menuItemFont[] = {
    fn<&MenuItemFont::getFontSizeObj>("getFontSizeObj"),
    fn<&MenuItemFont::getFontNameObj>("getFontNameObj"),
    fn<&MenuItemFont::setFontSizeObj>("setFontSizeObj"),
    fn<&MenuItemFont::setFontNameObj>("setFontNameObj"),
    st<&MenuItemFont::setFontName>("setFontName"),
    st<&MenuItemFont::getFontSize>("getFontSize"),
    st<&MenuItemFont::getFontName>("getFontName"),
    st<&MenuItemFont::setFontSize>("setFontSize"),
    own<[](Text text) { return MenuItemFont::create(text); }>("create", wrongCount[1], 1),
};
constexpr Row menuItemSprite[] = {
    fn<&MenuItemSprite::setEnabled>("setEnabled"),
    fn<&MenuItemSprite::selected>("selected"),
    fn<&MenuItemSprite::setNormalImage>("setNormalImage"),
    fn<&MenuItemSprite::setDisabledImage>("setDisabledImage"),
    fn<&MenuItemSprite::setSelectedImage>("setSelectedImage"),
    fn<&MenuItemSprite::getDisabledImage>("getDisabledImage"),
    fn<&MenuItemSprite::getSelectedImage>("getSelectedImage"),
    fn<&MenuItemSprite::getNormalImage>("getNormalImage"),
    fn<&MenuItemSprite::unselected>("unselected"),
    own<[](Node* normal, Node* selected) { return MenuItemSprite::create(normal, selected); },
        [](Node* normal, Node* selected, Node* disabled) {
          return MenuItemSprite::create(normal, selected, disabled);
        }>("create", wrongCount[1], 3),
};
constexpr Row menuItemImage[] = {
    fn<&MenuItemImage::setDisabledSpriteFrame>("setDisabledSpriteFrame"),
    fn<&MenuItemImage::setSelectedSpriteFrame>("setSelectedSpriteFrame"),
    fn<&MenuItemImage::setNormalSpriteFrame>("setNormalSpriteFrame"),
    own<[] { return MenuItemImage::create(); },
        [](Text normal, Text selected) { return MenuItemImage::create(normal, selected); },
        [](Text normal, Text selected, Text disabled) { return MenuItemImage::create(normal, selected, disabled); }>(
        "create", wrongCount[1], 0),
};
constexpr Row menuItemToggle[] = {
    fn<&MenuItemToggle::setSubItems>("setSubItems"),
    fn<&MenuItemToggle::getSelectedIndex>("getSelectedIndex"),
    fn<&MenuItemToggle::addSubItem>("addSubItem"),
    fn<&MenuItemToggle::getSelectedItem>("getSelectedItem"),
    fn<&MenuItemToggle::setSelectedIndex>("setSelectedIndex"),
    own<[](Some items) {
      auto* toggle = MenuItemToggle::create();
      toggle->setSubItems(itemsOf(items));
      toggle->setSelectedIndex(0);
      return toggle;
    }>("create", wrongCount[1], 1),
};

// ---- Menu ----

constexpr Row menu[] = {
    fn<&Menu::setEnabled>("setEnabled"),
    fn<&Menu::alignItemsVertically>("alignItemsVertically"),
    fn<&Menu::isEnabled>("isEnabled"),
    fn<&Menu::alignItemsHorizontallyWithPadding>("alignItemsHorizontallyWithPadding"),
    fn<&Menu::alignItemsVerticallyWithPadding>("alignItemsVerticallyWithPadding"),
    fn<&Menu::alignItemsHorizontally>("alignItemsHorizontally"),
    own<[](Rest items) { return Menu::createWithArray(itemsOf(items)); }>(
        "create", "create wrong number of arguments: %d, was expecting %d\n", 0),
    own<[](Menu& menu, Some counts) { menu.alignItemsInRowsWithArray(countsOf(counts)); }>(
        "alignItemsInRows",
        "'alignItemsInRows' has wrong number of arguments in tolua_engine_Menu_alignItemsInRows: %d, was expecting "
        "%d\n",
        1),
    own<[](Menu& menu, Some counts) { menu.alignItemsInColumnsWithArray(countsOf(counts)); }>(
        "alignItemsInColumns",
        "'alignItemsInColumns' has wrong number of arguments in tolua_engine_Menu_alignItemsInColumns: %d, was "
        "expecting %d\n",
        1),
    // Those of older scripts.
    told<[](__Array* items) { return Menu::createWithArray(elements<MenuItem>(items)); }>("createWithArray"),
    told<[](Menu& menu, __Array* counts) { menu.alignItemsInColumnsWithArray(toValues(counts)); }>(
        "alignItemsInColumnsWithArray"),
    told<[](Menu& menu, __Array* counts) { menu.alignItemsInRowsWithArray(toValues(counts)); }>(
        "alignItemsInRowsWithArray"),
};

}  // namespace

void bindContent2dMenu(lua_State* L) {
  bindClass<MenuItem>(L, "cc.MenuItem", "cc.Node", menuItem);
  bindClass<MenuItemLabel>(L, "cc.MenuItemLabel", "cc.MenuItem", menuItemLabel);
  bindClass<MenuItemAtlasFont>(L, "cc.MenuItemAtlasFont", "cc.MenuItemLabel", {});
  bindClass<MenuItemFont>(L, "cc.MenuItemFont", "cc.MenuItemLabel", menuItemFont);
  bindClass<MenuItemSprite>(L, "cc.MenuItemSprite", "cc.MenuItem", menuItemSprite);
  bindClass<MenuItemImage>(L, "cc.MenuItemImage", "cc.MenuItemSprite", menuItemImage);
  bindClass<MenuItemToggle>(L, "cc.MenuItemToggle", "cc.MenuItem", menuItemToggle);
  bindClass<Menu>(L, "cc.Menu", "cc.Layer", menu);
}

}  // namespace engine::script
