// The classes of engine/editor/studio/timeline.
#include "engine/editor/studio/timeline/ActionTimelineCache.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/editor/studio/timeline/KeyFrames.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using namespace studio::timeline;

// Publishes the timeline animation classes to Lua. Each constexpr table pairs C++ functions with
// the names that scripts call, and bindEditorTimeline hands every table to bindClass with the
// script name of the class, the script name of its parent and the string studio_. Parents are
// named by string only, and those that belong to these tables are registered before their
// children. The TopOf specialisation makes ActionTimelineCache its own top type, in step with its
// empty parent name; it has to stay ahead of the first use that would instantiate the primary
// template.
template <>
struct TopOf<ActionTimelineCache> {
  using type = ActionTimelineCache;
};

namespace {

// A static function such as create has no object to act on and is listed with st, while members
// are listed with fn and act on the object the script calls them on. The tables below keep to the
// same split.
constexpr Row actionTimelineData[] = {
    st<&ActionTimelineData::create>("create"),
    fn<&ActionTimelineData::init>("init"),
    fn<&ActionTimelineData::setActionTag>("setActionTag"),
    fn<&ActionTimelineData::getActionTag>("getActionTag"),
};

// There is no create row, because scripts make frames through the concrete classes, such as
// ccs.VisibleFrame. What is listed here is common to all frame kinds, so a row added here is meant
// for all of them. Only setNode goes through orNil; the other rows bind their members directly.
constexpr Row frame[] = {
    fn<&Frame::clone>("clone"),
    fn<&Frame::setFrameIndex>("setFrameIndex"),
    fn<&Frame::getFrameIndex>("getFrameIndex"),
    fn<&Frame::setTimeline>("setTimeline"),
    fn<&Frame::getTimeline>("getTimeline"),
    fn<orNil<&Frame::setNode>>("setNode"),
    fn<&Frame::getNode>("getNode"),
    fn<&Frame::setTween>("setTween"),
    fn<&Frame::isTween>("isTween"),
    fn<&Frame::isEnterWhenPassed>("isEnterWhenPassed"),
    fn<&Frame::apply>("apply"),
};

// Holds only what this frame kind adds: a static create and the accessors of its own value. Frame
// index, tween flag and node stay with ccs.Frame, which is named as the parent at registration.
// The tables of the other frame kinds follow the same pattern.
constexpr Row visibleFrame[] = {
    st<&VisibleFrame::create>("create"),
    fn<&VisibleFrame::setVisible>("setVisible"),
    fn<&VisibleFrame::isVisible>("isVisible"),
};

constexpr Row textureFrame[] = {
    st<&TextureFrame::create>("create"),
    fn<&TextureFrame::setTextureName>("setTextureName"),
    fn<&TextureFrame::getTextureName>("getTextureName"),
};

constexpr Row anchorPointFrame[] = {
    st<&AnchorPointFrame::create>("create"),
    fn<&AnchorPointFrame::setAnchorPoint>("setAnchorPoint"),
    fn<&AnchorPointFrame::getAnchorPoint>("getAnchorPoint"),
};

constexpr Row zOrderFrame[] = {
    st<&ZOrderFrame::create>("create"),
    fn<&ZOrderFrame::setZOrder>("setZOrder"),
    fn<&ZOrderFrame::getZOrder>("getZOrder"),
};

constexpr Row innerActionFrame[] = {
    st<&InnerActionFrame::create>("create"),
    fn<&InnerActionFrame::setInnerActionType>("setInnerActionType"),
    fn<&InnerActionFrame::getInnerActionType>("getInnerActionType"),
    fn<&InnerActionFrame::setStartFrameIndex>("setStartFrameIndex"),
    fn<&InnerActionFrame::getStartFrameIndex>("getStartFrameIndex"),
};

constexpr Row eventFrame[] = {
    st<&EventFrame::create>("create"),
    fn<&EventFrame::setEvent>("setEvent"),
    fn<&EventFrame::getEvent>("getEvent"),
};

constexpr Row rotationFrame[] = {
    st<&RotationFrame::create>("create"),
    fn<&RotationFrame::setRotation>("setRotation"),
    fn<&RotationFrame::getRotation>("getRotation"),
};

// This table serves two classes, since ccs.RotationSkewFrame is registered with ccs.SkewFrame as
// its parent. Removing a row here takes it from both.
constexpr Row skewFrame[] = {
    st<&SkewFrame::create>("create"),     fn<&SkewFrame::setSkewX>("setSkewX"), fn<&SkewFrame::getSkewX>("getSkewX"),
    fn<&SkewFrame::setSkewY>("setSkewY"), fn<&SkewFrame::getSkewY>("getSkewY"),
};

// Only create is new; both skew angles are set and read through the rows of skewFrame.
constexpr Row rotationSkewFrame[] = {
    st<&RotationSkewFrame::create>("create"),
};

// A position can be moved as a whole or along one axis, so a script that changes only x need not
// read y first.
constexpr Row positionFrame[] = {
    st<&PositionFrame::create>("create"),
    fn<&PositionFrame::setPosition>("setPosition"),
    fn<&PositionFrame::getPosition>("getPosition"),
    fn<&PositionFrame::setX>("setX"),
    fn<&PositionFrame::getX>("getX"),
    fn<&PositionFrame::setY>("setY"),
    fn<&PositionFrame::getY>("getY"),
};

// setScale has no getter beside it. A script reads the scale back one axis at a time, with
// getScaleX and getScaleY.
constexpr Row scaleFrame[] = {
    st<&ScaleFrame::create>("create"),       fn<&ScaleFrame::setScale>("setScale"),
    fn<&ScaleFrame::setScaleX>("setScaleX"), fn<&ScaleFrame::getScaleX>("getScaleX"),
    fn<&ScaleFrame::setScaleY>("setScaleY"), fn<&ScaleFrame::getScaleY>("getScaleY"),
};

// Alpha and colour have separate accessors, so setting one through these rows does not require the
// other.
constexpr Row colorFrame[] = {
    st<&ColorFrame::create>("create"),     fn<&ColorFrame::setAlpha>("setAlpha"), fn<&ColorFrame::getAlpha>("getAlpha"),
    fn<&ColorFrame::setColor>("setColor"), fn<&ColorFrame::getColor>("getColor"),
};

// The three rows that change the list of frames go through needs, setNode goes through orNil and
// setActionTimeline is bound bare. Their arguments are therefore not handled alike, so keep the
// wrapper when a row is copied or moved.
constexpr Row timelineRows[] = {
    st<&Timeline::create>("create"),
    fn<&Timeline::clone>("clone"),
    fn<&Timeline::gotoFrame>("gotoFrame"),
    fn<&Timeline::stepToFrame>("stepToFrame"),
    fn<&Timeline::getFrames>("getFrames"),
    fn<needs<&Timeline::addFrame>>("addFrame"),
    fn<needs<&Timeline::insertFrame>>("insertFrame"),
    fn<needs<&Timeline::removeFrame>>("removeFrame"),
    fn<&Timeline::setActionTag>("setActionTag"),
    fn<&Timeline::getActionTag>("getActionTag"),
    fn<orNil<&Timeline::setNode>>("setNode"),
    fn<&Timeline::getNode>("getNode"),
    fn<&Timeline::setActionTimeline>("setActionTimeline"),
    fn<&Timeline::getActionTimeline>("getActionTimeline"),
};

// gotoFrameAndPlay gathers four overloads under one name, and as picks each by its signature,
// because the address of an overloaded member is ambiguous alone. They take one to four arguments,
// so the count tells them apart: (10) fits the int form, (10, false) the int and bool form, (10,
// 40, true) the next and (10, 40, 20, true) the last. A second overload of the same length would
// end that. The two callback setters use captureless lambdas to receive the script function as a
// Handler and pass it on, and each has a matching clear row.
constexpr Row actionTimeline[] = {
    st<&ActionTimeline::create>("create"),
    fn<&ActionTimeline::init>("init"),
    over<as<void(int)>(&ActionTimeline::gotoFrameAndPlay), as<void(int, bool)>(&ActionTimeline::gotoFrameAndPlay),
         as<void(int, int, bool)>(&ActionTimeline::gotoFrameAndPlay),
         as<void(int, int, int, bool)>(&ActionTimeline::gotoFrameAndPlay)>("gotoFrameAndPlay", 1),
    fn<&ActionTimeline::gotoFrameAndPause>("gotoFrameAndPause"),
    fn<&ActionTimeline::pause>("pause"),
    fn<&ActionTimeline::resume>("resume"),
    fn<&ActionTimeline::isPlaying>("isPlaying"),
    fn<&ActionTimeline::setTimeSpeed>("setTimeSpeed"),
    fn<&ActionTimeline::getTimeSpeed>("getTimeSpeed"),
    fn<&ActionTimeline::setDuration>("setDuration"),
    fn<&ActionTimeline::getDuration>("getDuration"),
    fn<&ActionTimeline::getStartFrame>("getStartFrame"),
    fn<&ActionTimeline::getEndFrame>("getEndFrame"),
    fn<&ActionTimeline::setCurrentFrame>("setCurrentFrame"),
    fn<&ActionTimeline::getCurrentFrame>("getCurrentFrame"),
    fn<needs<&ActionTimeline::addTimeline>>("addTimeline"),
    fn<needs<&ActionTimeline::removeTimeline>>("removeTimeline"),
    fn<&ActionTimeline::getTimelines>("getTimelines"),
    own<[](ActionTimeline& action, Handler handler) { action.setFrameEventCallFunc(handler); }>(
        "setFrameEventCallFunc",
        "'%s' function of ActionTimeline has wrong number of arguments: %d, was expecting %d\n", 1)
        .says("setFrameEventCallFunc")
        .takes("(function(frame: ccs.EventFrame))"),
    fn<&ActionTimeline::clearFrameEventCallFunc>("clearFrameEventCallFunc"),
    fn<[](ActionTimeline& action, Handler handler) { action.setLastFrameCallFunc(handler); }>("setLastFrameCallFunc")
        .takes("(function())"),
    fn<&ActionTimeline::clearLastFrameCallFunc>("clearLastFrameCallFunc"),
};

// There is no create row: scripts fetch the shared object with getInstance and call the member
// rows on it. destroyInstance is static too, so it is called on the class and not on the object.
constexpr Row actionTimelineCache[] = {
    st<&ActionTimelineCache::getInstance>("getInstance"),
    st<&ActionTimelineCache::destroyInstance>("destroyInstance"),
    fn<&ActionTimelineCache::init>("init"),
    fn<&ActionTimelineCache::createAction>("createAction"),
    fn<&ActionTimelineCache::createActionFromJson>("createActionFromJson"),
    fn<&ActionTimelineCache::createActionWithFlatBuffersFile>("createActionWithFlatBuffersFile"),
    fn<&ActionTimelineCache::createActionWithFlatBuffersForSimulator>("createActionWithFlatBuffersForSimulator"),
    fn<&ActionTimelineCache::loadAnimationActionWithFile>("loadAnimationActionWithFile"),
    fn<&ActionTimelineCache::loadAnimationActionWithContent>("loadAnimationActionWithContent"),
    fn<&ActionTimelineCache::loadAnimationActionWithFlatBuffersFile>("loadAnimationActionWithFlatBuffersFile"),
    fn<&ActionTimelineCache::removeAction>("removeAction"),
    fn<&ActionTimelineCache::purge>("purge"),
};

}  // namespace

void bindEditorTimeline(lua_State* L) {
  bindClass<ActionTimelineData>(L, "ccs.ActionTimelineData", "cc.Ref", actionTimelineData, "studio_");
  bindClass<Frame>(L, "ccs.Frame", "cc.Ref", frame, "studio_");
  bindClass<VisibleFrame>(L, "ccs.VisibleFrame", "ccs.Frame", visibleFrame, "studio_");
  bindClass<TextureFrame>(L, "ccs.TextureFrame", "ccs.Frame", textureFrame, "studio_");
  bindClass<AnchorPointFrame>(L, "ccs.AnchorPointFrame", "ccs.Frame", anchorPointFrame, "studio_");
  bindClass<ZOrderFrame>(L, "ccs.ZOrderFrame", "ccs.Frame", zOrderFrame, "studio_");
  bindClass<InnerActionFrame>(L, "ccs.InnerActionFrame", "ccs.Frame", innerActionFrame, "studio_");
  bindClass<EventFrame>(L, "ccs.EventFrame", "ccs.Frame", eventFrame, "studio_");
  bindClass<RotationFrame>(L, "ccs.RotationFrame", "ccs.Frame", rotationFrame, "studio_");
  bindClass<SkewFrame>(L, "ccs.SkewFrame", "ccs.Frame", skewFrame, "studio_");
  // The one frame kind here whose parent is not ccs.Frame. ccs.SkewFrame has to be registered
  // above it.
  bindClass<RotationSkewFrame>(L, "ccs.RotationSkewFrame", "ccs.SkewFrame", rotationSkewFrame, "studio_");
  bindClass<PositionFrame>(L, "ccs.PositionFrame", "ccs.Frame", positionFrame, "studio_");
  bindClass<ScaleFrame>(L, "ccs.ScaleFrame", "ccs.Frame", scaleFrame, "studio_");
  bindClass<ColorFrame>(L, "ccs.ColorFrame", "ccs.Frame", colorFrame, "studio_");
  bindClass<Timeline>(L, "ccs.Timeline", "cc.Ref", timelineRows, "studio_");
  // Descends from cc.Action, unlike ccs.Timeline, which is a plain cc.Ref that an ActionTimeline
  // receives through addTimeline.
  bindClass<ActionTimeline>(L, "ccs.ActionTimeline", "cc.Action", actionTimeline, "studio_");
  // The empty parent name leaves this class without a script base, which matches the TopOf
  // specialisation above. If the class is ever given a parent, both places have to change
  // together.
  bindClass<ActionTimelineCache>(L, "ccs.ActionTimelineCache", "", actionTimelineCache, "studio_");
}

}  // namespace engine::script
