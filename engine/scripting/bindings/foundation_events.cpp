// The classes of engine/foundation/events.
#include "engine/foundation/events/EventAcceleration.h"
#include "engine/foundation/events/EventCustom.h"
#include "engine/foundation/events/EventDispatcher.h"
#include "engine/foundation/events/EventFocus.h"
#include "engine/foundation/events/EventKeyboard.h"
#include "engine/foundation/events/EventListenerAcceleration.h"
#include "engine/foundation/events/EventListenerCustom.h"
#include "engine/foundation/events/EventListenerFocus.h"
#include "engine/foundation/events/EventListenerKeyboard.h"
#include "engine/foundation/events/EventListenerMouse.h"
#include "engine/foundation/events/EventListenerTouchAllAtOnce.h"
#include "engine/foundation/events/EventListenerTouchOneByOne.h"
#include "engine/foundation/events/EventMouse.h"
#include "engine/foundation/events/EventTouch.h"
#include "engine/foundation/events/Touch.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// ---- Events ----

constexpr Row touch[] = {
    ctor<Touch>(),
    fn<&Touch::getPreviousLocationInView>("getPreviousLocationInView"),
    fn<&Touch::getLocation>("getLocation"),
    fn<&Touch::getDelta>("getDelta"),
    fn<&Touch::getStartLocationInView>("getStartLocationInView"),
    fn<&Touch::getStartLocation>("getStartLocation"),
    fn<&Touch::getID>("getId").says("cc.Touch:getID"),
    fn<&Touch::setTouchInfo>("setTouchInfo"),
    fn<&Touch::getLocationInView>("getLocationInView"),
    fn<&Touch::getPreviousLocation>("getPreviousLocation"),
};

// There is no constructor row, so a script makes one of the derived events instead. What stands
// here is shared by all classes bound with cc.Event as their base.
constexpr Row event[] = {
    fn<&Event::getCurrentTarget>("getCurrentTarget"),
    fn<&Event::getType>("getType"),
    fn<&Event::getResult>("getResult"),
    fn<&Event::isStopped>("isStopped"),
    fn<&Event::setResult>("setResult"),
    fn<&Event::stopPropagation>("stopPropagation"),
};

constexpr Row eventTouch[] = {
    ctor<EventTouch>(),
    fn<&EventTouch::getEventCode>("getEventCode"),
    fn<&EventTouch::setEventCode>("setEventCode"),
};

// A script can build a key event from a key code and a bool; the methods it can call on it are
// those of cc.Event.
constexpr Row eventKeyboard[] = {
    ctor<EventKeyboard, EventKeyboard::KeyCode, bool>(),
};

constexpr Row eventMouse[] = {
    ctor<EventMouse, EventMouse::MouseEventType>(),
    fn<&EventMouse::getPreviousLocationInView>("getPreviousLocationInView"),
    fn<&EventMouse::getLocation>("getLocation"),
    fn<&EventMouse::getMouseButton>("getMouseButton"),
    fn<&EventMouse::getPreviousLocation>("getPreviousLocation"),
    fn<&EventMouse::getDelta>("getDelta"),
    fn<&EventMouse::setScrollData>("setScrollData"),
    fn<&EventMouse::getStartLocationInView>("getStartLocationInView"),
    fn<&EventMouse::getStartLocation>("getStartLocation"),
    fn<&EventMouse::setMouseButton>("setMouseButton"),
    fn<&EventMouse::getLocationInView>("getLocationInView"),
    fn<&EventMouse::getScrollY>("getScrollY"),
    fn<&EventMouse::getScrollX>("getScrollX"),
    fn<&EventMouse::getCursorX>("getCursorX"),
    fn<&EventMouse::getCursorY>("getCursorY"),
    fn<&EventMouse::setCursorPosition>("setCursorPosition"),
};

// The payload crosses between script and C++ as a string, through getDataString and setDataString.
constexpr Row eventCustom[] = {
    ctor<EventCustom, std::string>(),
    fn<&EventCustom::getDataString>("getDataString"),
    fn<&EventCustom::setDataString>("setDataString"),
    fn<&EventCustom::getEventName>("getEventName"),
};

// Accepts nil for both widgets and nothing else, so an event made by a script carries two null
// pointers. The template arguments are spelled out because nullptr alone would not tell construct
// which pointer type is meant.
constexpr Row eventFocus[] = {
    fn<[](Nil, Nil) { return construct<EventFocus, ui::Widget*, ui::Widget*>(nullptr, nullptr); }>("new"),
};

// ---- Dispatcher ----

constexpr Row eventDispatcher[] = {
    ctor<EventDispatcher>(),
    fn<&EventDispatcher::pauseEventListenersForTarget, false>("pauseEventListenersForTarget"),
    fn<&EventDispatcher::addEventListenerWithSceneGraphPriority>("addEventListenerWithSceneGraphPriority"),
    fn<&EventDispatcher::setEnabled>("setEnabled"),
    fn<&EventDispatcher::addEventListenerWithFixedPriority>("addEventListenerWithFixedPriority"),
    fn<&EventDispatcher::removeEventListener>("removeEventListener"),
    fn<&EventDispatcher::resumeEventListenersForTarget, false>("resumeEventListenersForTarget"),
    fn<&EventDispatcher::removeEventListenersForTarget, false>("removeEventListenersForTarget"),
    fn<&EventDispatcher::setPriority>("setPriority"),
    // Of a script's function nothing arrives: cc.EventListenerCustom:create takes one.
    fn<[](EventDispatcher& self, const std::string& eventName, Any) {
      return self.addCustomEventListener(eventName, nullptr);
    }>("addCustomEventListener"),
    fn<&EventDispatcher::dispatchEvent>("dispatchEvent"),
    fn<&EventDispatcher::removeAllEventListeners>("removeAllEventListeners"),
    fn<&EventDispatcher::removeCustomEventListeners>("removeCustomEventListeners"),
    fn<&EventDispatcher::isEnabled>("isEnabled"),
    fn<&EventDispatcher::removeEventListenersForType>("removeEventListenersForType"),
};

// ---- Listeners ----

constexpr Row eventListener[] = {
    fn<&EventListener::setEnabled>("setEnabled"),
    fn<&EventListener::clone>("clone"),
    fn<&EventListener::isEnabled>("isEnabled"),
    fn<&EventListener::checkAvailable>("checkAvailable"),
};

// Only the plain accessors; create, clone and registerScriptHandler are added from handlersOf by
// bindListener.
constexpr Row oneByOne[] = {
    fn<&EventListenerTouchOneByOne::isSwallowTouches>("isSwallowTouches"),
    fn<&EventListenerTouchOneByOne::setSwallowTouches>("setSwallowTouches"),
};

// A callback that brings its arguments to the listener's script function of that kind, as long as there is one. The
// listener is watched, not retained: it holds this callback.
template <class Result, class... Arguments>
auto tells(EventListener* listener, HandlerType kind, std::function<Result(Arguments...)>& callback) {
  // Assigning replaces the callback set before, so registering the same kind twice leaves one
  // callback, not two. The kind and the weak pointer are captured by value, as the callback runs
  // long after this function has returned. The script function itself is not captured: it is
  // looked up by listener and kind at each call.
  callback = [listener = WeakPtr<EventListener>(listener), kind](Arguments... arguments) {
    // The cast serves both sorts of callback. With a Result of void it discards the script's
    // answer; with bool, the answer becomes what the callback returns to its caller.
    return static_cast<Result>(ScriptHandlerMgr::getInstance()->call(listener, kind, arguments...));
  };
}

// The kinds of each class, and the callbacks that belong to them. False for a kind of another class.
bool listen(EventListenerKeyboard* listener, HandlerType kind) {
  // The comma runs tells first and then returns true, which lets registerScriptHandler go on to
  // store the function. For example, EVENT_TOUCH_BEGAN on a keyboard listener reaches the default:
  // neither callback is touched and the answer is false.
  switch (kind) {
    case HandlerType::EVENT_KEYBOARD_PRESSED:
      return tells(listener, kind, listener->onKeyPressed), true;
    case HandlerType::EVENT_KEYBOARD_RELEASED:
      return tells(listener, kind, listener->onKeyReleased), true;
    default:
      return false;
  }
}
// Only the callback of the given kind is set; the other three stay as they were. A script that
// registers just EVENT_TOUCH_BEGAN thus leaves onTouchMoved, onTouchEnded and onTouchCancelled as
// create made them.
bool listen(EventListenerTouchOneByOne* listener, HandlerType kind) {
  switch (kind) {
    case HandlerType::EVENT_TOUCH_BEGAN:
      return tells(listener, kind, listener->onTouchBegan), true;
    case HandlerType::EVENT_TOUCH_MOVED:
      return tells(listener, kind, listener->onTouchMoved), true;
    case HandlerType::EVENT_TOUCH_ENDED:
      return tells(listener, kind, listener->onTouchEnded), true;
    case HandlerType::EVENT_TOUCH_CANCELLED:
      return tells(listener, kind, listener->onTouchCancelled), true;
    default:
      return false;
  }
}
// These are other enumerators than those of the one-by-one listener. EVENT_TOUCH_BEGAN gives false
// here, and EVENT_TOUCHES_BEGAN gives false there.
bool listen(EventListenerTouchAllAtOnce* listener, HandlerType kind) {
  switch (kind) {
    case HandlerType::EVENT_TOUCHES_BEGAN:
      return tells(listener, kind, listener->onTouchesBegan), true;
    case HandlerType::EVENT_TOUCHES_MOVED:
      return tells(listener, kind, listener->onTouchesMoved), true;
    case HandlerType::EVENT_TOUCHES_ENDED:
      return tells(listener, kind, listener->onTouchesEnded), true;
    case HandlerType::EVENT_TOUCHES_CANCELLED:
      return tells(listener, kind, listener->onTouchesCancelled), true;
    default:
      return false;
  }
}
// EVENT_MOUSE_SCROLL is also the upper end of the loop in cloneForScripts. A kind added to any of
// these overloads must lie within that loop's range, or clones will hold the script function
// without a callback that calls it.
bool listen(EventListenerMouse* listener, HandlerType kind) {
  switch (kind) {
    case HandlerType::EVENT_MOUSE_DOWN:
      return tells(listener, kind, listener->onMouseDown), true;
    case HandlerType::EVENT_MOUSE_UP:
      return tells(listener, kind, listener->onMouseUp), true;
    case HandlerType::EVENT_MOUSE_MOVE:
      return tells(listener, kind, listener->onMouseMove), true;
    case HandlerType::EVENT_MOUSE_SCROLL:
      return tells(listener, kind, listener->onMouseScroll), true;
    default:
      return false;
  }
}

// The number is taken as the HandlerType value itself, unlike the scroll view's kinds, which count
// from 0. The static type T picks the overload of listen, so self must be bound under its own
// class.
template <class T>
void registerScriptHandler(T& self, Handler handler, Lax<int> kind) {
  // A kind that belongs to another class is dropped without an error: listen answers false and
  // nothing is stored, so no function is kept that no callback would call.
  if (listen(&self, HandlerType(kind.value)))
    ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType(kind.value));
}

// Of the old listener only the script functions go along, and whether it swallows touches.
template <class T>
T* cloneForScripts(T& self) {
  // The copy starts from create and gets fresh callbacks. Copying those of self would not do,
  // because each of them watches self and would go on calling its script functions instead of the
  // copy's.
  T* copy = T::create();
  const auto manager = ScriptHandlerMgr::getInstance();
  // Has to come before the loop, which asks the copy, not self, which kinds have a function.
  manager->copyHandlers(&self, copy);
  // Walks the enumerators by number and sets a callback only where a function was copied. A
  // keyboard listener with just EVENT_KEYBOARD_PRESSED registered gets one hit, so onKeyPressed is
  // set and onKeyReleased is left alone. The result of listen can be ignored, as a kind foreign to
  // T changes nothing.
  for (int kind = int(HandlerType::EVENT_KEYBOARD_PRESSED); kind <= int(HandlerType::EVENT_MOUSE_SCROLL); ++kind)
    if (manager->lookupHandler(copy, HandlerType(kind))) listen(copy, HandlerType(kind));
  // Decided at compile time, since the other classes cloned here need not have these members; a
  // plain if would demand them of every T.
  if constexpr (std::is_same_v<T, EventListenerTouchOneByOne>) copy->setSwallowTouches(self.isSwallowTouches());
  return copy;
}

// One table for each listener class whose kinds are chosen after creation: both touch listeners,
// keyboard and mouse. The custom and acceleration listeners have a single kind and take their
// function in create, so they have tables of their own.
template <class T>
constexpr Row handlersOf[] = {
    own<&T::create>("create", wrongCount[1], 0),
    own<registerScriptHandler<T>>("registerScriptHandler", wrongCount[1], 2),
    own<cloneForScripts<T>>("clone", wrongCount[1], 0),
};

// The function is given at creation together with the event name, and always filed under
// EVENT_CUSTOM.
constexpr Row listenerCustom[] = {
    own<[](const std::string& eventName, Handler handler) {
      // Built in two steps because the callback needs the listener's address to watch, while init
      // needs the finished callback.
      auto listener = construct<EventListenerCustom>();
      std::function<void(EventCustom*)> callback;
      tells(listener, HandlerType::EVENT_CUSTOM, callback);
      // Must follow tells: before it, callback is an empty std::function, and that is what init
      // would be given.
      listener->init(eventName, callback);
      ScriptHandlerMgr::getInstance()->registerScriptHandler(listener, handler, HandlerType::EVENT_CUSTOM);
      return listener;
    }>("create", wrongCount[1], 2),
};

constexpr Row listenerAcceleration[] = {
    own<[](Handler handler) {
      // The empty lambda only satisfies create. The real callback has to watch the listener, which
      // does not exist until create returns, so it is put in place right after.
      auto listener = EventListenerAcceleration::create([](Acceleration*, Event*) {});
      constexpr auto kind = HandlerType::EVENT_ACCELERATION;
      // Written out instead of using tells because the arguments change on the way: the script
      // gets the event first and then four plain numbers, not the Acceleration object. A tilt of x
      // 0.5, y 0, z -1 arrives as (event, 0.5, 0, -1, timestamp).
      listener->onAccelerationEvent = [watched = WeakPtr<EventListener>(listener)](Acceleration* tilt, Event* event) {
        ScriptHandlerMgr::getInstance()->call(watched, kind, event, tilt->x, tilt->y, tilt->z, tilt->timestamp);
      };
      ScriptHandlerMgr::getInstance()->registerScriptHandler(listener, handler, kind);
      return listener;
    }>("create", wrongCount[1], 1),
};

// The class is bound first, since addRows then finds it by its type and adds the rows with script
// handlers to it. Either set of rows may be empty.
template <class T>
void bindListener(lua_State* L, const char* name, std::span<const Row> rows, std::span<const Row> forScripts) {
  bindClass<T>(L, name, "cc.EventListener", rows);
  addRows(L, typeOf<T>, forScripts);
}

}  // namespace

// Bases are bound ahead of the classes that name them: cc.Event before the kinds of event,
// cc.EventListener before the listeners. Keep that order when adding a class.
void bindFoundationEvents(lua_State* L) {
  bindClass<Touch>(L, "cc.Touch", "cc.Ref", touch);
  bindClass<Event>(L, "cc.Event", "cc.Ref", event);
  bindClass<EventTouch>(L, "cc.EventTouch", "cc.Event", eventTouch);
  bindClass<EventKeyboard>(L, "cc.EventKeyboard", "cc.Event", eventKeyboard);
  bindClass<EventMouse>(L, "cc.EventMouse", "cc.Event", eventMouse);
  // Has no rows of its own, so scripts can use only what cc.Event offers; the tilt values reach
  // them as numbers through the acceleration listener's callback.
  bindClass<EventAcceleration>(L, "cc.EventAcceleration", "cc.Event", {});
  bindClass<EventCustom>(L, "cc.EventCustom", "cc.Event", eventCustom);
  bindClass<EventFocus>(L, "cc.EventFocus", "cc.Event", eventFocus);
  bindClass<EventDispatcher>(L, "cc.EventDispatcher", "cc.Ref", eventDispatcher);

  bindClass<EventListener>(L, "cc.EventListener", "cc.Ref", eventListener);
  bindListener<EventListenerTouchOneByOne>(L, "cc.EventListenerTouchOneByOne", oneByOne,
                                           handlersOf<EventListenerTouchOneByOne>);
  bindListener<EventListenerTouchAllAtOnce>(L, "cc.EventListenerTouchAllAtOnce", {},
                                            handlersOf<EventListenerTouchAllAtOnce>);
  bindListener<EventListenerKeyboard>(L, "cc.EventListenerKeyboard", {}, handlersOf<EventListenerKeyboard>);
  bindListener<EventListenerMouse>(L, "cc.EventListenerMouse", {}, handlersOf<EventListenerMouse>);
  bindListener<EventListenerAcceleration>(L, "cc.EventListenerAcceleration", {}, listenerAcceleration);
  bindListener<EventListenerCustom>(L, "cc.EventListenerCustom", {}, listenerCustom);
  // Both sets are empty: no create and no registerScriptHandler are added for this class, only the
  // methods of cc.EventListener.
  bindListener<EventListenerFocus>(L, "cc.EventListenerFocus", {}, {});
}

}  // namespace engine::script
