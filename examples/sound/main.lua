-- A glockenspiel made of one sound at eight pitches, over music that can be switched off.
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 40, g = 44, b = 70, a = 255}, {r = 20, g = 22, b = 38, a = 255}))

local audio = cc.SimpleAudioEngine:getInstance()
audio:preloadEffect('sound/bell.ogg')  -- so that the first stroke need not wait
audio:setBackgroundMusicVolume(0.4)
audio:playBackgroundMusic('sound/night.ogg', true)

local SEMITONES = {0, 2, 4, 5, 7, 9, 11, 12}
local COLORS = {{1, 0.36, 0.38}, {1, 0.58, 0.3}, {1, 0.82, 0.35}, {0.55, 0.84, 0.4},
                {0.25, 0.8, 0.7}, {0.3, 0.66, 1}, {0.55, 0.5, 1}, {0.9, 0.5, 0.9}}
local LEFT, WIDTH = 80, 100

local bars = {}
for i, color in ipairs(COLORS) do
  local half = 160 - i * 11
  local bar = cc.DrawNode:create()
  bar:drawSegment({x = 0, y = -half}, {x = 0, y = half}, 38, {r = color[1], g = color[2], b = color[3], a = 1})
  bar:drawDot({x = 0, y = half}, 7, {r = 0.1, g = 0.1, b = 0.2, a = 1})
  bar:drawDot({x = 0, y = -half}, 7, {r = 0.1, g = 0.1, b = 0.2, a = 1})
  bar:setPosition(LEFT + (i - 0.5) * WIDTH, 310)
  scene:addChild(bar)
  bars[i] = bar
end

local function strike(i)
  local pitch = 2 ^ (SEMITONES[i] / 12)  -- 2 is an octave higher
  local pan = (i - 4.5) / 5              -- -1 is left, 1 is right
  audio:playEffect('sound/bell.ogg', false, pitch, pan)
  bars[i]:stopAllActions()
  bars[i]:setScale(1.12)
  bars[i]:runAction(cc.EaseElasticOut:create(cc.ScaleTo:create(0.8, 1)))
end

local last
local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(function(phase, x, y)
  local i = math.floor((x - LEFT) / WIDTH) + 1
  if bars[i] and (phase == 'began' or i ~= last) then strike(i) end
  last = i
  return true
end)
scene:addChild(touches)

local function text(string, size, y)
  local label = cc.Label:createWithTTF(string, 'font/Quicksand-Medium.ttf', size)
  if y then label:setPosition(480, y) end
  return label
end
scene:addChild(text('Sound', 36, 600))
scene:addChild(text('Click a bar, or drag across them', 20, 564))

local switch = cc.MenuItemToggle:create(cc.MenuItemLabel:create(text('Music: on', 26)),
                                        cc.MenuItemLabel:create(text('Music: off', 26)))
switch:registerScriptTapHandler(function()
  if switch:getSelectedIndex() == 0 then audio:resumeBackgroundMusic() else audio:pauseBackgroundMusic() end
end)
local menu = cc.Menu:create(switch)
menu:setPosition(480, 55)
scene:addChild(menu)

for i = 1, #bars do
  scene:runAction(cc.Sequence:create(cc.DelayTime:create(i * 0.12), cc.CallFunc:create(function() strike(i) end)))
end
