// A menu item whose pictures come from files or sprite frames.
#pragma once
#include <string>

#include "engine/content2d/menu/MenuItemSprite.h"

namespace engine {

class SpriteFrame;

class MenuItemImage : public MenuItemSprite {
 public:
  // An empty name, or a file that can't be read, gives no picture.
  static MenuItemImage* create();
  static MenuItemImage* create(const std::string& normal, const std::string& selected, const std::string& disabled = "",
                               const Callback& callback = nullptr);
  bool init() override;
  bool initWithNormalImage(const std::string& normal, const std::string& selected, const std::string& disabled,
                           const Callback& callback);

  void setNormalSpriteFrame(SpriteFrame* frame);
  void setSelectedSpriteFrame(SpriteFrame* frame);
  void setDisabledSpriteFrame(SpriteFrame* frame);
};

}  // namespace engine
