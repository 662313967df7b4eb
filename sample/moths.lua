-- Moths come out of the wood and make for the light. They are fast but turn badly: step aside, and they miss.
local near = require('fireflies').near
local moths = {}
local REACH, TIRED = 44, 9

function moths.create(lantern)
  local node = cc.Node:create()
  local untilNext, age = 2, 0

  local function add()
    local moth = cc.Sprite:create('art/moth.png')
    moth:setScale(0.55)
    moth:setPosition(random(0, WIDTH), -40)
    moth.vx, moth.vy, moth.age = 0, 120, 0
    local flap = cc.Sequence:create(cc.ScaleTo:create(0.08, 0.3, 0.55), cc.ScaleTo:create(0.08, 0.55, 0.55))
    moth:runAction(cc.RepeatForever:create(flap))
    node:addChild(moth)
  end

  local function step(moth, seconds)
    local x, y = moth:getPosition()
    local lx, ly = lantern:getPosition()
    local dx, dy = lx - x, ly - y
    local distance = math.max(1, math.sqrt(dx * dx + dy * dy))
    moth.age = moth.age + seconds
    local pull = moth.age < TIRED and 260 + 2 * age or -400  -- tired ones fly home
    local slow = math.exp(-0.9 * seconds)
    moth.vx = (moth.vx + dx / distance * pull * seconds) * slow
    moth.vy = (moth.vy + dy / distance * pull * seconds) * slow
    moth:setPosition(x + moth.vx * seconds, y + moth.vy * seconds)
    moth:setRotation(math.deg(math.atan2(moth.vx, moth.vy)))
    local shown = 255 - math.min(150, distance * 0.4)        -- the nearer the light, the better one sees them
    moth:setColor(color(shown, shown, shown))
    return distance
  end

  -- True when one has reached the lantern.
  function node:step(seconds)
    age, untilNext = age + seconds, untilNext - seconds
    if untilNext < 0 then
      add()
      untilNext = math.max(1, 4.5 - age / 20)
    end
    for _, moth in ipairs(self:getChildren()) do
      local distance = step(moth, seconds)
      if moth.age < TIRED then
        if distance < REACH then return true end
      elseif distance > 1000 then
        moth:removeFromParent()
      end
    end
  end

  -- Drives off those that are near, and tells how many.
  function node:scare()
    local count = 0
    for _, moth in ipairs(self:getChildren()) do
      if moth.age < TIRED and near(moth, lantern, 320) then
        moth.age, count = TIRED, count + 1
      end
    end
    return count
  end

  return node
end

return moths
