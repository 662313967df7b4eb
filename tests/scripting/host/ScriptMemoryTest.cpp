#include "engine/scripting/host/ScriptMemory.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <lua.hpp>
#include <random>
#include <vector>

using namespace engine;

TEST(ScriptMemory, BlocksKeepTheirBytesThroughEveryChangeOfSize) {
  struct Block {
    std::uint8_t* bytes = nullptr;
    std::size_t size = 0;
    std::uint8_t value = 0;
  };
  ScriptMemory memory;
  std::vector<Block> blocks(2000);
  std::mt19937 random;
  const auto resize = [&](Block& block, std::size_t size) {
    const auto holds = [&](std::size_t count) {
      return std::ptrdiff_t(count) == std::count(block.bytes, block.bytes + count, block.value);
    };
    ASSERT_TRUE(holds(block.size)) << "a neighbour wrote into it";
    block.bytes = static_cast<std::uint8_t*>(ScriptMemory::reallocate(&memory, block.bytes, block.size, size));
    ASSERT_EQ(block.bytes != nullptr, size != 0);
    ASSERT_EQ(reinterpret_cast<std::uintptr_t>(block.bytes) % alignof(std::max_align_t), 0u);
    ASSERT_TRUE(holds(std::min(block.size, size)));
    std::fill_n(block.bytes, block.size = size, block.value = std::uint8_t(random()));
  };
  for (int i = 0; i < 30000 && !HasFailure(); ++i)
    resize(blocks[random() % blocks.size()], random() % 8 ? random() % (i % 2 ? 40 : 400) : 0);
  for (Block& block : blocks) resize(block, 0);
}

#ifdef __SANITIZE_ADDRESS__
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();

TEST(ScriptMemory, WhatScriptsNoLongerNeedGoesBackToTheHeap) {
  ScriptMemory memory;
  std::vector<void*> blocks(50000);
  const std::size_t before = __sanitizer_get_current_allocated_bytes();
  for (void*& block : blocks) block = ScriptMemory::reallocate(&memory, nullptr, 0, 64);
  for (void* block : blocks) ScriptMemory::reallocate(&memory, block, 64, 0);
  EXPECT_LT(__sanitizer_get_current_allocated_bytes(), before + 100000);
}
#endif

TEST(ScriptMemory, ServesAStateThatMakesAndDropsMuch) {
  ScriptMemory memory;
  lua_State* L = lua_newstate(ScriptMemory::reallocate, &memory);
  luaL_openlibs(L);
  EXPECT_EQ(0, luaL_dostring(L, R"(
    local kept = {}
    for i = 1, 20000 do kept[i % 500] = {x = i, name = ('n'):rep(i % 300), get = function() return i end} end
    collectgarbage()
    for _, each in pairs(kept) do assert(each.get() == each.x and #each.name == each.x % 300) end)"));
  lua_close(L);
}
