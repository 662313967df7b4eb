#include "engine/scene/layer/Layer.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/ScriptEngineProtocol.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/platform/Device.h"

namespace engine {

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

// ---- What it listens to ----

void Layer::setAccelerometerInterval(double seconds) {
  if (isAccelerometerEnabled() && isRunning()) Device::setAccelerometerInterval(float(seconds));
}

bool Layer::hasScriptInput() const {
  return scriptInput || input.getTouches().enabled || input.isKeyboardEnabled() || input.isAccelerometerEnabled();
}

LayerInput& Layer::getScriptInput() {
  if (scriptInput) return *scriptInput;
  scriptInput = std::make_unique<LayerInput>(this, true);
  if (input.getTouches().enabled) scriptInput->setTouches(input.getTouches());
  if (input.isKeyboardEnabled()) scriptInput->setKeyboardEnabled(true);
  if (input.isAccelerometerEnabled()) scriptInput->setAccelerometerEnabled(true);
  return *scriptInput;
}

// ---- What its class does not override goes to its script ----

template <class Heard>
int Layer::tell(LayerInput::Phase phase, const Heard& heard, Event* event) {
  return scriptType == ScriptEngineProtocol::NONE || scriptInput ? 0 : input.tellScript(phase, heard, event);
}

bool Layer::onTouchBegan(Touch* touch, Event* event) {
  return scriptType == ScriptEngineProtocol::NONE || tell(LayerInput::BEGAN, touch, event) != 0;
}
void Layer::onTouchMoved(Touch* touch, Event* event) { tell(LayerInput::MOVED, touch, event); }
void Layer::onTouchEnded(Touch* touch, Event* event) { tell(LayerInput::ENDED, touch, event); }
void Layer::onTouchCancelled(Touch* touch, Event* event) { tell(LayerInput::CANCELLED, touch, event); }

void Layer::onTouchesBegan(const std::vector<Touch*>& touches, Event* event) {
  tell(LayerInput::BEGAN, touches, event);
}
void Layer::onTouchesMoved(const std::vector<Touch*>& touches, Event* event) {
  tell(LayerInput::MOVED, touches, event);
}
void Layer::onTouchesEnded(const std::vector<Touch*>& touches, Event* event) {
  tell(LayerInput::ENDED, touches, event);
}
void Layer::onTouchesCancelled(const std::vector<Touch*>& touches, Event* event) {
  tell(LayerInput::CANCELLED, touches, event);
}

void Layer::onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event) { tell(LayerInput::ENDED, keyCode, event); }

void Layer::onAcceleration(Acceleration* acceleration, Event* event) { tell(LayerInput::MOVED, acceleration, event); }

}  // namespace engine
