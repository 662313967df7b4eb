// A picture that nodes are drawn into: begin(), visit the nodes, end(). It shows itself through a sprite, getSprite(),
// which other nodes may use as well. GL gets to work when the frame is drawn, in the order of the calls.
//   texture->beginWithClear(0, 0, 0, 0);
//   hero->visit();
//   texture->end();
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Node.h"

namespace engine {

class Sprite;
struct Viewpoint;

class RenderTexture : public Node {
 public:
  using SaveCallback = std::function<void(RenderTexture*, const std::string&)>;

  // In points. Null for a size or format that GL cannot draw into. Clipping nodes need the depth-stencil format
  // GL_DEPTH24_STENCIL8_OES; 0 is none.
  static RenderTexture* create(int width, int height);
  static RenderTexture* create(int width, int height, Texture2D::PixelFormat format);
  static RenderTexture* create(int width, int height, Texture2D::PixelFormat format, unsigned depthStencilFormat);
  RenderTexture();
  ~RenderTexture() override;
  bool initWithWidthAndHeight(int width, int height, Texture2D::PixelFormat format);
  bool initWithWidthAndHeight(int width, int height, Texture2D::PixelFormat format, unsigned depthStencilFormat);

  // ---- Drawing into it ----
  virtual void begin();
  virtual void end();
  virtual void beginWithClear(float r, float g, float b, float a);
  virtual void beginWithClear(float r, float g, float b, float a, float depth);
  virtual void beginWithClear(float r, float g, float b, float a, float depth, int stencil);
  virtual void beginWithClear(float r, float g, float b, float a, float depth, int stencil, unsigned flags);
  // Between begin and end, or by themselves.
  void clear(float r, float g, float b, float a);
  virtual void clearDepth(float depth);
  virtual void clearStencil(int stencil);

  // ---- Every frame anew: clears, and draws the children into the texture, not onto the screen ----
  bool isAutoDraw() const { return autoDraw; }
  void setAutoDraw(bool value) { autoDraw = value; }
  const Color4F& getClearColor() const { return clearValues.color; }
  void setClearColor(const Color4F& color) { clearValues.color = color; }
  float getClearDepth() const { return clearValues.depth; }
  void setClearDepth(float depth) { clearValues.depth = depth; }
  int getClearStencil() const { return clearValues.stencil; }
  void setClearStencil(int stencil) { clearValues.stencil = stencil; }
  unsigned getClearFlags() const { return clearValues.flags; }  // GL buffer bits; 0 clears nothing
  void setClearFlags(unsigned flags) { clearValues.flags = flags; }

  // ---- The picture ----
  Sprite* getSprite() const { return sprite; }
  void setSprite(Sprite* value);
  // As it is now, with the upper row first unless not flipped. The caller releases it. Null without a texture.
  Image* newImage(bool flip = true);
  // Writes the picture as it is at this place of the frame into the writable folder, then calls back with the full
  // path. PNG when the name holds ".png", else JPEG; the format named in the second form decides nothing.
  bool saveToFile(const std::string& filename, bool isRGBA = true, const SaveCallback& callback = nullptr);
  bool saveToFile(const std::string& filename, Image::Format format, bool isRGBA = true,
                  const SaveCallback& callback = nullptr);

  // ---- For pictures of a part of a larger scene ----
  void setKeepMatrix(bool keep) { keepMatrix = keep; }  // the projection stays that of the screen
  void setVirtualViewport(const Vec2& textureOrigin, const Rect& fullRect, const Rect& fullViewport);

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  struct ClearValues {
    unsigned flags = 0;
    Color4F color;
    float depth = 0;
    int stencil = 0;
  };
  struct Pass;
  void deleteBuffers();
  static void awaitEnd();
  static void endForgotten();
  void queueClear(const ClearValues& values);
  Viewpoint viewpoint() const;  // of what is drawn into it

  bool keepMatrix = false;
  Vec2 textureOrigin;
  Rect fullRect, fullViewport;  // points; pixels
  unsigned frameBuffer = 0;
  unsigned depthRenderBuffer = 0;  // 0: none
  RefPtr<Texture2D> texture;
  RefPtr<Sprite> sprite;
  ClearValues clearValues;
  bool autoDraw = false;
  bool visiting = false;                      // the sprite may hold this very node
  std::vector<std::unique_ptr<Pass>> passes;  // those that are not queued are free
  std::vector<Pass*> openPasses;              // begun, not ended
};

}  // namespace engine
