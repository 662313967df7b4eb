// One row of a TableView: a plain node that knows which row it shows. The table places it by its lower left corner.
#pragma once
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace engine::extension {

class TableViewCell : public Node {
 public:
  static TableViewCell* create() { return make<TableViewCell>(); }

  void setIdx(std::ptrdiff_t value) { index = value; }
  std::ptrdiff_t getIdx() const { return index; }  // -1 while it shows none
  void reset() { index = -1; }

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override {
    if (visitTree(renderer, parentTransform, parentFlags)) rest(typeid(TableViewCell));
  }

 private:
  std::ptrdiff_t index = -1;
};

}  // namespace engine::extension
