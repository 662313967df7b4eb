#include "app/Player.h"

#include "app/AppDelegate.h"
#include "engine/debug/capture.h"
#include "engine/director/Director.h"
#include "kit/app.h"
#include "kit/defaults.h"
#include "kit/drive.h"
#include "kit/files.h"
#include "kit/surface.h"

using engine::Director;

namespace {

class Player : public kit::AppEvents {
 public:
  explicit Player(const LaunchConfig& config) : delegate(config) {}

  bool didFinishLaunching() override {
    delegate.initGLContextAttrs();
    delegate.run();
    return delegate.hasStarted();
  }
  void willResignActive() override { Director::getInstance()->pause(); }
  void didBecomeActive() override { Director::getInstance()->resume(); }
  void didEnterBackground() override { delegate.applicationDidEnterBackground(); }
  void willEnterForeground() override { delegate.applicationWillEnterForeground(); }
  void didReceiveMemoryWarning() override { Director::getInstance()->purgeCachedData(); }

 private:
  AppDelegate delegate;
};

// Frame after frame without waiting, as a person's device would never do it.
int playFrames(Player& player, const LaunchConfig& config) {
  if (config.step) kit::drive::holdClock();
  const bool started = player.didFinishLaunching();
  if (started) kit::drive::turn();  // the first frame has no length yet, and draws nothing
  for (int frame = 1; started && frame <= *config.frames && Director::hasInstance(); ++frame) {
    if (config.step) kit::drive::advanceClock(*config.step);
    if (frame == *config.frames && !config.capture.empty()) engine::utils::captureScreen({}, config.capture);
    kit::drive::turn();
    if (config.frameDone) config.frameDone();
  }
  if (Director::hasInstance()) {
    Director::getInstance()->end();
    Director::getInstance()->mainLoop();
  }
  kit::Defaults::standard().synchronize();
  if (config.step) kit::drive::releaseClock();
  return started ? 0 : 1;
}

}  // namespace

int play(const LaunchConfig& config) {
  kit::openBundle(config.folder, config.name);
  kit::setScreenSize({config.size.width, config.size.height});
  Player player(config);
  return config.frames ? playFrames(player, config) : kit::runApplication(player);
}
