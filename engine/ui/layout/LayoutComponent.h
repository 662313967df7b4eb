// Places and sizes any node against its parent: at a distance from one of its corners, or by fractions of its size.
// Add it with addComponent; after the parent's size has changed, Helper::doLayout(parent) applies it again.
// The setters of values act at once, if the owner has a parent and the component is active. Those of flags only store.
#pragma once
#include "engine/foundation/math/Geometry.h"
#include "engine/scene/core/Component.h"

namespace engine::ui {

class LayoutComponent : public Component {
 public:
  enum class ReferenceCorner { BOTTOM_LEFT, TOP_LEFT, BOTTOM_RIGHT, TOP_RIGHT };
  static constexpr const char* NAME = "__ui_layout";

  static LayoutComponent* create();
  bool init() override;
  void setActive(bool value) { active = value; }
  bool isActive() const { return active; }
  void apply();

  // ---- Size ----
  void setContentSizeByPercent(bool value) { contentSizeByPercent = value; }
  bool isContentSizeByPercent() const { return contentSizeByPercent; }
  void setContentSizePercent(const Vec2& fraction);
  const Vec2& getContentSizePercent() const { return contentSizePercent; }

  // ---- Position: inwards from the corner. Points and fraction follow each other ----
  void setReferenceCorner(ReferenceCorner corner) { referenceCorner = corner; }
  ReferenceCorner getReferenceCorner() const { return referenceCorner; }
  void setPositionByPercent(bool value) { positionByPercent = value; }
  bool isPositionByPercent() const { return positionByPercent; }
  void setCornerOffset(const Vec2& offset);
  const Vec2& getCornerOffset() const { return cornerOffset; }
  void setCornerOffsetPercent(const Vec2& fraction);
  const Vec2& getCornerOffsetPercent() const { return cornerOffsetPercent; }
  Vec2 convertFromReferenceCorner(const Vec2& point, const Size& parentSize) const;

 private:
  const Size* parentSize() const;  // null while the owner is to be left alone

  Vec2 contentSizePercent, cornerOffset, cornerOffsetPercent;
  ReferenceCorner referenceCorner = ReferenceCorner::BOTTOM_LEFT;
  bool contentSizeByPercent = false;
  bool positionByPercent = false;
  bool active = true;
};

}  // namespace engine::ui
