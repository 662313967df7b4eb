// A menu item of up to three pictures: the normal one, one while it is selected and one while it is disabled. Where one
// is missing the normal picture stays.
#pragma once
#include "engine/content2d/menu/MenuItem.h"

namespace engine {

class MenuItemSprite : public MenuItem {
 public:
  static MenuItemSprite* create(Node* normal, Node* selected, Node* disabled = nullptr,
                                const Callback& callback = nullptr);
  bool initWithNormalSprite(Node* normal, Node* selected, Node* disabled, const Callback& callback);

  // The item is as large as the normal image, which can be replaced but not taken away.
  void setNormalImage(Node* image);
  void setSelectedImage(Node* image);
  void setDisabledImage(Node* image);
  Node* getNormalImage() const { return normalImage; }
  Node* getSelectedImage() const { return selectedImage; }
  Node* getDisabledImage() const { return disabledImage; }

  void selected() override;
  void unselected() override;
  void setEnabled(bool value) override;

 protected:
  virtual void updateImagesVisibility();

 private:
  void setImage(RefPtr<Node>& slot, Node* image, int tag);

  RefPtr<Node> normalImage, selectedImage, disabledImage;
};

}  // namespace engine
