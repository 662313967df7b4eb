// Global functions for matrices and vectors. They answer nothing when an argument is missing or is no such table.
// Tables after the operands stand where C++ has results; what they hold does not matter.
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

constexpr auto nothing = [](Rest) {};

Vec3 cross(const Vec3& a, const Vec3& b) {
  Vec3 result;
  Vec3::cross(a, b, &result);
  return result;
}

constexpr Row math[] = {
    own<[](const Mat4& matrix, Rest) { return matrix.getInversed(); }, nothing>("mat4_getInversed", "", 0)
        .takes("(matrix: Mat4)"),
    own<[](const Mat4& matrix, Lax<float> x, Lax<float> y, Lax<float> z, Lax<float> w, const Vec3&) {
      Vec3 result;
      matrix.transformVector(x, y, z, w, &result);
      return result;
    },
        [](const Mat4& matrix, const Vec4& vector, const Vec4&) {
          Vec4 result;
          matrix.transformVector(vector, &result);
          return result;
        },
        nothing>("mat4_transformVector", "", 0)
        .takes("(matrix: Mat4, x, y, z, w, unused: Vec3) → Vec3 | (matrix: Mat4, vector: Vec4, unused: Vec4) → Vec4"),
    own<[](const Mat4& matrix, const Vec3&, const Quaternion&, const Vec3&, Rest) {
      Vec3 scale, translation;
      Quaternion rotation;
      matrix.decompose(&scale, &rotation, &translation);
      return std::tuple(scale, rotation, translation);
    },
        nothing>("mat4_decompose", "", 0)
        .takes("(matrix: Mat4, unused: Vec3, unused: Quaternion, unused: Vec3) → scale: Vec3, rotation: Quaternion, "
               "translation: Vec3"),
    own<[](const Vec3& a, const Vec3& b, const Vec3&) { return cross(a, b); }, cross, nothing>("vec3_cross", "", 0)
        .takes("(a: Vec3, b: Vec3)"),
};

}  // namespace

void bindFoundationMath(lua_State* L) { bindPlain(L, "", math); }

}  // namespace engine::script
