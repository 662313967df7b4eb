/*
 * Turns the events and questions of scroll and table views into calls of the script functions
 * registered for the view and the kind of event. Events go through tell(), which drops whatever
 * comes back. Questions go through ask(), which runs the function in protected mode and lets a
 * small reader turn the results on the Lua stack into the C++ answer.
 */
#include "engine/scripting/host/ScrollViewDelegates.h"

#include "engine/foundation/base/numbers.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"

namespace engine {

using namespace extension;
using enum HandlerType;

namespace {

template <class... A>
void tell(ScrollView* view, HandlerType kind, const A&... arguments) {
  ScriptHandlerMgr::getInstance()->call(view, kind, arguments...);
}

// What `read` makes of the function's results, which are on top of the stack.
template <class Read, class... A>
auto ask(TableView* table, HandlerType kind, int results, Read read, const A&... arguments) {
  lua_State* L = script::state();
  decltype(read(L)) answer{};
  // Room for twelve values covers the function, the table, the arguments and what tryFunction and
  // the reader push.
  if (!L || !lua_checkstack(L, 12) || !ScriptHandlerMgr::getInstance()->lookupHandler(table, kind).push(L))
    return answer;
  script::Conv<TableView*>::push(L, table);
  (script::Conv<A>::push(L, arguments), ...);
  // The extra one is the table, which goes first: a size question calls function(table, index).
  // After a failure tryFunction has already taken the function and its arguments off.
  if (!script::tryFunction(L, 1 + sizeof...(A), results)) return answer;
  answer = read(L);
  // A reader must leave the stack as high as it found it, or this would take off the wrong values.
  lua_pop(L, results);
  return answer;
}

}  // namespace

// ---- Delegates ----

void LuaScrollViewDelegate::scrollViewDidScroll(ScrollView* view) { tell(view, SCROLLVIEW_SCROLL, ""); }
void LuaScrollViewDelegate::scrollViewDidZoom(ScrollView* view) { tell(view, SCROLLVIEW_ZOOM, ""); }

void LUA_TableViewDelegate::scrollViewDidScroll(ScrollView* table) { tell(table, SCROLLVIEW_SCROLL, table); }
void LUA_TableViewDelegate::scrollViewDidZoom(ScrollView* table) { tell(table, SCROLLVIEW_ZOOM, table); }
void LUA_TableViewDelegate::tableCellTouched(TableView* table, TableViewCell* cell) {
  tell(table, TABLECELL_TOUCHED, table, cell);
}
void LUA_TableViewDelegate::tableCellHighlight(TableView* table, TableViewCell* cell) {
  tell(table, TABLECELL_HIGHLIGHT, table, cell);
}
void LUA_TableViewDelegate::tableCellUnhighlight(TableView* table, TableViewCell* cell) {
  tell(table, TABLECELL_UNHIGHLIGHT, table, cell);
}
void LUA_TableViewDelegate::tableCellWillRecycle(TableView* table, TableViewCell* cell) {
  tell(table, TABLECELL_WILL_RECYCLE, table, cell);
}

// ---- Data source ----

Size LUA_TableViewDataSource::tableCellSizeForIndex(TableView* table, std::ptrdiff_t index) {
  // The last result is on top: 60, 480 becomes a width of 480 and a height of 60. If a function
  // returns 60 alone, nil fills the second place and the width is 0.
  auto read = [](lua_State* L) { return Size(float(lua_tonumber(L, -1)), float(lua_tonumber(L, -2))); };
  return ask(table, TABLECELL_SIZE_FOR_INDEX, 2, read, index);
}

TableViewCell* LUA_TableViewDataSource::tableCellAtIndex(TableView* table, std::ptrdiff_t index) {
  auto read = [](lua_State* L) {
    // Not read as an argument is, which would complain of every row. A table that stands for a cell is asked without
    // its metamethods, since no call would catch their errors here.
    if (lua_istable(L, -1)) {
      lua_pushliteral(L, ".c_instance");
      lua_rawget(L, -2);
      // The field takes the table's place, so one result is still there for ask() to remove.
      lua_replace(L, -2);
    }
    const script::Box* box = script::toBox(L, lua_gettop(L));
    const bool isCell = box && box->type->is(script::typeOf<TableViewCell>);
    return isCell ? script::fromTop<TableViewCell>(box->object) : nullptr;
  };
  return ask(table, TABLECELL_AT_INDEX, 1, read, index);
}

std::ptrdiff_t LUA_TableViewDataSource::numberOfCellsInTableView(TableView* table) {
  auto read = [](lua_State* L) { return saturate<std::ptrdiff_t>(lua_tonumber(L, -1)); };
  return ask(table, TABLEVIEW_CELL_COUNT, 1, read);
}

}  // namespace engine
