/*
 * Tests a Configuration of its own, not the shared instance that a view fills in, so engine values
 * are present while each GL ability asked for is denied.
 */
#include "engine/director/Configuration.h"

#include <gtest/gtest.h>

#include "engine/foundation/base/RefPtr.h"

using namespace engine;

TEST(Configuration, KnowsTheEngineButNoAbilitiesBeforeThereIsAView) {
  auto configuration = RefPtr<Configuration>::adopt(new Configuration);
  configuration->init();
  EXPECT_FALSE(configuration->getValue("engine.version").asString().empty());
  EXPECT_EQ(60, configuration->getValue("engine.fps", Value(60)).asInt()) << "a key that is not there";
  EXPECT_FALSE(configuration->supportsNPOT());
  EXPECT_FALSE(configuration->checkForGLExtension(""));
}
