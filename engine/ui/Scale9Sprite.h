// A picture that takes any size and keeps its borders: four lines cut it into nine slices, of which the corners stay as
// they are, the edges stretch one way and the centre both ways. Create it, then call setContentSize.
// Cap insets are the rectangle of the centre, in points from the picture's upper left corner; the zero rectangle cuts
// in thirds. It is a plain node: widgets such as Button and ImageView draw with it.
#pragma once
#include <array>
#include <string>

#include "engine/scene/core/Node.h"

namespace engine {
class Sprite;
class SpriteBatchNode;
class SpriteFrame;
}  // namespace engine

namespace engine::ui {

class Scale9Sprite : public Node {
 public:
  // A file that isn't there gives one without a picture; a frame that isn't there gives null. The zero rectangle stands
  // for the whole texture.
  static Scale9Sprite* create();
  static Scale9Sprite* create(const std::string& file, const Rect& rect, const Rect& capInsets);
  static Scale9Sprite* create(const std::string& file, const Rect& rect);
  static Scale9Sprite* create(const Rect& capInsets, const std::string& file);
  static Scale9Sprite* create(const std::string& file);
  static Scale9Sprite* createWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets);
  static Scale9Sprite* createWithSpriteFrame(SpriteFrame* frame);
  static Scale9Sprite* createWithSpriteFrameName(const std::string& name, const Rect& capInsets);
  static Scale9Sprite* createWithSpriteFrameName(const std::string& name);
  Scale9Sprite* resizableSpriteWithCapInsets(const Rect& capInsets) const;  // another one, of the same source sprite
  Scale9Sprite();
  ~Scale9Sprite() override;
  bool init() override;
  virtual bool init(Sprite* source, const Rect& rect, const Rect& capInsets);
  virtual bool init(Sprite* source, const Rect& rect, bool rotated, const Rect& capInsets);
  virtual bool init(Sprite* source, const Rect& rect, bool rotated, const Vec2& offset, const Size& originalSize,
                    const Rect& capInsets);
  virtual bool initWithFile(const std::string& file, const Rect& rect, const Rect& capInsets);
  virtual bool initWithFile(const std::string& file, const Rect& rect);
  virtual bool initWithFile(const Rect& capInsets, const std::string& file);
  virtual bool initWithFile(const std::string& file);
  virtual bool initWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets);
  virtual bool initWithSpriteFrame(SpriteFrame* frame);
  virtual bool initWithSpriteFrameName(const std::string& name, const Rect& capInsets);
  virtual bool initWithSpriteFrameName(const std::string& name);
  virtual bool initFromBatchNode(SpriteBatchNode* batch, const Rect& rect, bool rotated, const Rect& capInsets);
  virtual bool initFromBatchNode(SpriteBatchNode* batch, const Rect& rect, const Rect& capInsets);

  // ---- The picture: a new one sets the content size to its own. Without a source there is none, and false ----
  virtual bool updateWithSprite(Sprite* source, const Rect& rect, bool rotated, const Rect& capInsets);
  virtual bool updateWithSprite(Sprite* source, const Rect& rect, bool rotated, const Vec2& offset,
                                const Size& originalSize, const Rect& capInsets);
  virtual void setSpriteFrame(SpriteFrame* frame, const Rect& capInsets = Rect());
  Sprite* getSprite();  // the source, or null
  // Switched off, the source sprite is drawn as it is, whatever the content size.
  void setScale9Enabled(bool enabled);
  bool isScale9Enabled() const { return scale9Enabled; }

  // ---- Sizes ----
  const Size& getOriginalSize() const { return originalSize; }  // of the picture, with what a sheet has trimmed off
  void setPreferredSize(const Size& size);                      // and the content size
  const Size& getPreferredSize() const { return preferredSize; }
  // For the part of a bar that is filled: where its borders have no room, it is cut off instead of sticking out.
  void setBarSize(const Size& size, bool fromRight);
  void setContentSize(const Size& size) override;
  void setAnchorPoint(const Vec2& fraction) override;

  // ---- Cap insets, as a rectangle or as the widths of the four borders ----
  void setCapInsets(const Rect& insets);
  const Rect& getCapInsets() const { return capInsets; }
  void setInsetLeft(float width) { setInset(insetLeft, width); }
  float getInsetLeft() const { return insetLeft; }
  void setInsetTop(float height) { setInset(insetTop, height); }
  float getInsetTop() const { return insetTop; }
  void setInsetRight(float width) { setInset(insetRight, width); }
  float getInsetRight() const { return insetRight; }
  void setInsetBottom(float height) { setInset(insetBottom, height); }
  float getInsetBottom() const { return insetBottom; }

  // ---- Mirroring: by a negative scale, which the getters don't show ----
  virtual void setFlippedX(bool flipped);
  virtual bool isFlippedX() const { return flippedX; }
  virtual void setFlippedY(bool flipped);
  virtual bool isFlippedY() const { return flippedY; }
  void setScaleX(float scale) override { Node::setScaleX(flippedX ? -scale : scale); }
  float getScaleX() const override { return flippedX ? -scaleX : scaleX; }
  void setScaleY(float scale) override { Node::setScaleY(flippedY ? -scale : scale); }
  float getScaleY() const override { return flippedY ? -scaleY : scaleY; }
  void setScale(float scale) override;
  void setScale(float x, float y) override;
  float getScale() const override { return getScaleX(); }

  // ---- Drawing ----
  virtual void refreshSlices();  // lays them out now, which the next visit would do
  void setGlobalZOrder(float order) override;
  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void updateColor() override;
  void disableCascadeOpacity() override;

 private:
  // A column from left to right, or a row from top to bottom: where it lies in the trimmed picture, and in the node.
  struct Strip {
    float sourceStart = 0, sourceEnd = 0;
    float start = 0, end = 0;
    bool empty() const { return !(sourceEnd > sourceStart); }
    void crop(float from, float to);
  };
  using Strips = std::array<Strip, 3>;

  void setInset(float& inset, float value);
  void takeInsets(const Rect& insets);
  void layOutLater();
  Rect centreSlice() const;
  void layoutSlices();
  void drawSlices(Renderer* renderer, const Mat4& transform) const;
  template <class Call>
  void callSource(Call call);

  RefPtr<Sprite> sprite;       // is no child: others may share it
  bool callingSource = false;  // it may hold this very node
  Rect textureRect;            // in points; the size is that of the upright picture
  bool textureRotated = false;
  Vec2 frameOffset;
  Size originalSize, preferredSize;
  float cutLeft = 0, cutRight = 0;  // of the content size; not drawn
  Rect capInsets;
  float insetLeft = 0, insetTop = 0, insetRight = 0, insetBottom = 0;
  bool scale9Enabled = true;
  bool flippedX = false, flippedY = false;

  // The slices are quads, not nodes: a list of a thousand buttons would have 27,000 of them.
  Strips columns, rows;
  bool positionsDirty = true;
  Rect bounds;  // of what is drawn: borders stick out of a node that is too small for them
  RefPtr<GLProgramState> sliceProgram;
};

}  // namespace engine::ui
