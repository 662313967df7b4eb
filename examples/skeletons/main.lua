-- A flamingo with a neck that bends, a wing that flutters and legs that follow their feet. It wades to where you click;
-- a click on it makes it jump and change its hat. The small one shows the bones.
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 30, g = 58, b = 110, a = 255}, {r = 150, g = 226, b = 214, a = 255}))

local lagoon = cc.DrawNode:create()
lagoon:drawDot({x = 150, y = 250}, 90, {r = 1, g = 0.95, b = 0.78, a = 1})
lagoon:drawSolidRect({x = 0, y = 0}, {x = 960, y = 230}, {r = 0.18, g = 0.54, b = 0.62, a = 1})
lagoon:drawSolidRect({x = 0, y = 0}, {x = 960, y = 140}, {r = 0.14, g = 0.44, b = 0.56, a = 1})
for i = 1, 4 do
  lagoon:drawSegment({x = 60 + i * 16, y = 232 - i * 18}, {x = 240 - i * 16, y = 232 - i * 18}, 3,
                     {r = 1, g = 0.95, b = 0.78, a = 0.7 - i * 0.12})
end
scene:addChild(lagoon)

local function caption(text, size, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(480, y)
  scene:addChild(label, 2)
  return label
end
caption('Skeletons', 36, 600)
caption('Click to send the flamingo there, or on the flamingo to make it jump', 20, 564)
local news, heard = caption('', 18, 26), {}

local twin = sp.SkeletonAnimation:create('art/flamingo.json', 'art/flamingo.atlas', 0.6)
twin:setPosition(820, 180)
twin:setScaleX(-1)
twin:setOpacity(110)
twin:setDebugBonesEnabled(true)
twin:setTimeScale(0.4)
twin:setAnimation(0, 'walk', true)
scene:addChild(twin)

local bird = sp.SkeletonAnimation:create('art/flamingo.json', 'art/flamingo.atlas')
bird:setPosition(170, 80)
bird:setSkin('holiday')
scene:addChild(bird, 1)
for _, from in ipairs({'idle', 'walk', 'jump'}) do
  for _, to in ipairs({'idle', 'walk', 'jump'}) do bird:setMix(from, to, 0.25) end
end
bird:setAnimation(0, 'idle', true)
bird:setAnimation(1, 'blink', true)  -- on a track of its own, whatever the rest does

local function tell(text)
  table.insert(heard, text)
  if #heard > 6 then table.remove(heard, 1) end
  news:setString(table.concat(heard, '   ·   '))
end

local SkeletonEvent = require('numbers').SkeletonEvent
local function tellOfTrack(report)
  if report.trackIndex == 0 then tell(report.type .. ' ' .. report.animation) end
end
bird:registerSpineEventHandler(tellOfTrack, SkeletonEvent.START)
bird:registerSpineEventHandler(tellOfTrack, SkeletonEvent.COMPLETE)

-- The keys on which a foot comes down carry an event, whose number tells where.
bird:registerSpineEventHandler(function(report)
  local event = report.eventData
  tell(event.name)
  local ripple = cc.Sprite:create('art/ripple.png')
  ripple:setPosition(bird:convertToWorldSpace({x = event.intValue, y = 2}))
  ripple:setScale(0.3)
  local spread = cc.ScaleTo:create(1.2, event.name == 'splash' and 3 or 1.4)
  ripple:runAction(cc.Sequence:create(cc.Spawn:create(spread, cc.FadeOut:create(1.2)), cc.RemoveSelf:create()))
  scene:addChild(ripple)
end, SkeletonEvent.EVENT)

local function wadeTo(x)
  local way = x - bird:getPositionX()
  bird:setScaleX(way < 0 and -1 or 1)
  if bird:getNumberOfRunningActions() == 0 then bird:setAnimation(0, 'walk', true) end
  bird:stopAllActions()
  bird:runAction(cc.Sequence:create(cc.MoveBy:create(math.abs(way) / 180, {x = way, y = 0}),
                                    cc.CallFunc:create(function() bird:setAnimation(0, 'idle', true) end)))
end

local royal = false
local function jump()
  royal = not royal
  bird:setSkin(royal and 'royal' or 'holiday')
  bird:stopAllActions()
  bird:setAnimation(0, 'jump', false)
  bird:addAnimation(0, 'idle', true)  -- fades in as the jump ends
end

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(_, x, y)
  local box = bird:getBoundingBox()
  if x > box.x and x < box.x + box.width and y > box.y and y < box.y + box.height then jump() else wadeTo(x) end
end)
scene:addChild(touches)
wadeTo(560)
