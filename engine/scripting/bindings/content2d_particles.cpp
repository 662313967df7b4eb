// The classes of engine/content2d/particles.
#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/content2d/particles/ParticlePresets.h"
#include "engine/foundation/events/EventCustom.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/blending.h"

namespace engine::script {

namespace {

constexpr Row particleBatchNode[] = {
    fn<&ParticleBatchNode::setTexture>("setTexture"),
    fn<&ParticleBatchNode::disableParticle>("disableParticle"),
    fn<&ParticleBatchNode::getTexture>("getTexture"),
    fn<[](ParticleBatchNode& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&ParticleBatchNode::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
    fn<[](ParticleBatchNode&) { return Nil(); }>("getTextureAtlas"),
    fn<&ParticleBatchNode::insertChild>("insertChild"),
    fn<&ParticleBatchNode::removeChildAtIndex>("removeChildAtIndex"),
    st<&ParticleBatchNode::create, 500>("create"),
    st<&ParticleBatchNode::createWithTexture, 500>("createWithTexture"),
    setBlendFunc<ParticleBatchNode>,
};

constexpr Row particleSystem[] = {
    fn<&ParticleSystem::getStartSizeVar>("getStartSizeVar"),
    fn<&ParticleSystem::getTexture>("getTexture"),
    fn<&ParticleSystem::isFull>("isFull"),
    fn<&ParticleSystem::getBatchNode>("getBatchNode"),
    fn<&ParticleSystem::getStartColor>("getStartColor"),
    fn<&ParticleSystem::getPositionType>("getPositionType"),
    fn<&ParticleSystem::setPosVar>("setPosVar"),
    fn<&ParticleSystem::getEndSpin>("getEndSpin"),
    fn<&ParticleSystem::setRotatePerSecondVar>("setRotatePerSecondVar"),
    fn<&ParticleSystem::getStartSpinVar>("getStartSpinVar"),
    fn<&ParticleSystem::getRadialAccelVar>("getRadialAccelVar"),
    fn<&ParticleSystem::getEndSizeVar>("getEndSizeVar"),
    fn<&ParticleSystem::setRotation>("setRotation"),
    fn<&ParticleSystem::setTangentialAccel>("setTangentialAccel"),
    fn<&ParticleSystem::setScaleY>("setScaleY"),
    fn<&ParticleSystem::setScaleX>("setScaleX"),
    fn<&ParticleSystem::getRadialAccel>("getRadialAccel"),
    fn<&ParticleSystem::setStartRadius>("setStartRadius"),
    fn<&ParticleSystem::setRotatePerSecond>("setRotatePerSecond"),
    fn<&ParticleSystem::setEndSize>("setEndSize"),
    fn<&ParticleSystem::getGravity>("getGravity"),
    fn<&ParticleSystem::getTangentialAccel>("getTangentialAccel"),
    fn<&ParticleSystem::setEndRadius>("setEndRadius"),
    fn<&ParticleSystem::getSpeed>("getSpeed"),
    fn<&ParticleSystem::getAngle>("getAngle"),
    fn<&ParticleSystem::setEndColor>("setEndColor"),
    fn<&ParticleSystem::setStartSpin>("setStartSpin"),
    fn<&ParticleSystem::setDuration>("setDuration"),
    fn<&ParticleSystem::setTexture>("setTexture"),
    fn<&ParticleSystem::getPosVar>("getPosVar"),
    fn<&ParticleSystem::updateWithNoTime>("updateWithNoTime"),
    fn<&ParticleSystem::isBlendAdditive>("isBlendAdditive"),
    fn<&ParticleSystem::getSpeedVar>("getSpeedVar"),
    fn<&ParticleSystem::setPositionType>("setPositionType"),
    fn<&ParticleSystem::stopSystem>("stopSystem"),
    fn<&ParticleSystem::getSourcePosition>("getSourcePosition"),
    fn<&ParticleSystem::setLifeVar>("setLifeVar"),
    fn<&ParticleSystem::setTotalParticles>("setTotalParticles"),
    fn<&ParticleSystem::setEndColorVar>("setEndColorVar"),
    fn<&ParticleSystem::getAtlasIndex>("getAtlasIndex"),
    fn<&ParticleSystem::getStartSize>("getStartSize"),
    fn<&ParticleSystem::setStartSpinVar>("setStartSpinVar"),
    fn<&ParticleSystem::resetSystem>("resetSystem"),
    fn<&ParticleSystem::setAtlasIndex>("setAtlasIndex"),
    fn<&ParticleSystem::setTangentialAccelVar>("setTangentialAccelVar"),
    fn<&ParticleSystem::setEndRadiusVar>("setEndRadiusVar"),
    fn<&ParticleSystem::getEndRadius>("getEndRadius"),
    fn<&ParticleSystem::isOpacityModifyRGB>("isOpacityModifyRGB"),
    fn<&ParticleSystem::isActive>("isActive"),
    fn<&ParticleSystem::setRadialAccelVar>("setRadialAccelVar"),
    fn<&ParticleSystem::setStartSize>("setStartSize"),
    fn<&ParticleSystem::setSpeed>("setSpeed"),
    fn<&ParticleSystem::getStartSpin>("getStartSpin"),
    fn<&ParticleSystem::getRotatePerSecond>("getRotatePerSecond"),
    fn<&ParticleSystem::setEmitterMode>("setEmitterMode"),
    fn<&ParticleSystem::getDuration>("getDuration"),
    fn<&ParticleSystem::setSourcePosition>("setSourcePosition"),
    fn<&ParticleSystem::getEndSpinVar>("getEndSpinVar"),
    fn<&ParticleSystem::setBlendAdditive>("setBlendAdditive"),
    fn<&ParticleSystem::setLife>("setLife"),
    fn<&ParticleSystem::setAngleVar>("setAngleVar"),
    fn<&ParticleSystem::setRotationIsDir>("setRotationIsDir"),
    fn<&ParticleSystem::setEndSizeVar>("setEndSizeVar"),
    fn<&ParticleSystem::setAngle>("setAngle"),
    fn<&ParticleSystem::setBatchNode>("setBatchNode"),
    fn<&ParticleSystem::getTangentialAccelVar>("getTangentialAccelVar"),
    fn<&ParticleSystem::getEmitterMode>("getEmitterMode"),
    fn<&ParticleSystem::setEndSpinVar>("setEndSpinVar"),
    fn<&ParticleSystem::getAngleVar>("getAngleVar"),
    fn<&ParticleSystem::setStartColor>("setStartColor"),
    fn<&ParticleSystem::getRotatePerSecondVar>("getRotatePerSecondVar"),
    fn<&ParticleSystem::getEndSize>("getEndSize"),
    fn<&ParticleSystem::getLife>("getLife"),
    fn<&ParticleSystem::setSpeedVar>("setSpeedVar"),
    fn<&ParticleSystem::setAutoRemoveOnFinish>("setAutoRemoveOnFinish"),
    fn<&ParticleSystem::setGravity>("setGravity"),
    fn<&ParticleSystem::postStep>("postStep"),
    fn<&ParticleSystem::setEmissionRate>("setEmissionRate"),
    fn<&ParticleSystem::getEndColorVar>("getEndColorVar"),
    fn<&ParticleSystem::getRotationIsDir>("getRotationIsDir"),
    fn<as<void(float)>(&Node::setScale)>("setScale"),
    fn<&ParticleSystem::getEmissionRate>("getEmissionRate"),
    fn<&ParticleSystem::getEndColor>("getEndColor"),
    fn<&ParticleSystem::getLifeVar>("getLifeVar"),
    fn<&ParticleSystem::setStartSizeVar>("setStartSizeVar"),
    fn<&ParticleSystem::setOpacityModifyRGB>("setOpacityModifyRGB"),
    fn<&ParticleSystem::addParticle>("addParticle"),
    fn<&ParticleSystem::getStartRadius>("getStartRadius"),
    fn<&ParticleSystem::getParticleCount>("getParticleCount"),
    fn<&ParticleSystem::getStartRadiusVar>("getStartRadiusVar"),
    fn<&ParticleSystem::setStartColorVar>("setStartColorVar"),
    fn<&ParticleSystem::setEndSpin>("setEndSpin"),
    fn<&ParticleSystem::setRadialAccel>("setRadialAccel"),
    fn<&ParticleSystem::isAutoRemoveOnFinish>("isAutoRemoveOnFinish"),
    fn<&ParticleSystem::getTotalParticles>("getTotalParticles"),
    fn<&ParticleSystem::setStartRadiusVar>("setStartRadiusVar"),
    fn<&ParticleSystem::getEndRadiusVar>("getEndRadiusVar"),
    fn<&ParticleSystem::getStartColorVar>("getStartColorVar"),
    st<&ParticleSystem::create>("create"),
    st<&ParticleSystem::createWithTotalParticles>("createWithTotalParticles"),
    setBlendFunc<ParticleSystem>,
};

constexpr Row particleSystemQuad[] = {
    fn<&ParticleSystemQuad::setDisplayFrame>("setDisplayFrame"),
    fn<&ParticleSystemQuad::setTextureWithRect>("setTextureWithRect"),
    fn<&ParticleSystemQuad::listenRendererRecreated>("listenRendererRecreated"),
    stOver<as<ParticleSystemQuad*(const std::string&)>(&ParticleSystemQuad::create),
           as<ParticleSystemQuad*()>(&ParticleSystemQuad::create),
           as<ParticleSystemQuad*(const ValueMap&)>(&ParticleSystemQuad::create)>("create", 1),
    st<&ParticleSystemQuad::createWithTotalParticles>("createWithTotalParticles"),
};

template <class T>
constexpr Row preset[] = {
    st<&T::create>("create"),
    st<&T::createWithTotalParticles>("createWithTotalParticles"),
};
template <class T>
void bindPreset(lua_State* L, const char* name) {
  bindClass<T>(L, name, "cc.ParticleSystemQuad", preset<T>);
}

}  // namespace

void bindContent2dParticles(lua_State* L) {
  bindClass<ParticleBatchNode>(L, "cc.ParticleBatchNode", "cc.Node", particleBatchNode);
  bindClass<ParticleSystem>(L, "cc.ParticleSystem", "cc.Node", particleSystem);
  bindClass<ParticleSystemQuad>(L, "cc.ParticleSystemQuad", "cc.ParticleSystem", particleSystemQuad);
  bindPreset<ParticleFire>(L, "cc.ParticleFire");
  bindPreset<ParticleFireworks>(L, "cc.ParticleFireworks");
  bindPreset<ParticleSun>(L, "cc.ParticleSun");
  bindPreset<ParticleGalaxy>(L, "cc.ParticleGalaxy");
  bindPreset<ParticleFlower>(L, "cc.ParticleFlower");
  bindPreset<ParticleMeteor>(L, "cc.ParticleMeteor");
  bindPreset<ParticleSpiral>(L, "cc.ParticleSpiral");
  bindPreset<ParticleExplosion>(L, "cc.ParticleExplosion");
  bindPreset<ParticleSmoke>(L, "cc.ParticleSmoke");
  bindPreset<ParticleSnow>(L, "cc.ParticleSnow");
  bindPreset<ParticleRain>(L, "cc.ParticleRain");
}

}  // namespace engine::script
