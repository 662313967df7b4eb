// The table `gl`: OpenGL ES 2 for scripts, a function for each of GL's. Names that scripts wrap into functions of their
// own begin with an underscore. What GLStateCache and GLProgram remember of GL stays true, and every array is as long
// as GL reads or writes it, whatever count a script gives.
#include <algorithm>
#include <string_view>

#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/host/ScriptVertices.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Turns script calls on `gl` into GL calls, through rows that pair a script name with a function
// or a small wrapper. Conv reads array arguments into Numbers, which the wrappers pad to the
// length GL will read before they pass the pointer on. Calls that change what GLStateCache or
// GLProgram remembers go through GL:: functions or are followed by one that forgets the old
// values. Buffers, attribute pointers and draws go to the one ScriptVertices instance, which is
// fetched anew at each use because bindGL destroys it for a new Lua state.
ScriptVertices& vertices() { return *ScriptVertices::getInstance(); }

// ---- Tables of numbers ----

// A table whose count is the argument before it. What it lacks is 0.
template <class T>
struct Numbers : std::vector<T> {
  // Pads with zeros up to count and gives the data, while a longer table or a negative count
  // changes nothing. The pointer holds only as long as this object lives and is not resized. If 6
  // numbers are needed and the table has 4, two zeros are added.
  const T* atLeast(std::int64_t count) {
    // The limit is divided by the element size, so that no product of a huge count can overflow.
    // It stands before resize, so such a count throws instead of allocating.
    if (count > ScriptVertices::mostBytes / std::int64_t(sizeof(T))) throw std::runtime_error("this needs too many");
    if (count > std::ssize(*this)) this->resize(std::size_t(count));
    return this->data();
  }
};
// A type of its own, so that Conv can let nil through here while other Numbers arguments refuse
// it.
struct Indices : Numbers<unsigned> {};  // or nil

}  // namespace

template <class T>
struct Conv<Numbers<T>> {
  static bool read(lua_State* L, int index, Numbers<T>& to) {
    if (!lua_istable(L, index)) return false;
    // The count is taken from the stack slot right before the table, so a bound function must keep
    // an integer parameter directly ahead of its Numbers or Indices. lua_tonumber gives 0 for what
    // is no number.
    const int count = toInt(lua_tonumber(L, index - 1));
    // Scripts may pass any count, so it is bounded before toNumbers gets it.
    if (count > Table::most) throw std::runtime_error("no table holds so many numbers");
    static_cast<std::vector<T>&>(to) = toNumbers<T>({L, index}, count);
    return true;
  }
};
template <>
struct Conv<Indices> {
  // Nil counts as read and leaves `to` as it was, which is empty for a new one.
  static bool read(lua_State* L, int index, Indices& to) {
    return lua_isnil(L, index) || Conv<Numbers<unsigned>>::read(L, index, to);
  }
};

namespace {

// At most: rows may begin at every 8th byte only, and what is no format has the size of the largest.
std::int64_t pictureBytes(int width, int height, unsigned format, unsigned type) {
  const int components = format == GL_ALPHA || format == GL_LUMINANCE || format == GL_DEPTH_COMPONENT ? 1
                         : format == GL_LUMINANCE_ALPHA                                               ? 2
                         : format == GL_RGB                                                           ? 3
                                                                                                      : 4;
  // Four bytes per component is an upper bound for the other types: a packed type such as
  // GL_UNSIGNED_SHORT_5_6_5 needs 2 for a whole pixel. The product is made in 64 bits, since a
  // large width would overflow an int.
  const std::int64_t row = std::int64_t(std::max(width, 0)) * components * (type == GL_UNSIGNED_BYTE ? 1 : 4);
  // Compared as double because row can reach about 2^35 and height 2^31, whose product no longer
  // fits 64 bits. Past this check the integer product below cannot overflow.
  const double all = double(row + 7) * std::max(height, 0);
  if (all > double(ScriptVertices::mostBytes)) throw std::runtime_error("the picture is too large");
  // Rounds each row up to 8 bytes, the largest alignment GL allows, so the size is enough whatever
  // pixelStorei has set. An RGB picture of 3 x 2 in bytes has rows of 9, rounded to 16, and takes
  // 32.
  return (row + 7) / 8 * 8 * std::max(height, 0);
}

// ---- Wrappers ----

template <auto F, void (*After)()>
struct Then;  // calls F, then After
// The specialization takes F's parameter list apart, so that `call` has the same parameters as F
// and the binding can work from them. It fits only functions that return void.
template <class... A, void (*F)(A...), void (*After)()>
struct Then<F, After> {
  static void call(A... a) {
    F(a...);
    After();
  }
};

// The flag is a template argument, so `enable` and `disable` each become a function that takes
// just the capability.
template <bool enabled>
void setEnabled(unsigned capability) {
  GL::setEnabled(capability, enabled);
  GL::forgetMaterial();  // it may have been blending
}
// Packs four script arguments into the one box that GL::scissor and GL::viewport take.
template <auto F>
void withBox(int x, int y, int width, int height) {
  F({x, y, width, height});
}

// GLboolean is an unsigned char, so without this conversion the rows would answer with an integer
// type instead of a bool.
template <auto F>
bool asks(unsigned name) {
  return F(name);
}
// The glGen functions write names through a pointer; this asks for one and returns it. The answer
// is 0 if GL writes nothing.
template <auto F>
unsigned makes() {
  unsigned name = 0;
  F(1, &name);
  return name;
}
// As makes, but with a number parameter that goes unused. The rows for framebuffers and
// renderbuffers have it, the one for textures does not.
template <auto F>
unsigned makesFor(double) {
  return makes<F>();
}

// The script's count is in elements of the uniform, not in numbers, hence the factor: uniform4fv
// with count 3 needs 12 numbers. The unnamed int is the table's length, which Conv has already
// used.
template <auto F, class T, int components>
void uniforms(int location, int count, int, Numbers<T> values) {
  F(location, count, values.atLeast(std::int64_t(count) * components));
  // GLProgram remembers the values it sent, and this upload went past it.
  GLProgram::forgetSentValues();
}
// Uploads one matrix, so size is its number of floats: 4, 9 or 16. Flag is the type in which
// transpose is read, which is bool for uniformMatrix4fv and GLboolean for the other two.
template <auto F, class Flag, int size>
void matrix(int location, Flag transpose, int, Numbers<float> values) {
  F(location, 1, transpose, values.atLeast(size));
  GLProgram::forgetSentValues();
}
// The length comes from the function and not from the script: vertexAttrib3fv with a table of 2
// numbers gets 0 as the third.
template <auto F, int components>
void attribute(unsigned index, int, Numbers<float> values) {
  F(index, values.atLeast(components));
}

// Asks for the length first and then fetches the text into a buffer of that size. GL's length
// includes the closing zero byte but written does not, so the last resize cuts it off: a log of 5
// characters has length 6 and written 5.
template <auto GetLength, auto Get, unsigned Length>
std::string text(unsigned object) {
  int length = 0;
  GetLength(object, Length, &length);
  std::string result(std::size_t(std::max(length, 0)), '\0');
  int written = 0;
  // Without text Get is skipped, written stays 0 and the answer is an empty string.
  if (length > 0) Get(object, length, &written, result.data());
  result.resize(std::size_t(written));
  return result;
}
template <auto Get>
int parameter(unsigned object, unsigned name) {
  // There is room for queries that write several values, of which scripts get the first. The zeros
  // are the answer when GL refuses the object or the name.
  int values[16] = {};
  Get(object, name, values);
  return values[0];
}

// ---- What programs have ----

template <auto Get, unsigned LongestName>
std::tuple<int, unsigned, std::string> active(unsigned program, unsigned index) {
  // GL leaves its outputs alone on an error, so an index out of range answers with size -1, type
  // ~0u and an empty name.
  int length = 0, written = 0, size = -1;
  unsigned type = ~0u;
  glGetProgramiv(program, LongestName, &length);
  // The longest name counts its closing zero and is 0 when the program has no such variables. One
  // byte at least keeps the buffer size given to GL positive.
  std::string name(std::size_t(std::max(length, 1)), '\0');
  Get(program, index, int(name.size()), &written, &size, &type, name.data());
  name.resize(std::size_t(written));
  return {size, type, name};
}

// The list is sized by GL's own count, and a program without shaders gives an empty list without
// the second call.
std::vector<unsigned> attachedShaders(unsigned program) {
  int count = 0;
  glGetProgramiv(program, GL_ATTACHED_SHADERS, &count);
  std::vector<unsigned> shaders(std::size_t(std::max(count, 0)));
  if (count > 0) glGetAttachedShaders(program, count, &count, shaders.data());
  return shaders;
}

// GL has no query from a location to its uniform, so this walks the active uniforms and asks for
// the location of each until one matches. With large arrays that means many GL calls.
unsigned uniformType(unsigned program, int location) {  // 0 for no uniform; each element of an array has a location
  int count = 0;
  glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
  for (int i = 0; i < count; ++i) {
    auto [size, type, name] = active<&glGetActiveUniform, GL_ACTIVE_UNIFORM_MAX_LENGTH>(program, unsigned(i));
    // Covers single uniforms and also the first element of an array, whose name GL gives with [0]
    // at the end.
    if (glGetUniformLocation(program, name.c_str()) == location) return type;
    // Makes room for the other indices: `lights[0]` of size 3 becomes `lights`, and the loop then
    // asks for `lights[1]` and `lights[2]`.
    if (name.ends_with("[0]")) name.resize(name.size() - 3);
    for (int k = 1; k < size; ++k)
      if (glGetUniformLocation(program, (name + '[' + std::to_string(k) + ']').c_str()) == location) return type;
  }
  return 0;
}

// glGetUniform writes as many values as the uniform's type has and is told no buffer size, so the
// type must be found before the buffer is made.
std::vector<float> uniform(unsigned program, int location) {
  constexpr struct {
    unsigned type;
    std::size_t size;
  } kinds[] = {{GL_FLOAT, 1},      {GL_FLOAT_VEC2, 2}, {GL_FLOAT_VEC3, 3}, {GL_FLOAT_VEC4, 4},
               {GL_FLOAT_MAT2, 4}, {GL_FLOAT_MAT3, 9}, {GL_FLOAT_MAT4, 16}};
  // GL answers -1 for names without a location, which built-in uniforms among the active ones also
  // have. Without this check, -1 could match one of those.
  const unsigned type = location < 0 ? 0 : uniformType(program, location);
  if (type == GL_INT || type == GL_INT_VEC2 || type == GL_INT_VEC3 || type == GL_INT_VEC4) {
    // GL writes all components of an ivec4, so four are needed although one is returned.
    int values[4] = {};  // of which scripts get the first
    glGetUniformiv(program, location, values);
    return {float(values[0])};
  }
  for (const auto& kind : kinds) {
    if (kind.type != type) continue;
    std::vector<float> values(kind.size);
    glGetUniformfv(program, location, values.data());
    return values;
  }
  // Samplers, booleans and locations without a uniform end here. The 2 is the place of location
  // among the arguments.
  throw WrongArgument{2};
}

std::vector<std::string> extensions() {
  // glGetString answers null on an error, and the list is then empty.
  const auto all = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  std::vector<std::string> names;
  for (std::string_view rest = all ? all : ""; !rest.empty();) {
    // When no separator is left, npos is cut to the length, so the remainder becomes the last
    // name. Doubled separators give an end of 0, which adds no name.
    const std::size_t end = std::min(rest.find_first_of(" ,"), rest.size());
    if (end) names.emplace_back(rest.substr(0, end));
    // Drops the name and its separator, but no more than there is, as remove_prefix must not go
    // past the end.
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return names;
}

// ---- Pictures ----

void texImage2D(unsigned target, int level, int internalFormat, int width, int height, int border, unsigned format,
                unsigned type, int, Numbers<std::uint8_t> values) {
  // What the table lacks is sent as zeros: an RGBA picture of 2 x 2 in bytes needs 16, so a table
  // of 12 gets 4 more.
  const void* pixels = values.atLeast(pictureBytes(width, height, format, type));
  glTexImage2D(target, level, internalFormat, width, height, border, format, type, pixels);
}
void texSubImage2D(unsigned target, int level, int x, int y, int width, int height, unsigned format, unsigned type,
                   int) {  // there is no table for the pixels: they are cleared
  const std::vector<std::uint8_t> pixels(std::size_t(pictureBytes(width, height, format, type)));
  glTexSubImage2D(target, level, x, y, width, height, format, type, pixels.data());
}
void compressedTexImage2D(unsigned target, int level, unsigned internalFormat, int width, int height, int border,
                          int bytes, int, Numbers<float> values) {
  // The data is passed in floats of 4 bytes, so the byte count is divided by 4 and rounded up: 10
  // bytes need 3 floats.
  const void* pixels = values.atLeast((std::int64_t(bytes) + 3) / 4);
  glCompressedTexImage2D(target, level, internalFormat, width, height, border, bytes, pixels);
}
void compressedTexSubImage2D(unsigned target, int level, int x, int y, int width, int height, unsigned format,
                             int bytes, int, Numbers<float> values) {
  const void* pixels = values.atLeast((std::int64_t(bytes) + 3) / 4);
  glCompressedTexSubImage2D(target, level, x, y, width, height, format, bytes, pixels);
}
std::vector<std::uint8_t> readPixels(int x, int y, int width, int height, unsigned format, unsigned type, int count) {
  if (count > Table::most) throw std::runtime_error("no table holds so many numbers");
  // Nothing is asked of GL when the script wants no numbers.
  if (count <= 0) return {};
  // GL writes the whole picture whatever count is, so the buffer has the larger of the two sizes.
  // For 2 x 2 RGBA in bytes and a count of 4, 16 bytes are written and the first 4 returned; with
  // a count of 20, the last 4 stay 0.
  std::vector<std::uint8_t> pixels(
      std::max(std::size_t(count), std::size_t(pictureBytes(width, height, format, type))));
  glReadPixels(x, y, width, height, format, type, pixels.data());
  pixels.resize(std::size_t(count));
  return pixels;
}

// A newer GL than scripts count with has more of these, and reads or writes elsewhere with them.
void pixelStore(unsigned name, int value) {
  // 0 is no parameter of glPixelStorei, so for other names GL records an error and changes
  // nothing. pictureBytes relies on this, as it allows for alignment alone.
  const bool known = name == GL_PACK_ALIGNMENT || name == GL_UNPACK_ALIGNMENT;
  glPixelStorei(known ? name : 0, value);
}
// Other targets, such as the separate read and draw ones of newer GL, become 0, which GL refuses.
// The binding that the cache remembers therefore cannot change behind it.
void bindFramebuffer(unsigned target, unsigned name) {
  if (target == GL_FRAMEBUFFER)
    GL::bindFramebuffer(name);
  else
    glBindFramebuffer(0, name);
}

// ---- The table ----

#define SAME(name, function) told<&function>(name).says(#function)
// For calls that change the texture unit, the texture, the blending or the program behind the
// cache's back.
#define MATERIAL(name, function) told<&Then<&function, GL::forgetMaterial>::call>(name).says(#function)
// Also fits glLinkProgram, since linking sets a program's uniforms back to 0.
#define UNIFORM(name, function) told<&Then<&function, GLProgram::forgetSentValues>::call>(name).says(#function)
#define UNIFORMS(name, function, type, size) told<&uniforms<&function, type, size>>(name).says(#function)
#define MATRIX(name, function, flag, size) told<&matrix<&function, flag, size>>(name).says(#function)
#define ATTRIBUTE(name, function, size) told<&attribute<&function, size>>(name).says(#function)
#define ASKS(name, function) told<&asks<&function>>(name).says(#function)
// SAME is for calls that change nothing remembered. A new row for one that does needs MATERIAL,
// UNIFORM or a GL:: function instead, or the caches go stale.
constexpr Row functions[] = {
    told<&extensions>("getSupportedExtensions").says("glGetSupportedExtensions"),
    MATERIAL("activeTexture", glActiveTexture),
    SAME("_attachShader", glAttachShader),
    SAME("_bindAttribLocation", glBindAttribLocation),
    told<[](unsigned target, unsigned name) { vertices().bindBuffer(target, name); }>("_bindBuffer")
        .says("glBindBuffer"),
    told<&bindFramebuffer>("_bindFramebuffer").says("glBindFramebuffer"),
    SAME("_bindRenderbuffer", glBindRenderbuffer),
    MATERIAL("_bindTexture", glBindTexture),
    SAME("blendColor", glBlendColor),
    SAME("blendEquation", glBlendEquation),
    SAME("blendEquationSeparate", glBlendEquationSeparate),
    MATERIAL("blendFunc", glBlendFunc),
    MATERIAL("blendFuncSeparate", glBlendFuncSeparate),
    told<[](unsigned target, int, const Numbers<float>& values, unsigned usage) {
      vertices().setData(target, values, usage);
    }>("bufferData")
        .says("glBufferData"),
    told<[](unsigned target, int offset, int, const Numbers<float>& values) {
      // Scripts count the offset in numbers of 4 bytes, so 3 begins at byte 12. It is widened
      // before the product to avoid overflow.
      vertices().replaceData(target, std::int64_t(offset) * 4, values);
    }>("bufferSubData")
        .says("glBufferSubData"),
    SAME("checkFramebufferStatus", glCheckFramebufferStatus),
    told<&GL::clear>("clear").says("glClear"),
    told<[](float r, float g, float b, float a) {
      GL::clearColor({r, g, b, a});
    }>("clearColor")
        .says("glClearColor"),
    SAME("clearDepthf", glClearDepthf),
    SAME("clearStencil", glClearStencil),
    SAME("colorMask", glColorMask),
    SAME("_compileShader", glCompileShader),
    told<&compressedTexImage2D>("compressedTexImage2D").says("glCompressedTexImage2D"),
    told<&compressedTexSubImage2D>("compressedTexSubImage2D").says("glCompressedTexSubImage2D"),
    SAME("copyTexImage2D", glCopyTexImage2D),
    SAME("copyTexSubImage2D", glCopyTexSubImage2D),
    SAME("_createProgram", glCreateProgram),
    SAME("_createShader", glCreateShader),
    SAME("cullFace", glCullFace),
    told<[](unsigned name) { vertices().deleteBuffer(name); }>("_deleteBuffer").says("glDeleteBuffers"),
    told<&GL::deleteFramebuffer>("_deleteFramebuffer").says("glDeleteFramebuffers"),
    told<&GL::deleteProgram>("_deleteProgram").says("glDeleteProgram"),
    told<[](unsigned name) { glDeleteRenderbuffers(1, &name); }>("_deleteRenderbuffer").says("glDeleteRenderbuffers"),
    SAME("_deleteShader", glDeleteShader),
    told<&GL::deleteTexture>("_deleteTexture").says("glDeleteTextures"),
    SAME("depthFunc", glDepthFunc),
    SAME("depthMask", glDepthMask),
    SAME("depthRangef", glDepthRangef),
    SAME("detachShader", glDetachShader),
    told<&setEnabled<false>>("disable").says("glDisable"),
    told<[](unsigned index) { vertices().enable(index, false); }>("disableVertexAttribArray")
        .says("glDisableVertexAttribArray"),
    told<[](unsigned mode, int first, int count) { vertices().drawArrays(mode, first, count); }>("drawArrays")
        .says("glDrawArrays"),
    told<[](unsigned mode, int count, unsigned type, unsigned size, const Indices& indices) {
      // A size other than 0 promises a table, so an empty list is refused then. With size 0, nil
      // goes through as an empty list.
      if (size && indices.empty()) throw std::runtime_error("there is no table of indices");
      vertices().drawElements(mode, count, type, indices);
    },
         none>("drawElements")
        .says("glDrawElements"),
    told<&setEnabled<true>>("enable").says("glEnable"),
    told<[](unsigned index) { vertices().enable(index, true); }>("enableVertexAttribArray")
        .says("glEnableVertexAttribArray"),
    SAME("finish", glFinish),
    SAME("flush", glFlush),
    SAME("framebufferRenderbuffer", glFramebufferRenderbuffer),
    SAME("framebufferTexture2D", glFramebufferTexture2D),
    SAME("frontFace", glFrontFace),
    told<[] { return vertices().createBuffer(); }>("_createBuffer").says("glGenBuffers"),
    told<&makesFor<&glGenFramebuffers>>("_createFramebuffer").says("glGenFramebuffers"),
    told<&makesFor<&glGenRenderbuffers>>("_createRenderbuffer").says("glGenRenderbuffers"),
    told<&makes<&glGenTextures>>("_createTexture").says("glGenTextures"),
    SAME("generateMipmap", glGenerateMipmap),
    told<&active<&glGetActiveAttrib, GL_ACTIVE_ATTRIBUTE_MAX_LENGTH>>("_getActiveAttrib").says("glGetActiveAttrib"),
    told<&active<&glGetActiveUniform, GL_ACTIVE_UNIFORM_MAX_LENGTH>>("_getActiveUniform").says("glGetActiveUniform"),
    told<&attachedShaders>("_getAttachedShaders").says("glGetAttachedShaders"),
    SAME("_getAttribLocation", glGetAttribLocation),
    SAME("getError", glGetError),
    told<&text<&glGetProgramiv, &glGetProgramInfoLog, GL_INFO_LOG_LENGTH>>("_getProgramInfoLog")
        .says("glGetProgramInfoLog"),
    told<&parameter<&glGetProgramiv>>("_getProgramParameter").says("glGetProgramiv"),
    told<&text<&glGetShaderiv, &glGetShaderInfoLog, GL_INFO_LOG_LENGTH>>("_getShaderInfoLog")
        .says("glGetShaderInfoLog"),
    told<&text<&glGetShaderiv, &glGetShaderSource, GL_SHADER_SOURCE_LENGTH>>("_getShaderSource")
        .says("glGetShaderSource"),
    told<&parameter<&glGetShaderiv>>("_getShaderParameter").says("glGetShaderiv"),
    told<[](unsigned target, unsigned name) {
      // Four, because a texture parameter may be a colour; zeros remain if GL refuses the name.
      float values[4] = {};
      glGetTexParameterfv(target, name, values);
      return values[0];
    }>("getTexParameter")
        .says("glGetTexParameterfv"),
    SAME("_getUniformLocation", glGetUniformLocation),
    told<&uniform>("_getUniform").says("glGetUniformfv"),
    SAME("hint", glHint),
    ASKS("isBuffer", glIsBuffer),
    ASKS("isEnabled", glIsEnabled),
    ASKS("isFramebuffer", glIsFramebuffer),
    ASKS("isProgram", glIsProgram),
    ASKS("isRenderbuffer", glIsRenderbuffer),
    ASKS("isShader", glIsShader),
    ASKS("isTexture", glIsTexture),
    SAME("lineWidth", glLineWidth),
    UNIFORM("_linkProgram", glLinkProgram),
    told<&pixelStore>("pixelStorei").says("glPixelStorei"),
    SAME("polygonOffset", glPolygonOffset),
    told<&readPixels>("readPixels").says("glReadPixels"),
    SAME("releaseShaderCompiler", glReleaseShaderCompiler),
    SAME("renderbufferStorage", glRenderbufferStorage),
    SAME("sampleCoverage", glSampleCoverage),
    told<&withBox<&GL::scissor>>("scissor").says("glScissor"),
    told<[](unsigned shader, const char* source) { glShaderSource(shader, 1, &source, nullptr); }>("_shaderSource")
        .says("glShaderSource"),
    SAME("stencilFunc", glStencilFunc),
    SAME("stencilFuncSeparate", glStencilFuncSeparate),
    SAME("stencilMask", glStencilMask),
    SAME("stencilMaskSeparate", glStencilMaskSeparate),
    SAME("stencilOp", glStencilOp),
    SAME("stencilOpSeparate", glStencilOpSeparate),
    told<&texImage2D>("_texImage2D").says("glTexImage2D"),
    SAME("texParameterf", glTexParameterf),
    SAME("texParameteri", glTexParameteri),
    told<&texSubImage2D>("_texSubImage2D").says("glTexSubImage2D"),
    UNIFORM("uniform1f", glUniform1f),
    UNIFORMS("uniform1fv", glUniform1fv, float, 1),
    UNIFORM("uniform1i", glUniform1i),
    UNIFORMS("uniform1iv", glUniform1iv, int, 1),
    UNIFORM("uniform2f", glUniform2f),
    UNIFORMS("uniform2fv", glUniform2fv, float, 2),
    UNIFORM("uniform2i", glUniform2i),
    UNIFORMS("uniform2iv", glUniform2iv, int, 2),
    UNIFORM("uniform3f", glUniform3f),
    UNIFORMS("uniform3fv", glUniform3fv, float, 3),
    UNIFORM("uniform3i", glUniform3i),
    UNIFORMS("uniform3iv", glUniform3iv, int, 3),
    UNIFORM("uniform4f", glUniform4f),
    UNIFORMS("uniform4fv", glUniform4fv, float, 4),
    UNIFORM("uniform4i", glUniform4i),
    UNIFORMS("uniform4iv", glUniform4iv, int, 4),
    MATRIX("uniformMatrix2fv", glUniformMatrix2fv, GLboolean, 4),
    MATRIX("uniformMatrix3fv", glUniformMatrix3fv, GLboolean, 9),
    MATRIX("uniformMatrix4fv", glUniformMatrix4fv, bool, 16),
    MATERIAL("_useProgram", glUseProgram),
    SAME("_validateProgram", glValidateProgram),
    SAME("vertexAttrib1f", glVertexAttrib1f),
    ATTRIBUTE("vertexAttrib1fv", glVertexAttrib1fv, 1),
    SAME("vertexAttrib2f", glVertexAttrib2f),
    ATTRIBUTE("vertexAttrib2fv", glVertexAttrib2fv, 2),
    SAME("vertexAttrib3f", glVertexAttrib3f),
    ATTRIBUTE("vertexAttrib3fv", glVertexAttrib3fv, 3),
    SAME("vertexAttrib4f", glVertexAttrib4f),
    ATTRIBUTE("vertexAttrib4fv", glVertexAttrib4fv, 4),
    told<[](unsigned index, int size, unsigned type, bool normalized, int stride, double offset) {
      // The offset comes as a double, and a plain cast of one outside the integer's range would be
      // undefined.
      vertices().point(index, size, type, normalized, stride, saturate<std::int64_t>(offset));
    }>("vertexAttribPointer")
        .says("glVertexAttribPointer"),
    told<&withBox<&GL::viewport>>("viewport").says("glViewport"),
    told<[](int flags) { vertices().enable(unsigned(flags)); }>("glEnableVertexAttribs"),
};

}  // namespace

void bindGL(lua_State* L) {
  ScriptVertices::destroyInstance();  // of a state before this one
  // `gl` has no C++ class behind it, so its functions take no object.
  bindPlain(L, "gl", functions);
}

}  // namespace engine::script
