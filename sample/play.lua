-- The rules. Fireflies that are caught quickly one after the other are worth more, and every tenth makes the lantern
-- flare, which drives the moths off. One moth at the flame ends the game.
local forest, lanterns, fireflies = require 'forest', require 'lantern', require 'fireflies'
local moths, score = require 'moths', require 'score'
local play = {}

local CHAIN_SECONDS = 1.6
local PITCHES = {1, 9 / 8, 5 / 4, 3 / 2, 5 / 3, 2, 9 / 4, 5 / 2, 3}  -- each catch of a chain rings higher
local sound = cc.SimpleAudioEngine:getInstance()

local function burst(parent, x, y)
  for i = 1, 8 do
    local spark = light('art/spark.png', color(220, 255, 140), 0.6)
    local angle = i * math.pi / 4
    spark:setPosition(x, y)
    spark:runAction(cc.Sequence:create(
      cc.Spawn:create(cc.MoveBy:create(0.4, point(60 * math.cos(angle), 60 * math.sin(angle))), cc.FadeOut:create(0.4)),
      cc.RemoveSelf:create()))
    parent:addChild(spark)
  end
end

function play.scene()
  local scene = cc.Scene:create()
  local lantern = lanterns.create()
  local swarm, hunters, points = fireflies.create(lantern), moths.create(lantern), score.create()
  for _, part in ipairs {forest.create(), swarm, hunters, lantern, points} do scene:addChild(part) end

  local title = score.text('Fireflies', 84, WIDTH / 2, 440)
  local hint = score.text('Carry the lantern to the fireflies. Mind the moths.', 26, WIDTH / 2, 200)
  scene:addChild(title)
  scene:addChild(hint)

  local state, caught, chain, sinceLast = 'title', 0, 0, 0

  local function catch(x, y)
    chain = sinceLast < CHAIN_SECONDS and math.min(chain + 1, #PITCHES) or 1
    caught, sinceLast = caught + 1, 0
    points:add(chain, x, y)
    burst(scene, x, y)
    sound:playEffect('sound/bell.wav', false, PITCHES[chain])
    if caught % 10 == 0 then
      lantern:flare()
      sound:playEffect('sound/flare.wav')
      local scared = hunters:scare()
      if scared > 0 then points:add(5 * scared, lantern:getPosition()) end
    end
  end

  local function lose()
    state, sinceLast = 'over', 0
    lantern:goOut()
    sound:playEffect('sound/out.wav')
    title:setString(points:keep() and 'Your best night!' or 'The light is out')
    hint:setString('Touch to light it again.')
    for _, text in ipairs {title, hint} do text:runAction(cc.FadeIn:create(0.5)) end
  end

  scene:scheduleUpdateWithPriorityLua(function(seconds)
    sinceLast = sinceLast + seconds
    if state == 'over' then return end
    lantern:step(seconds)
    if state == 'title' then return end
    swarm:catch(catch)
    if hunters:step(seconds) then lose() end
  end, 0)

  scene:setTouchEnabled(true)
  function scene:onTouch(touch)
    lantern.goal = point(touch.x, touch.y + 40)  -- above the finger, where one can see it
    if touch.name ~= 'began' then return end
    if state == 'title' then
      state = 'play'
      for _, text in ipairs {title, hint} do text:runAction(cc.FadeOut:create(0.4)) end
    elseif state == 'over' and sinceLast > 0.8 then
      cc.Director:getInstance():replaceScene(cc.TransitionFade:create(0.5, play.scene()))
    end
  end
  return scene
end

return play
