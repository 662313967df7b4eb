// What can be chosen in a Menu: it is selected while a finger rests on it, and activated when the finger leaves there.
// Games use its kinds: MenuItemFont and MenuItemLabel for texts, MenuItemImage and MenuItemSprite for pictures,
// MenuItemToggle for a choice of several.
#pragma once
#include <functional>

#include "engine/foundation/math/Geometry.h"
#include "engine/scene/core/Node.h"

namespace engine {

class MenuItem : public Node {
 public:
  using Callback = std::function<void(Ref*)>;  // gets the item

  bool initWithCallback(const Callback& callback);
  void setCallback(const Callback& value) { callback = value; }
  std::string getDescription() const override;

  virtual void activate();  // calls back, unless disabled; scripts hear of it too
  virtual void selected() { isSelectedNow = true; }
  virtual void unselected() { isSelectedNow = false; }
  virtual bool isSelected() const { return isSelectedNow; }
  virtual bool isEnabled() const { return enabled; }
  virtual void setEnabled(bool value) { enabled = value; }

  Rect rect() const;  // in the parent

 protected:
  bool isSelectedNow = false;
  bool enabled = false;

 private:
  Callback callback;
};

}  // namespace engine
