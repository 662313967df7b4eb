#include "engine/editor/scenebuilder/TimelineActions.h"

#include "engine/audio/simple/SimpleAudioEngine.h"
#include "engine/scene/sprite/Sprite.h"

namespace scenebuilder {

using namespace engine;

CCBSetSpriteFrame* CCBSetSpriteFrame::create(SpriteFrame* frame) { return with(frame); }
void CCBSetSpriteFrame::update(float) {
  if (auto sprite = checked<Sprite>(target.get())) sprite->setSpriteFrame(spriteFrame);
}

CCBSoundEffect* CCBSoundEffect::create(const std::string& soundFile) { return with(soundFile); }
void CCBSoundEffect::update(float) { simpleaudio::SimpleAudioEngine::getInstance()->playEffect(soundFile.c_str()); }

}  // namespace scenebuilder
