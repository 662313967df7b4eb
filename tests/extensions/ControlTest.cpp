#include "engine/extensions/Control.h"

#include "engine/extensions/ControlSlider.h"
#include "engine/extensions/ControlStepper.h"
#include "tests/extensions/ControlsTest.h"

using namespace engine;
using namespace engine::extension;
using enum ControlEventBits;

namespace {

class ControlTest : public ControlsTest {
 protected:
  // Lua's `makers`: each gives a control that takes a touch at (240, 160).
  void defineMakers() {
    run("picture = '" TEST_DATA
        "/maps/tiles.png'"
        R"(
      local function block() return cc.Sprite:create(picture) end
      makers = {
        function() return cc.ControlButton:create('Go on', 'Arial', 30) end,
        function() return cc.ControlSlider:create(picture, picture, picture) end,
        function() return cc.ControlStepper:create(block(), block()) end,
        function() return cc.ControlSwitch:create(block(), block(), block(), block()) end,
        function() return cc.ControlPotentiometer:create(picture, picture, picture) end,
        function() return cc.ControlColourPicker:create() end,
      }
      function put(number, handler)
        panel, heard = cc.Node:create(), 0
        control = makers[number]()
        control:setPosition(240, 160)
        control:registerControlEventHandler(function() heard = heard + 1 handler() end, 511)
        panel:addChild(control)
        scene:addChild(panel)
      end)");
  }
  static constexpr int kinds = 6;
  void stroke() {
    frame();
    touchBegan(241, 161);
    touchMoved(243, 160);
    frames(40);
    touchEnded(243, 160);
    frame();
  }
};

}  // namespace

TEST_F(ControlTest, TargetsAreRemovedByTargetByActionOrAll) {
  auto other = RefPtr<Diary>::adopt(new Diary);
  const struct {
    Ref* target;
    ControlHandler action;
    const char *left, *leftOfOther;
  } cases[] = {{nullptr, nullptr, "1 ", ""},
               {diary, nullptr, "1 ", "256 "},
               {nullptr, &Diary::note, "1 * ", ""},
               {diary, &Diary::note, "1 * ", "256 "}};
  for (const auto& [target, action, left, leftOfOther] : cases) {
    Control* control = Control::create();
    control->addTargetForControlEvents(diary, &Diary::note, TOUCH_DOWN | VALUE_CHANGED);
    control->addTargetForControlEvents(diary, &Diary::note, VALUE_CHANGED);
    control->addTargetForControlEvents(diary, &Diary::mark, VALUE_CHANGED);
    control->addTargetForControlEvents(other, &Diary::note, VALUE_CHANGED);
    control->removeTargetForControlEvents(target, action, VALUE_CHANGED);
    control->sendActionsForControlEvents(ControlEventBits(-1));
    EXPECT_EQ(left, told());
    EXPECT_EQ(leftOfOther, std::exchange(other->text, ""));
  }
}

TEST_F(ControlTest, AnActionMayChangeTheListAndATargetMayEndFirst) {
  struct Clearer : Ref {
    void clear(Ref* sender, ControlEventBits event) {
      static_cast<Control*>(sender)->removeTargetForControlEvents(nullptr, nullptr, event);
    }
  };
  auto clearer = RefPtr<Clearer>::adopt(new Clearer);
  RefPtr<Control> control = Control::create();
  control->addTargetForControlEvents(RefPtr<Diary>::adopt(new Diary), &Diary::note, TOUCH_DOWN);
  control->addTargetForControlEvents(clearer, &Clearer::clear, TOUCH_DOWN);
  show(control.get(), 0, 0);
  control->sendActionsForControlEvents(TOUCH_DOWN);
  control->sendActionsForControlEvents(TOUCH_DOWN);
  EXPECT_EQ("1 ", told());
}

TEST_F(ControlTest, AScriptHearsOfTheWholeSetAndUnregistersTheLowestEvent) {
  run(R"(control, heard = cc.Control:create(), ''
         control:registerControlEventHandler(function(sender, events)
           heard = heard .. tostring(sender == control) .. events .. ' '
         end, 33 + 512)
         function send(events) heard = '' control:sendActionsForControlEvents(events) return heard end)");
  EXPECT_EQ("true32 ", run("return send(32)"));
  EXPECT_EQ("true33 true33 true33 true33 ", run("return send(33)"));
  EXPECT_EQ("", run("return send(512 + 2)"));
  EXPECT_EQ("|true32 ", run("control:unregisterControlEventHandler(33) return send(1) .. '|' .. send(32)"));
  EXPECT_EQ("4 false", run("control:setEnabled(false) return control:getState(), control:isEnabled()"));
}

TEST_F(ControlTest, AListenerThatIsNoFunctionOnlyTakesTheFormerOneAway) {
  const struct {
    std::string make, listen, cause;
  } cases[] = {
      {"cc.Control:create()", "registerControlEventHandler(listener, 1)", "sendActionsForControlEvents(1)"},
      {"cc.ScrollView:create() it:setDelegate()", "registerScriptHandler(listener, 0)",
       "setContentOffset({x = 1, y = 1})"},
      {"cc.TableView:create({width = 9, height = 9})", "registerScriptHandler(listener, 8)", "reloadData()"},
      {"ccui.Widget:create() it:setTouchEnabled(true)", "addTouchEventListener(listener)", "setContentSize(99, 99)"},
      {"ccui.EditBox:create({width = 99, height = 99}, ccui.Scale9Sprite:create())",
       "registerScriptEditBoxHandler(listener)", "setText('')"},
  };
  for (const auto& [make, listen, cause] : cases)
    for (std::string second : {"listener", "nil", "5"}) {
      run("it = " + make + " scene:addChild(it) heard = false listener = function() heard = true end it:" + listen);
      run("listener = " + second + " it:" + listen + " it:" + cause);
      frame();
      tap(10, 10);
      EXPECT_EQ(second == "listener" ? "true" : "false", run("it:removeFromParent() return heard")) << make << second;
    }
}

TEST_F(ControlTest, NoKindTakesTouchesWhileDisabledOrOnAHiddenPanel) {
  defineMakers();
  for (int kind = 1; kind <= kinds; ++kind)
    for (std::string change :
         {"", "panel:setVisible(false)", "control:setVisible(false)", "control:setEnabled(false)"}) {
      run("put(" + std::to_string(kind) + ", function() end) " + change);
      stroke();
      EXPECT_EQ(change.empty() ? "true" : "false", run("panel:removeFromParent() return heard > 0")) << kind << change;
    }
}

TEST_F(ControlTest, NoKindIsPressedByAFingerUnderWhichItWentAway) {
  defineMakers();
  const std::string cover =
      "local it = ccui.Layout:create() it:setContentSize(480, 320) it:setTouchEnabled(true) "
      "panel:addChild(it)";
  for (int kind = 1; kind <= kinds; ++kind)
    for (std::string change : {"panel:setVisible(false)", "control:setEnabled(false)", cover.c_str()})
      for (bool moves : {false, true}) {
        if (moves && change == cover) continue;  // a slider may still be dragged
        run("put(" + std::to_string(kind) + ", function() end)");
        frame();
        touchBegan(241, 161);
        run("heard = 0 " + change);
        if (moves) touchMoved(243, 160);
        frames(change == cover ? 1 : 40);
        touchEnded(243, 160);
        EXPECT_EQ(kind == 1 ? "1" : "0", run("panel:removeFromParent() return heard")) << kind << change;  // event 128
      }
}

TEST_F(ControlTest, EveryKindSurvivesWhatItsHandlerTakesAway) {
  defineMakers();
  for (int kind = 1; kind <= kinds; ++kind)
    for (std::string deed : {"panel:removeFromParent()", "control:removeAllChildren()"})
      for (std::string event : {"1", "2", "3"}) {
        run("put(" + std::to_string(kind) + ", function() if heard == " + event + " then " + deed + " end end)");
        stroke();
        EXPECT_EQ("true", run("scene:removeAllChildren() return heard > 0")) << kind << deed;
        frame();
        EXPECT_EQ("true", run("return tolua.isnull(control)")) << kind << deed;
      }
  EXPECT_EQ("", scripts.takeLog());
}

TEST_F(ControlTest, ATurnedControlTakesTouchesWhereItIsSeen) {
  const std::pair<const char*, RefPtr<Control>> cases[] = {
      {"slider", ControlSlider::create(block(200, 10), block(200, 10), block(20, 20))},
      {"stepper", ControlStepper::create(block(100, 20), block(100, 20))}};
  for (const auto& [kind, control] : cases) {
    show<Control>(control, 240, 160)->setRotation(45);
    tap(300, 220);
    EXPECT_EQ("", told()) << kind;
    tap(300, 100);
    EXPECT_NE("", told()) << kind;
    control->removeFromParent();
  }
}

TEST_F(ControlTest, AMissingPictureIsOneLineAndNilIsAScriptError) {
  defineMakers();
  std::string above;  // each mistake is told once for a line of the script
  for (std::string call : {"cc.ControlSlider:create(picture, 'gone.png', 'gone.png')",
                           "cc.ControlSlider:create(picture, picture, picture, 'gone.png')",
                           "cc.ControlPotentiometer:create('gone.png', picture, picture)",
                           "cc.ControlHuePicker:create(scene, {x = 0, y = 0})",
                           "cc.ControlButton:create(cc.Node:create(), ccui.Scale9Sprite:create())"}) {
    EXPECT_EQ("nil", run((above += '\n') + "return " + call));
    const std::string log = scripts.takeLog();
    EXPECT_TRUE(!log.empty() && log.find('\n') == std::string::npos) << call << log;
  }
  const std::pair<const char*, const char*> mistakes[] = {
      {"makers[2]():setThumbSprite(nil)", "'lua_engine_extension_ControlSlider_setThumbSprite'"},
      {"cc.ControlSwitch:create(nil, nil, nil, nil)", "cc.ControlSwitch:create has wrong number of arguments"},
      {"cc.Control:create():unregisterControlEventHandler()",
       "cc.Control:unregisterControlEventHandler function of Control  has wrong number of arguments: 0, was expecting "
       "1"},
  };
  for (const auto& [code, message] : mistakes) EXPECT_NE(std::string::npos, error(code).find(message)) << code;
}
