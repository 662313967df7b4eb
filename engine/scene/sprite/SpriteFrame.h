// A region of a texture, with what was trimmed off around the picture: sheets are cut into frames, sprites and
// animations show them. Geometry exists in points and in pixels (points times the director's content scale factor).
#pragma once
#include <string>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

class Texture2D;

class SpriteFrame : public Ref {
 public:
  // The short forms take points, the long ones pixels. With a file name the texture is loaded when it is asked for.
  static SpriteFrame* create(const std::string& filename, const Rect& rect);
  static SpriteFrame* create(const std::string& filename, const Rect& rect, bool rotated, const Vec2& offset,
                             const Size& originalSize);
  static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rect);
  static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated, const Vec2& offset,
                                        const Size& originalSize);
  SpriteFrame();
  ~SpriteFrame() override;
  bool initWithTexture(Texture2D* texture, const Rect& rect);
  bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated, const Vec2& offset,
                       const Size& originalSize);
  bool initWithTextureFilename(const std::string& filename, const Rect& rect);
  bool initWithTextureFilename(const std::string& filename, const Rect& rect, bool rotated, const Vec2& offset,
                               const Size& originalSize);
  SpriteFrame* clone() const;

  Texture2D* getTexture() const;  // null when there is none and its file can't be loaded
  void setTexture(Texture2D* texture);

  // The region; its size is that of the picture as it is shown, also when it lies turned by 90 degrees in the texture.
  const Rect& getRect() const { return rect; }
  void setRect(const Rect& points);
  const Rect& getRectInPixels() const { return rectInPixels; }
  void setRectInPixels(const Rect& pixels);
  bool isRotated() const { return rotated; }
  void setRotated(bool value) { rotated = value; }

  // From the middle of the untrimmed picture to the middle of the region.
  const Vec2& getOffset() const { return offset; }
  void setOffset(const Vec2& points);
  const Vec2& getOffsetInPixels() const { return offsetInPixels; }
  void setOffsetInPixels(const Vec2& pixels);

  // The untrimmed size. Setting one unit leaves the other as it is.
  const Size& getOriginalSize() const { return originalSize; }
  void setOriginalSize(const Size& points) { originalSize = points; }
  const Size& getOriginalSizeInPixels() const { return originalSizeInPixels; }
  void setOriginalSizeInPixels(const Size& pixels) { originalSizeInPixels = pixels; }

 private:
  Rect rect, rectInPixels;
  Vec2 offset, offsetInPixels;
  Size originalSize, originalSizeInPixels;
  bool rotated = false;
  RefPtr<Texture2D> texture;
  std::string textureFilename;  // to load the texture from while there is none
};

}  // namespace engine
