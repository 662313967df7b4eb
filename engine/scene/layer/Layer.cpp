#include "engine/scene/layer/Layer.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventTouch.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/platform/Device.h"

namespace engine {

namespace {

// A listener's callback that calls a handler of the layer, which may let go of the layer meanwhile.
template <class Result, class... Arguments>
auto callsTo(Layer* layer, Result (Layer::*handler)(Arguments...)) {
  return [layer, handler](Arguments... arguments) {
    RefPtr<Layer> kept = layer;
    return (layer->*handler)(arguments...);
  };
}

int tell(ScriptEventType type, void* data) {
  ScriptEngineProtocol* engine = ScriptEngineManager::getScriptEngine();
  return engine ? engine->sendEvent({type, data}) : 0;
}

enum { BEGAN, MOVED, ENDED, CANCELLED };  // as scripts are told

}  // namespace

Layer* Layer::create() { return make<Layer>(); }

Layer::Layer() {
  ignoreAnchorPointForPosition(true);
  setAnchorPoint({0.5f, 0.5f});
}

Layer::~Layer() = default;

bool Layer::init() {
  setContentSize(Director::getInstance()->getWinSize());
  return true;
}

void Layer::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (visitTree(renderer, parentTransform, parentFlags)) rest(typeid(Layer));
}

std::string Layer::getDescription() const { return StringUtils::format("<Layer | Tag = %d>", tag); }

void Layer::listen(RefPtr<EventListener>& place, EventListener* listener) {
  if (place) eventDispatcher->removeEventListener(place);
  place = listener;
  if (place) eventDispatcher->addEventListenerWithSceneGraphPriority(place, this);
}

// ---- Touches ----

void Layer::setTouchEnabled(bool enabled) {
  if (touchEnabled == enabled) return;
  touchEnabled = enabled;
  if (!enabled) return listen(touchListener, nullptr);
  if (touchMode == TouchMode::ALL_AT_ONCE) {
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = callsTo(this, &Layer::onTouchesBegan);
    listener->onTouchesMoved = callsTo(this, &Layer::onTouchesMoved);
    listener->onTouchesEnded = callsTo(this, &Layer::onTouchesEnded);
    listener->onTouchesCancelled = callsTo(this, &Layer::onTouchesCancelled);
    listen(touchListener, listener);
  } else {
    auto* listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(swallowsTouches);
    listener->onTouchBegan = callsTo(this, &Layer::onTouchBegan);
    listener->onTouchMoved = callsTo(this, &Layer::onTouchMoved);
    listener->onTouchEnded = callsTo(this, &Layer::onTouchEnded);
    listener->onTouchCancelled = callsTo(this, &Layer::onTouchCancelled);
    listen(touchListener, listener);
  }
}

// These two take effect with a new listener.
void Layer::setTouchMode(TouchMode mode) {
  if (touchMode == mode) return;
  touchMode = mode;
  if (!touchEnabled) return;
  setTouchEnabled(false);
  setTouchEnabled(true);
}

void Layer::setSwallowsTouches(bool swallows) {
  if (swallowsTouches == swallows) return;
  swallowsTouches = swallows;
  if (!touchEnabled) return;
  setTouchEnabled(false);
  setTouchEnabled(true);
}

int Layer::tellTouch(int action, Touch* touch, Event* event) {
  if (scriptType != ScriptEngineProtocol::LUA) return 1;
  if (!tellsTouches) return 0;
  ScriptTouchEventData data{action, this, touch, event};
  return tell(TOUCH_EVENT, &data);
}

void Layer::tellTouches(int action, const std::vector<Touch*>& touches, Event* event) {
  if (scriptType != ScriptEngineProtocol::LUA || !tellsTouches) return;
  ScriptTouchesEventData data{action, this, touches, event};
  tell(TOUCHES_EVENT, &data);
}

bool Layer::onTouchBegan(Touch* touch, Event* event) { return tellTouch(BEGAN, touch, event) != 0; }
void Layer::onTouchMoved(Touch* touch, Event* event) { tellTouch(MOVED, touch, event); }
void Layer::onTouchEnded(Touch* touch, Event* event) { tellTouch(ENDED, touch, event); }
void Layer::onTouchCancelled(Touch* touch, Event* event) { tellTouch(CANCELLED, touch, event); }

void Layer::onTouchesBegan(const std::vector<Touch*>& touches, Event* event) { tellTouches(BEGAN, touches, event); }
void Layer::onTouchesMoved(const std::vector<Touch*>& touches, Event* event) { tellTouches(MOVED, touches, event); }
void Layer::onTouchesEnded(const std::vector<Touch*>& touches, Event* event) { tellTouches(ENDED, touches, event); }
void Layer::onTouchesCancelled(const std::vector<Touch*>& touches, Event* event) {
  tellTouches(CANCELLED, touches, event);
}

// ---- Keys ----

void Layer::setKeyboardEnabled(bool enabled) {
  if (keyboardEnabled == enabled) return;
  keyboardEnabled = enabled;
  if (!enabled) return listen(keyboardListener, nullptr);
  auto* listener = EventListenerKeyboard::create();
  listener->onKeyPressed = callsTo(this, &Layer::onKeyPressed);
  listener->onKeyReleased = callsTo(this, &Layer::onKeyReleased);
  listen(keyboardListener, listener);
}

void Layer::onKeyReleased(EventKeyboard::KeyCode keyCode, Event*) {
  if (scriptType == ScriptEngineProtocol::NONE) return;
  ScriptKeypadEventData data{int(keyCode), this};
  tell(KEYPAD_EVENT, &data);
}

// ---- Accelerometer ----

void Layer::setAccelerometerEnabled(bool enabled) {
  if (accelerometerEnabled == enabled) return;
  accelerometerEnabled = enabled;
  Device::setAccelerometerEnabled(enabled);
  listen(accelerationListener,
         enabled ? EventListenerAcceleration::create(callsTo(this, &Layer::onAcceleration)) : nullptr);
}

void Layer::setAccelerometerInterval(double seconds) {
  if (accelerometerEnabled && running) Device::setAccelerometerInterval(float(seconds));
}

void Layer::onAcceleration(Acceleration* acceleration, Event*) {
  if (scriptType == ScriptEngineProtocol::NONE || !tellsAcceleration) return;
  ScriptObjectEventData data{this, acceleration};
  tell(ACCELEROMETER_EVENT, &data);
}

}  // namespace engine
