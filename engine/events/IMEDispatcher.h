// Brings what is typed to the attached text receiver, and the keyboard's coming and going to all of them. The GL view
// calls the dispatch functions; receivers use the functions of IMEDelegate.
#pragma once
#include <cstddef>
#include <vector>

#include "engine/events/IMEDelegate.h"

namespace engine {

class IMEDispatcher {
 public:
  static IMEDispatcher* sharedDispatcher();

  void dispatchInsertText(const char* text, std::size_t length);
  void dispatchDeleteBackward();

  void dispatchKeyboardWillShow(const KeyboardNotificationInfo& info);
  void dispatchKeyboardDidShow(const KeyboardNotificationInfo& info);
  void dispatchKeyboardWillHide(const KeyboardNotificationInfo& info);
  void dispatchKeyboardDidHide(const KeyboardNotificationInfo& info);

  bool hasReceiver() const { return delegateWithIme != nullptr; }
  void keyboardWasTaken();  // the receiver leaves, unless it refuses

  // ---- For IMEDelegate ----
  void addDelegate(IMEDelegate* delegate);
  void removeDelegate(IMEDelegate* delegate);
  bool attachDelegateWithIME(IMEDelegate* delegate);
  bool detachDelegateWithIME(IMEDelegate* delegate);

 private:
  using Notice = void (IMEDelegate::*)(const KeyboardNotificationInfo&);
  bool knows(const IMEDelegate* delegate) const;
  void tellAll(Notice notice, const KeyboardNotificationInfo& info);

  std::vector<IMEDelegate*> delegateList;  // in the order in which they were made
  IMEDelegate* delegateWithIme = nullptr;
};

}  // namespace engine
