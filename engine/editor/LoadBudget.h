// For readers whose files nest each other, or share their records and texts, so that some kilobytes could stand for
// millions of nodes. The outermost LoadBudget on the stack says how much its load may make, far above what any screen
// needs, and the loads inside it draw on that. When it is used up, one log line tells so, and the load gives nothing.
//   const LoadBudget budget(fileName);
//   if (!LoadBudget::takeNode()) return nullptr;
// Main thread only.
#pragma once
#include <cstddef>
#include <string>

namespace engine {

class LoadBudget {
 public:
  static constexpr std::size_t mostNodes = 100'000;

  explicit LoadBudget(const std::string& name);  // for the log
  ~LoadBudget();
  LoadBudget(const LoadBudget&) = delete;
  LoadBudget& operator=(const LoadBudget&) = delete;

  // ---- For the load under way, false from the first time on that too little is left. Without a load always true ----
  static bool takeNode(std::size_t count = 1) { return take(count * bytesOfNode); }
  static bool takeText(std::size_t length) { return take(length); }  // one that a node or a key frame copies
  static bool isSpent() { return outermost && outermost->spent; }

 private:
  static constexpr std::size_t bytesOfNode = 1000;
  static bool take(std::size_t bytes);
  static inline LoadBudget* outermost = nullptr;

  std::string name;
  std::size_t left = mostNodes * bytesOfNode;
  bool spent = false;
};

std::string identityOf(const std::string& file);  // one spelling for each, by which a file that holds itself is known

}  // namespace engine
