#include "engine/scripting/host/ScriptMemory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace engine {

ScriptMemory::~ScriptMemory() {
  while (slabs) std::free(std::exchange(slabs, slabs->next));
}

void* ScriptMemory::reallocate(void* memory, void* block, std::size_t oldSize, std::size_t size) {
  auto& self = *static_cast<ScriptMemory*>(memory);
  if (oldSize > largest && size > largest) return std::realloc(block, size);
  if (stepsFor(oldSize) == stepsFor(size)) return block;
  void* moved = size ? self.take(size) : nullptr;
  if (size && !moved) return size < oldSize ? block : nullptr;  // Lua counts on shrinking to succeed
  if (!block) return moved;
  if (moved) std::memcpy(moved, block, std::min(oldSize, size));
  self.giveBack(block, oldSize);
  return moved;
}

void* ScriptMemory::take(std::size_t size) {
  if (size > largest) return std::malloc(size);
  Link*& first = unused[stepsFor(size)];
  if (!first && !addSlab(stepsFor(size) * step)) return nullptr;
  return std::exchange(first, first->next);
}

void ScriptMemory::giveBack(void* block, std::size_t size) {
  if (size > largest) return std::free(block);
  Link*& first = unused[stepsFor(size)];
  first = new (block) Link{first};
}

bool ScriptMemory::addSlab(std::size_t size) {
  constexpr std::size_t slabSize = 16384;
  auto* slab = static_cast<std::byte*>(std::malloc(step + slabSize));
  if (!slab) return false;
  slabs = new (slab) Link{slabs};
  for (std::size_t i = slabSize / size; i--;) giveBack(slab + step + i * size, size);  // so they are taken in order
  return true;
}

}  // namespace engine
