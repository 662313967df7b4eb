// A ribbon that follows a moving point and fades out: set its position every frame, to where the point is. The node
// itself stays where it is, so the ribbon lies in the space of its parent.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class MotionStreak : public Node, public TextureProtocol {
 public:
  // `fade`: the seconds that a point stays; `minSeg`: the least distance between two points, -1 for a fifth of the
  // stroke; `stroke`: the width. Null without a texture.
  static MotionStreak* create(float fade, float minSeg, float stroke, const Color3B& color, const std::string& path);
  static MotionStreak* create(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture);
  MotionStreak();
  ~MotionStreak() override;
  bool initWithFade(float fade, float minSeg, float stroke, const Color3B& color, const std::string& path);
  bool initWithFade(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture);

  void reset();                                 // the ribbon is gone; the next update begins a new one
  void tintWithColor(const Color3B& color);     // what there is already, too; setColor changes only what comes
  bool isFastMode() const { return fastMode; }  // computes each point once, when it comes
  void setFastMode(bool fast) { fastMode = fast; }
  // Nothing is drawn before the first position is known.
  bool isStartingPositionInitialized() const { return startingPositionInitialized; }
  void setStartingPositionInitialized(bool initialized) { startingPositionInitialized = initialized; }

  Texture2D* getTexture() const override { return texture; }
  void setTexture(Texture2D* value) override;
  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setBlendFunc(const BlendFunc& value) override { blendFunc = value; }

  // ---- The head of the ribbon ----
  using Node::setPosition;
  void setPosition(float x, float y) override;
  const Vec2& getPosition() const override { return head; }
  void getPosition(float* x, float* y) const override {
    *x = head.x;
    *y = head.y;
  }
  void setPositionX(float x) override { setPosition(x, head.y); }
  float getPositionX() const override { return head.x; }
  void setPositionY(float y) override { setPosition(head.x, y); }
  float getPositionY() const override { return head.y; }

  // ---- The ribbon has no opacity but that of its points' age ----
  std::uint8_t getOpacity() const override { return 0; }
  void setOpacity(std::uint8_t) override {}

  void cleanup() override;
  void update(float delta) override;
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  void appendHead();

  RefPtr<Texture2D> texture;
  BlendFunc blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
  Vec2 head;
  bool startingPositionInitialized = false;
  bool fastMode = true;
  float stroke = 0;
  float fadeDelta = 0;  // the part of its life that a point loses in a second
  float minSeg = 0;     // squared
  std::size_t maxPoints = 0;

  // The ribbon, its oldest point first.
  std::vector<Vec2> points;
  std::vector<float> lives;  // 1 down to 0
  std::vector<Color3B> colors;
  std::vector<Vec2> vertices;  // two for each point, to either side of it
};

}  // namespace engine
