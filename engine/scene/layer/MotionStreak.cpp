#include "engine/scene/layer/MotionStreak.h"

#include <algorithm>
#include <cfloat>

#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/LastingUpdate.h"

namespace engine {

namespace {

constexpr auto faded = [](MotionStreak* streak, const auto&... arguments) {
  return streak->initWithFade(arguments...);
};

float squaredDistance(const Vec2& a, const Vec2& b) { return (a - b).dot(a - b); }

}  // namespace

MotionStreak* MotionStreak::create(float fade, float minSeg, float stroke, const Color3B& color,
                                   const std::string& path) {
  return make<MotionStreak, faded>(fade, minSeg, stroke, color, path);
}
MotionStreak* MotionStreak::create(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture) {
  return make<MotionStreak, faded>(fade, minSeg, stroke, color, texture);
}
MotionStreak::MotionStreak() = default;
MotionStreak::~MotionStreak() = default;

bool MotionStreak::initWithFade(float fade, float newMinSeg, float newStroke, const Color3B& color,
                                const std::string& path) {
  return initWithFade(fade, newMinSeg, newStroke, color, Director::getInstance()->getTextureCache()->addImage(path));
}

bool MotionStreak::initWithFade(float fade, float newMinSeg, float newStroke, const Color3B& color,
                                Texture2D* newTexture) {
  if (!newTexture) {
    log("MotionStreak: expected a texture, got none");
    return false;
  }
  ignoreAnchorPointForPosition(true);
  head = {};
  startingPositionInitialized = false;
  fastMode = true;
  stroke = newStroke;
  float least = newMinSeg == -1 ? stroke / 5 : newMinSeg;
  minSeg = least * least;
  fadeDelta = fade > 0 ? 1 / fade : FLT_MAX;
  maxPoints = std::size_t(std::max(toInt(double(fade) * 60), 0)) + 2;
  reset();
  setTexture(newTexture);
  setColor(color);
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor"));
  scheduleUpdate();
  return true;
}

void MotionStreak::setTexture(Texture2D* value) { texture = value; }

void MotionStreak::setPosition(float x, float y) {
  startingPositionInitialized = true;
  head = {x, y};
}

void MotionStreak::reset() {
  points.clear();
  lives.clear();
  colors.clear();
  vertices.clear();
}

void MotionStreak::tintWithColor(const Color3B& color) {
  setColor(color);
  std::ranges::fill(colors, color);
}

// ---- Every frame ----

void MotionStreak::cleanup() {
  const LastingUpdate ribbon(this);
  Node::cleanup();
}

void MotionStreak::update(float delta) {
  if (!startingPositionInitialized) return;
  for (float& life : lives) life -= delta * fadeDelta;
  auto dead = std::ranges::find_if(lives, [](float life) { return life > 0; }) - lives.begin();
  lives.erase(lives.begin(), lives.begin() + dead);
  points.erase(points.begin(), points.begin() + dead);
  colors.erase(colors.begin(), colors.begin() + dead);
  vertices.erase(vertices.begin(), vertices.begin() + dead * 2);

  appendHead();
  if (!fastMode) vertexLineToPolygon(points.data(), stroke, vertices.data(), 0, unsigned(points.size()));
}

void MotionStreak::appendHead() {
  std::size_t count = points.size();
  if (count >= maxPoints) return;
  if (count > 0 && squaredDistance(points[count - 1], head) < minSeg) return;
  if (count > 1 && squaredDistance(points[count - 2], head) < 2 * minSeg) return;
  points.push_back(head);
  lives.push_back(1);
  colors.push_back(displayedColor);
  vertices.resize(points.size() * 2);
  if (!fastMode || count == 0) return;
  // The first point has a direction only now.
  unsigned first = count == 1 ? 0 : unsigned(count);
  vertexLineToPolygon(points.data(), stroke, vertices.data(), first, unsigned(count) + 1 - first);
}

void MotionStreak::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (points.size() < 2 || !texture) return;
  const BlendFunc& blend = drawnBlendFunc();
  const bool multiplied = blend != blendFunc;
  auto* quad = renderer->addQuads(globalZOrder, getGLProgramState(), texture, blend, int(points.size()) - 1, transform);
  if (!quad) return;
  auto vertex = [&](std::size_t point, std::size_t side) {
    PositionColorTexVertex result;
    const Vec2& place = vertices[point * 2 + side];
    transform.transformVector(place.x, place.y, 0, 1, &result.position);
    const float strength = multiplied ? lives[point] : 1;
    const Color3B& color = colors[point];
    result.color = {toByte(color.r * strength), toByte(color.g * strength), toByte(color.b * strength),
                    toByte(lives[point] * 255)};
    result.texCoords = {float(side), float(point) / float(points.size())};
    return result;
  };
  for (std::size_t i = 0; i + 1 < points.size(); ++i, ++quad)
    *quad = {vertex(i, 0), vertex(i, 1), vertex(i + 1, 0), vertex(i + 1, 1)};
}

}  // namespace engine
