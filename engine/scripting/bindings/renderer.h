// Scripts have no class for the renderer: they pass nil to visit, draw and render, and mean the director's.
#pragma once
#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scripting/runtime/convert.h"

namespace engine::script {

template <>
struct Conv<Renderer*> {
  static bool read(lua_State* L, int index, Renderer*& to) {
    to = Director::getInstance()->getRenderer();
    return lua_isnil(L, index);
  }
};

}  // namespace engine::script
