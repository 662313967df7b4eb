#include "engine/scene/core/Camera.h"

#include <cmath>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/angles.h"
#include "engine/scene/core/Scene.h"

namespace engine {

// ---- Creation ----

Camera* Camera::create() { return make<Camera, &Camera::initDefault>(); }

Camera* Camera::createPerspective(float fieldOfView, float aspectRatio, float nearPlane, float farPlane) {
  auto* camera = autoreleased(new Camera);
  Mat4::createPerspective(fieldOfView, aspectRatio, nearPlane, farPlane, &camera->projection);
  return camera;
}

Camera* Camera::createOrthographic(float zoomX, float zoomY, float nearPlane, float farPlane) {
  auto* camera = autoreleased(new Camera);
  camera->cameraType = Type::ORTHOGRAPHIC;
  Mat4::createOrthographicOffCenter(0, zoomX, 0, zoomY, nearPlane, farPlane, &camera->projection);
  return camera;
}

Camera::~Camera() { setScene(nullptr); }

bool Camera::initDefault() {
  const Director* director = Director::getInstance();
  const Size& size = director->getWinSize();
  switch (director->getProjection()) {
    case Director::Projection::_3D: {
      float eye = director->getZEye();
      cameraType = Type::PERSPECTIVE;
      Mat4::createPerspective(60, size.width / size.height, 10, eye + size.height / 2, &projection);
      setPosition3D({size.width / 2, size.height / 2, eye});
      lookAt({size.width / 2, size.height / 2, 0}, {0, 1, 0});
      break;
    }
    case Director::Projection::_2D:
      cameraType = Type::ORTHOGRAPHIC;
      Mat4::createOrthographicOffCenter(0, size.width, 0, size.height, -1024, 1024, &projection);
      setPosition3D({});
      setRotation3D({});
      break;
    case Director::Projection::CUSTOM:
      return true;
  }
  viewProjectionDirty = true;
  defaultPlace = getNodeToParentTransform();
  return true;
}

// ---- Matrices ----

const Mat4& Camera::getViewMatrix() const {
  Mat4 place = Scene::placeInScene(*this);  // a scene that moves takes its nodes past the camera
  if (place != viewInv) {
    viewProjectionDirty = true;
    viewInv = place;
    view = place.getInversed();
  }
  return view;
}

const Mat4& Camera::getViewProjectionMatrix() const {
  getViewMatrix();
  if (viewProjectionDirty) viewProjection = projection * view;
  viewProjectionDirty = false;
  return viewProjection;
}

void Camera::setPosition3D(const Vec3& position) {
  Node::setPosition3D(position);
  markTransformDirty();
}

void Camera::lookAt(const Vec3& target, const Vec3& up) {
  Mat4 view;
  Mat4::createLookAt(getPosition3D(), target, up, &view);
  const float* m = view.m;
  const Vec3 x(m[0], m[4], m[8]), y(m[1], m[5], m[9]), z(m[2], m[6], m[10]);  // the camera's axes
  // A node turns about X, then Y, then Z. After a quarter turn about Y the other two do the same, and no formula tells
  // them apart: so each angle is taken from what the one before leaves over.
  const auto angle = [](float sine, float cosine) { return sine == 0 && cosine == 0 ? 0 : std::atan2(sine, cosine); };
  const float aroundZ = angle(x.y, x.x), cosZ = std::cos(aroundZ), sinZ = std::sin(aroundZ);
  const float aroundY = angle(-x.z, cosZ * x.x + sinZ * x.y);
  const float aroundX = angle(sinZ * z.x - cosZ * z.y, cosZ * y.y - sinZ * y.x);
  setRotation3D({aroundX * degreesPerRadian, aroundY * degreesPerRadian,
                 -aroundZ * degreesPerRadian});  // nodes turn clockwise about Z
}

void Camera::unproject(const Size& viewport, const Vec3* source, Vec3* destination) const {
  Vec4 point(source->x / viewport.width * 2 - 1, (viewport.height - source->y) / viewport.height * 2 - 1,
             source->z * 2 - 1, 1);
  getViewProjectionMatrix().getInversed().transformVector(&point);
  if (point.w != 0) {
    point.x /= point.w;
    point.y /= point.w;
    point.z /= point.w;
  }
  destination->set(point.x, point.y, point.z);
}

// ---- In a scene ----

void Camera::visitUnmasked(Node* node, Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  Camera* camera = std::exchange(visitingCamera, nullptr);
  node->visit(renderer, parentTransform, parentFlags);
  visitingCamera = camera;
}

void Camera::setScene(Scene* value) {
  if (scene == value) return;
  if (scene) std::erase(scene->cameras, this);
  scene = value;
  if (scene) scene->cameras.push_back(this);
}

void Camera::onEnter() {
  if (!scene) setScene(getScene());
  Node::onEnter();
}

void Camera::onExit() {
  setScene(nullptr);
  Node::onExit();
}

}  // namespace engine
