// The classes of engine/scene/core.
#include "engine/events/EventDispatcher.h"
#include "engine/events/Touch.h"
#include "engine/foundation/base/tellMistake.h"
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

// The action that a script starts. One of its own functions may start it anew while it runs.
Action* started(Action* action) {
  // An action that has not been started may have no target, and nil may come in its place, so each
  // step of the chain is tested before the next. This has to be read before the action starts:
  // afterwards the manager would hold it in any case, and a second start would look like a first.
  const Node* node = action ? action->getOriginalTarget() : nullptr;
  const ActionManager* manager = node ? node->getActionManager() : nullptr;
  // Being held by the manager means that the action still runs. The exception is an action in the
  // middle of its own step, where one of its functions starts it anew; that is allowed and stays
  // silent. Otherwise the script gets a message, but the start goes ahead.
  if (manager && manager->holds(action) && !manager->isStepping(action))
    tellMistake("this action runs already and begins anew; to run it twice, start its clone()");
  // Handed back unchanged, null included, so that callers can wrap the argument in place, as
  // runAction and addAction do.
  return action;
}

// The as<...> wrapper names a signature, because the bare name of an overloaded method does not
// say which overload is meant. The forms of draw and visit with three arguments take nil for the
// renderer. The four rows for enter and exit callbacks ignore their argument and pass nullptr, so
// calling them clears the engine's callback and sets none; scripts listen through
// registerScriptHandler instead. runAction goes through started, so that starting a running action
// again is reported.
constexpr Row node[] = {
    st<&Node::create>("create"),
    fn<&Node::getDescription>("getDescription"),

    // ---- Children ----
    over<as<void(Node*, int)>(&Node::addChild), as<void(Node*, int, int)>(&Node::addChild),
         as<void(Node*, int, const std::string&)>(&Node::addChild), as<void(Node*)>(&Node::addChild)>("addChild", 3),
    fn<&Node::getChildren>("getChildren"),
    fn<&Node::getChildrenCount>("getChildrenCount"),
    fn<&Node::getChildByTag>("getChildByTag"),
    fn<[](Node& self, const std::string& name) { return self.getChildByName(name); }>("getChildByName"),
    over<&Node::removeFromParent, &Node::removeFromParentAndCleanup>("removeFromParent", 0)
        .takes("([cleanup: boolean = true, which ends its actions and timers])"),
    fn<&Node::removeChild, true>("removeChild"),
    fn<&Node::removeChildByTag, true>("removeChildByTag"),
    fn<&Node::removeChildByName, true>("removeChildByName"),
    over<&Node::removeAllChildren, &Node::removeAllChildrenWithCleanup>("removeAllChildren", 0)
        .takes("([cleanup: boolean = true])"),
    fn<orNil<&Node::setParent>>("setParent"),
    fn<&Node::getParent>("getParent"),
    fn<&Node::getScene>("getScene"),

    // ---- Order ----
    fn<&Node::setLocalZOrder>("setLocalZOrder"),
    fn<&Node::getLocalZOrder>("getLocalZOrder"),
    fn<&Node::setGlobalZOrder>("setGlobalZOrder"),
    fn<&Node::getGlobalZOrder>("getGlobalZOrder"),
    fn<&Node::reorderChild>("reorderChild"),
    fn<&Node::sortAllChildren>("sortAllChildren"),
    fn<&Node::getOrderOfArrival>("getOrderOfArrival"),
    fn<&Node::setOrderOfArrival>("setOrderOfArrival"),

    // ---- Position, scale, rotation, size ----
    over<as<void(const Vec2&)>(&Node::setPosition), as<void(float, float)>(&Node::setPosition)>("setPosition", 1),
    fn<&Node::setPositionX>("setPositionX"),
    fn<&Node::getPositionX>("getPositionX"),
    fn<&Node::setPositionY>("setPositionY"),
    fn<&Node::getPositionY>("getPositionY"),
    fn<&Node::setPosition3D>("setPosition3D"),
    fn<&Node::getPosition3D>("getPosition3D"),
    fn<&Node::setPositionZ>("setPositionZ"),
    fn<&Node::getPositionZ>("getPositionZ"),
    fn<&Node::setNormalizedPosition>("setNormalizedPosition"),
    fn<&Node::getNormalizedPosition>("getNormalizedPosition"),
    fn<&Node::setScaleX>("setScaleX"),
    fn<&Node::getScaleX>("getScaleX"),
    fn<&Node::setScaleY>("setScaleY"),
    fn<&Node::getScaleY>("getScaleY"),
    fn<&Node::setScaleZ>("setScaleZ"),
    fn<&Node::getScaleZ>("getScaleZ"),
    over<as<void(float)>(&Node::setScale), as<void(float, float)>(&Node::setScale)>("setScale", 1),
    fn<&Node::getScale>("getScale"),
    fn<&Node::setRotation>("setRotation"),
    fn<&Node::getRotation>("getRotation"),
    fn<&Node::setRotation3D>("setRotation3D"),
    fn<&Node::getRotation3D>("getRotation3D"),
    fn<&Node::setRotationSkewX>("setRotationSkewX"),
    fn<&Node::getRotationSkewX>("getRotationSkewX"),
    fn<&Node::setRotationSkewY>("setRotationSkewY"),
    fn<&Node::getRotationSkewY>("getRotationSkewY"),
    fn<&Node::setSkewX>("setSkewX"),
    fn<&Node::getSkewX>("getSkewX"),
    fn<&Node::setSkewY>("setSkewY"),
    fn<&Node::getSkewY>("getSkewY"),
    fn<&Node::getAnchorPoint>("getAnchorPoint"),
    fn<&Node::getAnchorPointInPoints>("getAnchorPointInPoints"),
    fn<&Node::ignoreAnchorPointForPosition>("ignoreAnchorPointForPosition"),
    fn<&Node::isIgnoreAnchorPointForPosition>("isIgnoreAnchorPointForPosition"),
    fn<&Node::getContentSize>("getContentSize"),
    fn<&Node::setVisible>("setVisible"),
    fn<&Node::isVisible>("isVisible"),
    fn<&Node::getBoundingBox>("getBoundingBox"),

    // ---- Transforms ----
    fn<&Node::getNodeToParentTransform>("getNodeToParentTransform"),
    fn<&Node::getNodeToParentAffineTransform>("getNodeToParentAffineTransform"),
    fn<&Node::setNodeToParentTransform>("setNodeToParentTransform"),
    fn<&Node::getParentToNodeTransform>("getParentToNodeTransform"),
    fn<&Node::getParentToNodeAffineTransform>("getParentToNodeAffineTransform"),
    fn<&Node::getNodeToWorldTransform>("getNodeToWorldTransform"),
    fn<&Node::getNodeToWorldAffineTransform>("getNodeToWorldAffineTransform"),
    fn<&Node::getWorldToNodeTransform>("getWorldToNodeTransform"),
    fn<&Node::getWorldToNodeAffineTransform>("getWorldToNodeAffineTransform"),
    fn<&Node::convertToNodeSpace>("convertToNodeSpace"),
    fn<&Node::convertToWorldSpace>("convertToWorldSpace"),
    fn<&Node::convertToNodeSpaceAR>("convertToNodeSpaceAR"),
    fn<&Node::convertToWorldSpaceAR>("convertToWorldSpaceAR"),
    fn<&Node::convertTouchToNodeSpace>("convertTouchToNodeSpace"),
    fn<&Node::convertTouchToNodeSpaceAR>("convertTouchToNodeSpaceAR"),

    // ---- Drawing ----
    over<as<void()>(&Node::draw), as<void(Renderer*, const Mat4&, unsigned)>(&Node::draw)>("draw", 3),
    over<as<void()>(&Node::visit), as<void(Renderer*, const Mat4&, unsigned)>(&Node::visit)>("visit", 3),
    fn<&Node::updateTransform>("updateTransform"),
    fn<&Node::setCameraMask, true>("setCameraMask"),
    fn<&Node::getCameraMask>("getCameraMask"),
    fn<orNil<&Node::setGLProgramState>>("setGLProgramState"),
    fn<&Node::getGLProgramState>("getGLProgramState"),
    fn<&Node::setGLProgram>("setGLProgram"),
    fn<&Node::getGLProgram>("getGLProgram"),

    // ---- Colour and opacity ----
    fn<&Node::setOpacity>("setOpacity"),
    fn<&Node::getOpacity>("getOpacity"),
    fn<&Node::getDisplayedOpacity>("getDisplayedOpacity"),
    fn<&Node::updateDisplayedOpacity>("updateDisplayedOpacity"),
    fn<&Node::setCascadeOpacityEnabled>("setCascadeOpacityEnabled"),
    fn<&Node::isCascadeOpacityEnabled>("isCascadeOpacityEnabled"),
    fn<&Node::setColor>("setColor"),
    fn<&Node::getColor>("getColor"),
    fn<&Node::getDisplayedColor>("getDisplayedColor"),
    fn<&Node::updateDisplayedColor>("updateDisplayedColor"),
    fn<&Node::setCascadeColorEnabled>("setCascadeColorEnabled"),
    fn<&Node::isCascadeColorEnabled>("isCascadeColorEnabled"),
    fn<&Node::setOpacityModifyRGB>("setOpacityModifyRGB"),
    fn<&Node::isOpacityModifyRGB>("isOpacityModifyRGB"),

    // ---- Life cycle ----
    fn<&Node::isRunning>("isRunning"),
    fn<&Node::cleanup>("cleanup"),
    fn<[](Node& self, Any) { self.setOnEnterCallback(nullptr); }>("setOnEnterCallback").takes("(ignored)"),
    fn<[](Node& self, Any) { self.setOnExitCallback(nullptr); }>("setOnExitCallback").takes("(ignored)"),
    fn<[](Node& self, Any) { self.setonEnterTransitionDidFinishCallback(nullptr); }>(
        "setonEnterTransitionDidFinishCallback")
        .takes("(ignored)"),
    fn<[](Node& self, Any) { self.setonExitTransitionDidStartCallback(nullptr); }>(
        "setonExitTransitionDidStartCallback")
        .takes("(ignored)"),

    // ---- Actions ----
    fn<[](Node& self, Action* action) { return self.runAction(started(action)); }>("runAction"),
    fn<&Node::stopAllActions>("stopAllActions"),
    fn<&Node::stopAction>("stopAction"),
    fn<&Node::stopActionByTag>("stopActionByTag"),
    fn<&Node::stopAllActionsByTag>("stopAllActionsByTag"),
    fn<&Node::getActionByTag>("getActionByTag"),
    fn<&Node::getNumberOfRunningActions>("getNumberOfRunningActions"),

    // ---- Timers ----
    fn<&Node::update>("update"),
    fn<&Node::isScheduled>("isScheduled"),
    fn<&Node::resume>("resume"),
    fn<&Node::pause>("pause"),

    // ---- Services ----
    fn<&Node::setScheduler>("setScheduler"),
    fn<&Node::getScheduler>("getScheduler"),
    fn<&Node::setActionManager>("setActionManager"),
    fn<&Node::getActionManager>("getActionManager"),
    fn<&Node::setEventDispatcher>("setEventDispatcher"),
    fn<&Node::getEventDispatcher>("getEventDispatcher"),

    // ---- Tags, names, free slots ----
    fn<&Node::getTag>("getTag"),
    fn<&Node::setTag>("setTag"),
    fn<&Node::getName>("getName"),
    fn<&Node::setName>("setName"),
    fn<&Node::getUserObject>("getUserObject"),
    fn<orNil<&Node::setUserObject>>("setUserObject"),

    // ---- Components ----
    fn<&Node::getComponent>("getComponent"),
    fn<&Node::addComponent>("addComponent"),
    over<as<bool(Component*)>(&Node::removeComponent), as<bool(const std::string&)>(&Node::removeComponent)>(
        "removeComponent", 1),
    fn<&Node::removeAllComponents>("removeAllComponents"),
};

// Forms that scripts have instead of the engine's, and handlers.
constexpr Row nodeForScripts[] = {
    quiet<[](Node& self, const std::string& name, Handler visit) {
      // A result other than 0 becomes true, which is the sign to stop. The lambda holds the
      // handler by reference, so it must not be kept beyond this call.
      self.enumerateChildren(name, [&](Node* child) { return visit(child) != 0; });
    }>("enumerateChildren")
        .takes("(pattern: string, function(child: cc.Node) → stop: boolean)")
        .says("enumerateChildren"),
    own<with<[](Node& self, Any, Any) { return std::tuple(self.getPositionX(), self.getPositionY()); }, none, none>>(
        "getPosition", "%s function in Node has wrong number of arguments: %d, was expecting %d\n", 0)
        .takes("() → x: number, y: number"),
    own<&Node::setAnchorPoint,
        [](Node& self, float x, float y) {
          // The second form saves scripts from building a Vec2: (0.5, 0.5) sets the same anchor as
          // a Vec2 with these fields, the middle of the node.
          self.setAnchorPoint({x, y});
        }>("setAnchorPoint", wrongCount::ofMethods, 1)
        .takes("(fraction: Vec2) | (x: number, y: number)"),
    own<&Node::setContentSize,
        [](Node& self, float width, float height) {
          // As with the anchor, two plain numbers stand for the struct: (100, 50) is a width of
          // 100 and a height of 50.
          self.setContentSize({width, height});
        }>("setContentSize", wrongCount::ofMethods, 1)
        .takes("(size: Size) | (width: number, height: number)"),
    over<as<void(const AffineTransform&)>(&Node::setAdditionalTransform),
         [](Node& self, const Mat4& transform) { self.setAdditionalTransform(&transform); }>("setAdditionalTransform",
                                                                                             1),
    own<[](Node& self, Handler handler, int priority) {
      // The node gets a number that stands for the function, not the function itself, while
      // registerScriptHandler below hands over the handler as it is. The timer ends through
      // unscheduleUpdate, which needs no number.
      self.scheduleUpdateWithPriorityLua(handler.newId(), priority);
    }>("scheduleUpdateWithPriorityLua", 2)
        .takes("(function(seconds), priority: integer)"),
    own<&Node::unscheduleUpdate>("unscheduleUpdate", 0),
    own<[](Node& self, Handler handler) {
      // Filed under the node together with HandlerType::NODE. unregisterScriptHandler names the
      // same pair, so a change of the type here must be made there too. One function serves all
      // five events and tells them apart by the name it is given.
      ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType::NODE);
    }>("registerScriptHandler", 1)
        .takes("(function(event: 'enter', 'enterTransitionFinish', 'exitTransitionStart', 'exit' or 'cleanup'))"),
    own<[](Node& self) { ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&self, HandlerType::NODE); }>(
        "unregisterScriptHandler", 0),
};

// Few rows are needed, since position, children and actions come from cc.Node. render takes the
// renderer as its argument, which scripts give as nil; the Conv in renderer.h fills in the
// director's.
constexpr Row scene[] = {
    st<&Scene::create>("create"),
    st<&Scene::createWithSize>("createWithSize"),
    fn<&Scene::render>("render"),
};

// Only runAction and addAction go through started; startWithTarget here calls the engine directly
// and gives no message about an action that runs already. That check also relies on the original
// target, so a script that clears it with setOriginalTarget(nil) silences the message for this
// action.
constexpr Row action[] = {
    fn<&Action::clone>("clone"),
    fn<&Action::reverse>("reverse"),
    fn<&Action::isDone>("isDone"),
    fn<&Action::startWithTarget>("startWithTarget"),
    fn<&Action::stop>("stop"),
    fn<&Action::step>("step"),
    fn<&Action::update>("update"),
    fn<&Action::getTarget>("getTarget"),
    fn<orNil<&Action::setTarget>>("setTarget"),
    fn<&Action::getOriginalTarget>("getOriginalTarget"),
    fn<orNil<&Action::setOriginalTarget>>("setOriginalTarget"),
    fn<&Action::getTag>("getTag"),
    fn<&Action::setTag>("setTag"),
};

// The duration is bound at this level so that instant actions and intervals both get it from their
// common base.
constexpr Row finiteTimeAction[] = {
    fn<&FiniteTimeAction::getDuration>("getDuration"),
    fn<&FiniteTimeAction::setDuration>("setDuration"),
};

// Adds only what an interval has beyond its base. The duration is inherited from
// cc.FiniteTimeAction, and target, tag and clone from cc.Action.
constexpr Row actionInterval[] = {
    fn<&ActionInterval::getElapsed>("getElapsed"),
    fn<&ActionInterval::setAmplitudeRate>("setAmplitudeRate"),
    fn<&ActionInterval::getAmplitudeRate>("getAmplitudeRate"),
};

// What the four kinds of light share. There is no create row, because each kind brings its own;
// position and colour come from cc.Node.
constexpr Row baseLight[] = {
    fn<&BaseLight::getLightType>("getLightType"), fn<&BaseLight::getIntensity>("getIntensity"),
    fn<&BaseLight::setIntensity>("setIntensity"), fn<&BaseLight::getLightFlag>("getLightFlag"),
    fn<&BaseLight::setLightFlag>("setLightFlag"), fn<&BaseLight::isEnabled>("isEnabled"),
    fn<&BaseLight::setEnabled>("setEnabled"),
};

// Both angles can be set, but their cosines can only be read. In the same way the direction is set
// through setDirection, while getDirectionInWorld has no setter beside it.
constexpr Row spotLight[] = {
    st<&SpotLight::create>("create"),
    fn<&SpotLight::setDirection>("setDirection"),
    fn<&SpotLight::getDirection>("getDirection"),
    fn<&SpotLight::getDirectionInWorld>("getDirectionInWorld"),
    fn<&SpotLight::getRange>("getRange"),
    fn<&SpotLight::setRange>("setRange"),
    fn<&SpotLight::getInnerAngle>("getInnerAngle"),
    fn<&SpotLight::getCosInnerAngle>("getCosInnerAngle"),
    fn<&SpotLight::setInnerAngle>("setInnerAngle"),
    fn<&SpotLight::getOuterAngle>("getOuterAngle"),
    fn<&SpotLight::getCosOuterAngle>("getCosOuterAngle"),
    fn<&SpotLight::setOuterAngle>("setOuterAngle"),
};

// The same direction methods as for the spot light, but without range and angles.
constexpr Row directionLight[] = {
    st<&DirectionLight::create>("create"),
    fn<&DirectionLight::setDirection>("setDirection"),
    fn<&DirectionLight::getDirection>("getDirection"),
    fn<&DirectionLight::getDirectionInWorld>("getDirectionInWorld"),
};

// getVisitingCamera is bound like the create functions, with st, because it is called on the class
// and not on one camera. unproject is missing from this table since it needs a form of its own;
// see cameraForScripts.
constexpr Row camera[] = {
    st<&Camera::create>("create"),
    st<&Camera::createPerspective>("createPerspective"),
    st<&Camera::createOrthographic>("createOrthographic"),
    fn<&Camera::getType>("getType"),
    fn<&Camera::getProjectionMatrix>("getProjectionMatrix"),
    fn<&Camera::getViewMatrix>("getViewMatrix"),
    fn<&Camera::getViewProjectionMatrix>("getViewProjectionMatrix"),
    fn<&Camera::lookAt>("lookAt"),
    fn<&Camera::getCameraFlag>("getCameraFlag"),
    fn<&Camera::setCameraFlag>("setCameraFlag"),
    st<&Camera::getVisitingCamera>("getVisitingCamera"),
};

// The engine's unproject writes its answer through a pointer, which a script cannot offer. The
// script's form therefore returns the answer. It still expects a third vector but leaves it
// unnamed and unread, so that vector is not changed: a script has to use the result, as in p =
// camera:unproject(size, source, p).
constexpr Row cameraForScripts[] = {
    quiet<[](Camera& self, const Size& viewport, const Vec3& source, const Vec3&) {
      Vec3 result;
      // Source goes in and result comes out, both by address. Both outlive the call, and the
      // result is then returned by value.
      self.unproject(viewport, &source, &result);
      return result;
    }>("unproject"),
};

// The one class in this file that scripts make through a constructor row and not through a create
// function. A manager made this way can be given to a node with setActionManager. The rows that
// remove, pause and find actions go straight to the engine; only addAction adds a step of its own.
constexpr Row actionManager[] = {
    ctor<ActionManager>(),
    fn<[](ActionManager& self, Action* action, Node* target, bool paused) {
      // The same check as in Node's runAction, made before the action is added. It asks the
      // manager of the node that the action was started on, not self, so an action still running
      // in one manager is reported even when it is added to another.
      self.addAction(started(action), target, paused);
    }>("addAction"),
    fn<&ActionManager::removeAction>("removeAction"),
    fn<&ActionManager::removeActionByTag>("removeActionByTag"),
    fn<&ActionManager::removeAllActionsByTag>("removeAllActionsByTag"),
    fn<&ActionManager::removeAllActionsFromTarget>("removeAllActionsFromTarget"),
    fn<&ActionManager::removeAllActions>("removeAllActions"),
    fn<&ActionManager::getActionByTag>("getActionByTag"),
    fn<&ActionManager::getNumberOfRunningActionsInTarget>("getNumberOfRunningActionsInTarget"),
    fn<&ActionManager::pauseTarget>("pauseTarget"),
    fn<&ActionManager::resumeTarget>("resumeTarget"),
    fn<&ActionManager::pauseAllRunningActions>("pauseAllRunningActions"),
    fn<&ActionManager::resumeTargets>("resumeTargets"),
    fn<&ActionManager::update>("update"),
};

// A point light has a range but no direction. Where it stands is set with the position methods of
// cc.Node.
constexpr Row pointLight[] = {
    st<&PointLight::create>("create"),
    fn<&PointLight::getRange>("getRange"),
    fn<&PointLight::setRange>("setRange"),
};

// A component is not a node: its base is cc.Ref, and it is attached through Node's addComponent.
// The name matters there, because getComponent and one form of removeComponent find a component by
// it.
constexpr Row component[] = {
    st<&Component::create>("create"),
    fn<&Component::init>("init"),
    fn<&Component::update>("update"),
    fn<&Component::isEnabled>("isEnabled"),
    fn<&Component::setEnabled>("setEnabled"),
    fn<&Component::getName>("getName"),
    fn<&Component::setName>("setName"),
    fn<&Component::getOwner>("getOwner"),
    fn<orNil<&Component::setOwner>>("setOwner"),
};

// Protected children have methods of their own beside those for ordinary children, so addChild and
// addProtectedChild must not be mixed up. Unlike addChild, there is no form that takes a name.
// Removing all of them also differs: the form with the cleanup flag has a name of its own here,
// while Node offers both forms as removeAllChildren.
constexpr Row protectedNode[] = {
    st<&ProtectedNode::create>("create"),
    over<as<void(Node*)>(&ProtectedNode::addProtectedChild), as<void(Node*, int)>(&ProtectedNode::addProtectedChild),
         as<void(Node*, int, int)>(&ProtectedNode::addProtectedChild)>("addProtectedChild", 3),
    fn<&ProtectedNode::getProtectedChildByTag>("getProtectedChildByTag"),
    fn<&ProtectedNode::removeProtectedChild, true>("removeProtectedChild"),
    fn<&ProtectedNode::removeProtectedChildByTag, true>("removeProtectedChildByTag"),
    fn<&ProtectedNode::removeAllProtectedChildren>("removeAllProtectedChildren"),
    fn<&ProtectedNode::removeAllProtectedChildrenWithCleanup>("removeAllProtectedChildrenWithCleanup"),
    fn<&ProtectedNode::reorderProtectedChild>("reorderProtectedChild"),
    fn<&ProtectedNode::sortAllProtectedChildren>("sortAllProtectedChildren"),
    fn<&ProtectedNode::disableCascadeOpacity>("disableCascadeOpacity"),
    fn<&ProtectedNode::disableCascadeColor>("disableCascadeColor"),
};

// Only creation is special here. Intensity, flag and the enabled switch come from cc.BaseLight,
// colour from cc.Node.
constexpr Row ambientLight[] = {
    st<&AmbientLight::create>("create"),
};

}  // namespace

// A base class is named by its string, so each base stands above the classes that build on it:
// cc.Node before cc.Scene, cc.Action before cc.FiniteTimeAction, cc.BaseLight before the lights.
// Keep this order when adding a class. cc.Ref is used as a base but not bound here, so it has to
// be there before this runs.
void bindSceneCore(lua_State* L) {
  bindClass<Node>(L, "cc.Node", "cc.Ref", node);
  // Goes to the type bound just above, so the two lines belong together in this order. No name
  // occurs in both tables, so neither replaces a row of the other; a new row should keep it that
  // way.
  addRows(L, typeOf<Node>, nodeForScripts);
  bindClass<Scene>(L, "cc.Scene", "cc.Node", scene);
  bindClass<Action>(L, "cc.Action", "cc.Ref", action);
  bindClass<FiniteTimeAction>(L, "cc.FiniteTimeAction", "cc.Action", finiteTimeAction);
  // No rows of its own, yet it is bound so that scripts know the class by name and it inherits
  // from cc.FiniteTimeAction.
  bindClass<ActionInstant>(L, "cc.ActionInstant", "cc.FiniteTimeAction", {});
  bindClass<ActionInterval>(L, "cc.ActionInterval", "cc.FiniteTimeAction", actionInterval);
  // Needed ahead of the four lights, two of which follow only further down.
  bindClass<BaseLight>(L, "cc.BaseLight", "cc.Node", baseLight);
  bindClass<SpotLight>(L, "cc.SpotLight", "cc.BaseLight", spotLight);
  bindClass<DirectionLight>(L, "cc.DirectionLight", "cc.BaseLight", directionLight);
  bindClass<Camera>(L, "cc.Camera", "cc.Node", camera);
  // Adds unproject to the camera class that the line above has made.
  addRows(L, typeOf<Camera>, cameraForScripts);
  // Derived from cc.Ref, not cc.Node: a manager is a service that nodes point to and no part of
  // the scene tree.
  bindClass<ActionManager>(L, "cc.ActionManager", "cc.Ref", actionManager);
  bindClass<PointLight>(L, "cc.PointLight", "cc.BaseLight", pointLight);
  bindClass<Component>(L, "cc.Component", "cc.Ref", component);
  bindClass<ProtectedNode>(L, "cc.ProtectedNode", "cc.Node", protectedNode);
  bindClass<AmbientLight>(L, "cc.AmbientLight", "cc.BaseLight", ambientLight);
}

}  // namespace engine::script
