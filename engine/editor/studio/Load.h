// The record of the load under way, for every reader that builds nodes from a file. A Load stands on the stack while
// its file is read, and a Level while one node and its children are built. Files nest: the inner load starts with the
// state of the outer one and puts it back when it ends. Main thread only.
//   Load load(fileName);
//   if (!load.ok()) return nullptr;
//   Load::state().uiFolder = folderOf(fileName);
//   return load.finish(build(file.root()));     // build() begins: const Load::Level level; if (!level.ok()) return …
#pragma once
#include <optional>
#include <string>

#include "engine/editor/LoadBudget.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/scene/core/Node.h"

namespace studio {

class Load {
 public:
  static constexpr int mostLevels = 200;  // of nodes, through all open files

  // The texts stay when the outermost load ends: scripts read and set the folders.
  struct State {
    std::string jsonPath;  // stands before the pictures and sheets of a JSON node file
    std::string uiFolder;  // before those of widgets in JSON and binary JSON: the UI file reader's file path
    std::string fileVersion;
    engine::WeakPtr<engine::Node> handler;  // is asked for the callbacks that widgets name
  };
  static State& state();

  explicit Load(const std::string& fileName);  // empty for a text that is no file
  ~Load();
  Load(const Load&) = delete;
  Load& operator=(const Load&) = delete;

  // From the start it is not when the file is open already.
  bool ok() const { return !refused && !engine::LoadBudget::isSpent(); }

  // The tree of a file that was refused meanwhile is dropped, and null.
  template <class Root>
  Root* finish(Root* root) const {
    if (!ok() && root) root->cleanup();
    return ok() ? root : nullptr;
  }

  class Level {
   public:
    Level();  // one too many refuses the file, and so does a node too many
    ~Level() { --depth; }
    Level(const Level&) = delete;
    bool ok() const { return !innermost || innermost->ok(); }
  };

  // ---- For the innermost load ----
  static void report(const std::string& what);    // a log line with the file's name, as for a node that is left out
  static void refuse(const std::string& reason);  // only the first reason is logged

 private:
  static inline Load* innermost = nullptr;
  static inline int depth = 0;

  std::string name;
  std::string identity;
  Load* outer;
  State outerState;
  engine::LoadBudget budget;
  bool refused = false;
};

// ---- Names of files ----

std::string folderOf(const std::string& fileName);                         // with its "/"; empty when there is none
std::string inFolder(const std::string& folder, const std::string& name);  // an empty name stays empty
std::string upperCaseExtension(const std::string& fileName);  // from the last "." on; empty when there is none

enum class NodeFileEncoding { FLAT_BUFFERS, JSON };
std::optional<NodeFileEncoding> nodeFileEncoding(const std::string& fileName);  // by its suffix; another one is logged

}  // namespace studio
