// The classes of engine/content2d/particles.
#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/content2d/particles/ParticlePresets.h"
#include "engine/events/EventCustom.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/blending.h"

namespace engine::script {

namespace {

// The 500 is the default of the last argument of create and createWithTexture, used when a script
// leaves it out; a change to one should be made to both. setBlendFunc is a single Row from
// blending.h and so stands inside the table, where the array of blend.h would need addRows. The
// texture atlas isn't open to scripts: getTextureAtlas returns nil whatever the node holds, and
// setTextureAtlas takes nothing but nil and passes on a null pointer.
constexpr Row particleBatchNode[] = {
    st<&ParticleBatchNode::create, 500>("create"),
    st<&ParticleBatchNode::createWithTexture, 500>("createWithTexture"),
    fn<&ParticleBatchNode::removeChildAtIndex>("removeChildAtIndex"),
    fn<&ParticleBatchNode::removeAllChildrenWithCleanup>("removeAllChildrenWithCleanup"),
    fn<&ParticleBatchNode::insertChild>("insertChild"),
    fn<&ParticleBatchNode::getTexture>("getTexture"),
    fn<&ParticleBatchNode::setTexture>("setTexture"),
    setBlendFunc<ParticleBatchNode>,
    fn<[](ParticleBatchNode&) { return Nil(); }>("getTextureAtlas"),
    fn<[](ParticleBatchNode& self, Nil) { self.setTextureAtlas(nullptr); }>("setTextureAtlas"),
    fn<&ParticleBatchNode::disableParticle>("disableParticle"),
};

// Most settings have a row to read and a row to write, and those ending in Var stand beside the
// value they belong to. The rows call straight into ParticleSystem: nothing here checks the
// emitter mode, so a radius setting reaches a system in gravity mode as well, and the engine
// decides what comes of it. setBatchNode is wrapped in orNil, so a script may pass nil for no
// batch node; setTexture has no such wrapper. setScale is overloaded, so its row picks the form
// with one float by its signature.
constexpr Row particleSystem[] = {
    st<&ParticleSystem::create>("create"),
    st<&ParticleSystem::createWithTotalParticles>("createWithTotalParticles"),

    // ---- Emission ----
    fn<&ParticleSystem::addParticle>("addParticle"),
    fn<&ParticleSystem::resetSystem>("resetSystem"),
    fn<&ParticleSystem::stopSystem>("stopSystem"),
    fn<&ParticleSystem::isActive>("isActive"),
    fn<&ParticleSystem::isFull>("isFull"),
    fn<&ParticleSystem::getParticleCount>("getParticleCount"),
    fn<&ParticleSystem::getTotalParticles>("getTotalParticles"),
    fn<&ParticleSystem::setTotalParticles>("setTotalParticles"),
    fn<&ParticleSystem::isAutoRemoveOnFinish>("isAutoRemoveOnFinish"),
    fn<&ParticleSystem::setAutoRemoveOnFinish>("setAutoRemoveOnFinish"),

    // ---- Time ----
    fn<&ParticleSystem::updateWithNoTime>("updateWithNoTime"),
    fn<&ParticleSystem::postStep>("postStep"),

    // ---- Settings ----
    fn<&ParticleSystem::getDuration>("getDuration"),
    fn<&ParticleSystem::setDuration>("setDuration"),
    fn<&ParticleSystem::getEmissionRate>("getEmissionRate"),
    fn<&ParticleSystem::setEmissionRate>("setEmissionRate"),
    fn<&ParticleSystem::getEmitterMode>("getEmitterMode"),
    fn<&ParticleSystem::setEmitterMode>("setEmitterMode"),
    fn<&ParticleSystem::getPositionType>("getPositionType"),
    fn<&ParticleSystem::setPositionType>("setPositionType"),
    fn<&ParticleSystem::getSourcePosition>("getSourcePosition"),
    fn<&ParticleSystem::setSourcePosition>("setSourcePosition"),
    fn<&ParticleSystem::getPosVar>("getPosVar"),
    fn<&ParticleSystem::setPosVar>("setPosVar"),
    fn<&ParticleSystem::getLife>("getLife"),
    fn<&ParticleSystem::setLife>("setLife"),
    fn<&ParticleSystem::getLifeVar>("getLifeVar"),
    fn<&ParticleSystem::setLifeVar>("setLifeVar"),
    fn<&ParticleSystem::getAngle>("getAngle"),
    fn<&ParticleSystem::setAngle>("setAngle"),
    fn<&ParticleSystem::getAngleVar>("getAngleVar"),
    fn<&ParticleSystem::setAngleVar>("setAngleVar"),
    fn<&ParticleSystem::getStartSize>("getStartSize"),
    fn<&ParticleSystem::setStartSize>("setStartSize"),
    fn<&ParticleSystem::getStartSizeVar>("getStartSizeVar"),
    fn<&ParticleSystem::setStartSizeVar>("setStartSizeVar"),
    fn<&ParticleSystem::getEndSize>("getEndSize"),
    fn<&ParticleSystem::setEndSize>("setEndSize"),
    fn<&ParticleSystem::getEndSizeVar>("getEndSizeVar"),
    fn<&ParticleSystem::setEndSizeVar>("setEndSizeVar"),
    fn<&ParticleSystem::getStartSpin>("getStartSpin"),
    fn<&ParticleSystem::setStartSpin>("setStartSpin"),
    fn<&ParticleSystem::getStartSpinVar>("getStartSpinVar"),
    fn<&ParticleSystem::setStartSpinVar>("setStartSpinVar"),
    fn<&ParticleSystem::getEndSpin>("getEndSpin"),
    fn<&ParticleSystem::setEndSpin>("setEndSpin"),
    fn<&ParticleSystem::getEndSpinVar>("getEndSpinVar"),
    fn<&ParticleSystem::setEndSpinVar>("setEndSpinVar"),
    fn<&ParticleSystem::getStartColor>("getStartColor"),
    fn<&ParticleSystem::setStartColor>("setStartColor"),
    fn<&ParticleSystem::getStartColorVar>("getStartColorVar"),
    fn<&ParticleSystem::setStartColorVar>("setStartColorVar"),
    fn<&ParticleSystem::getEndColor>("getEndColor"),
    fn<&ParticleSystem::setEndColor>("setEndColor"),
    fn<&ParticleSystem::getEndColorVar>("getEndColorVar"),
    fn<&ParticleSystem::setEndColorVar>("setEndColorVar"),

    // ---- Settings of the gravity mode ----
    fn<&ParticleSystem::getGravity>("getGravity"),
    fn<&ParticleSystem::setGravity>("setGravity"),
    fn<&ParticleSystem::getSpeed>("getSpeed"),
    fn<&ParticleSystem::setSpeed>("setSpeed"),
    fn<&ParticleSystem::getSpeedVar>("getSpeedVar"),
    fn<&ParticleSystem::setSpeedVar>("setSpeedVar"),
    fn<&ParticleSystem::getTangentialAccel>("getTangentialAccel"),
    fn<&ParticleSystem::setTangentialAccel>("setTangentialAccel"),
    fn<&ParticleSystem::getTangentialAccelVar>("getTangentialAccelVar"),
    fn<&ParticleSystem::setTangentialAccelVar>("setTangentialAccelVar"),
    fn<&ParticleSystem::getRadialAccel>("getRadialAccel"),
    fn<&ParticleSystem::setRadialAccel>("setRadialAccel"),
    fn<&ParticleSystem::getRadialAccelVar>("getRadialAccelVar"),
    fn<&ParticleSystem::setRadialAccelVar>("setRadialAccelVar"),
    fn<&ParticleSystem::getRotationIsDir>("getRotationIsDir"),
    fn<&ParticleSystem::setRotationIsDir>("setRotationIsDir"),

    // ---- Settings of the radius mode ----
    fn<&ParticleSystem::getStartRadius>("getStartRadius"),
    fn<&ParticleSystem::setStartRadius>("setStartRadius"),
    fn<&ParticleSystem::getStartRadiusVar>("getStartRadiusVar"),
    fn<&ParticleSystem::setStartRadiusVar>("setStartRadiusVar"),
    fn<&ParticleSystem::getEndRadius>("getEndRadius"),
    fn<&ParticleSystem::setEndRadius>("setEndRadius"),
    fn<&ParticleSystem::getEndRadiusVar>("getEndRadiusVar"),
    fn<&ParticleSystem::setEndRadiusVar>("setEndRadiusVar"),
    fn<&ParticleSystem::getRotatePerSecond>("getRotatePerSecond"),
    fn<&ParticleSystem::setRotatePerSecond>("setRotatePerSecond"),
    fn<&ParticleSystem::getRotatePerSecondVar>("getRotatePerSecondVar"),
    fn<&ParticleSystem::setRotatePerSecondVar>("setRotatePerSecondVar"),

    // ---- Look ----
    fn<&ParticleSystem::getTexture>("getTexture"),
    fn<&ParticleSystem::setTexture>("setTexture"),
    setBlendFunc<ParticleSystem>,
    fn<&ParticleSystem::isBlendAdditive>("isBlendAdditive"),
    fn<&ParticleSystem::setBlendAdditive>("setBlendAdditive"),
    fn<&ParticleSystem::isOpacityModifyRGB>("isOpacityModifyRGB"),
    fn<&ParticleSystem::setOpacityModifyRGB>("setOpacityModifyRGB"),

    // ---- In a batch node ----
    fn<&ParticleSystem::getBatchNode>("getBatchNode"),
    fn<orNil<&ParticleSystem::setBatchNode>>("setBatchNode"),
    fn<&ParticleSystem::getAtlasIndex>("getAtlasIndex"),
    fn<&ParticleSystem::setAtlasIndex>("setAtlasIndex"),

    // ---- As a node ----
    fn<&ParticleSystem::setScaleX>("setScaleX"),
    fn<&ParticleSystem::setScaleY>("setScaleY"),
    fn<as<void(float)>(&Node::setScale)>("setScale"),
    fn<&ParticleSystem::setRotation>("setRotation"),
};

// create has three overloads: a string, no argument, or a table read as a ValueMap. Each is picked
// by its full signature, because the bare address of an overloaded function can't serve as a
// template argument. A new overload of create in the engine stays unknown to scripts until it is
// added to this list. The class needs its own create beside that of cc.ParticleSystem, since this
// one returns a ParticleSystemQuad.
constexpr Row particleSystemQuad[] = {
    stOver<as<ParticleSystemQuad*(const std::string&)>(&ParticleSystemQuad::create),
           as<ParticleSystemQuad*()>(&ParticleSystemQuad::create),
           as<ParticleSystemQuad*(const ValueMap&)>(&ParticleSystemQuad::create)>("create", 1),
    st<&ParticleSystemQuad::createWithTotalParticles>("createWithTotalParticles"),
    fn<&ParticleSystemQuad::setTextureWithRect>("setTextureWithRect"),
    fn<&ParticleSystemQuad::setDisplayFrame>("setDisplayFrame"),
    fn<&ParticleSystemQuad::listenRendererRecreated>("listenRendererRecreated"),
};

// The two ways to make an effect from ParticlePresets.h. T has to declare a create of its own: one
// merely inherited from ParticleSystemQuad would name three overloads, and its bare address
// wouldn't compile here. Everything else, such as setLife or setTexture, a preset gets through its
// parents, so no settings are repeated.
template <class T>
constexpr Row preset[] = {
    st<&T::create>("create"),
    st<&T::createWithTotalParticles>("createWithTotalParticles"),
};
// The parent is fixed, so this may run once cc.ParticleSystemQuad is bound and not before. T and
// name are given separately and nothing checks that they agree: a copied line with one of the two
// left unchanged would still compile and bind a class under the wrong name.
template <class T>
void bindPreset(lua_State* L, const char* name) {
  bindClass<T>(L, name, "cc.ParticleSystemQuad", preset<T>);
}

}  // namespace

// cc.Node must be bound already, as the parent of the first two classes. From there the order
// follows the chain: ParticleSystem, then ParticleSystemQuad, then the presets, whose order among
// themselves doesn't matter because none is the parent of another.
void bindContent2dParticles(lua_State* L) {
  // The batch node is a node beside the particle systems and not one of them, so it shares none of
  // their rows.
  bindClass<ParticleBatchNode>(L, "cc.ParticleBatchNode", "cc.Node", particleBatchNode);
  bindClass<ParticleSystem>(L, "cc.ParticleSystem", "cc.Node", particleSystem);
  // Adds the ways to create a quad system and to set its texture rectangle or display frame; the
  // emission, time and look rows stay with cc.ParticleSystem.
  bindClass<ParticleSystemQuad>(L, "cc.ParticleSystemQuad", "cc.ParticleSystem", particleSystemQuad);
  // A further preset takes one more line like these, with its class and its script name, and no
  // table of its own.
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
