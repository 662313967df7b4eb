-- A wrecking ball, a wall of crates and a mill. Drag anything; a click into the air drops a marble.
local numbers = require 'numbers'
local scene = cc.Scene:createWithPhysics()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 36, g = 44, b = 78, a = 255}, {r = 92, g = 74, b = 112, a = 255}))
local world = scene:getPhysicsWorld()
world:setGravity({x = 0, y = -700})
world:setSubsteps(4)  -- stacks and chains are firmer for short steps

local function at(x, y) return {x = x, y = y} end
local function color(r, g, b) return {r = r / 255, g = g / 255, b = b / 255, a = 1} end
local SLATE, STEEL, CORAL, MINT = color(24, 28, 52), color(176, 188, 214), color(255, 112, 96), color(104, 222, 186)
local WOOD = {color(244, 182, 92), color(232, 158, 72), color(250, 204, 128)}

local function add(body, x, y)  -- the body turns about its node's position, so the picture is drawn around that
  local node = cc.DrawNode:create()
  node:setPhysicsBody(body)
  node:setPosition(x, y)
  scene:addChild(node)
  return node
end
local function box(x, y, width, height, fill)
  local material = {density = 0.001, restitution = 0.1, friction = 0.8}
  local node = add(cc.PhysicsBody:createBox({width = width, height = height}, material), x, y)
  node:drawSolidRect(at(1 - width / 2, 1 - height / 2), at(width / 2 - 1, height / 2 - 1), fill)
  return node:getPhysicsBody()
end
local function ball(x, y, radius, density, fill)
  local node = add(cc.PhysicsBody:createCircle(radius, {density = density, restitution = 0.9, friction = 0.5}), x, y)
  node:drawDot(at(0, 0), radius, fill)
  node:drawDot(at(radius * 0.45, 0), radius / 5, color(255, 255, 255))
  return node:getPhysicsBody()
end

local ground = box(480, -70, 1200, 260, SLATE)
ground:setDynamic(false)
add(cc.PhysicsBody:createEdgeBox({width = 1040, height = 2000}, {friction = 0.5, restitution = 0.5}, 40), 480, 640)

for row = 0, 6 do
  for column = 0, 6 - row do
    box(430 + (column + row / 2) * 44, 80 + row * 40, 42, 40, WOOD[(row + column * 2) % 3 + 1]):setContactTestBitmask(1)
  end
end

-- The ball hangs on links, each pinned to the one before, and a rope keeps the chain from stretching.
local last = ground
for i = 1, 10 do
  local link = box(395 - i * 30, 500, 32, 10, STEEL)
  link:setMass(3)
  link:setGroup(-1)  -- those of one negative group pass through each other
  world:addJoint(cc.PhysicsJointPin:construct(last, link, at(410 - i * 30, 500)))
  last = link
end
local wrecker = ball(46, 500, 38, 0.005, CORAL)
wrecker:setGroup(-1)
wrecker:setContactTestBitmask(1)
world:addJoint(cc.PhysicsJointPin:construct(last, wrecker, at(80, 500)))
world:addJoint(cc.PhysicsJointLimit:construct(ground, wrecker, ground:world2Local(at(380, 500)), at(0, 0)))
ball(380, 500, 12, 1, SLATE):setEnable(false)  -- the hook is only to be seen

local mill = box(830, 330, 190, 18, MINT)
world:addJoint(cc.PhysicsJointPin:construct(ground, mill, at(830, 330)))
world:addJoint(cc.PhysicsJointMotor:construct(ground, mill, -1.2))
for i = 1, 6 do ball(770 + i * 18, 380 + i * 70, 13, 0.001, STEEL) end

local function caption(text, size, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(480, y)
  scene:addChild(label, 1)
  return label
end
caption('Physics', 36, 600)
caption('Drag the ball or a crate; click into the air for a marble', 20, 564)

local hits, score = 0, caption('No hits yet', 22, 30)
local listener = cc.EventListenerPhysicsContact:create()
listener:registerScriptHandler(function(contact)
  if contact:getShapeA():getBody() == wrecker or contact:getShapeB():getBody() == wrecker then
    hits = hits + 1
    score:setString('Hits: ' .. hits)
  end
  return true  -- or the two would pass through each other
end, numbers.Event.CONTACT_BEGIN)
scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)

-- The hand is a static body without a shape, and pulls with a pin of limited force.
local hand, grip = add(cc.PhysicsBody:create(), 0, 0), nil
hand:getPhysicsBody():setDynamic(false)
local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(phase, x, y)
  hand:setPosition(x, y)
  if phase == 'moved' then return end
  if grip then world:removeJoint(grip) grip = nil end
  if phase ~= 'began' then return end
  local shape = world:getShape(at(x, y))
  if shape then
    grip = cc.PhysicsJointPin:construct(hand:getPhysicsBody(), shape:getBody(), at(x, y))
    grip:setMaxForce(8000 * shape:getBody():getMass())
    world:addJoint(grip)
  else
    ball(x, y, 13, 0.002, STEEL)
  end
  return true
end)
scene:addChild(touches)
