-- One control of each kind shapes a flower, and a table of 10,000 rows has colours for it.
local numbers = require 'numbers'
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 28, g = 33, b = 56, a = 255}, {r = 16, g = 19, b = 34, a = 255}))

local FONT = 'font/Quicksand-Medium.ttf'
local function add(node, x, y, parent)
  parent = parent or scene
  parent:addChild(node)
  node:setPosition(x, y)
  return node
end
local function text(words, size, x, y, parent) return add(cc.Label:createWithTTF(words, FONT, size), x, y, parent) end
local function art(name) return cc.Sprite:create('art/' .. name .. '.png') end
text('Controls', 36, 480, 600)
text('Shape the flower, or drag the list and click a colour', 20, 480, 564)

local slider = add(cc.ControlSlider:create('art/track.png', 'art/bar.png', 'art/thumb.png'), 160, 472)
slider:setMaximumValue(150)
slider:setMinimumValue(60)
slider:setValue(124)
local stepper = add(cc.ControlStepper:create(art('minus'), art('plus')), 110, 387)
stepper:setMinimumValue(3)
stepper:setMaximumValue(24)
stepper:setValue(9)
local switch = add(cc.ControlSwitch:create(art('mask'), art('on'), art('off'), art('thumb')), 232, 387)
local picker = add(cc.ControlColourPicker:create(), 160, 210)
picker:setColor({r = 255, g = 110, b = 150})
local knob = add(cc.ControlPotentiometer:create('art/dial.png', 'art/arc.png', 'art/knob.png'), 480, 110)
knob:setValue(0.3)
for _, caption in ipairs {{'Size', 160, 504}, {'Petals', 110, 426}, {'Heart', 232, 426}, {'Twist', 480, 40}} do
  text(caption[1], 17, caption[2], caption[3])
end

local flower = add(cc.Node:create(), 480, 356)
flower:runAction(cc.RepeatForever:create(cc.RotateBy:create(30, 360)))
local function grow()
  flower:removeAllChildren()
  local size, petals = slider:getValue(), stepper:getValue()
  for i = 1, petals do
    local angle = i / petals * 2 * math.pi
    local petal = add(art('petal'), math.sin(angle) * size * 0.6, math.cos(angle) * size * 0.6, flower)
    petal:setScale(size / 150)
    petal:setRotation(math.deg(angle) + knob:getValue() * 90)
    petal:setColor(picker:getColor())
  end
  if switch:isOn() then add(art('heart'), 0, 0, flower):setScale(size / 150) end
end
for _, control in ipairs {slider, stepper, switch, picker, knob} do
  control:registerControlEventHandler(grow, numbers.ControlEvent.VALUE_CHANGED)
end
grow()

local background = ccui.Scale9Sprite:create('art/panel.png')
local title = cc.Label:createWithTTF('Surprise me', FONT, 20)
title:setColor({r = 20, g = 40, b = 50})
local button = add(cc.ControlButton:create(title, background), 160, 66)
background:setColor({r = 79, g = 209, b = 181})
button:setPreferredSize({width = 205, height = 48})
button:registerControlEventHandler(function()
  slider:setValue(math.random(90, 150))
  stepper:setValue(math.random(5, 20))
  knob:setValue(math.random())
end, numbers.ControlEvent.TOUCH_UP_INSIDE)

local function colourOf(row)
  local function wave(shift) return math.floor(178 + 77 * math.sin(row * 0.55 + shift)) end
  return {r = wave(1.6), g = wave(5.5), b = wave(3.6)}
end

local TableEvent = numbers.TableEvent
local list = add(cc.TableView:create({width = 220, height = 480}), 690, 42)
list:setVerticalFillOrder(numbers.TableViewFillOrder.TOP_DOWN)
list:setDelegate()
list:registerScriptHandler(function() return 10000 end, TableEvent.COUNT)
list:registerScriptHandler(function() return 52, 220 end, TableEvent.SIZE)  -- the height comes first
list:registerScriptHandler(function(_, row)
  local cell = list:dequeueCell()  -- one that has left the sight
  if not cell then
    cell = cc.TableViewCell:new()
    cell.plate = add(ccui.Scale9Sprite:create('art/panel.png'), 110, 29, cell)
    cell.plate:setContentSize({width = 220, height = 46})
    cell.label = text('', 19, 110, 29, cell)
    cell.label:setColor({r = 24, g = 28, b = 48})
  end
  cell.plate:setColor(colourOf(row))
  cell.label:setString('Colour ' .. row + 1)
  return cell
end, TableEvent.CELL)
list:registerScriptHandler(function(_, cell)
  picker:setColor(colourOf(cell:getIdx()))
  grow()
end, TableEvent.TOUCHED)
list:reloadData()
