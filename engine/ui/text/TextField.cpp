#include "engine/ui/text/TextField.h"

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "kit/during.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("TextField", TextField::createInstance);

}  // namespace

TextField* TextField::create() { return make<TextField>(); }

TextField* TextField::create(const std::string& placeHolder, const std::string& fontName, int fontSize) {
  TextField* widget = create();
  widget->font.setSize(widget->field(), float(fontSize));
  widget->font.setName(widget->field(), fontName);
  widget->setPlaceHolder(placeHolder);
  return widget;
}

bool TextField::init() {
  if (!LabelWidget::init()) return false;
  setTouchEnabled(true);
  return true;
}

// ---- Text and font ----

void TextField::setString(const std::string& text) {
  const std::string kept = field()->cutToFit(text, 0);
  field()->setString(isPasswordEnabled() ? "" : kept);
  if (isPasswordEnabled()) field()->insertText(kept.data(), kept.size());
  labelChanged();
}

void TextField::setPlaceHolder(const std::string& text) {
  field()->setPlaceHolder(text);
  labelChanged();
}

void TextField::setFontName(const std::string& fontName) {
  font.setName(field(), fontName);
  labelChanged();
}

void TextField::setFontSize(int size) {
  font.setSize(field(), float(size));
  labelChanged();
}

// ---- Length and passwords ----

void TextField::setMaxLength(int length) {
  field()->maxLength = length;
  setString(getString());
}

void TextField::setPasswordEnabled(bool value) {
  if (isPasswordEnabled() == value) return;
  field()->passwordEnabled = value;
  field()->setString(getString());
  labelChanged();
}

void TextField::setPasswordStyleText(const std::string& mask) {
  field()->setPasswordStyleText(mask);
  passwordStyleText = mask;
  setString(getString());
}

// ---- Keyboard ----

void TextField::attachWithIME() {
  const bool hadKeyboard = isTyping();
  field()->attachWithIME();
  if (!hadKeyboard && isTyping()) watchTyping();
}

void TextField::endTyping() {
  didNotSelectSelf();
  tellEvents();  // a paused field has no updates
}

// ---- Widget ----

bool TextField::hitTest(const Vec2& worldPoint) {
  if (!useTouchArea) return Widget::hitTest(worldPoint);
  const Vec2 corner(-touchSize.width * anchorPoint.x, -touchSize.height * anchorPoint.y);
  return isPointIn(worldPoint, this, {corner, touchSize});
}

bool TextField::onTouchBegan(Touch* touch, Event* event) {
  const bool claimed = Widget::onTouchBegan(touch, event);
  if (hit && isRunning())  // the touch callback may have removed it
    attachWithIME();
  else
    didNotSelectSelf();
  return claimed;
}

void TextField::onEnter() {
  scheduleUpdate();  // first: a handler that hears of the entering may remove the field again
  LabelWidget::onEnter();
}

// What was typed last is told before the field is out of the scene, where no update would come.
void TextField::onExitTransitionDidStart() {
  const RefPtr<Widget> self = this;
  LabelWidget::onExitTransitionDidStart();  // the label gives the keyboard back
  tellEvents();
}

void TextField::onExit() {
  const RefPtr<Widget> self = this;
  LabelWidget::onExit();
  tellEvents();
}

void TextField::update(float delta) {
  const RefPtr<Widget> self = this;
  LabelWidget::update(delta);
  tellEvents();
}

void TextField::tellEvents() {
  using Pending = UICCTextField::Pending;
  constexpr std::pair<bool Pending::*, EventType> events[] = {{&Pending::attach, EventType::ATTACH_WITH_IME},
                                                              {&Pending::detach, EventType::DETACH_WITH_IME},
                                                              {&Pending::insert, EventType::INSERT_TEXT},
                                                              {&Pending::deletion, EventType::DELETE_BACKWARD}};
  Pending& pending = field()->pending;
  for (const auto& [event, type] : events) {
    if (!(pending.*event) || telling.*event) continue;  // a callback may take the field away, which tells what is left
    {
      const kit::During tell(telling.*event, true);
      emitEvent(eventCallback, type);
    }
    pending.*event = false;  // only now: a callback that corrects a password would be called in every frame
    if (type >= EventType::INSERT_TEXT) labelChanged();
  }
}

void TextField::fitLabel() {
  if (!ignoreSize) field()->setDimensions(toUint(contentSize.width), toUint(contentSize.height));
  field()->setPosition(contentSize.width / 2, contentSize.height / 2);
}

void TextField::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<TextField*>(widget);
  if (!model) return;
  font.copy(field(), model->font);
  field()->setPlaceHolder(model->getPlaceHolder());
  field()->maxLengthEnabled = model->isMaxLengthEnabled();
  field()->maxLength = model->getMaxLength();
  field()->passwordEnabled = model->isPasswordEnabled();
  setPasswordStyleText(model->passwordStyleText);
  setString(model->getString());
  field()->pending = model->field()->pending;
  eventCallback = model->eventCallback;
  editorEventCallback = model->editorEventCallback;
}

}  // namespace engine::ui
