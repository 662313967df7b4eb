-- The lantern is carried after the finger, no faster than one can walk, and its light flickers.
local lantern = {}
local SPEED = 460  -- points of the picture in a second

function lantern.create()
  local node = cc.Node:create()
  node:setPosition(WIDTH / 2, HEIGHT / 2)
  node.goal = point(WIDTH / 2, HEIGHT / 2)

  local glow = light('art/glow.png', color(190, 125, 50), 4.5)
  glow:runAction(cc.RepeatForever:create(cc.Sequence:create(cc.ScaleTo:create(0.3, 4.8), cc.ScaleTo:create(0.4, 4.4))))
  node:addChild(glow)
  local body = cc.Sprite:create('art/lantern.png')
  node:addChild(body)

  function node:step(seconds)
    local x, y = self:getPosition()
    local dx, dy = self.goal.x - x, self.goal.y - y
    local way = math.sqrt(dx * dx + dy * dy)
    local step = math.min(way * 8, SPEED) * seconds  -- slower near the goal
    if way < 1 then return end
    self:setPosition(x + dx / way * step, y + dy / way * step)
    self:setRotation(math.max(-20, math.min(20, dx / 12)))  -- it swings as it is carried
  end

  -- A wave of light that grows and fades.
  function node:flare()
    local wave = light('art/glow.png', color(255, 225, 150), 1)
    wave:runAction(cc.Spawn:create(cc.ScaleTo:create(0.5, 9), cc.FadeOut:create(0.5)))
    wave:runAction(cc.Sequence:create(cc.DelayTime:create(0.5), cc.RemoveSelf:create()))
    self:addChild(wave)
  end

  function node:goOut()
    glow:stopAllActions()
    glow:runAction(cc.Spawn:create(cc.ScaleTo:create(0.6, 0.5), cc.FadeOut:create(0.6)))
    body:runAction(cc.TintTo:create(0.6, 80, 80, 110))
  end

  return node
end

return lantern
