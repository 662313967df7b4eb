// Changes one property of a sound over time: fades, pans, bends. The owner calls modify() with the progress from 0
// to 1.
//   CDSoundSourceFader fade(source, CDFloatInterpolator::SCurve, 1, 0);
#pragma once
#include "engine/audio/simple/CDLongAudioSource.h"
#include "engine/audio/simple/CDSoundSource.h"

namespace simpleaudio {

struct CDFloatInterpolator {
  enum Type { Linear, SCurve, Exponential };
  Type interpolationType;
  float start, end;
  float interpolate(float progress) const;
};

template <class Target, auto Get, auto Set, auto Stop>
class CDPropertyModifier {
 public:
  CDPropertyModifier(Target* target, CDFloatInterpolator::Type type, float startValue, float endValue)
      : interpolator{type, startValue, endValue}, target(target) {}

  void modify(float progress) {
    if (progress < 1) return (target->*Set)(interpolator.interpolate(progress));
    (target->*Set)(interpolator.end);
    if (stopTargetWhenComplete) (target->*Stop)();
  }
  float value() const { return (target->*Get)(); }

  float startValue() const { return interpolator.start; }
  void setStartValue(float start) { interpolator.start = start; }
  float endValue() const { return interpolator.end; }
  void setEndValue(float end) { interpolator.end = end; }

  CDFloatInterpolator interpolator;
  bool stopTargetWhenComplete = false;

 private:
  engine::RefPtr<Target> target;
};

using CDSoundSourceFader =
    CDPropertyModifier<CDSoundSource, &CDSoundSource::gain, &CDSoundSource::setGain, &CDSoundSource::stop>;
using CDSoundSourcePanner =
    CDPropertyModifier<CDSoundSource, &CDSoundSource::pan, &CDSoundSource::setPan, &CDSoundSource::stop>;
using CDSoundSourcePitchBender =
    CDPropertyModifier<CDSoundSource, &CDSoundSource::pitch, &CDSoundSource::setPitch, &CDSoundSource::stop>;
using CDSoundEngineFader = CDPropertyModifier<CDSoundEngine, &CDSoundEngine::masterGain, &CDSoundEngine::setMasterGain,
                                              &CDSoundEngine::stopAllSounds>;
using CDLongAudioSourceFader = CDPropertyModifier<CDLongAudioSource, &CDLongAudioSource::volume,
                                                  &CDLongAudioSource::setVolume, &CDLongAudioSource::pause>;

}  // namespace simpleaudio
