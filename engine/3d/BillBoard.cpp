#include "engine/3d/BillBoard.h"

#include "engine/foundation/base/make.h"
#include "engine/foundation/math/angles.h"
#include "engine/foundation/math/normalize.h"
#include "engine/renderer/queue/QuadCommand.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Viewpoint.h"

namespace engine {

// ---- Creation ----

namespace {

constexpr auto withFile = [](Sprite* sprite, const auto&... arguments) { return sprite->initWithFile(arguments...); };
constexpr auto withTexture = [](Sprite* sprite, Texture2D* texture) { return sprite->initWithTexture(texture); };

BillBoard* inMode(BillBoard::Mode mode, BillBoard* billboard) {
  if (billboard) billboard->setMode(mode);
  return billboard;
}

Vec3 column(const Mat4& matrix, int index) {
  return {matrix.m[4 * index], matrix.m[4 * index + 1], matrix.m[4 * index + 2]};
}

}  // namespace

BillBoard* BillBoard::create(Mode mode) { return inMode(mode, make<BillBoard>()); }

BillBoard* BillBoard::create(const std::string& filename, Mode mode) {
  return inMode(mode, make<BillBoard, withFile>(filename));
}

BillBoard* BillBoard::create(const std::string& filename, const Rect& rect, Mode mode) {
  return inMode(mode, make<BillBoard, withFile>(filename, rect));
}

BillBoard* BillBoard::createWithTexture(Texture2D* texture, Mode mode) {
  return inMode(mode, make<BillBoard, withTexture>(texture));
}

void BillBoard::setMode(Mode value) {
  mode = value;
  modeDirty = true;
}

// ---- Drawing ----

float BillBoard::getRoll() const {
  const Mat4 above = parent ? parent->getNodeToWorldTransform() : Mat4::IDENTITY, own = getNodeToParentTransform();
  // On a model that has turned its back, right has become left while up is still up: that is no roll. Its own roll is
  // taken out for this test, or it would jump whenever it passes the horizontal.
  Mat4 unrolled = above;
  unrolled.rotateZ(getRotation() * radiansPerDegree);
  unrolled = unrolled * own;
  const bool turnedRound = column(unrolled, 0).x < 0 && column(unrolled, 1).y > 0;
  const Vec3 right = column(above * own, 0);
  return std::atan2(right.y, right.x) + (turnedRound ? pi : 0);
}

Mat4 BillBoard::facing(const Mat4& cameraPlace, const Mat4& transform) const {
  const Vec2& anchor = anchorPointInPoints;
  Vec3 place;
  transform.transformVector(anchor.x, anchor.y, 0, 1, &place);

  Vec3 ahead;
  if (mode == Mode::FACE_CAMERA_POSITION) ahead = place - column(cameraPlace, 3);
  if (mode == Mode::FACE_VIEW_PLANE) ahead = -column(cameraPlace, 2);
  if (ahead.length() < shortestDirection) ahead = column(cameraPlace, 2);
  ahead.normalize();

  const float roll = getRoll();
  Vec3 x, y(-std::sin(roll), std::cos(roll), 0);
  cameraPlace.transformVector(&y);
  Vec3::cross(ahead, y, &x);
  Vec3::cross(x, ahead, &y);
  x = x.getNormalized() * column(transform, 0).length();
  y = y.getNormalized() * column(transform, 1).length();
  const Vec3 z = -ahead * column(transform, 2).length();

  Mat4 result(x.x, y.x, z.x, place.x,  //
              x.y, y.y, z.y, place.y,  //
              x.z, y.z, z.z, place.z,  //
              0, 0, 0, 1);
  result.translate(-anchor.x, -anchor.y, 0);
  return result;
}

void BillBoard::draw(Renderer* renderer, const Mat4& transform, unsigned) {
  if (!texture) return;
  const Viewpoint& view = Viewpoint::current();
  if (modeDirty || view.eyeToWorld != lastCameraPlace || transform != lastTransform) {
    modeDirty = false;
    lastCameraPlace = view.eyeToWorld;
    lastTransform = transform;
    billboardTransform = facing(view.eyeToWorld, transform);
    depth = view.depthOf(billboardTransform);
  }
  const PositionColorTexQuad quad = getQuad();
  QuadCommand command;  // the renderer copies the quad at once
  command.init(depth, texture->getName(), glProgramState, blendFunc, &quad, 1, billboardTransform);
  command.setTransparent(true);
  renderer->addCommand(&command);
}

}  // namespace engine
