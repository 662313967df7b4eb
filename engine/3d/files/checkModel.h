// The one check of a model that was read, whatever its format. What passes it can be sent to GL and drawn without any
// access beside a buffer.
#pragma once
#include <string>

namespace engine {

struct MeshGeometryList;
struct NodeDataList;

std::string checkModel(const MeshGeometryList& meshes, const NodeDataList& nodes);  // what is wrong; empty for nothing

}  // namespace engine
