// How a node that was read from a file joins its parent, for all kinds of files. A page view takes layouts, as pages,
// and a list view widgets, as items; they drop all else, with a log line. Other parents take any child.
#pragma once

namespace engine {
class Node;
}

namespace studio {

// Where the file counts a widget's position from, when its parent is a widget and no layout.
enum class ChildOrigin { LOWER_LEFT_CORNER, ANCHOR_POINT };

void attachChild(engine::Node* parent, engine::Node* child, ChildOrigin origin);  // nothing for a null child

}  // namespace studio
