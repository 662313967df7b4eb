/*
 * Sets up ready-made particle systems from a table, whose rows hold a particle count, a place in
 * the window and the settings. The constructor's index picks the row, and init passes the row's
 * count on to initWithTotalParticles. That copies the settings, works out what depends on the
 * window and the count, places the node and gives it a soft spot as its texture. The rows are
 * constant and shared, so a system adjusts only its own copy.
 */
#include "engine/content2d/particles/ParticlePresets.h"

#include <algorithm>
#include <cmath>

#include "engine/director/Director.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

// One row of the table. y and above are added up: 0 and 60 put the node 60 points above the bottom
// of the window, 1 and 10 put it 10 points above the top.
struct ParticlePreset {
  int count;                  // of particles, unless told otherwise
  float y, above;             // the node's place: a part of the window's height, and points above it; x is the middle
  bool wide;                  // particles are born over the window's whole width
  bool additive;              // lights up what is behind
  ParticleSettings settings;  // emission rate 0: so that the system is just filled
};

namespace {

// No real size is negative, so -1 can stand as a mark. Every row uses it for its end size.
constexpr Varied keepsSize = {-1, 0};
// Black adds nothing in additive blending, so a particle that ends in it fades away. Grey with
// greyVariance lets each colour channel fall anywhere from 0 to 1, while alpha stays at 1.
constexpr Color4F black(0, 0, 0, 1), grey(0.5f, 0.5f, 0.5f, 1), greyVariance(0.5f, 0.5f, 0.5f, 0);

// A row for the node, then the settings.
// clang-format off
const ParticlePreset presets[] = {
    // Fire
    {250, 0, 60, false, true,
     {.duration = -1, .positionVariance = {40, 20}, .life = {3, 0.25f}, .angle = {90, 10}, .startSize = {54, 10},
      .endSize = keepsSize, .startColor = {0.76f, 0.25f, 0.12f, 1}, .endColor = black, .speed = {60, 20}}},
    // Fireworks
    {1500, 0.5f, 0, false, false,
     {.duration = -1, .life = {3.5f, 1}, .angle = {90, 20}, .startSize = {8, 2}, .endSize = keepsSize,
      .startColor = grey, .startColorVariance = {0.5f, 0.5f, 0.5f, 0.1f}, .endColor = {0.1f, 0.1f, 0.1f, 0.2f},
      .endColorVariance = {0.1f, 0.1f, 0.1f, 0.2f}, .gravity = {0, -90}, .speed = {180, 50}}},
    // Sun
    {350, 0.5f, 0, false, true,
     {.duration = -1, .life = {1, 0.5f}, .angle = {90, 360}, .startSize = {30, 10}, .endSize = keepsSize,
      .startColor = {0.76f, 0.25f, 0.12f, 1}, .endColor = black, .speed = {20, 5}}},
    // Galaxy
    {200, 0.5f, 0, false, true,
     {.duration = -1, .life = {4, 1}, .angle = {90, 360}, .startSize = {37, 10}, .endSize = keepsSize,
      .startColor = {0.12f, 0.25f, 0.76f, 1}, .endColor = black, .speed = {60, 10}, .tangentialAccel = {80, 0},
      .radialAccel = {-80, 0}}},
    // Flower
    {250, 0.5f, 0, false, true,
     {.duration = -1, .life = {4, 1}, .angle = {90, 360}, .startSize = {30, 10}, .endSize = keepsSize,
      .startColor = grey, .startColorVariance = {0.5f, 0.5f, 0.5f, 0.5f}, .endColor = black, .speed = {80, 10},
      .tangentialAccel = {15, 0}, .radialAccel = {-60, 0}}},
    // Meteor
    {150, 0.5f, 0, false, true,
     {.duration = -1, .life = {2, 1}, .angle = {90, 360}, .startSize = {60, 10}, .endSize = keepsSize,
      .startColor = {0.2f, 0.4f, 0.7f, 1}, .startColorVariance = {0, 0, 0.2f, 0.1f}, .endColor = black,
      .gravity = {-200, 200}, .speed = {15, 5}}},
    // Spiral
    {500, 0.5f, 0, false, false,
     {.duration = -1, .life = {12, 0}, .angle = {90, 0}, .startSize = {20, 0}, .endSize = keepsSize,
      .startColor = grey, .startColorVariance = greyVariance, .endColor = grey, .endColorVariance = greyVariance,
      .speed = {150, 0}, .tangentialAccel = {45, 0}, .radialAccel = {-380, 0}}},
    // Explosion
    {700, 0.5f, 0, false, false,
     {.duration = 0.1f, .life = {5, 2}, .angle = {90, 360}, .startSize = {15, 10}, .endSize = keepsSize,
      .startColor = {0.7f, 0.1f, 0.2f, 1}, .startColorVariance = greyVariance, .endColor = {0.5f, 0.5f, 0.5f, 0},
      .endColorVariance = greyVariance, .speed = {70, 40}}},
    // Smoke
    {200, 0, 0, false, false,
     {.duration = -1, .positionVariance = {20, 0}, .life = {4, 1}, .angle = {90, 5}, .startSize = {60, 10},
      .endSize = keepsSize, .startColor = {0.8f, 0.8f, 0.8f, 1}, .startColorVariance = {0.02f, 0.02f, 0.02f, 0},
      .endColor = black, .speed = {25, 10}}},
    // Snow
    {700, 1, 10, true, false,
     {.duration = -1, .emissionRate = 10, .life = {45, 15}, .angle = {-90, 5}, .startSize = {10, 5},
      .endSize = keepsSize, .startColor = {1, 1, 1, 1}, .endColor = {1, 1, 1, 0}, .gravity = {0, -1}, .speed = {5, 1},
      .tangentialAccel = {0, 1}, .radialAccel = {0, 1}}},
    // Rain
    {1000, 1, 0, true, false,
     {.duration = -1, .emissionRate = 20, .life = {4.5f, 0}, .angle = {-90, 5}, .startSize = {4, 2},
      .endSize = keepsSize, .startColor = {0.7f, 0.8f, 1, 1}, .endColor = {0.7f, 0.8f, 1, 0.5f}, .gravity = {10, -10},
      .speed = {130, 30}, .tangentialAccel = {0, 1}, .radialAccel = {0, 1}}},
};
// clang-format on
constexpr int sun = 2;

// A soft white spot of 32 by 32 pixels, brightest at (15, 15).
Texture2D* getDefaultParticleTexture() {
  static const std::string key = "/__firePngData";
  TextureCache* cache = Director::getInstance()->getTextureCache();
  // The pixels are computed only when the cache doesn't hold the texture, so the systems share
  // one.
  if (Texture2D* texture = cache->getTextureForKey(key)) return texture;
  constexpr int side = 32, middle = 15;
  // The index is the distance in whole pixels, at most 15. Blending also reads the entry after it,
  // which is why there are 17 entries, with a second 0 at the end.
  constexpr float alphaByDistance[] = {255, 244, 230, 213, 194, 175, 155, 136, 119, 100, 80, 61, 42, 25, 11, 0, 0};
  std::uint8_t pixels[side * side * 4];
  for (int i = 0; i < side * side; ++i) {
    // The far corner (31, 31) is about 22.6 pixels away. Capped at 15, it gets the value 0 and
    // doesn't read past the table.
    const float distance = std::min(std::hypot(float(i % side - middle), float(i / side - middle)), float(middle));
    const float *alpha = alphaByDistance + int(distance), between = distance - std::floor(distance);
    // The value is blended between two neighbouring entries. Pixel (16, 16) is about 1.41 away, so
    // it lies between 244 and 230 and becomes 238. All four channels get it, which makes the spot
    // white already multiplied by its alpha.
    std::fill_n(pixels + i * 4, 4, std::uint8_t(std::lround(alpha[0] + (alpha[1] - alpha[0]) * between)));
  }
  auto image = RefPtr<Image>::adopt(new Image);
  image->initWithRawData(pixels, sizeof pixels, side, side, 8, true);
  return cache->addImage(image, key);
}

}  // namespace

// The index must name a row, from 0 to 10. preset refers to that row itself, which lets
// initWithTotalParticles recognise the sun by its address.
ParticlePresetSystem::ParticlePresetSystem(int index) : preset(presets[index]) {}
ParticlePresetSystem::~ParticlePresetSystem() = default;

bool ParticlePresetSystem::init() { return initWithTotalParticles(preset.count); }

// The count may differ from the row's, and a computed emission rate follows the count given here.
bool ParticlePresetSystem::initWithTotalParticles(int count) {
  if (!ParticleSystemQuad::initWithTotalParticles(count)) return false;
  // Additive before the texture comes, the sun's colours stay as they are; the others' are multiplied by their alpha.
  const bool blendsFirst = &preset == &presets[sun];
  if (blendsFirst) setBlendAdditive(true);

  // Copied once the base class is initialised and before the steps below, which change single
  // fields of the copy.
  settings = preset.settings;
  const Size& window = Director::getInstance()->getWinSize();
  // The variance reaches to both sides of the middle, so half the width is enough: 480 each way in
  // a window 960 wide.
  if (preset.wide) settings.positionVariance.x = window.width / 2;
  // Emits all particles within the duration, or within one average life if the system has no end.
  // Fire gets 250 / 3, about 83 a second, so that new particles replace those that die; the
  // explosion gets 700 / 0.1, or 7000 a second. Snow and rain keep the rates of their rows.
  if (settings.emissionRate == 0)
    settings.emissionRate = float(count) / (settings.duration > 0 ? settings.duration : settings.life.value);
  // In a window of 960 by 640, fire stands at (480, 60) and snow at (480, 650), just out of sight.
  setPosition(window.width / 2, window.height * preset.y + preset.above);

  // Without the spot the system is still initialised, with whatever texture the base class left
  // it.
  if (Texture2D* spot = getDefaultParticleTexture()) setTexture(spot);
  if (!blendsFirst) setBlendAdditive(preset.additive);
  return true;
}

}  // namespace engine
