// The shapes and bodies of engine/physics.
#include <cmath>

#include "engine/physics/PhysicsShapes.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/physics.h"
#include "engine/scripting/runtime/holding.h"
#include "engine/scripting/runtime/mistakes.h"

namespace engine::script {

namespace {

using Material = const PhysicsShapeMaterial&;
// Copies of the two default materials as constants of this file, so that they can be template
// arguments in the rows below. Shapes and bodies have one each, because the engine keeps two
// defaults that need not be equal: the create functions of shapes use ofShapes, those of
// cc.PhysicsBody use ofBodies.
constexpr PhysicsShapeMaterial ofShapes = PhysicsShape::DEFAULT_MATERIAL, ofBodies = PhysicsBody::DEFAULT_MATERIAL;

// Keeps the low 32 bits: as an int, 0x80000000 would stop at the limit and mean all the other bits.
template <class T, auto Set>
void setMask(T& self, double mask) {
  (self.*Set)(std::isfinite(mask) ? int(std::int64_t(std::fmod(mask, 0x1p32))) : 0);
}

// ---- Lists of points: without one there is no result, and the log says so ----

using Points = const Lax<std::vector<Vec2>>&;

// Tells whether there are points to work with, and logs the function's name if not. An empty list
// counts as no list, so the engine's functions below are not called with zero points.
bool isGiven(Points points, const char* function) {
  if (!points.value.empty()) return true;
  // The functions that use this have no access to the call they serve, so HoldingArguments is
  // asked for its caller. The logged name is joined from the prefix and the argument:
  // PhysicsBody_createPolygon becomes lua_engine_physics_PhysicsBody_createPolygon.
  tellOfNoObject(HoldingArguments::getCaller(), (std::string("lua_engine_physics_") + function).c_str());
  return false;
}

// A string literal cannot be a template argument, but an object of a class like this, with a
// public array, can. N is worked out from the literal and counts the closing zero, so text can be
// used as a C string: "abc" gives N = 4.
template <std::size_t N>
struct Name {  // a text as a template's argument
  // Not explicit, so that a row can write the bare literal between the angle brackets and have it
  // converted.
  constexpr Name(const char (&from)[N]) { std::copy_n(from, N, text); }
  char text[N];
};

// Wraps an engine function whose first parameter is the list of points. More has to be spelled out
// in the rows, for example as Material and float, since there are no call arguments to deduce it
// from when the function is named as a template argument.
template <auto F, Name Function, class... More>
auto ofPoints(Points points, More... more) {
  // F runs only when points are given. The result is wrapped in an optional, so that a missing
  // list can be answered without a value whatever type F returns, be it a shape, a number or a
  // point.
  return isGiven(points, Function.text) ? std::optional(F(points.value, more...)) : std::nullopt;
}

// The row for filled outlines: points, then a material, then a Vec2. The two values in with<...>
// stand in for missing arguments from the end, so create(points) uses Usual and none, and
// create(points, material) just none.
template <auto Create, Name Function, PhysicsShapeMaterial Usual>
constexpr Row solid(const char* name) {
  return own<with<ofPoints<Create, Function, Material, const Vec2&>, Usual, none>>(name, wrongCount::ofStatics, 2);
}
// The row for outlines without a filling. It differs from solid in its last parameter, a float
// that is 1 when left out, and so create(points, material) is the same as create(points, material,
// 1).
template <auto Create, Name Function, PhysicsShapeMaterial Usual>
constexpr Row edge(const char* name) {
  return own<with<ofPoints<Create, Function, Material, float>, Usual, 1>>(name, wrongCount::ofStatics, 2);
}

// The engine's function changes the points in place, but the vector here is already a copy of the
// script's table, so the change would be lost. Taking the points by value and returning them gives
// the script a new list; its own table stays as it was.
std::vector<Vec2> recentered(std::vector<Vec2> points, const Vec2& center) {
  PhysicsShape::recenterPoints(points, center);
  return points;
}

// ---- Shapes ----

constexpr Row shape[] = {
    fn<&PhysicsShape::getType>("getType"),
    fn<&PhysicsShape::getBody>("getBody"),
    fn<&PhysicsShape::getTag>("getTag"),
    fn<&PhysicsShape::setTag>("setTag"),
    fn<&PhysicsShape::getArea>("getArea"),
    fn<&PhysicsShape::getMass>("getMass"),
    fn<&PhysicsShape::setMass>("setMass"),
    fn<&PhysicsShape::getMoment>("getMoment"),
    fn<&PhysicsShape::setMoment>("setMoment"),
    fn<&PhysicsShape::calculateDefaultMoment>("calculateDefaultMoment"),
    fn<&PhysicsShape::getDensity>("getDensity"),
    fn<&PhysicsShape::setDensity>("setDensity"),
    fn<&PhysicsShape::getRestitution>("getRestitution"),
    fn<&PhysicsShape::setRestitution>("setRestitution"),
    fn<&PhysicsShape::getFriction>("getFriction"),
    fn<&PhysicsShape::setFriction>("setFriction"),
    fn<&PhysicsShape::getMaterial>("getMaterial"),
    fn<&PhysicsShape::setMaterial>("setMaterial"),
    fn<&PhysicsShape::getCategoryBitmask>("getCategoryBitmask"),
    fn<setMask<PhysicsShape, &PhysicsShape::setCategoryBitmask>>("setCategoryBitmask"),
    fn<&PhysicsShape::getCollisionBitmask>("getCollisionBitmask"),
    fn<setMask<PhysicsShape, &PhysicsShape::setCollisionBitmask>>("setCollisionBitmask"),
    fn<&PhysicsShape::getContactTestBitmask>("getContactTestBitmask"),
    fn<setMask<PhysicsShape, &PhysicsShape::setContactTestBitmask>>("setContactTestBitmask"),
    fn<&PhysicsShape::getGroup>("getGroup"),
    fn<&PhysicsShape::setGroup>("setGroup"),
    fn<&PhysicsShape::getOffset>("getOffset"),
    fn<&PhysicsShape::getCenter>("getCenter"),
    fn<&PhysicsShape::containsPoint>("containsPoint"),
    own<ofPoints<&PhysicsShape::getPolyonCenter, "PhysicsShape_getPolyonCenter">>("getPolyonCenter",
                                                                                  wrongCount::ofStatics, 1),
    own<with<ofPoints<recentered, "PhysicsShape_recenterPoints", const Vec2&>, none>>("recenterPoints",
                                                                                      wrongCount::ofStatics, 2),
};

// The values after a function fill in for missing arguments from the end: create(5) gets the
// material ofShapes and none for its last argument. calculateArea has no such value, so its
// argument must be given.
constexpr Row circle[] = {
    st<&PhysicsShapeCircle::create, ofShapes, none>("create"),
    st<&PhysicsShapeCircle::calculateArea>("calculateArea"),
    st<&PhysicsShapeCircle::calculateMoment, none>("calculateMoment"),
    fn<&PhysicsShapeCircle::getRadius>("getRadius"),
};

// The row for create passes through solid and the one for calculateArea through ofPoints, so a
// missing list is logged and gives no result instead of reaching the engine.
constexpr Row polygon[] = {
    solid<&PhysicsShapePolygon::create, "PhysicsShapePolygon_create", ofShapes>("create"),
    own<ofPoints<&PhysicsShapePolygon::calculateArea, "PhysicsShapePolygon_calculateArea">>("calculateArea",
                                                                                            wrongCount::ofStatics, 1),
    own<[](float mass, Points points) -> std::optional<float> {
      // The mass comes before the points here, so ofPoints, which wants the list first, does not
      // fit. The check is made by hand, with the name written in the same style for the log.
      if (!isGiven(points, "PhysicsShapePolygon_calculateMoment")) return {};
      return PhysicsShapePolygon::calculateMoment(mass, points);
    }>("calculateMoment", wrongCount::ofStatics, 2),
    fn<[](PhysicsShapePolygon& self, int index) {
      // Indexes count from 0, unlike Lua lists: a polygon of 4 points accepts 0 to 3, and
      // getPoint(0) is the first element of getPoints(). Both -1 and 4 are reported as a wrong
      // first argument before the engine's function can read outside its points.
      if (index < 0 || index >= self.getPointsCount()) throw WrongArgument{1};
      return self.getPoint(index);
    }>("getPoint"),
    fn<&PhysicsShapePolygon::getPoints>("getPoints"),
    fn<&PhysicsShapePolygon::getPointsCount>("getPointsCount"),
};

// A box is created from its size and not from a list, so no check for points is needed. It is
// bound below with the polygon as its base, which gives it getPoint and getPointsCount as well.
constexpr Row box[] = {
    st<&PhysicsShapeBox::create, ofShapes, none>("create"),
    fn<&PhysicsShapeBox::getPoints>("getPoints"),
    fn<&PhysicsShapeBox::getSize>("getSize"),
};

// The segment takes its ends as two separate points, so it needs no check of a list. The material
// and the closing 1 are filled in when left out, as in the edge rows.
constexpr Row edgeSegment[] = {
    st<&PhysicsShapeEdgeSegment::create, ofShapes, 1>("create"),
    fn<&PhysicsShapeEdgeSegment::getPointA>("getPointA"),
    fn<&PhysicsShapeEdgeSegment::getPointB>("getPointB"),
};

// Its create goes through edge, so it has the check for points and the same values for missing
// arguments as the chain below.
constexpr Row edgePolygon[] = {
    edge<&PhysicsShapeEdgePolygon::create, "PhysicsShapeEdgePolygon_create", ofShapes>("create"),
    fn<&PhysicsShapeEdgePolygon::getPoints>("getPoints"),
    fn<&PhysicsShapeEdgePolygon::getPointsCount>("getPointsCount"),
};

// Three values fill in from the end here: the material, 1 and none. A script can therefore give
// the size alone, but to set the last argument it has to give the two before it too. The count of
// points comes from the edge polygon, its base.
constexpr Row edgeBox[] = {
    st<&PhysicsShapeEdgeBox::create, ofShapes, 1, none>("create"),
    fn<&PhysicsShapeEdgeBox::getPoints>("getPoints"),
};

// The point getters are listed again because the chain has cc.PhysicsShape as its base and not the
// edge polygon, so it inherits none of them.
constexpr Row edgeChain[] = {
    edge<&PhysicsShapeEdgeChain::create, "PhysicsShapeEdgeChain_create", ofShapes>("create"),
    fn<&PhysicsShapeEdgeChain::getPoints>("getPoints"),
    fn<&PhysicsShapeEdgeChain::getPointsCount>("getPointsCount"),
};

// ---- Bodies ----

constexpr Row body[] = {
    stOver<with<&PhysicsBody::create, 0, 0>>("create", 0),
    st<&PhysicsBody::createCircle, ofBodies, none>("createCircle"),
    st<&PhysicsBody::createBox, ofBodies, none>("createBox"),
    solid<&PhysicsBody::createPolygon, "PhysicsBody_createPolygon", ofBodies>("createPolygon"),
    st<&PhysicsBody::createEdgeSegment, ofBodies, 1>("createEdgeSegment"),
    st<&PhysicsBody::createEdgeBox, ofBodies, 1, none>("createEdgeBox"),
    edge<&PhysicsBody::createEdgePolygon, "PhysicsBody_createEdgePolygon", ofBodies>("createEdgePolygon"),
    edge<&PhysicsBody::createEdgeChain, "PhysicsBody_createEdgeChain", ofBodies>("createEdgeChain"),
    fn<&PhysicsBody::addShape, true>("addShape"),
    over<with<as<void(int, bool)>(&PhysicsBody::removeShape), true>,
         with<as<void(PhysicsShape*, bool)>(&PhysicsBody::removeShape), true>>("removeShape", 1),
    fn<&PhysicsBody::removeAllShapes, true>("removeAllShapes"),
    fn<&PhysicsBody::getShapes>("getShapes"),
    fn<&PhysicsBody::getFirstShape>("getFirstShape"),
    fn<&PhysicsBody::getShape>("getShape"),
    fn<&PhysicsBody::addMass>("addMass"),
    fn<&PhysicsBody::addMoment>("addMoment"),
    fn<&PhysicsBody::getMass>("getMass"),
    fn<&PhysicsBody::setMass>("setMass"),
    fn<&PhysicsBody::getMoment>("getMoment"),
    fn<&PhysicsBody::setMoment>("setMoment"),
    fn<&PhysicsBody::isDynamic>("isDynamic"),
    fn<&PhysicsBody::setDynamic>("setDynamic"),
    fn<&PhysicsBody::isGravityEnabled>("isGravityEnabled"),
    fn<&PhysicsBody::setGravityEnable>("setGravityEnable"),
    fn<&PhysicsBody::isRotationEnabled>("isRotationEnabled"),
    fn<&PhysicsBody::setRotationEnable>("setRotationEnable"),
    fn<&PhysicsBody::isEnabled>("isEnabled"),
    fn<&PhysicsBody::setEnable>("setEnable"),
    fn<&PhysicsBody::isResting>("isResting"),
    fn<&PhysicsBody::setResting>("setResting"),
    fn<&PhysicsBody::getLinearDamping>("getLinearDamping"),
    fn<&PhysicsBody::setLinearDamping>("setLinearDamping"),
    fn<&PhysicsBody::getAngularDamping>("getAngularDamping"),
    fn<&PhysicsBody::setAngularDamping>("setAngularDamping"),
    fn<&PhysicsBody::getTag>("getTag"),
    fn<&PhysicsBody::setTag>("setTag"),
    fn<&PhysicsBody::getNode>("getNode"),
    fn<&PhysicsBody::getWorld>("getWorld"),
    fn<&PhysicsBody::getJoints>("getJoints"),
    fn<&PhysicsBody::removeFromWorld>("removeFromWorld"),
    over<with<&PhysicsBody::applyForce, none>>("applyForce", 1),
    fn<&PhysicsBody::resetForces>("resetForces"),
    over<with<&PhysicsBody::applyImpulse, none>>("applyImpulse", 1),
    fn<&PhysicsBody::applyTorque>("applyTorque"),
    fn<&PhysicsBody::getVelocity>("getVelocity"),
    fn<&PhysicsBody::setVelocity>("setVelocity"),
    fn<&PhysicsBody::getAngularVelocity>("getAngularVelocity"),
    fn<&PhysicsBody::setAngularVelocity>("setAngularVelocity"),
    fn<&PhysicsBody::getVelocityAtLocalPoint>("getVelocityAtLocalPoint"),
    fn<&PhysicsBody::getVelocityAtWorldPoint>("getVelocityAtWorldPoint"),
    fn<&PhysicsBody::getVelocityLimit>("getVelocityLimit"),
    fn<&PhysicsBody::setVelocityLimit>("setVelocityLimit"),
    fn<&PhysicsBody::getAngularVelocityLimit>("getAngularVelocityLimit"),
    fn<&PhysicsBody::setAngularVelocityLimit>("setAngularVelocityLimit"),
    fn<&PhysicsBody::world2Local>("world2Local"),
    fn<&PhysicsBody::local2World>("local2World"),
    fn<&PhysicsBody::getPosition>("getPosition"),
    fn<&PhysicsBody::getRotation>("getRotation"),
    fn<&PhysicsBody::getPositionOffset>("getPositionOffset"),
    fn<&PhysicsBody::setPositionOffset>("setPositionOffset"),
    fn<&PhysicsBody::getRotationOffset>("getRotationOffset"),
    fn<&PhysicsBody::setRotationOffset>("setRotationOffset"),
    fn<&PhysicsBody::getCategoryBitmask>("getCategoryBitmask"),
    fn<setMask<PhysicsBody, &PhysicsBody::setCategoryBitmask>>("setCategoryBitmask"),
    fn<&PhysicsBody::getCollisionBitmask>("getCollisionBitmask"),
    fn<setMask<PhysicsBody, &PhysicsBody::setCollisionBitmask>>("setCollisionBitmask"),
    fn<&PhysicsBody::getContactTestBitmask>("getContactTestBitmask"),
    fn<setMask<PhysicsBody, &PhysicsBody::setContactTestBitmask>>("setContactTestBitmask"),
    fn<&PhysicsBody::getGroup>("getGroup"),
    fn<&PhysicsBody::setGroup>("setGroup"),
};

}  // namespace

// Binds the body class and the shapes. Bases are named by text, so the order matters: a class has
// to be bound before those that build on it, which puts cc.PhysicsShape ahead of all the other
// shapes. A new shape belongs after its base.
void bindPhysicsBodies(lua_State* L) {
  bindClass<PhysicsBody>(L, "cc.PhysicsBody", "cc.Ref", body, physicsModule);
  bindClass<PhysicsShape>(L, "cc.PhysicsShape", "cc.Ref", shape, physicsModule);
  bindClass<PhysicsShapeCircle>(L, "cc.PhysicsShapeCircle", "cc.PhysicsShape", circle, physicsModule);
  bindClass<PhysicsShapePolygon>(L, "cc.PhysicsShapePolygon", "cc.PhysicsShape", polygon, physicsModule);
  // Has to follow the polygon, whose functions it inherits.
  bindClass<PhysicsShapeBox>(L, "cc.PhysicsShapeBox", "cc.PhysicsShapePolygon", box, physicsModule);
  bindClass<PhysicsShapeEdgeSegment>(L, "cc.PhysicsShapeEdgeSegment", "cc.PhysicsShape", edgeSegment, physicsModule);
  bindClass<PhysicsShapeEdgePolygon>(L, "cc.PhysicsShapeEdgePolygon", "cc.PhysicsShape", edgePolygon, physicsModule);
  // Builds on the edge polygon bound just above, not on cc.PhysicsShape directly, so these two
  // lines must not change places.
  bindClass<PhysicsShapeEdgeBox>(L, "cc.PhysicsShapeEdgeBox", "cc.PhysicsShapeEdgePolygon", edgeBox, physicsModule);
  bindClass<PhysicsShapeEdgeChain>(L, "cc.PhysicsShapeEdgeChain", "cc.PhysicsShape", edgeChain, physicsModule);
}

}  // namespace engine::script
