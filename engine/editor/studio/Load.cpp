/*
 * Keeps the loads of node files that are open inside each other as a chain, from `innermost`
 * outwards. A load links itself in when it is constructed and restores the outer one when it is
 * destroyed, so loads must end in the reverse order of their start. Reports and refusals go to the
 * innermost load, and a shared state is saved and put back around each nested one.
 */
#include "engine/editor/studio/Load.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "engine/director/Director.h"
#include "engine/foundation/base/tellMistake.h"

namespace studio {

using namespace engine;

namespace {

// Exists for its initializer, which runs at program start and has the state emptied whenever the
// director has ended.
[[maybe_unused]] const bool registered = [] {
  Director::whenEnded([] { Load::state() = {}; });
  return true;
}();

}  // namespace

Load::State& Load::state() {
  static State current;
  return current;
}

Load::Load(const std::string& fileName)
    : name(fileName.empty() ? "(no file)" : fileName),
      outer(std::exchange(innermost, this)),
      outerState(state()),
      budget(name) {
  if (fileName.empty()) return;
  identity = identityOf(fileName);
  // The walk starts at the outer load, so this one does not meet itself. If A holds B and B holds
  // A again, the second load of A finds the first and is refused, while the two outer ones go on.
  for (const Load* open = outer; open; open = open->outer)
    if (open->identity == identity) refuse("the file holds itself, and is left out there");
}

// A nested load gives the outer one its state back; the outermost clears only the handler and
// leaves the rest of the state.
Load::~Load() {
  innermost = outer;
  if (outer)
    state() = std::move(outerState);
  else
    state().handler = nullptr;
}

Load::Level::Level() {
  // The level is counted before the comparison, so exactly mostLevels levels are allowed. The node
  // is taken from the budget even when the load has just been refused.
  if (++depth > mostLevels) refuse("more than " + std::to_string(mostLevels) + " levels of nodes");
  LoadBudget::takeNode();
}

// ---- For the innermost load ----

void Load::report(const std::string& what) {
  if (!innermost)
    tellMistake(what);
  else if (innermost->ok())  // of a file that is refused, all has been said
    tellMistake(innermost->name + ": " + what);
}

// The report has to come before the flag, since `report` is silent for a load that is no longer
// ok. Outside any load the reason is only logged.
void Load::refuse(const std::string& reason) {
  report(reason);
  if (innermost) innermost->refused = true;
}

// ---- Names of files ----

std::string folderOf(const std::string& fileName) { return fileName.substr(0, fileName.rfind('/') + 1); }

// An empty name stays empty and does not turn into the bare folder, so callers can still tell that
// no file was named.
std::string inFolder(const std::string& folder, const std::string& name) { return name.empty() ? name : folder + name; }

std::string upperCaseExtension(const std::string& fileName) {
  // Without a dot rfind gives npos, which the minimum turns into the size, so the result is empty.
  // "a/b.png" gives ".PNG", with the dot.
  std::string extension = fileName.substr(std::min(fileName.rfind('.'), fileName.size()));
  for (char& letter : extension) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  return extension;
}

std::optional<NodeFileEncoding> nodeFileEncoding(const std::string& fileName) {
  // Without a dot npos + 1 wraps to 0 and the whole name is compared. The comparison heeds case:
  // "Main.csb" is accepted, "Main.CSB" is logged and gives no encoding.
  const std::string suffix = fileName.substr(fileName.rfind('.') + 1);
  if (suffix == "csb") return NodeFileEncoding::FLAT_BUFFERS;
  if (suffix == "json" || suffix == "ExportJson") return NodeFileEncoding::JSON;
  tellMistake(fileName + ": a node file ends in .csb, .json or .ExportJson");
  return std::nullopt;
}

}  // namespace studio
