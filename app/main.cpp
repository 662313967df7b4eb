// Plays a game: see LaunchConfig.cpp for the command line.
#include "app/AppDelegate.h"
#include "engine/debug/capture.h"
#include "engine/director/Director.h"
#include "kit/app.h"
#include "kit/drive.h"
#include "kit/files.h"
#include "kit/surface.h"

namespace {

class Player : public kit::AppEvents {
 public:
  explicit Player(LaunchConfig config) : config(config), delegate(std::move(config)) {}

  bool didFinishLaunching() override {
    engine::Director::whenEnded([this] { ended = true, kit::quit(); });
    delegate.run();
    return delegate.hasStarted();
  }
  void willResignActive() override { engine::Director::getInstance()->pause(); }
  void didBecomeActive() override { engine::Director::getInstance()->resume(); }
  void didEnterBackground() override { delegate.applicationDidEnterBackground(); }
  void willEnterForeground() override { delegate.applicationWillEnterForeground(); }
  void didReceiveMemoryWarning() override { engine::Director::getInstance()->purgeCachedData(); }

  int playFrames() {
    if (config.step) kit::drive::holdClock();
    if (!didFinishLaunching()) return 1;
    for (int frame = 1; frame <= *config.frames && !ended; ++frame) {
      if (config.step) kit::drive::advanceClock(*config.step);
      if (frame == *config.frames && !config.capture.empty()) engine::utils::captureScreen({}, config.capture);
      kit::drive::turn();
    }
    return 0;
  }

 private:
  const LaunchConfig config;
  AppDelegate delegate;
  bool ended = false;
};

}  // namespace

int main(int count, char** arguments) {
  const auto config = LaunchConfig::read(count, arguments);
  if (!config) return 2;
  kit::openBundle(config->folder, config->name);
  kit::setScreenSize({config->size.width, config->size.height});
  Player player(*config);
  return config->frames ? player.playFrames() : kit::runApplication(player);
}
