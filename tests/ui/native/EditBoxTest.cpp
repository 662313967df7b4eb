/*
 * Drives an edit box through taps, typing and scripts, and checks its events, its text and what is
 * drawn. A Lua handler appends event names to a list, and the tests take and clear that list to
 * compare the whole sequence. While a box is edited a native text field shows the text, otherwise
 * the box's own labels do, so several tests compare both states. Scripts can define a global
 * `react` to interfere from within an event.
 */
#include "engine/ui/native/EditBox.h"

#include "engine/label/Label.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/GLView.h"
#include "kit/drive.h"
#include "kit/textfield.h"
#include "tests/ui/PaintedTest.h"

using namespace engine;

namespace {

// `box` covers 100, 100 to 300, 140 in blue, and notes its events.
class EditBoxTest : public PaintedTest {
 protected:
  // Events of boxes other than `box` carry their name as a prefix. The event is noted before
  // `react` runs, so it stays on record even if `react` removes the sender.
  EditBoxTest() {
    run(R"(events = {}
           function add(name, y)
             local box = ccui.EditBox:create({width = 200, height = 40}, '/blue')
             box:setAnchorPoint(0, 0)
             box:setPosition(100, y)
             box:registerScriptEditBoxHandler(function(event, sender)
               events[#events + 1] = (sender:getName() == 'box' and '' or sender:getName() .. ':') .. event
               if react then react(event, sender) end
             end)
             scene:addChild(box, 0, name)
             return box
           end
           box = add('box', 100))");
    frame();
  }

  std::string takeEvents() { return run("local all = table.concat(events, ' ') events = {} return all"); }
  std::string text() { return run("return box:getText()"); }
  // Looks only among the direct children of the scene, so a box that was removed, renamed or moved
  // into another node is not found.
  ui::EditBox* box(const char* name = "box") { return scene->getChildByName<ui::EditBox*>(name); }
  // Child 0 shows the text and child 1 the placeholder. Neither the box nor the index is checked,
  // so both must exist.
  Label* label(int index = 0, const char* name = "box") {
    return static_cast<Label*>(box(name)->getChildren().at(index));
  }
  // Null when nothing has the keyboard, which the tests use as a sign that the editing is over.
  static kit::TextField* field() { return dynamic_cast<kit::TextField*>(kit::firstResponder()); }

  // The left and the right end of what is written in the box; 0, 0 for nothing.
  std::pair<float, float> ink() {
    frame();
    std::pair<float, float> ends;
    for (float x = 90; x < 320; x++)
      for (float y = 102; y < 138; y += 2)
        if (pixel(x, y).r > 100) ends = {ends.first ? ends.first : x, x};
    // The first column found is kept and the second value moves on to the last one. Zero can serve
    // as "none yet" because the scan starts at 90. Only red is looked at, which the blue
    // background lacks; a visible caret counts as ink.
    return ends;
  }
};

TEST_F(EditBoxTest, ATapBeginsTheEditingAndReturnEndsIt) {
  type("lost");
  // A touch that starts in the box and is released outside it does not begin the editing.
  touchBegan(150, 120);
  touchMoved(150, 200);
  touchEnded(150, 200);
  EXPECT_EQ("", takeEvents());

  tap(150, 120);
  type("a");
  type("ü");
  EXPECT_EQ("aü", text());
  backspace();
  backspace();
  backspace();
  type("b");
  type("\n");
  type("lost");
  // The five changes are two letters typed, two deleted and the b. The third backspace finds an
  // empty text and reports nothing, nor does typing after the return.
  EXPECT_EQ("began changed changed changed changed changed ended return", takeEvents());
  EXPECT_EQ("b", text());

  tap(150, 120);  // the closed control is out of the way
  // A second tap into the box that is already being edited must not report another beginning.
  tap(160, 120);
  EXPECT_EQ("began", takeEvents());
  tap(400, 300);
  EXPECT_EQ("ended return", takeEvents());
}

TEST_F(EditBoxTest, ATransitionEndsTheEditingAsItBegins) {
  tap(150, 120);
  // The transition lasts a second, but the editing has to be over after the first frame.
  run("cc.Director:getInstance():pushScene(cc.TransitionFade:create(1, cc.Scene:create()))");
  frame();
  EXPECT_EQ("began ended return", takeEvents());
  EXPECT_EQ(nullptr, field());
}

TEST_F(EditBoxTest, TheGameMayChangeItsViewAsATapEndsTheEditing) {
  // The handler replaces the view in the middle of the touch that ends the editing. The layer lies
  // below the box and counts the touches that still get through.
  run(R"(taps = 0
         local layer = cc.Layer:create()
         layer:setTouchEnabled(true)
         layer:registerScriptTouchHandler(function() taps = taps + 1 end)
         scene:addChild(layer, -1)
         function react(event)
           if event ~= 'ended' then return end
           local window = {x = 0, y = 0, width = 480, height = 320}
           cc.Director:getInstance():setOpenGLView(cc.GLViewImpl:createWithRect('next', window))
         end)");
  tap(150, 120);
  touchBegan(400, 300);
  // The fixture's view has to be replaced as well, so that the rest of the touch goes to the new
  // one.
  view = director->getOpenGLView();
  EXPECT_EQ("began ended return", takeEvents());
  EXPECT_EQ("1", run("return taps")) << "the tap goes on in the new view";
  touchEnded(400, 300);
}

TEST_F(EditBoxTest, HidingOrDisablingItEndsTheEditing) {
  for (const std::string change : {"setVisible", "setEnabled"})
    for (const std::string paused : {"", "box:pause()", "cc.Director:getInstance():pause()"}) {
      tap(150, 120);
      frame();
      run(paused + " box:" + change + "(false)");
      frames(2);
      EXPECT_EQ("began ended return", takeEvents()) << change << paused;
      // Undoes the pause and the change whichever was made, so that the next round can tap the box
      // again.
      run("box:resume() cc.Director:getInstance():resume() box:" + change + "(true)");
      frames(2);
    }
}

// Text being composed is drawn but is neither part of getText nor reported. Accepting it gives the
// first change and pasting the second: the line break turns into a space, and the object
// replacement character is dropped. The lone byte 0xff is not valid UTF-8 and changes nothing.
TEST_F(EditBoxTest, ComposedAndPastedTextIsOneChangeEach) {
  tap(150, 120);
  const float caret = ink().second;
  kit::drive::compose("ni");
  EXPECT_GT(ink().second, caret + 10);
  EXPECT_EQ("", text());
  kit::drive::acceptComposition();
  kit::drive::paste("ce\nday\ufffc");
  frame();
  type("\xff");
  EXPECT_EQ("nice day", text());
  EXPECT_EQ("began changed changed", takeEvents());
}

TEST_F(EditBoxTest, EditsBeyondTheGreatestLengthAreRefusedWhole) {
  const struct {
    int length;
    const char *typed, *kept;
  } cases[] = {{-1, "bcdef", "abcdef"}, {3, "bc", "abc"}, {3, "bcd", "a"},
               {3, "öü", "aöü"},        {2, "😀", "a"},    {0, "b", "a"}};
  // A fresh box reports 0 and still accepts typing, as the tap test shows, whereas a 0 that was
  // set refuses it. setText gets past even that limit.
  EXPECT_EQ("0", run("return box:getMaxLength()"));
  tap(150, 120);
  for (const auto& [length, typed, kept] : cases) {
    box()->setMaxLength(length);
    box()->setText("a");
    type(typed);
    EXPECT_EQ(kept, text()) << length;
  }
}

TEST_F(EditBoxTest, TheTextStaysInItsPlaceWhenTheEditingBegins) {
  const struct {
    kit::Size screen;
    double pixelsPerPoint;
    float scale;
  } cases[] = {{{480, 320}, 1, 1}, {{1000, 480}, 1, 1}, {{480, 500}, 1, 1}, {{480, 320}, 1, 0.75f}};
  run("box:setText('Hello')");
  for (const auto& [screen, pixelsPerPoint, scale] : cases) {
    tap(150, 120);
    // The screen changes while the field is open, so the field has to be moved and resized with
    // the view. The cases include a wider and a higher screen than the game's 480 by 320.
    kit::drive::setScreen(screen, pixelsPerPoint);  // under the open control
    box()->setScale(scale);
    const auto edited = ink();
    type("\n");
    const auto idle = ink();
    EXPECT_GT(idle.second, 140);
    EXPECT_NEAR(idle.first, edited.first, 2) << screen.width;
    // The caret stands after the last letter and widens the edited ink by up to about six pixels.
    EXPECT_NEAR(idle.second + 3, edited.second, 3) << screen.width << ": the caret";
  }
}

TEST_F(EditBoxTest, ALongTextStaysInsideTheBox) {
  run("box:setText(string.rep('wide', 20))");
  // Idle, the box shows the beginning of the text, cut off before its right edge at 300.
  EXPECT_NEAR(285, ink().second, 11);
  tap(150, 120);
  type(std::string(5000, 'w'));
  const auto [left, right] = ink();
  EXPECT_NEAR(107, left, 3);
  // While editing, the field scrolls to the caret, so the ink reaches nearly to the right edge and
  // still stays inside.
  EXPECT_NEAR(294, right, 1);
  // The first round ends the editing; the second finds it closed and checks that the row of
  // bullets is cut off too.
  for (const char* flag : {"", "box:setInputFlag(0)"}) {
    run(flag);
    type("\n");
    EXPECT_NEAR(285, ink().second, 11) << "its beginning" << flag;
  }
}

TEST_F(EditBoxTest, LabelsShowThePlaceholderTheTextOrItsBullets) {
  run("box:setPlaceHolder('Name')");
  EXPECT_TRUE(!label()->isVisible() && label(1)->isVisible());
  // The two flags add up: 2 gives capitals for words and 0 the masking, and both are still in
  // force when the field opens below.
  run("box:setText('äö') box:setInputFlag(2) box:setInputFlag(0)");
  EXPECT_TRUE(label()->isVisible() && !label(1)->isVisible());
  // The label shows a bullet per byte, and the two umlauts take four bytes in UTF-8.
  EXPECT_EQ("●●●●", label()->getString());

  run("box:setInputMode(5) box:setReturnType(3)");
  tap(150, 120);
  EXPECT_FALSE(label()->isVisible() || label(1)->isVisible());
  using Keyboard = kit::TextField::Keyboard;
  EXPECT_EQ(Keyboard::Capitals::Words, field()->keyboard.capitals);
  EXPECT_EQ(Keyboard::Kind::DecimalPad, field()->keyboard.kind);
  EXPECT_EQ(Keyboard::ReturnKey::Search, field()->keyboard.returnKey);
  const auto masked = ink();
  run("box:setText('iW')");
  // Both texts have two letters, so the masked field must look the same although i and W differ in
  // width.
  EXPECT_EQ(masked, ink());
}

TEST_F(EditBoxTest, ItsTextFadesWithAPanelButStaysOnAHiddenOrDarkBackground) {
  run(R"(panel = cc.Node:create()
         panel:setCascadeOpacityEnabled(true)
         panel:setCascadeColorEnabled(true)
         scene:addChild(panel)
         box:retain() box:removeFromParent() panel:addChild(box)
         box:setPlaceHolder('Name')
         black, white = {r = 0, g = 0, b = 0}, {r = 255, g = 255, b = 255})");
  for (const std::string text : {"Ann", ""}) {
    run("box:setText('" + text + "')");
    // Colour and opacity of the box itself apply to its background only; those of a parent reach
    // the text as well. Black has no red, so ink() reports nothing even after the font is set to
    // white again.
    for (const char* background : {"box:setColor(black)", "box:setOpacity(0)"}) {
      run(background);
      EXPECT_GT(ink().second, 0) << background;
    }
    for (const char* hidden :
         {"panel:setOpacity(0)", "panel:setColor(black) box:setFontColor(white) box:setPlaceholderFontColor(white)"}) {
      run(hidden);
      EXPECT_EQ(0, ink().second) << hidden << text;
      run("panel:setOpacity(255) panel:setColor(white)");
      EXPECT_GT(ink().second, 0);
    }
  }
}

TEST_F(EditBoxTest, AFontWaitsForItsNameAndItsSize) {
  // A name or a size alone changes nothing: the label keeps its font and the placeholder its 26.
  // The missing half then applies both, whichever came first.
  run("box:setFontName('Serif') box:setPlaceholderFontSize(20)");
  EXPECT_NE("Serif", label()->getSystemFontName());
  EXPECT_EQ(26, label(1)->getSystemFontSize());
  run("box:setFontSize(30) box:setPlaceholderFontName('Mono')");
  EXPECT_EQ("Serif", label()->getSystemFontName());
  EXPECT_EQ(30, label()->getSystemFontSize());
  EXPECT_EQ(20, label(1)->getSystemFontSize());
}

// Removal in the middle of an event must neither cut off the closing events nor leave the keyboard
// open. A box removed at "began" still reports its end, and the letter typed after that is lost.
// The weak pointer shows that nothing keeps the box alive afterwards.
TEST_F(EditBoxTest, AnyOfItsEventsMayRemoveIt) {
  run("box:removeFromParent()");
  for (std::string last : {"began", "changed", "ended", "return"}) {
    run("add('box', 100) function react(event, sender) if event == '" + last +
        "' then sender:removeFromParent() end end");
    const WeakPtr<Node> watched = box();
    frame();
    tap(150, 120);
    type("a");
    type("\n");
    frame();
    EXPECT_EQ(last == "began" ? "began ended return" : "began changed ended return", takeEvents());
    EXPECT_FALSE(watched) << last;
    EXPECT_FALSE(view->getEAGLView()->isKeyboardShown()) << last;
  }
}

TEST_F(EditBoxTest, ABoxThatLosesTheKeyboardMayRemoveTheOneThatTakesIt) {
  run("other = add('other', 200) function react(event) if event == 'ended' then other:removeFromParent() end end");
  tap(150, 120);
  frame();
  // A tap outside would end the editing of the first box beforehand. The direct call makes the
  // second box ask for the keyboard while the first still has it, and the handler removes the
  // second in between, so no "other:began" may follow.
  box("other")->touchDownAction(nullptr, ui::Widget::TouchEventType::ENDED);
  EXPECT_EQ("began ended return", takeEvents());
  EXPECT_FALSE(view->getEAGLView()->isKeyboardShown());
}

// The view moves up just far enough to leave 4 between the keyboard and the box: 100 + 4 - 90 = 14
// and 100 + 4 - 102 = 2. A box that is clear of the keyboard, or a keyboard without height, moves
// nothing.
TEST_F(EditBoxTest, OnlyAKeyboardThatCoversTheEditedBoxMovesTheScreen) {
  const struct {
    double keyboardHeight;
    float bottom;
    double way;
  } cases[] = {{100, 150, 0}, {100, 90, 14}, {100, 102, 2}, {0, 0, 0}};
  // This idle box lies under the keyboard and must not count. It ends at x = 200, so the taps at
  // 250 reach only the edited box.
  run("add('idle', 45):setPositionX(0)");
  for (const auto& [keyboardHeight, bottom, way] : cases) {
    kit::drive::setKeyboard({0, 320 - keyboardHeight, 480, keyboardHeight});
    box()->setPositionY(bottom);
    tap(250, bottom + 20);
    EXPECT_EQ(-way, view->getEAGLView()->frame().y) << bottom;
    type("\n");
    EXPECT_EQ(0, view->getEAGLView()->frame().y) << bottom;
  }
}

TEST_F(EditBoxTest, ACloneIsABoxOfItsOwn) {
  // The Lua variable is pointed at the copy, so text() reads the copy from here on, while label()
  // needs its name.
  run(R"(box:setText('ab') box:setInputFlag(0) box:setMaxLength(3) box:setFont('Serif', 12)
         copy = box:clone() copy:setName('copy') scene:addChild(copy) box:removeFromParent() box = copy)");
  frame();
  EXPECT_COLOR(Color4B::BLUE, pixel(290, 120));
  EXPECT_EQ("●●", label(0, "copy")->getString());
  EXPECT_EQ(12, label(0, "copy")->getSystemFontSize());
  tap(150, 120);
  type("c");
  type("d");
  EXPECT_EQ("abc", text());
  // The handler is cloned along with the text, the flag, the limit of 3 and the font. The d would
  // be the fourth letter, so it causes no change event.
  EXPECT_EQ("copy:began copy:changed", takeEvents());
}

TEST_F(EditBoxTest, ItOutlivesItsLabelsAndItsBackground) {
  // Scripts can take away the children that the box draws with, so setting the size or the text
  // and editing must all cope without them.
  run("box:removeAllChildren() box:removeAllProtectedChildren()");
  frame();
  run("box:setContentSize(100, 30) box:setText('a') box:unregisterScriptEditBoxHandler()");
  tap(150, 120);
  type("b");
  type("\n");
  frame();
  EXPECT_EQ("ab", text());
  EXPECT_EQ("", takeEvents());
}

TEST_F(EditBoxTest, WithoutABackgroundThereIsNoBox) {
  for (std::string background : {"'missing.png'", "'missing.png', 1", "''"}) {
    // Clears the log, so that what is read after the call is the single line of this attempt.
    scripts.takeLog();
    EXPECT_EQ("nil", run("return ccui.EditBox:create({width = 9, height = 9}, " + background + ")"));
    const std::string logged = scripts.takeLog();
    EXPECT_TRUE(!logged.empty() && logged.find('\n') == logged.npos) << background << ": " << logged;
  }
  EXPECT_EQ("nil", run("return ccui.EditBox:create({width = 9, height = 9}, nil)"));
  EXPECT_NE(std::string::npos, error("box:registerScriptEditBoxHandler()")
                                   .find("ccui.EditBox:registerScriptEditBoxHandler function of EditBox  has wrong"));
}

}  // namespace
