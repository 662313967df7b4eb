#include "engine/editor/studio/armature/ColliderDetector.h"

#include "engine/editor/studio/armature/Bone.h"
#include "engine/foundation/base/make.h"

using namespace engine;

namespace studio {

ColliderBody::ColliderBody(ContourData* contour)
    : contourData(contour), calculatedVertexList(contour->vertexList.size()) {}

void ColliderBody::updateTransform(const Mat4& transform) {
  calculatedVertexList = contourData->vertexList;
  for (Vec2& vertex : calculatedVertexList) vertex = PointApplyTransform(vertex, transform);
}

ColliderDetector* ColliderDetector::create(Bone* bone) { return make<ColliderDetector>(bone); }

bool ColliderDetector::init(Bone* owner) {
  colliderBodyList.clear();
  bone = owner;
  return true;
}

void ColliderDetector::setBone(Bone* value) { bone = value; }

Bone* ColliderDetector::getBone() const { return bone; }

void ColliderDetector::addContourData(ContourData* contour) {
  colliderBodyList.pushBack(RefPtr<ColliderBody>::adopt(new ColliderBody(contour)));
}

void ColliderDetector::addContourDataList(const Vector<ContourData*>& contours) {
  for (ContourData* contour : contours) addContourData(contour);
}

void ColliderDetector::updateTransform(const Mat4& transform) {
  if (!active) return;
  for (ColliderBody* body : colliderBodyList) body->updateTransform(transform);
}

}  // namespace studio
