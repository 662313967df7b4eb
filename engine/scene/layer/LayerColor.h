// A layer filled with one colour: a background, or a veil over what is behind it.
#pragma once
#include "engine/scene/core/TextureProtocol.h"
#include "engine/scene/layer/Layer.h"

namespace engine {

class LayerColor : public Layer, public BlendProtocol {
 public:
  // As large as the window, unless a size is given.
  static LayerColor* create();  // transparent
  static LayerColor* create(const Color4B& color);
  static LayerColor* create(const Color4B& color, float width, float height);
  LayerColor();
  ~LayerColor() override;
  bool init() override;
  bool initWithColor(const Color4B& color);
  bool initWithColor(const Color4B& color, float width, float height);
  std::string getDescription() const override;

  void changeWidth(float width);
  void changeHeight(float height);
  void changeWidthAndHeight(float width, float height);

  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setBlendFunc(const BlendFunc& value) override { blendFunc = value; }

  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void updateColor() override;

  Color4B squareColors[4];  // bottom left, bottom right, top left, top right

 private:
  BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
};

}  // namespace engine
