-- Boxes of 10 × 10, laid like bricks 20 rows high in a trough, as they are after three seconds. The same in bare.cpp and
-- in love/pile.lua.
local stage = require 'stage'
local DULL = {density = 0.1, restitution = 0, friction = 0.5}
local boxes = {}

function boxes.box(scene, x, y)
  local sprite = stage.square(scene, x, y)
  sprite:setTextureRect({x = 0, y = 0, width = 10, height = 10})
  sprite:setPhysicsBody(cc.PhysicsBody:createBox({width = 10, height = 10}, DULL))
  return sprite
end

function boxes.build(count)
  local scene, columns = cc.Scene:createWithPhysics(), count / 20
  local width = columns * 11 + 7
  local left = (stage.WIDTH - width) / 2
  scene:setScale(math.min(1, 0.95 * stage.WIDTH / width))
  local trough = cc.Node:create()
  trough:setPosition(left, 200)
  trough:setPhysicsBody(cc.PhysicsBody:createEdgeChain(
    {{x = 0, y = 400}, {x = 0, y = 0}, {x = width, y = 0}, {x = width, y = 400}}, DULL))
  scene:addChild(trough)
  for i = 0, count - 1 do
    local row = math.floor(i / columns)
    boxes.box(scene, left + 6.5 + i % columns * 11 + row % 2 * 5, 200 + 6 + row * 10)
  end
  return scene
end

function boxes.settle(scene)
  local world = scene:getPhysicsWorld()
  world:setAutoStep(false)
  for _ = 1, 180 do world:step(1 / 60) end
  world:setAutoStep(true)
  return scene
end

return boxes
