// Lights for 3D meshes. A light counts while it is in a running scene; its colour, place and direction are those of its
// node. A mesh is lit by the lights whose flag shares a bit with its light mask.
#pragma once
#include "engine/scene/core/Node.h"

namespace engine {

enum class LightType { DIRECTIONAL, POINT, SPOT, AMBIENT };

class BaseLight : public Node {
 public:
  ~BaseLight() override;
  virtual LightType getLightType() const = 0;
  float getIntensity() const { return intensity; }
  void setIntensity(float value) { intensity = value; }
  unsigned getLightFlag() const { return lightFlag; }
  void setLightFlag(unsigned flag) { lightFlag = flag; }
  bool isEnabled() const { return enabled; }
  void setEnabled(bool value) { enabled = value; }

  void setScene(Scene* scene);
  void onEnter() override;
  void onExit() override;

 protected:
  void setRotationFromDirection(const Vec3& direction);
  static Vec3 directionOf(const Mat4& transform);  // where a light with that transform shines

 private:
  Scene* scene = nullptr;  // whose list of lights holds it
  float intensity = 1;
  unsigned lightFlag = 1;
  bool enabled = true;
};

}  // namespace engine
