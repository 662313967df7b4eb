/*
 * Drives menus and scene transitions from Lua. Taps are sent to the middle of the view, and the
 * script's handler writes into globals that the test reads back. The transition test collects
 * class names from the cc table and runs each through a scene change while frames pass with chosen
 * times. The table tests join results into one string or cut an error message down to its known
 * part.
 */
#include "tests/support/ScriptTest.h"

class ScriptedMenusTest : public ScriptTest {};

TEST_F(ScriptedMenusTest, ATapReachesTheFunctionOfItsItem) {
  run(R"(
    taps = ''
    item = cc.MenuItemFont:create('Play')
    item:setTag(7)
    item:registerScriptTapHandler(function(tag, sender) taps = taps .. tag .. tostring(sender == item) end)
    menu = cc.Menu:create(item, 'no item')
    scene:addChild(menu))");
  frame();
  tap(240, 160);
  // The handler gets the item's tag, 7, and the very object that the script holds as item, so the
  // comparison gives true.
  EXPECT_EQ("7true", run("return taps"));
  run("item:setEnabled(false)");
  tap(240, 160);
  run("item:setEnabled(true) item:unregisterScriptTapHandler()");
  tap(240, 160);
  EXPECT_EQ("7true", run("return taps"));
  // The handler runs from within the item's activation. There it takes away the scene's hold on
  // the menu and both script references, so menu and item must survive until the call has
  // returned.
  run("item:registerScriptTapHandler(function() menu:removeFromParent() item = nil menu = nil end)");
  tap(240, 160);
  EXPECT_EQ("nil", run("collectgarbage() return tostring(menu)"));
}

TEST_F(ScriptedMenusTest, ScriptsMakeAndReadItems) {
  struct {
    // In the column case the view is 480 wide and the second row has two items, at 160 and 320.
    // Less half the width, the first of them gets x = 160 - 240 = -80. "1off" is the index after
    // one activation, followed by the text of the item now selected.
    const char *code, *result;
  } cases[] = {
      {"local i = cc.MenuItemLabel:create(cc.Label:createWithTTF('ab', 'fonts/DejaVuSans.ttf', 20))"
       "i:setString('abc') return i:getLabel():getString() .. i:getDisabledColor().r",
       "abc126"},
      {"local i = cc.MenuItemSprite:create(cc.Node:create(), cc.Node:create()) i:selected()"
       "return tostring(i:getNormalImage():isVisible()) .. tostring(i:getDisabledImage())",
       "falsenil"},
      {"local i = cc.MenuItemImage:create('label/digits.png', 'label/digits.png') i:setPosition(100, 50)"
       "local r = i:rect() return r.x + r.width / 2 .. ' ' .. r.y + r.height / 2",
       "100 50"},
      {"local t = cc.MenuItemToggle:create(cc.MenuItemFont:create('on'), cc.MenuItemFont:create('off'))"
       "t:activate() return t:getSelectedIndex() .. t:getSelectedItem():getLabel():getString()",
       "1off"},
      {"local t = cc.MenuItemToggle:create(cc.MenuItemFont:create('on')) t:setSubItems({}) t:activate()"
       "return tostring(t:getSelectedItem())",
       "nil"},
      {"local items = {} for i = 1, 3 do items[i] = cc.MenuItemFont:create('') end "
       "cc.Menu:create(unpack(items)):alignItemsInColumns(1, 2) return items[2]:getPositionX()",
       "-80"},
      {"local i = cc.MenuItemFont:create('') cc.Menu:create(i):alignItemsInRows(1) return i:getPositionX()", "0"},
      {"return select(2, pcall(function() cc.MenuItemFont:create() end)):match('cc.M.*')",
       "cc.MenuItemFont:create has wrong number of arguments: 0, was expecting 1\n"},
      {"return select(2, pcall(function() cc.Menu:create():alignItemsInRows() end)):match(\"'al.*\")",
       "'alignItemsInRows' has wrong number of arguments in tolua_engine_Menu_alignItemsInRows: 0, was expecting 1\n"},
  };
  for (auto& [code, result] : cases) EXPECT_EQ(result, run(code)) << code;
}

TEST_F(ScriptedMenusTest, ScriptsChangeScenesWithEveryTransition) {
  run(R"(
    director = cc.Director:getInstance()
    next = {}
    for name, class in pairs(cc) do
      if name:match('^Transition') and name ~= 'TransitionEaseScene' then next[#next + 1] = name end
    end)");
  // This count and the loop's limit belong together: another transition class in cc changes both.
  EXPECT_EQ("36", run("return #next"));
  for (int i = 0; i < 36; ++i) {
    std::string name = run("name = table.remove(next) return name");
    // Three classes get a third argument of their own: a boolean, a number or a colour. For the
    // others unpack({}) passes nothing.
    EXPECT_EQ("cc." + name, run(R"(
      wanted = cc.Scene:create()
      local extra = name == 'TransitionPageTurn' and {true} or name == 'TransitionSceneOriented' and {1} or
                    name == 'TransitionFade' and {{r = 255, g = 0, b = 0}} or {}
      local made = cc[name]:create(0.2, wanted, unpack(extra))
      director:replaceScene(made)
      return tolua.type(made))"));
    frame();
    frame();
    frame(0.1);
    EXPECT_EQ("false", run("return tostring(director:getRunningScene() == wanted)")) << name;
    // The transition lasts 0.2 s. After the step of 0.1 it is still the running scene, and this
    // step carries the time past its end. One more frame follows before the wanted scene is
    // expected.
    frame(0.2);
    frame();
    EXPECT_EQ("true", run("return tostring(director:getRunningScene() == wanted)")) << name;
  }
}

TEST_F(ScriptedMenusTest, ScriptsReachTheActionsOfATransition) {
  struct {
    const char *code, *result;
  } cases[] = {
      {"local t = cc.TransitionSlideInT:create(2, cc.Scene:create())"
       "return tolua.type(t:easeActionWithAction(t:action())) .. t:action():getDuration()",
       "cc.EaseOut2"},
      {"return tolua.type(cc.TransitionFadeUp:create(2, cc.Scene:create()):actionWithSize({width = 4, height = 4}))",
       "cc.FadeOutUpTiles"},
      {"return tostring(cc.TransitionMoveInL:create(1, nil))", "nil"},
      {"return select(2, pcall(function() cc.TransitionFlipX:create(1) end)):match('cc.T.*')",
       "cc.TransitionFlipX:create has wrong number of arguments: 1, was expecting 3"},
      {"return select(2, pcall(function() cc.TransitionCrossFade:create(1, 2) end)):match('inv.*')",
       "invalid arguments in function 'lua_engine_TransitionCrossFade_create'"},
      {"return tostring(pcall(cc.TransitionEaseScene.easeActionWithAction, cc.Scene:create(), nil))", "false"},
  };
  for (auto& [code, result] : cases) EXPECT_EQ(result, run(code)) << code;
}
