// What the tables of engine/physics share: how its objects without a count, and its records, cross the border.
#pragma once
#include <concepts>

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

inline constexpr const char* physicsModule = "physics_";

template <>
struct TopOf<PhysicsWorld> {
  using type = PhysicsWorld;
};
template <std::derived_from<PhysicsJoint> T>
struct TopOf<T> {
  using type = PhysicsJoint;
};
template <std::derived_from<PhysicsContactPostSolve> T>
struct TopOf<T> {  // each record for itself: they have no virtual table that would tell them apart
  using type = T;
};

template <>
struct Conv<PhysicsShapeMaterial> {
  static bool read(lua_State* L, int index, PhysicsShapeMaterial& to);
  static void push(lua_State* L, const PhysicsShapeMaterial& value);
};
template <>
struct Conv<PhysicsRayCastInfo> {
  static void push(lua_State* L, const PhysicsRayCastInfo& value);
};
template <>
struct Conv<const PhysicsContactData*> {  // nil for null
  static void push(lua_State* L, const PhysicsContactData* value);
};

}  // namespace engine::script
