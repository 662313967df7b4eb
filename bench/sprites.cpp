// What a frame with many moving sprites costs, offscreen:
//   scripts/build release sprites && build/release/sprites [sprites] [frames]
// Compare two builds in one go; the machine is never quiet.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <memory>
#include <vector>

#include "engine/director/Director.h"
#include "engine/platform/Application.h"
#include "engine/platform/GLViewImpl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "kit/drive.h"

using namespace engine;

namespace {

struct BenchApplication : Application {
  bool applicationDidFinishLaunching() override { return false; }
  void applicationDidEnterBackground() override {}
  void applicationWillEnterForeground() override {}
};

// By the clock, or what this thread alone has worked: that hardly changes when the machine is busy.
double milliseconds(clockid_t clock) {
  timespec now;
  clock_gettime(clock, &now);
  return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}

}  // namespace

int main(int count, char** arguments) {
  const int sprites = count > 1 ? std::atoi(arguments[1]) : 10000, frames = count > 2 ? std::atoi(arguments[2]) : 300;

  auto application = std::make_unique<BenchApplication>();
  kit::drive::holdClock(1000);
  kit::drive::setScreen({960, 640});
  auto director = Director::getInstance();
  auto view = GLViewImpl::createWithRect("bench", {0, 0, 960, 640});
  director->setOpenGLView(view);
  view->setDesignResolutionSize(960, 640, ResolutionPolicy::SHOW_ALL);
  auto scene = Scene::create();
  const std::vector<Color4B> white(16 * 16, Color4B::WHITE);
  auto texture = new Texture2D;
  texture->initWithData(white.data(), 16 * 16 * 4, PixelFormat::RGBA8888, 16, 16);
  std::vector<Sprite*> all;
  for (int i = 0; i < sprites; ++i) {
    all.push_back(Sprite::createWithTexture(texture));
    scene->addChild(all.back());
  }
  texture->release();
  director->runWithScene(scene);
  kit::drive::turn();

  double moving = 0, drawing = 0, start = milliseconds(CLOCK_MONOTONIC);
  for (int frame = 0; frame < frames; ++frame) {
    double before = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    for (int i = 0; i < sprites; ++i)
      all[std::size_t(i)]->setPosition({480 + 400 * std::sin(float(i + frame) * 0.01f), float((i * 7 + frame) % 640)});
    double moved = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    kit::drive::advanceClock(1.0 / 60);
    kit::drive::turn();
    moving += moved - before;
    drawing += milliseconds(CLOCK_THREAD_CPUTIME_ID) - moved;
  }
  std::printf("%d sprites, %td draw calls: %.2f ms a frame; of the engine's own thread %.2f to move, %.2f to draw\n",
              sprites, director->getRenderer()->getBatchCount(), (milliseconds(CLOCK_MONOTONIC) - start) / frames,
              moving / frames, drawing / frames);
  director->end();
  kit::drive::turn();
}
