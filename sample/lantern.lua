-- The lantern is carried towards its goal, no faster than one can walk. What it gathers circles around it.
local sparks = require 'sparks'
local lantern = {}
local SPEED = 420  -- points in a second
local FULL = 10    -- fireflies in the circle

function lantern.create(x, y)
  local node = cc.Node:create()
  node:setPosition(x, y)
  node.goal, node.gathered = point(x, y), 0

  local glow = cc.Node:create()
  glow:addChild(light(color(150, 70, 14), 5))
  glow:addChild(light(color(190, 120, 50), 2))
  local grow, shrink = cc.ScaleTo:create(0.3, 1.06), cc.ScaleTo:create(0.4, 0.98)
  glow:runAction(cc.RepeatForever:create(cc.Sequence:create(grow, shrink)))
  local body, circle = cc.Sprite:create('art/lantern.png'), cc.Node:create()
  circle:runAction(cc.RepeatForever:create(cc.RotateBy:create(5, 360)))
  for _, part in ipairs {glow, sparks.embers(), body, circle} do node:addChild(part) end

  function node:step(seconds)
    local x, y = self:getPosition()
    local dx, dy = self.goal.x - x, self.goal.y - y
    local way = math.sqrt(dx * dx + dy * dy)
    body:setRotation(clamp(dx / 10, -18, 18))  -- it swings as it is carried
    if way < 1 then return end
    local step = math.min(way * 8, SPEED) * seconds  -- slower near the goal
    self:setPosition(clamp(x + dx / way * step, 30, WIDTH - 30), clamp(y + dy / way * step, 50, HEIGHT - 50))
  end

  -- Takes the firefly at x, y into the circle. True when that is full now.
  function node:gather(x, y)
    local angle = 2 * math.pi * self.gathered / FULL
    local firefly = light(color(170, 230, 70), 0.4)
    firefly:setPosition(circle:convertToNodeSpace(point(x, y)))
    firefly:runAction(cc.MoveTo:create(0.25, point(74 * math.cos(angle), 74 * math.sin(angle))))
    circle:addChild(firefly)
    self.gathered = self.gathered + 1
    return self.gathered == FULL
  end

  -- Lets the gathered ones fly, and tells how many there were.
  function node:release()
    for _, firefly in ipairs(circle:getChildren()) do
      local x, y = firefly:getPosition()
      firefly:stopAllActions()
      firefly:runAction(cc.Sequence:create(
        cc.Spawn:create(cc.EaseSineOut:create(cc.MoveBy:create(0.9, point(4 * x, 4 * y))), cc.FadeOut:create(0.9)),
        cc.RemoveSelf:create()))
    end
    local count = self.gathered
    self.gathered = 0
    return count
  end

  -- A wave of light that grows and fades.
  function node:flare()
    local wave = light(color(255, 225, 150), 1)
    wave:runAction(cc.Sequence:create(cc.Spawn:create(cc.ScaleTo:create(0.6, 9), cc.FadeOut:create(0.6)),
                                      cc.RemoveSelf:create()))
    self:addChild(wave)
  end

  function node:goOut()
    for _, part in ipairs(glow:getChildren()) do part:runAction(cc.FadeOut:create(0.6)) end
    body:runAction(cc.TintTo:create(0.6, 70, 74, 110))
  end

  return node
end

return lantern
