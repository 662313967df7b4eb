#include "app/shell.h"

#include "app/LaunchConfig.h"
#include "engine/foundation/base/log.h"
#include "kit/classes.h"

void addShellMethods(const LaunchConfig& config) {
  kit::addClassMethod("AppController", "getPackageName",
                      [name = config.name](const auto&) { return kit::Plist{name}; });

  // There are no advertisements, leaderboards or sharing services on this device. The game goes on, as it does on a
  // phone without a network.
  for (const char* selector : {"showAds", "hideAds", "cacheInterstitial", "showInterstitial", "showGameCenter",
                               "submitLeaderboard1:", "submitLeaderboard2:", "sendImageContent:", "shareAction:"}) {
    kit::addClassMethod("AppController", selector, [selector](const auto&) {
      engine::log("AppController %s: not available on this device", selector);
      return std::nullopt;
    });
  }
}
