// The sources of the engine's own shader programs; GLProgramCache builds them.
#pragma once
#include <string>
#include <vector>

namespace engine {

struct BuiltinProgram {
  std::string key, vertex, fragment;
  bool lit = false;  // the sources need the MAX_…_LIGHT_NUM macros in front
};

const std::vector<BuiltinProgram>& builtinPrograms();

}  // namespace engine
