-- Fireflies need no step for each frame: actions move them and make them glow.
local fireflies = {}
local REACH = 50

local function fly(firefly)
  local x, y = firefly:getPosition()
  local to = point(clamp(x + random(-140, 140), 40, WIDTH - 40), clamp(y + random(-110, 110), 100, HEIGHT - 60))
  local move = cc.MoveTo:create(random(1.5, 3), to)
  firefly:runAction(cc.Sequence:create(cc.EaseSineInOut:create(move), cc.CallFunc:create(fly)))
end

function fireflies.create(lantern)
  local node = cc.Node:create()

  local function add()
    local firefly, core = light(color(120, 180, 30), 0.75), light(color(255, 255, 180), 0.28)
    core:setPosition(64, 64)
    firefly:addChild(core)
    repeat
      firefly:setPosition(random(60, WIDTH - 60), random(120, HEIGHT - 80))
    until not fireflies.near(firefly, lantern, 200)
    firefly:setCascadeOpacityEnabled(true)
    firefly:setOpacity(0)
    local brighten, dim = cc.FadeTo:create(0.7, 255), cc.FadeTo:create(0.7, 110)
    firefly:runAction(cc.RepeatForever:create(cc.Sequence:create(brighten, dim)))
    node:addChild(firefly)
    fly(firefly)
  end
  for _ = 1, 5 do add() end

  -- Calls back for each that the lantern reaches; another one appears for it.
  function node:catch(caught)
    for _, firefly in ipairs(self:getChildren()) do
      if fireflies.near(firefly, lantern, REACH) then
        local x, y = firefly:getPosition()
        firefly:removeFromParent()
        add()
        caught(x, y)
      end
    end
  end

  return node
end

function fireflies.near(a, b, distance)
  local ax, ay = a:getPosition()
  local bx, by = b:getPosition()
  return (ax - bx) ^ 2 + (ay - by) ^ 2 < distance ^ 2
end

return fireflies
