// What the heap and the GL driver are told so that drawing without a graphics card is fast, and what a bundle's
// libraries are told for the window.
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <thread>
#include <utility>

#include "kit/internal.h"
#include "kit/library.h"

namespace kit {

namespace {

void prepareMemory() {
  // The software driver takes and returns its memory for every frame; without this the kernel maps and clears the pages
  // each time.
  mallopt(M_MMAP_THRESHOLD, 1 << 30);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  mallopt(M_TOP_PAD, 16 << 20);
  // A third of the start went into the first touch of ten thousand small pages. So the heap grows now, which takes no
  // memory yet, and asks for large ones.
  constexpr std::size_t room = 256 << 20;
  if (void* block = std::aligned_alloc(std::size_t(getpagesize()), room)) {
    madvise(block, room, MADV_HUGEPAGE);
    std::free(block);
  }
}

// On Wayland a window may have to draw its own frame.
void prepareFrame() {
  const std::string folder = pluginFolder("libdecor");
  if (folder.empty()) return;
  setenv("LIBDECOR_PLUGIN_DIR", folder.c_str(), 1);
  setenv("XKB_LOG_LEVEL", "critical", 0);  // else it tells of each key in the machine's tables that it is too old for
}

}  // namespace

void internal::prepareDriver() {
  prepareMemory();
  prepareFrame();
  // With the driver's own thread GL runs beside the game's next frame; the cores that these two leave draw.
  setenv("mesa_glthread", "true", 0);
  setenv("mesa_glthread_app_profile", "1", 0);  // or newer drivers tell that the line above changed something
  const int cores = int(std::thread::hardware_concurrency());
  setenv("LP_NUM_THREADS", std::to_string(std::max(cores - 2, 4)).c_str(), 0);
  // In a picture without depth it would take a short cut in 8 bits, which gets the uniforms of some programs wrong.
  setenv("LP_PERF", "no_rast_linear", 1);
  setenv("MESA_DEBUG", "silent", 0);  // else it tells about these on every start
}

// The software driver notes each primitive in blocks from the heap, which its other threads read last. Taking them back
// line by line is a third of its time; all at once, as the heap does when it fills what it hands out, is nearly free.
// But that filling reaches every allocation, and costs a draw call what it saves a hundred sprites.
void expectFrames(std::ptrdiff_t vertices, std::ptrdiff_t drawCalls) {
  static bool filling = false;
  const bool pays = vertices / 6 >= 1400 + 100 * drawCalls;
  if (pays != std::exchange(filling, pays)) mallopt(M_PERTURB, pays ? 0xFF : 0);
}

}  // namespace kit
