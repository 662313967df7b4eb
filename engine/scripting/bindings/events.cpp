// The classes of engine/events.
#include "engine/events/EventAcceleration.h"
#include "engine/events/EventCustom.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventFocus.h"
#include "engine/events/EventKeyboard.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/events/EventListenerFocus.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerMouse.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventMouse.h"
#include "engine/events/EventTouch.h"
#include "engine/events/Touch.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"
#include "engine/ui/Widget.h"

namespace engine::script {

namespace {

// ---- Events ----

constexpr Row touch[] = {
    ctor<Touch>(),
    fn<&Touch::getID>("getId").says("cc.Touch:getID"),
    fn<&Touch::setTouchInfo>("setTouchInfo"),
    fn<&Touch::getLocation>("getLocation"),
    fn<&Touch::getPreviousLocation>("getPreviousLocation"),
    fn<&Touch::getStartLocation>("getStartLocation"),
    fn<&Touch::getDelta>("getDelta"),
    fn<&Touch::getLocationInView>("getLocationInView"),
    fn<&Touch::getPreviousLocationInView>("getPreviousLocationInView"),
    fn<&Touch::getStartLocationInView>("getStartLocationInView"),
};

// There is no constructor row: scripts receive events in their handlers or construct one of the
// derived kinds. Those kinds name cc.Event as their parent, so the target, the stop flag and the
// result are handled here for all of them.
constexpr Row event[] = {
    fn<&Event::getType>("getType"),
    fn<&Event::getCurrentTarget>("getCurrentTarget"),
    fn<&Event::stopPropagation>("stopPropagation"),
    fn<&Event::isStopped>("isStopped"),
    fn<&Event::getResult>("getResult"),
    fn<&Event::setResult>("setResult"),
};

constexpr Row eventTouch[] = {
    ctor<EventTouch>(),
    fn<&EventTouch::getEventCode>("getEventCode"),
    fn<&EventTouch::setEventCode>("setEventCode"),
};

// The key code and the bool go in through the constructor and have no accessors. A key handler
// receives the code as its first argument instead, ahead of the event.
constexpr Row eventKeyboard[] = {
    ctor<EventKeyboard, EventKeyboard::KeyCode, bool>(),
};

constexpr Row eventMouse[] = {
    ctor<EventMouse, EventMouse::MouseEventType>(),
    fn<&EventMouse::getMouseButton>("getMouseButton"),
    fn<&EventMouse::setMouseButton>("setMouseButton"),
    fn<&EventMouse::getScrollX>("getScrollX"),
    fn<&EventMouse::getScrollY>("getScrollY"),
    fn<&EventMouse::setScrollData>("setScrollData"),
    fn<&EventMouse::getCursorX>("getCursorX"),
    fn<&EventMouse::getCursorY>("getCursorY"),
    fn<&EventMouse::setCursorPosition>("setCursorPosition"),
    fn<&EventMouse::getLocation>("getLocation"),
    fn<&EventMouse::getPreviousLocation>("getPreviousLocation"),
    fn<&EventMouse::getStartLocation>("getStartLocation"),
    fn<&EventMouse::getDelta>("getDelta"),
    fn<&EventMouse::getLocationInView>("getLocationInView"),
    fn<&EventMouse::getPreviousLocationInView>("getPreviousLocationInView"),
    fn<&EventMouse::getStartLocationInView>("getStartLocationInView"),
};

// The payload is a string: the sender calls setDataString before dispatchEvent, and the handler
// reads it with getDataString.
constexpr Row eventCustom[] = {
    ctor<EventCustom, std::string>(),
    fn<&EventCustom::getEventName>("getEventName"),
    fn<&EventCustom::getDataString>("getDataString"),
    fn<&EventCustom::setDataString>("setDataString"),
};

// Written out as a plain Row because the constructing function is wrapped in orNil: either widget
// may be nil, just as a focus handler may receive nil for either. The 2 is the number of widgets.
constexpr Row eventFocus[] = {
    {"new", single<orNil<construct<EventFocus, ui::Widget*, ui::Widget*>>>, 2, wrongCount::ofMethods, Row::Named},
};

// ---- Dispatcher ----

constexpr Row eventDispatcher[] = {
    ctor<EventDispatcher>(),
    fn<&EventDispatcher::setEnabled>("setEnabled"),
    fn<&EventDispatcher::isEnabled>("isEnabled"),
    fn<&EventDispatcher::dispatchEvent>("dispatchEvent"),
    fn<&EventDispatcher::addEventListenerWithSceneGraphPriority>("addEventListenerWithSceneGraphPriority"),
    fn<&EventDispatcher::addEventListenerWithFixedPriority>("addEventListenerWithFixedPriority"),
    // Of a script's function nothing arrives: cc.EventListenerCustom:create takes one.
    fn<[](EventDispatcher& self, const std::string& eventName, Any) {
      return self.addCustomEventListener(eventName, nullptr);
    }>("addCustomEventListener")
        .takes("(eventName: string, ignored)"),
    fn<&EventDispatcher::setPriority>("setPriority"),
    fn<&EventDispatcher::removeEventListener>("removeEventListener"),
    fn<&EventDispatcher::removeEventListenersForType>("removeEventListenersForType"),
    fn<&EventDispatcher::removeEventListenersForTarget, false>("removeEventListenersForTarget"),
    fn<&EventDispatcher::removeCustomEventListeners>("removeCustomEventListeners"),
    fn<&EventDispatcher::removeAllEventListeners>("removeAllEventListeners"),
    fn<&EventDispatcher::pauseEventListenersForTarget, false>("pauseEventListenersForTarget"),
    fn<&EventDispatcher::resumeEventListenersForTarget, false>("resumeEventListenersForTarget"),
};

// ---- Listeners ----

constexpr Row eventListener[] = {
    fn<&EventListener::checkAvailable>("checkAvailable"),
    fn<&EventListener::clone>("clone"),
    fn<&EventListener::setEnabled>("setEnabled"),
    fn<&EventListener::isEnabled>("isEnabled"),
};

// Swallowing belongs to this listener class alone, which is why cloneForScripts copies the flag in
// a branch of its own.
constexpr Row oneByOne[] = {
    fn<&EventListenerTouchOneByOne::setSwallowTouches>("setSwallowTouches"),
    fn<&EventListenerTouchOneByOne::isSwallowTouches>("isSwallowTouches"),
};

// A callback that brings its arguments to the listener's script function of that kind, as long as there is one. The
// listener is watched, not retained: it holds this callback.
template <class Result, class... Arguments>
auto tells(EventListener* listener, HandlerType kind, std::function<Result(Arguments...)>& callback) {
  // The listener and the kind are captured by value, but the script function is not stored here.
  // It is looked up by that pair each time the event fires, so the callback can be set before or
  // after the function is registered.
  callback = [listener = WeakPtr<EventListener>(listener), kind](Arguments... arguments) {
    // The cast lets one template serve every callback type. For onTouchBegan it turns the script's
    // answer into the claim on the touch, and where Result is void it discards the answer.
    return static_cast<Result>(ScriptHandlerMgr::getInstance()->call(listener, kind, arguments...));
  };
}

// The kinds of each class, and the callbacks that belong to them. False for a kind of another class.
bool listen(EventListenerKeyboard* listener, HandlerType kind) {
  // Overloaded on the listener class, so that the templates below reach the right switch by type
  // alone. Only the callback of the given kind is set; the others stay as they were.
  switch (kind) {
    case HandlerType::EVENT_KEYBOARD_PRESSED:
      tells(listener, kind, listener->onKeyPressed);
      return true;
    case HandlerType::EVENT_KEYBOARD_RELEASED:
      tells(listener, kind, listener->onKeyReleased);
      return true;
    default:
      return false;
  }
}
// Of these four callbacks onTouchBegan is the one whose script result is described as meaningful:
// it says whether the listener claims the touch.
bool listen(EventListenerTouchOneByOne* listener, HandlerType kind) {
  switch (kind) {
    case HandlerType::EVENT_TOUCH_BEGAN:
      tells(listener, kind, listener->onTouchBegan);
      return true;
    case HandlerType::EVENT_TOUCH_MOVED:
      tells(listener, kind, listener->onTouchMoved);
      return true;
    case HandlerType::EVENT_TOUCH_ENDED:
      tells(listener, kind, listener->onTouchEnded);
      return true;
    case HandlerType::EVENT_TOUCH_CANCELLED:
      tells(listener, kind, listener->onTouchCancelled);
      return true;
    default:
      return false;
  }
}
// The kinds here are the plural ones. EVENT_TOUCH_BEGAN, which belongs to the listener above,
// falls to the default and returns false.
bool listen(EventListenerTouchAllAtOnce* listener, HandlerType kind) {
  switch (kind) {
    case HandlerType::EVENT_TOUCHES_BEGAN:
      tells(listener, kind, listener->onTouchesBegan);
      return true;
    case HandlerType::EVENT_TOUCHES_MOVED:
      tells(listener, kind, listener->onTouchesMoved);
      return true;
    case HandlerType::EVENT_TOUCHES_ENDED:
      tells(listener, kind, listener->onTouchesEnded);
      return true;
    case HandlerType::EVENT_TOUCHES_CANCELLED:
      tells(listener, kind, listener->onTouchesCancelled);
      return true;
    default:
      return false;
  }
}
bool listen(EventListenerMouse* listener, HandlerType kind) {
  switch (kind) {
    case HandlerType::EVENT_MOUSE_DOWN:
      tells(listener, kind, listener->onMouseDown);
      return true;
    case HandlerType::EVENT_MOUSE_UP:
      tells(listener, kind, listener->onMouseUp);
      return true;
    case HandlerType::EVENT_MOUSE_MOVE:
      tells(listener, kind, listener->onMouseMove);
      return true;
    case HandlerType::EVENT_MOUSE_SCROLL:
      tells(listener, kind, listener->onMouseScroll);
      return true;
    default:
      return false;
  }
}

// The callback and the script function are set together or not at all. A kind of another class,
// such as EVENT_MOUSE_UP on a keyboard listener, makes listen return false, and the call then does
// nothing and raises no error. The same goes for a number that matches no case.
template <class T>
void registerScriptHandler(T& self, Handler handler, Lax<int> kind) {
  if (listen(&self, HandlerType(kind.value)))
    ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType(kind.value));
}

// Of the old listener only the script functions go along, and whether it swallows touches.
template <class T>
T* cloneForScripts(T& self) {
  // Starts from a fresh listener instead of copying the callbacks, because those watch the old
  // listener and would go on calling the functions registered for it.
  T* copy = T::create();
  const auto manager = ScriptHandlerMgr::getInstance();
  // Has to come before the loop, which asks the manager what the copy now holds.
  manager->copyHandlers(&self, copy);
  // Visits every value from the first keyboard kind to the last mouse kind, so the keyboard, touch
  // and mouse kinds must all lie within that range of the enum. If only EVENT_MOUSE_UP has a
  // function, only onMouseUp is set. A kind placed outside the range would have its function
  // copied but no callback set. The result of listen can be ignored, since a kind of another class
  // changes nothing.
  for (int kind = int(HandlerType::EVENT_KEYBOARD_PRESSED); kind <= int(HandlerType::EVENT_MOUSE_SCROLL); ++kind)
    if (manager->lookupHandler(copy, HandlerType(kind))) listen(copy, HandlerType(kind));
  // if constexpr drops the statement for the other classes, which need not have these two members
  // for the template to compile.
  if constexpr (std::is_same_v<T, EventListenerTouchOneByOne>) copy->setSwallowTouches(self.isSwallowTouches());
  return copy;
}

// Describes the arguments of registerScriptHandler for each listener class. The primary text is
// the mouse form, so a further class that uses handlersOf needs a specialisation or it will be
// described as receiving a cc.EventMouse.
template <class T>
constexpr const char* handlerKinds = "(function(event: cc.EventMouse), kind: Event)";
// The specialisations have to stand before handlersOf is instantiated for their class. The order
// of arguments in each text follows what tells passes on from the callback.
template <>
constexpr const char* handlerKinds<EventListenerKeyboard> =
    "(function(key: EventKeyboard::KeyCode, event: cc.Event), kind: Event)";
template <>
constexpr const char* handlerKinds<EventListenerTouchOneByOne> =
    "(function(touch: cc.Touch, event: cc.Event) → claims, kind: Event)";
template <>
constexpr const char* handlerKinds<EventListenerTouchAllAtOnce> =
    "(function(touches: list of cc.Touch, event: cc.Event), kind: Event)";

// Shared by the touch, keyboard and mouse listeners. Its clone row uses cloneForScripts, while the
// clone row of the base class binds EventListener::clone, which knows nothing of this template.
template <class T>
constexpr Row handlersOf[] = {
    own<&T::create>("create", 0),
    own<registerScriptHandler<T>>("registerScriptHandler", 2).takes(handlerKinds<T>),
    own<cloneForScripts<T>>("clone", 0),
};

// The script function is given at creation, and there is no registerScriptHandler row to add one
// later.
constexpr Row listenerCustom[] = {
    own<[](const std::string& eventName, Handler handler) {
      // Constructed without init, because the callback has to watch the listener and so the
      // listener must exist before its callback.
      auto listener = construct<EventListenerCustom>();
      std::function<void(EventCustom*)> callback;
      tells(listener, HandlerType::EVENT_CUSTOM, callback);
      // Must follow tells: until then callback is an empty std::function.
      listener->init(eventName, callback);
      // Files the function under the same listener and kind that the callback will look up.
      ScriptHandlerMgr::getInstance()->registerScriptHandler(listener, handler, HandlerType::EVENT_CUSTOM);
      return listener;
    }>("create", 2)
        .takes("(eventName: string, function(event: cc.EventCustom))"),
};

constexpr Row listenerAcceleration[] = {
    own<[](Handler handler) {
      // create wants a callback at once, but the real one needs the listener to watch. A lambda
      // that does nothing fills the place until onAccelerationEvent is replaced two steps further
      // on.
      auto listener = EventListenerAcceleration::create([](Acceleration*, Event*) {});
      constexpr auto kind = HandlerType::EVENT_ACCELERATION;
      // Does not use tells, because the script's arguments differ from the callback's: the event
      // comes first, and the Acceleration is unpacked into x, y, z and the timestamp. kind is
      // constexpr, so the lambda can use it without a capture.
      listener->onAccelerationEvent = [watched = WeakPtr<EventListener>(listener)](Acceleration* tilt, Event* event) {
        ScriptHandlerMgr::getInstance()->call(watched, kind, event, tilt->x, tilt->y, tilt->z, tilt->timestamp);
      };
      ScriptHandlerMgr::getInstance()->registerScriptHandler(listener, handler, kind);
      return listener;
    }>("create", 1)
        .takes("(function(event: cc.Event, x, y, z, seconds))"),
};

// A focus listener has a single kind, so the script passes only its function and no kind has to be
// checked.
void listenForFocus(EventListenerFocus& self, Handler handler) {
  ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType::EVENT_FOCUS);
  tells(&self, HandlerType::EVENT_FOCUS, self.onFocusChanged);
}

constexpr Row listenerFocus[] = {
    own<&EventListenerFocus::create>("create", 0),
    own<listenForFocus>("registerScriptHandler", 1)
        .takes("(function(loses: ccui.Widget or nil, gets: ccui.Widget or nil))"),
    own<[](EventListenerFocus& self) {
      // The same steps as cloneForScripts, written for one kind. That template cannot serve here,
      // as listen has no overload for EventListenerFocus.
      EventListenerFocus* copy = EventListenerFocus::create();
      const auto manager = ScriptHandlerMgr::getInstance();
      manager->copyHandlers(&self, copy);
      // A listener that never got a function yields a copy without a callback.
      if (manager->lookupHandler(copy, HandlerType::EVENT_FOCUS))
        tells(copy, HandlerType::EVENT_FOCUS, copy->onFocusChanged);
      return copy;
    }>("clone", 0),
};

// Registers a listener class in two steps: rows holds accessors of the C++ class, which may be
// none, and forScripts holds the rows that create listeners or deal with script functions.
template <class T>
void bindListener(lua_State* L, const char* name, std::span<const Row> rows, std::span<const Row> forScripts) {
  bindClass<T>(L, name, "cc.EventListener", rows);
  // Comes after bindClass, since it adds to the type registered there.
  addRows(L, typeOf<T>, forScripts);
}

}  // namespace

void bindEvents(lua_State* L) {
  bindClass<Touch>(L, "cc.Touch", "cc.Ref", touch);
  bindClass<Event>(L, "cc.Event", "cc.Ref", event);
  bindClass<EventTouch>(L, "cc.EventTouch", "cc.Event", eventTouch);
  bindClass<EventKeyboard>(L, "cc.EventKeyboard", "cc.Event", eventKeyboard);
  bindClass<EventMouse>(L, "cc.EventMouse", "cc.Event", eventMouse);
  // Has no rows of its own. The readings reach a script as separate arguments of its acceleration
  // handler.
  bindClass<EventAcceleration>(L, "cc.EventAcceleration", "cc.Event", {});
  bindClass<EventCustom>(L, "cc.EventCustom", "cc.Event", eventCustom);
  bindClass<EventFocus>(L, "cc.EventFocus", "cc.Event", eventFocus);
  bindClass<EventDispatcher>(L, "cc.EventDispatcher", "cc.Ref", eventDispatcher);

  // Must precede the bindListener calls, each of which names cc.EventListener as the parent.
  bindClass<EventListener>(L, "cc.EventListener", "cc.Ref", eventListener);
  bindListener<EventListenerTouchOneByOne>(L, "cc.EventListenerTouchOneByOne", oneByOne,
                                           handlersOf<EventListenerTouchOneByOne>);
  bindListener<EventListenerTouchAllAtOnce>(L, "cc.EventListenerTouchAllAtOnce", {},
                                            handlersOf<EventListenerTouchAllAtOnce>);
  bindListener<EventListenerKeyboard>(L, "cc.EventListenerKeyboard", {}, handlersOf<EventListenerKeyboard>);
  bindListener<EventListenerMouse>(L, "cc.EventListenerMouse", {}, handlersOf<EventListenerMouse>);
  // This class and the two after it bring their own tables, because handlersOf relies on a listen
  // overload that they do not have.
  bindListener<EventListenerAcceleration>(L, "cc.EventListenerAcceleration", {}, listenerAcceleration);
  bindListener<EventListenerCustom>(L, "cc.EventListenerCustom", {}, listenerCustom);
  bindListener<EventListenerFocus>(L, "cc.EventListenerFocus", {}, listenerFocus);
}

}  // namespace engine::script
