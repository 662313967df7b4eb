// A layer whose colour goes over from one to another, from the top to the bottom unless a vector says otherwise. The
// start colour is the node's own.
#pragma once
#include "engine/scene/layer/LayerColor.h"

namespace engine {

class LayerGradient : public LayerColor {
 public:
  static LayerGradient* create();
  static LayerGradient* create(const Color4B& start, const Color4B& end);
  static LayerGradient* create(const Color4B& start, const Color4B& end, const Vec2& vector);
  LayerGradient();
  ~LayerGradient() override;
  bool init() override;
  bool initWithColor(const Color4B& start, const Color4B& end);
  bool initWithColor(const Color4B& start, const Color4B& end, const Vec2& vector);
  std::string getDescription() const override;

  const Color3B& getStartColor() const { return realColor; }
  void setStartColor(const Color3B& color) { setColor(color); }
  const Color3B& getEndColor() const { return endColor; }
  void setEndColor(const Color3B& color);
  std::uint8_t getStartOpacity() const { return startOpacity; }
  void setStartOpacity(std::uint8_t opacity);
  std::uint8_t getEndOpacity() const { return endOpacity; }
  void setEndOpacity(std::uint8_t opacity);
  const Vec2& getVector() const { return alongVector; }
  void setVector(const Vec2& vector);  // of length 0: the start colour alone
  // Whether two corners get exactly the two colours, whatever the direction.
  bool isCompressedInterpolation() const { return compressedInterpolation; }
  void setCompressedInterpolation(bool compressed);

 protected:
  void updateColor() override;

 private:
  Color3B endColor;
  std::uint8_t startOpacity = 255, endOpacity = 255;
  Vec2 alongVector{0, -1};
  bool compressedInterpolation = true;
};

}  // namespace engine
