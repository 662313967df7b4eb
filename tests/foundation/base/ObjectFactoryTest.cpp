#include "engine/foundation/base/ObjectFactory.h"

#include <gtest/gtest.h>

#include "engine/foundation/base/Ref.h"

using namespace engine;

TEST(ObjectFactory, FirstRegistrationOfANameStaysAndAskingForOneDoesNotTakeIt) {
  struct Thing : Ref {
    Thing() = default;
  } first, second;
  ObjectFactory* factory = ObjectFactory::getInstance();
  EXPECT_EQ(factory->createObject("FactoryThing"), nullptr);
  ObjectFactory::TInfo one("FactoryThing", [&]() -> Ref* { return &first; });
  ObjectFactory::TInfo two("FactoryThing", [&]() -> Ref* { return &second; });
  EXPECT_EQ(factory->createObject("FactoryThing"), &first);
}
