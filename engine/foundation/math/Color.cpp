/*
 * Defines the named colours and blend factor pairs, and converts between byte and float colours by
 * the factor 255. The constants are built from compile-time values, so they are ready before
 * start-up code in other files reads them. The float table is written by hand, not derived from
 * the byte table, so a converted constant need not equal its namesake.
 */
#include "engine/foundation/math/Color.h"

#include <GLES2/gl2.h>

#include "engine/foundation/base/numbers.h"

namespace engine {

const Color3B Color3B::WHITE(255, 255, 255);
const Color3B Color3B::YELLOW(255, 255, 0);
const Color3B Color3B::GREEN(0, 255, 0);
const Color3B Color3B::BLUE(0, 0, 255);
const Color3B Color3B::RED(255, 0, 0);
const Color3B Color3B::MAGENTA(255, 0, 255);
const Color3B Color3B::BLACK(0, 0, 0);
const Color3B Color3B::ORANGE(255, 127, 0);
const Color3B Color3B::GRAY(166, 166, 166);

const Color4B Color4B::WHITE(255, 255, 255, 255);
const Color4B Color4B::YELLOW(255, 255, 0, 255);
const Color4B Color4B::GREEN(0, 255, 0, 255);
const Color4B Color4B::BLUE(0, 0, 255, 255);
const Color4B Color4B::RED(255, 0, 0, 255);
const Color4B Color4B::MAGENTA(255, 0, 255, 255);
const Color4B Color4B::BLACK(0, 0, 0, 255);
const Color4B Color4B::ORANGE(255, 127, 0, 255);
const Color4B Color4B::GRAY(166, 166, 166, 255);

const Color4F Color4F::WHITE(1, 1, 1, 1);
const Color4F Color4F::YELLOW(1, 1, 0, 1);
const Color4F Color4F::GREEN(0, 1, 0, 1);
const Color4F Color4F::BLUE(0, 0, 1, 1);
const Color4F Color4F::RED(1, 0, 0, 1);
const Color4F Color4F::MAGENTA(1, 0, 1, 1);
const Color4F Color4F::BLACK(0, 0, 0, 1);
const Color4F Color4F::ORANGE(1, 0.5f, 0, 1);
// 166 / 255 is about 0.651, so Color4F(Color4B::GRAY) is not equal to this; ORANGE differs
// likewise, 127 / 255 being about 0.498.
const Color4F Color4F::GRAY(0.65f, 0.65f, 0.65f, 1);

const BlendFunc BlendFunc::DISABLE = {GL_ONE, GL_ZERO};
// For colours already multiplied by their alpha: the source is added as it is, and the target
// alone is weakened.
const BlendFunc BlendFunc::ALPHA_PREMULTIPLIED = {GL_ONE, GL_ONE_MINUS_SRC_ALPHA};
const BlendFunc BlendFunc::ALPHA_NON_PREMULTIPLIED = {GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA};
const BlendFunc BlendFunc::ADDITIVE = {GL_SRC_ALPHA, GL_ONE};

// Alpha is dropped without being multiplied in.
Color3B::Color3B(const Color4B& color) : r(color.r), g(color.g), b(color.b) {}

Color4B::Color4B(const Color4F& color)
    : r(toByte(color.r * 255.0f)),
      g(toByte(color.g * 255.0f)),
      b(toByte(color.b * 255.0f)),
      a(toByte(color.a * 255.0f)) {}

// A colour without alpha counts as opaque.
Color4F::Color4F(const Color3B& color) : r(color.r / 255.0f), g(color.g / 255.0f), b(color.b / 255.0f), a(1) {}
Color4F::Color4F(const Color4B& color)
    : r(color.r / 255.0f), g(color.g / 255.0f), b(color.b / 255.0f), a(color.a / 255.0f) {}

}  // namespace engine
