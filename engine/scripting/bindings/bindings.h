// The tables of functions through which scripts use the engine, one file a subject: the classes of engine/scene/sprite
// stand in scene_sprite.cpp. bindings.cpp lists the subjects in the order of their registration.
#pragma once

struct lua_State;

namespace engine::script {

void bindEngine(lua_State* L);  // all of them; expects attach(L)

// ---- Subjects ----
void bindFoundationBase(lua_State* L);
void bindFoundationMath(lua_State* L);
void bindFoundationTime(lua_State* L);
void bindEvents(lua_State* L);
void bindPlatform(lua_State* L);
void bindDirector(lua_State* L);
void bindRenderer(lua_State* L);
void bindDebug(lua_State* L);
void bindSceneCore(lua_State* L);
void bindSceneSprite(lua_State* L);
void bind3d(lua_State* L);
void bindContent2dParticles(lua_State* L);
void bindContent2dTilemap(lua_State* L);
void bindContent2dFastmap(lua_State* L);
void bindActions(lua_State* L);
void bindGridActions(lua_State* L);
void bindLabel(lua_State* L);
void bindContent2dTransitions(lua_State* L);
void bindContent2dMenu(lua_State* L);
void bindSceneOffscreen(lua_State* L);
void bindSceneLayer(lua_State* L);
void bindSceneLayerInput(lua_State* L);
void bindSceneDraw(lua_State* L);
void bindScriptingHost(lua_State* L);
void bindUi(lua_State* L);
void bindUiScroll(lua_State* L);
void bindUiImages(lua_State* L);
void bindUiText(lua_State* L);
void bindUiNative(lua_State* L);
void bindExtensionsControls(lua_State* L);
void bindExtensionsViews(lua_State* L);
void bindEditorArmature(lua_State* L);
void bindEditorSpine(lua_State* L);
void bindEditorSceneBuilder(lua_State* L);
void bindAudio(lua_State* L);
void bindNetwork(lua_State* L);
void bindPhysics(lua_State* L);
void bindPhysicsBodies(lua_State* L);
void bindPhysicsJoints(lua_State* L);
void bindGL(lua_State* L);
void bindGLDrawing(lua_State* L);
void bindRendererValues(lua_State* L);
void bindEditorTimeline(lua_State* L);
void bindEditorUiActions(lua_State* L);
void bindEditorNodes(lua_State* L);
void bindEditorUiFiles(lua_State* L);
void bindEditorScenes(lua_State* L);
void bindOlderNames(lua_State* L);

}  // namespace engine::script
