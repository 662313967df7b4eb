// Makes the tree of a node file of the editor, and the action of its animation:
//   Node* root = CSLoader::createNode("menu.csb");               // also ".json" and ".ExportJson"
//   root->runAction(CSLoader::createTimeline("menu.csb"));       // files nested in it play by themselves
// A file that is refused gives null, and a node that can't be made is left out with its children; both are logged.
// Screens that were saved as UI files are read by GUIReader.
#pragma once
#include <string>

#include "engine/foundation/base/Singleton.h"

namespace studio::timeline {
class ActionTimeline;
}

namespace engine {

class Node;
namespace ui {
class Widget;
}

class CSLoader : public Singleton<CSLoader> {
 public:
  static void destroyInstance();  // and that of the ActionTimelineCache
  ~CSLoader();
  void init() {}   // has nothing to do: the classes of nodes are a constant table
  void purge() {}  // has nothing to do: the loader keeps nothing of a file

  // ---- By the file's suffix ----
  static Node* createNode(const std::string& fileName);
  static studio::timeline::ActionTimeline* createTimeline(const std::string& fileName);

  // ---- Flat buffers. Paths in the file are used as they stand ----
  Node* createNodeWithFlatBuffersFile(const std::string& fileName);
  Node* createNodeWithFlatBuffersForSimulator(const std::string& designFile);
  // Gives the widget the callback of that name, for the types "Click", "Touch" and "Event". Only a handler written in
  // C++ has any.
  bool bindCallback(const std::string& name, const std::string& type, ui::Widget* sender, Node* handler);

  // ---- JSON. Pictures and sheets have the JSON path before them ----
  Node* createNodeFromJson(const std::string& fileName);  // sets the JSON path: its folder, if it is recorded
  Node* loadNodeWithFile(const std::string& fileName);    // leaves the JSON path as it is
  Node* loadNodeWithContent(const std::string& json);
  void setRecordJsonPath(bool record) { recordJsonPath = record; }
  bool isRecordJsonPath() const { return recordJsonPath; }
  void setJsonPath(const std::string& folder);
  const std::string& getJsonPath() const;

 private:
  bool recordJsonPath = true;
};

}  // namespace engine
