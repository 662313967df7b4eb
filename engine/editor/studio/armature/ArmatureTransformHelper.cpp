#include "engine/editor/studio/armature/ArmatureTransformHelper.h"

#include <cmath>

#include "engine/foundation/math/angles.h"

using namespace engine;

namespace studio::ArmatureTransformHelper {

namespace {

constexpr float Pose::*summed[] = {&Pose::x, &Pose::y, &Pose::skewX, &Pose::skewY, &Pose::scaleX, &Pose::scaleY};

}  // namespace

void nodeToMatrix(const Pose& node, AffineTransform& matrix) {
  const double sinX = std::sin(double(node.skewX)), cosX = std::cos(double(node.skewX));
  const bool plainTurn = node.skewX == -node.skewY;
  const double sinY = plainTurn ? -sinX : std::sin(double(node.skewY));
  const double cosY = plainTurn ? cosX : std::cos(double(node.skewY));
  matrix.a = float(node.scaleX * cosY);
  matrix.b = float(node.scaleX * sinY);
  matrix.c = float(node.scaleY * sinX);
  matrix.d = float(node.scaleY * cosX);
  matrix.tx = node.x;
  matrix.ty = node.y;
}

void nodeToMatrix(const Pose& node, Mat4& matrix) {
  AffineTransform flat;
  nodeToMatrix(node, flat);
  AffineTransformToMat4(flat, &matrix);
}

void matrixToNode(const AffineTransform& matrix, Pose& node) {
  node.skewX = pi / 2 - std::atan2(matrix.d, matrix.c);
  node.skewY = std::atan2(matrix.b, matrix.a);
  node.scaleX = std::hypot(matrix.a, matrix.b);
  node.scaleY = std::hypot(matrix.c, matrix.d);
  node.x = matrix.tx;
  node.y = matrix.ty;
}

void matrixToNode(const Mat4& matrix, Pose& node) {
  AffineTransform flat;
  Mat4ToAffineTransform(matrix, &flat);
  matrixToNode(flat, node);
}

void nodeConcat(Pose& target, const Pose& source) {
  for (auto field : summed) target.*field += source.*field;
}

void nodeSub(Pose& target, const Pose& source) {
  for (auto field : summed) target.*field -= source.*field;
}

void transformFromParent(Pose& node, const Pose& parent) {
  AffineTransform own, above;
  nodeToMatrix(node, own);
  nodeToMatrix(parent, above);
  matrixToNode(AffineTransformConcat(own, AffineTransformInvert(above)), node);
}

}  // namespace studio::ArmatureTransformHelper
