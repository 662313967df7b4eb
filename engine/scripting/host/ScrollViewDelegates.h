// Delegates and a data source that ask the script functions which ScriptHandlerMgr keeps for a scroll view or a table
// view. They have no fields, so one of each serves all views and outlives them.
#pragma once
#include "engine/extensions/TableView.h"

namespace engine {

class LuaScrollViewDelegate : public extension::ScrollViewDelegate {
 public:
  void scrollViewDidScroll(extension::ScrollView* view) override;  // the function gets an empty text
  void scrollViewDidZoom(extension::ScrollView* view) override;
};

class LUA_TableViewDelegate : public extension::TableViewDelegate {
 public:
  void scrollViewDidScroll(extension::ScrollView* table) override;
  void scrollViewDidZoom(extension::ScrollView* table) override;
  void tableCellTouched(extension::TableView* table, extension::TableViewCell* cell) override;
  void tableCellHighlight(extension::TableView* table, extension::TableViewCell* cell) override;
  void tableCellUnhighlight(extension::TableView* table, extension::TableViewCell* cell) override;
  void tableCellWillRecycle(extension::TableView* table, extension::TableViewCell* cell) override;
};

// Without a function, after its error and for a result of the wrong kind, the answer is zero or null.
class LUA_TableViewDataSource : public extension::TableViewDataSource {
 public:
  Size tableCellSizeForIndex(extension::TableView* table, std::ptrdiff_t index) override;  // height, then width
  extension::TableViewCell* tableCellAtIndex(extension::TableView* table, std::ptrdiff_t index) override;
  std::ptrdiff_t numberOfCellsInTableView(extension::TableView* table) override;
};

}  // namespace engine
