// The three ways in which a Layout places its widgets: as a stack, as a row, or each against the layout's edges or a
// named sibling. A layout makes a manager for one pass. Managers set positions, never sizes, and pass over elements
// without a layout parameter of their kind.
#pragma once
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {
class Node;
}

namespace engine::ui {

class LayoutManager;

// What a manager needs of a layout.
class LayoutProtocol {
 public:
  virtual LayoutManager* makeLayoutManager() = 0;
  virtual Size layoutContentSize() const = 0;
  virtual const Vector<Node*>& layoutElements() const = 0;
  virtual void doLayout() = 0;

 protected:
  ~LayoutProtocol() = default;
};

class LayoutManager : public Ref {
 public:
  virtual void doLayout(LayoutProtocol* layout) = 0;
};

class LinearVerticalLayoutManager : public LayoutManager {  // from the top down
 public:
  static LinearVerticalLayoutManager* create();
  void doLayout(LayoutProtocol* layout) override;
};

class LinearHorizontalLayoutManager : public LayoutManager {  // from the left
 public:
  static LinearHorizontalLayoutManager* create();
  void doLayout(LayoutProtocol* layout) override;
};

// Widgets that refer to each other in a circle stay where they are.
class RelativeLayoutManager : public LayoutManager {
 public:
  static RelativeLayoutManager* create();
  void doLayout(LayoutProtocol* layout) override;
};

}  // namespace engine::ui
