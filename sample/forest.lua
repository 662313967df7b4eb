-- The wood at night: a sky of two colours, stars that twinkle, a moon, and the dark edge of the trees.
local forest = {}

local function twinkle(star)
  local time = random(0.8, 2.5)
  local dim, bright = cc.FadeTo:create(time, 60), cc.FadeTo:create(time, 220)
  star:runAction(cc.RepeatForever:create(cc.Sequence:create(dim, bright)))
end

function forest.create()
  local node = cc.Node:create()
  node:addChild(cc.LayerGradient:create(color4(12, 16, 40, 255), color4(44, 62, 96, 255)))

  for _ = 1, 60 do
    local star = light('art/glow.png', color(200, 215, 255), random(0.04, 0.12))
    star:setPosition(random(0, WIDTH), random(200, HEIGHT))
    node:addChild(star)
    twinkle(star)
  end

  local shine, moon = light('art/glow.png', color(90, 95, 110), 4), cc.Sprite:create('art/moon.png')
  for _, part in ipairs {shine, moon} do
    part:setPosition(780, 500)
    node:addChild(part)
  end
  moon:setScale(0.8)

  local wood = cc.Sprite:create('art/wood.png')
  wood:setAnchorPoint(0, 0)
  node:addChild(wood)
  return node
end

return forest
