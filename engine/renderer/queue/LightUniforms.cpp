#include "engine/renderer/queue/LightUniforms.h"

#include "engine/director/Configuration.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/scene/core/DirectionLight.h"
#include "engine/scene/core/PointLight.h"
#include "engine/scene/core/SpotLight.h"

namespace engine {

namespace {

Vec3 weightedColor(const BaseLight& light) {
  const Color3B& color = light.getDisplayedColor();
  float factor = light.getIntensity() / 255;
  return {float(color.r) * factor, float(color.g) * factor, float(color.b) * factor};
}

Vec3 positionInWorld(const Node& node) {
  Mat4 transform = node.getNodeToWorldTransform();
  return {transform.m[12], transform.m[13], transform.m[14]};
}

float inverse(float range) { return range == 0 ? 0 : 1 / range; }

void set(GLProgram* program, int location, const Vec3& value) {
  program->setUniformLocationWith3f(location, value.x, value.y, value.z);
}
void set(GLProgram* program, int location, const std::vector<Vec3>& values) {
  if (!values.empty()) program->setUniformLocationWith3fv(location, &values[0].x, int(values.size()));
}
void set(GLProgram* program, int location, const std::vector<float>& values) {
  program->setUniformLocationWith1fv(location, values.data(), int(values.size()));
}

}  // namespace

void LightUniforms::Arrays::clear(int limit) {
  count = 0;
  for (auto* list : {&colors, &positions, &directions}) list->assign(std::size_t(limit), Vec3());
  for (auto* list : {&rangeInverses, &innerCosines, &outerCosines}) list->assign(std::size_t(limit), 0);
}

void LightUniforms::gather(const std::vector<BaseLight*>& lights, unsigned mask) {
  auto configuration = Configuration::getInstance();
  directional.clear(configuration->getMaxSupportDirLightInShader());
  point.clear(configuration->getMaxSupportPointLightInShader());
  spot.clear(configuration->getMaxSupportSpotLightInShader());
  ambient = {};
  for (const BaseLight* light : lights)
    if (light->isEnabled() && light->getLightFlag() & mask) add(*light);
}

void LightUniforms::add(const BaseLight& light) {
  const Vec3 color = weightedColor(light);
  switch (light.getLightType()) {
    case LightType::DIRECTIONAL: {
      if (directional.isFull()) break;
      std::size_t i = directional.count++;
      directional.colors[i] = color;
      directional.directions[i] = static_cast<const DirectionLight&>(light).getDirectionInWorld().getNormalized();
      break;
    }
    case LightType::POINT: {
      if (point.isFull()) break;
      std::size_t i = point.count++;
      point.colors[i] = color;
      point.positions[i] = positionInWorld(light);
      point.rangeInverses[i] = inverse(static_cast<const PointLight&>(light).getRange());
      break;
    }
    case LightType::SPOT: {
      if (spot.isFull()) break;
      std::size_t i = spot.count++;
      const auto& cone = static_cast<const SpotLight&>(light);
      spot.colors[i] = color;
      spot.positions[i] = positionInWorld(light);
      spot.directions[i] = cone.getDirectionInWorld().getNormalized();
      spot.innerCosines[i] = cone.getCosInnerAngle();
      spot.outerCosines[i] = cone.getCosOuterAngle();
      spot.rangeInverses[i] = inverse(cone.getRange());
      break;
    }
    case LightType::AMBIENT:
      ambient += color;
  }
}

void LightUniforms::send(GLProgram* program, std::vector<int>& locations) const {
  const auto send = [&](const char* name, const auto& value) {
    const GLProgram::Uniform* uniform = program->getUniform(name);
    if (!uniform) return;
    set(program, uniform->location, value);
    locations.push_back(uniform->location);
  };
  send("u_DirLightSourceColor", directional.colors);
  send("u_DirLightSourceDirection", directional.directions);
  send("u_PointLightSourceColor", point.colors);
  send("u_PointLightSourcePosition", point.positions);
  send("u_PointLightSourceRangeInverse", point.rangeInverses);
  send("u_SpotLightSourceColor", spot.colors);
  send("u_SpotLightSourcePosition", spot.positions);
  send("u_SpotLightSourceDirection", spot.directions);
  send("u_SpotLightSourceInnerAngleCos", spot.innerCosines);
  send("u_SpotLightSourceOuterAngleCos", spot.outerCosines);
  send("u_SpotLightSourceRangeInverse", spot.rangeInverses);
  send("u_AmbientLightSourceColor", ambient);
}

}  // namespace engine
