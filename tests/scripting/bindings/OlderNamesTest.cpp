// Values, lists and texts under their other names.
#include "tests/support/ScriptTest.h"

namespace {

class ScriptOlderNames : public ScriptTest {};

TEST_F(ScriptOlderNames, ValuesAreMadeByCallingTheirClass) {
  EXPECT_EQ("3 4 5 0",
            run("return CCPoint(3, 4).x, CCPoint:new(3, 4).y, CCSize:new_local(5, 6).width, CCRect().height"));
  // These arguments fit no form of new. Comparing the position with 0 demands that the message
  // starts with this text, whatever follows it.
  for (const char* code : {"CCRect:new('a')", "CCPoint:new(1)", "CCSize:new(1, 2, 3)"})
    EXPECT_EQ(0u, error(code).find("test:1: error in function 'new'.")) << error(code);
}

TEST_F(ScriptOlderNames, AListKeepsObjectsInOrder) {
  // "baac" step by step: abc gets a at 2 and becomes abac, index 99 changes nothing, and the
  // exchange of 0 and 1 gives baac. In the fast removal the last object fills the gap: abc becomes
  // cb, and replacing index 1 gives ca. 4294967295 is the largest unsigned 32-bit number, returned
  // for an object that is not in the list.
  const std::pair<const char*, const char*> cases[] = {
      {"return list:count(), list:lastObject(), list:randomObject(), list:objectAtIndex(7)", "0 nil nil nil"},
      {"add() return names()", "abc"},
      {"add() list:insertObject(a, 2) list:insertObject(a, 99) list:exchangeObjectAtIndex(0, 1) return names()",
       "baac"},
      {"add() list:removeObject(b) list:reverseObjects() return names()", "ca"},
      {"add() list:fastRemoveObjectAtIndex(0) list:removeObjectAtIndex(50) list:replaceObjectAtIndex(1, a) return "
       "names()",
       "ca"},
      {"add() list:removeLastObject() list:addObject(nil) return names(), list:containsObject(c)", "ab false"},
      {"add() return list:indexOfObject(b), list:indexOfObject(scene), tolua.type(list:objectAtIndex(0))",
       "1 4294967295 cc.Sprite"},
      {"add() local other = CCArray:create() other:addObjectsFromArray(list) return other:isEqualToArray(list),"
       " CCArray:createWithObject(a):count()",
       "true 1"},
      {"list:retain() list:release() return tolua.type(list)", "CCArray"},
  };
  // The scene holds the sprites, so they outlast the lists of the single cases. Each case starts
  // with a new, empty list, which add fills with a, b and c.
  run(R"(
    for _, name in ipairs {'a', 'b', 'c'} do
      _G[name] = cc.Sprite:create()
      _G[name]:setName(name)
      scene:addChild(_G[name])
    end
    function add() for _, sprite in ipairs {a, b, c} do list:addObject(sprite) end end
    function names()
      local all = ''
      for i = 0, list:count() - 1 do all = all .. list:objectAtIndex(i):getName() end
      return all
    end)");
  for (auto& [code, result] : cases) EXPECT_EQ(result, run(std::string("list = CCArray:create() ") + code)) << code;
}

// A script that keeps the reference releases it; one that does not may not release more.
TEST_F(ScriptOlderNames, AnObjectTakenOutWithoutReleaseBelongsToTheScript) {
  // The list must last over the frames below, hence the retain, which the release at the end of
  // the test balances.
  run("node = cc.Node:create() list = CCArray:createWithObject(node) list:retain()");
  frame();
  // With false the list drops the node without releasing it, so the reference it held passes to
  // the script. After the frame the count is 1, and a single release ends the node.
  run("list:removeObject(node, false)");
  frame();
  EXPECT_EQ("1 true",
            run("local references = node:getReferenceCount() node:release() return references, tolua.isnull(node)"));
  EXPECT_EQ(0u, error("list.count(nil)").find("test:1: invalid 'self' in function 'count'"));
  run("list:release()");
}

TEST_F(ScriptOlderNames, TextsAreObjects) {
  // intValue drops the fraction, compare gives 0 for equal texts, and of the two texts asked for a
  // boolean only "false" gives false.
  EXPECT_EQ("42 42.5 false true 4 0 true",
            run("local text = CCString:create('42.5')"
                " return text:intValue(), text:floatValue(), CCString:create('false'):boolValue(), text:boolValue(),"
                " text:length(), text:compare('42.5'), text:isEqual(CCString:create('42.5'))"));
  // The second argument is a length: 2 cuts the text short, while one far beyond its end yields
  // just the three letters.
  EXPECT_EQ("ab abc", run("return CCString:createWithData('abc', 2):getCString(),"
                          " CCString:createWithData('abc', 4000000000):getCString()"));
}

TEST_F(ScriptOlderNames, ListsServeWhereTablesDo) {
  // The first two durations are 1 + 2 = 3, as the text in the list is passed over; a single action
  // gives 1. The 7 is the delay handed to the animation.
  EXPECT_EQ("3 3 1 7", run(R"(
    local actions = CCArray:createWithObject(cc.DelayTime:create(1))
    actions:addObject(cc.DelayTime:create(2))
    actions:addObject(CCString:create('no action'))
    local frames = CCArray:createWithObject(cc.SpriteFrame:create('missing.png', {width = 1, height = 1}))
    return cc.Sequence:create(actions):getDuration(),
        cc.Sequence:createWithTwoActions(cc.DelayTime:create(1), cc.DelayTime:create(2)):getDuration(),
        cc.Sequence:create(cc.DelayTime:create(1)):getDuration(),
        cc.Animation:createWithSpriteFrames(frames, 7):getDelayPerUnit())"));
  EXPECT_EQ("cc.LayerMultiplex nil", run("local layers = CCArray:createWithObject(cc.Layer:create())"
                                         " layers:addObject(cc.Node:create())"
                                         " return tolua.type(cc.LayerMultiplex:createWithArray(layers)),"
                                         " cc.LayerMultiplex:createWithArray(nil)"));
  // The sprite is no menu item, so the menu gets one child. The column counts come as texts, here
  // one row of "1", and nil in place of the list of rows raises no error.
  EXPECT_EQ("1 true", run(R"(
    local items = CCArray:createWithObject(cc.MenuItemFont:create('start'))
    items:addObject(cc.Sprite:create())
    local menu = cc.Menu:createWithArray(items)
    menu:alignItemsInColumnsWithArray(CCArray:createWithObject(CCString:create('1')))
    return menu:getChildrenCount(), (pcall(menu.alignItemsInRowsWithArray, menu, nil)))"));
  EXPECT_EQ(0u, error("cc.Sequence:createWithTwoActions(1)").find("test:1: error in function 'createWithTwoActions'."));
}

TEST_F(ScriptOlderNames, ACastUnderstandsClassNamesOfAllAges) {
  // A class is found by its name with CC in front or without. "CC" alone and a name that no class
  // has give nil, not an error.
  EXPECT_EQ("true true true nil nil", run(R"(
    local sprite = cc.Sprite:create()
    return tolua.cast(sprite, 'CCSprite') == sprite, tolua.cast(sprite, 'Sprite') == sprite,
        tolua.cast(CCString:create(''), 'CCString') ~= nil, tolua.cast(sprite, 'CC'), tolua.cast(sprite, 'CCNothing'))"));
}

TEST_F(ScriptOlderNames, TheMatrixStackStaysWhole) {
  // One push is followed by ten pops, and the frame at the end of the test must still draw.
  run("kmGLPushMatrix() kmGLTranslatef(1, 2, 3) kmGLLoadMatrix({}) for i = 1, 10 do kmGLPopMatrix() end");
  EXPECT_EQ(0u, error("kmGLLoadMatrix({1, 'x'})").find("test:1: error in function 'kmGLLoadMatrix'."));
  EXPECT_EQ(0u, error("kmGLPushMatrix(1)").find("test:1: error in function 'kmGLPushMatrix'."));
  frame();
}

}  // namespace
