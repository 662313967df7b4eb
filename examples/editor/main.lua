-- A screen and its animation from one file of the editor. The script places nothing: it finds the widgets by their
-- names, and decides which clip of the timeline plays next.
local scene = cc.Scene:create()
cc.Director:getInstance():runWithScene(scene)

local screen = cc.CSLoader:createNode('treasure.csb')
local timeline = cc.CSLoader:createTimeline('treasure.csb')
scene:addChild(screen)
screen:runAction(timeline)

local named = {}
local function collect(node)
  named[node:getName()] = node
  for _, child in ipairs(node:getChildren()) do collect(child) end
end
collect(screen)

-- The list shows the last five things that happened.
local function note(words)
  named.log:pushBackCustomItem(ccui.Text:create(words, 'font/Quicksand-Medium.ttf', 17))
  if #named.log:getItems() > 5 then named.log:removeItem(0) end
end

-- A clip is a stretch of frames. When one ends, its successor starts.
local CLIPS = {
  enter = {first = 0, last = 30, successor = 'open'},
  wait = {first = 40, last = 160, successor = 'wait'},
  open = {first = 170, last = 260, successor = 'close'},
  close = {first = 270, last = 300, successor = 'wait'},
}
local playing

local function play(name)
  if name ~= playing then note('clip: ' .. name) end
  playing = name
  timeline:gotoFrameAndPlay(CLIPS[name].first, CLIPS[name].last, false)
end

timeline:setLastFrameCallFunc(function()
  local successor = CLIPS[playing].successor
  play(successor == 'wait' and named.again:isSelected() and 'open' or successor)
end)

-- Events are key frames with a name.
local coins = 120
local function showCoins()
  named.coins:setString(tostring(coins))
  named.progress:setPercent(coins / 3)
end

timeline:setFrameEventCallFunc(function(frame)
  if frame:getEvent() == 'coin' then
    coins = coins % 300 + 5
    showCoins()
  else
    note('event: ' .. frame:getEvent())
  end
end)

-- The widgets are those that a script could have made itself.
named.open:addClickEventListener(function()
  if playing == 'wait' then play('open') end
end)

named.speed:addEventListener(function(slider)
  timeline:setTimeSpeed(4 ^ (slider:getPercent() / 50 - 1))
end)

local TextFieldEvent = require('numbers').TextFieldEvent
named.name:addEventListener(function(field, event)
  if event == TextFieldEvent.DETACH_WITH_IME and field:getString() ~= '' then  -- the typing is over
    note('Good luck, ' .. field:getString())
  end
end)

showCoins()
play('enter')
