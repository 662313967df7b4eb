// What a frame with many moving sprites costs, offscreen:
//   scripts/build release sprites && build/release/sprites [sprites] [frames]
// Compare two builds in one go; the machine is never quiet.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "bench/bench.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"

using namespace engine;

int main(int count, char** arguments) {
  const int sprites = count > 1 ? std::atoi(arguments[1]) : 10000, frames = count > 2 ? std::atoi(arguments[2]) : 300;

  BenchEngine bench;
  Director* director = bench.director;
  Scene* scene = bench.scene;
  const std::vector<Color4B> white(16 * 16, Color4B::WHITE);
  auto texture = new Texture2D;
  texture->initWithData(white.data(), 16 * 16 * 4, PixelFormat::RGBA8888, 16, 16);
  std::vector<Sprite*> all;
  for (int i = 0; i < sprites; ++i) {
    all.push_back(Sprite::createWithTexture(texture));
    scene->addChild(all.back());
  }
  texture->release();
  bench.start();

  double moving = 0, drawing = 0, start = milliseconds(CLOCK_MONOTONIC);
  for (int frame = 0; frame < frames; ++frame) {
    double before = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    for (int i = 0; i < sprites; ++i)
      all[std::size_t(i)]->setPosition({480 + 400 * std::sin(float(i + frame) * 0.01f), float((i * 7 + frame) % 640)});
    double moved = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    bench.frame();
    moving += moved - before;
    drawing += milliseconds(CLOCK_THREAD_CPUTIME_ID) - moved;
  }
  std::printf("%d sprites, %td draw calls: %.2f ms a frame; of the engine's own thread %.2f to move, %.2f to draw\n",
              sprites, director->getRenderer()->getBatchCount(), (milliseconds(CLOCK_MONOTONIC) - start) / frames,
              moving / frames, drawing / frames);
}
