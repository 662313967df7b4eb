// The classes of engine/editor/studio/ui-actions.
#include "engine/actions/InstantActions.h"
#include "engine/editor/studio/ui-actions/ActionManagerEx.h"
#include "engine/scene/core/ActionInterval.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using namespace studio;

namespace {

// ---- Frames ----

constexpr Row actionFrame[] = {
    ctor<ActionFrame>(),
    fn<&ActionFrame::setFrameIndex>("setFrameIndex"),
    fn<&ActionFrame::getFrameIndex>("getFrameIndex"),
    fn<&ActionFrame::setFrameTime>("setFrameTime"),
    fn<&ActionFrame::getFrameTime>("getFrameTime"),
    fn<&ActionFrame::setFrameType>("setFrameType"),
    fn<&ActionFrame::getFrameType>("getFrameType"),
    fn<&ActionFrame::setEasingType>("setEasingType"),
    fn<&ActionFrame::getEasingType>("getEasingType"),
    fn<&ActionFrame::setEasingParameter>("setEasingParameter"),
    over<as<ActionInterval*(float)>(&ActionFrame::getAction),
         as<ActionInterval*(float, ActionFrame*)>(&ActionFrame::getAction)>("getAction", 1),
};

// Made with a constructor row, where the timeline frames have a static create. Index, time, type
// and easing belong to ccs.ActionFrame, so this table adds the position alone.
constexpr Row actionMoveFrame[] = {
    ctor<ActionMoveFrame>(),
    fn<&ActionMoveFrame::setPosition>("setPosition"),
    fn<&ActionMoveFrame::getPosition>("getPosition"),
};

// There is no row that sets both axes at once. For a uniform scale of 2 a script calls
// setScaleX(2) and setScaleY(2).
constexpr Row actionScaleFrame[] = {
    ctor<ActionScaleFrame>(),
    fn<&ActionScaleFrame::setScaleX>("setScaleX"),
    fn<&ActionScaleFrame::getScaleX>("getScaleX"),
    fn<&ActionScaleFrame::setScaleY>("setScaleY"),
    fn<&ActionScaleFrame::getScaleY>("getScaleY"),
};

constexpr Row actionRotationFrame[] = {
    ctor<ActionRotationFrame>(),
    fn<&ActionRotationFrame::setRotation>("setRotation"),
    fn<&ActionRotationFrame::getRotation>("getRotation"),
};

// Carries a colour but no opacity, which has its own kind of frame below. The timeline's
// ColorFrame, in contrast, offers both.
constexpr Row actionTintFrame[] = {
    ctor<ActionTintFrame>(),
    fn<&ActionTintFrame::setColor>("setColor"),
    fn<&ActionTintFrame::getColor>("getColor"),
};

constexpr Row actionFadeFrame[] = {
    ctor<ActionFadeFrame>(),
    fn<&ActionFadeFrame::setOpacity>("setOpacity"),
    fn<&ActionFadeFrame::getOpacity>("getOpacity"),
};

// ---- Actions ----

constexpr Row actionNode[] = {
    ctor<ActionNode>(),
    fn<&ActionNode::setUnitTime>("setUnitTime"),
    fn<&ActionNode::getFirstFrameIndex>("getFirstFrameIndex"),
    fn<&ActionNode::getLastFrameIndex>("getLastFrameIndex"),
    fn<&ActionNode::updateActionToTimeLine>("updateActionToTimeLine"),
    fn<&ActionNode::playAction>("playAction"),
    fn<&ActionNode::stopAction>("stopAction"),
    fn<&ActionNode::isActionDoneOnce>("isActionDoneOnce"),
};

// play has two forms that differ in their number of arguments: play() and play(callback). The
// callback is a CallFunc action object, not a bare script function, and orNil lets nil through as
// no callback. The row needs as for both forms, because play alone names two members.
constexpr Row actionObject[] = {
    ctor<ActionObject>(),
    fn<&ActionObject::setName>("setName"),
    fn<&ActionObject::getName>("getName"),
    fn<&ActionObject::setLoop>("setLoop"),
    fn<&ActionObject::getLoop>("getLoop"),
    fn<&ActionObject::setUnitTime>("setUnitTime"),
    fn<&ActionObject::getUnitTime>("getUnitTime"),
    fn<&ActionObject::addActionNode>("addActionNode"),
    fn<&ActionObject::removeActionNode>("removeActionNode"),
    fn<&ActionObject::setCurrentTime>("setCurrentTime"),
    fn<&ActionObject::getCurrentTime>("getCurrentTime"),
    fn<&ActionObject::getTotalTime>("getTotalTime"),
    fn<&ActionObject::updateToFrameByTime>("updateToFrameByTime"),
    over<as<void()>(&ActionObject::play), orNil<as<void(CallFunc*)>(&ActionObject::play)>>("play", 0),
    fn<&ActionObject::pause>("pause"),
    fn<&ActionObject::stop>("stop"),
    fn<&ActionObject::isPlaying>("isPlaying"),
    fn<&ActionObject::simulationActionUpdate>("simulationActionUpdate"),
};

// Scripts get the manager from getInstance, as there is no constructor row. playActionByName takes
// two strings, or two strings and a CallFunc that may be nil. The types given to as include the
// return type ActionObject*, which has to match the member exactly for the overload to be found.
constexpr Row actionManagerEx[] = {
    st<&ActionManagerEx::getInstance>("getInstance"),
    st<&ActionManagerEx::destroyInstance>("destroyInstance"),
    fn<&ActionManagerEx::getActionByName>("getActionByName"),
    over<as<ActionObject*(const char*, const char*)>(&ActionManagerEx::playActionByName),
         orNil<as<ActionObject*(const char*, const char*, CallFunc*)>(&ActionManagerEx::playActionByName)>>(
        "playActionByName", 2),
    fn<&ActionManagerEx::releaseActions>("releaseActions"),
};

}  // namespace

void bindEditorUiActions(lua_State* L) {
  // Goes first because the five frame kinds below name ccs.ActionFrame as their parent.
  bindClass<ActionFrame>(L, "ccs.ActionFrame", "cc.Ref", actionFrame, "studio_");
  bindClass<ActionMoveFrame>(L, "ccs.ActionMoveFrame", "ccs.ActionFrame", actionMoveFrame, "studio_");
  bindClass<ActionScaleFrame>(L, "ccs.ActionScaleFrame", "ccs.ActionFrame", actionScaleFrame, "studio_");
  bindClass<ActionRotationFrame>(L, "ccs.ActionRotationFrame", "ccs.ActionFrame", actionRotationFrame, "studio_");
  bindClass<ActionTintFrame>(L, "ccs.ActionTintFrame", "ccs.ActionFrame", actionTintFrame, "studio_");
  bindClass<ActionFadeFrame>(L, "ccs.ActionFadeFrame", "ccs.ActionFrame", actionFadeFrame, "studio_");
  // In spite of its name this class is registered under cc.Ref and not under the scene node class,
  // so it does not inherit the rows of a scene node.
  bindClass<ActionNode>(L, "ccs.ActionNode", "cc.Ref", actionNode, "studio_");
  bindClass<ActionObject>(L, "ccs.ActionObject", "cc.Ref", actionObject, "studio_");
  // A singleton like ActionTimelineCache, but registered under cc.Ref, so it has neither an empty
  // parent name nor a TopOf specialisation.
  bindClass<ActionManagerEx>(L, "ccs.ActionManagerEx", "cc.Ref", actionManagerEx, "studio_");
}

}  // namespace engine::script
