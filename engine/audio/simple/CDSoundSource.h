// One source of a sound engine, kept for its owner: it can be tuned while it plays, and no other sound takes it.
#pragma once
#include "engine/audio/simple/CDSoundEngine.h"
#include "engine/foundation/base/RefPtr.h"

namespace simpleaudio {

class CDSoundSource : public CDAudioInterruptProtocol {
 public:
  CDSoundSource(CDSoundEngine* engine, int sourceIndex, int soundId);
  ~CDSoundSource() override;

  bool play();
  bool pause();
  bool stop();
  bool rewind();
  bool isPlaying() const;

  float pitch() const { return get(AL_PITCH); }
  void setPitch(float pitch) { set(AL_PITCH, pitch); }
  float gain() const { return muted ? gainBeforeMute : get(AL_GAIN); }
  void setGain(float gain);
  float pan() const { return panning; }
  void setPan(float pan);  // -1 left to 1 right
  bool looping() const;
  void setLooping(bool looping);

  int soundId() const { return sound; }
  void setSoundId(int soundId);
  float durationInSeconds() const { return engine ? engine->bufferDurationInSeconds(sound) : -1; }

  bool mute() const override { return muted; }
  void setMute(bool mute) override;
  bool enabled() const override { return switchedOn; }
  void setEnabled(bool enabled) override;
  int lastError() const { return error; }

 private:
  float get(ALenum property) const;
  void set(ALenum property, float value);
  template <class Change>
  bool change(Change change);

  engine::WeakPtr<CDSoundEngine> engine;
  int index, sound;
  float gainBeforeMute = 1, panning = 0;
  bool muted = false, switchedOn = true;
  int error = 0;
};

}  // namespace simpleaudio
