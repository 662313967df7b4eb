/*
 * Converts FontDefinition and TTFConfig to and from Lua tables. Reading resets the target to
 * defaults, then lets get() overwrite them with the fields that the table has, so the order of
 * defaults and calls of get() decides the result. What is no table is refused before the target is
 * touched. Pushing leaves one new table on the stack.
 */
#include "engine/scripting/runtime/fonts.h"

namespace engine::script {

namespace {

// Reads a field that is there and of its kind; others keep their value.
template <class T>
void get(lua_State* L, int table, const char* key, T& to) {
  lua_getfield(L, table, key);
  // Conv may write to its target even when it refuses a value, as the one for enums does, so it
  // reads into a copy. Nil is sorted out first, since Conv takes it for false or empty text, which
  // would replace a default.
  T value{};
  if (!lua_isnil(L, -1) && Conv<T>::read(L, lua_gettop(L), value)) to = value;
  lua_pop(L, 1);
}

}  // namespace

template <>
bool ByTable<FontDefinition>::read(lua_State* L, int index, FontDefinition& to) {
  if (!lua_istable(L, index)) return false;
  to = {};
  to.fontName = "Arial";
  to.fontSize = 32;
  to.fontAlignmentH = TextHAlignment::LEFT;
  get(L, index, "fontName", to.fontName);
  get(L, index, "fontSize", to.fontSize);
  get(L, index, "fontAlignmentH", to.fontAlignmentH);
  get(L, index, "fontAlignmentV", to.fontAlignmentV);
  get(L, index, "fontFillColor", to.fontFillColor);
  get(L, index, "fontDimensions", to.fontDimensions);

  get(L, index, "shadowEnabled", to.shadowEnabled);
  // These defaults hang on a field of the table, so they stand after its reading and before that
  // of the shadow's own fields: {shadowEnabled = true, shadowBlur = 3} gives blur 3, offset 5, 5
  // and opacity 1.
  if (to.shadowEnabled) {
    to.shadowOffset = {5, 5};
    to.shadowBlur = 1;
    to.shadowOpacity = 1;
  }
  get(L, index, "shadowOffset", to.shadowOffset);
  get(L, index, "shadowBlur", to.shadowBlur);
  get(L, index, "shadowOpacity", to.shadowOpacity);

  get(L, index, "strokeEnabled", to.strokeEnabled);
  // Without a stroke its colour and size are not even read, unlike the fields of a shadow that is
  // off.
  if (!to.strokeEnabled) return true;
  to.strokeColor = Color3B::BLUE;
  to.strokeSize = 1;
  get(L, index, "strokeColor", to.strokeColor);
  get(L, index, "strokeSize", to.strokeSize);
  return true;
}

template <>
void ByTable<FontDefinition>::push(lua_State* L, const FontDefinition& value) {
  lua_newtable(L);
  setField(L, "fontName", value.fontName);
  setField(L, "fontSize", value.fontSize);
  setField(L, "fontAlignmentH", value.fontAlignmentH);
  setField(L, "fontAlignmentV", value.fontAlignmentV);
  setField(L, "fontFillColor", value.fontFillColor);
  setField(L, "fontDimensions", value.fontDimensions);
  setField(L, "shadowEnabled", value.shadowEnabled);
  setField(L, "shadowOffset", value.shadowOffset);
  setField(L, "shadowBlur", value.shadowBlur);
  setField(L, "shadowOpacity", value.shadowOpacity);
  setField(L, "strokeEnabled", value.strokeEnabled);
  setField(L, "strokeColor", value.strokeColor);
  setField(L, "strokeSize", value.strokeSize);
}

template <>
bool ByTable<TTFConfig>::read(lua_State* L, int index, TTFConfig& to) {
  if (!lua_istable(L, index)) return false;
  to = {};
  // A table with nothing but fontFilePath keeps these two: size 0 and the glyphs NEHE.
  to.fontSize = 0;
  to.glyphs = GlyphCollection::NEHE;
  get(L, index, "fontFilePath", to.fontFilePath);
  get(L, index, "fontSize", to.fontSize);
  get(L, index, "glyphs", to.glyphs);
  get(L, index, "customGlyphs", to.customGlyphs);
  get(L, index, "distanceFieldEnabled", to.distanceFieldEnabled);
  get(L, index, "outlineSize", to.outlineSize);
  return true;
}

template <>
void ByTable<TTFConfig>::push(lua_State* L, const TTFConfig& value) {
  lua_newtable(L);
  setField(L, "fontFilePath", value.fontFilePath);
  setField(L, "fontSize", value.fontSize);
  setField(L, "glyphs", value.glyphs);
  setField(L, "customGlyphs", value.customGlyphs);
  setField(L, "distanceFieldEnabled", value.distanceFieldEnabled);
  setField(L, "outlineSize", value.outlineSize);
}

}  // namespace engine::script
