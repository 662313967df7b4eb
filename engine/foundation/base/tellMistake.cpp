#include "engine/foundation/base/tellMistake.h"

#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"

namespace engine {

namespace {

const std::thread::id mainThread = std::this_thread::get_id();  // the one that starts the program

struct Told {
  std::mutex lock;
  std::unordered_map<std::size_t, unsigned> times;  // by the text's hash
};
Told& told() {
  static auto* one = new Told;  // stays: threads may tell until the very end
  return *one;
}

}  // namespace

std::string callingLine() {
  if (std::this_thread::get_id() != mainThread) return {};
  const ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
  return scripts ? scripts->getCallingLine() : std::string();
}

void tellMistake(const std::string& text, const std::string& line) {
  if (line.empty() || timesTold(line + text) == 1) log("%s%s", line.c_str(), text.c_str());
}

unsigned timesTold(const std::string& text) {
  std::lock_guard guard(told().lock);
  return ++told().times[std::hash<std::string>()(text)];
}

void forgetTold() {
  std::lock_guard guard(told().lock);
  told().times.clear();
}

}  // namespace engine
