// A view of the scene that the camera is in: a projection, and the camera node's own place and turn. Nodes whose camera
// mask shares a bit with the camera's flag are drawn by it. Every scene has a default camera (flag 1), drawn last.
#pragma once
#include <utility>

#include "engine/scene/core/Node.h"

namespace engine {

class Camera : public Node {
 public:
  enum class Type { PERSPECTIVE = 1, ORTHOGRAPHIC = 2 };

  static Camera* create();  // shows the window as the director's projection does
  static Camera* createPerspective(float fieldOfViewDegrees, float aspectRatio, float nearPlane, float farPlane);
  static Camera* createOrthographic(float zoomX, float zoomY, float nearPlane, float farPlane);
  ~Camera() override;

  Type getType() const { return cameraType; }
  const Mat4& getProjectionMatrix() const { return projection; }
  const Mat4& getViewMatrix() const;
  const Mat4& getViewProjectionMatrix() const;
  virtual void lookAt(const Vec3& target, const Vec3& up);
  // From a point of the view (origin at the top left; z from 0 at the near plane to 1 at the far one) to the world.
  void unproject(const Size& viewport, const Vec3* source, Vec3* destination) const;

  unsigned short getCameraFlag() const { return cameraFlag; }
  void setCameraFlag(unsigned short flag) { cameraFlag = flag; }

  static Camera* getVisitingCamera() { return visitingCamera; }  // null while no scene is rendering
  // Visits a node that has no parent, whose camera mask would reach it: it shows whatever its own one says.
  static void visitUnmasked(Node* node, Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags);
  // Whether what lies outside the window can't be seen now: only while a default camera visits that still stands where
  // initDefault() put it.
  static bool cullsByWindow() { return windowCulls; }
  // Drawing into a texture of another size switches it off meanwhile. Returns what it was.
  static bool setCullsByWindow(bool culls) { return std::exchange(windowCulls, culls); }

  bool initDefault();  // again at each change of the director's projection
  void setScene(Scene* scene);
  void setPosition3D(const Vec3& position) override;
  void onEnter() override;
  void onExit() override;

 private:
  friend class Scene;
  static inline Camera* visitingCamera = nullptr;
  static inline bool windowCulls = false;

  Scene* scene = nullptr;  // whose list of cameras holds it
  Type cameraType = Type::PERSPECTIVE;
  unsigned short cameraFlag = 1;
  Mat4 projection;
  mutable Mat4 view, viewInv, viewProjection;
  mutable bool viewProjectionDirty = true;
  Mat4 defaultPlace;  // in its parent, as initDefault() left it; never the place of another camera
};

}  // namespace engine
