#include "engine/scripting/host/ScriptMemory.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace engine {

// Its blocks follow it. It begins at a multiple of `span`, which is how a block finds it.
struct alignas(std::max_align_t) ScriptMemory::Slab {
  static constexpr std::size_t span = 16384, bytes = span - step;  // the heap's own note fits between two slabs
  struct Unused {
    Unused* next;
  };

  static Slab* make(std::size_t blockSize) {
    void* memory = nullptr;
    if (posix_memalign(&memory, span, bytes)) return nullptr;
    auto* slab = new (memory) Slab;
    auto* blocks = reinterpret_cast<std::byte*>(slab + 1);
    for (std::size_t i = (bytes - sizeof(Slab)) / blockSize; i--;)  // so they are taken in order
      slab->unused = new (blocks + i * blockSize) Unused{slab->unused};
    return slab;
  }
  static Slab* of(void* block) { return reinterpret_cast<Slab*>(reinterpret_cast<std::uintptr_t>(block) & -span); }

  void join(Slab*& list) {
    next = std::exchange(list, this);
    link = &list;
    if (next) next->link = &next;
  }
  void leave() {
    *link = next;
    if (next) next->link = link;
  }

  Slab *next = nullptr, **link = nullptr;  // `link` is what points to it in its list
  Unused* unused = nullptr;
  int taken = 0;
};

ScriptMemory::~ScriptMemory() {
  for (Slab* slab : withRoom)
    while (slab) std::free(std::exchange(slab, slab->next));
}

void* ScriptMemory::reallocate(void* memory, void* block, std::size_t oldSize, std::size_t size) {
  auto& self = *static_cast<ScriptMemory*>(memory);
  if (oldSize > largest && size > largest) return std::realloc(block, size);
  if (stepsFor(oldSize) == stepsFor(size)) return block;
  void* moved = size ? self.take(size) : nullptr;
  if (!block || (size && !moved)) return moved;
  if (moved) std::memcpy(moved, block, std::min(oldSize, size));
  self.giveBack(block, oldSize);
  return moved;
}

void* ScriptMemory::take(std::size_t size) {
  if (size > largest) return std::malloc(size);
  Slab*& list = withRoom[stepsFor(size)];
  if (!list) {
    Slab* added = Slab::make(stepsFor(size) * step);
    if (!added) return nullptr;
    added->join(list);
  }
  Slab* slab = list;
  void* block = std::exchange(slab->unused, slab->unused->next);
  ++slab->taken;
  if (!slab->unused) slab->leave();
  return block;
}

void ScriptMemory::giveBack(void* block, std::size_t size) {
  if (size > largest) return std::free(block);
  Slab*& list = withRoom[stepsFor(size)];
  Slab* slab = Slab::of(block);
  if (!slab->unused) slab->join(list);
  slab->unused = new (block) Slab::Unused{slab->unused};
  const bool onlyOne = slab == list && !slab->next;  // stays, else one block that comes and goes costs a slab each time
  if (--slab->taken || onlyOne) return;
  slab->leave();
  std::free(slab);
}

}  // namespace engine
