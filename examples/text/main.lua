-- Labels in a font of the game's, a bitmap font and a font of the system. A click makes the letters jump.
local numbers = require 'numbers'
local FONT, Align, Blend = 'font/Quicksand-Medium.ttf', numbers.TextHAlignment, numbers.BlendFactor

local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 44, g = 36, b = 82, a = 255}, {r = 18, g = 18, b = 40, a = 255}))

local function show(label, x, y)
  label:setPosition(x, y)
  scene:addChild(label)
  return label
end

-- Each letter is a sprite that can be coloured and moved.
local title = show(cc.Label:createWithTTF('Letters', FONT, 130), 480, 520)
local COLORS = {{r = 255, g = 112, b = 112}, {r = 255, g = 200, b = 90}, {r = 110, g = 200, b = 255}}
for i = 0, title:getStringLength() - 1 do title:getLetter(i):setColor(COLORS[i % 3 + 1]) end

local function jump()
  for i = 0, title:getStringLength() - 1 do
    local hop = cc.JumpBy:create(0.5, {x = 0, y = 0}, 30, 1)
    title:getLetter(i):runAction(cc.Sequence:create(cc.DelayTime:create(i * 0.07), hop))
  end
end
show(cc.Label:createWithTTF('Click to make them jump', FONT, 20), 480, 425)

-- Effects
local outlined = show(cc.Label:createWithTTF('Outline', FONT, 56), 200, 330)
outlined:enableOutline({r = 235, g = 80, b = 130, a = 255}, 4)

local shadowed = show(cc.Label:createWithTTF('Shadow', FONT, 56), 480, 330)
shadowed:setTextColor({r = 255, g = 200, b = 90, a = 255})
shadowed:enableShadow({r = 0, g = 0, b = 0, a = 255}, {width = 4, height = -4})

-- The larger the letters are, the wider is their glow. Added to what is behind it, it is brighter.
local glowing = show(cc.Label:createWithTTF('Glow', FONT, 72), 760, 330)
glowing:setTextColor({r = 180, g = 255, b = 230, a = 255})
glowing:enableGlow({r = 0, g = 255, b = 160, a = 255})
glowing:setBlendFunc(Blend.SRC_ALPHA, Blend.ONE)

-- A box wraps the lines at its width; a height of 0 is as high as they need.
local story = 'A label with a width breaks its lines between words. This one stands at the left edge of its box, ' ..
  'and grows downwards as far as its text needs.'
local paragraph = show(cc.Label:createWithTTF(story, FONT, 24, {width = 420, height = 0}, Align.LEFT), 90, 240)
paragraph:setAnchorPoint({x = 0, y = 1})

-- A bitmap font is a picture of its letters: the quickest kind for what changes in every frame.
local counter = show(cc.Label:createWithBMFont('art/digits.fnt', '00000', Align.CENTER), 730, 185)
local elapsed = 0
scene:scheduleUpdateWithPriorityLua(function(seconds)
  elapsed = elapsed + seconds
  counter:setString(string.format('%05d', elapsed * 100))
end, 0)

-- The system's fonts need no file, and have the letters of many languages.
show(cc.Label:createWithSystemFont('Grüße · Привет · Γειά σου', 'Serif', 30), 480, 60):setOpacity(190)

local touches = cc.Layer:create()
touches:setTouchEnabled(true)
touches:registerScriptTouchHandler(jump)
scene:addChild(touches)
jump()
