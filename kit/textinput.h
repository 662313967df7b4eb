// The keyboard. Text goes to the first responder (view.h); everybody may listen to the keyboard's coming and going,
// since it covers part of the picture. A hardware keyboard covers nothing: it lies without height at the lower edge.
#pragma once
#include "kit/geometry.h"
#include "kit/signal.h"

namespace kit {

struct KeyboardNotice {
  enum Step { WillShow, DidShow, WillHide, DidHide } step;
  Rect begin, end;      // where it was and where it will be, in the window's points
  double duration = 0;  // seconds of its way
};
Signal<KeyboardNotice>& keyboardNotices();

}  // namespace kit
