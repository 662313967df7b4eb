// Shows a part of a sprite, from 0 to 100 percent: as a hand that sweeps around a midpoint, or as a bar that grows.
// The progress actions run on it.
#pragma once
#include <vector>

#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/queue/TrianglesCommand.h"
#include "engine/scene/core/Node.h"

namespace engine {

class Sprite;

class ProgressTimer : public Node {
 public:
  enum class Type { RADIAL, BAR };

  static ProgressTimer* create(Sprite* sprite);  // null without a sprite
  ProgressTimer();
  ~ProgressTimer() override;
  bool initWithSprite(Sprite* sprite);

  float getPercentage() const { return percentage; }
  void setPercentage(float value);
  Type getType() const { return type; }
  void setType(Type value);
  Sprite* getSprite() const { return sprite; }
  void setSprite(Sprite* value);
  // Counter-clockwise, or the rest of the bar.
  bool isReverseDirection() const { return reverseDirection; }
  void setReverseDirection(bool value);
  void setReverseProgress(bool value) { setReverseDirection(value); }

  // In parts of the sprite: the middle of the sweep, or where the bar grows from.
  const Vec2& getMidpoint() const { return midpoint; }
  void setMidpoint(const Vec2& point);
  // How much of the bar's width and height follows the percentage: (1, 0) grows to the side.
  const Vec2& getBarChangeRate() const { return barChangeRate; }
  void setBarChangeRate(const Vec2& rate) { barChangeRate = rate; }

  // ---- Those of the sprite ----
  void setColor(const Color3B& color) override;
  const Color3B& getColor() const override;
  void setOpacity(std::uint8_t opacity) override;
  std::uint8_t getOpacity() const override;

  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void updateColor() override;

 private:
  void updateShape();
  void updateRadial();
  void updateBar();
  void addVertex(const Vec2& part);  // at a point of the sprite, (0, 0) to (1, 1)

  Type type = Type::RADIAL;
  Vec2 midpoint{0.5f, 0.5f};
  Vec2 barChangeRate{1, 1};
  float percentage = 0;
  RefPtr<Sprite> sprite;
  bool reverseDirection = false;
  std::vector<PositionColorTexVertex> vertices;  // radial: a fan; bar: strips of four; empty until the shape is made
  TrianglesCommand command;
};

}  // namespace engine
