-- Sprites from a sheet, moved by actions. A click calls the large fish.
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 32, g = 142, b = 184, a = 255}, {r = 10, g = 38, b = 78, a = 255}))

local frames = cc.SpriteFrameCache:getInstance()
frames:addSpriteFrames('art/reef.plist')

local function forever(...)
  return cc.RepeatForever:create(cc.Sequence:create(...))
end

-- Weeds sway around their foot.
for i = 0, 23 do
  local weed = cc.Sprite:createWithSpriteFrameName('weed')
  weed:setAnchorPoint({x = 0.5, y = 0})
  weed:setPosition(i * 42, -10)
  weed:setScale(0.5 + i * 7 % 5 / 8)
  local seconds = 1.5 + i % 4 / 5
  weed:runAction(forever(cc.EaseSineInOut:create(cc.RotateTo:create(seconds, 8)),
                         cc.EaseSineInOut:create(cc.RotateTo:create(seconds, -8))))
  scene:addChild(weed, i % 2 * 2)  -- every other one in front of the fish
end

local function addFish(color, scale, x, y)
  local fish = cc.Sprite:createWithSpriteFrameName('fish1')
  fish:setColor(color)
  fish:setScale(scale)
  fish:setPosition(x, y)
  scene:addChild(fish, 1)

  local swimming = cc.Animation:create()
  for _, name in ipairs {'fish1', 'fish2', 'fish1', 'fish3'} do
    swimming:addSpriteFrame(frames:getSpriteFrame(name))
  end
  swimming:setDelayPerUnit(0.12)
  fish:runAction(cc.RepeatForever:create(cc.Animate:create(swimming)))
  return fish
end

-- A school goes to and fro.
for i = 1, 14 do
  local fish = addFish({r = 255, g = 224, b = 110}, 0.4, 60 + i * 23, 400 + i * 47 % 130)
  local across = cc.EaseSineInOut:create(cc.MoveBy:create(4 + i / 10, {x = 500, y = 0}))
  fish:runAction(forever(across, cc.FlipX:create(true), across:reverse(), cc.FlipX:create(false)))
end

local large = addFish({r = 255, g = 126, b = 84}, 1.3, 560, 280)

local function breathe()
  local bubble = cc.Sprite:createWithSpriteFrameName('bubble')
  bubble:setPosition(large:getPositionX() + (large:isFlippedX() and -80 or 80), large:getPositionY())
  bubble:setScale(0.2)
  local rise = cc.Spawn:create(cc.MoveBy:create(2, {x = math.random(-30, 30), y = 260}),
                               cc.ScaleTo:create(2, 1), cc.FadeOut:create(2))
  bubble:runAction(cc.Sequence:create(rise, cc.RemoveSelf:create()))
  scene:addChild(bubble, 1)
end
large:runAction(forever(cc.CallFunc:create(breathe), cc.DelayTime:create(0.4)))

local SWIM = 1  -- the tag by which the next click finds the action
local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(phase, x, y)
  local swim = cc.EaseBackOut:create(cc.MoveTo:create(1.2, {x = x, y = y}))
  swim:setTag(SWIM)
  large:stopActionByTag(SWIM)
  large:setFlippedX(x < large:getPositionX())
  large:runAction(swim)
end)
scene:addChild(touches)

local function caption(text, size, y)
  local label = cc.Label:createWithTTF(text, 'font/Quicksand-Medium.ttf', size)
  label:setPosition(480, y)
  scene:addChild(label, 3)
end
caption('Sprites and actions', 36, 600)
caption('Click to call the large fish', 20, 564)
