// The joints of engine/physics.
#include "engine/physics/PhysicsJoints.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/bindings/physics.h"

namespace engine::script {

namespace {

using Body = PhysicsBody*;
using Point = const Vec2&;

// Each row pairs the name that scripts call with a pointer to the C++ method, and
// bindPhysicsJoints hands the table to bindClass. String and pointer are independent: renaming a
// method in C++ leaves the script name alone, while changing the string breaks the scripts that
// use it, so spellings such as removeFormWorld have to stay. There is no construct row, because a
// joint is made through the table of a derived class.
constexpr Row joint[] = {
    st<&PhysicsJoint::destroy>("destroy"),
    fn<&PhysicsJoint::getBodyA>("getBodyA"),
    fn<&PhysicsJoint::getBodyB>("getBodyB"),
    fn<&PhysicsJoint::getWorld>("getWorld"),
    fn<&PhysicsJoint::removeFormWorld>("removeFormWorld"),
    fn<&PhysicsJoint::getTag>("getTag"),
    fn<&PhysicsJoint::setTag>("setTag"),
    fn<&PhysicsJoint::isEnabled>("isEnabled"),
    fn<&PhysicsJoint::setEnable>("setEnable"),
    fn<&PhysicsJoint::isCollisionEnabled>("isCollisionEnabled"),
    fn<&PhysicsJoint::setCollisionEnable>("setCollisionEnable"),
    fn<&PhysicsJoint::getMaxForce>("getMaxForce"),
    fn<&PhysicsJoint::setMaxForce>("setMaxForce"),
};

// Only construct is added here. Whatever else a script calls on this joint comes from the joint
// table, through the base name given in bindPhysicsJoints.
constexpr Row fixed[] = {
    st<needs<&PhysicsJointFixed::construct>>("construct"),
};

// A bare &PhysicsJointPin::construct compiles only while construct has a single signature. A
// second overload would make the address ambiguous, and the row would then need the spelled-out
// signatures and the stOver used in limit.
constexpr Row pin[] = {
    st<needs<&PhysicsJointPin::construct>>("construct"),
};

// construct is overloaded, so each form is picked by its full signature: two bodies and two
// points, or the same four with two floats after them. The 4 is the argument count of the shorter
// form. The address of an overloaded function is matched by exact type, so Point has to remain
// const Vec2&; a plain Vec2 would match neither overload.
constexpr Row limit[] = {
    stOver<needs<as<PhysicsJointLimit*(Body, Body, Point, Point)>(&PhysicsJointLimit::construct)>,
           needs<as<PhysicsJointLimit*(Body, Body, Point, Point, float, float)>(&PhysicsJointLimit::construct)>>(
        "construct", 4),
    fn<&PhysicsJointLimit::getAnchr1>("getAnchr1"),
    fn<&PhysicsJointLimit::setAnchr1>("setAnchr1"),
    fn<&PhysicsJointLimit::getAnchr2>("getAnchr2"),
    fn<&PhysicsJointLimit::setAnchr2>("setAnchr2"),
    fn<&PhysicsJointLimit::getMin>("getMin"),
    fn<&PhysicsJointLimit::setMin>("setMin"),
    fn<&PhysicsJointLimit::getMax>("getMax"),
    fn<&PhysicsJointLimit::setMax>("setMax"),
};

constexpr Row distance[] = {
    st<needs<&PhysicsJointDistance::construct>>("construct"),
    fn<&PhysicsJointDistance::getDistance>("getDistance"),
    fn<&PhysicsJointDistance::setDistance>("setDistance"),
};

// The anchor rows repeat names found in limit because each pointer belongs to its own class and
// the shared joint table has no anchor rows.
constexpr Row spring[] = {
    st<needs<&PhysicsJointSpring::construct>>("construct"),  fn<&PhysicsJointSpring::getAnchr1>("getAnchr1"),
    fn<&PhysicsJointSpring::setAnchr1>("setAnchr1"),         fn<&PhysicsJointSpring::getAnchr2>("getAnchr2"),
    fn<&PhysicsJointSpring::setAnchr2>("setAnchr2"),         fn<&PhysicsJointSpring::getRestLength>("getRestLength"),
    fn<&PhysicsJointSpring::setRestLength>("setRestLength"), fn<&PhysicsJointSpring::getStiffness>("getStiffness"),
    fn<&PhysicsJointSpring::setStiffness>("setStiffness"),   fn<&PhysicsJointSpring::getDamping>("getDamping"),
    fn<&PhysicsJointSpring::setDamping>("setDamping"),
};

// Of the anchors only the second has rows here; getGrooveA and getGrooveB stand where spring has
// getAnchr1.
constexpr Row groove[] = {
    st<needs<&PhysicsJointGroove::construct>>("construct"), fn<&PhysicsJointGroove::getGrooveA>("getGrooveA"),
    fn<&PhysicsJointGroove::setGrooveA>("setGrooveA"),      fn<&PhysicsJointGroove::getGrooveB>("getGrooveB"),
    fn<&PhysicsJointGroove::setGrooveB>("setGrooveB"),      fn<&PhysicsJointGroove::getAnchr2>("getAnchr2"),
    fn<&PhysicsJointGroove::setAnchr2>("setAnchr2"),
};

constexpr Row rotarySpring[] = {
    st<needs<&PhysicsJointRotarySpring::construct>>("construct"),
    fn<&PhysicsJointRotarySpring::getRestAngle>("getRestAngle"),
    fn<&PhysicsJointRotarySpring::setRestAngle>("setRestAngle"),
    fn<&PhysicsJointRotarySpring::getStiffness>("getStiffness"),
    fn<&PhysicsJointRotarySpring::setStiffness>("setStiffness"),
    fn<&PhysicsJointRotarySpring::getDamping>("getDamping"),
    fn<&PhysicsJointRotarySpring::setDamping>("setDamping"),
};

// A function pointer carries no default arguments, so &PhysicsJointRotaryLimit::construct can only
// be called with the full list. The lambda passes just the two bodies and lets the C++ defaults
// fill in the rest, which gives scripts the two-argument form that the 2 stands for. If those
// defaults change in the C++ declaration, this form follows without an edit here.
constexpr Row rotaryLimit[] = {
    stOver<needs<[](Body a, Body b) { return PhysicsJointRotaryLimit::construct(a, b); }>,
           needs<&PhysicsJointRotaryLimit::construct>>("construct", 2),
    fn<&PhysicsJointRotaryLimit::getMin>("getMin"),
    fn<&PhysicsJointRotaryLimit::setMin>("setMin"),
    fn<&PhysicsJointRotaryLimit::getMax>("getMax"),
    fn<&PhysicsJointRotaryLimit::setMax>("setMax"),
};

constexpr Row ratchet[] = {
    st<needs<&PhysicsJointRatchet::construct>>("construct"), fn<&PhysicsJointRatchet::getAngle>("getAngle"),
    fn<&PhysicsJointRatchet::setAngle>("setAngle"),          fn<&PhysicsJointRatchet::getPhase>("getPhase"),
    fn<&PhysicsJointRatchet::setPhase>("setPhase"),          fn<&PhysicsJointRatchet::getRatchet>("getRatchet"),
    fn<&PhysicsJointRatchet::setRatchet>("setRatchet"),
};

// getPhase and setPhase appear in ratchet as well; the joint table lacks them, so each class lists
// its own pair.
constexpr Row gear[] = {
    st<needs<&PhysicsJointGear::construct>>("construct"), fn<&PhysicsJointGear::getPhase>("getPhase"),
    fn<&PhysicsJointGear::setPhase>("setPhase"),          fn<&PhysicsJointGear::getRatio>("getRatio"),
    fn<&PhysicsJointGear::setRatio>("setRatio"),
};

constexpr Row motor[] = {
    st<needs<&PhysicsJointMotor::construct>>("construct"),
    fn<&PhysicsJointMotor::getRate>("getRate"),
    fn<&PhysicsJointMotor::setRate>("setRate"),
};

}  // namespace

// Binds the base first and then the eleven derived joints, each with its own table. A new joint
// needs a table above and a call here; without the call its rows reach no script.
void bindPhysicsJoints(lua_State* L) {
  bindClass<PhysicsJoint>(L, "cc.PhysicsJoint", "", joint, physicsModule);
  // From here on each class names cc.PhysicsJoint as its base. The string has to match the name
  // bound in the call before, letter for letter, since the compiler cannot check it. Every call
  // also passes physicsModule, so a new joint should do the same.
  bindClass<PhysicsJointFixed>(L, "cc.PhysicsJointFixed", "cc.PhysicsJoint", fixed, physicsModule);
  bindClass<PhysicsJointPin>(L, "cc.PhysicsJointPin", "cc.PhysicsJoint", pin, physicsModule);
  bindClass<PhysicsJointLimit>(L, "cc.PhysicsJointLimit", "cc.PhysicsJoint", limit, physicsModule);
  bindClass<PhysicsJointDistance>(L, "cc.PhysicsJointDistance", "cc.PhysicsJoint", distance, physicsModule);
  bindClass<PhysicsJointSpring>(L, "cc.PhysicsJointSpring", "cc.PhysicsJoint", spring, physicsModule);
  bindClass<PhysicsJointGroove>(L, "cc.PhysicsJointGroove", "cc.PhysicsJoint", groove, physicsModule);
  bindClass<PhysicsJointRotarySpring>(L, "cc.PhysicsJointRotarySpring", "cc.PhysicsJoint", rotarySpring, physicsModule);
  bindClass<PhysicsJointRotaryLimit>(L, "cc.PhysicsJointRotaryLimit", "cc.PhysicsJoint", rotaryLimit, physicsModule);
  bindClass<PhysicsJointRatchet>(L, "cc.PhysicsJointRatchet", "cc.PhysicsJoint", ratchet, physicsModule);
  bindClass<PhysicsJointGear>(L, "cc.PhysicsJointGear", "cc.PhysicsJoint", gear, physicsModule);
  bindClass<PhysicsJointMotor>(L, "cc.PhysicsJointMotor", "cc.PhysicsJoint", motor, physicsModule);
}

}  // namespace engine::script
