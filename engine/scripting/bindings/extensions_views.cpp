// The scroll view and the table view of engine/extensions.
#include "engine/foundation/base/numbers.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/host/ScrollViewDelegates.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

using namespace extension;

// These three live as long as the program, and every view made or set up by the rows below is
// given the address of the same one. Anything that belongs to a single view must therefore be kept
// elsewhere, such as in ScriptHandlerMgr, where handlers are filed under the view's own address.
LuaScrollViewDelegate scrollDelegate;
LUA_TableViewDelegate tableDelegate;
LUA_TableViewDataSource dataSource;

// Scripts count these kinds from 0.
HandlerType toKind(int number) { return HandlerType(toInt(double(HandlerType::SCROLLVIEW_SCROLL) + number)); }

// Files the script function under the view and the engine's kind. The script's number is an
// offset: 0 becomes SCROLLVIEW_SCROLL and 2 the enumerator two after it, so reordering HandlerType
// from there on changes what existing scripts ask for. The table view's rows use this function
// too, with the same zero.
void registerHandler(ScrollView& view, Handler handler, Lax<int> kind) {
  ScriptHandlerMgr::getInstance()->registerScriptHandler(&view, handler, toKind(kind));
}
// Applies the same shift as registerHandler. Both must change together, or a script that registers
// kind 1 and then unregisters kind 1 would name two different handlers.
void unregisterHandler(ScrollView& view, Lax<int> kind) {
  ScriptHandlerMgr::getInstance()->unregisterScriptHandler(&view, toKind(kind));
}

// A script passes nothing to setDelegate: the row attaches the shared scrollDelegate. Names with
// several forms are told apart by their arguments: create takes a size and a container that may be
// nil, or nothing at all; pause and resume without an argument go to Node, with one to ScrollView;
// setZoomScale takes a float, or a float and a bool.
constexpr Row scrollView[] = {
    stOver<as<ScrollView*()>(&ScrollView::create),
           with<orNil<as<ScrollView*(const Size&, Node*)>(&ScrollView::create)>, none>>("create", 1),
    fn<&ScrollView::setViewSize>("setViewSize"),
    fn<&ScrollView::getViewSize>("getViewSize"),
    fn<&ScrollView::setContainer>("setContainer"),
    fn<&ScrollView::getContainer>("getContainer"),
    own<[](ScrollView& view) { view.setDelegate(&scrollDelegate); }>(
        "setDelegate", "'setDelegate' function of ScrollView wrong number of arguments: %d, was expecting %d\n", 0),
    own<registerHandler>("registerScriptHandler",
                         "%s function of ScrollView has wrong number of arguments: %d, was expecting %d\n", 2)
        .takes("(function(), kind: TableEvent)"),
    own<unregisterHandler>("unregisterScriptHandler",
                           "%s function of ScrollView  has wrong number of arguments: %d, was expecting %d\n", 1)
        .takes("(kind: TableEvent)"),
    fn<&ScrollView::setClippingToBounds>("setClippingToBounds"),
    fn<&ScrollView::isClippingToBounds>("isClippingToBounds"),
    fn<needs<&ScrollView::isNodeVisible>>("isNodeVisible"),
    fn<&ScrollView::hasVisibleParents>("hasVisibleParents"),
    fn<&ScrollView::getWorldViewRect>("getWorldViewRect"),
    over<&Node::pause, as<void(Ref*)>(&ScrollView::pause)>("pause", 1),
    over<&Node::resume, static_cast<void (ScrollView::*)(Ref*)>(&ScrollView::resume)>("resume", 1),
    fn<&ScrollView::setContentOffset, false>("setContentOffset"),
    fn<&ScrollView::setContentOffsetInDuration>("setContentOffsetInDuration"),
    fn<&ScrollView::getContentOffset>("getContentOffset"),
    fn<&ScrollView::minContainerOffset>("minContainerOffset"),
    fn<&ScrollView::maxContainerOffset>("maxContainerOffset"),
    fn<&ScrollView::updateInset>("updateInset"),
    over<as<void(float)>(&ScrollView::setZoomScale), as<void(float, bool)>(&ScrollView::setZoomScale)>("setZoomScale",
                                                                                                       2),
    fn<&ScrollView::setZoomScaleInDuration>("setZoomScaleInDuration"),
    fn<&ScrollView::getZoomScale>("getZoomScale"),
    fn<&ScrollView::setMinScale>("setMinScale"),
    fn<&ScrollView::setMaxScale>("setMaxScale"),
    fn<&ScrollView::setDirection>("setDirection"),
    fn<&ScrollView::getDirection>("getDirection"),
    fn<&ScrollView::setBounceable>("setBounceable"),
    fn<&ScrollView::isBounceable>("isBounceable"),
    fn<&ScrollView::isDragging>("isDragging"),
    fn<&ScrollView::isTouchMoved>("isTouchMoved"),
    fn<&ScrollView::setTouchEnabled>("setTouchEnabled"),
    fn<&ScrollView::isTouchEnabled>("isTouchEnabled"),
};

// The table has its data source from the start, so reloadData can ask it for cells at once. The
// script does not hold the table yet and so cannot have registered handlers on it; cells that
// depend on those handlers need another reloadData after registration. The container may be nil.
// If create yields null, that null is returned and nothing is reloaded.
TableView* createTable(Lax<Size> size, Lax<OrNil<Node>> container) {
  TableView* table = TableView::create(&dataSource, size, container.value);
  if (table) table->reloadData();
  return table;
}

// Here setDelegate attaches tableDelegate, where the same name on a scroll view attaches
// scrollDelegate. Like setDataSource it takes no argument from the script. Behaviour is supplied
// through registerScriptHandler, whose function receives the table first.
constexpr Row tableView[] = {
    own<with<createTable, none>>("create",
                                 "'create' function of TableView wrong number of arguments: %d, was expecting %d\n", 1)
        .takes("(viewSize: Size, [container: cc.Node]) → cc.TableView"),
    own<[](TableView& table) { table.setDataSource(&dataSource); }>(
        "setDataSource", "'setDataSource' function of TableView wrong number of arguments: %d, was expecting %d\n", 0),
    own<[](TableView& table) { table.setDelegate(&tableDelegate); }>(
        "setDelegate", "'setDelegate' function of TableView wrong number of arguments: %d, was expecting %d\n", 0),
    own<registerHandler>("registerScriptHandler", 2).takes("(function(table, cell or index), kind: TableEvent)"),
    own<unregisterHandler>("unregisterScriptHandler", 1).takes("(kind: TableEvent)"),
    fn<&TableView::reloadData>("reloadData"),
    fn<&TableView::cellAtIndex>("cellAtIndex"),
    fn<&TableView::updateCellAtIndex>("updateCellAtIndex"),
    fn<&TableView::insertCellAtIndex>("insertCellAtIndex"),
    fn<&TableView::removeCellAtIndex>("removeCellAtIndex"),
    fn<&TableView::dequeueCell>("dequeueCell"),
    fn<&TableView::setVerticalFillOrder>("setVerticalFillOrder"),
    fn<&TableView::getVerticalFillOrder>("getVerticalFillOrder"),
};

constexpr Row tableViewCell[] = {
    ctor<TableViewCell>(),
    fn<&TableViewCell::setIdx>("setIdx"),
    fn<&TableViewCell::getIdx>("getIdx"),
    fn<&TableViewCell::reset>("reset"),
};

}  // namespace

// Each class names its base by its script name, so these strings must match the names used where
// the bases are bound. ScrollView is bound before TableView, which builds on it.
void bindExtensionsViews(lua_State* L) {
  constexpr const char* module = "extension_";
  bindClass<ScrollView>(L, "cc.ScrollView", "cc.Layer", scrollView, module);
  bindClass<TableView>(L, "cc.TableView", "cc.ScrollView", tableView, module);
  bindClass<TableViewCell>(L, "cc.TableViewCell", "cc.Node", tableViewCell, module);
}

}  // namespace engine::script
