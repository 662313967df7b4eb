// The classes of engine/scene/core.
#include "engine/foundation/events/EventDispatcher.h"
#include "engine/foundation/events/Touch.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/scene/core/Action.h"
#include "engine/scene/core/ActionInstant.h"
#include "engine/scene/core/ActionInterval.h"
#include "engine/scene/core/ActionManager.h"
#include "engine/scene/core/AmbientLight.h"
#include "engine/scene/core/BaseLight.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Component.h"
#include "engine/scene/core/DirectionLight.h"
#include "engine/scene/core/FiniteTimeAction.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/PointLight.h"
#include "engine/scene/core/ProtectedNode.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/core/SpotLight.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/renderer.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr Row node[] = {
    over<as<void(Node*, int)>(&Node::addChild), as<void(Node*, int, int)>(&Node::addChild),
         as<void(Node*, int, const std::string&)>(&Node::addChild), as<void(Node*)>(&Node::addChild)>("addChild", 3),
    over<as<bool(Component*)>(&Node::removeComponent), as<bool(const std::string&)>(&Node::removeComponent)>(
        "removeComponent", 1),
    fn<&Node::getDescription>("getDescription"),
    fn<&Node::setRotationSkewY>("setRotationSkewY"),
    fn<&Node::setOpacityModifyRGB>("setOpacityModifyRGB"),
    fn<&Node::setCascadeOpacityEnabled>("setCascadeOpacityEnabled"),
    fn<&Node::getChildren>("getChildren"),
    fn<[](Node& self, Any) { self.setOnExitCallback(nullptr); }>("setOnExitCallback"),
    fn<&Node::pause>("pause"),
    fn<&Node::convertToWorldSpaceAR>("convertToWorldSpaceAR"),
    fn<&Node::isIgnoreAnchorPointForPosition>("isIgnoreAnchorPointForPosition"),
    fn<[](Node& self, const std::string& name) { return self.getChildByName(name); }>("getChildByName"),
    fn<&Node::updateDisplayedOpacity>("updateDisplayedOpacity"),
    fn<&Node::getCameraMask>("getCameraMask"),
    fn<&Node::setRotation>("setRotation"),
    fn<&Node::setScaleZ>("setScaleZ"),
    fn<&Node::setScaleY>("setScaleY"),
    fn<&Node::setScaleX>("setScaleX"),
    fn<&Node::setRotationSkewX>("setRotationSkewX"),
    fn<[](Node& self, Any) { self.setonEnterTransitionDidFinishCallback(nullptr); }>(
        "setonEnterTransitionDidFinishCallback"),
    fn<&Node::removeAllComponents>("removeAllComponents"),
    fn<&Node::getOpacity>("getOpacity"),
    fn<&Node::setCameraMask, true>("setCameraMask"),
    fn<&Node::getTag>("getTag"),
    fn<&Node::getGLProgram>("getGLProgram"),
    fn<&Node::getNodeToWorldTransform>("getNodeToWorldTransform"),
    fn<&Node::getPosition3D>("getPosition3D"),
    fn<&Node::removeChild, true>("removeChild"),
    fn<&Node::convertToWorldSpace>("convertToWorldSpace"),
    fn<&Node::getScene>("getScene"),
    fn<&Node::getEventDispatcher>("getEventDispatcher"),
    fn<&Node::setSkewX>("setSkewX"),
    fn<&Node::setGLProgramState>("setGLProgramState"),
    fn<[](Node& self, Any) { self.setOnEnterCallback(nullptr); }>("setOnEnterCallback"),
    fn<&Node::setNormalizedPosition>("setNormalizedPosition"),
    fn<[](Node& self, Any) { self.setonExitTransitionDidStartCallback(nullptr); }>(
        "setonExitTransitionDidStartCallback"),
    fn<&Node::convertTouchToNodeSpace>("convertTouchToNodeSpace"),
    over<&Node::removeAllChildren, &Node::removeAllChildrenWithCleanup>("removeAllChildren", 0),
    fn<&Node::getNodeToParentAffineTransform>("getNodeToParentAffineTransform"),
    fn<&Node::isCascadeOpacityEnabled>("isCascadeOpacityEnabled"),
    fn<&Node::setParent>("setParent"),
    fn<&Node::getName>("getName"),
    fn<&Node::resume>("resume"),
    fn<&Node::getRotation3D>("getRotation3D"),
    fn<&Node::getNodeToParentTransform>("getNodeToParentTransform"),
    fn<&Node::convertTouchToNodeSpaceAR>("convertTouchToNodeSpaceAR"),
    fn<&Node::convertToNodeSpace>("convertToNodeSpace"),
    over<as<void(const Vec2&)>(&Node::setPosition), as<void(float, float)>(&Node::setPosition)>("setPosition", 1),
    fn<&Node::stopActionByTag>("stopActionByTag"),
    fn<&Node::reorderChild>("reorderChild"),
    fn<&Node::ignoreAnchorPointForPosition>("ignoreAnchorPointForPosition"),
    fn<&Node::setSkewY>("setSkewY"),
    fn<&Node::setPositionZ>("setPositionZ"),
    fn<&Node::setRotation3D>("setRotation3D"),
    fn<&Node::setPositionX>("setPositionX"),
    fn<&Node::setNodeToParentTransform>("setNodeToParentTransform"),
    fn<&Node::getAnchorPoint>("getAnchorPoint"),
    fn<&Node::getNumberOfRunningActions>("getNumberOfRunningActions"),
    fn<&Node::updateTransform>("updateTransform"),
    fn<&Node::isVisible>("isVisible"),
    fn<&Node::getChildrenCount>("getChildrenCount"),
    fn<&Node::convertToNodeSpaceAR>("convertToNodeSpaceAR"),
    fn<&Node::addComponent>("addComponent"),
    fn<&Node::runAction>("runAction"),
    fn<&Node::isOpacityModifyRGB>("isOpacityModifyRGB"),
    fn<&Node::getRotation>("getRotation"),
    fn<&Node::getAnchorPointInPoints>("getAnchorPointInPoints"),
    over<as<void()>(&Node::visit), as<void(Renderer*, const Mat4&, unsigned)>(&Node::visit)>("visit", 3),
    fn<&Node::removeChildByName, true>("removeChildByName"),
    fn<&Node::getGLProgramState>("getGLProgramState"),
    fn<&Node::setScheduler>("setScheduler"),
    fn<&Node::stopAllActions>("stopAllActions"),
    fn<&Node::getSkewX>("getSkewX"),
    fn<&Node::getSkewY>("getSkewY"),
    fn<&Node::getDisplayedColor>("getDisplayedColor"),
    fn<&Node::getActionByTag>("getActionByTag"),
    fn<&Node::setName>("setName"),
    fn<&Node::getDisplayedOpacity>("getDisplayedOpacity"),
    fn<&Node::getLocalZOrder>("getLocalZOrder"),
    fn<&Node::getScheduler>("getScheduler"),
    fn<&Node::getParentToNodeAffineTransform>("getParentToNodeAffineTransform"),
    fn<&Node::getOrderOfArrival>("getOrderOfArrival"),
    fn<&Node::setActionManager>("setActionManager"),
    fn<&Node::setColor>("setColor"),
    fn<&Node::isRunning>("isRunning"),
    fn<&Node::getParent>("getParent"),
    fn<&Node::getPositionZ>("getPositionZ"),
    fn<&Node::getPositionY>("getPositionY"),
    fn<&Node::getPositionX>("getPositionX"),
    fn<&Node::removeChildByTag, true>("removeChildByTag"),
    fn<&Node::setPositionY>("setPositionY"),
    fn<&Node::getNodeToWorldAffineTransform>("getNodeToWorldAffineTransform"),
    fn<&Node::updateDisplayedColor>("updateDisplayedColor"),
    fn<&Node::setVisible>("setVisible"),
    fn<&Node::getParentToNodeTransform>("getParentToNodeTransform"),
    fn<&Node::isScheduled>("isScheduled"),
    fn<&Node::setGlobalZOrder>("setGlobalZOrder"),
    over<as<void(float)>(&Node::setScale), as<void(float, float)>(&Node::setScale)>("setScale", 1),
    fn<&Node::getChildByTag>("getChildByTag"),
    fn<&Node::setOrderOfArrival>("setOrderOfArrival"),
    fn<&Node::getScaleZ>("getScaleZ"),
    fn<&Node::getScaleY>("getScaleY"),
    fn<&Node::getScaleX>("getScaleX"),
    fn<&Node::setLocalZOrder>("setLocalZOrder"),
    fn<&Node::getWorldToNodeAffineTransform>("getWorldToNodeAffineTransform"),
    fn<&Node::setCascadeColorEnabled>("setCascadeColorEnabled"),
    fn<&Node::setOpacity>("setOpacity"),
    fn<&Node::cleanup>("cleanup"),
    fn<&Node::getComponent>("getComponent"),
    fn<&Node::getContentSize>("getContentSize"),
    fn<&Node::stopAllActionsByTag>("stopAllActionsByTag"),
    fn<&Node::getColor>("getColor"),
    fn<&Node::getBoundingBox>("getBoundingBox"),
    fn<&Node::setEventDispatcher>("setEventDispatcher"),
    fn<&Node::getGlobalZOrder>("getGlobalZOrder"),
    over<as<void()>(&Node::draw), as<void(Renderer*, const Mat4&, unsigned)>(&Node::draw)>("draw", 3),
    fn<&Node::setUserObject>("setUserObject"),
    over<&Node::removeFromParent, &Node::removeFromParentAndCleanup>("removeFromParent", 0),
    fn<&Node::setPosition3D>("setPosition3D"),
    fn<&Node::update>("update"),
    fn<&Node::sortAllChildren>("sortAllChildren"),
    fn<&Node::getWorldToNodeTransform>("getWorldToNodeTransform"),
    fn<&Node::setGLProgram>("setGLProgram"),
    fn<&Node::getScale>("getScale"),
    fn<&Node::getNormalizedPosition>("getNormalizedPosition"),
    fn<&Node::getRotationSkewX>("getRotationSkewX"),
    fn<&Node::getRotationSkewY>("getRotationSkewY"),
    fn<&Node::setTag>("setTag"),
    fn<&Node::isCascadeColorEnabled>("isCascadeColorEnabled"),
    fn<&Node::stopAction>("stopAction"),
    fn<&Node::getActionManager>("getActionManager"),
    st<&Node::create>("create"),
};

// Forms that scripts have instead of the engine's, and handlers.
constexpr Row nodeForScripts[] = {
    own<with<[](Node& self, Any, Any) { return std::tuple(self.getPositionX(), self.getPositionY()); }, none, none>>(
        "getPosition", wrongCount[8], 0),
    own<&Node::setContentSize,
        [](Node& self, float width, float height) {
          self.setContentSize({width, height});
        }>("setContentSize", wrongCount[2], 1),
    own<&Node::setAnchorPoint,
        [](Node& self, float x, float y) {
          self.setAnchorPoint({x, y});
        }>("setAnchorPoint", wrongCount[2], 1),
    over<as<void(const AffineTransform&)>(&Node::setAdditionalTransform),
         [](Node& self, const Mat4& transform) { self.setAdditionalTransform(&transform); }>("setAdditionalTransform",
                                                                                             1),
    own<[](Node& self, const std::string& name, Handler visit) {
      self.enumerateChildren(name, [&](Node* child) { return visit(child) != 0; });
    }>("enumerateChildren", wrongCount[2], 2)
        .says("enumerateChildren"),

    own<[](Node& self, Handler handler) {
      ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType::NODE);
    }>("registerScriptHandler", wrongCount[1], 1),
    own<[](Node& self) { ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&self, HandlerType::NODE); }>(
        "unregisterScriptHandler", wrongCount[1], 0),
    own<[](Node& self, Handler handler, int priority) {
      self.scheduleUpdateWithPriorityLua(handler.newId(), priority);
    }>("scheduleUpdateWithPriorityLua", wrongCount[1], 2),
    own<&Node::unscheduleUpdate>("unscheduleUpdate", wrongCount[1], 0),
};

constexpr Row scene[] = {
    fn<&Scene::render>("render"),
    st<&Scene::createWithSize>("createWithSize"),
    st<&Scene::create>("create"),
};

constexpr Row action[] = {
    fn<&Action::startWithTarget>("startWithTarget"),
    fn<&Action::setOriginalTarget>("setOriginalTarget"),
    fn<&Action::clone>("clone"),
    fn<&Action::getOriginalTarget>("getOriginalTarget"),
    fn<&Action::stop>("stop"),
    fn<&Action::update>("update"),
    fn<&Action::getTarget>("getTarget"),
    fn<&Action::step>("step"),
    fn<&Action::setTag>("setTag"),
    fn<&Action::getTag>("getTag"),
    fn<&Action::setTarget>("setTarget"),
    fn<&Action::isDone>("isDone"),
    fn<&Action::reverse>("reverse"),
};

constexpr Row finiteTimeAction[] = {
    fn<&FiniteTimeAction::setDuration>("setDuration"),
    fn<&FiniteTimeAction::getDuration>("getDuration"),
};

constexpr Row actionInterval[] = {
    fn<&ActionInterval::getAmplitudeRate>("getAmplitudeRate"),
    fn<&ActionInterval::setAmplitudeRate>("setAmplitudeRate"),
    fn<&ActionInterval::getElapsed>("getElapsed"),
};

constexpr Row baseLight[] = {
    fn<&BaseLight::setEnabled>("setEnabled"),     fn<&BaseLight::getIntensity>("getIntensity"),
    fn<&BaseLight::isEnabled>("isEnabled"),       fn<&BaseLight::getLightType>("getLightType"),
    fn<&BaseLight::setLightFlag>("setLightFlag"), fn<&BaseLight::setIntensity>("setIntensity"),
    fn<&BaseLight::getLightFlag>("getLightFlag"),
};

constexpr Row spotLight[] = {
    fn<&SpotLight::getRange>("getRange"),
    fn<&SpotLight::setDirection>("setDirection"),
    fn<&SpotLight::getCosInnerAngle>("getCosInnerAngle"),
    fn<&SpotLight::getOuterAngle>("getOuterAngle"),
    fn<&SpotLight::getInnerAngle>("getInnerAngle"),
    fn<&SpotLight::getDirection>("getDirection"),
    fn<&SpotLight::getCosOuterAngle>("getCosOuterAngle"),
    fn<&SpotLight::setOuterAngle>("setOuterAngle"),
    fn<&SpotLight::setInnerAngle>("setInnerAngle"),
    fn<&SpotLight::getDirectionInWorld>("getDirectionInWorld"),
    fn<&SpotLight::setRange>("setRange"),
    st<&SpotLight::create>("create"),
};

constexpr Row directionLight[] = {
    fn<&DirectionLight::getDirection>("getDirection"),
    fn<&DirectionLight::getDirectionInWorld>("getDirectionInWorld"),
    fn<&DirectionLight::setDirection>("setDirection"),
    st<&DirectionLight::create>("create"),
};

constexpr Row camera[] = {
    fn<&Camera::getProjectionMatrix>("getProjectionMatrix"),
    fn<&Camera::getViewProjectionMatrix>("getViewProjectionMatrix"),
    fn<&Camera::getViewMatrix>("getViewMatrix"),
    fn<&Camera::getCameraFlag>("getCameraFlag"),
    fn<&Camera::getType>("getType"),
    fn<&Camera::lookAt>("lookAt"),
    fn<&Camera::setCameraFlag>("setCameraFlag"),
    st<&Camera::create>("create"),
    st<&Camera::createPerspective>("createPerspective"),
    st<&Camera::createOrthographic>("createOrthographic"),
    st<&Camera::getVisitingCamera>("getVisitingCamera"),
};

constexpr Row cameraForScripts[] = {
    own<[](Camera& self, const Size& viewport, const Vec3& source, const Vec3&) {
      Vec3 result;
      self.unproject(viewport, &source, &result);
      return result;
    }>("unproject", wrongCount[2], 3),
};

constexpr Row actionManager[] = {
    ctor<ActionManager>(),
    fn<&ActionManager::getActionByTag>("getActionByTag"),
    fn<&ActionManager::removeActionByTag>("removeActionByTag"),
    fn<&ActionManager::removeAllActions>("removeAllActions"),
    fn<&ActionManager::addAction>("addAction"),
    fn<&ActionManager::resumeTarget>("resumeTarget"),
    fn<&ActionManager::update>("update"),
    fn<&ActionManager::pauseTarget>("pauseTarget"),
    fn<&ActionManager::getNumberOfRunningActionsInTarget>("getNumberOfRunningActionsInTarget"),
    fn<&ActionManager::removeAllActionsFromTarget>("removeAllActionsFromTarget"),
    fn<&ActionManager::resumeTargets>("resumeTargets"),
    fn<&ActionManager::removeAction>("removeAction"),
    fn<&ActionManager::removeAllActionsByTag>("removeAllActionsByTag"),
    fn<&ActionManager::pauseAllRunningActions>("pauseAllRunningActions"),
};

constexpr Row pointLight[] = {
    fn<&PointLight::getRange>("getRange"),
    fn<&PointLight::setRange>("setRange"),
    st<&PointLight::create>("create"),
};

constexpr Row component[] = {
    fn<&Component::setEnabled>("setEnabled"), fn<&Component::setName>("setName"),
    fn<&Component::isEnabled>("isEnabled"),   fn<&Component::update>("update"),
    fn<&Component::getOwner>("getOwner"),     fn<&Component::init>("init"),
    fn<&Component::setOwner>("setOwner"),     fn<&Component::getName>("getName"),
    st<&Component::create>("create"),
};

constexpr Row protectedNode[] = {
    over<as<void(Node*)>(&ProtectedNode::addProtectedChild), as<void(Node*, int)>(&ProtectedNode::addProtectedChild),
         as<void(Node*, int, int)>(&ProtectedNode::addProtectedChild)>("addProtectedChild", 3),
    fn<&ProtectedNode::disableCascadeColor>("disableCascadeColor"),
    fn<&ProtectedNode::removeProtectedChildByTag, true>("removeProtectedChildByTag"),
    fn<&ProtectedNode::reorderProtectedChild>("reorderProtectedChild"),
    fn<&ProtectedNode::removeAllProtectedChildrenWithCleanup>("removeAllProtectedChildrenWithCleanup"),
    fn<&ProtectedNode::disableCascadeOpacity>("disableCascadeOpacity"),
    fn<&ProtectedNode::sortAllProtectedChildren>("sortAllProtectedChildren"),
    fn<&ProtectedNode::getProtectedChildByTag>("getProtectedChildByTag"),
    fn<&ProtectedNode::removeProtectedChild, true>("removeProtectedChild"),
    fn<&ProtectedNode::removeAllProtectedChildren>("removeAllProtectedChildren"),
    st<&ProtectedNode::create>("create"),
};

constexpr Row ambientLight[] = {
    st<&AmbientLight::create>("create"),
};

}  // namespace

void bindSceneCore(lua_State* L) {
  bindClass<Node>(L, "cc.Node", "cc.Ref", node);
  addRows(L, typeOf<Node>, nodeForScripts);
  bindClass<Scene>(L, "cc.Scene", "cc.Node", scene);
  bindClass<Action>(L, "cc.Action", "cc.Ref", action);
  bindClass<FiniteTimeAction>(L, "cc.FiniteTimeAction", "cc.Action", finiteTimeAction);
  bindClass<ActionInstant>(L, "cc.ActionInstant", "cc.FiniteTimeAction", {});
  bindClass<ActionInterval>(L, "cc.ActionInterval", "cc.FiniteTimeAction", actionInterval);
  bindClass<BaseLight>(L, "cc.BaseLight", "cc.Node", baseLight);
  bindClass<SpotLight>(L, "cc.SpotLight", "cc.BaseLight", spotLight);
  bindClass<DirectionLight>(L, "cc.DirectionLight", "cc.BaseLight", directionLight);
  bindClass<Camera>(L, "cc.Camera", "cc.Node", camera);
  addRows(L, typeOf<Camera>, cameraForScripts);
  bindClass<ActionManager>(L, "cc.ActionManager", "cc.Ref", actionManager);
  bindClass<PointLight>(L, "cc.PointLight", "cc.BaseLight", pointLight);
  bindClass<Component>(L, "cc.Component", "cc.Ref", component);
  bindClass<ProtectedNode>(L, "cc.ProtectedNode", "cc.Node", protectedNode);
  bindClass<AmbientLight>(L, "cc.AmbientLight", "cc.BaseLight", ambientLight);
}

}  // namespace engine::script
