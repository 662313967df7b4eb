#include "engine/scripting/bindings/bindings.h"

namespace engine::script {

// A base class comes before the classes that derive from it.
void bindEngine(lua_State* L) {
  bindFoundationBase(L);
  bindFoundationMath(L);
  bindFoundationTime(L);
  bindEvents(L);
  bindPlatform(L);
  bindDirector(L);
  bindRenderer(L);
  bindDebug(L);
  bindSceneCore(L);
  bindSceneSprite(L);
  bindSceneOffscreen(L);
  bindSceneLayer(L);
  bindSceneLayerInput(L);
  bindSceneDraw(L);
  bindActions(L);
  bindGridActions(L);
  bindLabel(L);
  bindContent2dTransitions(L);
  bindContent2dMenu(L);
  bindScriptingHost(L);
  bindContent2dParticles(L);
  bindContent2dTilemap(L);
  bindContent2dFastmap(L);
  bindAudio(L);
  bindRendererValues(L);
  bindGL(L);
  bindGLDrawing(L);
  bindOlderNames(L);
}

}  // namespace engine::script
