// The classes of engine/ui/scroll.
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/ui.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"

namespace engine::script {

using namespace ui;

namespace {

// Lets scripts build and steer scrolling areas, lists and pages. Three tables join script names to
// C++ functions, and bindUiScroll hands them to bindClass so that the list builds on the scroll
// view and the page view only on the layout. Each class has its own kind of event, so each table
// has its own listener row, which wraps the script's function in a callback the widget keeps. The
// scrollTo and jumpTo rows come in eleven matching pairs; a target added to one group belongs in
// the other too.
constexpr Row scrollView[] = {
    st<&ScrollView::create>("create"),
    listener<&ScrollView::addEventListener>("addEventListener", "'addEventListener' function of ScrollView")
        .takes("(function(sender, event: ui::ScrollView::EventType))"),

    // ---- The area ----
    fn<&ScrollView::getInnerContainer>("getInnerContainer"),
    fn<&ScrollView::setInnerContainerSize>("setInnerContainerSize"),
    fn<&ScrollView::getInnerContainerSize>("getInnerContainerSize"),

    // ---- How it moves ----
    fn<&ScrollView::setDirection>("setDirection"),
    fn<&ScrollView::getDirection>("getDirection"),
    fn<&ScrollView::setBounceEnabled>("setBounceEnabled"),
    fn<&ScrollView::isBounceEnabled>("isBounceEnabled"),
    fn<&ScrollView::setInertiaScrollEnabled>("setInertiaScrollEnabled"),
    fn<&ScrollView::isInertiaScrollEnabled>("isInertiaScrollEnabled"),

    // ---- Scrolling ----
    fn<&ScrollView::scrollToBottom>("scrollToBottom"),
    fn<&ScrollView::scrollToTop>("scrollToTop"),
    fn<&ScrollView::scrollToLeft>("scrollToLeft"),
    fn<&ScrollView::scrollToRight>("scrollToRight"),
    fn<&ScrollView::scrollToTopLeft>("scrollToTopLeft"),
    fn<&ScrollView::scrollToTopRight>("scrollToTopRight"),
    fn<&ScrollView::scrollToBottomLeft>("scrollToBottomLeft"),
    fn<&ScrollView::scrollToBottomRight>("scrollToBottomRight"),
    fn<&ScrollView::scrollToPercentVertical>("scrollToPercentVertical"),
    fn<&ScrollView::scrollToPercentHorizontal>("scrollToPercentHorizontal"),
    fn<&ScrollView::scrollToPercentBothDirection>("scrollToPercentBothDirection"),

    // ---- The same at once ----
    fn<&ScrollView::jumpToBottom>("jumpToBottom"),
    fn<&ScrollView::jumpToTop>("jumpToTop"),
    fn<&ScrollView::jumpToLeft>("jumpToLeft"),
    fn<&ScrollView::jumpToRight>("jumpToRight"),
    fn<&ScrollView::jumpToTopLeft>("jumpToTopLeft"),
    fn<&ScrollView::jumpToTopRight>("jumpToTopRight"),
    fn<&ScrollView::jumpToBottomLeft>("jumpToBottomLeft"),
    fn<&ScrollView::jumpToBottomRight>("jumpToBottomRight"),
    fn<&ScrollView::jumpToPercentVertical>("jumpToPercentVertical"),
    fn<&ScrollView::jumpToPercentHorizontal>("jumpToPercentHorizontal"),
    fn<&ScrollView::jumpToPercentBothDirection>("jumpToPercentBothDirection"),
};

// A list reports two kinds of events, so it has two listener rows. Its own addEventListener needs
// as<...> with both the signature and the class, since the name alone doesn't settle which
// function is meant. The scroll view's listener would have the same script name, so it is offered
// as addScrollViewEventListener. Its setter is a member of ScrollView and so works on the list as
// a ScrollView. A script that listens for scrolling under the plain name would get item events
// instead.
constexpr Row listView[] = {
    st<&ListView::create>("create"),
    listener<as<void(const ListView::EventCallback&), ListView>(&ListView::addEventListener)>(
        "addEventListener", "'addEventListener' function of ListView")
        .takes("(function(sender, event: ListView::EventType))"),
    listener<&ScrollView::addEventListener>("addScrollViewEventListener",
                                            "'addScrollViewEventListener' function of ListView")
        .takes("(function(sender, event: ui::ScrollView::EventType))"),

    // ---- Items ----
    fn<&ListView::setItemModel>("setItemModel"),
    fn<&ListView::pushBackDefaultItem>("pushBackDefaultItem"),
    fn<&ListView::insertDefaultItem>("insertDefaultItem"),
    fn<needs<&ListView::pushBackCustomItem>>("pushBackCustomItem"),
    fn<needs<&ListView::insertCustomItem>>("insertCustomItem"),
    fn<&ListView::removeItem>("removeItem"),
    fn<&ListView::removeLastItem>("removeLastItem"),
    fn<&ListView::removeAllItems>("removeAllItems"),
    fn<&ListView::getItem>("getItem"),
    fn<&ListView::getItems>("getItems"),
    fn<&ListView::getIndex>("getIndex"),
    fn<&ListView::getCurSelectedIndex>("getCurSelectedIndex"),

    // ---- Placing ----
    fn<&ListView::setGravity>("setGravity"),
    fn<&ListView::setItemsMargin>("setItemsMargin"),
    fn<&ListView::getItemsMargin>("getItemsMargin"),
    fn<&ListView::requestRefreshView>("requestRefreshView"),
    fn<&ListView::refreshView>("refreshView"),
};

// Pages can be removed through the page itself or through its index, by two different rows, so a
// script has to pick the one that fits what it holds. The scroll threshold is also split: one pair
// of rows for the value, another for whether the custom value is used. A script that wants its own
// threshold should look at both.
constexpr Row pageView[] = {
    st<&PageView::create>("create"),
    listener<&PageView::addEventListener>("addEventListener", "'addEventListener' function of PageView")
        .takes("(function(sender, event: PageView::EventType))"),

    // ---- Pages ----
    fn<&PageView::addWidgetToPage>("addWidgetToPage"),
    fn<&PageView::addPage>("addPage"),
    fn<&PageView::insertPage>("insertPage"),
    fn<&PageView::removePage>("removePage"),
    fn<&PageView::removePageAtIndex>("removePageAtIndex"),
    fn<&PageView::removeAllPages>("removeAllPages"),
    fn<&PageView::getPages>("getPages"),
    fn<&PageView::getPage>("getPage"),
    fn<&PageView::getCurPageIndex>("getCurPageIndex"),

    // ---- Turning ----
    fn<&PageView::scrollToPage>("scrollToPage"),
    fn<&PageView::setCustomScrollThreshold>("setCustomScrollThreshold"),
    fn<&PageView::getCustomScrollThreshold>("getCustomScrollThreshold"),
    fn<&PageView::setUsingCustomScrollThreshold>("setUsingCustomScrollThreshold"),
    fn<&PageView::isUsingCustomScrollThreshold>("isUsingCustomScrollThreshold"),
};

}  // namespace

// ScrollView comes before ListView, which names it as its parent. ScrollView and PageView hang
// below ccui.Layout from bindUi, so that function belongs before this one.
void bindUiScroll(lua_State* L) {
  bindClass<ScrollView>(L, "ccui.ScrollView", "ccui.Layout", scrollView, "ui_");
  // Below ccui.ScrollView, so the rows for direction, bouncing and jumping aren't repeated in the
  // list's table.
  bindClass<ListView>(L, "ccui.ListView", "ccui.ScrollView", listView, "ui_");
  // Below ccui.Layout and not ccui.ScrollView, so the scroll view's rows aren't part of what a
  // page view takes from its parent. It turns pages with its own scrollToPage.
  bindClass<PageView>(L, "ccui.PageView", "ccui.Layout", pageView, "ui_");
}

}  // namespace engine::script
