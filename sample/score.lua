-- Points, and the best result, which the device keeps until the next time.
local score = {}
local store = cc.UserDefault:getInstance()

function score.best() return store:getIntegerForKey('best') end

function score.create()
  local node = cc.Node:create()
  local total = text('0', 54, WIDTH / 2, HEIGHT - 46)
  node.points = 0
  node:addChild(total)

  -- Adds points and lets them rise where they were made.
  function node:add(points, x, y)
    self.points = self.points + points
    total:setString(self.points)
    total:setScale(1.3)
    total:runAction(cc.ScaleTo:create(0.2, 1))

    local rising = text('+' .. points, 22 + 2 * points, x, y + 20)
    rising:runAction(cc.Sequence:create(cc.Spawn:create(cc.MoveBy:create(0.7, point(0, 50)), cc.FadeOut:create(0.7)),
                                        cc.RemoveSelf:create()))
    self:addChild(rising)
  end

  -- Whether this was the best game so far; then it is kept.
  function node:keep()
    if self.points <= score.best() then return false end
    store:setIntegerForKey('best', self.points)
    store:flush()
    return true
  end

  return node
end

return score
