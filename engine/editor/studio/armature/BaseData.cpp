#include "engine/editor/studio/armature/BaseData.h"

#include <numbers>

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/math/angles.h"

using namespace engine;

namespace studio {

BaseData* BaseData::create() { return autoreleased(new BaseData); }

void BaseData::copy(const BaseData* source) { Pose::operator=(*source); }

void BaseData::subtract(const BaseData* from, const BaseData* to, bool limit) {
  for (auto field : {&Pose::x, &Pose::y, &Pose::skewX, &Pose::skewY, &Pose::scaleX, &Pose::scaleY})
    this->*field = to->*field - from->*field;

  // Once set, the flag stays: the way back from a colour to none has to be drawn as well.
  isUseColorInfo = isUseColorInfo || from->isUseColorInfo || to->isUseColorInfo;
  for (auto field : {&Pose::a, &Pose::r, &Pose::g, &Pose::b})
    this->*field = isUseColorInfo ? toInt(double(to->*field) - from->*field) : 0;

  if (limit)
    for (float* skew : {&skewX, &skewY}) {
      if (*skew > std::numbers::pi) *skew -= 2 * pi;
      if (*skew < -std::numbers::pi) *skew += 2 * pi;
    }

  const double turns = 2 * std::numbers::pi * to->tweenRotate;
  skewX = float(skewX + turns);
  skewY = float(skewY - turns);
}

void BaseData::setColor(const Color4B& color) {
  r = color.r;
  g = color.g;
  b = color.b;
  a = color.a;
}

Color4B BaseData::getColor() const { return {std::uint8_t(r), std::uint8_t(g), std::uint8_t(b), std::uint8_t(a)}; }

}  // namespace studio
