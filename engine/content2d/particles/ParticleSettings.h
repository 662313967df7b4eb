// What makes one particle effect differ from another: all that a new particle draws its values from. A new setting
// needs its key in ParticleSystemFile.cpp, and its place in ParticleSystem::initParticle.
#pragma once
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

struct Varied {  // each particle draws from value - variance to value + variance
  float value = 0, variance = 0;
};

struct ParticleSettings {
  enum class Mode {
    GRAVITY,  // particles fly freely
    RADIUS,   // they circle around the system
  };

  Mode mode = Mode::GRAVITY;
  float duration = 0;                   // seconds of emission; -1: for ever
  float emissionRate = 0;               // particles a second
  Vec2 positionVariance = {};           // half the sides of the rectangle in which particles are born
  Varied life = {};                     // seconds
  Varied angle = {};                    // of emission: degrees, 0 is to the right, counter-clockwise
  Varied startSize = {}, endSize = {};  // points; an end size of -1 keeps the start size
  Varied startSpin = {}, endSpin = {};  // degrees
  Color4F startColor = {}, startColorVariance = {}, endColor = {}, endColorVariance = {};

  // ---- Gravity mode: particles fly off and are pulled ----
  Vec2 gravity = {};
  Varied speed = {}, tangentialAccel = {}, radialAccel = {};
  bool rotationIsDir = false;  // they point where they fly at first

  // ---- Radius mode: particles circle around the emitter ----
  Varied startRadius = {}, endRadius = {};  // an end radius of -1 keeps the start radius
  Varied rotatePerSecond = {};              // degrees
};

}  // namespace engine
