// The engine's one channel for diagnostics: a line on standard output, and in the debug console when there is one.
#pragma once
#include <functional>

namespace engine {

// Like printf, with a line feed added; cut after 16,380 bytes. From any thread.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

// Gets every line too, line feed included, on the thread that logs it and one at a time; null for none. What it logs
// itself only goes to standard output. Once this function has returned, the receiver before is not called any more.
void setLogReceiver(std::function<void(const char* line)> receiver);

}  // namespace engine
