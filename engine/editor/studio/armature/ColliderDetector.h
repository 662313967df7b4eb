// The outlines that the editor has drawn around a picture, moved along with the bone that shows it:
// bone->getColliderDetector()->getColliderBodyList(). They are only lists of points; nothing here collides.
#pragma once
#include "engine/editor/studio/armature/ArmatureData.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Mat4.h"

namespace studio {

class Bone;

class ColliderBody : public engine::Ref {
 public:
  explicit ColliderBody(ContourData* contour);

  ContourData* getContourData() const { return contourData; }
  // In the space of the armature's parent.
  const std::vector<engine::Vec2>& getCalculatedVertexList() const { return calculatedVertexList; }
  void updateTransform(const engine::Mat4& transform);

 private:
  engine::RefPtr<ContourData> contourData;
  std::vector<engine::Vec2> calculatedVertexList;
};

class ColliderDetector : public engine::Ref {
 public:
  static ColliderDetector* create(Bone* bone);
  bool init(Bone* bone = nullptr);

  void setBone(Bone* value);
  Bone* getBone() const;
  void addContourData(ContourData* contour);
  void addContourDataList(const engine::Vector<ContourData*>& contours);
  void setActive(bool value) { active = value; }  // it is while its display is shown
  const engine::Vector<ColliderBody*>& getColliderBodyList() const { return colliderBodyList; }
  void updateTransform(const engine::Mat4& transform);  // nothing unless it is active

 private:
  engine::Vector<ColliderBody*> colliderBodyList;
  engine::WeakPtr<Bone> bone;
  bool active = false;
};

}  // namespace studio
