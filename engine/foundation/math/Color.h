// Colours in bytes (Color3B, Color4B) and in floats from 0 to 1 (Color4F), and the pair of blend factors.
#pragma once
#include <cstdint>

namespace engine {

// Holds colours as plain values in three forms, with conversions between them, and pairs of blend
// factors. Color4B and Color4F are declared ahead because constructors take a form that is defined
// further down. Conversions are explicit, so a change of precision or a lost alpha shows at the
// call. Equality compares field by field without tolerance, also for floats.
struct Color4B;
struct Color4F;

struct Color3B {
  std::uint8_t r = 0, g = 0, b = 0;
  static const Color3B WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;

  constexpr Color3B() = default;
  constexpr Color3B(std::uint8_t r, std::uint8_t g, std::uint8_t b) : r(r), g(g), b(b) {}
  explicit Color3B(const Color4B& color);
  constexpr bool operator==(const Color3B&) const = default;
};

struct Color4B {
  // The default is transparent black and so differs from BLACK, whose alpha is 255.
  std::uint8_t r = 0, g = 0, b = 0, a = 0;
  static const Color4B WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;

  constexpr Color4B() = default;
  constexpr Color4B(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a) : r(r), g(g), b(b), a(a) {}
  explicit constexpr Color4B(const Color3B& color) : r(color.r), g(color.g), b(color.b), a(255) {}
  explicit Color4B(const Color4F& color);  // cut, not rounded
  constexpr bool operator==(const Color4B&) const = default;
};

struct Color4F {
  float r = 0, g = 0, b = 0, a = 0;
  static const Color4F WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;

  constexpr Color4F() = default;
  constexpr Color4F(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
  explicit Color4F(const Color3B& color);
  explicit Color4F(const Color4B& color);
  constexpr bool operator==(const Color4F&) const = default;
};

struct BlendFunc {
  std::uint32_t src, dst;  // GL blend factors
  static const BlendFunc DISABLE, ALPHA_PREMULTIPLIED, ALPHA_NON_PREMULTIPLIED, ADDITIVE;
  // The flag tells whether the colour channels already contain alpha; the wrong choice would
  // multiply it in twice or not at all.
  static const BlendFunc& alpha(bool premultiplied) {
    return premultiplied ? ALPHA_PREMULTIPLIED : ALPHA_NON_PREMULTIPLIED;
  }
  constexpr bool operator==(const BlendFunc&) const = default;
};

}  // namespace engine
