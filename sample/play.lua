-- The rules. Each firefly that is caught circles around the lantern, and quick catches one after the other are worth
-- more. A full circle makes the lantern flare and drives off the moths, which is worth most when there are many. A moth
-- at the flame costs the circle; without a circle it costs the light.
local forest, lanterns, fireflies = require 'forest', require 'lantern', require 'fireflies'
local moths, scores, sparks, sound = require 'moths', require 'score', require 'sparks', require 'sound'
local input, menu = require 'input', require 'menu'
local play = {}

local CHAIN_SECONDS = 1.2
local PITCHES = {1, 9 / 8, 5 / 4, 3 / 2, 5 / 3, 2, 9 / 4, 5 / 2, 3}  -- each catch of a chain rings higher

function play.scene()
  local scene = cc.Scene:create()
  local lantern = lanterns.create(WIDTH / 2, HEIGHT / 2)
  local swarm, hunters, score = fireflies.create(lantern), moths.create(lantern), scores.create()
  for _, part in ipairs {forest.create(), swarm, hunters, lantern, score, input.create(lantern)} do
    scene:addChild(part)
  end

  local hint = text('Lead the lantern to the fireflies', 26, WIDTH / 2, 60)
  scene:addChild(hint)

  local burning, chain, sinceLast = true, 0, 0

  local function catch(x, y)
    chain = sinceLast < CHAIN_SECONDS and math.min(chain + 1, #PITCHES) or 1
    sinceLast = 0
    score:add(chain, x, y)
    scene:addChild(sparks.burst(x, y))
    sound.play('bell', PITCHES[chain])
    hint:setString 'Ten of them drive off the moths'

    if lantern:gather(x, y) then
      hint:setVisible(false)
      lantern:release()
      lantern:flare()
      sound.play 'flare'
      hunters:scare(function(...) score:add(10, ...) end)
    end
  end

  local function lose()
    burning = false
    lantern:goOut()
    sound.play 'out'
    local title = score:keep() and 'Your best night!' or 'The light is out'
    for _, part in ipairs {
      text(title, 64, WIDTH / 2, HEIGHT * 0.68),
      text('Best night: ' .. scores.best(), 26, WIDTH / 2, HEIGHT * 0.58),
      menu.create(WIDTH / 2, HEIGHT * 0.38, {'Light it again', function() go 'play' end},
                                            {'Go home', function() go 'title' end}),
    } do
      part:setOpacity(0)
      part:setCascadeOpacityEnabled(true)
      part:runAction(cc.FadeIn:create(0.6))
      scene:addChild(part)
    end
  end

  scene:scheduleUpdateWithPriorityLua(function(seconds)
    if not burning then return end
    sinceLast = sinceLast + seconds
    lantern:step(seconds)
    swarm:catch(catch)
    if score.points == 0 or not hunters:step(seconds) then return end  -- no moths before the first firefly
    if lantern:release() == 0 then return lose() end
    sound.play 'scatter'
  end, 0)

  return scene
end

return play
