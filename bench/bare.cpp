// SIZE=1000 bare: the pile of boxes.lua in the rigid-body library alone. Its last line is the microseconds that this
// thread works for a step, the median of several runs.
#include <chipmunk/chipmunk.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <vector>

int main() {
  const int count = std::getenv("SIZE") ? std::atoi(std::getenv("SIZE")) : 1000, columns = count / 20;
  const double width = columns * 11 + 7;
  cpSpace* space = cpSpaceNew();
  cpSpaceSetGravity(space, {0, -98});
  const cpVect trough[] = {{0, 400}, {0, 0}, {width, 0}, {width, 400}};
  for (int i = 0; i < 3; ++i) {
    cpShape* wall = cpSegmentShapeNew(cpSpaceGetStaticBody(space), trough[i], trough[i + 1], 1);
    cpShapeSetFriction(cpSpaceAddShape(space, wall), 0.5);
  }
  for (int i = 0; i < count; ++i) {
    const int row = i / columns;
    cpBody* body = cpSpaceAddBody(space, cpBodyNew(10, cpMomentForBox(10, 10, 10)));
    cpBodySetPosition(body, {6.5 + i % columns * 11 + row % 2 * 5, 6.0 + row * 10});
    cpShapeSetFriction(cpSpaceAddShape(space, cpBoxShapeNew(body, 10, 10, 0)), 0.5);
  }

  for (int i = 0; i < 180; ++i) cpSpaceStep(space, 1.0 / 60);
  std::vector<double> times;
  while (times.size() < 9) {
    const std::clock_t start = std::clock();
    int steps = 0;
    for (; std::clock() - start < CLOCKS_PER_SEC / 10; ++steps) cpSpaceStep(space, 1.0 / 60);
    times.push_back(double(std::clock() - start) * 1e6 / CLOCKS_PER_SEC / steps);
  }
  std::ranges::sort(times);
  std::printf("%.0f\n", times[times.size() / 2]);
}
