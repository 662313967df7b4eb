#include "engine/events/IMEDispatcher.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "engine/foundation/base/RefPtr.h"

using namespace engine;

namespace {

class Receiver : public Ref, public IMEDelegate {
 public:
  Receiver(std::string& diary, std::string name) : diary(diary), name(std::move(name)) {}
  bool canAttachWithIME() override { return willing; }
  bool canDetachWithIME() override { return willing; }
  void didAttachWithIME() override { diary += name + " attached "; }
  void didDetachWithIME() override {
    diary += name + " detached ";
    if (left) std::exchange(left, nullptr)();
  }
  void insertText(const char* text, std::size_t length) override {
    diary += name + ":" + std::string(text, length) + " ";
  }
  void deleteBackward() override { diary += name + ":< "; }
  void keyboardWillHide(const KeyboardNotificationInfo&) override {
    diary += name + " hides ";
    if (hidden) std::exchange(hidden, nullptr)();
  }

  std::string& diary;
  std::string name;
  bool willing = true;
  std::function<void()> left, hidden;
};

class IMEDispatcherTest : public testing::Test {
 protected:
  RefPtr<Receiver> make(const std::string& name) { return RefPtr<Receiver>::adopt(new Receiver(diary, name)); }
  std::string told() { return std::exchange(diary, ""); }

  std::string diary;
  IMEDispatcher* dispatcher = IMEDispatcher::sharedDispatcher();
  RefPtr<Receiver> a = make("a"), b = make("b"), c = make("c");
};

}  // namespace

TEST_F(IMEDispatcherTest, OnlyTheAttachedReceiverGetsText) {
  dispatcher->dispatchInsertText("lost", 4);
  EXPECT_TRUE(a->attachWithIME());
  dispatcher->dispatchInsertText("hello", 2);
  dispatcher->dispatchInsertText("", 0);
  dispatcher->dispatchDeleteBackward();
  EXPECT_EQ("a attached a:he a:< ", told());

  EXPECT_TRUE(b->attachWithIME());
  EXPECT_FALSE(a->detachWithIME()) << "it is not attached any more";
  EXPECT_TRUE(b->attachWithIME());
  EXPECT_EQ("a detached b attached b detached b attached ", told());
  b = nullptr;
  dispatcher->dispatchInsertText("lost", 4);
  EXPECT_EQ("", told());
}

TEST_F(IMEDispatcherTest, AReceiverMayRefuseToBeAttachedAndToLeave) {
  b->willing = false;
  EXPECT_FALSE(b->attachWithIME());
  EXPECT_TRUE(a->attachWithIME());
  a->willing = false;
  EXPECT_FALSE(c->attachWithIME());
  EXPECT_FALSE(a->detachWithIME());
  EXPECT_EQ("a attached ", told());
}

TEST_F(IMEDispatcherTest, WhoLeavesMayLetAnotherReceiverIn) {
  a->attachWithIME();
  a->left = [&] { c->attachWithIME(); };
  EXPECT_FALSE(b->attachWithIME());
  dispatcher->dispatchInsertText("x", 1);
  EXPECT_EQ("a attached a detached c attached c:x ", told());
}

TEST_F(IMEDispatcherTest, ReceiversMayEndWhileTheKeyboardHides) {
  a->hidden = [&] { a = b = nullptr; };
  dispatcher->dispatchKeyboardWillHide({});
  EXPECT_EQ("a hides c hides ", told());
}
