-- Moths come out of the wood and make for the light. They are fast but turn badly: step aside, and they miss.
local sound = require 'sound'
local moths = {}
local REACH, TIRED = 42, 9  -- points, seconds

function moths.create(lantern)
  local node = cc.Node:create()
  local untilNext, age = 3, 0

  local function add()
    local moth, x = cc.Sprite:create('art/moth.png')
    repeat x = random(0, WIDTH) until math.abs(x - lantern:getPositionX()) > 150  -- nobody is taken by surprise
    moth:setPosition(x, -40)
    moth.vx, moth.vy, moth.age, moth.strength = 0, 120, 0, random(0.8, 1.2)
    local close, open = cc.ScaleTo:create(0.08, 0.5, 1), cc.ScaleTo:create(0.08, 1, 1)
    moth:runAction(cc.RepeatForever:create(cc.Sequence:create(close, open)))
    node:addChild(moth)
    sound.play('flutter', random(0.9, 1.2), 2 * x / WIDTH - 1)  -- one hears from which side it comes
  end

  local function step(moth, seconds)
    local x, y = moth:getPosition()
    local lx, ly = lantern:getPosition()
    local dx, dy = lx - x, ly - y
    local distance = math.max(1, math.sqrt(dx * dx + dy * dy))
    moth.age = moth.age + seconds
    local pull = moth.age < TIRED and (250 + 1.5 * age) * moth.strength or -500  -- tired ones fly home
    local slow = math.exp(-0.9 * seconds)
    moth.vx = (moth.vx + dx / distance * pull * seconds) * slow
    moth.vy = (moth.vy + dy / distance * pull * seconds) * slow
    moth:setPosition(x + moth.vx * seconds, y + moth.vy * seconds)
    moth:setRotation(math.deg(math.atan2(moth.vx, moth.vy)))
    local lit = math.max(0, 1 - distance / 400)  -- moonlight far off, lamplight near the lantern
    moth:setColor(color(130 + 125 * lit, 140 + 90 * lit, 180 - 20 * lit))
    return distance
  end

  -- True when one has reached the lantern. That one has had enough and flies home.
  function node:step(seconds)
    age, untilNext = age + seconds, untilNext - seconds
    if untilNext < 0 then
      add()
      untilNext = math.max(0.6, 4.5 - age / 18)
    end
    local reached = false
    for _, moth in ipairs(self:getChildren()) do
      local distance = step(moth, seconds)
      if moth.age < TIRED then
        if distance < REACH then moth.age, reached = TIRED, true end
      elseif distance > WIDTH + HEIGHT then
        moth:removeFromParent()
      end
    end
    return reached
  end

  -- Drives off all of them, and calls back for each.
  function node:scare(scared)
    for _, moth in ipairs(self:getChildren()) do
      if moth.age < TIRED then
        moth.age = TIRED
        scared(moth:getPosition())
      end
    end
  end

  return node
end

return moths
