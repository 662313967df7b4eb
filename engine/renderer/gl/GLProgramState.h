// A program together with values for its uniforms and vertex attributes. Nodes that draw with the plain program share
// one state (getOrCreate…), so that their quads go out in one draw call; a node with its own values creates its own.
#pragma once
#include <cstddef>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/foundation/math/Vec3.h"
#include "engine/renderer/gl/GLProgram.h"

namespace engine {

class Texture2D;

class GLProgramState : public Ref {
 public:
  using UniformHandler = std::function<void(GLProgram*, const GLProgram::Uniform&)>;

  static GLProgramState* create(GLProgram* program);                            // null without a program
  static GLProgramState* getOrCreateWithGLProgramName(const std::string& key);  // null when no program has that key
  static GLProgramState* getOrCreateWithGLProgram(GLProgram* program);

  GLProgramState() = default;
  ~GLProgramState() override;
  bool init(GLProgram* program);

  void setGLProgram(GLProgram* program);  // another program drops all values
  GLProgram* getGLProgram() const { return program; }

  // ---- Values: a name or location that the program does not have changes nothing ----
  std::ptrdiff_t getUniformCount() const;
  void setUniformInt(const std::string& name, int value);
  void setUniformInt(int location, int value);
  void setUniformFloat(const std::string& name, float value);
  void setUniformFloat(int location, float value);
  void setUniformVec2(const std::string& name, const Vec2& value);
  void setUniformVec2(int location, const Vec2& value);
  void setUniformVec3(const std::string& name, const Vec3& value);
  void setUniformVec3(int location, const Vec3& value);
  void setUniformVec4(const std::string& name, const Vec4& value);
  void setUniformVec4(int location, const Vec4& value);
  void setUniformMat4(const std::string& name, const Mat4& value);
  void setUniformMat4(int location, const Mat4& value);
  void setUniformHandler(const std::string& name, const UniformHandler& handler);  // sends the value itself

  // Each sampler gets a texture unit of its own, from 1 on; unit 0 is the drawn node's texture.
  void setUniformTexture(const std::string& name, Texture2D* texture);  // retained
  void setUniformTexture(int location, Texture2D* texture);
  void setUniformTexture(const std::string& name, unsigned textureName);
  void setUniformTexture(int location, unsigned textureName);

  // ---- Vertex attributes, for drawing that does not go through the renderer's quads ----
  struct VertexAttribPointer {
    GLProgram::VertexAttrib attribute;
    bool enabled;  // false until it is set
    int size;
    unsigned type;
    bool normalized;
    int stride;
    const void* pointer;                               // an offset into the vertex buffer that is bound at its use
    std::shared_ptr<const std::vector<float>> values;  // or, if not null, these
  };
  const std::vector<VertexAttribPointer>& getVertexAttribPointers() const;
  std::ptrdiff_t getVertexAttribCount() const;
  unsigned getVertexAttribsFlags() const;  // a bit for each attribute that has a pointer
  void setVertexAttribPointer(const std::string& name, int size, unsigned type, bool normalized, int stride,
                              const void* pointer);
  // The state keeps the values. Vertices that they do not reach get zeros.
  void setVertexAttribValues(const std::string& name, int size, unsigned type, bool normalized, int stride,
                             std::vector<float> values);

  // ---- Use ----
  void apply(const Mat4& modelView);  // all three
  void applyGLProgram(const Mat4& modelView);
  void applyAttributes(bool enable = true);
  void applyUniforms(std::span<const int> leftOut = {});  // locations whose values the caller sends itself

 private:
  struct Texture {
    unsigned name;
    int unit;
    RefPtr<Ref> owner;  // the Texture2D; null when it was given by name
  };
  struct UniformValue {
    GLProgram::Uniform uniform;
    std::variant<std::monostate, int, float, Vec2, Vec3, Vec4, Mat4, Texture, UniformHandler> value;
  };
  void renew() const;  // after the program was linked again: same names, new places
  UniformValue* find(const std::string& name);
  UniformValue* find(int location);
  void setTexture(UniformValue* uniform, unsigned name, Ref* owner);

  RefPtr<GLProgram> program;
  mutable unsigned linkCount = 0;  // of the program, when the lists below were made
  mutable std::vector<UniformValue> uniforms;
  mutable std::vector<VertexAttribPointer> attributes;
  int nextTextureUnit = 1;
};

}  // namespace engine
