#include "engine/ui/images/LoadingBar.h"

#include <algorithm>

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("LoadingBar", LoadingBar::createInstance);

}  // namespace

LoadingBar* LoadingBar::create() { return make<LoadingBar>(); }

LoadingBar* LoadingBar::create(const std::string& file, float percent) {
  LoadingBar* widget = create();
  widget->loadTexture(file);
  widget->setPercent(percent);
  return widget;
}

// ---- Picture ----

void LoadingBar::loadTexture(const std::string& image, TextureResType kind) {
  if (!bar.load(image, kind)) return;
  bar.setCapInsets(bar.getCapInsets());
  adaptContentSizeToRenderer(bar.getSize());
}

// ---- Value ----

void LoadingBar::setPercent(float value) {
  value = value > 0 ? std::min(value, 100.0f) : 0;  // 0 of 0 files is no number
  if (percent == value) return;
  percent = value;
  placeBar();
}

void LoadingBar::setDirection(Direction value) {
  if (direction == value) return;
  direction = value;
  placeBar();
}

// ---- Renderers ----

void LoadingBar::placeBar() {
  const bool fromRight = direction == Direction::RIGHT;
  bar.getRenderer()->setAnchorPoint({fromRight ? 1.0f : 0, 0.5f});
  bar.getRenderer()->setPosition(fromRight ? contentSize.width : 0, contentSize.height / 2);
  if (Sprite* sprite = bar.getSprite()) sprite->setFlippedX(fromRight);
  bar.showPart(percent / 100, contentSize);
}

void LoadingBar::onContentSizeChanged() {
  Widget::onContentSizeChanged();
  bar.invalidate();
}

void LoadingBar::adaptRenderers() {
  if (bar.fit(contentSize, unifySize || ignoreSize)) placeBar();
}

// ---- Cloning ----

void LoadingBar::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<LoadingBar*>(widget);
  if (!model) return;
  copyStretching(model);
  loadTexture(model->bar.getName(), model->bar.getKind());
  setCapInsets(model->getCapInsets());
  setPercent(model->percent);
  setDirection(model->direction);
}

}  // namespace engine::ui
