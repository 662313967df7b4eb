-- Points, and the best result, which the device keeps until the next time.
local score = {}
local FONT = 'Arial'

function score.text(text, size, x, y)
  local label = cc.Label:createWithSystemFont(text, FONT, size)
  label:setPosition(x, y)
  return label
end

function score.create()
  local node = cc.Node:create()
  local store = cc.UserDefault:getInstance()
  local best = store:getIntegerForKey('best')
  local total = score.text('0', 54, WIDTH / 2, HEIGHT - 50)
  local record = score.text('best ' .. best, 24, WIDTH - 90, HEIGHT - 36)
  node.points = 0
  node:addChild(total)
  node:addChild(record)

  -- Adds points and lets them rise where they were made.
  function node:add(points, x, y)
    self.points = self.points + points
    total:setString(tostring(self.points))
    total:setScale(1.3)
    total:runAction(cc.ScaleTo:create(0.2, 1))

    local rising = score.text('+' .. points, 28, x, y)
    rising:runAction(cc.Sequence:create(cc.Spawn:create(cc.MoveBy:create(0.7, point(0, 50)), cc.FadeOut:create(0.7)),
                                        cc.RemoveSelf:create()))
    self:addChild(rising)
  end

  -- Whether this was the best game so far; then it is kept.
  function node:keep()
    if self.points <= best then return false end
    store:setIntegerForKey('best', self.points)
    store:flush()
    record:setString('best ' .. self.points)
    return true
  end

  return node
end

return score
