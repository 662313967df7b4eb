// Stands for a nested document while its record is read; then the nested root takes its place, or an empty node where
// no document is named or it can't be read.
#pragma once
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace scenebuilder {

class CCBFile : public engine::Node {
 public:
  static CCBFile* create() { return engine::autoreleased(new CCBFile); }
  Node* getFileNode() const { return fileNode; }
  void setFileNode(Node* nestedRoot) { fileNode = nestedRoot; }

 private:
  engine::RefPtr<Node> fileNode{Node::create()};
};

}  // namespace scenebuilder
