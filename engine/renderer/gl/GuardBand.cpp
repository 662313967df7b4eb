/*
 * Triples the viewport around its own middle and pushes a projection with x and y a third as
 * large, while the scissor test keeps drawing inside the old picture. The members copy GL's
 * viewport, scissor box and scissor test before the constructor's body changes them, and the
 * destructor writes them back. Because the projection goes on the director's stack, pushes made
 * while a band lives must be popped before it ends.
 */
#include "engine/renderer/gl/GuardBand.h"

#include <algorithm>
#include <cstdint>

#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

constexpr int widening = 3;                 // odd, so that the margins are whole pixels
// 16384 / 3 is 5461, so the widest viewport let through grows to 16383.
constexpr int furthest = 16384 / widening;  // of a viewport's numbers: the driver would cut larger ones short

bool hasRoom(const GL::Box& box) {
  return std::ranges::all_of(std::initializer_list<int>{box.x, box.y, box.width, box.height},
                             [](int number) { return number >= -furthest && number <= furthest; });
}

GL::Box overlap(const GL::Box& a, const GL::Box& b) {
  // The far edges are added in 64 bits because x + width may overflow an int. Boxes that lie apart
  // get length 0, not a negative one.
  const int x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  const auto length = [](std::int64_t from, std::int64_t to) { return int(std::max<std::int64_t>(to - from, 0)); };
  return {x, y, length(x, std::min(std::int64_t(a.x) + a.width, std::int64_t(b.x) + b.width)),
          length(y, std::min(std::int64_t(a.y) + a.height, std::int64_t(b.y) + b.height))};
}

}  // namespace

GuardBand::GuardBand(const GLProgram* program) {
  widened = Configuration::getInstance()->drawsInSoftware() && program && program->isBuiltin() && hasRoom(viewport);
  if (!widened) return;
  const auto [x, y, width, height] = viewport;
  // widening / 2 is 1 in whole numbers: 0, 0, 960, 640 becomes -960, -640, 2880, 1920.
  GL::viewport({x - width * (widening / 2), y - height * (widening / 2), width * widening, height * widening});
  GL::scissor(scissorEnabled ? overlap(scissor, viewport) : viewport);  // the bars beside the picture stay empty
  GL::setEnabled(GL_SCISSOR_TEST, true);

  Director* director = Director::getInstance();
  Mat4 projection = director->getMatrix(Director::MatrixStackType::PROJECTION);
  // Each step takes one column of four, and only its x and y rows shrink. Depth and w stay, or the
  // division by w would undo the change.
  for (int column = 0; column < 16; column += 4) {
    projection.m[column] /= widening;
    projection.m[column + 1] /= widening;
  }
  director->pushMatrix(Director::MatrixStackType::PROJECTION);
  director->loadMatrix(Director::MatrixStackType::PROJECTION, projection);
}

GuardBand::~GuardBand() {
  if (!widened) return;
  Director::getInstance()->popMatrix(Director::MatrixStackType::PROJECTION);
  GL::setEnabled(GL_SCISSOR_TEST, scissorEnabled);
  GL::scissor(scissor);
  GL::viewport(viewport);
}

}  // namespace engine
