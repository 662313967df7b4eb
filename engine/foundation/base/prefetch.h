// Asks for the memory of an object whose turn comes soon. Thousands of objects lie scattered, and walking them is
// mostly waiting for each: a third of the time of visits and actions.
#pragma once
#include <cstddef>
#include <cstdint>

namespace engine {

// Harmless for null and for what has ended. Inline by force, as its callers must be when they do nothing else: the
// compiler takes such a function for one without effect and drops the call.
[[gnu::always_inline]] inline void prefetch(const void* object, std::size_t bytes) {
  const auto begin = reinterpret_cast<std::uintptr_t>(object);  // a null pointer allows no arithmetic
  for (std::size_t offset = 0; offset < bytes; offset += 64)
    __builtin_prefetch(reinterpret_cast<const void*>(begin + offset));
}

}  // namespace engine
