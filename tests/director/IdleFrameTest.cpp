/*
 * Checks that a settled scene runs frames without allocating in the program's own code. The
 * sanitizer calls noteAllocation() for allocations, and while `counting` is on, the call stack
 * shows whose each one is. The frames run beforehand let caches and first uses settle.
 */
#include <dlfcn.h>
#include <execinfo.h>

#include <cstring>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

namespace {

thread_local bool counting = false;
thread_local int allocations = 0;

bool lies(void* address, const char* library) {
  Dl_info info;
  return dladdr(address, &info) && std::strstr(info.dli_fname, library);
}

// Counts what this program's own code allocates: GL and the system have their own ways.
void noteAllocation(const volatile void*, std::size_t) {
  if (!counting) return;
  // Off while this runs, as looking up the callers may itself allocate and lead back here.
  counting = false;
  void* callers[12];
  // Entries 0 and 1 belong to the hook; the loop then passes the allocator and the standard
  // library to reach the code that wanted the memory.
  int count = backtrace(callers, 12), own = 2;
  while (own < count && (lies(callers[own], "libasan") || lies(callers[own], "libstdc++"))) ++own;
  // Just the first finding prints its call stack, to keep the output readable.
  if (own < count && lies(callers[own], "tests") && ++allocations == 1) backtrace_symbols_fd(callers, count, 2);
  counting = true;
}

}  // namespace

TEST_F(EngineTest, AFrameInWhichNothingHappensAllocatesNothing) {
  for (int i = 0; i < 20; ++i) {
    Node* node = Node::create();
    node->setPosition(float(i), 0);
    node->scheduleUpdate();
    scene->addChild(node);
  }
  int heard = 0;
  director->getEventDispatcher()->addCustomEventListener(Director::EVENT_AFTER_DRAW, [&](EventCustom*) { ++heard; });
  director->setDisplayStats(true);
  frames(20);

  static const bool installed = __sanitizer_install_malloc_and_free_hooks(noteAllocation, [](const volatile void*) {});
  ASSERT_TRUE(installed);
  void* warmUp[1];
  // The first backtrace() may load a library and allocate, so it is done before counting.
  backtrace(warmUp, 1);
  counting = true;
  frames(10);
  counting = false;
  EXPECT_EQ(0, allocations);
  // 20 frames before and 10 while counting: they were really drawn.
  EXPECT_EQ(30, heard);
}
