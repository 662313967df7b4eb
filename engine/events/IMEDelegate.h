// What receives typed text: a second base of text fields and edit boxes. It is known to the IMEDispatcher as long as it
// lives, and gets text while it is attached.
#pragma once
#include <cstddef>
#include <string>

#include "engine/foundation/math/Geometry.h"

namespace engine {

// The keyboard comes or goes. In design units of the GL view.
struct KeyboardNotificationInfo {
  Rect begin;          // before the animation
  Rect end;            // after it
  float duration = 0;  // seconds
};

class IMEDelegate {
 public:
  IMEDelegate();
  virtual ~IMEDelegate();
  IMEDelegate(const IMEDelegate&) = delete;
  IMEDelegate& operator=(const IMEDelegate&) = delete;

  virtual bool attachWithIME();  // false when this one or the attached one refuses
  virtual bool detachWithIME();

  virtual bool canAttachWithIME() { return false; }
  virtual void didAttachWithIME() {}
  virtual bool canDetachWithIME() { return false; }
  virtual void didDetachWithIME() {}

  virtual void insertText(const char* /*text*/, std::size_t /*length*/) {}  // UTF-8
  virtual void deleteBackward() {}
  virtual const std::string& getContentText();

  virtual void keyboardWillShow(const KeyboardNotificationInfo&) {}
  virtual void keyboardDidShow(const KeyboardNotificationInfo&) {}
  virtual void keyboardWillHide(const KeyboardNotificationInfo&) {}
  virtual void keyboardDidHide(const KeyboardNotificationInfo&) {}
};

}  // namespace engine
