// What a script does wrong without an error is told, with the script's line; what is right is not.
#include <algorithm>

#include "engine/scripting/runtime/errors.h"
#include "tests/support/ScriptTest.h"

namespace {

class Mistakes : public ScriptTest {
 protected:
  std::string logOf(const std::string& code) {
    scripts.takeLog();
    run(code);
    return scripts.takeLog();
  }
  std::string font = "'" REPOSITORY "/sample/font/Quicksand-Medium.ttf'";
};

TEST_F(Mistakes, ThatDoNothingAreToldWithTheLineOfTheScript) {
  const std::string noFunction = " got nil in place of a function", endless = "cc.RepeatForever does nothing inside";
  const std::pair<std::string, std::string> cases[] = {
      {"cc.CallFunc:create(nil)", "create" + noFunction},
      {"button = ccui.Button:create() button:addTouchEventListener(print) button:addClickEventListener(nil)",
       "addClickEventListener" + noFunction},
      {"cc.MenuItemFont:create('a'):registerScriptTapHandler(nil)", "registerScriptTapHandler" + noFunction},
      {"cc.Director:getInstance():getTextureCache():addImageAsync('none.png', 'loaded')",
       "addImageAsync got string in place of a function"},
      {"scene:scheduleUpdateWithPriorityLua(5, 0)", "scheduleUpdateWithPriorityLua got number in place of a function"},
      {"scene:runAction(cc.Sequence:create(cc.DelayTime:create(1), cc.RepeatForever:create(cc.Blink:create(1, 1))))",
       endless},
      {"cc.Spawn:create({cc.RepeatForever:create(cc.Blink:create(1, 1))})", endless},
      {"cc.EaseIn:create(cc.RepeatForever:create(cc.Blink:create(1, 1)), 2)", endless},
      {"local move = cc.MoveBy:create(1, {x = 1}) scene:runAction(move) cc.Node:create():runAction(move)",
       "this action runs already"},
      {"cc.Label:createWithTTF('a', 'art/none.ttf', 20)", "there is no font file art/none.ttf"},
      {"cc.Label:create():setTTFConfig({fontFilePath = 'none.ttf', fontSize = 20})", "there is no font file none.ttf"},
      {"ccui.Text:create('a', 'art/none.otf', 20)", "there is no font file art/none.otf"},
      {"ccui.TextField:create():setFontName('none.TTC')", "there is no font file none.TTC"},
      {"ccui.RichElementText:create(1, {r = 1}, 255, 'a', 'none.ttf', 20)", "there is no font file none.ttf"},
      {"scene:setColor({255, 0, 0})", "setColor got a table with none of the fields r, g, b"},
      {"scene:setContentSize({300, 200})", "setContentSize got a table with none of the fields width, height"},
      {"pcall(scene.setContentSize, scene, {300, 200})", "? got a table with none of the fields width, height"},
      {"cc.TMXLayer:new():getTileGIDAt(3, 4)",
       "getTileGIDAt did nothing, as an argument is of the wrong kind (cc.TMXLayer, number, number)"},
      {"cc.Sprite.create('ball.png')", "create lost its first argument: it was called with a dot, not a colon"},
      {"cc.Sequence:create(cc.DelayTime:create(1), function() end)",
       "a function is no action and is left out; cc.CallFunc:create makes one of it"},
      {"cc.Menu:create(cc.Label:create())", "create got cc.Label in place of a menu item"},
      // The function that ends meanwhile is not the one that nil stands for.
      {"place = setmetatable({}, {__index = function() button:addClickEventListener(print) "
       "button:addClickEventListener(nil) return 1 end}) "
       "cc.Scene:createWithPhysics():getPhysicsWorld():queryPoint(nil, place)",
       "queryPoint" + noFunction},
      {"coroutine.wrap(function()\nscene:setColor({1})\nend)()",
       "setColor got a table with none of the fields r, g, b"},
  };
  std::string above;  // each case has a line of its own
  for (const auto& [code, told] : cases) {
    above += '\n';
    const std::string log = logOf(above + code);
    const std::size_t line = above.size() + 1 + std::size_t(std::ranges::count(code, '\n') / 2);
    EXPECT_TRUE(log.starts_with("test:" + std::to_string(line) + ": " + told) && log.find('\n') == log.npos)
        << code << "\n"
        << log;
  }
}

TEST_F(Mistakes, AreToldWithTheirLineAlsoWhenTheyShowInTheNextFrame) {
  run("\nscene:addChild(cc.Label:createWithTTF('a\u2603\U0001F600', " + font + ", 20))");
  scripts.takeLog();
  frame();
  const std::string sentence = "test:2: WARNING: can't find letter definition in font file for letter: ";
  const std::string file = " (" REPOSITORY "/sample/font/Quicksand-Medium.ttf)";
  EXPECT_EQ(sentence + "\u2603" + file + "\n" + sentence + "\U0001F600" + file, scripts.takeLog());
}

TEST_F(Mistakes, OfOneLineAreToldOnce) {
  EXPECT_EQ("test:1: setColor got a table with none of the fields r, g, b",
            logOf("for i = 1, 3 do scene:setColor({i, 0, 0}) end"));
}

TEST_F(Mistakes, AreNotToldOfWhatIsRight) {
  run("button = ccui.Button:create() scene:addChild(button)");
  const std::string cases[] = {
      // Nil takes an earlier callback away, also from a copy, and while it runs.
      "button:addClickEventListener(print) button:addClickEventListener(nil)",
      "button:addClickEventListener(print) copy = button:clone() copy:addClickEventListener(nil)",
      "scene:registerScriptHandler(print) scene:registerScriptHandler(nil)",
      "scene:scheduleUpdateWithPriorityLua(print, 0) scene:scheduleUpdateWithPriorityLua(nil, 0)",
      "box = ccui.EditBox:create({width = 9, height = 9}, ccui.Scale9Sprite:create()) "
      "box:registerScriptEditBoxHandler(print) box:registerScriptEditBoxHandler(nil)",
      // Here nil is "none".
      "cc.Director:getInstance():setNotificationNode(nil) cc.EventFocus:new(nil, button) scene:setUserObject(nil) "
      "cc.Sprite:create():setTexture(nil) cc.MenuItemSprite:create(cc.Sprite:create(), nil) "
      "cc.ScrollView:create({width = 9}, nil) cc.TableView:create({width = 9}, nil)",
      // What is loaded ahead needs nobody who hears of it.
      "cc.Director:getInstance():getTextureCache():addImageAsync('none.png', nil)",
      // An action that has ended, or was stopped, may begin anew.
      "move = cc.MoveBy:create(0, {x = 1}) move:retain() scene:runAction(move) scene:stopAction(move) "
      "scene:runAction(move) scene:stopAllActions() scene:runAction(move:clone()) move:release()",
      "cc.Speed:create(cc.RepeatForever:create(cc.Blink:create(1, 1)), 2)",
      "scene:setPosition({x = 10}) scene:setPosition({}) scene:setPosition({y = 0}) scene:setAnchorPoint({x = 0, y = "
      "0})",
      "ccui.Text:create('a', 'Sans', 20) ccui.Text:create('a', " + font + ", 20)",
  };
  const unsigned before = engine::script::errorCount();
  for (const std::string& code : cases) EXPECT_EQ("", logOf(code)) << code;
  EXPECT_EQ(before, engine::script::errorCount());
}

TEST_F(Mistakes, AreNotToldWhenACallbackEndsItselfOrItsActionBeginsAnew) {
  scripts.takeLog();
  run(R"(
    local rounds = 0
    local again
    again = cc.Sequence:create(cc.DelayTime:create(0.1), cc.CallFunc:create(function()
      rounds = rounds + 1
      if rounds < 3 then scene:runAction(again) end
    end), cc.DelayTime:create(0.1))
    scene:runAction(again)
    scene:registerScriptHandler(function() scene:registerScriptHandler(nil) end)
    scene:scheduleUpdateWithPriorityLua(function() scene:scheduleUpdateWithPriorityLua(nil, 0) end, 0)
    function count() return rounds end)");
  for (int i = 0; i < 20; ++i) frame(0.05);
  EXPECT_EQ("3", run("return count()"));
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(Mistakes, WithObjectsCountAsErrorsAndTellOfOnesThatAreGone) {
  run("gone = cc.Node:create()");
  frame();
  const unsigned before = engine::script::errorCount();
  EXPECT_EQ(
      "lua: ERROR: File test: Line: 1, Function: addChild\nInvalid Native Object\nstack traceback:\n"
      "\t[C]: in function 'addChild' (cc.Scene, cc.Node that is gone: nothing held it)\n"
      "\ttest:1: in function 'show'\n\ttest:2: in main chunk",
      logOf("local function show(node) scene:addChild(node) end\nshow(gone)"));
  EXPECT_EQ(before + 1, engine::script::errorCount());

  scripts.engine->executeString("gone:getPosition()");
  const std::string log = scripts.takeLog();
  EXPECT_NE(log.npos, log.find("in function 'getPosition' (cc.Node that is gone: nothing held it)")) << log;
}

}  // namespace
