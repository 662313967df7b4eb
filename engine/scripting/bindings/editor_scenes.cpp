// The classes of engine/editor/studio/scenes.
#include "engine/editor/studio/scenes/ComAttribute.h"
#include "engine/editor/studio/scenes/ComAudio.h"
#include "engine/editor/studio/scenes/ComController.h"
#include "engine/editor/studio/scenes/ComRender.h"
#include "engine/editor/studio/scenes/SceneReader.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using namespace studio;

// Same arrangement as for CSLoader: SceneReader is its own top type, while the component classes
// below are bound under cc.Component.
template <>
struct TopOf<SceneReader> {
  using type = SceneReader;
};

namespace {

// create is overloaded, so its bare address would be ambiguous; as<> names the signature wanted.
// Scripts can pass nothing, or a node and a file name. orNil lets setNode take nil, which a plain
// fn row would leave to the usual argument check.
constexpr Row comRender[] = {
    stOver<as<ComRender*()>(&ComRender::create), as<ComRender*(Node*, const char*)>(&ComRender::create)>("create", 0),
    fn<orNil<&ComRender::setNode>>("setNode"),
    fn<&ComRender::getNode>("getNode"),
};

// The overloads differ in arguments, and with<> adds false for a missing last one: playEffect()
// takes the form without arguments, playEffect("a.mp3") calls ("a.mp3", false), and
// playEffect("a.mp3", true) passes both on. playBackgroundMusic works alike, and
// stopBackgroundMusic() means stopBackgroundMusic(false). The member end is bound as endToLua
// because end is a reserved word in Lua, where audio:end() would not parse.
constexpr Row comAudio[] = {
    st<&ComAudio::create>("create"),
    fn<&ComAudio::setFile>("setFile"),
    fn<&ComAudio::getFile>("getFile"),
    fn<&ComAudio::setLoop>("setLoop"),
    fn<&ComAudio::isLoop>("isLoop"),
    fn<&ComAudio::preloadBackgroundMusic>("preloadBackgroundMusic"),
    over<as<void()>(&ComAudio::playBackgroundMusic),
         with<as<void(const char*, bool)>(&ComAudio::playBackgroundMusic), false>>("playBackgroundMusic", 0),
    over<with<&ComAudio::stopBackgroundMusic, false>>("stopBackgroundMusic", 0),
    fn<&ComAudio::pauseBackgroundMusic>("pauseBackgroundMusic"),
    fn<&ComAudio::resumeBackgroundMusic>("resumeBackgroundMusic"),
    fn<&ComAudio::rewindBackgroundMusic>("rewindBackgroundMusic"),
    fn<&ComAudio::willPlayBackgroundMusic>("willPlayBackgroundMusic"),
    fn<&ComAudio::isBackgroundMusicPlaying>("isBackgroundMusicPlaying"),
    fn<&ComAudio::setBackgroundMusicVolume>("setBackgroundMusicVolume"),
    fn<&ComAudio::getBackgroundMusicVolume>("getBackgroundMusicVolume"),
    fn<&ComAudio::preloadEffect>("preloadEffect"),
    fn<&ComAudio::unloadEffect>("unloadEffect"),
    over<as<unsigned()>(&ComAudio::playEffect), with<as<unsigned(const char*, bool)>(&ComAudio::playEffect), false>>(
        "playEffect", 0),
    fn<&ComAudio::pauseEffect>("pauseEffect"),
    fn<&ComAudio::resumeEffect>("resumeEffect"),
    fn<&ComAudio::stopEffect>("stopEffect"),
    fn<&ComAudio::pauseAllEffects>("pauseAllEffects"),
    fn<&ComAudio::resumeAllEffects>("resumeAllEffects"),
    fn<&ComAudio::stopAllEffects>("stopAllEffects"),
    fn<&ComAudio::setEffectsVolume>("setEffectsVolume"),
    fn<&ComAudio::getEffectsVolume>("getEffectsVolume"),
    fn<&ComAudio::end>("endToLua"),
};

// The value after a getter is its missing last argument: getInt("hp") calls getInt("hp", 0). It
// has to be written in the row, since a call through a member pointer can't use default arguments
// from the C++ declaration.
constexpr Row comAttribute[] = {
    st<&ComAttribute::create>("create"),          fn<&ComAttribute::parse>("parse"),
    fn<&ComAttribute::setInt>("setInt"),          fn<&ComAttribute::setFloat>("setFloat"),
    fn<&ComAttribute::setBool>("setBool"),        fn<&ComAttribute::setString>("setString"),
    fn<&ComAttribute::getInt, 0>("getInt"),       fn<&ComAttribute::getFloat, 0>("getFloat"),
    fn<&ComAttribute::getBool, false>("getBool"), fn<&ComAttribute::getString, none>("getString"),
};

// Only create is added here; whatever else scripts call on a ComController has to come from its
// parent, cc.Component.
constexpr Row comController[] = {
    st<&ComController::create>("create"),
};

// createNodeWithSceneFile(file) passes EMPTY_NODE as the attach type. As with the getters of
// ComAttribute, the default must be repeated in the row to take effect.
constexpr Row sceneReader[] = {
    st<&SceneReader::getInstance>("getInstance"),
    st<&SceneReader::destroyInstance>("destroyInstance"),
    st<&SceneReader::sceneReaderVersion>("sceneReaderVersion"),
    fn<&SceneReader::createNodeWithSceneFile, SceneReader::AttachComponentType::EMPTY_NODE>("createNodeWithSceneFile"),
    fn<&SceneReader::getAttachComponentType>("getAttachComponentType"),
    fn<&SceneReader::getNodeByTag>("getNodeByTag"),
};

}  // namespace

// The four components name cc.Component as their parent, which is not bound here. A new component
// class needs its own table and a call in this list before scripts can see it.
void bindEditorScenes(lua_State* L) {
  bindClass<ComRender>(L, "ccs.ComRender", "cc.Component", comRender, "studio_");
  bindClass<ComAudio>(L, "ccs.ComAudio", "cc.Component", comAudio, "studio_");
  bindClass<ComAttribute>(L, "ccs.ComAttribute", "cc.Component", comAttribute, "studio_");
  bindClass<ComController>(L, "ccs.ComController", "cc.Component", comController, "studio_");
  bindClass<SceneReader>(L, "ccs.SceneReader", "", sceneReader, "studio_");
}

}  // namespace engine::script
