#include "engine/ui/images/Slider.h"

#include <algorithm>

#include "engine/events/Touch.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("Slider", Slider::createInstance);

}  // namespace

Slider* Slider::create() { return make<Slider>(); }

Slider::Slider() { Widget::setTouchEnabled(true); }

// ---- Pictures ----

void Slider::loadBarTexture(const std::string& image, TextureResType kind) {
  if (bar.load(image, kind)) adaptContentSizeToRenderer(bar.getSize());
}

void Slider::loadProgressBarTexture(const std::string& image, TextureResType kind) { progressBar.load(image, kind); }

void Slider::loadSlidBallTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                                  TextureResType kind) {
  loadSlidBallTextureNormal(normal, kind);
  loadSlidBallTexturePressed(pressed, kind);
  loadSlidBallTextureDisabled(disabled, kind);
}

void Slider::loadSlidBallTextureNormal(const std::string& image, TextureResType kind) { ballNormal.load(image, kind); }

void Slider::loadSlidBallTexturePressed(const std::string& image, TextureResType kind) {
  ballPressed.load(image, kind);
}

void Slider::loadSlidBallTextureDisabled(const std::string& image, TextureResType kind) {
  ballDisabled.load(image, kind);
}

// ---- Stretching ----

void Slider::switchStretching() {
  bar.setStretching(scale9Enabled);
  progressBar.setStretching(scale9Enabled);
}

void Slider::setCapInsets(const Rect& insets) {
  bar.setCapInsets(insets);
  progressBar.setCapInsets(insets);
}

// ---- Value ----

void Slider::setPercent(int value) {
  percent = std::clamp(value, 0, 100);
  const float fraction = float(percent) / 100;
  ballRenderer->setPosition(fraction * barLength, contentSize.height / 2);
  const float height = unifySize || ignoreSize ? progressBar.getSize().height : contentSize.height;
  progressBar.showPart(fraction, {barLength, height});
}

// ---- Touches ----

bool Slider::hitTest(const Vec2& worldPoint) {
  const Node* ball = ballNormal.getRenderer();
  return isPointIn(worldPoint, ball, {Vec2(), ball->getContentSize()});
}

bool Slider::onTouchBegan(Touch* touch, Event* event) {
  const bool claimed = Widget::onTouchBegan(touch, event);
  if (hit) follow(touchBeganPosition);
  return claimed;
}

void Slider::onTouchMoved(Touch* touch, Event*) {
  touchMovePosition = touch->getLocation();
  if (keepsTouch(touch)) follow(touchMovePosition);
}

void Slider::follow(const Vec2& worldPoint) {
  setPercent(barLength > 0 ? toInt(convertToNodeSpace(worldPoint).x / barLength * 100) : 0);
  emitEvent(eventCallback, EventType::ON_PERCENTAGE_CHANGED);
}

// ---- Renderers ----

void Slider::createRenderers() {
  addProtectedChild(bar.createScale9Sprite(), -2, -1);
  addProtectedChild(progressBar.createScale9Sprite(), -2, -1);
  ballRenderer = Node::create();
  for (ImageSlot* ball : balls()) ballRenderer->addChild(ball->createSprite());
  ballRenderer->setCascadeColorEnabled(true);
  ballRenderer->setCascadeOpacityEnabled(true);
  addProtectedChild(ballRenderer, -1, -1);
}

void Slider::showBall(const ImageSlot& shown) {
  for (ImageSlot* ball : balls()) ball->getRenderer()->setVisible(ball == &shown);
}

void Slider::onContentSizeChanged() {
  Widget::onContentSizeChanged();
  bar.invalidate();
  progressBar.invalidate();
}

void Slider::adaptRenderers() {
  const bool unscaled = unifySize && !scale9Enabled;
  const bool barChanged = bar.fit(contentSize, unifySize ? unscaled : ignoreSize);
  if (!progressBar.fit(contentSize, unscaled) && !barChanged) return;
  progressBar.getRenderer()->setAnchorPoint({0, 0.5f});
  progressBar.getRenderer()->setPositionX(0);
  barLength = contentSize.width;
  setPercent(percent);
}

// ---- Cloning ----

void Slider::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<Slider*>(widget);
  if (!model) return;
  copyStretching(model);
  loadBarTexture(model->bar.getName(), model->bar.getKind());
  for (ImageSlot Slider::*image :
       {&Slider::progressBar, &Slider::ballNormal, &Slider::ballPressed, &Slider::ballDisabled})
    (this->*image).load((model->*image).getName(), (model->*image).getKind());
  setPercent(model->percent);
  eventCallback = model->eventCallback;
  editorEventCallback = model->editorEventCallback;
}

}  // namespace engine::ui
