// How one value of a bone changes over an animation: N numbers at each of some key times. 3 for a move or a scale,
// 4 for a rotation. Times are fractions of the animation; before the first key and after the last their values hold.
#pragma once
#include <algorithm>
#include <functional>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/Quaternion.h"

namespace engine {

enum class CurveInterpolation : unsigned { LINEAR, NEAREST, SLERP, CUSTOM };  // SLERP is for rotations only

template <int N>
class AnimationCurve : public Ref {
 public:
  using Interpolation = CurveInterpolation;
  using Evaluator = std::function<void(float time, float* result)>;

  static AnimationCurve* create(const float* times, const float* values, int count) {  // null without keys
    if (count < 1) return nullptr;
    auto* curve = autoreleased(new AnimationCurve);
    curve->times.assign(times, times + count);
    curve->values.assign(values, values + std::size_t(count) * N);
    return curve;
  }
  void setEvaluator(Evaluator function) { evaluator = std::move(function); }  // for CUSTOM

  void evaluate(float time, float* result, Interpolation mode) const {
    std::size_t low = 0, high = times.size() - 1;
    if (high == 0 || !(time >= times[low])) return copy(low, result);
    if (time >= times[high]) return copy(high, result);
    // The time stays between the two, at or after the one and before the other, also where keys are equal or unsorted.
    while (high - low > 1) {
      const std::size_t middle = (low + high) / 2;
      (times[middle] <= time ? low : high) = middle;
    }
    const float share = (time - times[low]) / (times[high] - times[low]);
    const float *from = &values[low * N], *to = &values[high * N];
    switch (mode) {
      case Interpolation::LINEAR:
        for (int i = 0; i < N; ++i) result[i] = from[i] + share * (to[i] - from[i]);
        break;
      case Interpolation::NEAREST:
        copy(share > 0.5f ? high : low, result);
        break;
      case Interpolation::SLERP:
        if constexpr (N == 4) {
          Quaternion turn;
          Quaternion::slerp({from[0], from[1], from[2], from[3]}, {to[0], to[1], to[2], to[3]}, share, &turn);
          std::ranges::copy(std::initializer_list<float>{turn.x, turn.y, turn.z, turn.w}, result);
        }
        break;
      case Interpolation::CUSTOM:
        if (evaluator) evaluator(time, result);
    }
  }

 private:
  AnimationCurve() = default;
  void copy(std::size_t key, float* result) const { std::copy_n(&values[key * N], N, result); }

  std::vector<float> times;   // one at least
  std::vector<float> values;  // N for each
  Evaluator evaluator;
};

}  // namespace engine
