#include "engine/physics/space/library.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdarg>
#include <cstdio>

#include "engine/foundation/base/log.h"

// Takes the place of the library's own. Its warnings are about harmless things, such as a rod of length 0.
void cpMessage(const char*, const char*, int, int isError, int, const char* message, ...) {
  if (!isError) return;
  char text[512];
  va_list arguments;
  va_start(arguments, message);
  std::vsnprintf(text, sizeof text, message, arguments);
  va_end(arguments);
  engine::log("Physics: %s", text);
}

namespace engine {

std::vector<cpVect> widened(std::span<const Vec2> points) {
  std::vector<cpVect> result;
  result.reserve(points.size());
  for (const Vec2& point : points) result.push_back(widened(point));
  return result;
}

// The first space of a process greets on standard output. The lock keeps other threads' lines from going with it.
cpSpace* newSilentSpace() {
  static bool greeted = false;
  if (greeted) return cpSpaceNew();
  greeted = true;
  flockfile(stdout);
  std::fflush(stdout);
  const int output = fcntl(STDOUT_FILENO, F_DUPFD_CLOEXEC, 0), nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
  const bool muted = output >= 0 && nowhere >= 0 && dup2(nowhere, STDOUT_FILENO) >= 0;
  cpSpace* space = cpSpaceNew();
  std::fflush(stdout);
  if (muted) dup2(output, STDOUT_FILENO);
  for (int descriptor : {output, nowhere})
    if (descriptor >= 0) close(descriptor);
  funlockfile(stdout);
  return space;
}

}  // namespace engine
