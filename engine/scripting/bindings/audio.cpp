// The classes of engine/audio.
#include "engine/audio/engine/AudioEngine.h"
#include "engine/audio/simple/SimpleAudioEngine.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/scripting/runtime/mistakes.h"

using engine::experimental::AudioEngine;
using engine::experimental::AudioProfile;
using simpleaudio::SimpleAudioEngine;

// This class and the two below are each their own top, which agrees with the empty parent names in
// bindAudio. The specialisations must come before the tables and the bindClass calls, because a
// template can't be specialised once a use has instantiated it.
template <>
struct engine::script::TopOf<SimpleAudioEngine> {
  using type = SimpleAudioEngine;
};
template <>
struct engine::script::TopOf<AudioEngine> {
  using type = AudioEngine;
};
template <>
struct engine::script::TopOf<AudioProfile> {
  using type = AudioProfile;
};

namespace engine::script {

namespace {

// The script name is endToLua because end is a keyword of Lua and can't follow a dot or colon.
// Values after a method are the defaults of its last arguments: playEffect with just its first
// argument passes on false, 1.0, 0.0 and 1.0.
constexpr Row simpleAudioEngine[] = {
    st<&SimpleAudioEngine::getInstance>("getInstance"),
    st<&SimpleAudioEngine::end>("endToLua"),
    fn<&SimpleAudioEngine::preloadBackgroundMusic>("preloadBackgroundMusic"),
    fn<&SimpleAudioEngine::playBackgroundMusic, false>("playBackgroundMusic"),
    fn<&SimpleAudioEngine::stopBackgroundMusic, false>("stopBackgroundMusic"),
    fn<&SimpleAudioEngine::pauseBackgroundMusic>("pauseBackgroundMusic"),
    fn<&SimpleAudioEngine::resumeBackgroundMusic>("resumeBackgroundMusic"),
    fn<&SimpleAudioEngine::rewindBackgroundMusic>("rewindBackgroundMusic"),
    fn<&SimpleAudioEngine::willPlayBackgroundMusic>("willPlayBackgroundMusic"),
    fn<&SimpleAudioEngine::isBackgroundMusicPlaying>("isBackgroundMusicPlaying"),
    fn<&SimpleAudioEngine::getBackgroundMusicVolume>("getBackgroundMusicVolume"),
    fn<&SimpleAudioEngine::setBackgroundMusicVolume>("setBackgroundMusicVolume"),
    fn<&SimpleAudioEngine::getEffectsVolume>("getEffectsVolume"),
    fn<&SimpleAudioEngine::setEffectsVolume>("setEffectsVolume"),
    fn<&SimpleAudioEngine::playEffect, false, 1.0f, 0.0f, 1.0f>("playEffect"),
    fn<&SimpleAudioEngine::pauseEffect>("pauseEffect"),
    fn<&SimpleAudioEngine::pauseAllEffects>("pauseAllEffects"),
    fn<&SimpleAudioEngine::resumeEffect>("resumeEffect"),
    fn<&SimpleAudioEngine::resumeAllEffects>("resumeAllEffects"),
    fn<&SimpleAudioEngine::stopEffect>("stopEffect"),
    fn<&SimpleAudioEngine::stopAllEffects>("stopAllEffects"),
    fn<&SimpleAudioEngine::preloadEffect>("preloadEffect"),
    fn<&SimpleAudioEngine::unloadEffect>("unloadEffect"),
};

constexpr Row audioProfile[] = {ctor<AudioProfile>()};
// These bind the data members themselves, with no getter or setter between, so a renamed or
// retyped member of AudioProfile has to be followed here.
constexpr Property audioProfileFields[] = {
    var<&AudioProfile::name>("name"),
    var<&AudioProfile::maxInstances>("maxInstances"),
    var<&AudioProfile::minDelay>("minDelay"),
};

// Every row is static: scripts call these on the class and need no instance. getProfile has two
// overloads, by int and by string, and as picks each by its signature, since the bare name would
// be ambiguous.
constexpr Row audioEngine[] = {
    st<&AudioEngine::lazyInit>("lazyInit"),
    st<&AudioEngine::end>("endToLua"),
    st<[](const std::string& filePath, bool loop, float volume, OrNil<AudioProfile> profile) {
      // This reports and doesn't stop the call: a missing file still goes on to play2d, and the
      // script gets whatever that returns.
      tellOfNoFile("sound", filePath);  // of which the engine says nothing
      // With a path alone this is play2d(path, false, 1.0, none); a script may also pass nil as
      // the profile.
      return AudioEngine::play2d(filePath, loop, volume, profile);
    },
       false, 1.0f, none>("play2d"),
    st<&AudioEngine::setLoop>("setLoop"),
    st<&AudioEngine::isLoop>("isLoop"),
    st<&AudioEngine::setVolume>("setVolume"),
    st<&AudioEngine::getVolume>("getVolume"),
    st<&AudioEngine::pause>("pause"),
    st<&AudioEngine::pauseAll>("pauseAll"),
    st<&AudioEngine::resume>("resume"),
    st<&AudioEngine::resumeAll>("resumeAll"),
    st<&AudioEngine::stop>("stop"),
    st<&AudioEngine::stopAll>("stopAll"),
    st<&AudioEngine::setCurrentTime>("setCurrentTime"),
    st<&AudioEngine::getCurrentTime>("getCurrentTime"),
    st<&AudioEngine::getDuration>("getDuration"),
    st<&AudioEngine::getState>("getState").takes("(audioId: integer) → AudioEngine::AudioState"),
    st<[](int audioId, Handler finished) {
      // The handler is captured by value because the engine calls back after this function has
      // returned, when a reference to the parameter would dangle.
      AudioEngine::setFinishCallback(audioId,
                                     [finished](int id, const std::string& filePath) { finished(id, filePath); });
    }>("setFinishCallback")
        .takes("(audioId: integer, function(audioId, file: string))"),
    st<&AudioEngine::getMaxAudioInstance>("getMaxAudioInstance"),
    st<&AudioEngine::setMaxAudioInstance>("setMaxAudioInstance"),
    st<&AudioEngine::uncache>("uncache"),
    st<&AudioEngine::uncacheAll>("uncacheAll"),
    st<&AudioEngine::getDefaultProfile>("getDefaultProfile"),
    stOver<as<AudioProfile*(int)>(&AudioEngine::getProfile),
           as<AudioProfile*(const std::string&)>(&AudioEngine::getProfile)>("getProfile", 1),
};

}  // namespace

void bindAudio(lua_State* L) {
  bindClass<SimpleAudioEngine>(L, "cc.SimpleAudioEngine", "", simpleAudioEngine);
  bindClass<AudioProfile>(L, "ccexp.AudioProfile", "", audioProfile);
  // The fields go onto a class that is already bound, so this follows the bindClass of
  // AudioProfile.
  addProperties(L, typeOf<AudioProfile>, audioProfileFields);
  bindClass<AudioEngine>(L, "ccexp.AudioEngine", "", audioEngine);
  // There is one hook for the whole engine, so binding again replaces it. The lambda captures
  // nothing, not even L, and hands the ending profile to forget, as the script side has no other
  // word here that the pointer is going.
  AudioEngine::onProfileEnd = [](AudioProfile* profile) { forget(profile); };
}

}  // namespace engine::script
