#include "engine/editor/LoadBudget.h"

#include <filesystem>

#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

LoadBudget::LoadBudget(const std::string& name) : name(name) {
  if (!outermost) outermost = this;
}

LoadBudget::~LoadBudget() {
  if (outermost == this) outermost = nullptr;
}

bool LoadBudget::take(std::size_t bytes) {
  if (!outermost) return true;
  if (outermost->spent) return false;
  outermost->spent = bytes > outermost->left;
  if (outermost->spent)
    tellMistake(outermost->name + ": with all that it nests it would make more than " + std::to_string(mostNodes) +
                " nodes, or as much of text");
  else
    outermost->left -= bytes;
  return !outermost->spent;
}

std::string identityOf(const std::string& file) {
  return std::filesystem::path(FileUtils::getInstance()->fullPathForFilename(file)).lexically_normal();
}

}  // namespace engine
