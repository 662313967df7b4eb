/*
 * Finds the script line behind a mistake and counts texts by hash, so that a repeated one is
 * logged once. The script engine is asked first, then the thread's innermost OnBehalfOf.
 */
#include "engine/foundation/base/tellMistake.h"

#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"

namespace engine {

namespace {

const std::thread::id mainThread = std::this_thread::get_id();  // the one that starts the program
thread_local const OnBehalfOf* innermost = nullptr;

constexpr std::size_t mostTold = 10000;  // a game may ask for ever new names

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
  // Other threads leave the script engine alone and rely on their own OnBehalfOf.
  const bool canAsk = std::this_thread::get_id() == mainThread;
  const ScriptEngineProtocol* scripts = canAsk ? ScriptEngineManager::getScriptEngine() : nullptr;
  const std::string line = scripts ? scripts->getCallingLine() : "";
  return line.empty() && innermost ? innermost->line : line;
}

// Forms a stack for each thread, linked through `outer`. Objects must therefore end on the thread
// that made them, the last one first, as locals do.
OnBehalfOf::OnBehalfOf(std::string line) : line(std::move(line)), outer(std::exchange(innermost, this)) {}
OnBehalfOf::~OnBehalfOf() { innermost = outer; }

void tellMistake(const std::string& text, const std::string& line) {
  // Without a line the text is logged every time and not counted.
  if (line.empty() || timesTold(line + text) == 1) log("%s%s", line.c_str(), text.c_str());
}

unsigned timesTold(const std::string& text) {
  std::lock_guard guard(told().lock);
  // Bounds the memory; after the clearing, mistakes already told are logged once more.
  if (told().times.size() > mostTold) told().times.clear();
  return ++told().times[std::hash<std::string>()(text)];
}

void forgetTold() {
  std::lock_guard guard(told().lock);
  told().times.clear();
}

}  // namespace engine
