#include "engine/audio/simple/CDLongAudioSource.h"

#include <utility>

#include "engine/audio/simple/CDUtilities.h"
#include "engine/foundation/base/RefPtr.h"
#include "kit/stream.h"

namespace simpleaudio {

CDLongAudioSource::CDLongAudioSource() = default;
CDLongAudioSource::~CDLongAudioSource() = default;

void CDLongAudioSource::load(const std::string& path) {
  if (player && path == filePath) {
    pause();
    rewind();
    return;
  }
  player = kit::MusicPlayer::open(CDUtilities::fullPathFromRelativePath(path));
  filePath = path;
  if (!player) return CDUtilities::tellOfNoSound(path);
  player->onFinished = [this] {
    engine::RefPtr<CDLongAudioSource> self(this);
    if (auto call = didFinishPlaying) call(*this);
  };
  player->setVolume(muted ? 0 : gain);
  player->setLoops(loops);
  if (auto call = fileDidChange) call(*this);
}

void CDLongAudioSource::play() {
  if (!switchedOn) return;
  suspended = isPaused = stopped = false;
  if (player) player->play();
}
void CDLongAudioSource::stop() {
  isPaused = false;
  stopped = true;
  if (player) player->stop();
}
void CDLongAudioSource::pause() {
  isPaused = true;
  if (player) player->pause();
}
void CDLongAudioSource::rewind() {
  isPaused = stopped = false;
  if (!player) return;
  player->setTime(0);
  if (switchedOn) player->play();
}
void CDLongAudioSource::resume() {
  if (stopped || !switchedOn) return;
  isPaused = false;
  if (player && !player->finished()) player->play();  // what has ended meanwhile does not begin again
}
bool CDLongAudioSource::isPlaying() const { return player && player->playing(); }

void CDLongAudioSource::setVolume(float volume) {
  gain = volume;
  if (player && !muted) player->setVolume(gain);
}
void CDLongAudioSource::setNumberOfLoops(int count) {
  loops = count;
  if (player) player->setLoops(loops);
}
void CDLongAudioSource::setMute(bool mute) {
  if (std::exchange(muted, mute) != mute && player) player->setVolume(muted ? 0 : gain);
}
void CDLongAudioSource::setEnabled(bool enabled) {
  if (std::exchange(switchedOn, enabled) == enabled || enabled) return;
  pause();
  if (player) player->setTime(0);
}

void CDLongAudioSource::suspend(bool remember) {
  suspended = remember && isPlaying();
  stop();
}
void CDLongAudioSource::continueAfterSuspension() {
  if (suspended) play();
}

}  // namespace simpleaudio
