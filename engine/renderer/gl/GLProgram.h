// One linked shader program. Sources may use the engine's uniforms (CC_MVPMatrix, CC_Texture0, CC_Time …) without
// declaring them. Values that a uniform has already are not sent again.
// Programs come from GLProgramCache by name; nodes use them through a GLProgramState, which holds values for them.
#pragma once
#include <cstddef>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/Ref.h"

namespace engine {

struct Mat4;

class GLProgram : public Ref {
 public:
  struct Uniform {
    int location;
    int size;
    unsigned type;
    std::string name;  // an array has its plain name, without [0]
  };
  struct VertexAttrib {
    unsigned index;
    int size;
    unsigned type;
    std::string name;
  };

  // Null, and the compiler's text in the log, when a source does not compile or the two do not fit together.
  static GLProgram* createWithByteArrays(const std::string& vertexSource, const std::string& fragmentSource);
  static GLProgram* createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile);

  GLProgram() = default;
  ~GLProgram() override;

  // ---- Building: initialise, bind attributes of your own, link, update the uniforms ----
  bool initWithByteArrays(const char* vertexSource, const char* fragmentSource);  // a null source leaves its shader out
  bool initWithFilenames(const std::string& vertexFile, const std::string& fragmentFile);
  void bindAttribLocation(const std::string& name, unsigned index);
  bool link();
  void updateUniforms();
  void reset();  // forgets the GL objects without deleting them, for building anew after their context was lost
  unsigned getLinkCount() const { return linkCount; }  // whoever keeps locations renews them when this changes
  std::string getVertexShaderLog() const;              // both are empty once the program is linked
  std::string getFragmentShaderLog() const;

  // ---- The engine's own programs, of which it is known where they draw; one that is linked anew is none of them ----
  void markAsBuiltin() { builtinLink = linkCount; }
  bool isBuiltin() const { return linkCount && builtinLink == linkCount; }
  bool placesByModelView() const { return isBuiltin() && builtins[MVP_MATRIX] >= 0; }

  // ---- Use ----
  void use();
  void setUniformsForBuiltins();  // with the director's model-view matrix
  void setUniformsForBuiltins(const Mat4& modelView);
  // CC_MVPMatrix is made of `placing` instead: the identity for vertices that modelView has moved already.
  void setUniformsForBuiltins(const Mat4& modelView, const Mat4& placing);
  bool asksForModelView() const { return builtins[MV_MATRIX] >= 0 || builtins[NORMAL_MATRIX] >= 0; }
  bool asksForTexture() const { return hasSampler; }  // who draws without one then binds the texture cache's white one

  // ---- What the program asks for ----
  unsigned getProgram() const { return program; }
  // Without the engine's own.
  const std::map<std::string, Uniform, std::less<>>& getUniforms() const { return uniforms; }
  const std::map<std::string, VertexAttrib, std::less<>>& getVertexAttribs() const { return attributes; }
  const Uniform* getUniform(std::string_view name) const;
  const VertexAttrib* getVertexAttrib(std::string_view name) const;
  int getAttribLocation(const std::string& name) const;
  int getUniformLocation(const std::string& name) const;  // asks GL: not in every frame
  int getUniformLocationForName(const char* name) const { return name ? getUniformLocation(name) : -1; }

  // ---- Uniform values: location -1 is ignored; a value that must be sent makes the program current ----
  void setUniformLocationWith1i(int location, int value);
  void setUniformLocationWith2iv(int location, const int* values, int count);
  void setUniformLocationWith3iv(int location, const int* values, int count);
  void setUniformLocationWith4iv(int location, const int* values, int count);
  void setUniformLocationWith1f(int location, float x);
  void setUniformLocationWith2f(int location, float x, float y);
  void setUniformLocationWith3f(int location, float x, float y, float z);
  void setUniformLocationWith4f(int location, float x, float y, float z, float w);
  void setUniformLocationWith1fv(int location, const float* values, int count);
  void setUniformLocationWith3fv(int location, const float* values, int count);
  void setUniformLocationWith4fv(int location, const float* values, int count);
  void setUniformLocationWithMatrix2fv(int location, const float* values, int count);
  void setUniformLocationWithMatrix3fv(int location, const float* values, int count);
  void setUniformLocationWithMatrix4fv(int location, const float* values, int count);
  static void forgetSentValues();  // of all programs, after somebody else set uniforms or linked a program

 private:
  enum Builtin {
    AMBIENT_COLOR,
    P_MATRIX,
    MV_MATRIX,
    MVP_MATRIX,
    NORMAL_MATRIX,
    TIME,
    SIN_TIME,
    COS_TIME,
    RANDOM01,
    TEXTURE0,
    TEXTURE1,
    TEXTURE2,
    TEXTURE3,
    BUILTIN_COUNT
  };
  bool compile(unsigned& shader, unsigned type, const char* source);
  void deleteShaders();
  void parseVertexAttribs();
  void parseUniforms();
  bool mustSend(int location, const void* value, std::size_t size);  // and makes the program current if so

  // Held: what a game in C++ keeps for its next play must stay valid then. Nodes and textures hold their program.
  std::shared_ptr<void> context;
  unsigned program = 0;
  unsigned vertexShader = 0, fragmentShader = 0;  // 0 once linked
  unsigned linkCount = 0;
  unsigned builtinLink = 0;  // linkCount when the cache had built it
  int builtins[BUILTIN_COUNT] = {-1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1};
  bool hasSampler = false;  // CC_Texture0 or one of its own, which shows the same until it is set
  std::map<std::string, Uniform, std::less<>> uniforms;
  std::map<std::string, VertexAttrib, std::less<>> attributes;
  std::unordered_map<int, std::vector<unsigned char>> sent;  // the last value of each location
  static unsigned timesForgotten;
  unsigned sentSince = 0;  // timesForgotten then; older values are worth nothing
};

}  // namespace engine
