// The engine offscreen at 960 x 640 points, for programs that measure it.
#pragma once
#include <ctime>

#include "engine/director/Director.h"
#include "engine/platform/Application.h"
#include "engine/platform/GLViewImpl.h"
#include "engine/scene/core/Scene.h"
#include "kit/drive.h"

// By the clock, or what this thread alone has worked: that hardly changes when the machine is busy.
inline double milliseconds(clockid_t clock) {
  timespec now;
  clock_gettime(clock, &now);
  return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}

class BenchEngine {
 public:
  BenchEngine() {
    kit::drive::holdClock(1000);
    kit::drive::setScreen({960, 640});
    director = engine::Director::getInstance();
    auto view = engine::GLViewImpl::createWithRect("bench", {0, 0, 960, 640});
    director->setOpenGLView(view);
    view->setDesignResolutionSize(960, 640, ResolutionPolicy::SHOW_ALL);
    scene = engine::Scene::create();
  }
  ~BenchEngine() {
    director->end();
    kit::drive::turn();
  }
  void start() {
    director->runWithScene(scene);
    kit::drive::turn();
  }
  void frame() {
    kit::drive::advanceClock(1.0 / 60);
    kit::drive::turn();
  }

 private:
  struct BenchApplication : engine::Application {
    bool applicationDidFinishLaunching() override { return false; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}
  };
  BenchApplication application;

 public:
  engine::Director* director;
  engine::Scene* scene;  // running once start() was called
};
