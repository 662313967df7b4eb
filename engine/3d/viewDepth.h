// What models and billboards need of the camera: transparent things are drawn by their distance from it.
#pragma once
#include "engine/director/Director.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/Scene.h"

namespace engine {

// The visiting one. When a script visits a node by itself, the running scene's default camera; null without a scene.
inline const Camera* lookingCamera() {
  if (const Camera* camera = Camera::getVisitingCamera()) return camera;
  const Scene* scene = Director::getInstance()->getRunningScene();
  return scene ? scene->getDefaultCamera() : nullptr;
}

// How far in front of the camera the origin of a transform lies.
inline float viewDepth(const Camera& camera, const Mat4& transform) {
  Vec3 inView;
  camera.getViewMatrix().transformVector(transform.m[12], transform.m[13], transform.m[14], 1, &inView);
  return -inView.z;
}

}  // namespace engine
