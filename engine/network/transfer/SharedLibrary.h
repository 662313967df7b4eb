// A network library that is opened at its first use. Linked in, the two that the engine uses would bring 26 more
// libraries and a fiftieth of a second to the start of every game.
#pragma once
#include "kit/library.h"

namespace engine::network {

class SharedLibrary : public kit::Library {
 protected:
  explicit SharedLibrary(const char* file);
};

}  // namespace engine::network
