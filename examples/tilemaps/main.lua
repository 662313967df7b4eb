-- A walk on a tile map: its layers, the properties of its tiles, and an object that marks the start.
local director = cc.Director:getInstance()
director:setProjection(require('numbers').Projection._2D)  -- true to the pixel: no seams between tiles
local scene = cc.Scene:create()
director:runWithScene(scene)

local map = cc.TMXTiledMap:create('art/island.tmx')
scene:addChild(map)
local ground, things = map:getLayer('ground'), map:getLayer('things')
local SIDE, ROWS = map:getContentSize().width / map:getMapSize().width, map:getMapSize().height

-- Cells count from the upper left corner, points from the lower left.
local function cellAt(x, y) return {x = math.floor(x / SIDE), y = ROWS - 1 - math.floor(y / SIDE)} end

local function kindOf(layer, cell)
  local gid = layer:getTileGIDAt(cell)
  local properties = map:getPropertiesForGID(gid)
  return type(properties) == 'table' and properties.kind
end

local start = map:getObjectGroup('places'):getObject('start')
local walker = cc.Sprite:create('art/walker.png')
walker:setPosition(start.x + SIDE / 2, start.y + SIDE / 2)
map:addChild(walker, 10)

-- The map moves so that the walker stays in the window.
local size = map:getContentSize()
map:runAction(cc.Follow:create(walker, {x = 0, y = 0, width = size.width, height = size.height}))

scene:addChild(cc.LayerColor:create({r = 16, g = 40, b = 64, a = 200}, 960, 56))
local caption = cc.Label:createWithTTF('Click to walk to the berries', 'font/Quicksand-Medium.ttf', 24)
caption:setPosition(480, 28)
scene:addChild(caption)

local goal, eaten = nil, 0
local function sign(number) return number > 0 and 1 or number < 0 and -1 or 0 end

local function step()
  local here = cellAt(walker:getPosition())
  if kindOf(things, here) == 'food' then
    things:removeTileAt(here)
    eaten = eaten + 1
    caption:setString('Berries eaten: ' .. eaten)
  end
  for _, way in ipairs {{x = sign(goal.x - here.x), y = 0}, {x = 0, y = sign(goal.y - here.y)}} do
    local there = {x = here.x + way.x, y = here.y + way.y}
    if way.x ~= way.y and kindOf(ground, there) ~= 'blocked' and kindOf(things, there) ~= 'blocked' then
      local move = cc.MoveBy:create(0.2, {x = way.x * SIDE, y = -way.y * SIDE})
      return walker:runAction(cc.Sequence:create(move, cc.CallFunc:create(step)))
    end
  end
end

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(phase, x, y)
  local point = map:convertToNodeSpace({x = x, y = y})
  goal = cellAt(point.x, point.y)
  if walker:getNumberOfRunningActions() == 0 then step() end
end)
scene:addChild(touches)
