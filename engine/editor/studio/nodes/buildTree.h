// Loads the sprite sheets of a node file and builds its tree, from either encoding. Expects a Load of that file, which
// may be refused afterwards. Games go through CSLoader.
#pragma once

namespace engine {
class Node;
}

namespace studio {

class CsbFile;
class JsonCursor;

enum class CsbOrigin { EXPORTED, DESIGN };  // the files nested in it are of the same kind

engine::Node* buildTree(const CsbFile& file, CsbOrigin origin);
engine::Node* buildTree(const JsonCursor& document);

}  // namespace studio
