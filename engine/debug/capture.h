// Saves what the screen shows.
#pragma once
#include <functional>
#include <string>

namespace engine::utils {

// Writes the current frame once it is drawn: PNG when the name holds ".png", else JPEG. A relative name goes to the
// writable folder. Then calls back, with whether the file was written and its full path.
void captureScreen(const std::function<void(bool, const std::string&)>& afterCaptured, const std::string& filename);

}  // namespace engine::utils
