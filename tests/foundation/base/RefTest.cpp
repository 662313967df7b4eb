#include "engine/foundation/base/Ref.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/foundation/base/Map.h"
#include "engine/foundation/base/PoolManager.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"

using namespace engine;

namespace {

int alive = 0;

struct Thing : Ref {
  Thing() { ++alive; }
  ~Thing() override {
    --alive;
    if (atEnd) atEnd();
  }
  bool init(bool ready = true) { return ready; }
  std::function<void()> atEnd;
};

AutoreleasePool& pool() { return *PoolManager::getInstance()->getCurrentPool(); }

struct RefTest : testing::Test {
  void SetUp() override { alive = 0; }
  void TearDown() override { EXPECT_EQ(alive, 0); }
};

}  // namespace

TEST_F(RefTest, AnObjectThatNobodyRetainsEndsWithItsFrame) {
  Thing* dropped = make<Thing>();
  Thing* kept = make<Thing>();
  EXPECT_EQ(kept->objectId, dropped->objectId + 1);
  EXPECT_EQ(kept->getReferenceCount(), 1u);
  kept->retain();
  EXPECT_EQ(make<Thing>(false), nullptr);
  EXPECT_EQ(alive, 2);
  pool().clear();
  EXPECT_EQ(alive, 1);
  EXPECT_EQ(kept->getReferenceCount(), 1u);
  kept->release();
}

TEST_F(RefTest, PoolReleasesInOrderAndTakesWhatEndingObjectsAdd) {
  std::string order;
  for (char name : {'a', 'b', 'c'}) {
    Thing* thing = make<Thing>();
    thing->atEnd = [&order, name] {
      order += name;
      if (name != 'b') return;
      Thing* late = make<Thing>();  // while the pool is being cleared
      late->atEnd = [&order] { order += 'd'; };
      pool().clear();  // and so is this
    };
  }
  pool().clear();
  EXPECT_EQ(order, "abdc");
}

TEST_F(RefTest, ADestructorMayRetainAndReleaseItsObject) {
  auto* thing = new Thing;
  thing->atEnd = [thing] { RefPtr<Thing> again = thing; };
  thing->release();
}

TEST_F(RefTest, WeakPointersAreNullOnceTheObjectBeginsToEnd) {
  auto* thing = new Thing;
  WeakPtr<Thing> weak = thing, copy = weak;
  Thing* seen = thing;
  thing->atEnd = [&] { seen = copy; };
  EXPECT_EQ(weak.get(), thing);
  thing->release();
  EXPECT_EQ(seen, nullptr);
  EXPECT_EQ(weak.get(), nullptr);
}

TEST_F(RefTest, VectorOwnsOneReferenceForEachPlace) {
  RefPtr<Thing> thing = RefPtr<Thing>::adopt(new Thing);
  {
    Vector<Thing*> list{thing, thing};
    Vector<Thing*> copy = list;
    EXPECT_EQ(thing->getReferenceCount(), 5u);
    copy = copy;
    list.erase(0);
    EXPECT_EQ(thing->getReferenceCount(), 4u);
    Vector<Thing*> taken = std::move(copy);
    EXPECT_TRUE(copy.empty());
    taken.replace(0, thing);
    EXPECT_EQ(thing->getReferenceCount(), 4u);
  }
  EXPECT_EQ(thing->getReferenceCount(), 1u);
}

TEST_F(RefTest, ContainersMayChangeWhileTheyAreCleared) {
  Vector<Thing*> list;
  Map<int, Thing*> map;
  for (int i = 0; i < 3; ++i) {
    Thing* thing = make<Thing>();
    list.pushBack(thing);
    map.insert(i, thing);
    thing->atEnd = [&, thing, i] {
      EXPECT_FALSE(list.contains(thing));
      EXPECT_FALSE(map.contains(i));
      if (i > 0) return;
      list.pushBack(make<Thing>());
      list.clear();
      map.insert(7, make<Thing>());
    };
  }
  pool().clear();
  list.clear();
  map.clear();
  EXPECT_TRUE(list.empty());
  EXPECT_EQ(map.keys(), std::vector<int>{7});
  map.clear();
  pool().clear();
}

TEST_F(RefTest, MapKeepsAnObjectThatReplacesItself) {
  Map<std::string, Thing*> map;
  auto* thing = new Thing;
  map.insert("a", thing);
  thing->release();
  map.insert("a", thing);
  EXPECT_EQ(thing->getReferenceCount(), 1u);
  EXPECT_EQ(map.erase("b"), 0u);
  EXPECT_EQ(map.erase("a"), 1u);
  EXPECT_EQ(alive, 0);
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(RefTest, AnObjectThatIsDestroyedWhileOthersUseItStopsTheProgram) {
  setLogReceiver([](const char* line) { std::fputs(line, stderr); });
  Vector<Thing*> scene;
  auto keepVariable = [&] {
    Thing thing;
    scene.pushBack(&thing);
  };
  auto keepCreated = [&] {
    std::unique_ptr<Thing> thing(make<Thing>());
    scene.pushBack(thing.get());
    pool().clear();
  };
  EXPECT_DEATH(keepVariable(), "in a RefPtr");
  EXPECT_DEATH(keepCreated(), "in a RefPtr");
  setLogReceiver(nullptr);

  Thing alone;
  scene.pushBack(&alone);
  scene.clear();
}
#endif
