// Ready effects: ParticleFire::create() burns at the middle of the window's lower edge. All are settings over a soft
// white spot, so any of them can be tuned further.
#pragma once
#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/foundation/base/make.h"

namespace engine {

struct ParticlePreset;  // the table is in ParticlePresets.cpp

class ParticlePresetSystem : public ParticleSystemQuad {
 protected:
  explicit ParticlePresetSystem(int preset);
  ~ParticlePresetSystem() override;

 public:
  bool init() override;
  bool initWithTotalParticles(int count) override;

 private:
  const ParticlePreset& preset;
};

template <int Index>  // in the table
class ParticlePresetClass : public ParticlePresetSystem {
 public:
  ParticlePresetClass() : ParticlePresetSystem(Index) {}
  static ParticlePresetClass* create() { return make<ParticlePresetClass>(); }
  static ParticlePresetClass* createWithTotalParticles(int count) {
    return make<ParticlePresetClass, &ParticlePresetSystem::initWithTotalParticles>(count);
  }
};

using ParticleFire = ParticlePresetClass<0>;
using ParticleFireworks = ParticlePresetClass<1>;
using ParticleSun = ParticlePresetClass<2>;
using ParticleGalaxy = ParticlePresetClass<3>;
using ParticleFlower = ParticlePresetClass<4>;
using ParticleMeteor = ParticlePresetClass<5>;
using ParticleSpiral = ParticlePresetClass<6>;
using ParticleExplosion = ParticlePresetClass<7>;
using ParticleSmoke = ParticlePresetClass<8>;
using ParticleSnow = ParticlePresetClass<9>;
using ParticleRain = ParticlePresetClass<10>;

}  // namespace engine
