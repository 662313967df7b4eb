// Makes the action of a node file's animation, from either encoding. Games go through ActionTimelineCache.
#pragma once

namespace studio {

class JsonCursor;
namespace csb {
struct NodeAction;
}

namespace timeline {

class ActionTimeline;

ActionTimeline* readAction(const JsonCursor& action);       // the file's member "action"
ActionTimeline* readAction(const csb::NodeAction* action);  // an empty one for null

}  // namespace timeline
}  // namespace studio
