-- The wood at night: a sky of two colours, stars that twinkle, a moon, and one picture of trees in three distances.
local sparks = require 'sparks'
local forest = {}

local function twinkling()
  local star = light(color(190, 205, 255), random(0.03, 0.09))
  star:setPosition(random(0, WIDTH), random(HEIGHT * 0.35, HEIGHT))
  local time = random(0.8, 2.5)
  local dim, bright = cc.FadeTo:create(time, 60), cc.FadeTo:create(time, 230)
  star:runAction(cc.RepeatForever:create(cc.Sequence:create(dim, bright)))
  return star
end

local function trees(tint, scale, shift)
  local wood = cc.Sprite:create('art/wood.png')
  wood:setAnchorPoint(0, 0)
  wood:setColor(tint)
  wood:setScale(math.max(1, WIDTH / 960) * scale)
  wood:setPosition(shift, 0)
  return wood
end

function forest.create()
  local node = cc.Node:create()
  node:addChild(cc.LayerGradient:create(color4(9, 12, 38, 255), color4(52, 74, 112, 255)))
  for _ = 1, 70 do node:addChild(twinkling()) end

  local shine, moon = light(color(70, 76, 96), 4.5), cc.Sprite:create('art/moon.png')
  for _, part in ipairs {shine, moon} do
    part:setPosition(WIDTH - 150, HEIGHT - 110)
    node:addChild(part)
  end

  node:addChild(trees(color(36, 52, 86), 1.5, -300))
  node:addChild(trees(color(20, 30, 54), 1.2, -90))
  node:addChild(sparks.dust())
  node:addChild(trees(color(6, 9, 20), 1, 0))
  return node
end

return forest
