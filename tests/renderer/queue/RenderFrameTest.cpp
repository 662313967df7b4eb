/*
 * Checks that refilling a RenderFrame with the same load takes nothing from the heap. Allocation
 * hooks count while a flag is up, and one identical round of adding, sorting and clearing runs
 * three times, with only the last round counted.
 */
#include "engine/renderer/queue/RenderFrame.h"

#include <cstddef>

#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/CustomCommand.h"
#include "tests/support/EngineTest.h"

using namespace engine;

// Of the address sanitizer; both hooks must be given.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

namespace {

// The hook runs on the thread that allocates, so a flag per thread keeps the allocations of other
// threads out of the count.
thread_local bool counting = false;
int allocations = 0;

TEST_F(EngineTest, AFrameLikeTheOneBeforeAllocatesNothingInTheQueue) {
  __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, std::size_t) {
        if (counting) ++allocations;
      },
      [](const volatile void*) {});
  auto state = GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor_noMVP");
  CustomCommand command;
  RenderFrame queue;
  auto fill = [&] {
    // The pair of remainders repeats only every 21 calls, so neighbouring entries differ.
    for (int i = 0; i < 1000; ++i)
      queue.addVertices(0, float(i % 7), false, state, unsigned(i % 3), BlendFunc::DISABLE, Mat4::IDENTITY, 4);
    command.init(0);
    command.func = [&command] { command.setTransparent(true); };
    queue.add(&command, queue.takeQueue());
    queue.sort();
    queue.clear();
  };
  // The uncounted rounds let the containers grow to the size they need.
  fill();
  fill();
  counting = true;
  fill();
  counting = false;
  EXPECT_EQ(allocations, 0);
}

}  // namespace
