/*
 * Keeps a pool of particle records and advances it with each update(): emit() adds newborns first,
 * then every living record is aged, moved and passed to updateQuadWithParticle(). The living are
 * packed at the front of the vector, so a birth appends at particleCount and a death moves the
 * last living record into the gap. initParticle() draws a record's values once, along with changes
 * per second that moveParticle() adds up, so most later changes of the settings reach only
 * newborns. One of the init methods has to size the pool before anything can be emitted, and
 * onEnter() starts the updates.
 */
#include "engine/content2d/particles/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/angles.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"

namespace engine {

namespace {

float randomBetweenMinusOneAndOne() { return 2 * (float(std::rand()) / 2147483648.f) - 1; }
float pick(float value, float variance) { return value + variance * randomBetweenMinusOneAndOne(); }
float pick(const Varied& varied) { return pick(varied.value, varied.variance); }
Color4F pick(const Color4F& color, const Color4F& variance) {
  // Value plus variance may leave the range of a colour: 0.9 with a variance of 0.3 can reach 1.2
  // and is cut to 1.
  auto component = [](float value, float range) { return std::clamp(pick(value, range), 0.f, 1.f); };
  return {component(color.r, variance.r), component(color.g, variance.g), component(color.b, variance.b),
          component(color.a, variance.a)};  // in braces: in this order
}
// The comparison is false for NaN, so that comes out as 0 too.
float notBelowZero(float value) { return value > 0 ? value : 0; }

}  // namespace

// ---- Creation ----

ParticleSystem* ParticleSystem::create(const std::string& plistFile) {
  return make<ParticleSystem, &ParticleSystem::initWithFile>(plistFile);
}

ParticleSystem* ParticleSystem::createWithTotalParticles(int count) {
  return make<ParticleSystem, &ParticleSystem::initWithTotalParticles>(count);
}

ParticleSystem::ParticleSystem() = default;
ParticleSystem::~ParticleSystem() = default;

bool ParticleSystem::initWithTotalParticles(int count) {
  // Cleared before resize(), which would otherwise carry living particles over into the new start.
  particleCount = particleIndex = 0;
  if (!resize(count)) return false;
  active = true;
  blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
  positionType = PositionType::FREE;
  settings.mode = Mode::GRAVITY;
  autoRemoveOnFinish = false;
  return true;
}

// The pool grows but does not shrink: with 100 records and a count of 40, the vector keeps its 100
// and only totalParticles and the number of the living are cut.
bool ParticleSystem::resize(int count) {
  constexpr int most = 1 << 20;  // more is a script's mistake, not an effect
  if (count < 0 || count > most) {
    log("ParticleSystem: cannot have %d particles", count);
    return false;
  }
  // In a batch node the system's block gets another size.
  RefPtr<ParticleBatchNode> batch = batched ? batchNode.get() : nullptr;
  // The block is given back while totalParticles still has the old value, and asked for again once
  // the new one is set. batchNode is weak, so the local reference holds the batch in between.
  if (batch) batch->removeBlock(this);
  if (count > int(particles.size())) particles.resize(std::size_t(count));
  // Deaths shuffle the quads among the records. After a cut from 100 to 40 a living record might
  // still own quad 99, outside the new block, so record i gets quad i again.
  numberParticles();
  totalParticles = count;
  particleCount = std::min(particleCount, count);
  particleIndex = std::min(particleIndex, count);
  return !batch || batch->insertBlock(this);
}

void ParticleSystem::numberParticles() {
  for (std::size_t i = 0; i < particles.size(); ++i) particles[i].atlasIndex = int(i);
}

void ParticleSystem::setTotalParticles(int count) { resize(count); }

// ---- Emission ----

bool ParticleSystem::addParticle() {
  if (isFull()) return false;
  // initParticle() leaves atlasIndex alone: the newborn takes over the quad that its record
  // already owns.
  initParticle(particles[std::size_t(particleCount)]);
  ++particleCount;
  return true;
}

void ParticleSystem::resetSystem() {
  active = true;
  elapsed = 0;
  // The count stays, so that the next update takes each of them through removeParticle(), which
  // also disables its quad in a batch. emit() runs before that, so a full system gets its first
  // new particles one update later.
  for (int i = 0; i < particleCount; ++i) particles[std::size_t(i)].timeToLive = 0;
}

void ParticleSystem::stopSystem() {
  active = false;
  elapsed = settings.duration;
  emitCounter = 0;
}

// Every setting draws its random number at a fixed place in the row. A new one draws last, in both modes, or each
// effect would look different with the same seed.
void ParticleSystem::initParticle(Particle& p) {
  const ParticleSettings& s = settings;
  // Life is drawn first because all the deltas are divided by it. With a life of 0 they are
  // useless, but update() removes such a particle before it is moved.
  p.timeToLive = notBelowZero(pick(s.life));
  p.pos.x = pick(sourcePosition.x, s.positionVariance.x);
  p.pos.y = pick(sourcePosition.y, s.positionVariance.y);

  p.color = pick(s.startColor, s.startColorVariance);
  const Color4F end = pick(s.endColor, s.endColorVariance);
  // Change per second: red going from 1 to 0 within 2 seconds gives -0.5.
  p.deltaColor = {(end.r - p.color.r) / p.timeToLive, (end.g - p.color.g) / p.timeToLive,
                  (end.b - p.color.b) / p.timeToLive, (end.a - p.color.a) / p.timeToLive};
  p.size = notBelowZero(pick(s.startSize));
  p.deltaSize = s.endSize.value == -1 ? 0 : (notBelowZero(pick(s.endSize)) - p.size) / p.timeToLive;
  p.rotation = pick(s.startSpin);
  p.deltaRotation = (pick(s.endSpin) - p.rotation) / p.timeToLive;

  if (positionType == PositionType::FREE)
    p.startPos = PointApplyTransform(Vec2(), Scene::placeUncarried(*this));
  else if (positionType == PositionType::RELATIVE)
    p.startPos = position;

  const float angle = pick(s.angle) * radiansPerDegree;
  if (s.mode == Mode::GRAVITY) {
    p.dir = Vec2(std::cos(angle), std::sin(angle)) * pick(s.speed);
    p.radialAccel = pick(s.radialAccel);
    p.tangentialAccel = pick(s.tangentialAccel);
    // Spin counts against the emission angle: flying straight up, at 90 degrees, gives a rotation
    // of -90. This replaces the start spin drawn above, while deltaRotation stays as it was
    // computed.
    if (s.rotationIsDir) p.rotation = std::atan2(p.dir.y, p.dir.x) * -degreesPerRadian;
  } else {
    p.radius = pick(s.startRadius);
    // Drawn even if the start radius is kept, so that the random numbers after it stay in step.
    const float endRadius = pick(s.endRadius);
    p.deltaRadius = s.endRadius.value == -1 ? 0 : (endRadius - p.radius) / p.timeToLive;
    p.angle = angle;
    p.deltaAngle = pick(s.rotatePerSecond) * radiansPerDegree;
  }
}

// ---- Time ----

void ParticleSystem::onEnter() {
  Node::onEnter();
  scheduleUpdateWithPriority(1);  // after the updates that move the node
}

void ParticleSystem::onExit() {
  unscheduleUpdate();
  Node::onExit();
}

void ParticleSystem::emit(float delta) {
  if (!active || settings.emissionRate == 0) return;
  // A full system gathers no time, so waiting for a free place does not build up a burst.
  // Otherwise, at 10 particles a second and a delta of 0.25, two are born and 0.05 seconds are
  // left for the next update.
  if (particleCount < totalParticles) {
    const float interval = 1 / settings.emissionRate;
    emitCounter += delta;
    while (emitCounter > interval && addParticle()) emitCounter -= interval;
  }
  elapsed += delta;
  // Checked after emitting, so even a duration of 0 gives one step of emission.
  if (settings.duration != -1 && settings.duration < elapsed) stopSystem();
}

void ParticleSystem::update(float delta) {
  emit(delta);

  // Where the emitter is now; particles that were born elsewhere are drawn as far away from it as it has moved since.
  Vec2 now;
  Mat4 worldToNode;
  if (positionType == PositionType::FREE) {
    const Mat4 place = Scene::placeUncarried(*this);
    now = PointApplyTransform(Vec2(), place);
    // The movement is measured in the space of startPos and has to be turned back into the node's
    // own.
    worldToNode = place.getInversed();
  } else if (positionType == PositionType::RELATIVE) {
    now = position;
  }
  const float* m = worldToNode.m;

  particleIndex = 0;
  // The index moves on only past a survivor. After a removal the same place holds another record,
  // which has not been updated yet.
  while (particleIndex < particleCount) {
    Particle& p = particles[std::size_t(particleIndex)];
    p.timeToLive -= delta;
    if (!(p.timeToLive > 0)) {
      removeParticle(p);
      if (particleCount || !autoRemoveOnFinish) continue;
      unscheduleUpdate();
      // Leaving the parent may drop the last reference to this node, so one is held until the
      // return, and nothing of the loop may run afterwards.
      RefPtr<Node> self = this;
      return removeFromParentAndCleanup(true);
    }
    moveParticle(p, delta);
    Vec2 place = p.pos;
    if (positionType != PositionType::GROUPED) {
      // If the emitter went from x = 100 to 130, a particle with pos.x = 5 is placed at -25 and so
      // still appears at 105.
      const Vec2 moved = now - p.startPos;
      // Only the matrix's rotation and scale are applied: a difference between two points must not
      // be shifted by the translation.
      place -= positionType == PositionType::RELATIVE
                   ? moved
                   : Vec2(m[0] * moved.x + m[4] * moved.y, m[1] * moved.x + m[5] * moved.y);
    }
    if (batched) place += position;  // the batch draws all its systems in its own space
    updateQuadWithParticle(p, place);
    ++particleIndex;
  }
  if (visible && !batched) postStep();
}

void ParticleSystem::moveParticle(Particle& p, float delta) const {
  if (settings.mode == Mode::RADIUS) {
    p.angle += p.deltaAngle * delta;
    p.radius += p.deltaRadius * delta;
    // Angle 0 lies to the left of the centre: a radius of 10 gives (-10, 0).
    p.pos = {-std::cos(p.angle) * p.radius, -std::sin(p.angle) * p.radius * float(moveSign)};
  } else {
    const float distance = p.pos.length();
    // In the very centre there is no outward direction. The zero vector avoids a division by zero
    // and leaves gravity alone to act.
    const Vec2 outwards = distance > 0 ? p.pos / distance : Vec2();
    p.dir += (outwards * p.radialAccel + outwards.getPerp() * p.tangentialAccel + settings.gravity) * delta;
    p.pos += p.dir * (delta * float(moveSign));
  }
  p.color = {p.color.r + p.deltaColor.r * delta, p.color.g + p.deltaColor.g * delta, p.color.b + p.deltaColor.b * delta,
             p.color.a + p.deltaColor.a * delta};
  p.size = notBelowZero(p.size + p.deltaSize * delta);
  p.rotation += p.deltaRotation * delta;
}

void ParticleSystem::removeParticle(Particle& p) {
  // Kept aside because the copy below overwrites it. If record 0 with quad 0 dies and the last
  // living one is record 2 with quad 2, record 0 then holds the survivor with quad 2, and record 2
  // is free with quad 0.
  const int quad = p.atlasIndex;
  Particle& last = particles[std::size_t(--particleCount)];
  if (&p != &last) p = last;
  last.atlasIndex = quad;  // each record keeps a quad of its own
  if (batched && batchNode) batchNode->disableParticle(atlasIndex + quad);
}

// ---- Look ----

void ParticleSystem::setTexture(Texture2D* value) {
  if (!value) return log("ParticleSystem::setTexture: there is no texture");
  if (texture == value) return;
  texture = value;
  updateBlendFunc();
}

void ParticleSystem::setBlendFunc(const BlendFunc& value) {
  if (blendFunc == value) return;
  blendFunc = value;
  updateBlendFunc();
}

void ParticleSystem::updateBlendFunc() {
  if (!texture) return;
  opacityModifyRGB = false;
  // Only the premultiplied blending is fitted to the texture; any other choice stands as it was
  // made.
  if (blendFunc != BlendFunc::ALPHA_PREMULTIPLIED) return;
  if (texture->hasPremultipliedAlpha())
    opacityModifyRGB = true;
  else
    blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
}

// Without a texture, switching additive off assumes premultiplied alpha; setTexture() corrects
// that once the texture is known.
void ParticleSystem::setBlendAdditive(bool additive) {
  if (additive)
    blendFunc = BlendFunc::ADDITIVE;
  else if (texture && !texture->hasPremultipliedAlpha())
    blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
  else
    blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
}

// ---- In a batch node ----

ParticleBatchNode* ParticleSystem::getBatchNode() const { return batchNode; }

void ParticleSystem::setBatchNode(ParticleBatchNode* batch) {
  if (!batched) batchNode = batch;
}

void ParticleSystem::setAtlasIndex(int index) {
  if (!batched) atlasIndex = index;
}

void ParticleSystem::joinBatch(ParticleBatchNode* batch, int firstQuad) {
  batchNode = batch;
  // This flag, and not batchNode, tells whether there is a block: setBatchNode() can name a node
  // that the system has not joined.
  batched = true;
  atlasIndex = firstQuad;
  numberParticles();
}

void ParticleSystem::leaveBatch() {
  batchNode = nullptr;
  batched = false;
  atlasIndex = 0;
}

}  // namespace engine
