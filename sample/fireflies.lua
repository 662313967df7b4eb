-- Fireflies need no step for each frame: actions move them and make them glow.
local fireflies = {}
local REACH = 48

local function fly(firefly)
  local x, y = firefly:getPosition()
  local time = random(1.5, 3)
  local to = point(math.max(40, math.min(WIDTH - 40, x + random(-140, 140))),
                   math.max(90, math.min(HEIGHT - 60, y + random(-110, 110))))
  firefly:runAction(cc.Sequence:create(cc.EaseSineInOut:create(cc.MoveTo:create(time, to)), cc.CallFunc:create(fly)))
end

function fireflies.create(lantern)
  local node = cc.Node:create()

  local function add()
    local firefly = light('art/glow.png', color(150, 220, 60), 0.8)
    firefly:addChild(light('art/spark.png', color(255, 255, 220), 0.5))
    firefly:getChildren()[1]:setPosition(64, 64)
    repeat
      firefly:setPosition(random(60, WIDTH - 60), random(110, HEIGHT - 80))
    until not fireflies.near(firefly, lantern, 200)
    firefly:setOpacity(0)
    firefly:runAction(cc.RepeatForever:create(cc.Sequence:create(cc.FadeTo:create(0.6, 255), cc.FadeTo:create(0.6, 130))))
    node:addChild(firefly)
    fly(firefly)
  end
  for _ = 1, 7 do add() end

  -- Takes those that the lantern reaches, and calls back for each.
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
