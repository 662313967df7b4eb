// One animation of a skeleton file: timelines that move a skeleton towards the pose of a time. It keeps no state;
// AnimationState plays it.
#pragma once
#include <string>
#include <vector>

#include "kit/skeleton/Timeline.h"

namespace kit::skeleton {

struct Attachment;
class Skeleton;

struct Event {
  std::string name;
  int intValue = 0;
  float floatValue = 0;
  std::string stringValue;
};

struct Shifts {  // x and y in turn, for the points of a mesh; those outside `numbers` are 0
  std::size_t offset = 0;
  std::vector<float> numbers;

  float number(std::size_t i) const { return i >= offset && i - offset < numbers.size() ? numbers[i - offset] : 0; }
  Point operator[](std::size_t point) const { return {number(2 * point), number(2 * point + 1)}; }
};

struct Deformation : Timeline<Shifts> {
  const Attachment* mesh;
};

struct Animation {
  // What no timeline touches stays as it is. `begunAnew`: a loop has passed its end since it was last applied.
  void apply(Skeleton& skeleton, float time, float weight, bool begunAnew) const;

  std::string name;
  float duration = 0;

  // No timeline in these lists is empty.
  std::vector<Timeline<float>> rotations;
  std::vector<Timeline<Point>> translations, scales;
  std::vector<Timeline<bool>> flipsX, flipsY;
  std::vector<Timeline<Color>> colors;
  std::vector<Timeline<int>> attachments;  // keys, as in Attachment
  std::vector<Timeline<Pull>> pulls;
  std::vector<Deformation> deformations;

  Timeline<std::vector<int>> drawOrders;
  Timeline<Event> events;
};

}  // namespace kit::skeleton
