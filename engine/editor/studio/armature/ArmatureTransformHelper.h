// Between the pose of a bone (place, two skews, two scales) and the matrix that it stands for.
// Nothing is kept between calls, so any thread may make them.
#pragma once
#include "engine/editor/studio/armature/BaseData.h"
#include "engine/foundation/math/AffineTransform.h"

namespace studio::ArmatureTransformHelper {

void nodeToMatrix(const Pose& node, engine::AffineTransform& matrix);
void nodeToMatrix(const Pose& node, engine::Mat4& matrix);
void matrixToNode(const engine::AffineTransform& matrix, Pose& node);  // order and colour stay
void matrixToNode(const engine::Mat4& matrix, Pose& node);

void nodeConcat(Pose& target, const Pose& source);  // plain sums, also of the scales
void nodeSub(Pose& target, const Pose& source);
// Both are given in one space; the node is then told as its parent sees it.
void transformFromParent(Pose& node, const Pose& parent);

}  // namespace studio::ArmatureTransformHelper
