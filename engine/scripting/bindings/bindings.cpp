/*
 * Registers the engine's classes with a Lua state by running one bind function per subject, in the
 * order of a constant table. bindEngine walks that table once from top to bottom. If a witness is
 * set, it hears the reference page of a subject before that subject binds. A new subject needs its
 * declaration in bindings.h and a row here, placed by its base classes and not by its page.
 */
#include "engine/scripting/bindings/bindings.h"

#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Pages aren't unique: several subjects may share one, and a page such as director can come up
// again after others.
struct Subject {
  void (*bind)(lua_State*);
  const char* page;  // of docs/reference
};

// A base class comes before the classes that derive from it.
constexpr Subject subjects[] = {
    {bindFoundationBase, "nodes"},
    {bindFoundationMath, "director"},
    {bindFoundationTime, "director"},
    {bindEvents, "input"},
    {bindPlatform, "device"},
    {bindDirector, "director"},
    {bindRenderer, "textures"},
    {bindDebug, "device"},
    {bindSceneCore, "nodes"},
    {bindSceneSprite, "sprites"},
    {bindSceneOffscreen, "layers"},
    {bindSceneLayer, "layers"},
    {bindSceneLayerInput, "layers"},
    {bindSceneDraw, "layers"},
    {bindActions, "actions"},
    {bindGridActions, "actions"},
    {bindLabel, "text"},
    {bindContent2dTransitions, "menus"},
    {bindContent2dMenu, "menus"},
    {bindScriptingHost, "input"},
    {bind3d, "3d"},
    {bindContent2dParticles, "particles"},
    {bindContent2dTilemap, "tilemaps"},
    {bindContent2dFastmap, "tilemaps"},
    {bindUi, "widgets"},
    {bindUiScroll, "widgets"},
    {bindUiImages, "widgets"},
    {bindUiText, "widgets"},
    {bindUiNative, "widgets"},
    {bindExtensionsControls, "controls"},
    {bindExtensionsViews, "controls"},
    {bindEditorArmature, "armatures"},
    {bindEditorSpine, "skeletons"},
    {bindEditorSceneBuilder, "scenebuilder"},
    {bindPhysics, "physics"},
    {bindPhysicsBodies, "physics"},
    {bindPhysicsJoints, "physics"},
    {bindAudio, "sound"},
    {bindNetwork, "network"},
    {bindRendererValues, "textures"},
    {bindGL, "gl"},
    {bindGLDrawing, "gl"},
    {bindEditorTimeline, "editor"},
    {bindEditorUiActions, "editor"},
    {bindEditorNodes, "editor"},
    {bindEditorUiFiles, "editor"},
    {bindEditorScenes, "editor"},
    {bindOlderNames, "older-names"},
};

}  // namespace

void bindEngine(lua_State* L) {
  for (const Subject& subject : subjects) {
    // The witness is optional. It must be told before bind runs, or the classes would be counted
    // under the page of the previous subject.
    if (witness) witness->subject(subject.page);
    subject.bind(L);
  }
}

}  // namespace engine::script
