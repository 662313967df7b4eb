/*
 * Writes each line to standard output, then passes it to the receiver under a lock shared with
 * setLogReceiver(), which therefore waits for a call on another thread to end.
 */
#include "engine/foundation/base/log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <utility>

namespace engine {

namespace {

constexpr int mostCharacters = 16380;

struct Receiver {
  std::recursive_mutex lock;  // recursive: the receiver may replace itself
  std::function<void(const char*)> function;
  bool running = false;
};
Receiver& receiver() {
  static auto* one = new Receiver;  // stays: threads may log until the very end
  return *one;
}

}  // namespace

void log(const char* format, ...) {
  char line[mostCharacters + 2];
  va_list arguments;
  va_start(arguments, format);
  // vsnprintf answers the uncut length, or a negative number on failure. Clamped, 20000 becomes
  // 16380, and the line feed and final zero still fit.
  int length = std::clamp(std::vsnprintf(line, mostCharacters + 1, format, arguments), 0, mostCharacters);
  va_end(arguments);
  line[length] = '\n';
  line[length + 1] = 0;
  std::fwrite(line, 1, std::size_t(length) + 1, stdout);
  std::fflush(stdout);

  Receiver& to = receiver();
  std::lock_guard guard(to.lock);
  // Other threads wait at the lock, so `running` is seen as true only when the receiver itself
  // logs; returning here ends that recursion.
  if (!to.function || to.running) return;
  to.running = true;
  // A copy is called, as the receiver may replace the stored function while it runs.
  auto function = to.function;
  function(line);
  to.running = false;
}

void setLogReceiver(std::function<void(const char*)> function) {
  std::lock_guard guard(receiver().lock);
  receiver().function = std::move(function);
}

}  // namespace engine
