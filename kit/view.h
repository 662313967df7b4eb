// Views share the window: the GL picture fills it, native controls lie above. A view has a frame in its parent, takes
// the touches that begin inside it, and is first responder while it has the keyboard. Whoever makes a view owns it;
// a view that ends leaves its parent by itself. No view calls GL: a native control offers a picture of itself, which
// the view that it lies in draws.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "kit/geometry.h"
#include "kit/text.h"

namespace kit {

struct Touch {
  std::intptr_t id;  // the same from began to ended
  Point position;    // in the view, in points, y down
};
enum class TouchPhase { Began, Moved, Ended, Cancelled };

struct ViewPicture {
  Bitmap bitmap;
  Rect place;                 // in the view; the bitmap is stretched to it
  bool coversAll = false;     // all around it is black
  std::uint64_t edition = 0;  // no two bitmaps of the program have the same
  void markChanged();         // gives it the next
};

class View {
 public:
  explicit View(const Rect& frame) : place(frame) {}
  virtual ~View();
  View(const View&) = delete;
  View& operator=(const View&) = delete;

  // ---- Place ----
  const Rect& frame() const { return place; }
  Rect bounds() const { return {0, 0, place.width, place.height}; }
  void setFrame(const Rect& frame);  // lays the view out again when the size differs
  void setNeedsLayout() { needsLayout = true; }
  void layoutIfNeeded();  // this view and those in it; the run loop asks before each tick

  // ---- Look ----
  void setHidden(bool value) { hidden = value; }  // a hidden view is not drawn and takes no touches
  virtual bool isHidden() const { return hidden; }
  virtual const ViewPicture* picture() { return nullptr; }  // as it looks now; null for nothing

  // ---- Hierarchy: later views lie above earlier ones ----
  void addSubview(View* view);
  void removeFromSuperview();
  View* superview() const { return parent; }
  const std::vector<View*>& subviews() const { return children; }
  void takeTouches(const View& from);  // the fingers that went down there go on here

  // ---- Keyboard ----
  bool becomeFirstResponder();  // false when the view does not want to
  bool resignFirstResponder();
  bool isFirstResponder() const;

  // ---- For the classes of views ----
  virtual void layoutSubviews() {}
  virtual void touches(TouchPhase, std::span<const Touch>) {}  // all that changed in one report
  virtual bool canBecomeFirstResponder() { return false; }
  virtual void didBecomeFirstResponder() {}
  virtual void didResignFirstResponder() {}

  // Text while first responder. A view that edits one gets all keys, and Escape ends the editing. Marked text is still
  // being composed; unmarkText accepts it.
  virtual bool editsText() { return true; }
  virtual void insertText(const std::string&) {}
  virtual void deleteBackward() {}
  virtual void setMarkedText(const std::string&) {}
  virtual void unmarkText() {}
  virtual void paste(const std::string&) {}

 private:
  Rect place;
  View* parent = nullptr;
  std::vector<View*> children;
  bool needsLayout = true;
  bool hidden = false;
};

View& window();  // the root; as large as the screen
View* firstResponder();
bool isTextEdited();  // by the first responder: then all keys are for it

}  // namespace kit
