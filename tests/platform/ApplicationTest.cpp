#include "engine/platform/Application.h"

#include <gtest/gtest.h>

#include "engine/platform/DirectorCaller.h"
#include "kit/drive.h"

using namespace engine;

namespace {

struct Game : Application {
  bool launches = true;
  bool applicationDidFinishLaunching() override { return launches; }
  void applicationDidEnterBackground() override {}
  void applicationWillEnterForeground() override {}
};

}  // namespace

TEST(Application, AnswersThePreferredLanguage) {
  const struct {
    const char* preferred;
    const char* code;
    LanguageType language;
  } cases[] = {{"zh-Hans", "zh", LanguageType::CHINESE},
               {"pt-BR", "pt", LanguageType::PORTUGUESE},
               {"pl", "pl", LanguageType::POLISH},
               {"sv", "sv", LanguageType::ENGLISH},
               {"fil-PH", "fi", LanguageType::ENGLISH}};
  Game game;
  for (const auto& each : cases) {
    kit::drive::setLanguages({each.preferred, "de"});
    EXPECT_EQ(game.getCurrentLanguageCode(), each.code);
    EXPECT_EQ(game.getCurrentLanguage(), each.language) << each.preferred;
  }
  kit::drive::setLanguages({});
}

TEST(Application, IntervalsBecomeWholeRefreshes) {
  Game game;
  const struct {
    double seconds;
    int refreshes;
  } cases[] = {{1.0 / 60, 1}, {1.0 / 30, 2}, {0.025, 1}, {0.25, 15}, {0, 0}};
  for (const auto& each : cases) {
    game.setAnimationInterval(each.seconds);
    EXPECT_EQ(DirectorCaller::getInstance()->getInterval(), each.refreshes) << each.seconds;
  }
  DirectorCaller::destroyInstance();
}
