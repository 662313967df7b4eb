// Typed text and the keyboard's place, from the device to the text receivers.
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/IMEDelegate.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/GLView.h"
#include "kit/drive.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

struct Receiver : IMEDelegate {
  bool canAttachWithIME() override { return true; }
  void insertText(const char* typed, std::size_t length) override { text.append(typed, length); }
  void deleteBackward() override { text += "<"; }
  void keyboardWillShow(const KeyboardNotificationInfo& info) override {
    text += "[will";
    shown = info;
    if (refuses) refuses->setIMEKeyboardState(false);
  }
  void keyboardDidShow(const KeyboardNotificationInfo&) override { text += " show]"; }
  void keyboardWillHide(const KeyboardNotificationInfo&) override { text += "[will"; }
  void keyboardDidHide(const KeyboardNotificationInfo&) override { text += " hide]"; }
  std::string take() { return std::exchange(text, {}); }

  std::string text;
  KeyboardNotificationInfo shown;
  GLView* refuses = nullptr;  // closes the keyboard of this view as it comes
};

struct TextField : kit::View {
  using View::View;
  bool canBecomeFirstResponder() override { return true; }
};

}  // namespace

class KeyboardTest : public EngineTest {
 protected:
  KeyboardTest() { receiver.attachWithIME(); }
  Receiver receiver;
};

TEST_F(KeyboardTest, TextArrivesOnlyWhileTheKeyboardIsOpen) {
  type("lost");
  view->setIMEKeyboardState(true);
  type("ä");
  backspace();
  view->setIMEKeyboardState(false);
  type("lost");
  EXPECT_EQ(receiver.take(), "[will show]ä<[will hide]");
}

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
  receiver.take();
  view->getEAGLView()->doAnimationWhenAnotherEditBeClicked();
  EXPECT_EQ(receiver.take(), "[will") << "told again";
  EXPECT_EQ(receiver.shown.begin, Rect(0, -200, 480, 200));
  EXPECT_EQ(receiver.shown.end, Rect(0, 0, 480, 200));

  view->getEAGLView()->setKeyboardShowNotification({});
  view->getEAGLView()->doAnimationWhenAnotherEditBeClicked();
  EXPECT_EQ(receiver.take(), "") << "nothing is left to tell";
}

TEST_F(KeyboardTest, AKeyboardThatIsClosedAsItComesIsNotShown) {
  receiver.refuses = view;
  view->setIMEKeyboardState(true);
  EXPECT_EQ(receiver.take(), "[will[will hide]");
  EXPECT_FALSE(view->getEAGLView()->isKeyboardShown());
}

TEST_F(KeyboardTest, KeysWithoutTextAreEvents) {
  auto* listener = EventListenerKeyboard::create();
  std::string keys;
  listener->onKeyPressed = [&](EventKeyboard::KeyCode key, Event*) { keys += "+" + std::to_string(int(key)); };
  listener->onKeyReleased = [&](EventKeyboard::KeyCode key, Event*) { keys += "-" + std::to_string(int(key)); };
  director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
  press(kit::Key::Escape);
  press(kit::Key::Left);
  EXPECT_EQ(keys, "+7-7+159-159");
}

TEST_F(KeyboardTest, ATouchBesideANativeTextFieldClosesIt) {
  TextField field({0, 0, 100, 20});
  view->getEAGLView()->addSubview(&field);
  ASSERT_TRUE(field.becomeFirstResponder());
  touchBegan(5, 315);
  EXPECT_TRUE(field.isFirstResponder()) << "touched itself";
  touchBegan(200, 100, 1);
  EXPECT_FALSE(field.isFirstResponder());
  EXPECT_EQ(receiver.take(), "[will show][will hide]");
}

TEST_F(KeyboardTest, TheViewSlidesAndReturns) {
  EAGLView* surface = view->getEAGLView();
  surface->doAnimationWhenKeyboardMove(0.2, 50);
  EXPECT_EQ(surface->frame(), (kit::Rect{0, -50, 480, 320}));
  surface->doAnimationWhenKeyboardMove(0.2, -5);
  EXPECT_EQ(surface->frame(), (kit::Rect{0, 0, 480, 320}));
}
