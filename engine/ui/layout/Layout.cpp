#include "engine/ui/layout/Layout.h"

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerGradient.h"
#include "engine/scene/offscreen/ScissorClip.h"
#include "engine/scene/offscreen/StencilClip.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/images/ImageSlot.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo factoryEntry("Layout", Layout::createInstance);

// A colour layer that rests outside the window, as sprites do: else no coloured row of a long list would.
template <class ColorLayer>
class BackGround : public ColorLayer {
 public:
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override {
    if (flags & Node::TRANSFORM_CHANGED) this->insideBounds = renderer->checkVisibility(transform, this->contentSize);
    if (this->insideBounds || !Camera::cullsByWindow()) ColorLayer::draw(renderer, transform, flags);
  }
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override {
    if (this->visitTree(renderer, parentTransform, parentFlags) && !this->insideBounds) this->rest(typeid(BackGround));
  }
};

// As Scene::placeInScene, but exact where a transition has shrunk the scene to a dot or turned it away from the eye.
Mat4 placeInScene(const Node& node) {
  Mat4 place = node.getNodeToParentTransform();
  const Scene* scene = node.getScene();
  for (const Node* above = node.getParent(); above && above != scene; above = above->getParent())
    place = above->getNodeToParentTransform() * place;
  return place;
}

}  // namespace

struct Layout::Clipping {
  RefPtr<LayerColor> stencil = LayerColor::create();  // no child, and never seen: only its shape counts
  StencilClip stencilClip;
  ScissorClip scissorClip;
};

Layout* Layout::create() { return make<Layout>(); }

Layout::Layout() = default;
Layout::~Layout() = default;

bool Layout::init() {
  if (!Widget::init()) return false;
  ignoreContentAdaptWithSize(false);
  setContentSize(Size());
  setAnchorPoint(Vec2());
  useChildSearchRule(true);
  return true;
}

// ---- Children ----

void Layout::addChild(Node* child) {
  if (child) addChild(child, child->getLocalZOrder(), child->getTag());
}

void Layout::addChild(Node* child, int order) {
  if (child) addChild(child, order, child->getTag());
}

void Layout::addChild(Node* child, int order, int childTag) {
  const RefPtr<Layout> self = this;
  supplyLayoutParameter(child);
  Widget::addChild(child, order, childTag);
  requestDoLayout();
}

void Layout::addChild(Node* child, int order, const std::string& childName) {
  const RefPtr<Layout> self = this;
  supplyLayoutParameter(child);
  Widget::addChild(child, order, childName);
  requestDoLayout();
}

void Layout::removeChild(Node* child, bool cleanup) {
  if (!children.contains(child)) return;
  const RefPtr<Node> self = this, kept = child;
  Widget::removeChild(child, cleanup);
  requestDoLayout();
  if (childRemovedCallback && !children.contains(child)) childRemovedCallback(child);
}

void Layout::removeAllChildrenWithCleanup(bool cleanup) {
  const RefPtr<Layout> self = this;
  children.walk([&](Node* child) { Layout::removeChild(child, cleanup); });
}

void Layout::supplyLayoutParameter(Node* child) {
  auto* widget = dynamic_cast<Widget*>(child);
  if (!widget) return;
  LayoutParameter* present = widget->getLayoutParameter();
  if (layoutType == Type::RELATIVE && !dynamic_cast<RelativeLayoutParameter*>(present))
    widget->setLayoutParameter(RelativeLayoutParameter::create());
  if ((layoutType == Type::VERTICAL || layoutType == Type::HORIZONTAL) &&
      !dynamic_cast<LinearLayoutParameter*>(present))
    widget->setLayoutParameter(LinearLayoutParameter::create());
}

// ---- Placing ----

void Layout::setLayoutType(Type type) {
  layoutType = type;
  for (Node* child : children.all()) supplyLayoutParameter(child);
  requestDoLayout();
}

void Layout::requestDoLayout() {
  doLayoutDirty = true;
  wake();
}

void Layout::forceDoLayout() {
  requestDoLayout();
  doLayout();
}

void Layout::doLayout() {
  if (!std::exchange(doLayoutDirty, false)) return;
  sortAllChildren();
  if (LayoutManager* manager = makeLayoutManager()) manager->doLayout(this);
}

LayoutManager* Layout::makeLayoutManager() {
  switch (layoutType) {
    case Type::VERTICAL:
      return LinearVerticalLayoutManager::create();
    case Type::HORIZONTAL:
      return LinearHorizontalLayoutManager::create();
    case Type::RELATIVE:
      return RelativeLayoutManager::create();
    default:
      return nullptr;
  }
}

void Layout::onContentSizeChanged() {
  Widget::onContentSizeChanged();
  requestDoLayout();
  clippingRectDirty = true;
  if (clipping) clipping->stencil->setContentSize(contentSize);
  updateBackGroundColor();
  updateBackGroundImage();
}

// ---- Background colour ----

void Layout::setBackGroundColorType(BackGroundColorType type) {
  if (backGroundColorType == type) return;
  backGroundColorType = type;
  removeProtectedChild(std::exchange(backGroundLayer, nullptr));
  if (type == BackGroundColorType::SOLID) backGroundLayer = make<BackGround<LayerColor>>();
  if (type == BackGroundColorType::GRADIENT) backGroundLayer = make<BackGround<LayerGradient>>();
  addProtectedChild(backGroundLayer, -2, -1);
  updateBackGroundColor();
}

void Layout::setBackGroundColor(const Color3B& color) {
  backGroundColor = color;
  updateBackGroundColor();
}

void Layout::setBackGroundColor(const Color3B& start, const Color3B& end) {
  backGroundStartColor = start;
  backGroundEndColor = end;
  updateBackGroundColor();
}

void Layout::setBackGroundColorOpacity(std::uint8_t opacity) {
  backGroundColorOpacity = opacity;
  updateBackGroundColor();
}

void Layout::setBackGroundColorVector(const Vec2& vector) {
  backGroundColorVector = vector;
  updateBackGroundColor();
}

void Layout::updateBackGroundColor() {
  if (!backGroundLayer) return;
  backGroundLayer->setContentSize(contentSize);
  auto* gradient = dynamic_cast<LayerGradient*>(backGroundLayer.get());
  tint(backGroundLayer, gradient ? backGroundStartColor : backGroundColor, backGroundColorOpacity);
  if (!gradient) return;
  gradient->setEndColor(backGroundEndColor);
  gradient->setVector(backGroundColorVector);
}

// ---- Background image ----

void Layout::setBackGroundImage(const std::string& fileName, TextureResType type) {
  SpriteFrame* frame = fileName.empty() ? nullptr : ImageSlot::findPicture(fileName, type);
  if (!frame) return;
  backGroundImageFileName = fileName;
  backGroundImageTexType = type;
  if (!backGroundImage) {
    backGroundImage = Scale9Sprite::create();
    addProtectedChild(backGroundImage, -1, -1);
  }
  backGroundImage->initWithSpriteFrame(frame);
  updateBackGroundImage();
  backGroundImageTextureSize = backGroundImage->getContentSize();
}

void Layout::removeBackGroundImage() {
  removeProtectedChild(std::exchange(backGroundImage, nullptr));
  backGroundImageFileName.clear();
  backGroundImageTextureSize = Size();
}

void Layout::setBackGroundImageScale9Enabled(bool value) {
  backGroundScale9Enabled = value;
  updateBackGroundImage();
}

void Layout::setBackGroundImageCapInsets(const Rect& insets) {
  backGroundImageCapInsets = insets;
  updateBackGroundImage();
}

void Layout::setBackGroundImageColor(const Color3B& color) {
  backGroundImageColor = color;
  updateBackGroundImage();
}

void Layout::setBackGroundImageOpacity(std::uint8_t opacity) {
  backGroundImageOpacity = opacity;
  updateBackGroundImage();
}

void Layout::updateBackGroundImage() {
  if (!backGroundImage) return;
  backGroundImage->setScale9Enabled(backGroundScale9Enabled);
  if (backGroundScale9Enabled) backGroundImage->setCapInsets(backGroundImageCapInsets);
  backGroundImage->setPreferredSize(backGroundScale9Enabled ? contentSize : backGroundImage->getOriginalSize());
  backGroundImage->setPosition(contentSize.width / 2, contentSize.height / 2);
  tint(backGroundImage, backGroundImageColor, backGroundImageOpacity);
}

// The setters alone would take away what the layout's own colour and opacity add.
void Layout::tint(Node* part, const Color3B& color, std::uint8_t opacity) const {
  part->setColor(color);
  part->setOpacity(opacity);
  part->updateDisplayedColor(displayedColor);
  part->updateDisplayedOpacity(displayedOpacity);
}

// ---- Clipping ----

void Layout::setClippingEnabled(bool value) {
  if (value == bool(clipping)) return;
  clipping = value ? std::make_shared<Clipping>() : nullptr;
  if (!clipping) return;
  clipping->stencil->setContentSize(contentSize);
}

void Layout::setClippingType(ClippingType type) {
  clippingType = type;
  markMoved();  // a stencil that was not in use has missed the moves
}

// Widgets know themselves where it clips.
bool Layout::letsIn(const Vec2& worldPoint, const Node* node) const {
  return !clipping || dynamic_cast<const Widget*>(node) || isPointIn(worldPoint, this, {Vec2(), contentSize});
}

const Rect& Layout::computeClippingRect() {
  if (std::exchange(clippingRectDirty, false)) {
    const Mat4 place = placeInScene(*this);
    clippingRect = {place.m[12], place.m[13], contentSize.width * place.m[0], contentSize.height * place.m[5]};
  }
  return clippingRect;
}

// ---- Life cycle ----

void Layout::onEnter() {
  requestDoLayout();
  clippingRectDirty = true;
  Widget::onEnter();
}

void Layout::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return rest(restingType());
  adaptRenderers();
  doLayout();
  if (!clipping || !isVisitableByVisitingCamera()) return visitAdapted(renderer, parentTransform, parentFlags);

  const unsigned flags = processParentFlags(parentTransform, parentFlags);
  // No pass for nothing: a stencil costs as much as filling the window.
  if (childrenRest(flags) && typeid(*this) == restingType()) return rest(restingType());
  const std::shared_ptr<Clipping> pass = clipping;  // a node that enters a rich text below may switch clipping off
  if (clippingType == ClippingType::SCISSOR) {
    const Mat4 fromScene = modelViewTransform * placeInScene(*this).getInversed();
    pass->scissorClip.begin(renderer, globalZOrder, computeClippingRect(), fromScene);
    visitTree(renderer, parentTransform, flags);
    pass->scissorClip.end(renderer, globalZOrder);
  } else {
    pass->stencilClip.begin(renderer, globalZOrder, pass->stencil, modelViewTransform, flags);
    visitTree(renderer, parentTransform, flags);
    pass->stencilClip.end(renderer);
  }
}

// ---- Cloning ----

void Layout::copyOwnProperties(Widget* model) {
  auto* layout = dynamic_cast<Layout*>(model);
  if (!layout) return;
  setBackGroundImageScale9Enabled(layout->backGroundScale9Enabled);
  setBackGroundImage(layout->backGroundImageFileName, layout->backGroundImageTexType);
  setBackGroundImageCapInsets(layout->backGroundImageCapInsets);
  setBackGroundColorType(layout->backGroundColorType);
  setBackGroundColor(layout->backGroundColor);
  setBackGroundColor(layout->backGroundStartColor, layout->backGroundEndColor);
  setBackGroundColorOpacity(layout->backGroundColorOpacity);
  setBackGroundColorVector(layout->backGroundColorVector);
  setLayoutType(layout->getLayoutType());
  setClippingEnabled(layout->isClippingEnabled());
  setClippingType(layout->clippingType);
  loopFocus = layout->loopFocus;
  passFocusToChild = layout->passFocusToChild;
}

}  // namespace engine::ui
