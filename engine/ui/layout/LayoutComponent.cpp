/*
 * Derives a node's position and size from its parent's content size. Setters keep their value
 * first and touch the owner only when parentSize yields a size, so what is set earlier waits for
 * apply. With a parent at hand, setting points or a fraction rewrites the other.
 */
#include "engine/ui/layout/LayoutComponent.h"

#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace engine::ui {

LayoutComponent* LayoutComponent::create() { return make<LayoutComponent>(); }

bool LayoutComponent::init() {
  setName(NAME);
  return Component::init();
}

void LayoutComponent::apply() {
  // Points counted from the bottom left don't depend on the parent's size, so in that case the
  // owner's position is left alone.
  if (positionByPercent)
    setCornerOffsetPercent(cornerOffsetPercent);
  else if (referenceCorner != ReferenceCorner::BOTTOM_LEFT)
    setCornerOffset(cornerOffset);
  setContentSizePercent(contentSizePercent);
}

const Size* LayoutComponent::parentSize() const {
  const Node* parent = active && getOwner() ? getOwner()->getParent() : nullptr;
  return parent ? &parent->getContentSize() : nullptr;
}

// ---- Size ----

void LayoutComponent::setContentSizePercent(const Vec2& fraction) {
  contentSizePercent = fraction;
  if (const Size* whole = parentSize(); whole && contentSizeByPercent)
    getOwner()->setContentSize({fraction.x * whole->width, fraction.y * whole->height});
}

// ---- Position ----

void LayoutComponent::setCornerOffset(const Vec2& offset) {
  cornerOffset = offset;
  const Size* whole = parentSize();
  if (!whole) return;
  getOwner()->setPosition(convertFromReferenceCorner(offset, *whole));
  // Dividing by an empty side must be avoided, so the fraction becomes zero on both axes.
  const bool empty = whole->width == 0 || whole->height == 0;
  cornerOffsetPercent = empty ? Vec2() : Vec2(offset.x / whole->width, offset.y / whole->height);
}

void LayoutComponent::setCornerOffsetPercent(const Vec2& fraction) {
  cornerOffsetPercent = fraction;
  const Size* whole = parentSize();
  if (!whole) return;
  cornerOffset = {fraction.x * whole->width, fraction.y * whole->height};
  getOwner()->setPosition(convertFromReferenceCorner(cornerOffset, *whole));
}

// In a parent of 200 by 100, the offset (10, 20) from TOP_RIGHT becomes (190, 80).
Vec2 LayoutComponent::convertFromReferenceCorner(const Vec2& point, const Size& size) const {
  using enum ReferenceCorner;
  const bool right = referenceCorner == BOTTOM_RIGHT || referenceCorner == TOP_RIGHT;
  const bool top = referenceCorner == TOP_LEFT || referenceCorner == TOP_RIGHT;
  return {right ? size.width - point.x : point.x, top ? size.height - point.y : point.y};
}

}  // namespace engine::ui
