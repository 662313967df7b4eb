/*
 * Takes input events for a node and passes them to its script where a class doesn't handle them
 * itself. The default on… functions go through passOn(), which picks the tellScript() for the kind
 * of event, and that packs the data and sends it to the script engine. Once getScriptInput() has
 * made a second set of listeners, passOn() falls silent, so that the script doesn't hear of an
 * event twice.
 */
#include "engine/scene/layer/Layer.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/platform/Device.h"

namespace engine {

Layer* Layer::create() { return make<Layer>(); }

Layer::Layer() {
  // The position places the layer's lower left corner, while scaling and rotation still go about
  // the middle set below.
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

// ---- What it listens to ----

void Layer::setAccelerometerInterval(double seconds) {
  // The interval isn't remembered: a call before the layer runs with its accelerometer enabled has
  // no effect later.
  if (isAccelerometerEnabled() && isRunning()) Device::setAccelerometerInterval(float(seconds));
}

std::optional<LayerInput::Settings> Layer::getScriptSettings() const {
  if (scriptInput) return scriptInput->getSettings();
  LayerInput::Settings heard = input.getSettings();
  // While touches are off, their mode and swallowing don't count: a layer that only had its touch
  // mode set still yields none.
  if (!heard.touches.enabled) heard.touches = {};
  return heard == LayerInput::Settings() ? std::nullopt : std::optional(heard);
}

// Made on the first call and kept, so later calls return the same object, which the layer owns. It
// starts with what the layer hears at that moment; what is switched on the layer afterwards is not
// carried over.
LayerInput& Layer::getScriptInput() {
  if (scriptInput) return *scriptInput;
  scriptInput = std::make_unique<LayerInput>(this, true);
  const LayerInput::Settings& heard = input.getSettings();
  if (heard.touches.enabled) scriptInput->setTouches(heard.touches);
  if (heard.keyboard) scriptInput->setKeyboardEnabled(true);
  if (heard.accelerometer) scriptInput->setAccelerometerEnabled(true);
  return *scriptInput;
}

// ---- Its script ----

namespace {

template <class Data>
int send(ScriptEventType type, Data data) {
  ScriptEngineProtocol* engine = ScriptEngineManager::getScriptEngine();
  // The engine gets a pointer to this function's own copy, which is valid only during the call.
  // Without an engine the answer is 0, so a touch isn't claimed.
  return engine ? engine->sendEvent({type, &data}) : 0;
}

}  // namespace

int Layer::tellScript(LayerInput::Phase phase, Touch* touch, Event* event) {
  return send(TOUCH_EVENT, ScriptTouchEventData{phase, this, touch, event});
}

int Layer::tellScript(LayerInput::Phase phase, const std::vector<Touch*>& touches, Event* event) {
  return send(TOUCHES_EVENT, ScriptTouchesEventData{phase, this, touches, event});
}

// For scripts a key is a click, not something held: a layer that is paused or has left the scene can't act on it.
int Layer::tellScript(LayerInput::Phase phase, EventKeyboard::KeyCode keyCode, Event*) {
  // Asks the listeners that the script really depends on: its own if it has them, otherwise the
  // layer's.
  if (phase != LayerInput::ENDED || (scriptInput ? *scriptInput : input).isKeyboardPaused()) return 0;
  return send(KEYPAD_EVENT, ScriptKeypadEventData{int(keyCode), this});
}

int Layer::tellScript(LayerInput::Phase, Acceleration* acceleration, Event*) {
  return send(ACCELEROMETER_EVENT, ScriptObjectEventData{this, acceleration});
}

// ---- What its class does not override goes to its script ----

template <class Heard>
int Layer::passOn(LayerInput::Phase phase, const Heard& heard, Event* event) {
  return scriptType == ScriptEngineProtocol::NONE || scriptInput ? 0 : tellScript(phase, heard, event);
}

// Without a script the touch is claimed. With one, the script's answer decides, unless it has
// listeners of its own: then passOn() gives 0 and the layer itself claims nothing.
bool Layer::onTouchBegan(Touch* touch, Event* event) {
  return scriptType == ScriptEngineProtocol::NONE || passOn(LayerInput::BEGAN, touch, event) != 0;
}
void Layer::onTouchMoved(Touch* touch, Event* event) { passOn(LayerInput::MOVED, touch, event); }
void Layer::onTouchEnded(Touch* touch, Event* event) { passOn(LayerInput::ENDED, touch, event); }
void Layer::onTouchCancelled(Touch* touch, Event* event) { passOn(LayerInput::CANCELLED, touch, event); }

void Layer::onTouchesBegan(const std::vector<Touch*>& touches, Event* event) {
  passOn(LayerInput::BEGAN, touches, event);
}
void Layer::onTouchesMoved(const std::vector<Touch*>& touches, Event* event) {
  passOn(LayerInput::MOVED, touches, event);
}
void Layer::onTouchesEnded(const std::vector<Touch*>& touches, Event* event) {
  passOn(LayerInput::ENDED, touches, event);
}
void Layer::onTouchesCancelled(const std::vector<Touch*>& touches, Event* event) {
  passOn(LayerInput::CANCELLED, touches, event);
}

void Layer::onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event) { passOn(LayerInput::ENDED, keyCode, event); }

// The phase is only there to fit passOn(): for the accelerometer, tellScript() ignores it.
void Layer::onAcceleration(Acceleration* acceleration, Event* event) { passOn(LayerInput::MOVED, acceleration, event); }

}  // namespace engine
