// Emits particles and moves them: fire, smoke, rain. This class only keeps the books; create a ParticleSystemQuad, or
// one of the ready effects in ParticlePresets.h. Add the node, and it emits until its duration has passed.
//   auto* fire = ParticleSystemQuad::create("fire.plist");
// Particles draw their start values from std::rand, which nobody seeds here.
#pragma once
#include <string>
#include <vector>

#include "engine/content2d/particles/ParticleSettings.h"
#include "engine/foundation/base/Value.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class ParticleBatchNode;

struct Particle {
  Vec2 pos;                   // from the emitter's reference point
  Vec2 startPos;              // that point at birth
  Color4F color, deltaColor;  // deltas are a second's
  float size = 0, deltaSize = 0;
  float rotation = 0, deltaRotation = 0;
  float timeToLive = 0;
  int atlasIndex = 0;  // of its quad, within the system's block of a batch node's atlas
  // Gravity mode
  Vec2 dir;
  float radialAccel = 0, tangentialAccel = 0;
  // Radius mode; radians
  float angle = 0, deltaAngle = 0, radius = 0, deltaRadius = 0;
};

class ParticleSystem : public Node, public TextureProtocol {
 public:
  using Mode = ParticleSettings::Mode;
  enum class PositionType {
    FREE,      // particles stay where they are when the system moves
    RELATIVE,  // they move with the system's parent, but not with the system
    GROUPED,   // they move with the system
  };

  static ParticleSystem* create(const std::string& plistFile);  // null when the file describes no such effect
  static ParticleSystem* createWithTotalParticles(int count);
  ParticleSystem();
  ~ParticleSystem() override;
  bool init() override { return initWithTotalParticles(150); }
  virtual bool initWithTotalParticles(int count);  // the others go through it, for the derived classes

  // ---- Property lists ----
  bool initWithFile(const std::string& plistFile);
  // The texture is looked for in the directory, which ends in "/".
  bool initWithDictionary(const ValueMap& dictionary, const std::string& directory = "");
  const std::string& getPlistFile() const { return plistFile; }
  const std::string& getConfigName() const { return configName; }

  // ---- Emission ----
  bool addParticle();  // false when the system is full
  void resetSystem();  // from the beginning; the living particles end with the next update
  void stopSystem();   // the living particles stay until their end
  bool isActive() const { return active; }
  bool isFull() const { return particleCount == totalParticles; }
  int getParticleCount() const { return particleCount; }    // alive
  int getTotalParticles() const { return totalParticles; }  // alive at most
  virtual void setTotalParticles(int count);
  bool isAutoRemoveOnFinish() const { return autoRemoveOnFinish; }  // the node leaves with its last particle
  void setAutoRemoveOnFinish(bool remove) { autoRemoveOnFinish = remove; }

  // ---- Time ----
  void update(float delta) override;
  void updateWithNoTime() { update(0); }
  virtual void postStep() {}  // after an update; for subclasses
  void onEnter() override;
  void onExit() override;

  // ---- Settings ----
  const ParticleSettings& getSettings() const { return settings; }
  void setSettings(const ParticleSettings& value) { settings = value; }
  float getDuration() const { return settings.duration; }
  void setDuration(float value) { settings.duration = value; }
  float getEmissionRate() const { return settings.emissionRate; }
  void setEmissionRate(float value) { settings.emissionRate = value; }
  Mode getEmitterMode() const { return settings.mode; }
  void setEmitterMode(Mode value) { settings.mode = value; }
  PositionType getPositionType() const { return positionType; }
  void setPositionType(PositionType value) { positionType = value; }
  const Vec2& getSourcePosition() const { return sourcePosition; }  // of the emitter, in the node
  void setSourcePosition(const Vec2& value) { sourcePosition = value; }
  const Vec2& getPosVar() const { return settings.positionVariance; }
  void setPosVar(const Vec2& value) { settings.positionVariance = value; }
  float getLife() const { return settings.life.value; }
  void setLife(float value) { settings.life.value = value; }
  float getLifeVar() const { return settings.life.variance; }
  void setLifeVar(float value) { settings.life.variance = value; }
  float getAngle() const { return settings.angle.value; }
  void setAngle(float value) { settings.angle.value = value; }
  float getAngleVar() const { return settings.angle.variance; }
  void setAngleVar(float value) { settings.angle.variance = value; }
  float getStartSize() const { return settings.startSize.value; }
  void setStartSize(float value) { settings.startSize.value = value; }
  float getStartSizeVar() const { return settings.startSize.variance; }
  void setStartSizeVar(float value) { settings.startSize.variance = value; }
  float getEndSize() const { return settings.endSize.value; }
  void setEndSize(float value) { settings.endSize.value = value; }
  float getEndSizeVar() const { return settings.endSize.variance; }
  void setEndSizeVar(float value) { settings.endSize.variance = value; }
  float getStartSpin() const { return settings.startSpin.value; }
  void setStartSpin(float value) { settings.startSpin.value = value; }
  float getStartSpinVar() const { return settings.startSpin.variance; }
  void setStartSpinVar(float value) { settings.startSpin.variance = value; }
  float getEndSpin() const { return settings.endSpin.value; }
  void setEndSpin(float value) { settings.endSpin.value = value; }
  float getEndSpinVar() const { return settings.endSpin.variance; }
  void setEndSpinVar(float value) { settings.endSpin.variance = value; }
  const Color4F& getStartColor() const { return settings.startColor; }
  void setStartColor(const Color4F& value) { settings.startColor = value; }
  const Color4F& getStartColorVar() const { return settings.startColorVariance; }
  void setStartColorVar(const Color4F& value) { settings.startColorVariance = value; }
  const Color4F& getEndColor() const { return settings.endColor; }
  void setEndColor(const Color4F& value) { settings.endColor = value; }
  const Color4F& getEndColorVar() const { return settings.endColorVariance; }
  void setEndColorVar(const Color4F& value) { settings.endColorVariance = value; }

  // ---- Settings of the gravity mode ----
  const Vec2& getGravity() const { return settings.gravity; }
  void setGravity(const Vec2& value) { settings.gravity = value; }
  float getSpeed() const { return settings.speed.value; }
  void setSpeed(float value) { settings.speed.value = value; }
  float getSpeedVar() const { return settings.speed.variance; }
  void setSpeedVar(float value) { settings.speed.variance = value; }
  float getTangentialAccel() const { return settings.tangentialAccel.value; }
  void setTangentialAccel(float value) { settings.tangentialAccel.value = value; }
  float getTangentialAccelVar() const { return settings.tangentialAccel.variance; }
  void setTangentialAccelVar(float value) { settings.tangentialAccel.variance = value; }
  float getRadialAccel() const { return settings.radialAccel.value; }
  void setRadialAccel(float value) { settings.radialAccel.value = value; }
  float getRadialAccelVar() const { return settings.radialAccel.variance; }
  void setRadialAccelVar(float value) { settings.radialAccel.variance = value; }
  bool getRotationIsDir() const { return settings.rotationIsDir; }
  void setRotationIsDir(bool value) { settings.rotationIsDir = value; }

  // ---- Settings of the radius mode ----
  float getStartRadius() const { return settings.startRadius.value; }
  void setStartRadius(float value) { settings.startRadius.value = value; }
  float getStartRadiusVar() const { return settings.startRadius.variance; }
  void setStartRadiusVar(float value) { settings.startRadius.variance = value; }
  float getEndRadius() const { return settings.endRadius.value; }
  void setEndRadius(float value) { settings.endRadius.value = value; }
  float getEndRadiusVar() const { return settings.endRadius.variance; }
  void setEndRadiusVar(float value) { settings.endRadius.variance = value; }
  float getRotatePerSecond() const { return settings.rotatePerSecond.value; }
  void setRotatePerSecond(float value) { settings.rotatePerSecond.value = value; }
  float getRotatePerSecondVar() const { return settings.rotatePerSecond.variance; }
  void setRotatePerSecondVar(float value) { settings.rotatePerSecond.variance = value; }

  // ---- Look ----
  Texture2D* getTexture() const override { return texture; }
  void setTexture(Texture2D* value) override;  // null is refused
  const BlendFunc& getBlendFunc() const override { return blendFunc; }
  void setBlendFunc(const BlendFunc& value) override;
  bool isBlendAdditive() const { return blendFunc == BlendFunc::ADDITIVE; }
  void setBlendAdditive(bool additive);
  bool isOpacityModifyRGB() const override { return opacityModifyRGB; }
  void setOpacityModifyRGB(bool modify) override { opacityModifyRGB = modify; }

  // ---- In a batch node ----
  ParticleBatchNode* getBatchNode() const;
  // The batch draws only its children, so adding and removing is what counts; while the system is one, this is ignored.
  void setBatchNode(ParticleBatchNode* batch);
  int getAtlasIndex() const { return atlasIndex; }  // the first quad of its block in the batch's atlas
  void setAtlasIndex(int index);                    // ignored in a batch, which hands out the blocks

 protected:
  virtual void updateQuadWithParticle(const Particle&, const Vec2& /*position*/) {}
  virtual void updateBlendFunc();
  // Before the system or its batch is drawn: what that was told to blend with, and what it is drawn with.
  virtual void fitColors(const BlendFunc& /*told*/, const BlendFunc& /*drawn*/) {}
  bool isBatched() const { return batched; }

  friend class ParticleBatchNode;
  virtual void joinBatch(ParticleBatchNode* batch, int firstQuad);  // the block is ready
  virtual void leaveBatch();
  bool resize(int count);  // false leaves everything as it is, unless a batch has no memory for the new size
  void numberParticles();

  ParticleSettings settings;
  Vec2 sourcePosition;
  PositionType positionType = PositionType::FREE;
  std::vector<Particle> particles;  // the first particleCount of them are alive
  int particleCount = 0;
  int totalParticles = 0;  // never more than there are records
  int particleIndex = 0;   // of the one that an update is at; afterwards the number of those that were drawn
  RefPtr<Texture2D> texture;
  BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
  bool opacityModifyRGB = false;  // colours are multiplied by their alpha

 private:
  void emit(float delta);
  void initParticle(Particle& particle);
  void moveParticle(Particle& particle, float delta) const;
  void removeParticle(Particle& particle);
  bool readTexture(const ValueMap& dictionary, const std::string& directory);

  std::string plistFile, configName;
  bool active = true;
  bool autoRemoveOnFinish = false;
  float elapsed = 0;      // seconds of emission
  float emitCounter = 0;  // seconds for which no particle was emitted yet
  int moveSign = 1;       // -1: particles move the other way, in radius mode only up and down
  WeakPtr<ParticleBatchNode> batchNode;
  bool batched = false;  // it has a block in that node's atlas and draws nothing itself
  int atlasIndex = 0;
};

}  // namespace engine
