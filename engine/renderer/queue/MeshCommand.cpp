#include "engine/renderer/queue/MeshCommand.h"

#include <algorithm>
#include <vector>

#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/DirectionLight.h"
#include "engine/scene/core/PointLight.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/core/SpotLight.h"

namespace engine {

namespace {

// What the meshes of the open batch have switched on; the end of the batch switches it off.
struct {
  bool cullFace = false, depthTest = false;
  unsigned face = 0;
} switchedOn;

// The lights of one kind as the program takes them: whole arrays, zero where there is no light.
struct LightArrays {
  std::size_t count = 0;  // lights that were found
  std::vector<Vec3> colors, positions, directions;
  std::vector<float> rangeInverses, innerCosines, outerCosines;

  void clear(int limit) {
    count = 0;
    for (auto* list : {&colors, &positions, &directions}) list->assign(std::size_t(limit), Vec3());
    for (auto* list : {&rangeInverses, &innerCosines, &outerCosines}) list->assign(std::size_t(limit), 0);
  }
  bool isFull() const { return count == colors.size(); }
};
LightArrays directional, point, spot;  // kept, so that drawing allocates nothing

Vec3 weightedColor(const BaseLight& light) {
  const Color3B& color = light.getDisplayedColor();
  float factor = light.getIntensity() / 255;
  return {float(color.r) * factor, float(color.g) * factor, float(color.b) * factor};
}

Vec3 positionInWorld(const Node& node) {
  Mat4 transform = node.getNodeToWorldTransform();
  return {transform.m[12], transform.m[13], transform.m[14]};
}

Vec3 normalized(Vec3 direction) {
  direction.normalize();
  return direction;
}

float inverse(float range) { return range == 0 ? 0 : 1 / range; }

int locationOf(const GLProgram* program, const char* name) {
  auto uniform = program->getUniform(name);
  return uniform ? uniform->location : -1;
}

void send(GLProgram* program, const char* name, const std::vector<Vec3>& values) {
  if (!values.empty()) program->setUniformLocationWith3fv(locationOf(program, name), &values[0].x, int(values.size()));
}
void send(GLProgram* program, const char* name, const std::vector<float>& values) {
  if (!values.empty()) program->setUniformLocationWith1fv(locationOf(program, name), values.data(), int(values.size()));
}

}  // namespace

MeshCommand::MeshCommand() : RenderCommand(Type::MESH) {}
MeshCommand::MeshCommand(const MeshCommand& other) = default;
MeshCommand::~MeshCommand() = default;
std::unique_ptr<RenderCommand> MeshCommand::copy() const { return std::make_unique<MeshCommand>(*this); }

void MeshCommand::init(float globalOrder, unsigned newTextureName, GLProgramState* newState, const BlendFunc& newBlend,
                       unsigned newVertexBuffer, unsigned newIndexBuffer, unsigned newPrimitive,
                       unsigned newIndexFormat, std::ptrdiff_t newIndexCount, const Mat4& newModelView) {
  start(globalOrder);
  textureName = newTextureName;
  state = newState;
  blend = newBlend;
  vertexBuffer = newVertexBuffer;
  indexBuffer = newIndexBuffer;
  primitive = newPrimitive;
  indexFormat = newIndexFormat;
  indexCount = newIndexCount;
  modelView = newModelView;
}

// ---- Drawing ----

void MeshCommand::execute() {
  beginBatch();
  drawInBatch();
  endBatch();
}

bool MeshCommand::isBatchOf(const MeshCommand& other) const {
  return state == other.state && textureName == other.textureName && blend == other.blend &&
         vertexBuffer == other.vertexBuffer && indexBuffer == other.indexBuffer;
}

void MeshCommand::beginBatch() {
  GL::bindTexture2D(textureName);
  GL::blendFunc(blend.src, blend.dst);
  GL::bindVAO(0);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  if (state) state->applyAttributes(true);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
}

void MeshCommand::drawInBatch() {
  if (!state || !vertexBuffer || !indexBuffer || indexCount <= 0) return;
  if (cullFaceEnabled && !switchedOn.cullFace) {
    glEnable(GL_CULL_FACE);
    switchedOn.cullFace = true;
  }
  if (switchedOn.face != cullFace) glCullFace(switchedOn.face = cullFace);
  if (depthTestEnabled && !switchedOn.depthTest) {
    GL::setEnabled(GL_DEPTH_TEST, true);
    switchedOn.depthTest = true;
  }

  state->setUniformVec4("u_color", displayColor);
  state->applyGLProgram(modelView);
  state->applyUniforms();
  if (matrixPalette && matrixPaletteSize > 0) {
    GLProgram* program = state->getGLProgram();
    program->setUniformLocationWith4fv(locationOf(program, "u_matrixPalette"), matrixPalette, matrixPaletteSize);
  }
  setLights();

  glDrawElements(primitive, int(indexCount), indexFormat, nullptr);
  auto renderer = Director::getInstance()->getRenderer();
  renderer->addBatchCount(1);
  renderer->addVertexCount(indexCount);
}

void MeshCommand::endBatch() {
  if (switchedOn.cullFace) glDisable(GL_CULL_FACE);
  if (switchedOn.depthTest) GL::setEnabled(GL_DEPTH_TEST, false);
  switchedOn = {};
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
  glBindBuffer(GL_ARRAY_BUFFER, 0);
}

void MeshCommand::setLights() {
  auto scene = Director::getInstance()->getRunningScene();
  if (!scene || scene->getLights().empty()) return;
  auto configuration = Configuration::getInstance();
  directional.clear(configuration->getMaxSupportDirLightInShader());
  point.clear(configuration->getMaxSupportPointLightInShader());
  spot.clear(configuration->getMaxSupportSpotLightInShader());
  Vec3 ambient;

  for (BaseLight* light : scene->getLights()) {
    if (!light->isEnabled() || !(light->getLightFlag() & lightMask)) continue;
    Vec3 color = weightedColor(*light);
    switch (light->getLightType()) {
      case LightType::DIRECTIONAL: {
        if (directional.isFull()) break;
        std::size_t i = directional.count++;
        directional.colors[i] = color;
        directional.directions[i] = normalized(static_cast<DirectionLight*>(light)->getDirectionInWorld());
        break;
      }
      case LightType::POINT: {
        if (point.isFull()) break;
        std::size_t i = point.count++;
        point.colors[i] = color;
        point.positions[i] = positionInWorld(*light);
        point.rangeInverses[i] = inverse(static_cast<PointLight*>(light)->getRange());
        break;
      }
      case LightType::SPOT: {
        if (spot.isFull()) break;
        std::size_t i = spot.count++;
        auto* cone = static_cast<SpotLight*>(light);
        spot.colors[i] = color;
        spot.positions[i] = positionInWorld(*light);
        spot.directions[i] = normalized(cone->getDirectionInWorld());
        spot.innerCosines[i] = cone->getCosInnerAngle();
        spot.outerCosines[i] = cone->getCosOuterAngle();
        spot.rangeInverses[i] = inverse(cone->getRange());
        break;
      }
      case LightType::AMBIENT:
        ambient = ambient + color;
    }
  }

  GLProgram* program = state->getGLProgram();
  if (!(state->getVertexAttribsFlags() >> VERTEX_ATTRIB_NORMAL & 1)) {  // only ambient light reaches it
    program->setUniformLocationWith4f(locationOf(program, "u_color"), displayColor.x * ambient.x,
                                      displayColor.y * ambient.y, displayColor.z * ambient.z, displayColor.w);
    return;
  }
  send(program, "u_DirLightSourceColor", directional.colors);
  send(program, "u_DirLightSourceDirection", directional.directions);
  send(program, "u_PointLightSourceColor", point.colors);
  send(program, "u_PointLightSourcePosition", point.positions);
  send(program, "u_PointLightSourceRangeInverse", point.rangeInverses);
  send(program, "u_SpotLightSourceColor", spot.colors);
  send(program, "u_SpotLightSourcePosition", spot.positions);
  send(program, "u_SpotLightSourceDirection", spot.directions);
  send(program, "u_SpotLightSourceInnerAngleCos", spot.innerCosines);
  send(program, "u_SpotLightSourceOuterAngleCos", spot.outerCosines);
  send(program, "u_SpotLightSourceRangeInverse", spot.rangeInverses);
  program->setUniformLocationWith3f(locationOf(program, "u_AmbientLightSourceColor"), ambient.x, ambient.y, ambient.z);
}

}  // namespace engine
