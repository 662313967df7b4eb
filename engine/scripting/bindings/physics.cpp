// The worlds and contacts of engine/physics, and its records as tables.
#include "engine/scripting/bindings/physics.h"

#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/scene/core/Scene.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"

namespace engine::script {

namespace {

// Pairs the key in a script's table with the member it stands for. Reading and pushing a material
// both walk this list, so a field added here crosses in both directions under the same key.
constexpr std::pair<const char*, float PhysicsShapeMaterial::*> materialFields[] = {
    {"density", &PhysicsShapeMaterial::density},
    {"restitution", &PhysicsShapeMaterial::restitution},
    {"friction", &PhysicsShapeMaterial::friction},
};

// ---- Nodes and scenes ----

// These five let a wrong count of arguments pass in silence.
void letPass(Rest) {}
// F comes first and letPass last, because letPass takes any arguments at all. A call that does not
// fit F by its count ends there, does nothing and returns no value, where other rows would report
// it.
template <auto... F>
constexpr Row anyCount(const char* name, const char* form) {
  return own<F..., letPass>(name, 0).takes(form);
}

// OrNil lets a script pass nil for the body. The body of a node is looked up on the physics side,
// with PhysicsBody::of, and not through a method of Node.
constexpr Row node[] = {
    anyCount<[](Node& self, OrNil<PhysicsBody> body) { self.setPhysicsBody(body); }>("setPhysicsBody",
                                                                                     "(body: cc.PhysicsBody or nil)"),
    anyCount<[](Node& self) { return PhysicsBody::of(&self); }>("getPhysicsBody", "()"),
    anyCount<&Node::removeFromPhysicsWorld>("removeFromPhysicsWorld", "()"),
};

constexpr Row scene[] = {
    anyCount<&Scene::createWithPhysics>("createWithPhysics", "()"),
    anyCount<[](Scene& self) { return PhysicsWorld::of(&self); }>("getPhysicsWorld", "()"),
};

// ---- Worlds ----

PhysicsQueryCallback asking(const Handler& found) {
  // The handler is captured by reference, so the callback must not outlive it. That holds for
  // queryRect and queryPoint, which use it while their own parameter still exists. A result of 0
  // from the script stops the query and any other lets it go on.
  return [&found](PhysicsWorld& world, PhysicsShape& shape, void*) { return found(&world, &shape) != 0; };
}

// removeBody has two overloads, one for a number and one for the body itself, and as<...> picks
// each of them by its signature. The true for removeJoint and removeAllJoints is the value of the
// last argument when a script leaves it out.
constexpr Row world[] = {
    fn<&PhysicsWorld::getScene>("getScene"),
    over<as<void(int)>(&PhysicsWorld::removeBody), as<void(PhysicsBody*)>(&PhysicsWorld::removeBody)>("removeBody", 1),
    fn<&PhysicsWorld::removeAllBodies>("removeAllBodies"),
    fn<&PhysicsWorld::getAllBodies>("getAllBodies"),
    fn<&PhysicsWorld::getBody>("getBody"),
    fn<needs<&PhysicsWorld::addJoint>>("addJoint"),
    fn<&PhysicsWorld::removeJoint, true>("removeJoint"),
    fn<&PhysicsWorld::removeAllJoints, true>("removeAllJoints"),
    fn<&PhysicsWorld::step>("step"),
    fn<&PhysicsWorld::isAutoStep>("isAutoStep"),
    fn<&PhysicsWorld::setAutoStep>("setAutoStep"),
    fn<&PhysicsWorld::getSpeed>("getSpeed"),
    fn<&PhysicsWorld::setSpeed>("setSpeed"),
    fn<&PhysicsWorld::getUpdateRate>("getUpdateRate"),
    fn<&PhysicsWorld::setUpdateRate>("setUpdateRate"),
    fn<&PhysicsWorld::getSubsteps>("getSubsteps"),
    fn<&PhysicsWorld::setSubsteps>("setSubsteps"),
    fn<&PhysicsWorld::getGravity>("getGravity"),
    fn<&PhysicsWorld::setGravity>("setGravity"),
    quiet<[](PhysicsWorld& self, Handler hit, const Vec2& start, const Vec2& end) {
      // The hit is pushed as a fresh table by Conv<PhysicsRayCastInfo>. The captured handler lives
      // as long as the rayCast call, and a result of 0 ends the search.
      self.rayCast([&](PhysicsWorld& world, const PhysicsRayCastInfo& info, void*) { return hit(&world, info) != 0; },
                   start, end);
    }>("rayCast")
        .takes("(function(world, {shape, start, ended, contact, normal, fraction}) → go on: boolean, start: Vec2, end: "
               "Vec2)"),
    quiet<[](PhysicsWorld& self, Handler found, const Rect& rect) { self.queryRect(asking(found), rect); }>("queryRect")
        .takes("(function(world, shape) → go on: boolean, rect: Rect)"),
    quiet<[](PhysicsWorld& self, Handler found, const Vec2& point) { self.queryPoint(asking(found), point); }>(
        "queryPoint")
        .takes("(function(world, shape) → go on: boolean, point: Vec2)"),
    fn<&PhysicsWorld::getShapes>("getShapes"),
    fn<&PhysicsWorld::getShape>("getShape"),
    fn<&PhysicsWorld::getDebugDrawMask>("getDebugDrawMask"),
    fn<&PhysicsWorld::setDebugDrawMask>("setDebugDrawMask"),
};

// bindPhysics copies these into the class table, so scripts read them as
// cc.PhysicsWorld.DEBUGDRAW_ALL and the like. Storing them as int makes plain numbers of the
// enumerators.
constexpr std::pair<const char*, int> debugDrawMasks[] = {
    {"DEBUGDRAW_NONE", PhysicsWorld::DEBUGDRAW_NONE},   {"DEBUGDRAW_SHAPE", PhysicsWorld::DEBUGDRAW_SHAPE},
    {"DEBUGDRAW_JOINT", PhysicsWorld::DEBUGDRAW_JOINT}, {"DEBUGDRAW_CONTACT", PhysicsWorld::DEBUGDRAW_CONTACT},
    {"DEBUGDRAW_ALL", PhysicsWorld::DEBUGDRAW_ALL},
};

// ---- Contacts ----

constexpr Row contact[] = {
    fn<&PhysicsContact::getShapeA>("getShapeA"),
    fn<&PhysicsContact::getShapeB>("getShapeB"),
    fn<&PhysicsContact::getEventCode>("getEventCode"),
    fn<&PhysicsContact::getContactData>("getContactData"),
    fn<&PhysicsContact::getPreContactData>("getPreContactData"),
};

// These getters serve two classes: bindPhysics gives them to the post-solve record and to the
// pre-solve record, which derives from it in C++.
constexpr Row postSolve[] = {
    fn<&PhysicsContactPostSolve::getRestitution>("getRestitution"),
    fn<&PhysicsContactPostSolve::getFriction>("getFriction"),
    fn<&PhysicsContactPostSolve::getSurfaceVelocity>("getSurfaceVelocity"),
};

// The part that just the pre-solve record has: it can still change the values of the contact or
// ignore it. bindPhysics adds these rows to the getters above.
constexpr Row preSolve[] = {
    fn<&PhysicsContactPreSolve::setRestitution>("setRestitution"),
    fn<&PhysicsContactPreSolve::setFriction>("setFriction"),
    fn<&PhysicsContactPreSolve::setSurfaceVelocity>("setSurfaceVelocity"),
    fn<&PhysicsContactPreSolve::ignore>("ignore"),
};

// ---- Listeners ----

// Makes the callback of that kind call the listener's script function. False for a kind of another class.
bool listen(EventListenerPhysicsContact* listener, HandlerType kind) {
  // The callback is stored in the listener, so a counted pointer back to it would form a ring and
  // the listener would never be freed; hence the weak one. The generic arguments let one lambda
  // serve callbacks with and without a solve record.
  const auto tell = [watched = WeakPtr<EventListener>(listener), kind](auto&... arguments) {
    // The arguments arrive as references and are passed on as pointers, the form in which objects
    // go to scripts. The number from the script becomes a bool; where a callback has no result, it
    // is dropped.
    return ScriptHandlerMgr::getInstance()->call(watched, kind, &arguments...) != 0;
  };
  switch (kind) {
    case HandlerType::EVENT_PHYSICS_CONTACT_BEGIN:
      listener->onContactBegin = tell;
      return true;
    case HandlerType::EVENT_PHYSICS_CONTACT_PRESOLVE:
      listener->onContactPreSolve = tell;
      return true;
    case HandlerType::EVENT_PHYSICS_CONTACT_POSTSOLVE:
      listener->onContactPostSolve = tell;
      return true;
    case HandlerType::EVENT_PHYSICS_CONTACT_SEPARATE:
      listener->onContactSeparate = tell;
      return true;
    default:
      // The caller relies on this answer: registerScriptHandler stores no function for a kind that
      // has no callback here.
      return false;
  }
}

// The copied callbacks would call the functions of the first listener.
EventListenerPhysicsContact* cloneForScripts(EventListenerPhysicsContact& self) {
  EventListenerPhysicsContact* copy = self.clone();
  const auto manager = ScriptHandlerMgr::getInstance();
  // The functions must be copied first, because the loop below asks which kinds the copy has.
  manager->copyHandlers(&self, copy);
  // Walks the contact kinds by number, so the enumerators from BEGIN to SEPARATE must stay in one
  // unbroken run with these two at its ends. For a kind that has a function, listen puts in a
  // callback that watches the copy; a kind without one keeps what clone() gave it.
  for (int kind = int(HandlerType::EVENT_PHYSICS_CONTACT_BEGIN);
       kind <= int(HandlerType::EVENT_PHYSICS_CONTACT_SEPARATE); ++kind)
    if (manager->lookupHandler(copy, HandlerType(kind))) listen(copy, HandlerType(kind));
  return copy;
}

constexpr Row listener[] = {
    st<&EventListenerPhysicsContact::create>("create"),
    quiet<cloneForScripts>("clone"),
    fn<needs<&EventListenerPhysicsContact::hitTest>>("hitTest"),
    own<[](EventListenerPhysicsContact& self, Handler handler, Lax<int> kind) {
      // Here the script's number is the HandlerType itself, not a distance from a first kind. The
      // callback is set before the function is filed, and a kind that listen refuses changes
      // nothing.
      if (listen(&self, HandlerType(kind.value)))
        ScriptHandlerMgr::getInstance()->registerScriptHandler(&self, handler, HandlerType(kind.value));
    }>("registerScriptHandler", 2)
        .says("'registerScriptHandler'")
        .takes("(function(contact, solve) → collide: boolean, kind: Event)"),
};

// Just create differs between the filtering listeners. The rest, registerScriptHandler and clone
// included, comes from their base class on the script side.
template <class T>
constexpr Row filtering[] = {
    st<&T::create>("create"),
};

// The base is found by its name, so cc.EventListenerPhysicsContact has to be bound before this is
// called.
template <class T>
void bindFiltering(lua_State* L, const char* name) {
  bindClass<T>(L, name, "cc.EventListenerPhysicsContact", filtering<T>, physicsModule);
}

}  // namespace

// ---- Records ----

bool Conv<PhysicsShapeMaterial>::read(lua_State* L, int index, PhysicsShapeMaterial& to) {
  // Anything but a table is refused, and the material keeps the values it had.
  if (!lua_istable(L, index)) return false;
  for (const auto& [name, field] : materialFields) {
    lua_getfield(L, index, name);
    // A missing field reads as nil, which becomes 0 and not the usual value of a material:
    // {density = 2} gives restitution 0 and friction 0.
    to.*field = float(lua_tonumber(L, -1));
    lua_pop(L, 1);
  }
  return true;
}

// Leaves one new table on the stack. It is a copy, so a script that changes it must pass it to
// setMaterial for the change to count.
void Conv<PhysicsShapeMaterial>::push(lua_State* L, const PhysicsShapeMaterial& value) {
  lua_newtable(L);
  for (const auto& [name, field] : materialFields) setField(L, name, value.*field);
}

void Conv<PhysicsRayCastInfo>::push(lua_State* L, const PhysicsRayCastInfo& value) {
  lua_newtable(L);
  setField(L, "shape", value.shape);
  setField(L, "start", value.start);
  // The key is not "end" because that is a reserved word in Lua, and info.end would not parse.
  setField(L, "ended", value.end);
  setField(L, "contact", value.contact);
  setField(L, "normal", value.normal);
  setField(L, "fraction", value.fraction);
}

void Conv<const PhysicsContactData*>::push(lua_State* L, const PhysicsContactData* value) {
  // A contact may have no data, for instance no earlier one, and the script then sees nil instead
  // of a table.
  if (!value) return lua_pushnil(L);
  lua_newtable(L);
  // Copies just the first count points, as the rest of the array holds nothing of this contact.
  // With a count of 1 the script gets a list of one point.
  setField(L, "points", std::vector<Vec2>(value->points, value->points + value->count));
  setField(L, "normal", value->normal);
  setField(L, "POINT_MAX", PhysicsContactData::POINT_MAX);
}

void bindPhysics(lua_State* L) {
  // These two add to classes bound elsewhere, so cc.Node and cc.Scene must exist before this
  // function runs.
  addRows(L, typeOf<Node>, node);
  addRows(L, typeOf<Scene>, scene);

  bindClass<PhysicsWorld>(L, "cc.PhysicsWorld", "", world, physicsModule);
  // Fetches the table of the class's functions through the registry reference in typeOf, which is
  // filled in once bindClass has run. The loop writes into the table on top of the stack, and the
  // pop after it restores the stack.
  lua_rawgeti(L, LUA_REGISTRYINDEX, typeOf<PhysicsWorld>.functions);
  for (const auto& [name, mask] : debugDrawMasks) setField(L, name, mask);
  lua_pop(L, 1);
  lua_pushnumber(L, PHYSICS_INFINITY);
  lua_setglobal(L, "PHYSICS_INFINITY");

  bindClass<PhysicsContact>(L, "cc.PhysicsContact", "cc.EventCustom", contact, physicsModule);
  bindClass<PhysicsContactPostSolve>(L, "cc.PhysicsContactPostSolve", "", postSolve, physicsModule);
  // Bound with the getters of the post-solve record, then extended by its own setters. The two are
  // separate classes for scripts, so nothing is inherited and the getters have to be given twice.
  bindClass<PhysicsContactPreSolve>(L, "cc.PhysicsContactPreSolve", "", postSolve, physicsModule);
  addRows(L, typeOf<PhysicsContactPreSolve>, preSolve);

  bindClass<EventListenerPhysicsContact>(L, "cc.EventListenerPhysicsContact", "cc.EventListenerCustom", listener,
                                         physicsModule);
  bindFiltering<EventListenerPhysicsContactWithBodies>(L, "cc.EventListenerPhysicsContactWithBodies");
  bindFiltering<EventListenerPhysicsContactWithShapes>(L, "cc.EventListenerPhysicsContactWithShapes");
  bindFiltering<EventListenerPhysicsContactWithGroup>(L, "cc.EventListenerPhysicsContactWithGroup");
}

}  // namespace engine::script
