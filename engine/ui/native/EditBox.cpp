/*
 * Joins a widget that draws the background and takes touches with a native control that holds the
 * text and opens the keyboard. Initialisation creates the control, and from then on the setters
 * pass their values to it, while the box keeps its own record of placeholder, fonts and length
 * limit for cloning. A finished touch opens the keyboard; leaving the scene closes it. Between
 * onEnter and onExit the control also gets regular calls to updatePosition.
 */
#include "engine/ui/native/EditBox.h"

#include <utility>

#include "engine/events/IMEDispatcher.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/images/ImageSlot.h"
#include "engine/ui/native/EditBoxImplIOS.h"

namespace engine::ui {

namespace {

// Space kept free below the box when it has to make way for the keyboard.
constexpr float keyboardMargin = 4;
constexpr float placingInterval = 0.1f;

// Gives null for an empty name or a picture that isn't found; only the empty name is logged here.
Scale9Sprite* loadBackground(const std::string& name, Widget::TextureResType kind) {
  if (name.empty()) log("EditBox: the background has no name");
  SpriteFrame* frame = name.empty() ? nullptr : ImageSlot::findPicture(name, kind);
  return frame ? Scale9Sprite::createWithSpriteFrame(frame) : nullptr;
}

}  // namespace

EditBox* EditBox::create(const Size& size, Scale9Sprite* background) {
  // The initialiser is overloaded, so the typed pointer selects which one make receives as its
  // template argument.
  constexpr bool (EditBox::*init)(const Size&, Scale9Sprite*) = &EditBox::initWithSizeAndBackgroundSprite;
  return make<EditBox, init>(size, background);
}

EditBox* EditBox::create(const Size& size, const std::string& background, TextureResType kind) {
  Scale9Sprite* sprite = loadBackground(background, kind);
  return sprite ? create(size, sprite) : nullptr;
}

EditBox::EditBox() = default;

// The control's end may close the keyboard, which what is left of the box must not hear of.
EditBox::~EditBox() {
  unregisterScriptEditBoxHandler();
  IMEDispatcher::sharedDispatcher()->removeDelegate(this);
  editBoxImpl.reset();
}

bool EditBox::initWithSizeAndBackgroundSprite(const Size& size, Scale9Sprite* background) {
  if (!background) log("EditBox: there is no background");
  if (!background || !Widget::init()) return false;
  // Must exist before setContentSize and setPosition run below, since these overrides forward
  // their values to it.
  editBoxImpl = std::make_unique<EditBoxImplIOS>(this);
  editBoxImpl->initWithSize(size);
  editBoxImpl->setInputMode(InputMode::ANY);
  backgroundSprite = background;
  setContentSize(size);
  setPosition(Vec2());
  fitBackground();
  addProtectedChild(background);
  setTouchEnabled(true);
  // By the sender, since clones take the callback along.
  addTouchEventListener(
      [](Ref* sender, TouchEventType type) { static_cast<EditBox*>(sender)->touchDownAction(sender, type); });
  return true;
}

bool EditBox::initWithSizeAndBackgroundSprite(const Size& size, const std::string& background, TextureResType kind) {
  Scale9Sprite* sprite = loadBackground(background, kind);
  return sprite && initWithSizeAndBackgroundSprite(size, sprite);
}

// ---- Text ----

void EditBox::setText(const char* text) {
  // The text is held by the control alone: a null pointer leaves it unchanged, and without a
  // control getText returns an empty string.
  if (text && editBoxImpl) editBoxImpl->setText(text);
}

std::string EditBox::getText() const { return editBoxImpl ? editBoxImpl->getText() : ""; }

void EditBox::setPlaceHolder(const char* text) {
  if (!text) return;
  placeHolder = text;
  if (editBoxImpl) editBoxImpl->setPlaceHolder(placeHolder);
}

// ---- Fonts ----

void EditBox::setFont(const char* fontName, int size) {
  // The size is kept even without a name, so that a later setFontName can apply both. Calling
  // setFontSize(20) first only stores 20; a name set afterwards then reaches the control together
  // with that size.
  font.size = size;
  if (!fontName) return;
  font.name = fontName;
  if (editBoxImpl) editBoxImpl->setFont(font.name, size);
}

void EditBox::setFontName(const char* fontName) {
  if (fontName) font.name = fontName;
  // A size of -1 counts as not chosen yet: the name is stored and waits for setFontSize.
  if (font.size != -1) setFont(fontName, font.size);
}

void EditBox::setFontSize(int size) { setFont(font.name.empty() ? nullptr : font.name.c_str(), size); }

void EditBox::setFontColor(const Color3B& color) {
  if (editBoxImpl) editBoxImpl->setFontColor(color);
  updateCascadeColor();
}

void EditBox::setPlaceholderFont(const char* fontName, int size) {
  placeholderFont.size = size;
  if (!fontName) return;
  placeholderFont.name = fontName;
  if (editBoxImpl) editBoxImpl->setPlaceholderFont(placeholderFont.name, size);
}

void EditBox::setPlaceholderFontName(const char* fontName) {
  if (fontName) placeholderFont.name = fontName;
  if (placeholderFont.size != -1) setPlaceholderFont(fontName, placeholderFont.size);
}

void EditBox::setPlaceholderFontSize(int size) {
  // An empty stored name is passed as null, so that only the size is recorded and the control
  // isn't given a font without a name.
  setPlaceholderFont(placeholderFont.name.empty() ? nullptr : placeholderFont.name.c_str(), size);
}

void EditBox::setPlaceholderFontColor(const Color3B& color) {
  if (editBoxImpl) editBoxImpl->setPlaceholderFontColor(color);
  updateCascadeColor();
}

// ---- Input ----

void EditBox::setInputMode(InputMode mode) {
  if (editBoxImpl) editBoxImpl->setInputMode(mode);
}

void EditBox::setInputFlag(InputFlag flag) {
  if (editBoxImpl) editBoxImpl->setInputFlag(flag);
}

void EditBox::setReturnType(KeyboardReturnType type) {
  if (editBoxImpl) editBoxImpl->setReturnType(type);
}

void EditBox::setMaxLength(int length) {
  // Kept here as well, so that copyOwnProperties can hand it to a clone.
  maxLength = length;
  if (editBoxImpl) editBoxImpl->setMaxLength(length);
}

// A list hears of the touch first, and may have removed the box.
void EditBox::touchDownAction(Ref*, TouchEventType type) {
  if (type != TouchEventType::ENDED || !isRunning() || !editBoxImpl) return;
  watchTyping();
  editBoxImpl->openKeyboard();
}

bool EditBox::isTyping() const { return editBoxImpl && editBoxImpl->isEditing(); }
// Needs a control. isTyping is true only when there is one, so ask it first.
void EditBox::endTyping() { editBoxImpl->closeKeyboard(); }

// ---- Events ----

void EditBox::registerScriptEditBoxHandler(int handler) {
  // The former handler is released first, so a box holds at most one.
  unregisterScriptEditBoxHandler();
  scriptEditBoxHandler = handler;
}

void EditBox::unregisterScriptEditBoxHandler() {
  // Zero means no handler. Clearing the field before the removal makes a second call, such as the
  // one from the destructor, do nothing.
  const int handler = std::exchange(scriptEditBoxHandler, 0);
  if (auto* scripts = ScriptEngineManager::getScriptEngine(); scripts && handler) scripts->removeScriptHandler(handler);
}

// ---- Keyboard ----

void EditBox::keyboardWillShow(const KeyboardNotificationInfo& info) {
  Rect box = RectApplyTransform({Vec2(), contentSize}, getNodeToWorldTransform());
  // Lowering the box puts the margin into both the overlap test and the height. A box whose bottom
  // is at 100 counts from 96; with the keyboard's top at 300, adjustHeight becomes 204.
  box.origin.y -= keyboardMargin;
  if (!box.intersectsRect(info.end)) return;
  adjustHeight = info.end.getMaxY() - box.getMinY();
  if (editBoxImpl) editBoxImpl->doAnimationWhenKeyboardMove(info.duration, adjustHeight);
}

void EditBox::keyboardWillHide(const KeyboardNotificationInfo& info) {
  // Undoes the move with the height that keyboardWillShow stored.
  if (editBoxImpl) editBoxImpl->doAnimationWhenKeyboardMove(info.duration, -adjustHeight);
}

// ---- Node ----

void EditBox::setPosition(const Vec2& value) {
  Widget::setPosition(value);
  if (editBoxImpl) editBoxImpl->setPosition(value);
}

void EditBox::setAnchorPoint(const Vec2& fraction) {
  Widget::setAnchorPoint(fraction);
  if (editBoxImpl) editBoxImpl->setAnchorPoint(fraction);
}

void EditBox::setContentSize(const Size& size) {
  const RefPtr<Widget> self = this;  // widgets inside it may send events
  Widget::setContentSize(size);
  // Passes on the size that the widget has stored, which need not be the one asked for.
  if (editBoxImpl) editBoxImpl->setContentSize(contentSize);
}

void EditBox::setVisible(bool value) {
  Widget::setVisible(value);
  if (editBoxImpl) editBoxImpl->setVisible(value);
}

// The box's own opacity and colour are those of its background: the text stays when a game hides or darkens that.
void EditBox::updateDisplayedOpacity(std::uint8_t parentOpacity) {
  Widget::updateDisplayedOpacity(parentOpacity);
  // The control is given the parent's opacity, not the box's own, so a fading parent still reaches
  // the text.
  if (editBoxImpl && !cascadeOpacityEnabled) editBoxImpl->updateDisplayedOpacity(parentOpacity);
}

void EditBox::updateDisplayedColor(const Color3B& parentColor) {
  Widget::updateDisplayedColor(parentColor);
  if (editBoxImpl && !cascadeColorEnabled) editBoxImpl->updateDisplayedColor(parentColor);
}

void EditBox::onEnter() {
  // Handlers may drop the last reference to the box during the call below; without this one, the
  // lines after it would use a destroyed object.
  const RefPtr<Widget> self = this;
  Widget::onEnter();
  if (!isRunning() || !editBoxImpl) return;  // a handler may have removed it again
  editBoxImpl->onEnter();
  // When an ancestor moves, setPosition isn't called on the box, so the control is given regular
  // chances to follow.
  schedule(&EditBox::updatePosition, placingInterval);
}

void EditBox::onExitTransitionDidStart() {
  const RefPtr<Widget> self = this;
  Widget::onExitTransitionDidStart();
  if (editBoxImpl) editBoxImpl->closeKeyboard();
}

void EditBox::onExit() {
  const RefPtr<Widget> self = this;
  unschedule(&EditBox::updatePosition);
  Widget::onExit();
  if (editBoxImpl) editBoxImpl->closeKeyboard();
}

void EditBox::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  Widget::visit(renderer, parentTransform, parentFlags);
  if (editBoxImpl) editBoxImpl->visit();
}

// Scheduled by onEnter only after it has found a control, hence no test here.
void EditBox::updatePosition(float delta) { editBoxImpl->updatePosition(delta); }

void EditBox::adaptRenderers() {
  // Skips the work unless the size has changed since it was last adapted.
  if (contentSizeDirty && backgroundSprite) fitBackground();
}

void EditBox::fitBackground() {
  backgroundSprite->setContentSize(contentSize);
  // Half the size centres a sprite whose anchor is in its middle: for 200 by 40 that is (100, 20).
  backgroundSprite->setPosition(contentSize.width / 2, contentSize.height / 2);
}

// ---- Cloning ----

Widget* EditBox::createCloneInstance() {
  if (!backgroundSprite) return nullptr;
  // A node can have only one parent, so the clone needs a sprite of its own. Colour and opacity
  // are then set by hand to match the model's present look.
  Scale9Sprite* background = backgroundSprite->resizableSpriteWithCapInsets(backgroundSprite->getCapInsets());
  if (!background) return nullptr;
  background->setColor(backgroundSprite->getColor());
  background->setOpacity(backgroundSprite->getOpacity());
  return create(contentSize, background);
}

void EditBox::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<EditBox*>(widget);
  // A widget of another kind has none of these settings, and the box stays as it is.
  if (!model) return;
  placeHolder = model->placeHolder;
  font = model->font;
  placeholderFont = model->placeholderFont;
  maxLength = model->maxLength;
  // The fields above are only stored; what the control itself needs travels with this call. Both
  // boxes must have a control.
  editBoxImpl->copySettings(*model->editBoxImpl);
  // The handler is duplicated rather than shared, because each box removes its own when it ends,
  // and a shared number would be removed twice.
  if (auto* scripts = ScriptEngineManager::getScriptEngine(); scripts && model->scriptEditBoxHandler)
    registerScriptEditBoxHandler(scripts->copyScriptHandler(model->scriptEditBoxHandler));
}

}  // namespace engine::ui
