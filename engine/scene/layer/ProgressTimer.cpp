#include "engine/scene/layer/ProgressTimer.h"

#include <algorithm>
#include <cfloat>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/angles.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

namespace {

// The corners in the order in which the sweep passes them, beginning at twelve o'clock.
constexpr Vec2 clockwise[] = {{1, 1}, {1, 0}, {0, 0}, {0, 1}};
constexpr Vec2 counterclockwise[] = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};

constexpr std::uint16_t fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};
constexpr std::uint16_t strips[] = {0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7};

Vec2 between(const Vec2& a, const Vec2& b, const Vec2& part) {
  return {a.x * (1 - part.x) + b.x * part.x, a.y * (1 - part.y) + b.y * part.y};
}

}  // namespace

ProgressTimer* ProgressTimer::create(Sprite* sprite) {
  return make<ProgressTimer, &ProgressTimer::initWithSprite>(sprite);
}
ProgressTimer::ProgressTimer() = default;
ProgressTimer::~ProgressTimer() = default;

bool ProgressTimer::initWithSprite(Sprite* value) {
  if (!value) {
    log("ProgressTimer: expected a sprite, got none");
    return false;
  }
  percentage = 0;
  type = Type::RADIAL;
  reverseDirection = false;
  midpoint = {0.5f, 0.5f};
  barChangeRate = {1, 1};
  setAnchorPoint({0.5f, 0.5f});
  setSprite(value);
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor_noMVP"));
  return true;
}

// ---- Settings: type and sprite drop the shape until the percentage changes ----

void ProgressTimer::setPercentage(float value) {
  if (percentage == value) return;
  percentage = value > 0 ? std::min(value, 100.0f) : 0;  // 0 also for not-a-number
  updateShape();
}

void ProgressTimer::setType(Type value) {
  if (type == value) return;
  type = value;
  vertices.clear();
}

void ProgressTimer::setSprite(Sprite* value) {
  if (!value || sprite == value) return;
  sprite = value;
  setContentSize(sprite->getContentSize());
  vertices.clear();
}

void ProgressTimer::setReverseDirection(bool value) {
  if (reverseDirection == value) return;
  reverseDirection = value;
  updateShape();
}

void ProgressTimer::setMidpoint(const Vec2& point) {
  midpoint = {std::clamp(point.x, 0.0f, 1.0f), std::clamp(point.y, 0.0f, 1.0f)};
}

// ---- Colour ----

void ProgressTimer::setColor(const Color3B& color) {
  if (sprite) sprite->setColor(color);
  updateColor();
}

const Color3B& ProgressTimer::getColor() const { return sprite ? sprite->getColor() : Node::getColor(); }

void ProgressTimer::setOpacity(std::uint8_t opacity) {
  if (sprite) sprite->setOpacity(opacity);
  updateColor();
}

std::uint8_t ProgressTimer::getOpacity() const { return sprite ? sprite->getOpacity() : Node::getOpacity(); }

void ProgressTimer::updateColor() {
  if (!sprite || vertices.empty()) return;
  Color4B color = sprite->getQuad().topLeft.color;
  for (auto& vertex : vertices) vertex.color = color;
}

// ---- Shape ----

void ProgressTimer::updateShape() {
  vertices.clear();
  if (!sprite) return;
  if (type == Type::RADIAL) updateRadial();
  if (type == Type::BAR) updateBar();
  updateColor();
}

void ProgressTimer::addVertex(const Vec2& part) {
  PositionColorTexQuad quad = sprite->getQuad();
  const auto &low = quad.bottomLeft, &high = quad.topRight;
  Vec2 position = between({low.position.x, low.position.y}, {high.position.x, high.position.y}, part);
  Vec2 picture = sprite->isTextureRectRotated() ? Vec2(part.y, part.x) : part;
  Vec2 texture = between({low.texCoords.u, low.texCoords.v}, {high.texCoords.u, high.texCoords.v}, picture);
  vertices.push_back({Vec3(position.x, position.y, 0), Color4B(), Tex2F{texture.x, texture.y}});
}

// The midpoint, twelve o'clock, the corners that the hand has passed, and where it points at.
void ProgressTimer::updateRadial() {
  const Vec2* corners = reverseDirection ? counterclockwise : clockwise;
  float part = percentage / 100;
  Vec2 top(midpoint.x, 1), hit = top;
  int passed = part == 1 ? 4 : 0;
  if (part > 0 && part < 1) {
    Vec2 hand = top.rotateByAngle(midpoint, 2 * pi * (reverseDirection ? part : 1 - part));
    float nearest = FLT_MAX;
    for (int i = 0; i <= 4; ++i) {  // the sides as they are passed; the first and the last are the halves of the top
      Vec2 from = i == 4 ? top : corners[i], to = i == 0 ? top : corners[(i + 3) % 4];
      float alongSide = 0, alongHand = 0;
      if (!Vec2::isLineIntersect(from, to, midpoint, hand, &alongSide, &alongHand)) continue;
      if ((i == 0 || i == 4) && !(alongSide >= 0 && alongSide <= 1)) continue;
      if (alongHand < 0 || alongHand >= nearest) continue;
      nearest = alongHand;
      passed = i;
    }
    if (nearest < FLT_MAX) hit = midpoint + (hand - midpoint) * nearest;
  }
  addVertex(midpoint);
  addVertex(top);
  for (int i = 0; i < passed; ++i) addVertex(corners[i]);
  addVertex(hit);
}

// The bar, or in reverse what is beside it.
void ProgressTimer::updateBar() {
  float part = percentage / 100;
  Vec2 half((1 - barChangeRate.x + part * barChangeRate.x) / 2, (1 - barChangeRate.y + part * barChangeRate.y) / 2);
  Vec2 low = midpoint - half, high = midpoint + half;
  for (float Vec2::*axis : {&Vec2::x, &Vec2::y}) {  // a bar that begins at an edge grows away from it
    if (low.*axis < 0) {
      high.*axis -= low.*axis;
      low.*axis = 0;
    }
    if (high.*axis > 1) {
      low.*axis -= high.*axis - 1;
      high.*axis = 1;
    }
  }
  if (reverseDirection) {
    addVertex({0, 1});
    addVertex({0, 0});
  }
  addVertex({low.x, high.y});
  addVertex(low);
  addVertex(high);
  addVertex({high.x, low.y});
  if (reverseDirection) {
    addVertex({1, 1});
    addVertex({1, 0});
  }
}

void ProgressTimer::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (vertices.empty() || !sprite || !sprite->getTexture()) return;
  auto count = std::ptrdiff_t(vertices.size());
  bool radial = type == Type::RADIAL;
  command.init(globalZOrder, sprite->getTexture()->getName(), getGLProgramState(), sprite->getBlendFunc(),
               {.vertices = vertices.data(),
                .indices = radial ? fan : strips,
                .vertexCount = count,
                .indexCount = radial ? (count - 2) * 3 : count / 4 * 6},
               transform);
  renderer->addCommand(&command);
}

}  // namespace engine
