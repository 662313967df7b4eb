// Values that scripts give programs, their states and textures in tables and in lists of arguments.
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/tables.h"
#include "engine/scripting/host/ScriptVertices.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

// ---- Uniforms and attributes of a program: a table, or nil ----

static void pushEntry(lua_State* L, const char* placeName, double place, const auto& entry) {
  // The new table stays on top of the stack as the one result, and the calls below fill it. The
  // place is a double, so a uniform's location and an attribute's index can share this function;
  // only the key differs.
  lua_newtable(L);
  setField(L, placeName, place);
  setField(L, "size", entry.size);
  setField(L, "type", entry.type);
  setField(L, "name", entry.name);
}
// There is push but no read: scripts get these descriptions as results and cannot hand them back
// as arguments.
template <>
struct Conv<const GLProgram::Uniform*> {
  static void push(lua_State* L, const GLProgram::Uniform* uniform) {
    // A null pointer becomes nil, and only a real one is dereferenced. Either way one value is
    // pushed.
    uniform ? pushEntry(L, "location", uniform->location, *uniform) : lua_pushnil(L);
  }
};
// As with uniforms, the script gets a fresh Lua table. Writing to its fields changes nothing in
// the program.
template <>
struct Conv<const GLProgram::VertexAttrib*> {
  static void push(lua_State* L, const GLProgram::VertexAttrib* attribute) {
    attribute ? pushEntry(L, "index", attribute->index, *attribute) : lua_pushnil(L);
  }
};

namespace {

// ---- Arrays of uniform values ----

template <std::size_t Size>
struct Text {
  // The array is public because a class type can be a template argument only when its members are.
  // A bare string literal cannot be one at all.
  char text[Size];
  // Not explicit, so a literal between the angle brackets converts by itself. Size counts the
  // closing zero, so the copy is still a C string: "ab" fills three chars.
  constexpr Text(const char (&from)[Size]) { std::copy_n(from, Size, text); }
};

// The count is in whole values, not in numbers. For setUniformLocationWithMatrix3fv a count of 2
// reads 2 * 9 = 18 numbers from the table, while the engine's method still gets 2.
template <Text Name, auto Set, class T, int Components>
void setUniforms(GLProgram& self, int location, const Table& values, unsigned count) {
  // Widened before the multiplication, because 32 bits could wrap: a count of 4294967295 with 16
  // components is 68719476720 here.
  const std::int64_t size = std::int64_t(count) * Components;
  // Tested before toNumbers runs, so a huge count from a script ends in a script error and not in
  // a request for that much memory.
  if (size > Table::most)
    throw ScriptError(std::string(std::is_same_v<T, float> ? "Allocate matrixArry" : "Allocate intArray") +
                      " in the lua_engine_GLProgram_" + Name.text + " failed!");
  (self.*Set)(location, toNumbers<T>(values, size).data(), int(count));
}
// Takes three arguments of whatever kind, so it answers the calls whose arguments do not fit
// setUniforms. It has to stand after setUniforms in the row.
template <Text Name>
void refuseUniforms(GLProgram&, Any, Any, Any) {
  throw ScriptError(std::string("Parse params error in the lua_engine_GLProgram_") + Name.text);
}
// One row for each uniform method. The name is given once and serves both the row and the error
// texts; as a template argument it lives as long as the program, so the row may keep the pointer.
template <Text Name, auto Set, class T, int Components>
constexpr Row uniforms = own<&setUniforms<Name, Set, T, Components>, &refuseUniforms<Name>>(Name.text,
                                                                                            wrongCount::ofMethods, 3)
                             .takes("(location: integer, values: list of number, count: integer)");

// setUniformLocationF32 has a form for each count of numbers from one to four: (7, 0.5) goes to
// setUniformLocationWith1f, (7, 1, 0, 0, 1) to setUniformLocationWith4f. In the uniforms rows the
// last template argument is how many numbers make up one value, such as 9 for a 3 by 3 matrix.
constexpr Row program[] = {
    own<[](const std::string& vertexFile, const std::string& fragmentFile) {
      auto* program = new GLProgram;  // also when its files are broken: the log tells why
      // Done before the files are read, so the pool already owns the object however the loading
      // ends.
      program->autorelease();
      program->initWithFilenames(vertexFile, fragmentFile);
      return program;
    }>("create", "%s wrong number of arguments: %d, was expecting %d\n", 2)
        .takes("(vertexFile: string, fragmentFile: string)"),
    own<&GLProgram::getProgram>("getProgram", 0),
    quiet<[](GLProgram& self, const std::string& name) { return self.getUniform(name); }>("getUniform")
        .takes("(name: string) → {location, size, type, name}")
        .says("cc.GLProgram:getUniform:getUniform"),
    quiet<[](GLProgram& self, const std::string& name) { return self.getVertexAttrib(name); }>("getVertexAttrib")
        .takes("(name: string) → {index, size, type, name}"),
    own<[](GLProgram& self, Lax<int> at, Lax<float> x) { self.setUniformLocationWith1f(at, x); },
        [](GLProgram& self, Lax<int> at, Lax<float> x, Lax<float> y) { self.setUniformLocationWith2f(at, x, y); },
        [](GLProgram& self, Lax<int> at, Lax<float> x, Lax<float> y, Lax<float> z) {
          self.setUniformLocationWith3f(at, x, y, z);
        },
        [](GLProgram& self, Lax<int> at, Lax<float> x, Lax<float> y, Lax<float> z, Lax<float> w) {
          self.setUniformLocationWith4f(at, x, y, z, w);
        }>("setUniformLocationF32", wrongCount::indented, 2)
        .takes("(location: integer, x: number, [y], [z], [w])"),
    uniforms<"setUniformLocationWithMatrix2fv", &GLProgram::setUniformLocationWithMatrix2fv, float, 4>,
    uniforms<"setUniformLocationWithMatrix3fv", &GLProgram::setUniformLocationWithMatrix3fv, float, 9>,
    uniforms<"setUniformLocationWithMatrix4fv", &GLProgram::setUniformLocationWithMatrix4fv, float, 16>,
    uniforms<"setUniformLocationWith2iv", &GLProgram::setUniformLocationWith2iv, int, 2>,
    uniforms<"setUniformLocationWith3iv", &GLProgram::setUniformLocationWith3iv, int, 3>,
    uniforms<"setUniformLocationWith4iv", &GLProgram::setUniformLocationWith4iv, int, 4>,
};

// ---- Program states: what a script applies, its own gl.draw… functions use ----

constexpr Row programState[] = {
    own<[](GLProgramState& self, const std::string& name, int size, unsigned type, bool normalized, int stride,
           int offset) {
      // With a vertex buffer bound, OpenGL takes this pointer as an offset in bytes, so 12 travels
      // as the address 12. The step through intptr_t widens the int to the size of a pointer
      // first.
      self.setVertexAttribPointer(name, size, type, normalized, stride,
                                  reinterpret_cast<const void*>(std::intptr_t(offset)));
    },
        [](GLProgramState& self, const Lax<std::string>& name, Lax<int> size, Lax<unsigned> type, Lax<bool> normalized,
           Lax<int> stride, const Table& values, Lax<int> count) {
          // The count must match the table exactly: 8 numbers with a count of 6 are refused, not
          // cut short.
          if (values.size() != count) {
            char text[80];
            // The casts are needed because a variadic function converts nothing to fit its format.
            // A size of 20 digits and a count of 11 characters give 67 characters, so 80 are
            // enough.
            std::snprintf(text, sizeof text, "table size is  %zu,but input size is %d \n", std::size_t(values.size()),
                          int(count));
            throw ScriptError(text);
          }
          self.setVertexAttribValues(name, size, type, normalized, stride, toNumbers<float>(values, values.size()));
        }>("setVertexAttribPointer", wrongCount::ofMethods, 6)
        .takes("(name, size, type, normalized, stride, offset) | (name, size, type, normalized, stride, values: list "
               "of number, count)"),
    fn<[](GLProgramState& self, const Mat4& modelView) {
      self.apply(modelView);
      // Told after the state is applied, with true, just as applyAttributes(true) does.
      ScriptVertices::getInstance()->take(self, true);
    }>("apply"),
    fn<[](GLProgramState& self, bool enable) {
      self.applyAttributes(enable);
      // The flag goes to both, so switching the attributes off reaches ScriptVertices as well.
      ScriptVertices::getInstance()->take(self, enable);
    },
       true>("applyAttributes"),
};

constexpr Row texture[] = {
    own<[](Texture2D& self, Lax<unsigned> smaller, Lax<unsigned> larger, Lax<unsigned> wrapS, Lax<unsigned> wrapT) {
      // The braces fill the parameter struct by position, so the order matters: both filters
      // first, then both wraps.
      self.setTexParameters({smaller, larger, wrapS, wrapT});
    }>("setTexParameters", "'setTexParameters' function of Texture2D wrong number of arguments: %d, was expecting %d\n",
       4)
        .takes("(minFilter: TextureFilter, magFilter: TextureFilter, wrapS: TextureWrap, wrapT: TextureWrap)"),
};

}  // namespace

// Only adds rows to three types. Unlike bindSceneCore, it gives them no script name and no base
// class.
void bindRendererValues(lua_State* L) {
  addRows(L, typeOf<GLProgram>, program);
  addRows(L, typeOf<GLProgramState>, programState);
  addRows(L, typeOf<Texture2D>, texture);
}

}  // namespace engine::script
