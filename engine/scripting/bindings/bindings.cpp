#include "engine/scripting/bindings/bindings.h"

namespace engine::script {

// A base class comes before the classes that derive from it.
void bindEngine(lua_State* L) {
  bindFoundationBase(L);
  bindFoundationTime(L);
  bindDirector(L);
  bindSceneCore(L);
  bindSceneSprite(L);
  bindSceneOffscreen(L);
  bindSceneLayer(L);
  bindSceneDraw(L);
  bindActions(L);
  bindGridActions(L);
  bindScriptingHost(L);
}

}  // namespace engine::script
