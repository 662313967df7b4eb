#include "engine/scripting/runtime/fonts.h"

#include <gtest/gtest.h>

#include "tests/support/Scripts.h"

namespace {

using namespace engine;

template <class T>
T read(Scripts& scripts, const std::string& table) {
  scripts.run("value = " + table);
  lua_State* L = scripts.state();
  lua_getglobal(L, "value");
  T value;
  EXPECT_TRUE(script::Conv<T>::read(L, lua_gettop(L), value));
  lua_pop(L, 1);
  return value;
}

TEST(FontsTest, WhatATableLeavesOutHasADefault) {
  Scripts scripts;
  auto font = read<FontDefinition>(scripts, "{}");
  EXPECT_EQ("Arial", font.fontName);
  EXPECT_EQ(32, font.fontSize);
  EXPECT_EQ(Color3B::WHITE, font.fontFillColor);
  EXPECT_FALSE(font.shadowEnabled || font.strokeEnabled);

  font = read<FontDefinition>(scripts, "{shadowEnabled = true, strokeEnabled = true, fontDimensions = {width = 9}}");
  EXPECT_EQ(Size(5, 5), font.shadowOffset);
  EXPECT_EQ(1, font.shadowOpacity);
  EXPECT_EQ(Color3B::BLUE, font.strokeColor);
  EXPECT_EQ(9, font.fontDimensions.width);
  EXPECT_EQ(0, read<FontDefinition>(scripts, "{strokeEnabled = false, strokeSize = 3}").strokeSize);

  const auto config = read<TTFConfig>(scripts, "{fontFilePath = 'a.ttf', customGlyphs = 'abc', outlineSize = '2'}");
  EXPECT_EQ("a.ttf abc", config.fontFilePath + " " + config.customGlyphs);
  EXPECT_EQ(GlyphCollection::NEHE, config.glyphs);
  EXPECT_EQ(2, config.outlineSize);
  EXPECT_EQ(0, config.fontSize);
}

}  // namespace
