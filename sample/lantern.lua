-- The lantern follows the finger, a little late, and its light flickers.
local lantern = {}

function lantern.create()
  local node = cc.Node:create()
  node:setPosition(WIDTH / 2, HEIGHT / 2)
  node.goal = point(WIDTH / 2, HEIGHT / 2)

  local glow = light('art/glow.png', color(255, 190, 90), 4.5)
  glow:runAction(cc.RepeatForever:create(cc.Sequence:create(cc.ScaleTo:create(0.3, 4.8), cc.ScaleTo:create(0.4, 4.4))))
  node:addChild(glow)
  node:addChild(cc.Sprite:create('art/lantern.png'))

  function node:step(seconds)
    local x, y = self:getPosition()
    local share = 1 - math.exp(-10 * seconds)  -- of the way that is left, however long the frame was
    self:setPosition(x + (self.goal.x - x) * share, y + (self.goal.y - y) * share)
    self:setRotation((self.goal.x - x) / 12)   -- it swings as it is carried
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
    self:runAction(cc.TintTo:create(0.6, 90, 90, 110))
  end

  return node
end

return lantern
