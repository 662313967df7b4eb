// Typed text and the keyboard's place, from the device to the text receivers.
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/IMEDelegate.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/GLViewImpl.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

// Every callback writes into one string, so a single comparison checks both what came and in which
// order. A finished pair reads "[will show]" or "[will hide]"; a "[will" without its other half
// means that the matching did-callback never came.
struct Receiver : IMEDelegate {
  bool canAttachWithIME() override { return true; }
  // Refuses to let go until a test sets leaves, so a test that wants the receiver to give up the
  // text must set it first.
  bool canDetachWithIME() override { return leaves; }
  void insertText(const char* typed, std::size_t length) override { text.append(typed, length); }
  void deleteBackward() override { text += "<"; }
  // Closing from in here calls back into the view while it is still telling of the showing. The
  // text and the place are noted first, so that the nested hiding lands behind them, as in
  // "[will[will hide]".
  void keyboardWillShow(const KeyboardNotificationInfo& info) override {
    text += "[will";
    shown = info;
    if (refuses) refuses->setIMEKeyboardState(false);
  }
  void keyboardDidShow(const KeyboardNotificationInfo&) override { text += " show]"; }
  void keyboardWillHide(const KeyboardNotificationInfo&) override { text += "[will"; }
  void keyboardDidHide(const KeyboardNotificationInfo&) override { text += " hide]"; }
  // Empties the record as it is read, so the next comparison sees just what came since.
  std::string take() { return std::exchange(text, {}); }

  std::string text;
  bool leaves = false;
  KeyboardNotificationInfo shown;
  GLView* refuses = nullptr;  // closes the keyboard of this view as it comes
};

struct TextField : kit::View {
  using View::View;
  bool canBecomeFirstResponder() override { return true; }
};

}  // namespace

// The receiver takes part in each test from the start, while keys are written down only after
// listenToKeys(). Tests of plain text can leave the key record out that way.
class KeyboardTest : public EngineTest {
 protected:
  // Attaching doesn't open the keyboard: a test still has to do that before typed text arrives.
  KeyboardTest() { receiver.attachWithIME(); }

  // A press is written as + and a release as -, each with the number of the key, so a tap of w
  // reads "+119-119".
  void listenToKeys() {
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = [this](EventKeyboard::KeyCode key, Event*) { keys += "+" + std::to_string(int(key)); };
    listener->onKeyReleased = [this](EventKeyboard::KeyCode key, Event*) { keys += "-" + std::to_string(int(key)); };
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
  }
  std::string takeKeys() { return std::exchange(keys, {}); }

  using EngineTest::press;
  // Goes down and up again at a place with the character a layout has there. The inherited
  // overload stays visible beside it and serves the calls with a single kit::Key.
  void press(int place, int character, bool latin = true) {
    for (const bool pressed : {true, false}) kit::drive::press(place, character, pressed, false, latin);
  }
  // The shift binds before the or, so named(69) is 0x40000045: the place with bit 30 set, which
  // keeps it apart from the characters in the table below.
  static int named(int place) { return place | 1 << 30; }  // what a layout has there instead of a character

  Receiver receiver;
  std::string keys;
};

// Text typed before the opening and after the closing is dropped, not kept for later. What is left
// is the ä and one step back.
TEST_F(KeyboardTest, TextArrivesOnlyWhileTheKeyboardIsOpen) {
  type("lost");
  view->setIMEKeyboardState(true);
  type("ä");
  backspace();
  view->setIMEKeyboardState(false);
  type("lost");
  EXPECT_EQ(receiver.take(), "[will show]ä<[will hide]");
}

// Marked text replaces the marked text before it, so "ni" and "nihao" give "nihao" once, and
// accepting again adds nothing. Typing y throws the marked x away, which leaves nothing to accept.
TEST_F(KeyboardTest, MarkedTextArrivesWhenItIsAcceptedAndIsDroppedForOtherText) {
  view->setIMEKeyboardState(true);
  receiver.take();
  kit::drive::compose("ni");
  kit::drive::compose("nihao");
  EXPECT_EQ(receiver.take(), "");
  kit::drive::acceptComposition();
  kit::drive::acceptComposition();
  EXPECT_EQ(receiver.take(), "nihao");
  kit::drive::compose("x");
  type("y");
  kit::drive::acceptComposition();
  EXPECT_EQ(receiver.take(), "y");
}

// The device measures down from the top, receivers up from the bottom. The window is twice the
// design, so a keyboard 120 high covers 60 units; it begins one height below the edge, at -60, and
// ends at 0.
TEST_F(KeyboardTest, ReceiversGetTheKeyboardsPlaceInDesignUnits) {
  view->setFrameSize(480, 320);
  view->setDesignResolutionSize(240, 160, ResolutionPolicy::SHOW_ALL);
  kit::drive::setKeyboard({0, 200, 480, 120}, 0.5);
  view->setIMEKeyboardState(true);
  EXPECT_EQ(receiver.shown.begin, Rect(0, -60, 240, 60));
  EXPECT_EQ(receiver.shown.end, Rect(0, 0, 240, 60));
  EXPECT_EQ(receiver.shown.duration, 0.5f);

  // The design sticks out by 80 pixels below the window, where the keyboard covers it too.
  view->setDesignResolutionSize(480, 480, ResolutionPolicy::NO_BORDER);
  // At scale 1 the design of 480 shows 320, losing 80 above and 80 below. The receivers get those
  // 80 on top of the keyboard's 120, hence the height of 200.
  receiver.take();
  // Repeats the stored notice for a keyboard that is already open, so a will-show comes without a
  // did-show.
  view->getEAGLView()->doAnimationWhenAnotherEditBeClicked();
  EXPECT_EQ(receiver.take(), "[will") << "told again";
  EXPECT_EQ(receiver.shown.begin, Rect(0, -200, 480, 200));
  EXPECT_EQ(receiver.shown.end, Rect(0, 0, 480, 200));

  // An empty notice clears the stored one, and the repeat then has no effect.
  view->getEAGLView()->setKeyboardShowNotification({});
  view->getEAGLView()->doAnimationWhenAnotherEditBeClicked();
  EXPECT_EQ(receiver.take(), "") << "nothing is left to tell";
}

// The hiding runs to its end inside the will-show. The did-show must then be left out, or
// receivers would last hear of a keyboard that is already gone.
TEST_F(KeyboardTest, AKeyboardThatIsClosedAsItComesIsNotShown) {
  receiver.refuses = view;
  view->setIMEKeyboardState(true);
  EXPECT_EQ(receiver.take(), "[will[will hide]");
  EXPECT_FALSE(view->getEAGLView()->isKeyboardShown());
}

TEST_F(KeyboardTest, ANewViewEndsTheTextOfTheOldOne) {
  listenToKeys();
  TextField field({0, 0, 10, 10});
  // First the text belongs to the receiver alone, then a native field in the view holds it as
  // well. Replacing the view has to end both.
  for (const bool native : {false, true}) {
    view->setIMEKeyboardState(true);
    if (native) {
      view->getEAGLView()->addSubview(&field);
      field.becomeFirstResponder();
    }
    receiver.take();
    view = GLViewImpl::createWithRect("next", {0, 0, 480, 320});
    director->setOpenGLView(view);
    EXPECT_EQ(receiver.take(), "[will hide]");
    // The old text would swallow this key if it still counted as being edited.
    press(kit::Key('w'));
    EXPECT_EQ(takeKeys(), "+119-119");
  }
}

// In a Latin layout the character decides: w is 119 at place 26 as well as at 29. Where it has no
// number of its own, as with & or ü, the place does. In other layouts a letter's place decides, so
// place 26 stays 119 under a Hebrew apostrophe, yet the comma at 52 keeps its 44.
TEST_F(KeyboardTest, EachKeyHasTheNumberOfItsCharacterOrItsName) {
  listenToKeys();
  const struct {
    int place, character;  // on the keyboard; in the player's layout
    std::string number;
    bool latin = true;
  } keys[] = {
      {26, 'w', "119"},           // W
      {29, 'w', "119"},           // a French W, where others have Z
      {26, 0x446, "119", false},  // a Russian W
      {26, '\'', "119", false},   // a Hebrew W
      {20, ';', "113", false},    // a Greek Q
      {52, ',', "44", false},     // a Hebrew comma, where others have '
      {26, ',', "44"},            // a Dvorak comma, where others have W
      {47, 0xfc, "91"},           // a German U with dots, beside P
      {30, '&', "49"},            // a French 1
      {95, 0, "55"},              // 7 of the keypad
      {88, 0, "13"},              // its Enter
      {44, ' ', "32"},            // Space
      {76, 127, "127"},           // Delete
      {41, 27, "7"},              // Escape
      {57, 27, "7"},              // Caps Lock that was made an Escape
      {69, named(69), "192"},     // F12
      {230, named(230), "172"},   // the right Alt
  };
  for (const auto& [place, character, number, latin] : keys) {
    press(place, character, latin);
    EXPECT_EQ(takeKeys(), "+" + number + "-" + number) << place;
  }
  // With its usual meaning this key tells nothing, neither down nor up; the same place gave 7
  // above when the layout made it an Escape.
  press(57, named(57));  // Caps Lock
  EXPECT_EQ(takeKeys(), "");
}

// Listeners know numbers, not places, so the second press is silent and the release waits until
// the last of the two keys is up.
TEST_F(KeyboardTest, TwoKeysWithOneNumberAreReleasedTogether) {
  listenToKeys();
  kit::drive::press(30, '1', true);
  kit::drive::press(89, 0, true);  // of the keypad
  kit::drive::press(30, '1', false);
  EXPECT_EQ(takeKeys(), "+49");
  kit::drive::press(89, 0, false);
  EXPECT_EQ(takeKeys(), "-49");
}

TEST_F(KeyboardTest, KeysBelongToTheTextThatIsEdited) {
  listenToKeys();
  kit::drive::press(kit::Key::Left, true);
  receiver.attachWithIME();
  receiver.leaves = true;
  view->setIMEKeyboardState(true);
  EXPECT_EQ(takeKeys(), "+159");
  // The press was told before the text opened, so its release is told too; otherwise the game
  // would think the key is still held. Right goes down during editing and stays unheard.
  kit::drive::press(kit::Key::Left, false);
  press(kit::Key::Right);
  EXPECT_EQ(takeKeys(), "-159");
  receiver.take();
  press(kit::Key::Escape);
  // Both records are joined to show that this Escape closed the text and didn't reach the key
  // listeners as well. The next one finds no text and is an ordinary key.
  EXPECT_EQ(takeKeys() + receiver.take(), "[will hide]");
  press(kit::Key::Escape);
  EXPECT_EQ(takeKeys(), "+7-7");
}

TEST_F(KeyboardTest, AHeldKeyThatOpensATextDoesNotEditIt) {
  listenToKeys();
  kit::drive::press(kit::Key::Return, true);
  view->setIMEKeyboardState(true);
  receiver.take();
  // A second press without a release between. It belongs to the press from before the opening and
  // must not put a line break into the new text.
  kit::drive::press(kit::Key::Return, true);  // it repeats
  EXPECT_EQ(receiver.take(), "");
  kit::drive::press(kit::Key::Return, false);
  press(kit::Key::Return);
  EXPECT_EQ(receiver.take(), "\n");
  EXPECT_EQ(takeKeys(), "+13-13");
}

TEST_F(KeyboardTest, AnOpenKeyboardWithoutATextTakesNoKeys) {
  listenToKeys();
  // The receiver is asked before it is detached, so it has to agree first.
  receiver.leaves = true;
  receiver.detachWithIME();
  view->setIMEKeyboardState(true);
  press(kit::Key::Escape);
  EXPECT_EQ(takeKeys(), "+7-7");
}

TEST_F(KeyboardTest, AWindowThatLosesTheFocusReleasesItsKeys) {
  listenToKeys();
  kit::drive::press(kit::Key('w'), true);
  kit::drive::press(kit::Key::Shift, true);
  kit::drive::resignActive();
  // Held keys are released by the window itself, here the last one first. The device's own release
  // of w comes later and must not be told twice.
  EXPECT_EQ(takeKeys(), "+119+170-170-119");
  kit::drive::press(kit::Key('w'), false);
  EXPECT_EQ(takeKeys(), "");
}

TEST_F(KeyboardTest, ATouchBesideANativeTextFieldClosesIt) {
  TextField field({0, 0, 100, 20});
  view->getEAGLView()->addSubview(&field);
  ASSERT_TRUE(field.becomeFirstResponder());
  // Touches count from the bottom: 315 of 320 is 5 below the top, inside the field. The second
  // touch at 200,100 is beside it.
  touchBegan(5, 315);
  EXPECT_TRUE(field.isFirstResponder()) << "touched itself";
  touchBegan(200, 100, 1);
  EXPECT_FALSE(field.isFirstResponder());
  // The receiver hears of the keyboard although the native field opened it.
  EXPECT_EQ(receiver.take(), "[will show][will hide]");
}

// A distance of 50 moves the view up to -50, while a negative one brings it back to 0, not to 5
// below. The frame has its final value at once, whatever the duration.
TEST_F(KeyboardTest, TheViewSlidesAndReturns) {
  EAGLView* surface = view->getEAGLView();
  surface->doAnimationWhenKeyboardMove(0.2, 50);
  EXPECT_EQ(surface->frame(), (kit::Rect{0, -50, 480, 320}));
  surface->doAnimationWhenKeyboardMove(0.2, -5);
  EXPECT_EQ(surface->frame(), (kit::Rect{0, 0, 480, 320}));
}
