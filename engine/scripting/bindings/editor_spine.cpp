// The classes of engine/editor/spine.
#include "engine/editor/spine/SkeletonAnimation.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/blending.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

using namespace spine;

namespace {

// createWithFile gets 1 for a missing last argument. SkeletonAnimation is bound with this class as
// its parent, so its own table lists only what it adds or replaces.
constexpr Row skeletonRenderer[] = {
    st<&SkeletonRenderer::createWithFile, 1>("createWithFile"),

    // ---- Pose and skin ----
    fn<&SkeletonRenderer::setToSetupPose>("setToSetupPose"),
    fn<&SkeletonRenderer::setBonesToSetupPose>("setBonesToSetupPose"),
    fn<&SkeletonRenderer::setSlotsToSetupPose>("setSlotsToSetupPose"),
    fn<&SkeletonRenderer::setSkin>("setSkin"),

    // ---- Time ----
    fn<&SkeletonRenderer::setTimeScale>("setTimeScale"),
    fn<&SkeletonRenderer::getTimeScale>("getTimeScale"),

    // ---- Outlines ----
    fn<&SkeletonRenderer::setDebugSlotsEnabled>("setDebugSlotsEnabled"),
    fn<&SkeletonRenderer::getDebugSlotsEnabled>("getDebugSlotsEnabled"),
    fn<&SkeletonRenderer::setDebugBonesEnabled>("setDebugBonesEnabled"),
    fn<&SkeletonRenderer::getDebugBonesEnabled>("getDebugBonesEnabled"),

    // ---- Drawing ----
    fn<&SkeletonRenderer::setBlendFunc>("setBlendFunc"),
    fn<&SkeletonRenderer::getBlendFunc>("getBlendFunc"),
};

// ---- Handlers ----

constexpr const char* reportNames[] = {"start", "end", "complete", "event"};

// Scripts can send any number as a type. This range check keeps such a number from being used as
// an index into reportNames, whose four entries must stay in the order of ReportType.
bool isKnown(ReportType type) { return type >= ReportType::START && type <= ReportType::EVENT; }
// Maps by offset, so the spine values of HandlerType must follow one another in the order of
// ReportType. "complete", at index 2 of reportNames, becomes EVENT_SPINE_START + 2.
HandlerType kindFor(ReportType type) { return HandlerType(int(HandlerType::EVENT_SPINE_START) + int(type)); }

// The manager is asked at each call: it forgets a handler that is unregistered, and all of them with the node.
void dispatchSpineEvent(SkeletonAnimation& node, ReportType type, int track, int loopCount = 0,
                        spEvent* event = nullptr) {
  const Handler handler = ScriptHandlerMgr::getInstance()->lookupHandler(&node, kindFor(type));
  // Unregistering leaves the listener on the node, so this return is what silences it afterwards.
  if (!handler) return;
  // There may be no current entry on the track; the report then carries an empty animation name
  // instead of reading through null.
  const TrackEntry* entry = node.getState()->getCurrent(track);
  ValueMap report{{"type", Value(reportNames[int(type)])},
                  {"trackIndex", Value(track)},
                  {"animation", Value(entry ? entry->animation->name : "")},
                  {"loopCount", Value(loopCount)}};
  // Only the event listener passes an spEvent. In the other reports the eventData key is absent,
  // while loopCount is present in all of them, as 0 when the listener gave none.
  if (event)
    report["eventData"] = Value(ValueMap{{"name", Value(event->name)},
                                         {"intValue", Value(event->intValue)},
                                         {"floatValue", Value(event->floatValue)},
                                         {"stringValue", Value(event->stringValue)}});
  handler(report);
}

// Installs a listener on the node and files the script's function with the manager; the two meet
// only in dispatchSpineEvent. An unknown type returns before either step, so nothing is half
// registered.
void registerHandler(SkeletonAnimation& node, Handler handler, ReportType type) {
  if (!isKnown(type)) return;
  // The default for loopCount lets one lambda serve listeners that pass just a track and those
  // that add a loop count. It holds the node by reference, which works because the node itself
  // stores the listener.
  const auto dispatch = [&node, type](int track, int loopCount = 0) {
    dispatchSpineEvent(node, type, track, loopCount);
  };
  if (type == ReportType::START) node.setStartListener(dispatch);
  if (type == ReportType::END) node.setEndListener(dispatch);
  if (type == ReportType::COMPLETE) node.setCompleteListener(dispatch);
  // This listener's second argument is an spEvent pointer, not a loop count, so it can't share
  // dispatch; the 0 fills the loopCount place to reach the last parameter.
  if (type == ReportType::EVENT)
    node.setEventListener(
        [&node, type](int track, spEvent* event) { dispatchSpineEvent(node, type, track, 0, event); });
  // The key is the node plus the kind, the same pair that the dispatch looks up, so one node can
  // have a handler for each of the four types.
  ScriptHandlerMgr::getInstance()->registerScriptHandler(&node, handler, kindFor(type));
}

void unregisterHandler(SkeletonAnimation& node, ReportType type) {
  // Unlike registration, an unknown type is not ignored: it counts as START and removes the start
  // handler.
  ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&node, kindFor(isKnown(type) ? type : ReportType::START));
}

// ---- Playing ----

using File = Lax<std::string>;
using Text = const std::string&;

SkeletonAnimation* create(File skeleton, File atlas, float scale) {
  return SkeletonAnimation::createWithFile(skeleton, atlas, scale);
}
// Accepts anything as the third argument and drops it. create(s, a) and create(s, a, 0.5) are
// served by the other form, with scales 1 and 0.5; a third argument that form does not accept ends
// up here with scale 1.
SkeletonAnimation* createUnscaled(File skeleton, File atlas, Any) { return create(skeleton, atlas, 1); }

// Being void, this and addAnimation give scripts no result, whatever the members return.
void setAnimation(SkeletonAnimation& node, int track, Text name, bool loop) { node.setAnimation(track, name, loop); }
void addAnimation(SkeletonAnimation& node, int track, Text name, bool loop, float delay) {
  node.addAnimation(track, name, loop, delay);
}

// Defaults again come from the rows: addAnimation without a delay uses 0, and clearTrack() clears
// track 0.
constexpr Row skeletonAnimation[] = {
    own<with<create, 1>, createUnscaled>(
        "create",
        "'createWithFile' function of SkeletonAnimation has wrong number of arguments: %d, was expecting %d\n", 2)
        .takes("(skeletonFile: string, atlasFile: string, [scale: number = 1]) → sp.SkeletonAnimation"),

    // ---- Tracks ----
    fn<&SkeletonAnimation::setMix>("setMix"),
    quiet<setAnimation>("setAnimation").says("setAnimation"),
    quiet<addAnimation, 0>("addAnimation").says("addAnimation"),
    fn<&SkeletonAnimation::clearTracks>("clearTracks"),
    fn<&SkeletonAnimation::clearTrack, 0>("clearTrack"),

    // ---- Listeners ----
    told<registerHandler>("registerSpineEventHandler")
        .takes("(function({type, trackIndex, animation, loopCount, eventData}), type: ReportType)"),
    told<unregisterHandler>("unregisterSpineEventHandler").takes("(type: ReportType)"),

    setBlendFunc<SkeletonAnimation>,
};

}  // namespace

// The renderer goes first, so that the parent named in the second call is already bound.
void bindEditorSpine(lua_State* L) {
  bindClass<SkeletonRenderer>(L, "sp.SkeletonRenderer", "cc.Node", skeletonRenderer);
  bindClass<SkeletonAnimation>(L, "sp.SkeletonAnimation", "sp.SkeletonRenderer", skeletonAnimation);
}

}  // namespace engine::script
