// A menu item that shows a label, larger while it is selected and grey while it is disabled. Any node will do.
#pragma once
#include <string>

#include "engine/content2d/menu/MenuItem.h"

namespace engine {

class MenuItemLabel : public MenuItem {
 public:
  static MenuItemLabel* create(Node* label, const Callback& callback = nullptr);
  bool initWithLabel(Node* label, const Callback& callback);

  void setLabel(Node* value);
  Node* getLabel() const { return label; }
  void setString(const std::string& text);                                // unless the label can't show texts
  void setDisabledColor(const Color3B& color) { disabledColor = color; }  // from the next time on
  const Color3B& getDisabledColor() const { return disabledColor; }

  void activate() override;
  void selected() override;
  void unselected() override;
  void setEnabled(bool value) override;

 protected:
  void fitLabel();  // its size may have changed

 private:
  void zoomTo(float scale);

  RefPtr<Node> label;
  float restingScale = 1;
  Color3B colorBackup = Color3B::WHITE;  // while disabled
  Color3B disabledColor{126, 126, 126};
};

// Scripts know items of this kind by name; nothing makes one.
class MenuItemAtlasFont : public MenuItemLabel {};

}  // namespace engine
