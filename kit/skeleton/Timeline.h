// The keys of one value of a skeleton, and the curves that lead from each to the next.
#pragma once
#include <algorithm>
#include <optional>
#include <vector>

#include "kit/skeleton/values.h"

namespace kit::skeleton {

class Curve {  // linear, unless it comes from one of the two functions
 public:
  static Curve stepped();
  static Curve bezier(Point first, Point second);  // the inner control points
  float wayAt(float fraction) const;               // of the time; the way may leave 0 to 1

 private:
  std::vector<Point> ends;  // of straight pieces that start at 0, 0; x is time and y is way
};

template <class Value>
struct Timeline {
  struct Key {
    float time;
    Value value;
    Curve curve;  // to the next key
  };
  struct Moment {
    const Value& from;  // of the last key at or before the time
    const Value& to;
    float way;
  };

  auto firstAfter(float time) const { return std::ranges::upper_bound(keys, time, {}, &Key::time); }

  std::optional<Moment> at(float time) const {  // nothing before the first key
    const auto next = firstAfter(time);
    if (next == keys.begin()) return {};
    const Key& key = next[-1];
    if (next == keys.end()) return Moment{key.value, key.value, 0};
    return Moment{key.value, next->value, key.curve.wayAt((time - key.time) / (next->time - key.time))};
  }

  int target = 0;         // the number of its bone, slot or constraint
  std::vector<Key> keys;  // in the order of time, none before 0
};

}  // namespace kit::skeleton
