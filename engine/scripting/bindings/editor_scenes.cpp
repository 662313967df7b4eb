// The classes of engine/editor/studio/scenes.
#include "engine/editor/studio/scenes/ComAudio.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using studio::ComAudio;

namespace {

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

}  // namespace

void bindEditorScenes(lua_State* L) { bindClass<ComAudio>(L, "ccs.ComAudio", "cc.Component", comAudio, "studio_"); }

}  // namespace engine::script
