// Makes the action of a node file's animation, from either encoding. Games go through ActionTimelineCache.
#pragma once

namespace studio {

class JsonCursor;
namespace csb {
struct NodeAction;
struct TimeLine;
}  // namespace csb

namespace timeline {

class ActionTimeline;
class Timeline;

Timeline* readTimeline(const JsonCursor& record);    // null without a frame type that is known
Timeline* readTimeline(const csb::TimeLine& table);  // null without a frame type

ActionTimeline* readAction(const JsonCursor& action);       // the file's member "action"
ActionTimeline* readAction(const csb::NodeAction* action);  // an empty one for null

}  // namespace timeline
}  // namespace studio
