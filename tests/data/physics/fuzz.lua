-- For PhysicsFuzzTest.cpp, which calls round() with frames between.
local random = math.random
local function pick(list) return list[random(math.max(#list, 1))] end
local extremes = {0, 0, -1, 1e-40, 1e-9, 1e4, 9e8, -9e8, 1e30, 3e38, 1 / 0, -1 / 0, 0 / 0}
local function number() return random(5) == 1 and pick(extremes) or random(0, 12) end
local function point() return v(number(), number()) end
local function flag() return random(3) > 1 end
local function material() return {density = number(), restitution = number() / 12, friction = number()} end
local function points() return {point(), point(), point()} end

local inner = cc.Scene:createWithPhysics()
scene:addChild(inner)
local scenes, nodes = {scene, scene, inner}, {}
local function anyWorld() return pick(scenes):getPhysicsWorld() end
local function node()
  local i = random(12)
  if not nodes[i] or tolua.isnull(nodes[i]) then nodes[i] = cc.Node:create() pick(scenes):addChild(nodes[i]) end
  return nodes[i]
end
local function newShape()
  local made = pick {
    function() return cc.PhysicsShapeCircle:create(number(), material(), point()) end,
    function() return cc.PhysicsShapeBox:create(size(number(), number()), material()) end,
    function() return cc.PhysicsShapePolygon:create(points(), material()) end,
    function() return cc.PhysicsShapeEdgeChain:create(points(), material(), number()) end,
  }() or cc.PhysicsShapeBox:create(size(10, 10), DULL)
  made:setContactTestBitmask(flag() and -1 or 0)
  return made
end
local function body()
  local carrier = node()
  local found = carrier:getPhysicsBody() or cc.PhysicsBody:create()
  if not found:getFirstShape() then found:addShape(newShape(), flag()) end
  carrier:setPhysicsBody(found)
  return found
end
local function shape() return pick(body():getShapes()) or newShape() end

local arguments = {n = number, p = point, f = flag, m = material, b = body, s = shape, S = newShape, N = node}
local function call(object, entry)  -- "name kinds"
  local name, kinds = entry:match '(%S+) ?(.*)'
  local values = {}
  for i = 1, #kinds do values[i] = arguments[kinds:sub(i, i)]() end
  if type(object) == 'table' or not tolua.isnull(object) and object[name] then return object[name](object, unpack(values)) end
end
local function calls(subject, entries) return function() local object = subject() if object then call(object, pick(entries)) end end end

local joints = {Fixed = 'p', Pin = 'p', Limit = 'ppnn', Distance = 'pp', Spring = 'ppnn', Groove = 'ppp',
  RotarySpring = 'nn', RotaryLimit = 'nn', Ratchet = 'nn', Gear = 'nn', Motor = 'n'}
local kinds = {}
for kind in pairs(joints) do kinds[#kinds + 1] = kind end
table.sort(kinds)

local changes = {
  calls(body, {'setMass n', 'setMoment n', 'addMass n', 'setDynamic f', 'setEnable f', 'setRotationEnable f',
    'setGravityEnable f', 'setResting f', 'setVelocity p', 'setAngularVelocity n', 'applyForce pp', 'applyImpulse pp',
    'applyTorque n', 'resetForces', 'setVelocityLimit n', 'setLinearDamping n', 'setPositionOffset p',
    'setRotationOffset n', 'addShape S', 'addShape s', 'removeShape s', 'removeAllShapes', 'removeFromWorld'}),
  calls(shape, {'setMaterial m', 'setMass n', 'setMoment n', 'setGroup n', 'containsPoint p', 'getCenter'}),
  calls(node, {'setPosition p', 'setPosition p', 'setRotation n', 'setScale n', 'setScaleX n', 'setPhysicsBody b',
    'addChild N', 'removeFromParent', 'removeFromPhysicsWorld'}),
  calls(function() return pick(body():getJoints()) end, {'setEnable f', 'setCollisionEnable f', 'setMaxForce n',
    'removeFormWorld', 'setAnchr2 p', 'setMin n', 'setMax n', 'setRatio n', 'setRatchet n', 'setGrooveB p', 'setDamping n'}),
  calls(anyWorld, {'getShapes p', 'getShape p', 'setDebugDrawMask n', 'step n', 'setAutoStep f', 'setGravity p'}),
  function() pick(scenes):addChild(node()) end,
  function() node():setPosition(random(10), random(10)) end,
  function()
    local kind = pick(kinds)
    local joint = call(cc['PhysicsJoint' .. kind], 'construct bb' .. joints[kind])
    if joint then anyWorld():addJoint(joint) end
  end,
  function() if random(20) == 1 then anyWorld():removeAllBodies() end end,
}

handled = 0
local depth = 0
local function handler(_, solve)
  handled = handled + 1
  if depth > 2 or random(8) > 1 then return true end
  depth = depth + 1
  if type(solve) == 'userdata' then call(solve, pick {'setFriction n', 'setRestitution n', 'setSurfaceVelocity p', 'ignore'}) end
  pick(changes)()
  depth = depth - 1
  return flag()
end
listen {[BEGIN] = handler, [PRESOLVE] = handler, [POSTSOLVE] = handler, [SEPARATE] = handler}

function round()
  for _ = 1, 10 do
    pick(changes)()
    pick(changes)()
    steps(1)
  end
  anyWorld():rayCast(handler, point(), point())
  for _, each in ipairs(world:getAllBodies()) do
    local sum = each:getPosition().x + each:getRotation() + each:getVelocity().y + each:getAngularVelocity()
    assert(sum == sum, 'not a number')
  end
end
