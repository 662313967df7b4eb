-- One screen of widgets: controls in a stack, a list to drag, pages to turn, a movie, and a box to type in.
local numbers = require 'numbers'
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)
scene:addChild(cc.LayerGradient:create({r = 27, g = 33, b = 62, a = 255}, {r = 12, g = 15, b = 30, a = 255}))

local FONT = 'font/Quicksand-Medium.ttf'
local function rgb(r, g, b) return {r = r, g = g, b = b} end
local CARD, ROW, WELL, PALE = rgb(40, 49, 84), rgb(56, 68, 112), rgb(21, 27, 48), rgb(165, 176, 214)

local function put(parent, widget, x, y)
  widget:setPosition(x, y)
  parent:addChild(widget)
  return widget
end

local function text(string, size, color)
  local widget = ccui.Text:create(string, FONT, size)
  if color then widget:setColor(color) end
  return widget
end

local function stretched(widget, width, height)
  widget:setScale9Enabled(true)
  widget:setContentSize(width, height)
  return widget
end

local function plate(layout, color, width, height)
  layout:setContentSize(width, height)
  layout:setBackGroundImageScale9Enabled(true)
  layout:setBackGroundImage('art/plate.png')
  layout:setBackGroundImageColor(color)
  return layout
end

put(scene, text('Widgets', 36), 480, 600)
local status = put(scene, text('Press, drag, type, and turn the pages', 20, PALE), 480, 564)

-- A stack places its widgets itself.
local controls = put(scene, plate(ccui.Layout:create(), CARD, 284, 500), 30, 30)
controls:setLayoutType(numbers.LayoutType.VERTICAL)
local function stack(widget, gap)
  controls:addChild(widget)
  widget:getLayoutParameter():setMargin({left = 24, top = gap})
  return widget
end

local button = stack(stretched(ccui.Button:create('art/button.png', 'art/pressed.png'), 236, 56), 24)
button:setTitleFontName(FONT)
button:setTitleFontSize(24)
button:setTitleText('Launch')
button:addClickEventListener(function(sender) status:setString('Lift-off!') end)

stack(text('Ship', 18, PALE), 26)
local well = stack(plate(ccui.Layout:create(), WELL, 236, 44), 8)
local name = put(well, ccui.TextField:create('Give it a name', FONT, 20), 118, 22)
name:ignoreContentAdaptWithSize(false)  -- so that all the well takes the tap
name:setContentSize(236, 44)
name:setTextHorizontalAlignment(numbers.TextHAlignment.CENTER)
name:setTextVerticalAlignment(numbers.TextVAlignment.CENTER)
name:addEventListener(function(sender) status:setString('The good ship ' .. sender:getString()) end)

stack(text('Thrust', 18, PALE), 26)
local slider = stack(ccui.Slider:create(), 14)
slider:loadBarTexture('art/track.png')
slider:loadProgressBarTexture('art/bar.png')
slider:loadSlidBallTextures('art/knob.png', 'art/knob.png', '')
stretched(slider, 236, 10):setPercent(70)

stack(text('Fuel left', 18, PALE), 30)
local tank = stack(stretched(ccui.ImageView:create('art/track.png'), 236, 10), 14)
local fuel = put(tank, stretched(ccui.LoadingBar:create('art/bar.png', 30), 236, 10), 118, 5)
slider:addEventListener(function(sender) fuel:setPercent(100 - sender:getPercent()) end)

for i, option in ipairs {'Shields', 'Autopilot'} do
  local box = stack(ccui.CheckBox:create('art/box.png', 'art/box.png', 'art/tick.png', '', ''), i == 1 and 38 or 16)
  put(box, text(option, 20), 44, 15):setAnchorPoint(0, 0.5)
  box:setSelected(i == 1)
  box:addEventListener(function(sender) status:setString(option .. (sender:isSelected() and ' on' or ' off')) end)
end

-- A list: its rows are clones of one model.
local list = put(put(scene, plate(ccui.Layout:create(), CARD, 284, 300), 338, 230), ccui.ListView:create(), 16, 16)
list:setContentSize(252, 268)
list:setItemsMargin(8)
list:setBounceEnabled(true)
local model = plate(ccui.Layout:create(), ROW, 252, 54)
model:setTouchEnabled(true)
put(model, text('', 20), 18, 27):setName('title')
model:getChildByName('title'):setAnchorPoint(0, 0.5)
list:setItemModel(model)
for i = 1, 30 do
  list:pushBackDefaultItem()
  local row = list:getItem(i - 1)
  row:setBackGroundImageColor(ROW)  -- a clone does not take it along
  row:getChildByName('title'):setString('Mission ' .. i)
  for star = 0, i * 5 % 3 do put(row, ccui.ImageView:create('art/star.png'), 224 - star * 28, 27) end
end
list:addEventListener(function(sender, event)
  if event == numbers.ListViewEvent.SELECTION_END then
    status:setString('Mission ' .. sender:getCurSelectedIndex() + 1 .. ' it is')
  end
end)

-- A movie in a loop. A tap pauses it.
local movie = put(put(scene, plate(ccui.Layout:create(), CARD, 284, 176), 338, 30), ccexp.VideoPlayer:create(), 142, 88)
movie:setContentSize(252, 144)
movie:setFileName('art/flight.webm')
movie:addEventListener(function(sender, event)
  if event == numbers.VideoPlayerEvent.PAUSED then status:setString('The flight waits') end
  if event == numbers.VideoPlayerEvent.COMPLETED then sender:play() end
end)
movie:play()

-- Pages, a text of several colours, and an edit box.
local pages = put(put(scene, plate(ccui.Layout:create(), CARD, 284, 300), 646, 230), ccui.PageView:create(), 0, 0)
pages:setContentSize(284, 300)
pages:setCustomScrollThreshold(50)
for i, world in ipairs {{'Ember', rgb(255, 170, 110)}, {'Lagoon', rgb(110, 226, 200)}, {'Iris', rgb(190, 160, 255)}} do
  local page = ccui.Layout:create()
  put(page, ccui.ImageView:create('art/planet.png'), 142, 186):setColor(world[2])
  put(page, text(world[1], 28), 142, 76)
  put(page, text(i .. ' of 3', 16, PALE), 142, 42)
  pages:addPage(page)
end

local card = put(scene, plate(ccui.Layout:create(), CARD, 284, 176), 646, 30)
put(card, text('Briefing', 24), 24, 148):setAnchorPoint(0, 0.5)
local note = put(card, ccui.RichText:create(), 142, 100)
note:ignoreContentAdaptWithSize(false)
note:setContentSize(236, 56)
note:pushBackElement(ccui.RichElementText:create(0, PALE, 255, 'Every mission brings ', FONT, 20))
note:pushBackElement(ccui.RichElementImage:create(0, rgb(255, 255, 255), 255, 'art/star.png'))
note:pushBackElement(ccui.RichElementText:create(0, rgb(255, 209, 102), 255, 'stars', FONT, 20))
note:pushBackElement(ccui.RichElementText:create(0, PALE, 255, ' to spend.', FONT, 20))

local background = ccui.Scale9Sprite:create('art/plate.png')
background:setColor(WELL)
local answer = put(card, ccui.EditBox:create({width = 236, height = 40}, background), 142, 40)
answer:setFont(FONT, 20)
answer:setPlaceholderFont(FONT, 20)
answer:setPlaceHolder('Your answer')
answer:registerScriptEditBoxHandler(function(event, sender)
  if event == 'return' then status:setString('Sent: ' .. sender:getText()) end
end)
