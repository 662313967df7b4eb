// One picture of a widget: where it came from, its natural size, the node that draws it, and whether that must be
// fitted anew. A widget makes the node in createRenderers and adds it, invalidates the slot when its size changes, and
// calls fit in adaptRenderers.
#pragma once
#include <string>

#include "engine/ui/Widget.h"

namespace engine {
class Sprite;
class SpriteFrame;
}  // namespace engine

namespace engine::ui {

class Scale9Sprite;

class ImageSlot {
 public:
  using TextureResType = Widget::TextureResType;

  ImageSlot();
  ~ImageSlot();

  // ---- The renderer: expects one of the first two before all else ----
  Node* createSprite();
  Node* createScale9Sprite();  // with stretching off
  Node* getRenderer() const { return renderer; }
  Sprite* getSprite() const;  // what shows the picture while it is not stretched; may be null

  // ---- Loading: false when nothing has changed. An empty name is passed over, a missing picture is one log line ----
  static SpriteFrame* findPicture(const std::string& name, TextureResType kind);  // or null
  bool load(const std::string& name, TextureResType kind);
  bool loadIfNew(const std::string& name, TextureResType kind);
  bool isLoaded() const { return !name.empty(); }
  const std::string& getName() const { return name; }
  TextureResType getKind() const { return kind; }
  const Size& getSize() const { return size; }

  // ---- Stretching: expects a nine-slice renderer. A new picture is cut in thirds until the insets are set again ----
  void setStretching(bool enabled);
  void setCapInsets(const Rect& insets);
  const Rect& getCapInsets() const { return capInsets; }

  // ---- Fitting ----
  void invalidate() { dirty = true; }
  // Centres the picture in the box, and stretches or scales it to that. False when that was done already.
  bool fit(const Size& box, bool keepSize);
  const Vec2& getFitScale() const { return fitScale; }
  // For bars: shows this fraction of the picture, counted from its left. Stretched, it is that much of `full`.
  void showPart(float fraction, const Size& full);

 private:
  bool isStretching() const;

  RefPtr<Node> renderer;
  Scale9Sprite* scale9Sprite = nullptr;  // the renderer, when it is one
  std::string name;
  TextureResType kind = TextureResType::LOCAL;
  Size size;
  float trimLeft = 0, trimmedWidth = 0;  // the part of the width that a sprite sheet holds
  Rect capInsets;
  Vec2 fitScale{1, 1};
  bool dirty = true;
};

}  // namespace engine::ui
