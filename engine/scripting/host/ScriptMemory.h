// The memory of a Lua state. Nearly all that scripts make is small: tables, texts, functions, and what stands for an
// engine object. Blocks of one size lie side by side here, and not between the nodes on the heap, so a loop over many
// objects seldom waits for memory; taking and giving back are a few instructions.
//   ScriptMemory memory;   // outlives the state
//   lua_State* L = lua_newstate(ScriptMemory::reallocate, &memory);
#pragma once
#include <cstddef>

namespace engine {

class ScriptMemory {
 public:
  ScriptMemory() = default;
  ~ScriptMemory();  // expects all blocks to be back
  ScriptMemory(const ScriptMemory&) = delete;
  ScriptMemory& operator=(const ScriptMemory&) = delete;

  static void* reallocate(void* memory, void* block, std::size_t oldSize, std::size_t size);  // a lua_Alloc

 private:
  static constexpr std::size_t step = 16, largest = 256;  // of small blocks; the others come from the heap
  static std::size_t stepsFor(std::size_t size) { return (size + step - 1) / step; }

  struct Slab;  // of blocks of one size
  void* take(std::size_t size);
  void giveBack(void* block, std::size_t size);

  Slab* withRoom[largest / step + 1] = {};  // lists, by steps; full slabs stand in none
};

}  // namespace engine
