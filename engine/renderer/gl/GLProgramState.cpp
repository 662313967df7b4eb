/*
 * Keeps the uniform and attribute values for one program and sends them to GL at drawing. The
 * setters only store: each looks its entry up by name or location and changes nothing when there
 * is none. apply then puts the program in use, points the enabled attributes at their data and
 * sends the uniforms. Both lists mirror what the program declares; renew rebuilds them when its
 * link count has changed, so whoever reads or changes them calls it first, directly or through
 * another function.
 */
#include "engine/renderer/gl/GLProgramState.h"

#include <algorithm>
#include <utility>

#include "engine/foundation/base/Overloaded.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLProgramStateCache.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

GLProgramState* GLProgramState::create(GLProgram* program) { return make<GLProgramState>(program); }

GLProgramState* GLProgramState::getOrCreateWithGLProgramName(const std::string& key) {
  // An unknown key gives a null program, which the next function turns into a null state.
  return getOrCreateWithGLProgram(GLProgramCache::getInstance()->getGLProgram(key));
}

GLProgramState* GLProgramState::getOrCreateWithGLProgram(GLProgram* program) {
  return program ? GLProgramStateCache::getInstance()->getGLProgramState(program) : nullptr;
}

GLProgramState::~GLProgramState() = default;

bool GLProgramState::init(GLProgram* newProgram) {
  if (!newProgram) return false;
  program = newProgram;
  // setGLProgram comes here with a state that has values already. If they stayed, renew would
  // carry over those whose names and types the two programs share.
  uniforms.clear();
  attributes.clear();
  nextTextureUnit = 1;
  // Any count but the current one makes renew build the lists. A count of 1 gives 0 here; 0 wraps
  // to the largest unsigned number, which differs as well.
  linkCount = program->getLinkCount() - 1;
  renew();
  return true;
}

void GLProgramState::setGLProgram(GLProgram* newProgram) {
  if (newProgram && newProgram != program) init(newProgram);
}

// The const getters need this too, hence the mutable lists. A pointer from find or a reference to
// the attributes points into them, so it must not be kept across a new link.
void GLProgramState::renew() const {
  if (!program || linkCount == program->getLinkCount()) return;
  linkCount = program->getLinkCount();
  auto oldUniforms = std::exchange(uniforms, {});
  // A value survives only if name and type are the same: that of a float which is now a vec2 is
  // dropped. A texture moves together with its unit, so nextTextureUnit can go on from where it
  // was.
  for (auto& [name, uniform] : program->getUniforms()) {
    uniforms.push_back({uniform, {}});
    for (auto& old : oldUniforms)
      if (old.uniform.name == name && old.uniform.type == uniform.type) uniforms.back().value = std::move(old.value);
  }
  auto oldAttributes = std::exchange(attributes, {});
  for (auto& [name, attribute] : program->getVertexAttribs()) {
    VertexAttribPointer value = {};
    for (auto& old : oldAttributes)
      if (old.attribute.name == name) value = old;
    // The copied entry still has the old place. If the attribute moved from index 0 to 2, its
    // settings stay but must go to 2.
    value.attribute = attribute;
    attributes.push_back(value);
  }
}

// ---- Values ----

std::ptrdiff_t GLProgramState::getUniformCount() const {
  renew();
  return std::ptrdiff_t(uniforms.size());
}

GLProgramState::UniformValue* GLProgramState::find(const std::string& name) {
  renew();
  for (auto& uniform : uniforms)
    if (uniform.uniform.name == name) return &uniform;
  return nullptr;
}

GLProgramState::UniformValue* GLProgramState::find(int location) {
  renew();
  for (auto& uniform : uniforms)
    if (uniform.uniform.location == location) return &uniform;
  return nullptr;
}

// The value keeps the type of the setter, whatever the program declares; applyUniforms converts
// it. The last setter wins: an int in place of a texture also lets go of the texture, and a later
// texture takes a new unit.
void GLProgramState::setUniformInt(const std::string& name, int value) {
  if (auto uniform = find(name)) uniform->value = value;
}
void GLProgramState::setUniformInt(int location, int value) {
  if (auto uniform = find(location)) uniform->value = value;
}
void GLProgramState::setUniformFloat(const std::string& name, float value) {
  if (auto uniform = find(name)) uniform->value = value;
}
void GLProgramState::setUniformFloat(int location, float value) {
  if (auto uniform = find(location)) uniform->value = value;
}
void GLProgramState::setUniformVec2(const std::string& name, const Vec2& value) {
  if (auto uniform = find(name)) uniform->value = value;
}
void GLProgramState::setUniformVec2(int location, const Vec2& value) {
  if (auto uniform = find(location)) uniform->value = value;
}
void GLProgramState::setUniformVec3(const std::string& name, const Vec3& value) {
  if (auto uniform = find(name)) uniform->value = value;
}
void GLProgramState::setUniformVec3(int location, const Vec3& value) {
  if (auto uniform = find(location)) uniform->value = value;
}
void GLProgramState::setUniformVec4(const std::string& name, const Vec4& value) {
  if (auto uniform = find(name)) uniform->value = value;
}
void GLProgramState::setUniformVec4(int location, const Vec4& value) {
  if (auto uniform = find(location)) uniform->value = value;
}
void GLProgramState::setUniformMat4(const std::string& name, const Mat4& value) {
  if (auto uniform = find(name)) uniform->value = value;
}
void GLProgramState::setUniformMat4(int location, const Mat4& value) {
  if (auto uniform = find(location)) uniform->value = value;
}
// An empty handler is a value too: applyUniforms then sends nothing for this uniform, not even
// zeros.
void GLProgramState::setUniformHandler(const std::string& name, const UniformHandler& handler) {
  if (auto uniform = find(name)) uniform->value = handler;
}

void GLProgramState::setUniformTexture(const std::string& name, Texture2D* texture) {
  setTexture(find(name), 0, texture);
}
void GLProgramState::setUniformTexture(int location, Texture2D* texture) { setTexture(find(location), 0, texture); }
void GLProgramState::setUniformTexture(const std::string& name, unsigned textureName) {
  setTexture(find(name), textureName, nullptr);
}
void GLProgramState::setUniformTexture(int location, unsigned textureName) {
  setTexture(find(location), textureName, nullptr);
}

void GLProgramState::setTexture(UniformValue* uniform, unsigned name, Ref* owner) {
  if (!uniform || uniform->uniform.type != GL_SAMPLER_2D) return;
  auto old = std::get_if<Texture>(&uniform->value);
  // Units 1 to 15 are given out one after the other, and a request for a sixteenth is refused. A
  // sampler that holds a texture keeps its unit, so it can be changed even when none is left.
  if (!old && nextTextureUnit > 15)
    return log("GLProgramState: no texture unit is left for %s", uniform->uniform.name.c_str());
  int unit = old ? old->unit : nextTextureUnit++;
  uniform->value = Texture{name, unit, owner};
}

// ---- Vertex attributes ----

std::ptrdiff_t GLProgramState::getVertexAttribCount() const {
  renew();
  return std::ptrdiff_t(attributes.size());
}

unsigned GLProgramState::getVertexAttribsFlags() const {
  renew();
  // Attributes that are set at indices 0 and 2 give 1 | 4 = 5.
  unsigned flags = 0;
  for (auto& attribute : attributes)
    if (attribute.enabled) flags |= 1u << attribute.attribute.index;
  return flags;
}

void GLProgramState::setVertexAttribPointer(const std::string& name, int size, unsigned type, bool normalized,
                                            int stride, const void* pointer) {
  renew();
  for (auto& attribute : attributes)
    if (attribute.attribute.name == name)
      attribute = {attribute.attribute, true, size, type, normalized, stride, pointer, nullptr};
}

void GLProgramState::setVertexAttribValues(const std::string& name, int size, unsigned type, bool normalized,
                                           int stride, std::vector<float> values) {
  // Who draws counts vertices and not values: there are enough for all that 16-bit indices reach.
  const int widest = 4, furthest = std::clamp(stride, 0, 2048) / int(sizeof(float)) + widest;
  // A stride of 20 bytes counts as 20 / 4 + 4 = 9 floats a vertex, so the array grows to at least
  // 9 * 65536 = 589824 floats. A stride of 0 leaves four a vertex, enough for tightly packed
  // vectors.
  values.resize(std::max(values.size(), std::size_t(furthest) * 65536));
  // This must come before the array is stored, since it sets values to null.
  setVertexAttribPointer(name, size, type, normalized, stride, nullptr);
  auto kept = std::make_shared<const std::vector<float>>(std::move(values));
  for (auto& attribute : attributes)
    if (attribute.attribute.name == name) attribute.values = kept;
}

const std::vector<GLProgramState::VertexAttribPointer>& GLProgramState::getVertexAttribPointers() const {
  renew();
  return attributes;
}

// ---- Use ----

void GLProgramState::apply(const Mat4& modelView) {
  applyGLProgram(modelView);
  applyAttributes(true);
  applyUniforms();
}

void GLProgramState::applyGLProgram(const Mat4& modelView) {
  if (!program) return;
  program->use();
  program->setUniformsForBuiltins(modelView);
}

void GLProgramState::applyAttributes(bool enable) {
  unsigned flags = getVertexAttribsFlags();
  // When no attribute is set, GL is left alone, and what the caller enabled stays enabled.
  if (!flags) return;
  if (enable) GL::enableVertexAttribs(flags);
  // Offsets come first, while their buffer is bound.
  for (bool values : {false, true})
    for (auto& attribute : attributes) {
      if (!attribute.enabled || bool(attribute.values) != values) continue;
      // With no buffer bound, GL takes the pointer as an address in memory, which the kept values
      // need. No array buffer is bound after that, so whoever needs one binds it again.
      if (values) glBindBuffer(GL_ARRAY_BUFFER, 0);
      glVertexAttribPointer(attribute.attribute.index, attribute.size, attribute.type, attribute.normalized,
                            attribute.stride, values ? attribute.values->data() : attribute.pointer);
    }
}

namespace {

// As the type that the program declares, whatever was given: a vector for a shorter one, or a whole number.
void send(GLProgram* program, const GLProgram::Uniform& uniform, float x = 0, float y = 0, float z = 0, float w = 0) {
  // A float of 1 reaches a vec4 as (1, 0, 0, 0), and a Vec4 sent to a vec2 loses z and w. Types
  // that are not listed get nothing.
  switch (uniform.type) {
    case GL_INT:
    case GL_BOOL:
    case GL_SAMPLER_2D:
      return program->setUniformLocationWith1i(uniform.location, toInt(x));
    case GL_FLOAT:
      return program->setUniformLocationWith1f(uniform.location, x);
    case GL_FLOAT_VEC2:
      return program->setUniformLocationWith2f(uniform.location, x, y);
    case GL_FLOAT_VEC3:
      return program->setUniformLocationWith3f(uniform.location, x, y, z);
    case GL_FLOAT_VEC4:
      return program->setUniformLocationWith4f(uniform.location, x, y, z, w);
    case GL_FLOAT_MAT4: {
      // The other twelve floats are zeros, so a matrix without a value is sent as all zeros.
      const float matrix[16] = {x, y, z, w};
      return program->setUniformLocationWithMatrix4fv(uniform.location, matrix, 1);
    }
  }
}

}  // namespace

void GLProgramState::applyUniforms(std::span<const int> leftOut) {
  renew();
  for (auto& [uniform, value] : uniforms) {
    // This comes before the visit, so that a location without a value is skipped too and no zeros
    // replace what the caller sends.
    if (std::ranges::find(leftOut, uniform.location) != leftOut.end()) continue;
    std::visit(Overloaded{
                   // A program is shared: what this state leaves out must not keep the value of the state that drew
                   // before. A sampler then shows the drawn node's own texture.
                   [&](std::monostate) { send(program, uniform); },
                   [&](int number) {
                     // As a float, 16777217 would arrive as 16777216.
                     bool whole = uniform.type == GL_INT;  // of more digits than a float has
                     whole ? program->setUniformLocationWith1i(uniform.location, number)
                           : send(program, uniform, float(number));
                   },
                   [&](float number) { send(program, uniform, number); },
                   [&](const Vec2& v) { send(program, uniform, v.x, v.y); },
                   [&](const Vec3& v) { send(program, uniform, v.x, v.y, v.z); },
                   [&](const Vec4& v) { send(program, uniform, v.x, v.y, v.z, v.w); },
                   [&](const Mat4& matrix) {
                     if (uniform.type == GL_FLOAT_MAT4)
                       program->setUniformLocationWithMatrix4fv(uniform.location, matrix.m, 1);
                   },
                   [&](const Texture& texture) {
                     // A sampler is told the number of its unit, not the texture's name. A null
                     // texture was stored with name 0 and no owner, so 0 is bound to the unit.
                     program->setUniformLocationWith1i(uniform.location, texture.unit);
                     // A texture that is loaded again has another name.
                     auto* owner = static_cast<Texture2D*>(texture.owner.get());
                     GL::bindTexture2DN(unsigned(texture.unit), owner ? owner->getName() : texture.name);
                   },
                   [&](UniformHandler handler) {  // a copy: it may set this very uniform
                     if (handler) handler(program, uniform);
                   },
               },
               value);
  }
}

}  // namespace engine
